import type { Row } from '../../core/client/database';
import type { AnnotationMap, RotationMap } from '../marks/mark';

/** A page of a handed-in work, ready to be shown. */
export interface CorrectionPage {
  /** Marks and turns are kept under it. */
  index: number;
  /** What the page is drawn from: an object address, valid until the tool closes. */
  src: string;
  width: number;
  height: number;
  /** The stored address of the file that it comes from. */
  sourceUrl: string;
  /** Its place there, from 1. */
  sourcePage: number;
  sourceLabel: string;
}

/** What the teacher sends from the tool. */
export interface CorrectionSendPayload {
  /** The student's files as they are stored. */
  originalUrls: readonly string[];
  pages: CorrectionPage[];
  annotations: AnnotationMap;
  rotations: RotationMap;
  /** As typed. */
  note: string;
}

export type CorrectionKind = 'homework' | 'exam';

/** Under which the backend keeps marks that aren't sent yet. */
export interface CorrectionDraftKey {
  kind: CorrectionKind;
  sourceId: string;
}

export interface CorrectionDraft {
  annotations: AnnotationMap;
  rotations: RotationMap;
  updatedAt: string | null;
}

/** A work that was marked page by page and sent back. */
export interface DocumentCorrection {
  id: string;
  kind: CorrectionKind;
  /** The student's hand-in. */
  sourceId: string | null;
  studentId: string;
  teacherId: string;
  teacherName: string | null;
  title: string | null;
  originalUrls: string[];
  pageCount: number | null;
  correctedUrl: string | null;
  note: string | null;
  submittedAt: string | null;
  correctedAt: string | null;
  sentAt: string | null;
  viewedAt: string | null;
  createdAt: string;
}

/** Without the marks: they weigh as much as a photo, and stand in the corrected PDF. */
export const CORRECTION_COLUMNS =
  'id, kind, source_id, student_id, teacher_id, teacher_name, title, original_urls, page_count, corrected_url, note, submitted_at, corrected_at, sent_at, viewed_at, created_at';

export function mapDocumentCorrection(row: Omit<Row<'document_corrections'>, 'annotations'>): DocumentCorrection {
  const { original_urls: urls } = row;
  return {
    id: row.id,
    kind: row.kind === 'exam' ? 'exam' : 'homework',
    sourceId: row.source_id,
    studentId: row.student_id,
    teacherId: row.teacher_id,
    teacherName: row.teacher_name,
    title: row.title,
    originalUrls: Array.isArray(urls) ? urls.filter((url): url is string => typeof url === 'string' && url !== '') : [],
    pageCount: row.page_count,
    correctedUrl: row.corrected_url,
    note: row.note,
    submittedAt: row.submitted_at,
    correctedAt: row.corrected_at,
    sentAt: row.sent_at,
    viewedAt: row.viewed_at,
    createdAt: row.created_at,
  };
}
