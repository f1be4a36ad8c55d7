import { addDaysParis, makeParisDate, parisDateParts, parisDayOfWeek } from '../../src/core/time/paris';

const MINUTE = 60_000;
const deux = (n: number) => String(n).padStart(2, '0');

/** Everything in the demo happens around this moment, on the centre's clock. */
export interface Times {
  now: Date;
  /** So many minutes from now, rounded to five. */
  minutes(count: number): Date;
  /** An hour of the day so many days from today. */
  at(days: number, hour: number, minute?: number): Date;
  /** The calendar day, as the database has it. */
  day(days: number): string;
}

export function timesAround(now: Date): Times {
  const { year, month, day } = parisDateParts(now);
  return {
    now,
    minutes: (count) => new Date(Math.ceil(now.getTime() / MINUTE / 5) * 5 * MINUTE + count * MINUTE),
    at: (days, hour, minute = 0) => addDaysParis(makeParisDate(year, month, day, hour, minute), days),
    day: (days) => dayOf(addDaysParis(now, days)),
  };
}

export function dayOf(instant: Date): string {
  const { year, month, day } = parisDateParts(instant);
  return `${year}-${deux(month)}-${deux(day)}`;
}

export function weeklySlot(instant: Date, minutes: number) {
  const { hour, minute } = parisDateParts(instant);
  return { dow: parisDayOfWeek(instant), hour, minute, duration_min: minutes };
}
