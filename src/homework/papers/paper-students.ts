import { backendClient } from '../../core/backend-client';
import { distincts, lignesOuEchec } from '../../core/client/read-rows';
import { nomDe } from '../../core/people/full-name';
import { fetchTeacherStudents, type TeacherStudent } from '../../core/sessions/sessions-service';
import { makeParisDate, parisDateParts } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';

/** As far back as a teacher may still have papers of a lesson in hand: this month's, and those of so many before. */
const PAPER_MONTHS = 2;

export interface PaperStudent extends Pick<TeacherStudent, 'id' | 'firstName' | 'lastName' | 'email' | 'subjects'> {
  /** Who gives the student's marks; nobody, once the session has ended. */
  markedBy: 'me' | 'colleague' | null;
}

/** Who gives a paper's mark: the teacher of the exam that it names, whoever else teaches the student; else as for all. */
export function markedBy(
  student: Partial<Pick<PaperStudent, 'markedBy'>>,
  exam: { teacherId: string | null } | null,
  teacherId: string,
): PaperStudent['markedBy'] | undefined {
  return exam && exam.teacherId !== teacherId ? 'colleague' : student.markedBy;
}

const STUDENT = 'student:profiles!student_id(id, first_name, last_name, email)' as const;

/**
 * Of whom there are lessons since the first of the month so many months ago: those that the teacher gave in a colleague's
 * place, and those of sessions that have ended or paused.
 */
async function readHeld(teacherId: string, months: number) {
  const { year, month } = parisDateParts(new Date(trueNow()));
  const since = makeParisDate(year, month - months, 1, 0, 0).toISOString();
  const held = ['scheduled', 'done'] as const;
  const people = `subject, ${STUDENT}, session_students(${STUDENT})` as const;
  return Promise.all([
    lignesOuEchec(
      backendClient
        .from('courses')
        .select(`course_date, sessions!inner(${people})`)
        .eq('teacher_id', teacherId)
        .in('status', held)
        .gte('course_date', since),
    ),
    // By session: the backend would go through the lessons of the whole centre.
    lignesOuEchec(
      backendClient
        .from('sessions')
        .select(`${people}, courses!inner(course_date)`)
        .eq('teacher_id', teacherId)
        .notIn('status', ['active', 'pending_payment'])
        .is('courses.teacher_id', null)
        .in('courses.status', held)
        .gte('courses.course_date', since),
    ),
  ]);
}

/**
 * The students whose papers a teacher may send back, by name: the own ones, also those whose session has ended or paused
 * since, and those of lessons that the teacher gave in a colleague's place. Rejects when they could not be read.
 */
export async function fetchPaperStudents(teacherId: string): Promise<PaperStudent[]> {
  const [own, [replaced, over]] = await Promise.all([
    fetchTeacherStudents(teacherId),
    // Papers are photographed between lessons, often without network. The device knows an answer by its address, which
    // stays the same for a month; with one month more, it is that of the month before.
    readHeld(teacherId, PAPER_MONTHS).catch(() => readHeld(teacherId, PAPER_MONTHS + 1)),
  ]);
  const begun = (lesson: { course_date: string }) => Date.parse(lesson.course_date) <= trueNow();
  const students = new Map<string, PaperStudent>(own.map((student) => [student.id, { ...student, markedBy: 'me' }]));
  const others = [
    ...replaced.filter(begun).map(({ sessions }) => ({ session: sessions, markedBy: 'colleague' as const })),
    ...over.filter(({ courses }) => courses.some(begun)).map((session) => ({ session, markedBy: null })),
  ];
  for (const { session, markedBy } of others) {
    for (const student of [session.student, ...session.session_students.map((member) => member.student)]) {
      if (!student || students.has(student.id)) continue;
      students.set(student.id, {
        id: student.id,
        firstName: student.first_name ?? '',
        lastName: student.last_name ?? '',
        email: student.email ?? '',
        subjects: distincts([session.subject]),
        markedBy,
      });
    }
  }
  return [...students.values()].sort((a, b) => nomDe(a).localeCompare(nomDe(b)));
}
