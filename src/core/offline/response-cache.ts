import type { OutboxItem } from './outbox-item';
import { applyPendingChanges, type Change, type Row, rowsOfBody } from './pending-changes';
import {
  idbClear,
  idbGet,
  idbGetAll,
  idbGetAllByIndex,
  idbPruneOldest,
  idbPut,
  STORE_HISTORY,
  STORE_RESPONSES,
  withDb,
} from './offline-store';
import { addressOfKey } from './rest-target';

const LARGEST_BODY = 2_000_000;
const KEPT_RESPONSES = 3_000;
const KEPT_FOR = 14 * 24 * 3_600_000;
const PRUNE_EVERY = 50;
const KEPT_HISTORY = 100;
const NEWEST_SEARCHED = 60;

/** The answer to one read, as the backend gave it. */
export interface CachedResponse {
  key: string;
  table: string;
  status: number;
  contentType: string | null;
  contentRange: string | null;
  body: string;
  savedAt: number;
  userId: string;
}

let cachedSinceLoad = 0;

export async function cacheResponse(response: CachedResponse): Promise<void> {
  if (response.body.length > LARGEST_BODY) return;
  await idbPut(STORE_RESPONSES, response);
  cachedSinceLoad += 1;
  if (cachedSinceLoad % PRUNE_EVERY === 0) {
    void idbPruneOldest(STORE_RESPONSES, 'savedAt', KEPT_RESPONSES, Date.now() - KEPT_FOR);
  }
}

/** The stored answer to a read, if it was given to this very user. */
export async function getCachedResponse(key: string, userId: string): Promise<CachedResponse | null> {
  const found = await idbGet<CachedResponse>(STORE_RESPONSES, key);
  return found?.userId === userId && found.savedAt >= Date.now() - KEPT_FOR ? found : null;
}

/**
 * Brings the stored answers up to date with a change that the backend has accepted. Unless it is certain that the row
 * was changed, the other filters of the write must hold for it too.
 */
export function settleInResponses(
  change: Change & { table: string; userId: string },
  { certain = true } = {},
): Promise<void> {
  const applied = certain ? change : { ...change, rowId: null };
  return withDb(undefined, async (db) => {
    const tx = db.transaction(STORE_RESPONSES, 'readwrite');
    for (const found of (await tx.store.index('table').getAll(change.table)) as CachedResponse[]) {
      const elsewhere =
        change.kind !== 'upsert' && change.kind !== 'insert' && !found.body.includes(change.rowId ?? '');
      if (found.userId !== change.userId || elsewhere) continue;
      const query = new URL(addressOfKey(found.key)).searchParams;
      const body = applyPendingChanges([applied], query, found.body);
      if (body !== found.body) await tx.store.put({ ...found, body });
    }
    await tx.done;
  });
}

export function dropTableResponses(table: string): Promise<void> {
  return withDb(undefined, async (db) => {
    const tx = db.transaction(STORE_RESPONSES, 'readwrite');
    const keys = await tx.store.index('table').getAllKeys(table);
    await Promise.all([...keys.map((key) => tx.store.delete(key)), tx.done]);
  });
}

/** Forgets what was read. What is still to be sent stays. */
export function clearOfflineDataCache(): Promise<void> {
  return idbClear(STORE_RESPONSES);
}

/** The last known state of a row, from whatever read brought it. */
export async function findBaseRow(table: string, id: string, userId: string): Promise<Row | null> {
  const responses = await idbGetAllByIndex<CachedResponse>(STORE_RESPONSES, 'table', table);
  const newest = responses.filter((one) => one.userId === userId).sort((a, b) => b.savedAt - a.savedAt);
  for (const { body } of newest.slice(0, NEWEST_SEARCHED)) {
    const row = rowsOfBody(body).find((one) => String(one.id) === id);
    if (row) return row;
  }
  return null;
}

/** One write that was sent after having waited. */
export interface SyncHistoryEntry {
  id: string;
  table: string;
  kind: string;
  rowId: string | null;
  fields: string[];
  createdAt: string;
  syncedAt: number;
  note: string | null;
}

export async function addHistoryEntry(item: OutboxItem, note: string | null): Promise<void> {
  const { id, table, kind, rowId, fields, createdAt } = item;
  const entry: SyncHistoryEntry = { id, table, kind, rowId, fields, createdAt, syncedAt: Date.now(), note };
  await idbPut(STORE_HISTORY, entry);
  await idbPruneOldest(STORE_HISTORY, 'syncedAt', KEPT_HISTORY);
}

export async function getHistory(): Promise<SyncHistoryEntry[]> {
  return (await idbGetAll<SyncHistoryEntry>(STORE_HISTORY)).sort((a, b) => b.syncedAt - a.syncedAt);
}
