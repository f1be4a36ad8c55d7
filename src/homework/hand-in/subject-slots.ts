import { distincts } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';

/** A subject in which a student can hand in work: it belongs to the latest lesson, see `receiverOf`. */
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

/** The latest lesson of each subject that was held, or has begun. */
export function subjectSlots(
  courses: readonly Lesson[],
  sessions: readonly Session[],
  maintenant = trueNow(),
): HomeworkSubjectSlot[] {
  const begun = ({ date, status }: Lesson) =>
    status === 'done' || (['scheduled', 'reported'].includes(status) && Date.parse(date) < maintenant);
  const latestFirst = courses
    .filter((lesson) => lesson.teacherId && begun(lesson))
    .sort((a, b) => Date.parse(b.date) - Date.parse(a.date));
  const subjects = distincts(latestFirst.map(({ subject }) => subject.trim()));
  return subjects
    .sort((a, b) => a.localeCompare(b))
    .map((subject) => {
      const lesson = latestFirst.find((one) => one.subject.trim() === subject)!;
      return { subject, courseId: lesson.id, courseAt: lesson.date, ...receiverOf(lesson, courses, sessions) };
    });
}

/**
 * Who gave the lesson, be it in the place of the session's teacher; but a session's teacher who had given none until then
 * has taken it over since.
 */
function receiverOf(lesson: Lesson, courses: readonly Lesson[], sessions: readonly Session[]) {
  const { sessionId, date, teacherId, teacherName } = lesson;
  const session = sessions.find(({ id }) => id === sessionId);
  const given = courses.some(
    (one) =>
      one.sessionId === sessionId && one.teacherId === session?.teacher_id && Date.parse(one.date) <= Date.parse(date),
  );
  if (given || !session?.teacher_id) return { teacherId, teacherName };
  return { teacherId: session.teacher_id, teacherName: session.teacherName ?? '' };
}
