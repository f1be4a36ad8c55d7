/*
 * Draws one student's foldable row and, inside it, a button for each work handed in. The group
 * arrives with its counts and dates already worked out; the components only choose badges, labels
 * and formats from them. Nothing is stored here: a click hands the work back through `ouvrir`, and
 * the next props decide what is shown.
 */
import { Check, ChevronRight, Eye } from 'lucide-react';
import { formatDayAndMonth, formatRemise } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { ligne } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Initiale } from '../../ui/initial';
import { Suite } from '../../ui/sequence';
import type { useFocusTarget } from '../../ui/use-focus-target';
import { isCorrected } from '../records/answers';
import { titreLisible } from '../records/titles';
import type { ReceivedHomework, StudentHomeworkGroup } from './received-homework';
import { REVIEW_TEXTS } from './review-texts';

/**
 * `vise` is compared by identity with the entries of `groupe.items`, so it must be the very object
 * held there. An equal copy would neither unfold the row nor receive `marque`.
 */
interface Props {
  groupe: StudentHomeworkGroup;
  /** The work that the page's address names. */
  vise: ReceivedHomework | undefined;
  /** What makes it stand out. */
  marque: ReturnType<ReturnType<typeof useFocusTarget>['focusProps']>;
  ouvrir: (travail: ReceivedHomework) => void;
}

/** A student's row; it unfolds what was handed in. */
export function StudentWorks({ groupe, vise, marque, ouvrir }: Props) {
  // `pendingCount` is taken from the group and not recounted from `items`. Whoever changes a work
  // must renew the group too, or the badge and the lines below it disagree.
  const { studentName, subjects, lastDate, pendingCount, items } = groupe;
  const langue = useLangueAppli();
  const t = textPicker(REVIEW_TEXTS, langue);
  // Handed straight to `subjects.map` below, so it also receives the index and the array as
  // further arguments.
  const matiere = useSubjectLabel();
  // `ouvert` is undefined when no work is named and false when the named one is another student's.
  // Spreading `false` into an `li` adds no props, so only the named work gets `marque`.
  return (
    <Repliable
      groupe="eleves"
      ouvert={vise && items.includes(vise)}
      padded={false}
      signe={<Initiale nom={studentName} />}
      titre={
        <span className="flex flex-wrap items-center gap-x-3 gap-y-1">
          <span className="max-w-full flex-1 basis-24">
            <bdi>{studentName}</bdi>
          </span>
          {pendingCount > 0 ? (
            <Badge color="warning">{t.nPending(pendingCount)}</Badge>
          ) : (
            <Etat icone={Check} texte={t.upToDate} />
          )}
        </span>
      }
      sousTitre={
        <Suite parties={[...subjects.map(matiere), t.nHomework(items.length), formatDayAndMonth(lastDate, langue)]} />
      }
    >
      <ul className="divide-y divide-line border-t border-line bg-ground">
        {items.map((travail) => (
          <li key={travail.submissionId} {...(travail === vise && marque)}>
            <LigneTravail travail={travail} ouvrir={() => ouvrir(travail)} />
          </li>
        ))}
      </ul>
    </Repliable>
  );
}

/**
 * The first state that holds wins: corrected, then read, then new. A corrected work that also has
 * `readAt` therefore shows only as corrected.
 */
function LigneTravail({ travail, ouvrir }: { travail: ReceivedHomework; ouvrir: () => void }) {
  // For a `kind` other than 'examen', the first entry given to `Suite` is `false`, not a label.
  const { homeworkTitle, kind, subject, submittedAt, attachmentUrls } = travail;
  const langue = useLangueAppli();
  const t = textPicker(REVIEW_TEXTS, langue);
  const matiere = useSubjectLabel();
  return (
    <button type="button" onClick={ouvrir} className={`${ligne} -outline-offset-3`}>
      <span className="min-w-0 flex-1">
        <span className="flex flex-wrap items-center gap-x-3">
          <span className="max-w-full flex-1 basis-32">
            <bdi>{titreLisible(homeworkTitle, langue)}</bdi>
          </span>
          {isCorrected(travail, kind) ? (
            <Etat icone={Check} texte={t.corrected} ton="text-emerald-ink" />
          ) : travail.readAt ? (
            <Etat icone={Eye} texte={t.read} />
          ) : (
            <Badge color="success">{t.isNew}</Badge>
          )}
        </span>
        <Suite
          className="text-sm text-muted"
          parties={[
            kind === 'examen' && <b className="text-purple-ink">{t.kindExam}</b>,
            matiere(subject),
            formatRemise(submittedAt, langue),
            t.nFiles(attachmentUrls.length),
          ]}
        />
      </span>
      <ChevronRight className="text-muted rtl:-scale-x-100" />
    </button>
  );
}

/**
 * `icone` is renamed with a capital because JSX takes a lower-case tag for an HTML element.
 */
function Etat({ icone: Icone, texte, ton = 'text-muted' }: { icone: typeof Check; texte: string; ton?: string }) {
  return (
    <span className={`flex items-center gap-1.5 text-sm font-normal ${ton}`}>
      <Icone className="size-4" />
      {texte}
    </span>
  );
}
