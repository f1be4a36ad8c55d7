import type { Course } from '../../core/lessons/course';

const JOUR = 86_400_000;
export const RATING_WINDOW_DAYS = 7;

type Cours = Pick<Course, 'id' | 'status' | 'date' | 'attended'>;

/** The instant from which a lesson may no longer be rated. */
export function ratingDeadline(date: string): number {
  return Date.parse(date) + RATING_WINDOW_DAYS * JOUR;
}

/** Whether a student, who was there, may still rate a lesson. `notes` are those that were rated. */
export function canBeRated(
  { id, status, date, attended }: Cours,
  notes: ReadonlySet<string>,
  maintenant: number,
): boolean {
  return status === 'done' && attended === true && !notes.has(id) && maintenant < ratingDeadline(date);
}

export interface CoursANoter<C> {
  cours: C;
  joursRestants: number;
  urgent: boolean;
}

/** The lessons that a student may still rate, the most urgent first. */
export function coursANoter<C extends Cours>(
  cours: readonly C[],
  notes: ReadonlySet<string>,
  maintenant: number,
): CoursANoter<C>[] {
  return cours
    .filter((un) => canBeRated(un, notes, maintenant))
    .map((un) => {
      const joursRestants = Math.ceil((ratingDeadline(un.date) - maintenant) / JOUR);
      return { cours: un, joursRestants, urgent: joursRestants <= 2 };
    })
    .sort((a, b) => a.joursRestants - b.joursRestants);
}
