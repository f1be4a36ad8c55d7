/*
 * Draws the table of lessons that still wait for the teacher's answer, one row for each course it
 * is given. A row asks validationWindowExpired whether its time is over, and that one answer sets
 * its colour, the layout of its last cell and the branch of action that fills it. An open lesson
 * gets a button that hands the course to ouvrir, so the dialog itself belongs to the parent; a
 * locked one gets DemandeDeReouverture instead. Nothing is kept here about the list: a lesson
 * leaves the table when the parent passes another cours.
 */
import { Lock } from 'lucide-react';
import type { AuthUser } from '../../core/auth/auth-user';
import { validationWindowExpired } from '../../core/lessons/confirmation-deadline';
import type { Course } from '../../core/lessons/course';
import { formatDateHeure } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonPrincipal } from '../../ui/classes';
import { Noms } from '../../ui/isolated';
import { useFocusTarget } from '../../ui/use-focus-target';
import { cellule, celluleDate, celluleMatiere, celluleNom, LessonTable, rangeeDeCours } from './lesson-table';
import { DemandeDeReouverture } from './unlock-button';
import { reouvertJusqua } from './validation-rules';
import { VALIDATIONS_TEXTS } from './validations-page-texts';

interface Props {
  cours: readonly Course[];
  prof: AuthUser;
  /**
   * In milliseconds, from the parent's clock, so a lock is judged by the same moment as the
   * parent's lists. A new value redraws the rows and can lock an open lesson without a reload.
   */
  maintenant: number;
  ouvrir: (cours: Course) => void;
}

/** The lessons of which the teacher has to say what became of them; a locked one can be asked to be reopened. */
export function LessonsToConfirm({ cours, prof, maintenant, ouvrir }: Props) {
  const langue = useLangueAppli();
  const { t } = useLang();
  const textes = textPicker(VALIDATIONS_TEXTS, langue);
  const matiere = useSubjectLabel();
  const cible = useFocusTarget();

  function action(un: Course, verrouille: boolean) {
    if (!verrouille) {
      // Without a reopening to tell of this is falsy, and the button stands without the green line
      // below it.
      const jusqua = reouvertJusqua(un, maintenant);
      return (
        <>
          <div className="max-sm:col-start-3 max-sm:row-span-3 max-sm:row-start-1 @max-[16rem]:col-span-3 @max-[16rem]:row-span-1 @max-[16rem]:row-start-4 @max-[16rem]:mt-3">
            <button
              type="button"
              aria-label={`${t('tch.val.validateBtn')} — ${un.allStudentNames.join(', ')}, ${formatDateHeure(un.date, langue)}`}
              onClick={() => ouvrir(un)}
              className={boutonPrincipal}
            >
              {t('tch.val.validateBtn')}
            </button>
          </div>
          {jusqua && (
            <p className="mt-1 text-sm text-emerald-ink max-sm:col-span-3">
              {textes.unlockedPill} {formatDateHeure(jusqua, langue)}
            </p>
          )}
        </>
      );
    }
    return (
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
        <p className="flex items-center gap-1.5 text-sm font-semibold text-rose-ink">
          <Lock className="size-4" />
          {textes.lockedPill}
        </p>
        <DemandeDeReouverture cours={un} prof={prof} />
      </div>
    );
  }

  // The five titles stand in the order of the five cells of a row; a new column needs its place in
  // both.
  return (
    <LessonTable
      titres={(['dateTime', 'student', 'subject', 'duration', 'action'] as const).map((titre) => t(`tch.val.${titre}`))}
    >
      {cours.map((un) => {
        // className is taken out of the focus props because the row sets its own: left in the
        // spread, it would be overwritten and the focus style lost.
        const { className, ...reste } = cible.rowFocusProps(un.id);
        // The length goes in as stored; the 60 minutes shown for a missing or zero length are for
        // the cell alone.
        const verrouille = validationWindowExpired(un.date, un.validationUnlockedUntil, un.durationMin, maintenant);
        return (
          <tr key={un.id} {...reste} className={`${rangeeDeCours} ${verrouille ? 'bg-rose-soft' : ''} ${className}`}>
            <td className={celluleDate}>{formatDateHeure(un.date, langue)}</td>
            <td className={celluleNom}>
              <Noms noms={un.allStudentNames} />
            </td>
            <td className={celluleMatiere}>
              <Badge color="blue">{matiere(un.subject)}</Badge>
            </td>
            <td className={`${celluleMatiere} text-sm text-muted`}>
              <bdi>{un.durationMin || 60} min</bdi>
            </td>
            <td className={`${cellule} ${verrouille ? 'max-sm:col-span-3 max-sm:mt-3' : 'max-sm:contents'}`}>
              {action(un, verrouille)}
            </td>
          </tr>
        );
      })}
    </LessonTable>
  );
}
