import { trueNow } from '../time/true-time';
import { ajouterJours } from '../time/week';
import type { Course } from './course';
import { getCoursesInRange } from './courses-service';

const SIX_MOIS = 184;

/**
 * A student's lessons between two moments of the last and the next six months. They are read as one range, so that a
 * screen opens with what another has read. Rejects when they could not be read.
 */
export async function fetchStudentLessons(studentId: string, depuis: Date, jusqua: Date): Promise<Course[]> {
  const dans = (jours: number) => ajouterJours(new Date(trueNow()), jours).toISOString();
  const cours = await getCoursesInRange(dans(-SIX_MOIS), dans(SIX_MOIS), studentId);
  return cours.filter(({ date }) => {
    const instant = Date.parse(date);
    return instant >= depuis.getTime() && instant <= jusqua.getTime();
  });
}
