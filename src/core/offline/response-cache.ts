import { setOfflineStatus } from './offline-status';
import {
  idbClear,
  idbGet,
  idbGetAll,
  idbPruneOldest,
  idbPut,
  STORE_HISTORY,
  STORE_RESPONSES,
  timeAfter,
  withDb,
} from './offline-store';
import type { OutboxItem } from './outbox-item';
import { applyPendingChanges, type Change, parseJson, type Row, rowsOfAnswer } from './pending-changes';
import { addressOfKey } from './rest-target';

const LARGEST_BODY = 2_000_000;
const KEPT_RESPONSES = 3_000;
const KEPT_FOR = 14 * 24 * 3_600_000;
const PRUNE_EVERY = 10;
const KEPT_HISTORY = 100;
const NEWEST_SEARCHED = 60;

/** The answer to one read, as the backend gave it. */
export interface CachedResponse {
  key: string;
  /** The table whose rows it holds, or the function that gave it. */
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
  await withDb(undefined, async (db) => {
    const tx = db.transaction(STORE_RESPONSES, 'readwrite');
    const savedAt = await timeAfter(tx.store.index('savedAt').openKeyCursor(null, 'prev'));
    await Promise.all([tx.store.put({ ...response, savedAt }), tx.done]);
  });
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

/** What the web site has answered to this user, kept like what was read from the tables. */
export function cacheAnswer(path: `/api/${string}`, answer: object, userId: string): Promise<void> {
  const kept = { status: 200, contentType: null, contentRange: null, savedAt: Date.now(), userId };
  return cacheResponse({ key: path, table: path, body: JSON.stringify(answer), ...kept });
}

export async function getCachedAnswer(path: `/api/${string}`, userId: string): Promise<unknown> {
  const found = await getCachedResponse(path, userId);
  if (found) setOfflineStatus({ servedFromCacheAt: Date.now() });
  return found && parseJson(found.body);
}

/** The stored answers that hold rows of a table, by their age. */
const ofTable = (table: string) => IDBKeyRange.bound([table], [table, []]);
const addressOf = ({ key }: CachedResponse) => new URL(addressOfKey(key));

const accepted = new Map<string, number>();

/** How many writes to a table the backend has accepted: a read that began before one may know less than the device. */
export function acceptedWrites(table: string): number {
  return accepted.get(table) ?? 0;
}

/**
 * Brings the stored answers up to date with a change that the backend has accepted. Unless it is certain that the row
 * was changed, the other filters of the write must hold for it too.
 */
export function settleInResponses(
  change: Change & { table: string; userId: string },
  { certain = true } = {},
): Promise<void> {
  const { table, userId, kind, rowId } = change;
  accepted.set(table, acceptedWrites(table) + 1);
  const applied = certain ? change : { ...change, rowId: null };
  return withDb(undefined, async (db) => {
    const tx = db.transaction(STORE_RESPONSES, 'readwrite');
    for (const found of (await tx.store.index('table').getAll(ofTable(table))) as CachedResponse[]) {
      const mayGainRows = kind === 'insert' || kind === 'upsert';
      const concerned = mayGainRows || !rowId || found.key.includes(rowId) || found.body.includes(rowId);
      if (found.userId !== userId || !concerned) continue;
      const body = applyPendingChanges([applied], table, addressOf(found), found.body);
      if (body !== found.body) await tx.store.put({ ...found, body });
    }
    await tx.done;
  });
}

/** Of one table: what was read of it won't be true any more, and nobody is to act on it. */
export function dropTableResponses(table: string): Promise<void> {
  return withDb(undefined, async (db) => {
    const tx = db.transaction(STORE_RESPONSES, 'readwrite');
    const keys = await tx.store.index('table').getAllKeys(ofTable(table));
    await Promise.all([...keys.map((key) => tx.store.delete(key)), tx.done]);
  });
}

/** Forgets what was read. What is still to be sent stays. */
export function clearOfflineDataCache(): Promise<void> {
  return idbClear(STORE_RESPONSES);
}

/** Looks through the answers that hold rows of a table, the newest first, until `hasEnough`. */
function searchAnswers(table: string, userId: string, hasEnough: (found: CachedResponse) => boolean): Promise<void> {
  return withDb(undefined, async (db) => {
    let cursor = await db.transaction(STORE_RESPONSES).store.index('table').openCursor(ofTable(table), 'prev');
    for (let left = NEWEST_SEARCHED; cursor && left > 0; left -= 1) {
      const found = cursor.value as CachedResponse;
      if (found.userId === userId && hasEnough(found)) return;
      cursor = await cursor.continue();
    }
  });
}

const rowsIn = (found: CachedResponse) => rowsOfAnswer(found.table, addressOf(found), found.body);

/** What was last read of a row: of each field the newest copy, since a list may have asked for a few columns only. */
export async function findBaseRow(table: string, id: string, userId: string, fields: string[]): Promise<Row> {
  let row: Row = {};
  await searchAnswers(table, userId, (found) => {
    if (!`${found.key} ${found.body}`.includes(id)) return false;
    row = { ...rowsIn(found).find((one) => String(one.id) === id), ...row };
    return fields.every((field) => field in row);
  });
  return row;
}

/** When the newest row was made that this device has read: what came later, nobody here has seen. */
export async function newestReadTime(table: string, userId: string): Promise<string | null> {
  let newest: string | null = null;
  await searchAnswers(table, userId, (found) => {
    for (const { created_at: time } of rowsIn(found)) {
      if (typeof time === 'string' && time > (newest ?? '')) newest = time;
    }
    return false;
  });
  return newest;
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

// --- No screen calls these yet

export async function getHistory(): Promise<SyncHistoryEntry[]> {
  return (await idbGetAll<SyncHistoryEntry>(STORE_HISTORY)).sort((a, b) => b.syncedAt - a.syncedAt);
}
