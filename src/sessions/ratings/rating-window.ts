import type { Course } from '../../core/lessons/course';

export const RATING_WINDOW_DAYS = 7;

/** Whether a student may still rate a lesson. `notes` are those that were rated. */
export function canBeRated(
  { id, status, date }: Pick<Course, 'id' | 'status' | 'date'>,
  notes: ReadonlySet<string>,
  maintenant: number,
): boolean {
  return status === 'done' && !notes.has(id) && maintenant - Date.parse(date) < RATING_WINDOW_DAYS * 86_400_000;
}
