import { backendClient } from '../../core/backend-client';
import { refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { distincts, lignesOuEchec } from '../../core/client/read-rows';
import { writeNow } from '../../core/client/write-now';

/** What a lesson is rated on, from 1 to 5. */
export const CRITERES_NOTATION = ['punctuality', 'pedagogy', 'patience', 'connection'] as const;
export type RatingCriterion = (typeof CRITERES_NOTATION)[number];

export interface CourseRating extends Record<RatingCriterion, number> {
  /** The same for all tries: a lost answer doesn't turn into "already rated". */
  id: string;
  courseId: string;
  studentId: string;
  teacherId: string;
  comment?: string;
}

/** Why the backend refuses it, which its words alone tell. */
const REFUSALS = [
  [/expirée/, 'rating_over'],
  [/terminé/, 'lesson_not_done'],
] as const;
export type RatingRefusal = (typeof REFUSALS)[number][1];

/** Rates a lesson, once: a second time is a "duplicate". */
export async function rateCourse(rating: CourseRating): Promise<Result<RatingRefusal>> {
  const { id, courseId, studentId, teacherId, comment, ...notes } = rating;
  const rated = await writeNow(
    backendClient.from('course_ratings').insert({
      ...notes,
      id,
      course_id: courseId,
      student_id: studentId,
      teacher_id: teacherId,
      comment: comment?.trim() || null,
    }),
  );
  if (rated.success) return rated;
  const [, why] = REFUSALS.find(([words]) => words.test(rated.error)) ?? [];
  return why ? refusal(rated.error, why) : rated;
}

/** The lessons that a student has rated, or may no longer rate. Rejects when they could not be read. */
export async function fetchRatedCourseIds(studentId: string): Promise<string[]> {
  const lues = await Promise.all(
    (['course_ratings', 'avis_annules'] as const).map((table) =>
      lignesOuEchec(backendClient.from(table).select('course_id').eq('student_id', studentId)),
    ),
  );
  return distincts(lues.flat().map(({ course_id }) => course_id));
}
