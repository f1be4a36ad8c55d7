import { Children, type ReactNode } from 'react';

/**
 * "a · b · c": parts that break only between each other, without a dot at a line's end. What is missing is left out.
 *
 *   <Suite parties={[matiere, date, professeur && <bdi>{professeur}</bdi>]} />
 */
export function Suite({ parties, className = '' }: { parties: readonly ReactNode[]; className?: string }) {
  return (
    // Each dot stands before its part; where a line begins it lies outside, and is cut off.
    <span className={`block overflow-x-clip ${className}`}>
      <span className="-ms-3 flex flex-wrap">
        {Children.toArray(parties.filter(Boolean)).map((partie, rang) => (
          <span key={rang} className="relative ps-3">
            <span className="absolute start-0 w-3 text-center">{rang > 0 && ' · '}</span>
            {partie}
          </span>
        ))}
      </span>
    </span>
  );
}
