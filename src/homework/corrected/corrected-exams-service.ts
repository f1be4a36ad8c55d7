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
import { trueNow } from '../../core/time/true-time';
import { s } from '../../l10n/counts';
import { loadSubjectsOnce } from '../../l10n/subject-catalogue';
import { localizeSubject } from '../../l10n/subjects';
import { type CorrectedExam, fetchStudentCorrectedExams, mapCorrectedExam } from '../records/corrected-exams';
import { withLessonDays } from '../records/exam-days';
import { studentExams, waitingExams } from '../records/student-exams';
import { depuis, reponseA } from '../records/answers';
import { fetchStudentHomeworks } from '../records/homework-service';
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
  /** When an earlier paper went back: more pages have come since. */
  returnedAt: string | null;
  /** Out of 20. */
  score: number | null;
  studentPhotoUrls: string[];
}

/** The papers that a teacher has to send back, the latest hand-in first. Rejects when they could not be read. */
export async function fetchExamsToSend(teacherId: string): Promise<ExamToSend[]> {
  const recus = await fetchTeacherReceivedHomeworks(teacherId);
  return recus
    .filter(({ kind, submittedAt, returnedAt }) => kind === 'examen' && !depuis(submittedAt, returnedAt))
    .map(({ homeworkTitle, attachmentUrls, ...examen }) => ({
      ...examen,
      title: homeworkTitle,
      examDate: jourParis(new Date(examen.submittedAt)),
      studentPhotoUrls: attachmentUrls,
    }));
}

/** As far back as a teacher may still have papers of a lesson in hand. */
const PAPER_DAYS = 60;

export interface PaperStudent extends Pick<TeacherStudent, 'id' | 'firstName' | 'lastName' | 'email' | 'subjects'> {
  /** Who gives the student's marks; nobody, once the session has ended. */
  markedBy: 'me' | 'colleague' | null;
}

const STUDENT = 'student:profiles!student_id(id, first_name, last_name, email)' as const;

/**
 * The students whose papers a teacher may send back, by name: the own ones, also those whose session has ended or paused
 * since, and those of lessons that the teacher gave in a colleague's place. Rejects when they could not be read.
 */
export async function fetchPaperStudents(teacherId: string): Promise<PaperStudent[]> {
  const now = new Date(trueNow());
  const [since, until] = [addDaysParis(now, -PAPER_DAYS).toISOString(), now.toISOString()];
  const held = ['scheduled', 'done'];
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
        .lte('course_date', until),
    ),
    // By session: the backend would go through the lessons of the whole centre.
    lignesOuEchec(
      backendClient
        .from('sessions')
        .select(`${people}, courses!inner(id)`)
        .eq('teacher_id', teacherId)
        .not('status', 'in', '(active,pending_payment)')
        .is('courses.teacher_id', null)
        .in('courses.status', held)
        .gte('courses.course_date', since)
        .lte('courses.course_date', until),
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
  /** When it was first tried: one instant for all tries of one form. */
  at: string;
  /** What the teacher has seen of the hand-in: its pages, and when an earlier paper went back. */
  studentPhotoUrls?: readonly string[];
  returnedAt?: string | null;
  /** Papers that have gone back since, and of which the teacher was told. */
  known?: readonly string[];
}

/** All papers of one form have its id, but for the last part. */
const DERNIERE_PARTIE = 12;
const sansDerniere = (id: string) => id.slice(0, -DERNIERE_PARTIE);
const idSuivant = (id: string) => {
  const rang = (Number.parseInt(id.slice(-DERNIERE_PARTIE), 16) + 1) % 16 ** DERNIERE_PARTIE;
  return sansDerniere(id) + rang.toString(16).padStart(DERNIERE_PARTIE, '0');
};
const deCeFormulaire = (copy: { id: string }, id: string) => sansDerniere(copy.id) === sansDerniere(id);

/** When the paper went back, among the hand-in's other times; without a hand-in, the backend says it. */
async function timeOfReturn({
  submissionId,
  studentPhotoUrls = [],
  at,
}: NewCorrectedExam): Promise<string | undefined> {
  if (!submissionId) return undefined;
  const handIns = backendClient.from('book_homework_submissions').select('*').eq('id', submissionId);
  const [handIn] = await lignesOuEchec(lectureImmediate(handIns));
  return handIn && reponseA(handIn, studentPhotoUrls, Date.parse(at));
}

/**
 * The exam of this subject that was planned for the day on which this paper was written in class, or the only one that
 * waits: most papers go back on a later day. Null without one. It is the teacher's own, or that of a lesson that the
 * teacher gave: the session may be a colleague's, or have become one.
 */
async function plannedExam({ id, studentId, teacher, subject }: NewCorrectedExam, day: string): Promise<string | null> {
  const [homeworks, copies] = await Promise.all([
    fetchStudentHomeworks(studentId),
    fetchStudentCorrectedExams(studentId),
  ]);
  const others = copies.filter((copy) => !deCeFormulaire(copy, id)); // an earlier try may have arrived
  const catalogue = await loadSubjectsOnce();
  const enFrancais = (matiere: string | null | undefined) => localizeSubject(matiere, 'fr', catalogue); // a teacher may type it in Arabic
  const planned = waitingExams(
    studentExams(await withLessonDays(studentId, homeworks), others),
    (matiere) => enFrancais(matiere) === enFrancais(subject),
  );
  const lessons = await parTranches(
    planned.map(({ homework }) => homework?.courseId),
    (ids) => lignesOuEchec(backendClient.from('courses').select('id, teacher_id, sessions(teacher_id)').in('id', ids)),
  );
  const given = lessons.filter(({ teacher_id, sessions }) => (teacher_id ?? sessions?.teacher_id) === teacher.id);
  const own = planned.filter(
    ({ homework }) => homework?.teacherId === teacher.id || given.some((lesson) => lesson.id === homework?.courseId),
  );
  const meant = own.find((exam) => exam.day === day) ?? (own.length === 1 ? own[0] : null);
  return meant?.id ?? null;
}

/** Sends a corrected paper back to its student, who is told; unless another one has gone back meanwhile. */
export async function sendCorrectedExam(exam: NewCorrectedExam): Promise<Result | Overtaken<string[]>> {
  const { id, studentId, teacher, photoUrls, subject, returnedAt, known = [] } = exam;
  const examDate = exam.examDate || jourParis(new Date(trueNow()));
  let { homeworkId } = exam;
  let sent_at: string | undefined;
  try {
    if (homeworkId) {
      const sent = await lignesOuEchec(lectureImmediate(copies().select('id, sent_at').eq('homework_id', homeworkId)));
      const since = sent.filter((copy) => !deCeFormulaire(copy, id) && !depuis(copy.sent_at, returnedAt));
      const others = since.map((copy) => copy.id);
      if (others.some((copy) => !known.includes(copy))) return overtaken(others);
    }
    homeworkId ??= await plannedExam(exam, examDate);
    sent_at = await timeOfReturn(exam);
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
    sent_at,
  };
  const envoyee = await writeAndTell({ table: 'corrected_exams', id }, avis, () =>
    safeQuery(ecritureImmediate(copies().insert(copie))),
  );
  if (envoyee.success) return { success: true };
  // An earlier try had arrived, and the student has read it: with what was added since, it goes as another paper.
  return envoyee.code === 'duplicate' ? sendCorrectedExam({ ...exam, id: idSuivant(id) }) : envoyee;
}
