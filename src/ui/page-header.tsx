/*
 * Draws the top of a page: its title, with an optional icon, kicker, subtitle, actions and refresh
 * button. The refresh button keeps its own busy state, so a caller only hands over a function that
 * returns a promise and holds no loading flag for it.
 */
import { RotateCw, type LucideIcon } from 'lucide-react';
import { useState, type ComponentType, type ReactNode } from 'react';
import { boutonSecondPetit, carreIcone } from './classes';

interface Props {
  title: string;
  subtitle?: string;
  icon?: LucideIcon | ComponentType<{ className?: string }>;
  kicker?: string;
  actions?: ReactNode;
  /**
   * Its result is ignored: the promise only tells the button when to stop spinning.
   */
  onRefresh?: () => Promise<unknown>;
}

export function PageHeader({ title, subtitle, icon: Icone, kicker, actions, onRefresh }: Props) {
  return (
    <header className="flex flex-col gap-3 sm:flex-row sm:items-center">
      <div className={`flex min-w-0 flex-1 gap-3 ${kicker || subtitle ? 'items-start' : 'items-center'}`}>
        {Icone && (
          <span className={`${carreIcone} bg-blue-soft text-blue-ink`}>
            <Icone className="size-6" aria-hidden />
          </span>
        )}
        <div className="min-w-0">
          {kicker && <p className="text-xs font-semibold tracking-wider text-blue uppercase">{kicker}</p>}
          <h1 className="text-xl font-semibold">{title}</h1>
          {subtitle && <p className="text-sm text-muted">{subtitle}</p>}
        </div>
      </div>
      {(actions || onRefresh) && (
        <div className="flex flex-wrap items-center gap-2">
          {onRefresh && <Actualiser onRefresh={onRefresh} />}
          {actions}
        </div>
      )}
    </header>
  );
}

function Actualiser({ onRefresh }: { onRefresh: () => Promise<unknown> }) {
  const [refreshing, setRefreshing] = useState(false);

  function actualiser() {
    setRefreshing(true);
    // A moment longer, so that even an instant refresh is seen.
    const finir = () => setTimeout(() => setRefreshing(false), 400);
    // `finir` handles success and failure alike, so the button is freed either way. A rejection
    // ends here unseen; `onRefresh` has to report its own errors.
    onRefresh().then(finir, finir);
  }

  // While busy the button is `aria-disabled` with no click handler, not `disabled`, so it keeps
  // the keyboard focus and a second click starts nothing.
  return (
    <button
      type="button"
      title="Actualiser la page"
      aria-disabled={refreshing || undefined}
      onClick={refreshing ? undefined : actualiser}
      className={boutonSecondPetit}
    >
      <RotateCw className={`size-4 ${refreshing ? 'animate-spin' : ''}`} />
      {refreshing ? 'Actualisation...' : 'Actualiser'}
    </button>
  );
}
