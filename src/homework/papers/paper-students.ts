import { backendClient } from '../../core/backend-client';
import { distincts, lignesOuEchec } from '../../core/client/read-rows';
import { nomDe } from '../../core/people/full-name';
import { fetchTeacherStudents, type TeacherStudent } from '../../core/sessions/sessions-service';
import { addDaysParis, jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';

/** As far back as a teacher may still have papers of a lesson in hand. */
const PAPER_DAYS = 60;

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
 * The students whose papers a teacher may send back, by name: the own ones, also those whose session has ended or paused
 * since, and those of lessons that the teacher gave in a colleague's place. Rejects when they could not be read.
 */
export async function fetchPaperStudents(teacherId: string): Promise<PaperStudent[]> {
  // Whole days: without network, the device knows an answer by its address.
  const day = (days: number) => jourParis(addDaysParis(new Date(trueNow()), days));
  const [since, until] = [day(-PAPER_DAYS), day(1)];
  const held = ['scheduled', 'done'] as const;
  const people = `subject, ${STUDENT}, session_students(${STUDENT})` as const;
  const [own, replaced, over] = await Promise.all([
    fetchTeacherStudents(teacherId),
    lignesOuEchec(
      backendClient
        .from('courses')
        .select(`sessions!inner(${people})`)
        .eq('teacher_id', teacherId)
        .in('status', held)
        .gte('course_date', since)
        .lt('course_date', until),
    ),
    // By session: the backend would go through the lessons of the whole centre.
    lignesOuEchec(
      backendClient
        .from('sessions')
        .select(`${people}, courses!inner(id)`)
        .eq('teacher_id', teacherId)
        .notIn('status', ['active', 'pending_payment'])
        .is('courses.teacher_id', null)
        .in('courses.status', held)
        .gte('courses.course_date', since)
        .lt('courses.course_date', until),
    ),
  ]);
  const students = new Map<string, PaperStudent>(own.map((student) => [student.id, { ...student, markedBy: 'me' }]));
  const others = [
    ...replaced.map(({ sessions }) => ({ session: sessions, markedBy: 'colleague' as const })),
    ...over.map((session) => ({ session, markedBy: null })),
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
