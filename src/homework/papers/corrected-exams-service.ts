import { backendClient } from '../../core/backend-client';
import { failureOf } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { rowsNow, writeNow } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { overtaken, type Overtaken } from '../../core/offline/since-filled-in';
import { fetchNames } from '../../core/people/fetch-names';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { s } from '../../l10n/counts';
import { depuis, reponseA } from '../records/answers';
import { type CorrectedExam, mapCorrectedExam } from '../records/corrected-exams';
import type { StudentHomework } from '../records/homework';
import { waitingExams } from '../records/student-exams';
import { fetchStudentWork } from '../records/student-work';
import { fetchTeacherReceivedHomeworks } from '../review/homework-review-service';
import { deCeFormulaire, idSuivant, type NewCorrectedExam } from './new-corrected-exam';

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

/** `studentName` is empty for somebody whom the teacher no longer sees. */
export type SentExam = CorrectedExam & { studentName: string };

/**
 * The papers that a teacher has sent back, and those of the own exams that a colleague has given back in class: their marks
 * are still to be given. The latest first. Rejects when they could not be read.
 */
export async function fetchTeacherSentExams(teacherId: string): Promise<SentExam[]> {
  const seen = await lignesOuEchec(
    copies().select('*, book_homeworks(teacher_id)').order('sent_at', { ascending: false }),
  );
  const rows = seen.filter((row) => [row.teacher_id, row.book_homeworks?.teacher_id].includes(teacherId));
  const noms = await fetchNames(rows.map(({ student_id }) => student_id));
  return rows.map((row) => ({ ...mapCorrectedExam(row), studentName: noms.get(row.student_id) ?? '' }));
}

/**
 * The exams that a student's paper from class may be for: the teacher's own, and those of colleagues that are sat at a lesson
 * of this teacher. Whether others were handed in, a teacher can't know. Rejects when they could not be read.
 */
export async function fetchExamsToName(studentId: string, teacherId: string): Promise<StudentHomework[]> {
  const waiting = waitingExams(await fetchStudentWork(studentId));
  return waiting.filter((exam) => [exam.teacherId, exam.givenBy].includes(teacherId));
}

/** When the paper went back, among the hand-in's other times; without a hand-in, the backend says it. */
async function timeOfReturn({
  submissionId,
  studentPhotoUrls = [],
  at,
}: NewCorrectedExam): Promise<string | undefined> {
  if (!submissionId) return undefined;
  const handIns = backendClient.from('book_homework_submissions').select('*').eq('id', submissionId);
  const [handIn] = await rowsNow(handIns);
  return handIn && reponseA(handIn, studentPhotoUrls, Date.parse(at));
}

/** Sends a corrected paper back to its student, who is told; unless another one has gone back meanwhile. */
export async function sendCorrectedExam(exam: NewCorrectedExam): Promise<Result | Overtaken<string[]>> {
  const { id, studentId, teacher, photoUrls, submissionId, subject, returnedAt, known = [] } = exam;
  let sent_at: string | undefined;
  try {
    if (submissionId) {
      const sent = await rowsNow(copies().select('id, sent_at').eq('submission_id', submissionId));
      const since = sent.filter((copy) => !deCeFormulaire(copy, id) && !depuis(copy.sent_at, returnedAt));
      const others = since.map((copy) => copy.id);
      if (others.some((copy) => !known.includes(copy))) return overtaken(others);
    }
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
    homework_id: exam.homeworkId,
    submission_id: submissionId,
    subject,
    title: exam.title,
    exam_date: exam.examDate || jourParis(new Date(trueNow())),
    photo_urls: photoUrls,
    teacher_note: exam.teacherNote,
    sent_at,
  };
  const envoyee = await writeAndTell({ table: 'corrected_exams', id }, avis, () => writeNow(copies().insert(copie)));
  if (envoyee.success) return { success: true };
  // An earlier try had arrived, and the student has read it: with what was added since, it goes as another paper.
  return envoyee.code === 'duplicate' ? sendCorrectedExam({ ...exam, id: idSuivant(id) }) : envoyee;
}
