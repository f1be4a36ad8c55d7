import type { ButtonHTMLAttributes, ComponentType, ReactNode } from 'react';

type Props = ButtonHTMLAttributes<HTMLButtonElement> & { icone: ComponentType<{ className?: string }> };

/** An icon alone, in a bar whose signs everybody knows; `aria-label` or `title` says what it does. */
export function BoutonIcone({ icone: Icone, ...reste }: Props) {
  return (
    // As `boutonIcone`, but in a bar that is full it gives way: with large letters all must stay in one row.
    <button
      type="button"
      {...reste}
      className="inline-flex h-11 w-11 min-w-0 shrink items-center justify-center rounded-control text-muted transition-colors active:bg-neutral-soft disabled:text-neutral-line aria-expanded:text-blue"
    >
      <Icone />
    </button>
  );
}

/** An icon above its word, in a bar of tools; the chosen one is blue. In a narrow `@container` the word goes. */
export function Outil({
  icone: Icone,
  mot,
  children,
  ...reste
}: Props & { mot: string; /** On the icon */ children?: ReactNode }) {
  return (
    <button
      type="button"
      {...reste}
      className="flex min-h-12 min-w-11 flex-col @max-[18rem]:min-w-0 items-center justify-center gap-0.5 rounded-control px-1 text-2xs font-semibold whitespace-nowrap text-muted transition-colors active:bg-neutral-soft aria-expanded:bg-blue-soft aria-expanded:text-blue aria-pressed:bg-blue-soft aria-pressed:text-blue"
    >
      <span className="relative">
        <Icone />
        {children}
      </span>
      <span className="max-w-full truncate @max-[18rem]:sr-only">{mot}</span>
    </button>
  );
}

/** A row of a small menu. */
export function EntreeMenu({ icone: Icone, children, ...reste }: Props & { children: ReactNode }) {
  return (
    <button
      type="button"
      {...reste}
      className="flex min-h-12 w-full items-center gap-3 px-4 text-start active:bg-neutral-soft disabled:text-muted"
    >
      <Icone className="text-muted" />
      {children}
    </button>
  );
}
