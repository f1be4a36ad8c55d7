/*
 * Renders one clickable row with an icon, a title and a line of detail. It keeps no state: the
 * caller decides what a click does and when the row is busy or disabled.
 */
import { ChevronRight, LoaderCircle, type LucideIcon } from 'lucide-react';
import { ligne } from '../../ui/classes';

interface Props {
  icone: LucideIcon;
  titre: string;
  detail: string;
  /**
   * Swaps the icon for a spinner but does not block clicks; that takes disabled as well.
   */
  occupe: boolean;
  /**
   * Dims the row only if it is not the busy one.
   */
  disabled: boolean;
  onClick: () => void;
}

/** One thing that can be changed about a subscription. */
export function ManagementRow({ icone: Icone, titre, detail, occupe, disabled, onClick }: Props) {
  return (
    <button
      type="button"
      disabled={disabled}
      onClick={onClick}
      className={`${ligne} -outline-offset-3 ${disabled && !occupe ? 'opacity-50' : ''}`}
    >
      {occupe ? <LoaderCircle className="animate-spin text-blue" /> : <Icone className="text-blue" />}
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{titre}</span>
        <span className="block text-sm text-muted">{detail}</span>
      </span>
      <ChevronRight className="text-muted rtl:-scale-x-100" />
    </button>
  );
}
