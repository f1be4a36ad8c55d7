import type { Row } from '../../core/client/database';
import { distincts } from '../../core/client/read-rows';
import { trueNow } from '../../core/time/true-time';

export type HomeworkKind = 'devoir' | 'examen';

/** A teacher's file; a private address has to be signed before it is shown. */
export interface HomeworkAttachment {
  url: string;
  name: string;
}

/** What the teacher said of the files: all have arrived, or some are missing. */
export type Reception = 'complete' | 'incomplete';

/** What a student has handed in for one homework, with what the teacher said to it. */
export interface HomeworkSubmission {
  id: string;
  content: string | null;
  attachmentUrl: string | null;
  attachmentUrls: string[];
  submittedAt: string;
  reviewedAt: string | null;
  reviewedBy: string | null;
  reviewerNote: string | null;
  reviewerAttachmentUrl: string | null;
  /** When the corrected paper of an exam went back last, where that was read, too. */
  returnedAt?: string | null;
  /** The stored address of that paper's first page. */
  returnedUrl?: string;
  /** See `receptionDe`. */
  receptionStatus: Reception | null;
  receptionAt: string | null;
  /** Out of 20. */
  score: number | null;
}

export interface BookHomework {
  id: string;
  bookId: string | null;
  title: string;
  instructions: string | null;
  /** A day */
  deadline: string | null;
  createdBy: string;
  createdAt: string;
  teacherId: string | null;
  studentId: string | null;
  pageFrom: number | null;
  pageTo: number | null;
  /** The lesson it belongs to, and its start. */
  courseId: string | null;
  courseAt: string | null;
  subject: string | null;
  kind: HomeworkKind;
  attachments: HomeworkAttachment[];
  /** Of a level exam: the curriculum, the level on the centre's scale, the part. */
  examProgram: string | null;
  examLevel: string | null;
  examPart: string | null;
}

export interface StudentHomework extends BookHomework {
  /** Empty without a book. */
  bookTitle: string;
  bookDownloadUrl: string | null;
  mySubmission: HomeworkSubmission | null;
}

// --- Rows

/** What a student has handed in. */
export type SubmissionRow = Row<'book_homework_submissions'>;

export function homeworkKind(kind: string | null): HomeworkKind {
  return kind === 'examen' ? 'examen' : 'devoir';
}

export function parseHomeworkAttachments(value: unknown): HomeworkAttachment[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((piece: Partial<Record<keyof HomeworkAttachment, unknown>> | null) => {
    if (typeof piece?.url !== 'string' || !piece.url) return [];
    const name = typeof piece.name === 'string' ? piece.name.trim() : '';
    return [{ url: piece.url, name: name || 'Fichier' }];
  });
}

/** The addresses of all files that were handed in. */
export function submittedFiles(row: Pick<SubmissionRow, 'attachment_url' | 'attachment_urls'>): string[] {
  return distincts(row.attachment_urls?.length ? row.attachment_urls : [row.attachment_url]);
}

/** The teacher's word on the files as it stands now: pages sent after "some are missing" wait for a new one. */
export function receptionDe(
  row: Pick<SubmissionRow, 'reception_status' | 'reception_at' | 'submitted_at'>,
): Reception | null {
  const { reception_status: reception, reception_at: a, submitted_at: remis } = row;
  return reception === 'incomplete' && a && Date.parse(remis) > Date.parse(a) ? null : reception;
}

/** The time of what the teacher says: never before that of the pages, whatever the clock of the phone that sent them. */
export function apresRemise(submittedAt: string, dit = trueNow()): string {
  return new Date(Math.max(dit, Date.parse(submittedAt))).toISOString();
}

/** Whether pages have come since the teacher looked at a hand-in. */
export function pagesEnPlus(remise: SubmissionRow, vues: readonly string[]): boolean {
  return submittedFiles(remise).some((page) => !vues.includes(page));
}

/** The time of an answer to the pages that the teacher has seen. Any that have come since are newer, and wait for their own. */
export function reponseA(remise: SubmissionRow, vues: readonly string[], dit?: number): string {
  return pagesEnPlus(remise, vues)
    ? new Date(Date.parse(remise.submitted_at) - 1).toISOString()
    : apresRemise(remise.submitted_at, dit);
}

export function mapHomework(row: Row<'book_homeworks'>): BookHomework {
  return {
    id: row.id,
    bookId: row.book_id,
    title: row.title,
    instructions: row.instructions,
    deadline: row.deadline,
    createdBy: row.created_by,
    createdAt: row.created_at,
    teacherId: row.teacher_id,
    studentId: row.student_id,
    pageFrom: row.page_from,
    pageTo: row.page_to,
    courseId: row.course_id,
    courseAt: row.course_at,
    subject: row.subject,
    kind: homeworkKind(row.kind),
    attachments: parseHomeworkAttachments(row.attachments),
    examProgram: row.exam_program ?? null,
    examLevel: row.exam_level ?? null,
    examPart: row.exam_part ?? null,
  };
}

export function mapSubmission(row: SubmissionRow): HomeworkSubmission {
  return {
    id: row.id,
    content: row.content,
    attachmentUrl: row.attachment_url,
    attachmentUrls: submittedFiles(row),
    submittedAt: row.submitted_at,
    reviewedAt: row.reviewed_at,
    reviewedBy: row.reviewed_by,
    reviewerNote: row.reviewer_note,
    reviewerAttachmentUrl: row.reviewer_attachment_url,
    receptionStatus: receptionDe(row),
    receptionAt: row.reception_at,
    score: row.score,
  };
}
