import type { Course } from '../../core/lessons/course';
import { getCoursesInRange, storedCoursesInRange } from '../../core/lessons/courses-service';

const JAMAIS_MONTRES: ReadonlySet<Course['status']> = new Set(['paused', 'cancelled']);

type Demande = Parameters<typeof getCoursesInRange>;

function demander(personneId: string, professeur: boolean, de: Date, a: Date): Demande {
  return [de.toISOString(), a.toISOString(), ...(professeur ? ([null, personneId] as const) : ([personneId] as const))];
}

/** A person's lessons between two instants, earliest first, as the shell shows them. Rejects when they can't be read. */
export async function chargerCours(personneId: string, professeur: boolean, de: Date, a: Date): Promise<Course[]> {
  return aMontrer(await getCoursesInRange(...demander(personneId, professeur, de, a)), personneId, professeur);
}

/** Those that the device knows, before anything is asked for. */
export function coursConnus(personneId: string, professeur: boolean, de: Date, a: Date): Course[] {
  return aMontrer(storedCoursesInRange(...demander(personneId, professeur, de, a)), personneId, professeur);
}

function aMontrer(cours: readonly Course[], personneId: string, professeur: boolean): Course[] {
  const montres = cours.filter(
    (c) =>
      !JAMAIS_MONTRES.has(c.status) &&
      // A teacher sees a moved lesson only where it now is.
      (!professeur || (c.teacherId === personneId && c.status !== 'reported' && !c.rescheduledToDate)),
  );
  return montres.sort((a, b) => Date.parse(a.date) - Date.parse(b.date));
}
