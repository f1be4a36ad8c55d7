import type { Course } from '../../core/lessons/course';
import { getCoursesInRange } from '../../core/lessons/courses-service';
import { addDaysParis } from '../../core/time/paris';
import { heldAt } from '../../sessions/list/reschedule-chains';
import type { StudentHomework } from './homework';

/** How far a lesson may have been moved: a pause lasts up to 90 days, and its lessons follow one by one. */
const ECART_JOURS = 120;

/**
 * The same work, where each exam that is still to be taken has the time that its lesson has now: a lesson may have been
 * moved since the exam was set for it.
 */
export async function withLessonDays(
  studentId: string,
  homeworks: readonly StudentHomework[],
): Promise<StudentHomework[]> {
  const planned = homeworks.filter(
    ({ kind, mySubmission, courseId }) => kind === 'examen' && !mySubmission && courseId,
  );
  const times = planned.map(({ courseAt }) => Date.parse(courseAt ?? '')).filter(Number.isFinite);
  if (times.length === 0) return [...homeworks];
  const from = addDaysParis(new Date(Math.min(...times)), -ECART_JOURS);
  const to = addDaysParis(new Date(Math.max(...times)), ECART_JOURS);
  const lessons = await getCoursesInRange(from.toISOString(), to.toISOString(), studentId);
  return homeworks.map((homework) => {
    const lesson = planned.includes(homework) && lessons.find(({ id }) => id === homework.courseId);
    if (!lesson) return homework;
    return { ...homework, courseAt: followingLesson(homework, lesson, lessons)?.date ?? heldAt(lesson, lessons) };
  });
}

/** A level exam is set for the next lesson; after the last one of a session, for that lesson until the renewal has others. */
function followingLesson({ examLevel, createdAt }: StudentHomework, last: Course, lessons: readonly Course[]) {
  const setAt = Date.parse(createdAt);
  if (!examLevel || setAt < Date.parse(last.date)) return null; // a lesson can be confirmed as soon as it has begun
  return lessons.find(
    ({ subject, status, date }) =>
      subject === last.subject && (status === 'scheduled' || status === 'done') && Date.parse(date) > setAt,
  );
}
