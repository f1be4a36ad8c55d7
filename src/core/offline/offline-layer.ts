import { jetonAcces, tokenHasExpired, userIdOfToken } from '../client/access-token';
import { storedUserId } from '../client/stored-sign-in';
import { isNetworkFailure, PasEnvoye } from '../client/network-failure';
import { wait } from '../client/query';
import { type Fetch, isNetworkDegraded } from '../client/timed-request';
import { MARQUE_IMMEDIATE } from '../client/write-now';
import { isBrowserOffline, setOfflineStatus } from './offline-status';
import { isIdbSupported } from './offline-store';
import { addOutboxItem, readOutbox } from './outbox';
import { buildWrite, canBeRepeated, mustFollow, syntheticResponse, type Write } from './outbox-item';
import { applyPendingChanges, changedRow, parseJson, rowsOfBody } from './pending-changes';
import { flushOutbox } from './replay';
import {
  type CachedResponse,
  cacheResponse,
  findBaseRow,
  getCachedResponse,
  settleInResponses,
} from './response-cache';
import {
  announcedTable,
  isRead,
  parseRestTarget,
  passesThrough,
  readKey,
  type RestTarget,
  tableReadBy,
} from './rest-target';
import { withWebLock } from './web-lock';

/** How long a read waits for news while the device has a copy: the screen shall stand after 2.5 s, drawing included. */
const PATIENCE = 2_000;
/** Services give up after 15 s and say so: by then it must be settled whether a write was sent or is kept. */
const WRITE_LIMIT = 12_000;
const WRITE_LIMIT_WHILE_DEGRADED = 6_000;

interface RestRequest {
  target: RestTarget;
  method: string;
  headers: Headers;
  body: string | null;
  userId: string;
  /** Must be true now or not at all: never kept for later. */
  immediate: boolean;
  signal: AbortSignal | null;
  send: (change?: RequestInit, address?: string) => Promise<Response>;
}

/** False until the backend has answered in this run: who opens the app in a tunnel isn't kept waiting. */
let backendHasAnswered = false;
/** Since when the backend owes an answer: screens that read one thing after another wait once, not each time. */
let unansweredSince: number | null = null;

/**
 * Lets the app go on without network: reads are answered from the device's copies, writes are kept and sent later.
 * Only a signed-in user's tables and functions; everything else passes.
 */
export function withOfflineLayer(next: Fetch): Fetch {
  return (input, init = {}) => {
    const request = input instanceof Request ? input : null;
    const address = request?.url ?? String(input);
    const headers = new Headers(request?.headers);
    new Headers(init.headers).forEach((value, name) => headers.set(name, value));
    const immediate = headers.has(MARQUE_IMMEDIATE);
    headers.delete(MARQUE_IMMEDIATE);

    const target = parseRestTarget(address);
    const userId = userIdOfToken(headers.get('authorization'));
    const body = init.body ?? null;
    const isText = body === null || typeof body === 'string';
    const pass = () => next(input, { ...init, headers });
    if (!target || !userId || !isText || !isIdbSupported()) return pass();

    const method = (init.method ?? request?.method ?? 'GET').toUpperCase();
    const reading = isRead(target, method);
    if (!reading && passesThrough(target)) return pass();

    const send = async (change?: RequestInit, to?: string) => {
      unansweredSince ??= Date.now();
      const response = await next(to ?? input, { ...init, headers, ...change });
      unansweredSince = null;
      backendHasAnswered = true;
      return response;
    };
    const signal = init.signal ?? null;
    const asked = { target, method, headers, body, userId, immediate, signal, send };
    return reading ? read(asked) : write(asked);
  };
}

async function read(request: RestRequest): Promise<Response> {
  const { target, method, headers, body, userId, signal } = request;
  const key = readKey(method, target.url.href, headers, body);
  const copy = () => getCachedResponse(key, userId);
  const serve = (found: CachedResponse) => {
    setOfflineStatus({ servedFromCacheAt: Date.now() });
    return answer(request, found, { 'x-offline-cache': '1' });
  };

  const offline = isBrowserOffline();
  if (offline || isNetworkDegraded()) {
    const found = await copy();
    if (found) {
      if (!offline) void followUp(request, found, ask(request, key));
      return serve(found);
    }
  }

  const asking = ask(request, key);
  if (!backendHasAnswered || tokenHasExpired()) {
    const settled = asking.then(
      () => null,
      () => null,
    );
    const left = (unansweredSince ?? Date.now()) + PATIENCE - Date.now();
    const found = await Promise.race([settled, wait(left).then(copy)]);
    if (found) {
      void followUp(request, found, asking);
      return serve(found);
    }
  }
  try {
    const { response, fresh } = await asking;
    return fresh ? await answer(request, fresh) : response;
  } catch (failure) {
    const found = signal?.aborted || !isNetworkFailure(failure) ? null : await copy();
    if (!found) throw failure;
    return serve(found);
  }
}

/** Asks the backend; a successful answer is kept on the device. */
async function ask(request: RestRequest, key: string): Promise<{ response: Response; fresh?: CachedResponse }> {
  const response = await request.send();
  if (!response.ok) return { response };
  const fresh: CachedResponse = {
    key,
    table: request.target.name,
    status: response.status,
    contentType: response.headers.get('content-type'),
    contentRange: response.headers.get('content-range'),
    body: await response.text(),
    savedAt: Date.now(),
    userId: request.userId,
  };
  if (storedUserId() === request.userId) void cacheResponse(fresh); // signing out has cleared the copies
  return { response, fresh };
}

