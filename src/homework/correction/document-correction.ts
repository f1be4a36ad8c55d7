import type { Row } from '../../core/client/database';
import type { AnnotationMap, RotationMap } from '../marks/mark';
import { readAnnotations } from '../marks/stored-marks';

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
  annotations: AnnotationMap;
  correctedUrl: string | null;
  note: string | null;
  submittedAt: string | null;
  correctedAt: string | null;
  sentAt: string | null;
  viewedAt: string | null;
  createdAt: string;
}

export function mapDocumentCorrection(row: Row<'document_corrections'>): DocumentCorrection {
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
    annotations: readAnnotations(row.annotations),
    correctedUrl: row.corrected_url,
    note: row.note,
    submittedAt: row.submitted_at,
    correctedAt: row.corrected_at,
    sentAt: row.sent_at,
    viewedAt: row.viewed_at,
    createdAt: row.created_at,
  };
}
