import type { ReactNode } from 'react';

/** A table from tablets up; on phones each row is an entry of a list, in the places that its cells name. */
export function LessonTable({ titres, children }: { titres: readonly string[]; children: ReactNode }) {
  return (
    <table className="w-full max-sm:block">
      <thead className="text-xs text-muted max-sm:sr-only">
        <tr className="border-b border-line">
          {titres.map((titre) => (
            <th key={titre} scope="col" className="px-2 py-2 text-start font-semibold first:ps-4 last:pe-4">
              {titre}
            </th>
          ))}
        </tr>
      </thead>
      <tbody className="divide-y divide-line max-sm:block">{children}</tbody>
    </table>
  );
}

/** Two columns on phones: what is said of the lesson, and what is done with it. */
export const rangeeDeCours =
  'max-sm:grid max-sm:grid-cols-[auto_1fr_auto] max-sm:items-center max-sm:gap-x-3 max-sm:px-4 max-sm:py-3';
export const cellule = 'sm:px-2 sm:py-2.5 sm:first:ps-4 sm:last:pe-4';
export const celluleNom = `${cellule} font-semibold max-sm:col-span-2 max-sm:row-start-1`;
export const celluleDate = `${cellule} text-sm text-muted max-sm:col-span-2 max-sm:row-start-2`;
export const celluleMatiere = `${cellule} max-sm:row-start-3 max-sm:mt-1.5`;
