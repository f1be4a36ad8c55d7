/*
 * Shows one student's attendance over the past six months: three figures on top and, below them, a
 * card for each missed or moved lesson. One loaded list of lessons feeds the figures, the choice
 * of cards and the check whether a lesson was made up, so they cannot disagree about the data. The
 * cards only display what they are given.
 */
import { assiduiteDe, manqueParUnAutre } from '../../core/lessons/attendance';
import type { Course } from '../../core/lessons/course';
import { getCoursesInRange } from '../../core/lessons/courses-service';
import { rescheduleReasonOf } from '../../core/lessons/moved-lessons';
import { trueNow } from '../../core/time/true-time';
import { ajouterMois } from '../../core/time/week';
import { formatDateHeure } from '../../l10n/dates';
import { rescheduleReasonLabel } from '../../l10n/reschedule-reasons';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { KpiCard } from '../../ui/cards';
import { carte } from '../../ui/classes';
import { GlypheAlerte } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { autresPersonnes } from '../classroom/lesson-people';
import { absencesDe, estRattrape } from './attendance';

/**
 * The clock is read once, so both ends of the range come from the same instant. At noon on 15 July
 * the range runs from 15 January to that moment, which leaves later lessons out.
 */
async function chargerAbsences(eleveId: string): Promise<Course[]> {
  const maintenant = new Date(trueNow());
  return getCoursesInRange(ajouterMois(maintenant, -6).toISOString(), maintenant.toISOString(), eleveId);
}

/** The attendance of the last six months, with every lesson that did not take place. */
export function AbsencesEleve({ eleveId }: { eleveId: string }) {
  const t = useTextesAppli();
  const etat = useDonnees(() => chargerAbsences(eleveId), [eleveId], ['courses']);
  // The empty list stands in until data arrives, so the hook in the next statement runs on every
  // render, as React requires.
  const cours = etat.donnees ?? [];
  const { faits, absences, pourcent } = assiduiteDe(cours, useMaintenant(60_000));
  // Only the lessons kept here become cards, but estRattrape gets the full list, so it can also
  // look at lessons that have no card.
  const lignes = absencesDe(cours);
  return (
    <div className="flex flex-col gap-4">
      <PageHeader icon={GlypheAlerte} title={t.sections.absences} subtitle={t.sixMois} />
      <EtatListe etat={etat}>
        <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,7rem),1fr))] gap-3">
          <KpiCard value={faits} label={t.coursEffectues} />
          <KpiCard value={absences} label={t.absencesMot} />
          <KpiCard value={pourcent === null ? '—' : `${pourcent} %`} label={t.assiduite} />
        </div>
        {lignes.length === 0 ? (
          <p className="text-muted">{t.aucuneAbsence}</p>
        ) : (
          <ul className="flex flex-col gap-3">
            {lignes.map((c) => (
              <LigneAbsence key={c.id} c={c} rattrape={estRattrape(c, cours)} />
            ))}
          </ul>
        )}
      </EtatListe>
    </div>
  );
}

/**
 * The order of the badge tests matters: a lesson still awaiting an answer shows as waiting even if
 * its status is already absent_unjustified. Red is kept for an unjustified absence that
 * manqueParUnAutre does not attribute to someone else. The rest are amber, worded as justified
 * when absenceKind is "alone" and otherwise by the reason for the move.
 */
function LigneAbsence({ c, rattrape }: { c: Course; rattrape: boolean }) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  return (
    <li className={`${carte} p-4`}>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <Suite parties={[matiere(c.subject), formatDateHeure(c.date, langue)]} className="font-semibold" />
        {c.awaitsAnswer ? (
          <Badge color="warning">{t.statuts.waiting}</Badge>
        ) : c.status === 'absent_unjustified' && !manqueParUnAutre(c) ? (
          <Badge color="danger">{t.absenceNonJustifiee}</Badge>
        ) : (
          <Badge color="warning">
            {c.absenceKind === 'alone' ? t.absenceJustifiee : rescheduleReasonLabel(rescheduleReasonOf(c), langue)}
          </Badge>
        )}
      </div>
      <Suite
        parties={[
          autresPersonnes(c, false, t),
          c.rescheduledToDate && (rattrape ? t.rattrapeLe : t.reporteAu)(formatDateHeure(c.rescheduledToDate, langue)),
        ]}
        className="text-sm text-muted"
      />
    </li>
  );
}
