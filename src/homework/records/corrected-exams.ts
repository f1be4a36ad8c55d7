import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { safeQuery } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';

/** A marked exam paper that a teacher has sent back. */
export interface CorrectedExam {
  id: string;
  studentId: string;
  teacherId: string | null;
  /** As when it was sent. */
  teacherName: string | null;
  /** The exam that it answers, where one was set. */
  homeworkId: string | null;
  /** The hand-in that it answers. Null for a paper from class, which stands for itself. */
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

/** The stored addresses of a paper's pages. */
export function pageAddresses(stored: unknown): string[] {
  const addresses: unknown[] = Array.isArray(stored) ? stored : [];
  return addresses.filter((address): address is string => typeof address === 'string' && address !== '');
}

export function mapCorrectedExam(row: Row<'corrected_exams'>): CorrectedExam {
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
    photoUrls: pageAddresses(row.photo_urls),
    teacherNote: row.teacher_note,
    sentAt: row.sent_at,
    viewedAt: row.viewed_at,
  };
}

/** The papers that a student has got back, the latest exam first. Rejects when they could not be read. */
export async function fetchStudentCorrectedExams(studentId: string): Promise<CorrectedExam[]> {
  const copies = backendClient
    .from('corrected_exams')
    .select('*')
    .eq('student_id', studentId)
    .order('exam_date', { ascending: false })
    .order('sent_at', { ascending: false });
  return (await lignesOuEchec(copies)).map(mapCorrectedExam);
}

/** The student has opened a paper; the first time counts. */
export async function markExamViewed(examId: string): Promise<void> {
  await safeQuery(backendClient.rpc('rpc_mark_exam_viewed', { p_exam_id: examId }));
}
