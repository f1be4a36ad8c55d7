/*
 * Loads a teacher's week for one session and lets the user pick weekly lesson times in it. The
 * hook yields the week in the form of useDonnees; the component takes such a state from its
 * caller, moves the week to the display zone with semaineVersFuseau and hands it to the grid. It
 * holds no choice of its own: the picks come in through choisis and the new list goes out through
 * changer, so the caller has to pass that list back in.
 */
import { semaineVersFuseau } from '../../core/time/weekly-times';
import { useDisplayTimezone } from '../../core/timezone/use-display-timezone';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { timezoneLabel } from '../../l10n/time-zones';
import { Isole, TexteChiffre } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { type EtatDonnees, useDonnees } from '../../ui/use-donnees';
import { type GridSlotSelection, basculer } from './chosen-times';
import { SLOT_CHANGE_TEXTS } from './slot-change-texts';
import { type PlanningDuProf, type PlanningHebdo, fetchWeeklyPlanning } from './teacher-week-service';
import { WeeklyAvailabilityGrid } from './weekly-availability-grid';
import type { WeeklySlot } from './weekly-slots';

/**
 * Without a teacher id nothing is fetched and this empty week counts as loaded data, so callers
 * need not tell "no teacher" from "still loading".
 */
const SANS_PROF: PlanningDuProf = { availability: [], prayers: [], booked: [] };

export function usePlanningDuProf(teacherId: string, sessionId: string): EtatDonnees<PlanningDuProf> {
  return useDonnees(
    async () => (teacherId ? fetchWeeklyPlanning(teacherId, sessionId) : SANS_PROF),
    [teacherId, sessionId],
    ['courses', 'sessions', 'rattrapage_requests'],
  );
}

interface Props {
  titre: string;
  planning: Omit<EtatDonnees<PlanningHebdo>, 'anticiper'>;
  /**
   * Read only where sousTitre is absent; null then becomes an empty name.
   */
  professeur?: string | null;
  /** Whose week it is, in other words than the usual ones. */
  sousTitre?: string;
  /** When the dialog opened: the times of the week go by one clock until it closes. */
  maintenant: Date;
  /** Present or former lesson times of the student, to be marked. */
  siens: readonly WeeklySlot[];
  /**
   * In minutes: both the lesson length of the grid and the brickMin of its buffer.
   */
  duree: number;
  choisis: readonly GridSlotSelection[];
  /**
   * At 0 only the title and a load error remain; counter, subtitle, spinner and grid all need
   * more.
   */
  maximum: number;
  /**
   * Gets the whole new list, not the tapped time: with a maximum of 1, another time replaces the
   * first.
   */
  changer: (choisis: GridSlotSelection[]) => void;
}

/** Weekly lesson times to be chosen in the free week of a teacher, on the clock of the user; no week where none is. */
export function ChoixDuPlanning(props: Props) {
  const { titre, planning, professeur, sousTitre, maintenant, siens, duree, choisis, maximum, changer } = props;
  const langue = useLangueAppli();
  const { tz, isReference } = useDisplayTimezone();
  const t = textPicker(SLOT_CHANGE_TEXTS, langue);
  const { donnees, erreur, recharger } = planning;
  // Falsy as long as donnees is, which is what the spinner goes by. The student's own times take
  // the same conversion as the week, or their marks would lie on another clock than the grid.
  const semaine = donnees && semaineVersFuseau({ ...donnees, highlight: [...siens] }, tz, maintenant);

  return (
    <section className="flex flex-col gap-2">
      <div className="flex items-baseline justify-between gap-3">
        <h3 className="font-semibold">
          <TexteChiffre>{titre}</TexteChiffre>
        </h3>
        {maximum > 0 && (
          <span className="font-semibold text-blue">
            <Isole>
              {choisis.length}/{maximum}
            </Isole>
          </span>
        )}
      </div>
      {maximum > 0 && (
        <p className="text-sm text-muted">
          {sousTitre ?? t.teacherPlanning(professeur ?? '')}
          {!isReference && ` · ${timezoneLabel({ isReference }, langue)}`}
        </p>
      )}
      {erreur && <LigneErreur recharger={recharger} />}
      {maximum > 0 && !semaine && !erreur && <Chargement />}
      {maximum > 0 && semaine && (
        <WeeklyAvailabilityGrid
          availability={semaine.availability}
          booked={semaine.booked}
          prayers={semaine.prayers}
          highlightSlots={semaine.highlight}
          selected={choisis}
          maxSelections={maximum}
          slotDuration={duree}
          smartBuffer={{ bufferMin: 5, brickMin: duree }}
          onSelect={(choix) => changer(basculer(choisis, choix, maximum))}
        />
      )}
    </section>
  );
}
