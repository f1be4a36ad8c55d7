import type { Course } from '../../core/lessons/course';
import { hhmm, jourCivil, jourParis, makeParisDate, partiesHoraires } from '../../core/time/paris';

export type AbsenceDateCheck =
  | { ok: true }
  | { ok: false; reason: 'past_date' | 'office_closed'; /** The end of the day. */ targetDate: Date };

const MINUTE = 60_000;

/** The first and the last minute of a day of the centre. */
export function dayBounds(day: string): { start: Date; end: Date } {
  const [year, month, date] = day.split('-').map(Number) as [number, number, number];
  return {
    start: makeParisDate(year, month, date, 0, 0),
    end: new Date(makeParisDate(year, month, date + 1, 0, 0).getTime() - MINUTE),
  };
}

/** Whether leave can be asked for on a day. An office stands in the way only when it is known to be closed. */
export function checkAbsenceDate(absenceDate: string, officeOpen: boolean | null, now: Date): AbsenceDateCheck {
  const targetDate = dayBounds(absenceDate).end;
  if (absenceDate < jourParis(now)) return { ok: false, reason: 'past_date', targetDate };
  return officeOpen === false ? { ok: false, reason: 'office_closed', targetDate } : { ok: true };
}

/** Seven days of the centre from today on, so many weeks ahead. */
export function daysOffered(now: Date, weeks: number): string[] {
  const noon = Date.parse(`${jourParis(now)}T12:00:00Z`);
  return Array.from({ length: 7 }, (_, day) =>
    new Date(noon + (weeks * 7 + day) * 24 * 60 * MINUTE).toISOString().slice(0, 10),
  );
}

/** The weeks of `daysOffered` after which a day stands; 0 for none, and for a day that is over. */
export function weeksAhead(now: Date, day: string): number {
  const days = (Date.parse(day) - Date.parse(jourParis(now))) / (24 * 60 * MINUTE);
  return Math.max(0, Math.floor(days / 7)) || 0;
}

/** The lessons of a day from which a teacher can still ask to be free. */
export function lessonsToMiss(courses: readonly Course[], day: string, teacherId: string, now: Date): Course[] {
  return courses.filter(
    ({ date, status, teacherId: givenBy }) =>
      givenBy === teacherId &&
      (status === 'scheduled' || status === 'reported') &&
      jourParis(new Date(date)) === day &&
      Date.parse(date) > now.getTime(),
  );
}

/** When a lesson starts on the clock of a zone. An evening in Montreal may belong to the centre's next day. */
export function lessonStart(time: string, zone: string): { day: string; hour: string } {
  const start = new Date(time);
  const { hour, minute } = partiesHoraires(start, zone);
  return { day: jourCivil(start, zone), hour: hhmm(hour, minute) };
}
