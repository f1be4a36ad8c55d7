import { backendClient } from '../../core/backend-client';
import { failureOf } from '../../core/client/failure';
import { type Result, safeQuery } from '../../core/client/query';
import { distincts, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { overtaken, type Overtaken } from '../../core/client/since-filled-in';
import { ecritureImmediate, lectureImmediate } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { fetchNames } from '../../core/people/fetch-names';
import { nomDe } from '../../core/people/full-name';
import { fetchTeacherStudents, type TeacherStudent } from '../../core/sessions/sessions-service';
import { addDaysParis, jourParis } from '../../core/time/paris';
import { s } from '../../l10n/counts';
import { type CorrectedExam, fetchStudentCorrectedExams, mapCorrectedExam } from '../exams/corrected-exams';
import { withLessonDays } from '../exams/exam-days';
import { studentExams } from '../exams/student-exams';
import { fetchStudentHomeworks } from '../hand-in/homework-service';
import { fetchTeacherReceivedHomeworks } from '../review/homework-review-service';

const copies = () => backendClient.from('corrected_exams');

/** An exam that a student has handed in, and whose corrected paper is still to go back. */
export interface ExamToSend {
  homeworkId: string;
  submissionId: string;
  studentId: string;
  studentName: string;
  subject: string | null;
  title: string;
  /** The day of the hand-in. */
  examDate: string;
  submittedAt: string;
  reviewedAt: string | null;
  /** Out of 20. */
  score: number | null;
  studentPhotoUrls: string[];
}

/** The papers that a teacher has to send back, the latest hand-in first. Rejects when they could not be read. */
export async function fetchExamsToSend(teacherId: string): Promise<ExamToSend[]> {
  const recus = await fetchTeacherReceivedHomeworks(teacherId);
  const examens = recus.filter(({ kind }) => kind === 'examen');
  const rendues = await parTranches(
    examens.map(({ homeworkId }) => homeworkId),
    (ids) => lignesOuEchec(copies().select('homework_id').in('homework_id', ids)),
  );
  const rendus = new Set(rendues.map(({ homework_id }) => homework_id));
  return examens
    .filter(({ homeworkId }) => !rendus.has(homeworkId))
    .map(({ homeworkTitle, attachmentUrls, ...examen }) => ({
      ...examen,
      title: homeworkTitle,
      examDate: jourParis(new Date(examen.submittedAt)),
      studentPhotoUrls: attachmentUrls,
    }));
}

/** As far back as a teacher may still have papers of a lesson in hand. */
const PAPER_DAYS = 60;

type PaperStudent = Pick<TeacherStudent, 'id' | 'firstName' | 'lastName' | 'email' | 'subjects'>;

const STUDENT = 'student:profiles!student_id(id, first_name, last_name, email)' as const;

/**
 * The students whose papers a teacher may send back, by name: the own ones, and those of lessons that the teacher gave
 * in a colleague's place. Rejects when they could not be read.
 */
export async function fetchPaperStudents(teacherId: string): Promise<PaperStudent[]> {
  const now = new Date();
  const [own, lessons] = await Promise.all([
    fetchTeacherStudents(teacherId),
    lignesOuEchec(
      backendClient
        .from('courses')
        .select(`sessions(subject, ${STUDENT}, session_students(${STUDENT}))`)
        .eq('teacher_id', teacherId)
        .in('status', ['scheduled', 'done'])
        .gte('course_date', addDaysParis(now, -PAPER_DAYS).toISOString())
        .lte('course_date', now.toISOString()),
    ),
  ]);
  const students = new Map<string, PaperStudent>(own.map((student) => [student.id, student]));
  for (const { sessions: session } of lessons) {
    for (const student of [session?.student, ...(session?.session_students ?? []).map((member) => member.student)]) {
      if (!student || students.has(student.id)) continue;
      students.set(student.id, {
        id: student.id,
        firstName: student.first_name ?? '',
        lastName: student.last_name ?? '',
        email: student.email ?? '',
        subjects: distincts([session!.subject]),
      });
    }
  }
  return [...students.values()].sort((a, b) => nomDe(a).localeCompare(nomDe(b)));
}

/** `studentName` is empty for somebody whom the teacher no longer sees. */
export type SentExam = CorrectedExam & { studentName: string };

/** The papers that a teacher has sent back, the latest first. Rejects when they could not be read. */
export async function fetchTeacherSentExams(teacherId: string): Promise<SentExam[]> {
  const rows = await lignesOuEchec(
    copies().select('*').eq('teacher_id', teacherId).order('sent_at', { ascending: false }),
  );
  const noms = await fetchNames(rows.map(({ student_id }) => student_id));
  return rows.map((row) => ({ ...mapCorrectedExam(row), studentName: noms.get(row.student_id) ?? '' }));
}

export interface NewCorrectedExam {
  /** One for all tries of one form. */
  id: string;
  studentId: string;
  teacher: { id: string; name: string };
  /** The stored addresses of its pages, in their order. */
  photoUrls: string[];
  /** Without them it answers an exam held in class. */
  homeworkId: string | null;
  submissionId: string | null;
  subject: string | null;
  title: string | null;
  /** A day; today when it is empty. */
  examDate: string;
  teacherNote: string | null;
  /** Papers of this exam that went back before, and of which the teacher knows. */
  known?: readonly string[];
}

/** The exam that the teacher had planned for the day on which this paper was written in class; null without one. */
async function plannedExam({ id, studentId, teacher, subject }: NewCorrectedExam, day: string): Promise<string | null> {
  const [homeworks, copies] = await Promise.all([
    fetchStudentHomeworks(studentId),
    fetchStudentCorrectedExams(studentId),
  ]);
  const others = copies.filter((copy) => copy.id !== id); // an earlier try may have arrived
  const exams = studentExams(await withLessonDays(studentId, homeworks), others).filter(
    (exam) => exam.etat === 'a_passer' && exam.day === day && exam.homework?.teacherId === teacher.id,
  );
  return (exams.find(({ homework }) => homework?.subject === subject) ?? exams[0])?.id ?? null;
}

/** Sends a corrected paper back to its student, who is told; unless another one has gone back meanwhile. */
export async function sendCorrectedExam(exam: NewCorrectedExam): Promise<Result | Overtaken<string[]>> {
  const { id, studentId, teacher, photoUrls, subject, known = [] } = exam;
  const examDate = exam.examDate || jourParis(new Date());
  let { homeworkId } = exam;
  try {
    if (homeworkId) {
      const sent = await lignesOuEchec(lectureImmediate(copies().select('id').eq('homework_id', homeworkId)));
      const others = sent.map((copy) => copy.id).filter((copy) => copy !== id);
      if (others.some((copy) => !known.includes(copy))) return overtaken(others);
    }
    homeworkId ??= await plannedExam(exam, examDate);
  } catch (failure) {
    return failureOf(failure);
  }
  const nombre = photoUrls.length;
  const avis = userNotice(studentId, {
    category: 'course',
    severity: 'info',
    title: 'Ton examen corrigé est arrivé',
    body: `${subject ? `${subject} — ` : ''}${nombre} page${s(nombre)} à consulter.`,
    link: `/my-exams?focus=${id}`,
    metadata: { kind: 'corrected_exam', focusId: id, focusType: 'exam' },
  });
  const copie = {
    id,
    student_id: studentId,
    teacher_id: teacher.id,
    teacher_name: teacher.name || null,
    homework_id: homeworkId,
    submission_id: exam.submissionId,
    subject,
    title: exam.title,
    exam_date: examDate,
    photo_urls: photoUrls,
    teacher_note: exam.teacherNote,
  };
  const envoyee = await writeAndTell({ table: 'corrected_exams', id }, avis, () =>
    safeQuery(ecritureImmediate(copies().insert(copie))),
  );
  return envoyee.success ? { success: true } : envoyee;
}
