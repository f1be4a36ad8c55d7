import type { Course } from '../../core/lessons/course';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';

/** A subject in which a student can hand in work: it goes to the teacher of its latest lesson. */
export interface HomeworkSubjectSlot {
  /** As stored, in French. */
  subject: string;
  courseId: string;
  courseAt: string;
  teacherId: string;
  teacherName: string;
}

type Lesson = Pick<Course, 'id' | 'sessionId' | 'date' | 'status' | 'subject' | 'teacherId' | 'teacherName'>;
type Session = Pick<StudentSessionWithRenewal, 'id' | 'teacher_id' | 'teacherName'>;

/**
 * The latest lesson of each subject that was held, or has begun. Where its session has gone to another teacher since, the
 * work is for that one; a colleague who stood in for the session's teacher gets the work of that lesson.
 */
export function subjectSlots(
  courses: readonly Lesson[],
  sessions: readonly Session[],
  maintenant = trueNow(),
): HomeworkSubjectSlot[] {
  const latest = new Map<string, Lesson>();
  for (const lesson of courses) {
    const { date, status, teacherId } = lesson;
    const subject = lesson.subject.trim();
    const begun = ['scheduled', 'reported'].includes(status) && Date.parse(date) < maintenant;
    if (!subject || !teacherId || !(status === 'done' || begun)) continue;
    const known = latest.get(subject);
    if (!known || Date.parse(known.date) < Date.parse(date)) latest.set(subject, lesson);
  }
  return [...latest]
    .map(([subject, lesson]) => {
      const { id, sessionId, date } = lesson;
      const session = sessions.find((one) => one.id === sessionId);
      const hasGivenOne = courses.some(
        (one) =>
          one.sessionId === sessionId &&
          one.teacherId === session?.teacher_id &&
          Date.parse(one.date) <= Date.parse(date),
      );
      const teacher =
        session?.teacher_id && !hasGivenOne
          ? { teacherId: session.teacher_id, teacherName: session.teacherName ?? '' }
          : { teacherId: lesson.teacherId, teacherName: lesson.teacherName };
      return { subject, courseId: id, courseAt: date, ...teacher };
    })
    .sort((a, b) => a.subject.localeCompare(b.subject));
}
