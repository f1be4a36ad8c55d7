/*
 * Renders a teacher's past lessons as one folding section per month, with counts in its heading
 * and a table of lessons inside. The list arrives already sorted and counted; here it is only
 * shown. The first month starts open, and the month that holds the lesson just confirmed is asked
 * to show itself. A lesson still marked as scheduled gets a button to request its reopening, so
 * the teacher is handed down to each row.
 */
import { Inbox } from 'lucide-react';
import { memo, useState, type ReactNode } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import type { Course } from '../../core/lessons/course';
import { formatDateHeure, formatMois, formatShortDateTime } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { EmptyState } from '../../ui/empty-state';
import { Repliable } from '../../ui/folding';
import { Noms } from '../../ui/isolated';
import { useFocusTarget } from '../../ui/use-focus-target';
import { cellule, celluleDate, celluleMatiere, celluleNom, LessonTable, rangeeDeCours } from './lesson-table';
import { DemandeDeReouverture } from './unlock-button';
import type { MoisDeCours } from './validation-lists';
import { VALIDATIONS_TEXTS } from './validations-page-texts';

/**
 * Text key and badge colour by status. 'scheduled' is left out because `statut` answers it first.
 * `satisfies` rejects a key that is no status, yet keeps the literal types that `t` and `Badge`
 * receive.
 */
const STATUTS = {
  done: ['tch.val.statusDone', 'success'],
  absent_justified: ['tch.val.statusJustified', 'warning'],
  absent_unjustified: ['tch.val.statusUnjustified', 'danger'],
  cancelled: ['tch.val.statusCancelled', 'neutral'],
  platform_issue: ['tch.val.statusPlatform', 'purple'],
} as const satisfies Partial<Record<Course['status'], unknown>>;

/** What became of the lessons of the last sixty days, month by month; `valide` has just been confirmed. */
export const ValidationHistory = memo(function ValidationHistory(props: {
  prof: AuthUser;
  mois: MoisDeCours[];
  /**
   * The id of a lesson, not a month; when it is left out, no row is highlighted.
   */
  valide?: string;
}) {
  const { t } = useLang();
  const textes = textPicker(VALIDATIONS_TEXTS, useLangueAppli());
  if (props.mois.length === 0) {
    return (
      <div className="px-4 pb-4">
        <EmptyState icon={Inbox} title={t('tch.val.no60d')} />
      </div>
    );
  }
  // `mois` serves as the React key, so a month may appear only once in the list. The badge for
  // unconfirmed lessons is left out at zero, while the one for confirmed lessons stands even then.
  return (
    <div className="divide-y divide-line border-t border-line">
      {props.mois.map(({ mois, cours, confirmes, nonConfirmes }, rang) => (
        <Mois key={mois} prof={props.prof} mois={mois} cours={cours} premier={rang === 0} valide={props.valide}>
          <Badge color="success">
            {confirmes} {textes.countValidated}
          </Badge>
          {nonConfirmes > 0 && (
            <Badge color="danger">
              {nonConfirmes} {textes.countUnconfirmed}
            </Badge>
          )}
        </Mois>
      ))}
    </div>
  );
});

interface MoisProps {
  prof: AuthUser;
  mois: string;
  cours: readonly Course[];
  /**
   * Whether the section starts open; later changes of it don't reach the `ouvert` state.
   */
  premier: boolean;
  valide?: string;
  /** How many were confirmed, and how many not. */
  children: ReactNode;
}

