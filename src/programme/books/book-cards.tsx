/*
 * Draws the cards of a student's books: a test offers a download, a manual can be read in the app
 * and marked as read. Both share one description block, into which each passes its own badge. The
 * cards keep no state: the book, the new flag and the action behind the mark come from the parent.
 */
import { BookOpen, Check, Circle, Download, FileText } from 'lucide-react';
import type { ReactNode } from 'react';
import { webAddress } from '../../core/text/web-address';
import { traduireLibelle } from '../../l10n/notices/phrases';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { boutonPrincipal, boutonTexte, carreIcone } from '../../ui/classes';
import { FOND } from '../../ui/tones';
import { ReadButton } from '../reader/read-button';
import { examDownloadUrl, type StudentBook } from './books-service';
import { MY_BOOKS_TEXTS } from './my-books-texts';

/** A test, to be printed. */
export function TestCard({ livre, nouveau }: { livre: StudentBook; nouveau: boolean }) {
  const langue = useLangueAppli();
  const t = MY_BOOKS_TEXTS[langue];
  // The link appears only when `webAddress` accepts the stored address; otherwise the card still
  // describes the test. The `!` relies on `examDownloadUrl` giving a result for such an address.
  // `no-referrer` keeps the app's own address out of the request.
  return (
    <div className="px-4 py-3">
      <div className="flex items-start gap-3">
        <span className={`${carreIcone} ${FOND.gold}`}>
          <FileText />
        </span>
        <Description livre={livre} badge={nouveau && <Badge color="blue">{t.newBadge}</Badge>} />
      </div>
      {webAddress(livre.downloadUrl) && (
        <a
          href={examDownloadUrl(livre.downloadUrl)!}
          referrerPolicy="no-referrer"
          data-nom={traduireLibelle(livre.title, langue)}
          className={`${boutonPrincipal} mt-3 w-full`}
        >
          <Download />
          {t.download}
        </a>
      )}
    </div>
  );
}

/**
 * `marquer` gets no argument: the parent must already have tied it to this book, and a new
 * `isRead` has to come back through `livre`.
 */
interface ManuelProps {
  livre: StudentBook;
  nouveau: boolean;
  marquer: () => void;
}

/** A book to read in the app, with the student's own mark. */
export function ManualCard({ livre, nouveau, marquer }: ManuelProps) {
  const langue = useLangueAppli();
  const t = MY_BOOKS_TEXTS[langue];
  const { isRead, coverUrl, downloadUrl, title } = livre;
  // The read badge goes before the new one: a book that is both shows only as read. The mark
  // button works in both directions, and its label includes the title, because the same words
  // recur on every manual and a screen reader couldn't tell them apart.
  return (
    <div className="flex flex-wrap gap-4">
      <span className="relative grid aspect-2/3 w-19 shrink-0 place-items-center self-start overflow-hidden rounded-mark bg-neutral-soft text-neutral-ink after:absolute after:inset-y-0 after:start-0 after:w-1.5 after:bg-ink/25">
        {coverUrl ? <img src={coverUrl} alt={title} loading="lazy" className="size-full object-cover" /> : <BookOpen />}
      </span>
      <div className="flex flex-1 basis-40 flex-col">
        <Description
          livre={livre}
          badge={
            isRead ? (
              <Badge color="success">
                <Check className="me-1 size-3.5" />
                {t.read}
              </Badge>
            ) : (
              nouveau && <Badge color="blue">{t.newBadge}</Badge>
            )
          }
        />
        <div className="mt-auto flex flex-wrap items-center gap-x-2 pt-3">
          <ReadButton url={downloadUrl} title={traduireLibelle(title, langue)} />
          <button
            type="button"
            aria-label={`${isRead ? t.markUnread : t.markRead} — ${traduireLibelle(title, langue)}`}
            onClick={marquer}
            className={`${boutonTexte} text-sm`}
          >
            {isRead ? <Check className="size-4" /> : <Circle className="size-4" />}
            {isRead ? t.markUnread : t.markRead}
          </button>
        </div>
      </div>
    </div>
  );
}

/**
 * The title goes through `traduireLibelle`, while category and description appear as stored. Each
 * stands in a `bdi`, so that Arabic and French don't upset each other's order. A `badge` of false
 * renders nothing.
 */
function Description({ livre, badge }: { livre: StudentBook; badge: ReactNode }) {
  const langue = useLangueAppli();
  return (
    <div className="min-w-0 flex-1">
      <p className="flex flex-wrap items-center justify-between gap-x-2 text-xs text-muted">
        <bdi>{livre.category}</bdi>
        {badge}
      </p>
      <h3 className="font-semibold">
        <bdi>{traduireLibelle(livre.title, langue)}</bdi>
      </h3>
      {livre.description && (
        <p className="line-clamp-2 text-sm text-muted">
          <bdi>{livre.description}</bdi>
        </p>
      )}
    </div>
  );
}
