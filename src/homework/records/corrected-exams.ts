import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { safeQuery } from '../../core/client/query';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { lectureImmediate } from '../../core/client/write-now';

/** A marked exam paper that a teacher has sent back. */
export interface CorrectedExam {
  id: string;
  studentId: string;
  teacherId: string | null;
  /** As when it was sent. */
  teacherName: string | null;
  /** Null for an exam held on paper in class. */
  homeworkId: string | null;
  submissionId: string | null;
  subject: string | null;
  title: string | null;
  /** A day */
  examDate: string | null;
  /** The stored addresses of its pages. */
  photoUrls: string[];
  teacherNote: string | null;
  sentAt: string;
  /** The first opening by the student. */
  viewedAt: string | null;
}

export function mapCorrectedExam(row: Row<'corrected_exams'>): CorrectedExam {
  const adresses: unknown[] = Array.isArray(row.photo_urls) ? row.photo_urls : [];
  return {
    id: row.id,
    studentId: row.student_id,
    teacherId: row.teacher_id,
    teacherName: row.teacher_name,
    homeworkId: row.homework_id,
    submissionId: row.submission_id,
    subject: row.subject,
    title: row.title,
    examDate: row.exam_date,
    photoUrls: adresses.filter((adresse): adresse is string => typeof adresse === 'string' && adresse !== ''),
    teacherNote: row.teacher_note,
    sentAt: row.sent_at,
    viewedAt: row.viewed_at,
  };
}

/**
 * The papers that a student has got back, the latest exam first. Rejects when they could not be read. What a write depends
 * on must be true now (`immediate`).
 */
export async function fetchStudentCorrectedExams(studentId: string, immediate = false): Promise<CorrectedExam[]> {
  const copies = backendClient
    .from('corrected_exams')
    .select('*')
    .eq('student_id', studentId)
    .order('exam_date', { ascending: false })
    .order('sent_at', { ascending: false });
  return (await lignesOuEchec(immediate ? lectureImmediate(copies) : copies)).map(mapCorrectedExam);
}

/**
 * When a teacher's answer to each of these exams went back last, by exam and student. What a colleague gave back in class
 * isn't one: who planned the exam still gives its mark. Rejects when that could not be read.
 */
export async function fetchReturns(
  teacherId: string,
  homeworkIds: readonly string[],
): Promise<(homeworkId: string, studentId: string) => string | null> {
  const rows = await parTranches(homeworkIds, (ids) =>
    lignesOuEchec(
      backendClient
        .from('corrected_exams')
        .select('homework_id, student_id, sent_at, submission_id, teacher_id')
        .in('homework_id', ids)
        .order('sent_at'),
    ),
  );
  const answers = rows.filter(({ submission_id, teacher_id }) => submission_id || teacher_id === teacherId);
  const last = new Map(
    answers.map(({ homework_id, student_id, sent_at }) => [`${homework_id} ${student_id}`, sent_at]),
  );
  return (homeworkId, studentId) => last.get(`${homeworkId} ${studentId}`) ?? null;
}

/** The student has opened a paper; the first time counts. */
export async function markExamViewed(examId: string): Promise<void> {
  await safeQuery(backendClient.rpc('rpc_mark_exam_viewed', { p_exam_id: examId }));
}
