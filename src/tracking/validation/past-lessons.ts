import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import { getCoursesInRange } from '../../core/lessons/courses-service';
import { trueNow } from '../../core/time/true-time';

const JOURS_LUS = 60;

/**
 * The teacher's lessons of the last sixty days, those that begin while the page is open, and older ones that the office has
 * reopened.
 */
export async function fetchPastLessons(teacherId: string): Promise<Course[]> {
  const debut = new Date(trueNow());
  debut.setDate(debut.getDate() - JOURS_LUS);
  const fin = new Date(trueNow() + 86_400_000);
  const cours = await Promise.all([
    getCoursesInRange(debut.toISOString(), fin.toISOString(), null, teacherId),
    fetchReopened(teacherId, debut),
  ]);
  return cours.flat().filter((un) => un.teacherId === teacherId);
}

/** Those before a moment that are open, also when they are confirmed by now. Mostly there are none. */
async function fetchReopened(teacherId: string, avant: Date): Promise<Course[]> {
  const lus = await lignesOuEchec(
    backendClient
      .from('courses')
      .select('id, course_date, validation_unlocked_until')
      .not('validation_unlocked_until', 'is', null), // the same question each time: the device has its answer without network
  );
  const rouverts = lus.filter(
    ({ course_date, validation_unlocked_until }) =>
      Date.parse(course_date) < avant.getTime() && Date.parse(validation_unlocked_until!) > trueNow(),
  );
  const cours = rouverts.map(async ({ id, course_date }) => {
    const duMoment = await getCoursesInRange(course_date, course_date, null, teacherId);
    return duMoment.filter((un) => un.id === id);
  });
  return (await Promise.all(cours)).flat();
}
