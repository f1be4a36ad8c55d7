import type { Row } from '../../core/client/database';
import { distincts } from '../../core/client/read-rows';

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
  /** When its corrected pages went back last, and the stored address of the first of them. */
  returnedAt: string | null;
  returnedUrl: string | null;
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
  /** Of an exam that is to be taken: who gives its lesson, perhaps in a colleague's place. */
  givenBy?: string;
  mySubmission: HomeworkSubmission | null;
}

// --- Rows

/** What a student has handed in. */
export type SubmissionRow = Row<'book_homework_submissions'>;

/** What is read of a hand-in with the corrected pages that answer it: those that name it, and no paper from class. */
export const WITH_RETURNS = '*, corrected_exams(sent_at, photo_urls)';
export type AnsweredRow = SubmissionRow & {
  corrected_exams: Pick<Row<'corrected_exams'>, 'sent_at' | 'photo_urls'>[];
};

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
