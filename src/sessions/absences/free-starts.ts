import {
  type DateCivile,
  FUSEAU_REFERENCE,
  heureMuraleVersInstant,
  jourCivil,
  makeParisDate,
} from '../../core/time/paris';
import { overlapsPrayer, windowsByDay } from '../slots/free-slots';
import type { TeacherWeek } from '../slots/teacher-week-service';
import { PREAVIS_H } from './absence-deadline';

const MINUTE = 60_000;
const HEURE = 60 * MINUTE;
const PAS_MIN = 30;
const JOUR_MIN = 1440;

interface Recherche extends TeacherWeek {
  /** From the first instant until before the second. */
  start: Date;
  end: Date;
  durationMin: number;
  /** The latest start. */
  maxDate: Date | null;
  maintenant: Date;
}

/** When a teacher can give one more lesson, every half hour of each availability, not before the notice has passed. */
export function freeStarts(recherche: Recherche): Date[] {
  const { availability, prayers, busy, start, end, durationMin, maxDate, maintenant } = recherche;
  const premier = Math.max(start.getTime(), maintenant.getTime() + PREAVIS_H * HEURE);
  const dernier = Math.min(end.getTime() - 1, maxDate?.getTime() ?? Infinity);
  const estLibre = (debut: number) =>
    !busy.some(
      (pris) =>
        debut < pris.start.getTime() + pris.durationMin * MINUTE && debut + durationMin * MINUTE > pris.start.getTime(),
    );

  const windows = windowsByDay(availability);
  const libres = new Set<number>(); // where the clock is set forward, two times of the day are one instant
  for (const jour of daysBetween(start, end, FUSEAU_REFERENCE)) {
    const { year, month, day } = dateOf(jour);
    for (const window of windows[weekdayOf(jour)]!) {
      const fin = window.bookableEndMin ?? window.end;
      for (let minute = window.start; minute < JOUR_MIN && minute + durationMin <= fin; minute += PAS_MIN) {
        if (overlapsPrayer(minute, minute + durationMin, prayers)) continue;
        const debut = makeParisDate(year, month, day, 0, minute).getTime();
        if (debut >= premier && debut <= dernier && estLibre(debut)) libres.add(debut);
      }
    }
  }
  return [...libres].sort((a, b) => a - b).map((debut) => new Date(debut));
}

const weekdayOf = (jour: string) => new Date(jour).getUTCDay();

function dateOf(jour: string): DateCivile {
  const [year, month, day] = jour.split('-').map(Number) as [number, number, number];
  return { year, month, day };
}

/** The days of a zone between two instants, as text. */
export function daysBetween(start: Date, end: Date, zone: string): string[] {
  const jours = new Set<string>();
  for (let instant = start.getTime(); instant < end.getTime(); instant += 12 * HEURE) {
    jours.add(jourCivil(new Date(instant), zone));
  }
  return [...jours.add(jourCivil(new Date(end.getTime() - 1), zone))];
}

/**
 * The days of a week in a zone, each with its starts, as ISO texts. Elsewhere a week of Paris begins or ends within a
 * day: of that one less than a half counts only for what is free on it.
 */
export function startsByDay(
  starts: readonly string[],
  { start, end }: { start: Date; end: Date },
  zone: string,
): { jour: string; starts: string[] }[] {
  return daysBetween(start, end, zone).flatMap((jour) => {
    const siens = starts.filter((instant) => jourCivil(new Date(instant), zone) === jour).sort();
    const midi = heureMuraleVersInstant(zone, dateOf(jour), 12, 0);
    return siens.length > 0 || (midi >= start && midi < end) ? { jour, starts: siens } : [];
  });
}
