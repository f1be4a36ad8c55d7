/*
 * Asks the first questions about a lesson: its status, then those that fit the status chosen, and
 * a note. The answers are not held here: they come in as dit and go out whole through changer, so
 * the parent has to pass the new dit back for a choice to show. A lesson that took place brings
 * the question of lateness, an unjustified absence that of waiting, which stays closed until the
 * end of the wait given by finDeLAttente.
 */
import type { ReactNode } from 'react';
import { finDeLAttente } from '../../core/lessons/confirmation-deadline';
import type { Course } from '../../core/lessons/course';
import { isWithOthers } from '../../core/sessions/shared-sessions';
import { formatHeure } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { Appreciation, ChoixDecrits } from '../../ui/choice';
import { CaseACocher, Champ } from '../../ui/field';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { useMaintenant } from '../../ui/use-maintenant';
import type { DitDuCours } from './validation-rules';
import {
  COURSE_VALIDATION_TEXTS,
  VALIDATION_STATUS_LABELS,
  VALIDATION_STATUS_META,
  VALIDATION_STATUSES,
} from './validation-texts';

/**
 * The highest number of minutes the field takes: 150 typed becomes 120. An emptied field counts as
 * 0 and is shown blank, so the placeholder returns.
 */
const RETARD_MAX = 120;

interface Props {
  cours: Course;
  /**
   * In it retard has three states: null is not answered yet, false is on time, true is late. A no
   * also sets minutes to 0, while a yes keeps the minutes there were, and the field for them
   * appears with the yes.
   */
  dit: DitDuCours;
  changer: (dit: DitDuCours) => void;
}

/** The first step: did the lesson take place, was the teacher late, did the teacher wait for the student? */
export function StatusStep({ cours, dit, changer }: Props): ReactNode {
  const langue = useLangueAppli();
  const t = textPicker(COURSE_VALIDATION_TEXTS, langue);
  const libelles = textPicker(VALIDATION_STATUS_LABELS, langue);
  // Before this moment the box for having waited is disabled and drawn unticked, whatever
  // dit.attendu holds, with the hour from which it opens as help.
  const attente = finDeLAttente(cours);
  // Read from a ticking clock, not once, so that the box opens while the teacher looks at it,
  // without a click or a reload.
  const tropTot = useMaintenant(5_000) < attente.getTime();
  // Builds on the dit of this drawing: two calls in one event would each start from it and the
  // second would undo the first. Fields that change together, such as retard and minutes,
  // therefore go in one call. Answers to questions that are no longer shown stay in dit when the
  // status changes.
  const dire = (change: Partial<DitDuCours>) => changer({ ...dit, ...change });
  return (
    <>
      <ChoixDecrits
        libelle={t.statusLabel}
        options={VALIDATION_STATUSES.map((statut) => {
          // The same flag sets the colour of the badge and its words, so they can't disagree.
          const { paid, tone } = VALIDATION_STATUS_META[statut];
          return {
            valeur: statut,
            ton: tone,
            texte: (
              <>
                <span className="flex flex-wrap items-center justify-between gap-2">
                  <b>{libelles[statut].label}</b>
                  <Badge color={paid ? 'success' : 'neutral'}>{paid ? t.countedYes : t.countedNo}</Badge>
                </span>
                <span className="block text-sm">{libelles[statut].description}</span>
              </>
            ),
          };
        })}
        valeur={dit.statut}
        changer={(statut) => dire({ statut })}
      />
      {dit.statut === 'done' && (
        <div className="flex flex-col gap-3">
          <Appreciation
            name="retard"
            libelle={t.lateQuestion}
            options={[
              { valeur: 'non', texte: t.notLate, ton: 'emerald' },
              { valeur: 'oui', texte: t.yesLate, ton: 'amber' },
            ]}
            valeur={dit.retard === null ? null : dit.retard ? 'oui' : 'non'}
            changer={(reponse) =>
              dire({ retard: reponse && reponse === 'oui', minutes: reponse === 'non' ? 0 : dit.minutes })
            }
          />
          {dit.retard && (
            <Champ
              name="minutes"
              type="number"
              libelle={t.lateMinutes}
              placeholder="10"
              value={dit.minutes || ''}
              onChange={(e) => dire({ minutes: Math.min(Number(e.target.value), RETARD_MAX) })}
            />
          )}
        </div>
      )}
      {dit.statut === 'absent_unjustified' && isWithOthers(cours) && <Message ton="amber">{t.absentAll}</Message>}
      {dit.statut === 'absent_unjustified' && (
        <div>
          <h3 className="text-sm font-semibold">{t.waitedQuestion}</h3>
          <p className="text-sm text-muted">{t.waitedDesc}</p>
          <CaseACocher
            name="attendu"
            libelle={t.waitedConfirm}
            aide={tropTot ? t.waitedFrom(formatHeure(attente.toISOString(), langue)) : undefined}
            disabled={tropTot}
            checked={dit.attendu && !tropTot}
            onChange={(e) => dire({ attendu: e.target.checked })}
          />
        </div>
      )}
      <MotifFacultatif
        libelle={t.note}
        placeholder={t.notePlaceholder}
        rows={2}
        value={dit.note}
        onChange={(e) => dire({ note: e.target.value })}
      />
    </>
  );
}
