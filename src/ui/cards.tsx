/*
 * Draws two kinds of card on the same base class: a small one for a single figure, and a titled
 * frame around any content. Both take a tone by name and look its classes up in shared tables, and
 * neither keeps state: what is shown follows from the props alone.
 */
import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { carte } from './classes';
import { FOND, TRAIT, type TonDeCarte } from './tones';

interface KpiProps {
  label: string;
  value: string | number;
  icon?: LucideIcon;
  /**
   * There is no neutral direction: `up` false gives a rose ↓, so leave the trend out for an
   * unchanged figure. The arrow is added here, before `value`.
   */
  trend?: { up: boolean; value: string };
  /**
   * Colours only the square behind the icon; without an icon it has no effect.
   */
  accent?: TonDeCarte;
  subtitle?: string;
}

/** One figure with its caption. */
export function KpiCard({ label, value, icon: Icone, trend, accent = 'blue', subtitle }: KpiProps) {
  // The figure's row is one line high, wraps and hides its overflow: an icon that doesn't fit
  // beside the figure drops to a second line and is cut off there.
  return (
    <div className={`${carte} flex min-w-0 flex-col p-3`}>
      <p className="text-xs font-semibold text-muted">{label}</p>
      {/* The icon is there where the figure leaves it room. */}
      <div className="mt-auto box-content flex h-lh flex-wrap items-end justify-between gap-x-2 overflow-hidden pt-1 text-xl">
        <p className="font-semibold whitespace-nowrap">
          <bdi>{value}</bdi>
          {trend && (
            <span className={`ms-2 text-sm ${trend.up ? 'text-emerald-ink' : 'text-rose-ink'}`}>
              {trend.up ? '↑' : '↓'} {trend.value}
            </span>
          )}
        </p>
        {Icone && (
          <span className={`grid size-7 place-items-center rounded-mark ${FOND[accent]}`}>
            <Icone className="size-4" />
          </span>
        )}
      </div>
      {subtitle && <p className="text-xs text-muted">{subtitle}</p>}
    </div>
  );
}

interface SectionProps {
  /**
   * Without it the whole header goes, and `icon`, `action` and `headerAccent` with it.
   */
  title?: string;
  icon?: LucideIcon;
  action?: ReactNode;
  children: ReactNode;
  padded?: boolean;
  headerAccent?: TonDeCarte;
}

/** A titled card; `padded` false lets a list run to its edges. */
export function SectionCard({
  title,
  icon: Icone,
  action,
  children,
  padded = true,
  headerAccent = 'neutral',
}: SectionProps) {
  return (
    <section className={`${carte} overflow-hidden`}>
      {title && (
        <header
          className={`flex min-h-12 items-center gap-2.5 border-b px-4 py-2 ${FOND[headerAccent]} ${TRAIT[headerAccent]}`}
        >
          {Icone && <Icone className="text-blue" />}
          <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2.5">
            <h2 className="flex-1 basis-24 font-semibold">{title}</h2>
            {action}
          </div>
        </header>
      )}
      <div className={padded ? 'p-4' : ''}>{children}</div>
    </section>
  );
}