/** Only an open month has its rows: a busy teacher has a hundred in each. */
function Mois({ prof, mois, cours, premier, valide, children }: MoisProps) {
  const langue = useLangueAppli();
  const { t } = useLang();
  const textes = textPicker(VALIDATIONS_TEXTS, langue);
  const matiere = useSubjectLabel();
  const { rowFocusProps } = useFocusTarget();
  // Starts with the same value that `Repliable` gets as `ouvert`; if the two differed, an open
  // section could stand without its table. After that only `basculer` changes it.
  const [ouvert, setOuvert] = useState(premier);
  // These three and the three added in the table name the six cells of `ligne`, in the same order:
  // a column moved in one place must be moved in the other.
  const titres = (['dateTime', 'student', 'subject'] as const).map((titre) => t(`tch.val.${titre}`));
  return (
    <Repliable
      ouvert={premier}
      montrer={cours.some(({ id }) => id === valide)}
      basculer={setOuvert}
      padded={false}
      titre={<span className="inline-block first-letter:uppercase">{formatMois(mois, langue)}</span>}
      detail={<span className="flex flex-wrap gap-1.5">{children}</span>}
    >
      {ouvert && (
        <LessonTable titres={[...titres, textes.status, textes.confirmedAt, textes.note]}>
          {cours.map(ligne)}
        </LessonTable>
      )}
    </Repliable>
  );

  // A function declaration, so the table above can already use it; it reads the language, the
  // texts and `valide` from the component around it.
  function ligne(un: Course) {
    const { id, date, allStudentNames, subject, status, note, validatedAt } = un;
    const aRouvrir = status === 'scheduled';
    // `className` is taken out and joined to the row's own classes below: left in the spread, it
    // would be overwritten by them.
    const { className, ...cible } = rowFocusProps(id);
    const vientDeLEtre = id === valide;
    // The green of a lesson just confirmed wins over this colour, even while its status still
    // reads 'scheduled'.
    const fond = aRouvrir ? 'bg-rose-soft' : '';
    // These captions are for narrow screens only and vanish from the `sm` width up. The note's
    // cell changes there as well: a cancelled lesson without a note shows '-' on a wide screen and
    // no cell on a narrow one, while a scheduled lesson without a note has just the button.
    const legende = 'text-xs font-semibold text-muted sm:hidden';
    return (
      <tr
        key={id}
        {...cible}
        className={`${rangeeDeCours} ${vientDeLEtre ? 'bg-emerald-soft ring-2 ring-emerald-ink ring-inset' : fond} ${className}`}
      >
        <td className={celluleDate}>
          {vientDeLEtre && '✓ '}
          {formatDateHeure(date, langue)}
        </td>
        <td className={celluleNom}>
          <Noms noms={allStudentNames} />
        </td>
        <td className={celluleMatiere}>
          <Badge color="blue">{matiere(subject)}</Badge>
        </td>
        <td className={`${cellule} max-sm:col-start-3 max-sm:row-start-1`}>{statut(status)}</td>
        <td className={`${celluleMatiere} text-sm max-sm:col-span-2`}>
          <span className={legende}>{textes.confirmedAt} </span>
          {validatedAt ? <bdi>{formatShortDateTime(validatedAt, langue)}</bdi> : '—'}
        </td>
        <td
          title={note ?? undefined}
          className={`${cellule} max-w-40 text-sm max-sm:col-span-3 max-sm:max-w-full ${note || aRouvrir ? '' : 'max-sm:hidden'}`}
        >
          {(note || !aRouvrir) && (
            <span className="flex items-baseline gap-1">
              <span className={legende}>{textes.note}</span>
              <span dir="auto" className="min-w-0 flex-1 truncate">
                {note || '-'}
              </span>
            </span>
          )}
          {aRouvrir && (
            <div className="max-sm:mt-2">
              <DemandeDeReouverture cours={un} prof={prof} />
            </div>
          )}
        </td>
      </tr>
    );
  }

  function statut(status: Course['status']) {
    if (status === 'scheduled') return <Badge color="danger">{textes.lockedPill}</Badge>;
    // `hasOwn` keeps a name inherited from Object, such as "toString", from passing as a known
    // status. A status without an entry is shown as it is stored, on a plain badge.
    const connu = Object.hasOwn(STATUTS, status) && STATUTS[status as keyof typeof STATUTS];
    return connu ? <Badge color={connu[1]}>{t(connu[0])}</Badge> : <Badge>{status}</Badge>;
  }
}
