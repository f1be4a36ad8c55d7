/*
 * Draws one conversation as a button with its title, the time of its last message and a badge, and
 * marks it with a dot and a bolder title while unread. Wording and click handler come from the
 * caller.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatRemise } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { ligne } from '../../ui/classes';
import type { SupportThread } from './support-service';

interface Props {
  /**
   * `unreadForStudent` serves teachers' conversations too, as both sides are mapped from the same
   * column.
   */
  fil: SupportThread;
  titre: string;
  badge: ReactNode;
  /** What the dot of an unread conversation means. */
  nonLu: string;
  ouvrir: () => void;
}

/** A conversation in a list. */
export function ThreadRow({ fil, titre, badge, nonLu, ouvrir }: Props) {
  // Built of spans because a button may hold only phrasing content, which goes for `badge` as
  // well.
  return (
    <button type="button" onClick={ouvrir} className={`${ligne} -outline-offset-3`}>
      <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-1">
        <span className="min-w-0 flex-1 basis-32">
          <span className={`flex items-baseline gap-2.5 ${fil.unreadForStudent ? 'font-semibold' : ''}`}>
            {fil.unreadForStudent && (
              <span className="size-2.5 shrink-0 rounded-full bg-blue">
                <span className="sr-only">{nonLu}</span>
              </span>
            )}
            <bdi className="min-w-0 wrap-anywhere">{titre}</bdi>
          </span>
          <span className="block text-sm text-muted">{formatRemise(fil.lastMessageAt, useLangueAppli())}</span>
        </span>
        {badge}
      </span>
      <ChevronRight className="text-muted rtl:-scale-x-100" />
    </button>
  );
}
