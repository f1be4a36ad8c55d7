/*
 * Draws one lesson as a list item, with its hours, subject, people and state, and the button to
 * join while the lesson is open. The card keeps no state of its own: each render derives
 * everything from the lesson, the viewer's mode and the instant `maintenant` that the week hands
 * down. `etatCarteCours` gives one value that picks both the colour and the wording of the badge,
 * so the two can't disagree.
 */
import { Clock } from 'lucide-react';
import { manqueParUnAutre } from '../../core/lessons/attendance';
import type { Course } from '../../core/lessons/course';
import { coursTermine, dansFenetreCours, dureeCours, finCours } from '../../core/lessons/lesson-window';
import { dateFormat } from '../../l10n/dates';
import { rescheduleReasonLabel } from '../../l10n/reschedule-reasons';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { badge, carte } from '../../ui/classes';
import { Isole } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { BoutonRejoindre } from '../classroom/join-button';
import { autresPersonnes } from '../classroom/lesson-people';
import { etatCarteCours, type EtatCarte } from './week';

const formatReport = dateFormat({ day: 'numeric', month: 'numeric', year: 'numeric' });

export type ModePlanning = 'eleve' | 'parent' | 'professeur';

/**
 * The type asks for a colour for each EtatCarte: a state added in ./week won't compile until it
 * has one here.
 */
const COULEURS_STATUT: Record<EtatCarte, string> = {
  scheduled: '#f97316',
  waiting: '#f97316', // it is still planned
  done: '#10b981',
  reported: '#3b82f6',
};

export function CourseCard({ c, mode, maintenant }: { c: Course; mode: ModePlanning; maintenant: number }) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  const personnes = autresPersonnes(c, mode === 'professeur', t);
  const duree = dureeCours(c);
  const etat = etatCarteCours(c);
  const couleur = { backgroundColor: COULEURS_STATUT[etat] };
  // Tests the raw status, not `etat`: a lesson that stands in for another has the badge "reported"
  // while its status is still "scheduled", and it can be joined. Parents get neither the button
  // nor the hint about its opening.
  const aVenir = mode !== 'parent' && c.status === 'scheduled';
  // A lesson that has been given a new date doesn't open at the old one, even inside its window.
  const ouvert = aVenir && !c.rescheduledToDate && dansFenetreCours(c.date, duree, maintenant);

  // At most one remark follows the badge, the first that applies: the new date, then a classmate's
  // absence, then an unjustified absence.
  return (
    <li className={`${carte} @container relative flex flex-col gap-3 p-4 ps-5`}>
      <span aria-hidden className="absolute inset-y-3 start-0 w-1 rounded-e-full" style={couleur} />
      <div className="flex flex-wrap gap-x-4 gap-y-2">
        <div className="min-w-[6.5rem] shrink-0">
          <p className="font-semibold tabular-nums">
            <Isole>
              {heureMinute(new Date(c.date))} – {heureMinute(new Date(finCours(c.date, duree)))}
            </Isole>
          </p>
          <p className="flex items-center gap-1.5 text-sm text-muted">
            <Clock className="size-4" />
            {t.minutes(duree)}
          </p>
        </div>
        <div className="min-w-0 flex-1 basis-32">
          <p className="font-semibold">{matiere(c.subject)}</p>
          {personnes && <p className="text-sm text-muted">{personnes}</p>}
          <div className="mt-1.5 flex flex-wrap items-center gap-x-2 gap-y-1 text-sm">
            <Suite
              parties={[
                <span key="etat" className={`${badge} text-ink`} style={couleur}>
                  {t.statuts[etat]}
                </span>,
                c.rescheduledToDate
                  ? t.reporteAu(formatReport(c.rescheduledToDate, langue))
                  : manqueParUnAutre(c)
                    ? rescheduleReasonLabel('absence_classmate', langue)
                    : c.status === 'absent_unjustified' && t.absenceNonJustifiee,
              ]}
            />
            {aVenir && !ouvert && !coursTermine(c.date, duree, maintenant) && (
              <span className="ms-auto text-muted">{t.ouvre15}</span>
            )}
          </div>
        </div>
      </div>
      {ouvert && <BoutonRejoindre coursId={c.id} professeur={mode === 'professeur'} />}
    </li>
  );
}

/**
 * The time on the device's clock, in 24 hours whatever the language: "14:05:00 GMT+0100" is cut to
 * "14:05".
 */
function heureMinute(date: Date): string {
  return date.toTimeString().slice(0, 5);
}
