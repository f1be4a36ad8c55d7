/*
 * Draws a choice as a full-width button with an icon, a label and a second line. A non-empty
 * disabledReason switches the button off, takes the place of the description and removes the
 * arrow. It keeps no state.
 */
import { ChevronRight, TriangleAlert, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { carreIcone, carte } from '../../ui/classes';
import { FOND } from '../../ui/tones';

interface Props {
  icon: LucideIcon;
  label: ReactNode;
  desc: ReactNode;
  /** Why it can't be chosen. */
  disabledReason?: string | null;
  /**
   * Stands before the reason, so it is needed only where a tile can be off.
   */
  unavailableLabel?: string;
  /** The one to begin with. */
  highlighted?: boolean;
  onClick: () => void;
}

/** One choice of a dialog: what it does, and why not where it is off. */
export function SessionActionTile(props: Props) {
  const { icon: Icone, label, desc, disabledReason, unavailableLabel, highlighted = false, onClick } = props;
  // The highlight wins over the reason for the frame, but not for the icon. The hub therefore
  // highlights a tile only when it has no reason.
  const cadre = highlighted
    ? 'rounded-card border border-blue bg-blue-soft'
    : disabledReason
      ? 'rounded-card border border-dashed border-edge text-muted'
      : carte;
  return (
    <button
      type="button"
      disabled={Boolean(disabledReason)}
      onClick={onClick}
      className={`${cadre} flex w-full items-center gap-3 p-3 text-start`}
    >
      <span
        className={`${carreIcone} ${disabledReason ? FOND.neutral : highlighted ? 'bg-surface text-blue' : FOND.blue}`}
      >
        <Icone />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{label}</span>
        <span className="block text-sm text-muted">
          {disabledReason ? (
            <>
              <TriangleAlert className="me-1 inline size-4 align-text-bottom" />
              {unavailableLabel} · {disabledReason}
            </>
          ) : (
            desc
          )}
        </span>
      </span>
      {!disabledReason && <ChevronRight className="text-muted rtl:-scale-x-100" />}
    </button>
  );
}
