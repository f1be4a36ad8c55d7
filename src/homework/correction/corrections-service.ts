import { backendClient } from '../../core/backend-client';
import { safeQuery } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import {
  type CorrectionKind,
  type DocumentCorrection,
  type DocumentCorrectionRow,
  mapDocumentCorrection,
} from './document-correction';

const corrections = () => backendClient.from('document_corrections');

/** What was sent back for a hand-in, the newest first. Rejects when it could not be read. */
export async function fetchCorrections(kind: CorrectionKind, sourceId: string): Promise<DocumentCorrection[]> {
  const rows = await lignesOuEchec<DocumentCorrectionRow>(
    corrections().select('*').eq('kind', kind).eq('source_id', sourceId).order('created_at', { ascending: false }),
  );
  return rows.map(mapDocumentCorrection);
}

/** The first time that the student opens a corrected PDF, named by its stored address; without network it waits. */
export async function markCorrectionViewed(correctedUrl: string | null | undefined): Promise<void> {
  if (!correctedUrl) return;
  const vue = { viewed_at: new Date().toISOString() };
  await safeQuery(corrections().update(vue).eq('corrected_url', correctedUrl).is('viewed_at', null));
}
