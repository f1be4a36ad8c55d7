/** The centre runs on Paris time: weekly times are Paris wall-clock times, days and months are Paris ones. */
export const FUSEAU_REFERENCE = 'Europe/Paris';

/** Weekday 0 = Sunday … 6 = Saturday. */
export interface HoraireHebdo {
  dow: number;
  hour: number;
  minute: number;
}

export interface PartiesDate {
  year: number;
  /** 1 to 12 */
  month: number;
  day: number;
  hour: number;
  minute: number;
}

export interface GrilleHebdo<
  A extends { dayOfWeek: number; startHour: number; startMin: number; endHour: number; endMin: number },
  B extends { dayOfWeek: number; startTime: string },
  P extends { time: string },
  H extends HoraireHebdo,
> {
  availability: A[];
  booked: B[];
  prayers: P[];
  highlight: H[];
}

/** The UTC offset of a zone at an instant, in minutes, east positive. */
export function decalageUtcMinutes(zone: string, instant: Date): number {
  throw new Error('…');
}

export function parisOffsetMinutes(instant: Date): number {
  throw new Error('…');
}

export function parisDateParts(instant: Date): PartiesDate {
  throw new Error('…');
}

export function parisDayOfWeek(instant: Date): number {
  throw new Error('…');
}

export function makeParisDate(year: number, month: number, day: number, hour: number, minute: number): Date {
  throw new Error('…');
}

export function addDaysParis(instant: Date, days: number): Date {
  throw new Error('…');
}

export const parisTime = { addDaysParis, makeParisDate, parisDateParts, parisDayOfWeek };

export function partiesHoraires(instant: Date, zone: string): HoraireHebdo {
  throw new Error('…');
}

export function heureMuraleVersInstant(
  zone: string,
  date: { year: number; month: number; day: number },
  hour: number,
  minute: number,
): Date {
  throw new Error('…');
}

export function dateDuJourSemaine(dow: number, ref?: Date): Date {
  throw new Error('…');
}

export function creneauParisVersLocal(
  dow: number,
  hour: number,
  minute: number,
  zone: string,
  ref?: Date,
): HoraireHebdo {
  throw new Error('…');
}

export function creneauLocalVersParis(
  dow: number,
  hour: number,
  minute: number,
  zone: string,
  ref?: Date,
): HoraireHebdo {
  throw new Error('…');
}

export function ecartAvecParis(zone: string, instant = new Date()): number {
  throw new Error('…');
}

export function decalerHoraireHebdo(
  dow: number,
  minuteOfDay: number,
  delta: number,
): { dow: number; minuteOfDay: number; dayDelta: number } {
  throw new Error('…');
}
