import { backendClient } from '../../core/backend-client';
import { type Result, safeQuery } from '../../core/client/query';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { storedUserId } from '../../core/client/stored-sign-in';
import { trueNow } from '../../core/time/true-time';
import type { AnnotationMap, RotationMap } from '../marks/mark';
import { normalizeRotation } from '../marks/page-turns';
import { readAnnotations } from '../marks/stored-marks';
import {
  CORRECTION_COLUMNS,
  type CorrectionDraft,
  type CorrectionKind,
  type CorrectionPage,
  type DocumentCorrection,
  mapDocumentCorrection,
} from './document-correction';

const corrections = () => backendClient.from('document_corrections');

/** What was sent back for a hand-in, the newest first. Rejects when it could not be read. */
export async function fetchCorrections(kind: CorrectionKind, sourceId: string): Promise<DocumentCorrection[]> {
  const rows = await lignesOuEchec(
    corrections()
      .select(CORRECTION_COLUMNS)
      .eq('kind', kind)
      .eq('source_id', sourceId)
      .order('created_at', { ascending: false }),
  );
  return rows.map(mapDocumentCorrection);
}

/** What stands on the pages of a corrected PDF: the marks of each, by its place there. */
export type PageMarks = Record<string, AnnotationMap>;

/** The marks on corrected PDFs, by their stored addresses. They weigh as much as a photo. */
export async function fetchMarksOn(correctedUrls: readonly string[]): Promise<PageMarks> {
  const rows = await parTranches(correctedUrls, (urls) =>
    lignesOuEchec(corrections().select('corrected_url, annotations').in('corrected_url', urls)),
  );
  return Object.fromEntries(rows.map((row) => [row.corrected_url, readAnnotations(row.annotations)]));
}

/** Whether a correction has marks on its pages, and not a remark alone; as long as that can't be read, it may. */
export async function hasMarks({ id }: Pick<DocumentCorrection, 'id'>): Promise<boolean> {
  const marked = await safeQuery(corrections().select('id').eq('id', id).neq('annotations', '{}'));
  return !marked.success || marked.data?.length !== 0;
}

/** The first time that the student opens a corrected PDF, named by its stored address; without network it waits. */
export async function markCorrectionViewed(correctedUrl: string | null | undefined): Promise<void> {
  if (!correctedUrl) return;
  const vue = { viewed_at: new Date(trueNow()).toISOString() };
  await safeQuery(corrections().update(vue).eq('corrected_url', correctedUrl).is('viewed_at', null));
}

// --- Marks under way, kept with the backend

const drafts = () => backendClient.from('correction_drafts');

/** Null when there is none, or when it could not be read. Old drafts need the pages to find their marks' places. */
export async function loadCorrectionDraft(
  kind: CorrectionKind,
  sourceId: string,
  pages: readonly CorrectionPage[] = [],
): Promise<CorrectionDraft | null> {
  const draft = await safeQuery(
    drafts().select('annotations, rotations, updated_at').eq('kind', kind).eq('source_id', sourceId).maybeSingle(),
  );
  if (!draft.success || !draft.data) return null;
  const { annotations, rotations: stored, updated_at } = draft.data;
  const rotations: RotationMap = Object.fromEntries(
    Object.entries(stored ?? {}).map(([page, angle]) => [page, normalizeRotation(Number(angle) || 0)]),
  );
  return { annotations: readAnnotations(annotations, pages, rotations), rotations, updatedAt: updated_at };
}

export function saveCorrectionDraft(
  kind: CorrectionKind,
  sourceId: string,
  { annotations, rotations }: Pick<CorrectionDraft, 'annotations' | 'rotations'>,
): Promise<Result> {
  const marks = { annotations, rotations, updated_by: storedUserId(), updated_at: new Date(trueNow()).toISOString() };
  return safeQuery(drafts().upsert({ kind, source_id: sourceId, ...marks }, { onConflict: 'kind,source_id' }));
}