/** The screen already shows the copy: when the late answer says something else, it is told to read again. */
async function followUp(request: RestRequest, shown: CachedResponse, asking: ReturnType<typeof ask>): Promise<void> {
  const fresh = await asking.then(
    (result) => result.fresh,
    () => undefined,
  );
  if (!fresh || (fresh.body === shown.body && fresh.contentRange === shown.contentRange)) return;
  const said = ({ body, contentRange }: CachedResponse) => JSON.stringify([contentRange, parseJson(body)]);
  if (said(fresh) !== said(shown)) announceMutation({ table: tableReadBy(request.target), rpc: null, late: true });
}

/** An answer to a read, with the user's waiting writes laid over it. */
async function answer(request: RestRequest, found: CachedResponse, extra: Record<string, string> = {}) {
  const headers = new Headers(extra);
  if (found.contentType) headers.set('content-type', found.contentType);
  if (found.contentRange) headers.set('content-range', found.contentRange);
  if (request.method === 'HEAD') return new Response(null, { status: found.status, headers });
  const { kind, name, url } = request.target;
  const waiting = kind === 'table' ? await waitingWrites(request.userId, name) : [];
  return new Response(applyPendingChanges(waiting, url.searchParams, found.body), { status: found.status, headers });
}

async function waitingWrites(userId: string, table?: string) {
  const items = await readOutbox(userId);
  return items.filter((item) => item.status === 'pending' && (!table || item.table === table));
}

async function write(request: RestRequest): Promise<Response> {
  const asked = buildWrite(request.target, { ...request });
  const limit = new AbortController();
  const timeIsUp = () => limit.abort(new DOMException('write without answer', 'TimeoutError'));
  const timer = setTimeout(timeIsUp, isNetworkDegraded() ? WRITE_LIMIT_WHILE_DEGRADED : WRITE_LIMIT);
  const cancel = () => limit.abort(request.signal?.reason);
  request.signal?.addEventListener('abort', cancel, { once: true });
  try {
    // Two writes of one row never cross each other on their way.
    return await withWebLock(`row ${asked.table} ${asked.rowId ?? request.target.url.search}`, () =>
      sendOrKeep(request, asked, limit.signal),
    );
  } finally {
    clearTimeout(timer);
    request.signal?.removeEventListener('abort', cancel);
  }
}

async function sendOrKeep(request: RestRequest, asked: Write, limit: AbortSignal): Promise<Response> {
  request.signal?.throwIfAborted();
  const mayTry = !isBrowserOffline() && !limit.aborted; // the one before may have used up the time of both
  if (mayTry && (await hasToken(request)) && (await earlierOnesAreSent(asked, limit))) {
    try {
      const response = await request.send({ body: asked.body, signal: limit }, asked.url);
      if (response.ok) await afterSuccess(request, asked, response.clone());
      return response;
    } catch (failure) {
      if (request.signal?.aborted || !(isNetworkFailure(failure) || limit.aborted)) throw failure;
      if (!(failure instanceof PasEnvoye) && !canBeRepeated(asked)) throw notKept('not replayable');
    }
  }
  if (request.immediate) throw notKept('not replayable');
  const item = await addOutboxItem(asked, await lastKnownRow(asked));
  if (!item) throw notKept('not stored');
  return syntheticResponse(item);
}

/** A write that may wait on the device doesn't keep the user waiting for a new access token. */
async function hasToken(request: RestRequest): Promise<boolean> {
  if (tokenHasExpired() && !request.immediate) await Promise.race([jetonAcces(), wait(PATIENCE)]);
  return request.immediate || !tokenHasExpired();
}

function notKept(reason: string): TypeError {
  return new TypeError(`Failed to fetch (offline: ${reason})`);
}

/** Earlier writes of the same row go first; while they can't be sent, this one has to wait behind them. */
async function earlierOnesAreSent(asked: Write, limit: AbortSignal): Promise<boolean> {
  const earlier = async () => (await waitingWrites(asked.userId)).some((item) => mustFollow(asked, item));
  if (!(await earlier())) return true;
  const timeIsUp = new Promise((resolve) => limit.addEventListener('abort', resolve, { once: true }));
  await Promise.race([flushOutbox('before-write'), timeIsUp]);
  return !limit.aborted && !(await earlier());
}

async function afterSuccess(request: RestRequest, asked: Write, response: Response): Promise<void> {
  const answered = await response.text();
  const rows = rowsOfBody(answered);
  // The backend's own rows are complete: they have the columns that it fills in.
  if (asked.kind === 'insert' || asked.kind === 'upsert') {
    const body = rows.length > 0 ? answered : asked.body;
    await settleInResponses({ ...asked, body, createdAt: new Date().toISOString() });
  } else if (rows.length > 0 || answered === '') {
    await settleInResponses(asked, { certain: false }); // an empty list says that no row was changed
  }
  const table = announcedTable(request.target);
  if (table) announceMutation({ table, rpc: request.target.kind === 'rpc' ? request.target.name : null });
}

function announceMutation(detail: { table: string; rpc: string | null; late?: true }): void {
  window.dispatchEvent(new CustomEvent('data-mutated', { detail }));
}

/** For an update: the values it starts from, so that a change by somebody else is noticed later. */
async function lastKnownRow({ kind, table, rowId, userId, fields }: Write) {
  if (kind !== 'update' || !rowId) return null;
  const stored = await findBaseRow(table, rowId, userId);
  const row = stored && changedRow(await waitingWrites(userId, table), stored);
  return row && Object.fromEntries(fields.filter((field) => field in row).map((field) => [field, row[field]]));
}
