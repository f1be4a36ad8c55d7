import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../../settings';
import { validTokenOf } from '../client/access-token';
import { isDecision } from '../client/network-failure';
import { timedFetch } from '../client/timed-request';
import { isSaved, seemsRepeated } from './already-saved';
import { LWW_FIELDS, mergeFields, sameValue } from './merge';
import type { FieldConflict, OutboxItem } from './outbox-item';
import { type Row, rowsOfBody } from './pending-changes';
import { settleInResponses } from './response-cache';

const LIMIT = 25_000;
const LONGEST_ERROR = 300;

export type ReplayResult =
  | { state: 'synced'; note: string | null }
  /** The backend refused. */
  | { state: 'failed'; error: string }
  | { state: 'conflict'; reason: 'fields' | 'row_deleted'; conflicts: FieldConflict[] }
  /** No refusal: the next run tries again. `mayBeSaved`: nobody knows whether the backend did it. */
  | { state: 'later'; error: string; mayBeSaved: boolean };

/** Sends one queued write. Throws when there is no network. */
export async function replayItem(item: OutboxItem): Promise<ReplayResult> {
  if (item.kind === 'update') return replayUpdate(item);
  const response = await send(item);
  if (response.ok) {
    await settleInResponses(item);
    return { state: 'synced', note: null };
  }
  if (await isThere(item, response)) {
    return { state: 'synced', note: 'déjà enregistrée sur le serveur' };
  }
  return unsuccessful(response);
}

async function send(
  item: OutboxItem,
  change: { url?: string; method?: string; headers?: Record<string, string>; body?: string | null } = {},
): Promise<Response> {
  const { url, method, body } = { ...item, ...change };
  const authorization = `Bearer ${await validTokenOf(item.userId)}`;
  const headers = { ...item.headers, ...change.headers, apikey: BACKEND_PUBLIC_KEY, authorization };
  // The item may have waited over an update of the app that knows another address.
  const address = BACKEND_URL + url.slice(item.origin.length);
  const limit = LIMIT + (body?.length ?? 0); // a weak line carries about a character in a millisecond
  return timedFetch(address, { method, headers, body }, limit);
}

/** The first sending arrived, only its answer was lost. */
async function isThere(item: OutboxItem, response: Response): Promise<boolean> {
  const repeated = item.kind === 'insert' && (await seemsRepeated(item, response));
  const look = async (query: string) => {
    const answer = await read(item, query);
    if (isDecision(answer.status)) return answer;
    throw new TypeError(`Failed to fetch (${answer.status})`); // the next run looks again
  };
  return repeated && isSaved(item, look);
}

function read(item: OutboxItem, query: string): Promise<Response> {
  const url = `${item.origin}/rest/v1/${item.table}?${query}`;
  return send(item, { url, method: 'GET', headers: { accept: 'application/json', prefer: '' }, body: null });
}

/** An update is merged field by field with what others have saved since. */
async function replayUpdate(item: OutboxItem): Promise<ReplayResult> {
  const mine = rowsOfBody(item.body)[0] ?? {};
  let apply: Row = mine;
  let conflicts: FieldConflict[] = [];
  /** What the backend is known to have now. */
  let standing: Row = {};

  if (item.rowId && item.base && !item.force) {
    const { row, result } = await readRow(item, mine);
    if (result) return result;
    if (row) ({ apply, conflicts } = mergeFields(mine, row, item.base));
    standing = row ?? {};
  }

  const sent = Object.keys(apply);
  if (sent.length > 0) {
    // Asking for the changed rows is the only way to learn that there were none.
    const headers = { accept: 'application/json', prefer: 'return=representation' };
    const response = await send(item, { headers, body: JSON.stringify(apply) });
    if (!response.ok) return unsuccessful(response);
    if (rowsOfBody(await response.text()).length === 0) {
      const problem = await whyNothingChanged(item, apply);
      if (problem) return problem;
    } else {
      standing = { ...standing, ...apply };
    }
  }
  await settleInResponses({ ...item, body: JSON.stringify(standing) });
  if (conflicts.length > 0) return { state: 'conflict', reason: 'fields', conflicts };
  if (sent.length === 0) return { state: 'synced', note: 'déjà à jour sur le serveur' };
  const all = sent.length === Object.keys(mine).length;
  return { state: 'synced', note: all ? null : `champs envoyés : ${sent.join(', ')}` };
}

/** The row as it stands now, or the end of this replay; neither when these columns can't be read. */
async function readRow(item: OutboxItem, mine: Row): Promise<{ row?: Row; result?: ReplayResult }> {
  const columns = Object.keys(mine).map(encodeURIComponent).join(',');
  const response = await read(item, `id=eq.${encodeURIComponent(item.rowId ?? '')}&select=${columns}`);
  if (response.ok) {
    const row = rowsOfBody(await response.text())[0];
    return row ? { row } : { result: rowIsGone(item, mine) };
  }
  const result = await unsuccessful(response);
  return result.state === 'later' ? { result } : {};
}

function rowIsGone(item: OutboxItem, mine: Row): ReplayResult {
  const conflicts = Object.entries(mine).map(([field, value]) => conflictOf(item, field, value, undefined));
  return { state: 'conflict', reason: 'row_deleted', conflicts };
}

function conflictOf(item: OutboxItem, field: string, mine: unknown, theirs: unknown): FieldConflict {
  return { field, mine, theirs, base: item.base?.[field] };
}

/** Null when nothing had to change: the rows already are as asked, or only marks of having read one were sent. */
async function whyNothingChanged(item: OutboxItem, sent: Row): Promise<ReplayResult | null> {
  if (!item.rowId || Object.keys(sent).every((field) => LWW_FIELDS.has(field))) return null;
  const { row, result } = await readRow(item, sent);
  if (result) return result;
  if (!row) return rowIsGone(item, sent);
  const conflicts = Object.entries(sent)
    .filter(([field, value]) => !sameValue(row[field], value))
    .map(([field, value]) => conflictOf(item, field, value, row[field]));
  return conflicts.length > 0 ? { state: 'conflict', reason: 'fields', conflicts } : null;
}

/** After a change of the backend's tables, the service in front of them takes a while to know what is new. */
const NOT_KNOWN_YET = new Set<unknown>(['PGRST202', 'PGRST204', 'PGRST205']);

async function unsuccessful(response: Response): Promise<ReplayResult> {
  const { status } = response;
  const text = await response.text().catch(() => '');
  const told = rowsOfBody(text)[0] ?? {};
  const reason = told.message || told.error_description || told.error || told.hint || text;
  const error = reason ? `${status} — ${String(reason).slice(0, LONGEST_ERROR)}` : String(status);
  if (isDecision(status) && !NOT_KNOWN_YET.has(told.code)) return { state: 'failed', error };
  return { state: 'later', error, mayBeSaved: status === 408 || status === 502 || status === 504 };
}
