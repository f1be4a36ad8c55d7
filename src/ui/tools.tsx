import type { ButtonHTMLAttributes, ComponentType, ReactNode } from 'react';
import { boutonIcone } from './classes';

type Props = ButtonHTMLAttributes<HTMLButtonElement> & { icone: ComponentType<{ className?: string }> };

/** An icon alone, in a bar whose signs everybody knows; `aria-label` or `title` says what it does. */
export function BoutonIcone({ icone: Icone, ...reste }: Props) {
  return (
    <button type="button" {...reste} className={`${boutonIcone} disabled:text-neutral-line aria-expanded:text-blue`}>
      <Icone />
    </button>
  );
}

/** An icon above its word, in a bar of tools; the chosen one is blue. */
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
      className="flex min-h-12 min-w-11 flex-col items-center justify-center gap-0.5 rounded-control px-1 text-2xs font-semibold whitespace-nowrap text-muted transition-colors active:bg-neutral-soft aria-expanded:bg-blue-soft aria-expanded:text-blue aria-pressed:bg-blue-soft aria-pressed:text-blue"
    >
      <span className="relative">
        <Icone />
        {children}
      </span>
      {mot}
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
