import { newUuid } from '../client/query';
import { KEYS } from '../client/whole-lists';
import { type Change, type Row, rowsOfBody } from './pending-changes';
import type { RestTarget } from './rest-target';

export type WriteKind = Change['kind'];

export interface FieldConflict {
  field: string;
  mine: unknown;
  theirs: unknown;
  base: unknown;
}

/** A write as the app asked for it. */
export interface Write extends Change {
  userId: string;
  origin: string;
  method: string;
  /** Without the access token, which will be another one by the time it is sent. */
  headers: Record<string, string>;
  /** The table, or the database function. */
  table: string;
  fields: string[];
  /** The caller named the rows that it adds: a form's earlier try may have added them, with what was typed then. */
  named?: boolean;
}

/** A write that waits on the device. */
export interface OutboxItem extends Write {
  id: string;
  /** ISO time; the outbox is ordered by it. */
  createdAt: string;
  /** For an update: what the backend last said of the fields it changes. */
  base: Row | null;
  status: 'pending' | 'failed' | 'conflict';
  /** Whether the user has been told that it could not be saved. */
  told: boolean;
  attempts: number;
  lastError: string | null;
  conflicts: FieldConflict[] | null;
  conflictReason: 'fields' | 'row_deleted' | null;
  /** The user chose the own values over the backend's. */
  force: boolean;
}

export function buildWrite(
  target: RestTarget,
  request: { method: string; headers: Headers; body: string | null; userId: string; whole?: boolean },
): Write {
  const { method, body, userId } = request;
  const { url, kind: targetKind, name: table } = target;
  const headers = Object.fromEntries(request.headers);
  delete headers.authorization;
  const kind = kindOfWrite(targetKind, method, headers.prefer ?? '');
  const write = { userId, origin: url.origin, url: url.href, method, headers, body, table, kind };

  if (kind === 'insert' || kind === 'upsert') {
    const sent = kind === 'insert' && !(table in KEYS) ? withOwnIds(url, body) : { url: url.href, body };
    const rows = rowsOfBody(sent.body);
    const rowId = rows.length === 1 && rows[0]!.id ? String(rows[0]!.id) : null;
    const named = rowsOfBody(body).every((row) => row.id);
    return { ...write, ...sent, rowId, named, fields: Object.keys(rows[0] ?? {}) };
  }
  const id = url.searchParams.get('id');
  const rowId = targetKind === 'table' && !request.whole && id?.startsWith('eq.') ? id.slice(3) : null;
  return { ...write, rowId, fields: kind === 'delete' ? [] : Object.keys(rowsOfBody(body)[0] ?? {}) };
}

function kindOfWrite(target: RestTarget['kind'], method: string, prefer: string): WriteKind {
  if (target === 'rpc') return 'rpc';
  if (method === 'PATCH' || method === 'PUT') return 'update';
  if (method === 'DELETE') return 'delete';
  return prefer.includes('resolution=') ? 'upsert' : 'insert';
}

/** With an id of its own a row can be sent again without appearing twice. */
function withOwnIds(url: URL, body: string | null): { url: string; body: string | null } {
  const rows = rowsOfBody(body).map((row) => (row.id ? row : { ...row, id: newUuid() }));
  if (rows.length === 0) return { url: url.href, body };
  const named = new URL(url);
  const columns = named.searchParams.get('columns'); // the backend ignores every column that is not named here
  if (columns && !columns.split(',').includes('"id"')) named.searchParams.set('columns', `${columns},"id"`);
  return { url: named.href, body: JSON.stringify(body?.trimStart().startsWith('[') ? rows : rows[0]) };
}

/** Whether a write may be sent although it may have been received before. */
export function canBeRepeated({ kind, body }: Write): boolean {
  return kind === 'insert' ? rowsOfBody(body).every((row) => row.id) : kind !== 'rpc';
}

/** Whether a write must not overtake an earlier one: it touches the same row, or names one that does not exist yet. */
export function mustFollow(later: Write, earlier: Write): boolean {
  const text = `${later.url} ${later.body ?? ''}`;
  // What a function does with a row that it is told depends on all that was written there.
  const named = earlier.kind === 'insert' || later.kind === 'rpc' ? idsOf(earlier) : [];
  if (named.some((id) => text.includes(id))) return true;
  if (later.table !== earlier.table || later.kind === 'rpc') return false;
  if (later.kind === 'insert') return earlier.kind === 'delete'; // the place may have to be free first
  return later.rowId === null || earlier.rowId === null || later.rowId === earlier.rowId;
}

/** The ids of the rows that a write adds or changes, where it names them all. */
export function idsOf({ kind, url, body }: Write): string[] {
  if (kind === 'insert') {
    const ids = rowsOfBody(body).map((row) => row.id);
    return ids.every(Boolean) ? ids.map(String) : [];
  }
  const filter = kind === 'update' || kind === 'delete' ? new URL(url).searchParams.get('id') : null;
  return /^(?:eq\.|in\.\()([^()]+)\)?$/.exec(filter ?? '')?.[1]?.split(',') ?? [];
}

/** What the backend answers once it has done as asked. Without its rows, what was sent has to do. */
export function syntheticResponse(
  write: Write,
  rows = rowsAsSent(write),
  extra: Record<string, string> = {},
): Response {
  const headers = { 'content-type': 'application/json; charset=utf-8', ...extra };
  const single = (write.headers.accept ?? '').includes('vnd.pgrst.object');
  const wanted = (write.headers.prefer ?? '').includes('return=representation');
  if (write.kind === 'rpc') return new Response('null', { status: 200, headers });
  const added = write.kind === 'insert' || write.kind === 'upsert';
  if (!wanted) return new Response(null, { status: added ? 201 : 204, headers });
  return new Response(JSON.stringify(single ? (rows[0] ?? {}) : rows), { status: added ? 201 : 200, headers });
}

function rowsAsSent(write: Write): Row[] {
  if (write.kind === 'delete') return idsOf(write).map((id) => ({ id }));
  const id = write.rowId ? { id: write.rowId } : {};
  return rowsOfBody(write.body).map((row) => ({ ...id, ...row }));
}
