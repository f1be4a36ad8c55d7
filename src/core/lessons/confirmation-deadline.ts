import { jourParis } from '../time/paris';
import { trueNow } from '../time/true-time';
import type { Course } from './course';

/** How long a teacher waits for a student who doesn't come. */
export const ATTENTE_MIN = 15;

/** From when the teacher can say so. */
export const finDeLAttente = ({ date }: Pick<Course, 'date'>) => new Date(Date.parse(date) + ATTENTE_MIN * 60_000);

export const VALIDATION_GRACE_HOURS = 6;

const estPlusTard = (date: string | null | undefined, maintenant: number) =>
  Boolean(date) && Date.parse(date!) > maintenant;

/** A lesson can be confirmed until six hours after its end, or for as long as the office has reopened it. */
export function validationWindowExpired(
  courseDate: string,
  unlockedUntil: string | null | undefined,
  durationMin: number | null | undefined,
  maintenant = trueNow(),
): boolean {
  const limite = Date.parse(courseDate) + (durationMin || 60) * 60_000 + VALIDATION_GRACE_HOURS * 3_600_000;
  return maintenant > limite && !estPlusTard(unlockedUntil, maintenant); // an unreadable date never expires
}

/** "2025-03": the Paris month of an instant. */
export function parisMonthKey(date: string | number | Date): string {
  return jourParis(new Date(date)).slice(0, 7);
}

export function isCurrentParisMonthOrUnlocked(
  date: string,
  unlockedUntil: string | null | undefined,
  maintenant = trueNow(),
): boolean {
  return parisMonthKey(date) === parisMonthKey(maintenant) || estPlusTard(unlockedUntil, maintenant);
}
