import type { HoraireHebdo } from '../../core/time/paris';
import { type GridSlotSelection, choixEnCreneau, memeChoix } from './chosen-times';
import {
  type AvailabilityWindow,
  type BusySlot,
  type DayGrid,
  type GridChunk,
  type PrayerSlot,
  type SmartBuffer,
  computeWeekGrid,
} from './free-slots';
import { creneauxSeChevauchent, decouperAMinuit, heureDe, timeToMinutes } from './weekly-slots';

/** Monday first. */
export const WEEK_ORDER = [1, 2, 3, 4, 5, 6, 0];

/** What a week is drawn from; all times are on the clock that it shows. */
export interface SemaineAChoisir {
  availability: readonly AvailabilityWindow[];
  booked: readonly BusySlot[];
  prayers?: readonly PrayerSlot[];
  selected: readonly GridSlotSelection[];
  maxSelections: number;
  slotDuration?: number;
  /** The student's present or former lesson times. */
  highlightSlots?: readonly HoraireHebdo[];
  smartBuffer?: SmartBuffer | null;
}

/** One lesson time that can be chosen. */
export interface HoraireLibre extends GridChunk {
  choix: GridSlotSelection;
  choisi: boolean;
  /** It overlaps a chosen one, or all are chosen; never where one is wanted: the choice then moves. */
  ferme: boolean;
}

export interface JourAffiche extends Omit<DayGrid, 'chunks'> {
  dow: number;
  horaires: HoraireLibre[];
  /** Free, but too short for a lesson. */
  restes: GridChunk[];
  siens: HoraireHebdo[];
}

function horaireDe(
  dow: number,
  chunk: GridChunk,
  { selected, maxSelections }: Pick<SemaineAChoisir, 'selected' | 'maxSelections'>,
): HoraireLibre {
  const choix: GridSlotSelection = {
    dayOfWeek: dow,
    startTime: heureDe(chunk.start),
    endTime: heureDe(chunk.end),
    durationMinutes: chunk.end - chunk.start,
  };
  const choisi = selected.some((autre) => memeChoix(autre, choix));
  const chevauche = () => selected.some((autre) => creneauxSeChevauchent(choixEnCreneau(autre), choixEnCreneau(choix)));
  return {
    ...chunk,
    choix,
    choisi,
    ferme: !choisi && maxSelections !== 1 && (selected.length >= maxSelections || chevauche()),
  };
}

/** The days on which the teacher begins to be available, with their lesson times. */
export function semaineAffichee(semaine: SemaineAChoisir): JourAffiche[] {
  const { availability, booked, prayers = [], selected, slotDuration = 60, highlightSlots = [], smartBuffer } = semaine;
  const grille = computeWeekGrid({ availability, busy: booked, prayers, slotDuration, smartBuffer });
  return WEEK_ORDER.filter((dow) => availability.some(({ dayOfWeek }) => dayOfWeek === dow)).map((dow) => {
    const { chunks, ...reste } = grille[dow]!;
    const libres = chunks.filter(({ ok }) => ok);
    // A chosen time that somebody else has taken since can still be given back.
    const perdus = selected
      .filter((choix) => choix.dayOfWeek === dow && !libres.some(({ start }) => heureDe(start) === choix.startTime))
      .map(({ startTime, durationMinutes }): GridChunk => {
        const start = timeToMinutes(startTime);
        return { start, end: start + durationMinutes, ok: true, lane: 0, lanes: 1 };
      });
    return {
      ...reste,
      dow,
      horaires: [...libres, ...perdus].sort((a, b) => a.start - b.start).map((chunk) => horaireDe(dow, chunk, semaine)),
      restes: chunks.filter(({ ok }) => !ok),
      siens: highlightSlots.filter((sien) => sien.dow === dow),
    };
  });
}

/** The first and the last hour on which anybody is available. */
export function heuresDeLaSemaine(availability: readonly AvailabilityWindow[]): { premiere: number; derniere: number } {
  const plages = availability.flatMap(({ dayOfWeek, startHour, startMin, endHour, endMin }) =>
    decouperAMinuit(dayOfWeek, startHour, startMin, endHour, endMin),
  );
  if (plages.length === 0) return { premiere: 0, derniere: 1 };
  return {
    premiere: Math.floor(Math.min(...plages.map(({ debut }) => debut)) / 60),
    derniere: Math.ceil(Math.max(...plages.map(({ fin }) => fin)) / 60),
  };
}
