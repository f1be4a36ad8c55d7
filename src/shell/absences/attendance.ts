import type { Course } from '../../core/lessons/course';
import { sameInstant } from '../../sessions/list/reschedule-chains';

type Lecon = Pick<Course, 'status' | 'date'>;

const ABSENCES: ReadonlySet<string> = new Set(['absent_unjustified', 'absent_justified']);

/** A technical problem is nobody's absence, but the student should find it in the list. */
const STATUTS_ABSENCE: ReadonlySet<string> = new Set([...ABSENCES, 'platform_issue']);

export function assiduiteDe(cours: readonly Lecon[]): { faits: number; absences: number; pourcent: number | null } {
  const faits = cours.filter((c) => c.status === 'done').length;
  const absences = cours.filter((c) => ABSENCES.has(c.status)).length;
  const comptes = faits + absences;
  return { faits, absences, pourcent: comptes > 0 ? Math.round((100 * faits) / comptes) : null };
}

/** The lessons that did not take place, newest first. */
export function absencesDe<T extends Lecon>(cours: readonly T[]): T[] {
  return cours.filter((c) => STATUTS_ABSENCE.has(c.status)).sort((a, b) => Date.parse(b.date) - Date.parse(a.date));
}

/** Whether the lesson to which it was moved has taken place. */
export function estRattrape(
  { rescheduledToDate }: Pick<Course, 'rescheduledToDate'>,
  cours: readonly Lecon[],
): boolean {
  return cours.some(({ date, status }) => status === 'done' && sameInstant(date, rescheduledToDate));
}
