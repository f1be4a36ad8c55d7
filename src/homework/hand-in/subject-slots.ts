import { distincts } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import { chaineDe, chainesDe } from '../../core/sessions/session-chains';
import { estTerminee } from '../../core/sessions/session-states';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { jourParis } from '../../core/time/paris';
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

type Lesson = Pick<
  Course,
  'id' | 'sessionId' | 'date' | 'status' | 'subject' | 'teacherId' | 'teacherName' | 'byColleague'
>;
type Session = Pick<
  StudentSessionWithRenewal,
  'id' | 'parent_session_id' | 'status' | 'end_date' | 'teacher_id' | 'teacherName'
>;

/** The latest lesson of each subject that was held, or has begun. */
export function subjectSlots(
  courses: readonly Lesson[],
  sessions: readonly Session[],
  maintenant = trueNow(),
): HomeworkSubjectSlot[] {
  const begun = ({ date, status }: Lesson) =>
    status === 'done' || ((status === 'scheduled' || status === 'reported') && Date.parse(date) < maintenant);
  const latestFirst = courses
    .filter((lesson) => lesson.teacherId && begun(lesson))
    .sort((a, b) => Date.parse(b.date) - Date.parse(a.date));
  const subjects = distincts(latestFirst.map(({ subject }) => subject.trim()));
  return subjects
    .sort((a, b) => a.localeCompare(b))
    .map((subject) => {
      const lesson = latestFirst.find((one) => one.subject.trim() === subject)!;
      return {
        subject,
        courseId: lesson.id,
        courseAt: lesson.date,
        ...receiverOf(lesson, courses, sessions, maintenant),
      };
    });
}

/**
 * Who gave the lesson, also in the place of the session's teacher; but where the session has changed hands since, whoever
 * has it now. From then on its past lessons name the former teacher: one that names nobody was given by today's.
 */
function receiverOf(lesson: Lesson, courses: readonly Lesson[], sessions: readonly Session[], maintenant: number) {
  const chaine = chaineDe(chainesDe(sessions), lesson.sessionId);
  const session = chaine.find((une) => !estFinie(une, maintenant)) ?? chaine.at(-1); // a renewal may be another teacher's
  const siennes = chaine.filter(({ teacher_id }) => teacher_id === session?.teacher_id).map(({ id }) => id);
  const aSonProf = ({ sessionId, byColleague, status, date }: Lesson) =>
    siennes.includes(sessionId) && !byColleague && status !== 'paused' && Date.parse(date) < Date.parse(lesson.date);
  const enRemplacement = lesson.byColleague && courses.some(aSonProf);
  if (enRemplacement || !session?.teacher_id) return { teacherId: lesson.teacherId, teacherName: lesson.teacherName };
  return { teacherId: session.teacher_id, teacherName: session.teacherName ?? '' };
}

const estFinie = (session: Session, maintenant: number) =>
  estTerminee(session) || (session.end_date ?? '9') < jourParis(new Date(maintenant));
