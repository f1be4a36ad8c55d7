import type { Course } from '../../core/lessons/course';
import { getCoursesInRange } from '../../core/lessons/courses-service';

const JAMAIS_MONTRES: ReadonlySet<string> = new Set(['paused', 'cancelled']);

/** A person's lessons between two instants, earliest first, as the shell shows them. Rejects when they can't be read. */
export async function chargerCours(personneId: string, professeur: boolean, de: Date, a: Date): Promise<Course[]> {
  const bornes = [de.toISOString(), a.toISOString()] as const;
  const cours = professeur
    ? await getCoursesInRange(...bornes, null, personneId)
    : await getCoursesInRange(...bornes, personneId);
  const montres = cours.filter(
    (c) =>
      !JAMAIS_MONTRES.has(c.status) &&
      // A teacher sees a moved lesson only where it now is.
      (!professeur || (c.teacherId === personneId && c.status !== 'reported' && !c.rescheduledToDate)),
  );
  return montres.sort((a, b) => Date.parse(a.date) - Date.parse(b.date));
}
