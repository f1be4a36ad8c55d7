import type { Course } from '../../core/lessons/course';
import { sameInstant } from '../../sessions/list/reschedule-chains';

type Lecon = Pick<Course, 'status' | 'date'>;

/** A technical problem is nobody's absence, but the student should find it in the list. */
const STATUTS_ABSENCE: readonly Course['status'][] = ['absent_unjustified', 'absent_justified', 'platform_issue'];

/** The lessons that did not take place, newest first. */
export function absencesDe<T extends Lecon>(cours: readonly T[]): T[] {
  return cours
    .filter((c) => STATUTS_ABSENCE.includes(c.status))
    .sort((a, b) => Date.parse(b.date) - Date.parse(a.date));
}

/** Whether the lesson to which it was moved has taken place. */
export function estRattrape(
  { rescheduledToDate }: Pick<Course, 'rescheduledToDate'>,
  cours: readonly Lecon[],
): boolean {
  return cours.some(({ date, status }) => status === 'done' && sameInstant(date, rescheduledToDate));
}
