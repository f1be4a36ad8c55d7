import { jetonAcces, tokenHasExpired } from '../client/access-token';
import { isDecision, estPanneReseau, PasEnvoye } from '../client/network-failure';
import { newUuid, wait } from '../client/query';
import { FILE_LIMIT, isHeavy, isNetworkDegraded } from '../client/timed-request';
import { trueNow } from '../time/true-time';
import { answerIfSaved, type AskForRows, seemsRepeated } from './already-saved';
import { announceMutation } from './mutation-event';
import { isBrowserOffline } from './offline-status';
import { idbDelete, STORE_OUTBOX } from './offline-store';
import { addOutboxItem, firstSending, loadOutbox, passBaseOn, secureOutboxItem, waitingWrites } from './outbox';
import { syntheticResponse, buildWrite, canBeRepeated, mustFollow, type OutboxItem, type Write } from './outbox-item';
import { rowsOfBody } from './pending-changes';
import { flushOutbox } from './replay';
import { settleInResponses } from './response-cache';
import { announcedTable, isLog, type RestRequest } from './rest-target';
import { withWebLock } from './web-lock';

/** Services give up after 15 s and say so: by then it must be settled whether a write was sent or is kept. */
const WRITE_LIMIT = 12_000;
const WRITE_LIMIT_WHILE_DEGRADED = 6_000;
const TOKEN_PATIENCE = 2_000;
/** What is left at least to look whether a write was saved whose answer is lost, and when to look once more. */
const LOOK_LIMIT = 2_800;
const SECOND_LOOK = 2_300;
/** Marks the answer to a write that waits. */
const QUEUED = 'x-offline-queued';

interface TimedRequest extends RestRequest {
  /** When its caller must know, on the clock of `performance`. */
  settledBy: number;
}

/** Sends a write, or keeps it on the device until it can be sent. */
export async function write(request: RestRequest): Promise<Response> {
  const asked = buildWrite(request.target, request);
  const timed = { ...request, settledBy: performance.now() + limitOf(request) + LOOK_LIMIT };
  const id = newUuid();
  const limit = new AbortController();
  const timeIsUp = () => limit.abort(new DOMException('write without answer', 'TimeoutError'));
  const timer = setTimeout(timeIsUp, limitOf(request));
  const cancel = () => limit.abort(request.signal?.reason);
  request.signal?.addEventListener('abort', cancel, { once: true });
  try {
    const response = await withWebLock(firstSending(id), () => {
      // The phone may end the app at any moment: what may be sent twice stands in the outbox before it leaves.
      const entering = request.immediate || !canBeRepeated(asked) ? null : addOutboxItem(asked, id);
      // Two writes of one row never cross each other on their way.
      return withWebLock(`row ${asked.table} ${asked.rowId ?? request.target.url.search}`, async () =>
        sendOrKeep(timed, asked, id, await entering, limit.signal),
      );
    });
    if (response.headers.has(QUEUED)) await loadOutbox(); // it is one of those that wait now
    return response;
  } finally {
    clearTimeout(timer);
    request.signal?.removeEventListener('abort', cancel);
  }
}

/** What is as heavy as a file and must arrive now has a file's time; its caller waits as long. */
function limitOf({ immediate, body }: RestRequest): number {
  if (immediate && isHeavy(body)) return FILE_LIMIT;
  return isNetworkDegraded() ? WRITE_LIMIT_WHILE_DEGRADED : WRITE_LIMIT;
}

async function sendOrKeep(
  request: TimedRequest,
  asked: Write,
  id: string,
  entered: OutboxItem | null,
  limit: AbortSignal,
): Promise<Response> {
  const leaveOutbox = async (saved: boolean) => {
    if (!entered) return;
    await idbDelete(STORE_OUTBOX, id);
    if (!saved) await passBaseOn(entered);
  };
  try {
    const response = await sendInTurn(request, asked, limit);
    if (response) await leaveOutbox(response.ok);
    if (response) return response;
  } catch (failure) {
    await leaveOutbox(false);
    throw failure;
  }
  if (request.immediate) throw notKept('not replayable');
  const kept = (entered ?? (await addOutboxItem(asked, id))) && (await secureOutboxItem(id));
  if (!kept) throw notKept('not stored');
  return syntheticResponse(asked, undefined, { [QUEUED]: id });
}

/** The backend's answer; null when the write could not be sent and may wait. */
async function sendInTurn(request: TimedRequest, asked: Write, limit: AbortSignal): Promise<Response | null> {
  request.signal?.throwIfAborted();
  const mayTry = !isBrowserOffline() && !limit.aborted; // the one before may have used up the time of both
  if (!mayTry || !(await hasToken(request)) || !(await earlierOnesAreSent(asked, limit))) return null;
  const response = await send(request, asked, limit);
  if (response?.ok) await afterSuccess(request, asked, response.clone());
  return response;
}

/** A write that may wait on the device doesn't keep the user waiting for a new access token. */
async function hasToken(request: RestRequest): Promise<boolean> {
  if (tokenHasExpired() && !request.immediate) await Promise.race([jetonAcces(), wait(TOKEN_PATIENCE)]);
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

/** The backend's answer, also one that was lost on its way; null when there is none and the write may wait. */
async function send(request: TimedRequest, asked: Write, limit: AbortSignal): Promise<Response | null> {
  const headers = new Headers(request.headers);
  headers.set('prefer', isLog(asked) ? 'return=minimal' : 'return=representation');
  headers.set('accept', 'application/json');
  const ask: AskForRows = (query, values) => {
    const change = values ? { method: 'PATCH', body: JSON.stringify(values) } : { method: 'GET', body: null };
    return request.send({ ...change, headers, signal: null }, `${asked.origin}/rest/v1/${asked.table}?${query}`);
  };
  let response: Response | null = null;
  try {
    response = await request.send({ body: asked.body, signal: limit }, asked.url);
    if (await seemsRepeated(asked, response)) return (await answerIfSaved(asked, ask)) ?? response;
    if (isDecision(response.status)) return response;
  } catch (failure) {
    if (request.signal?.aborted || !(estPanneReseau(failure) || limit.aborted)) throw failure;
    if (failure instanceof PasEnvoye) return null;
    response = null;
  }
  if (!request.immediate && canBeRepeated(asked)) return null;
  const found = request.immediate ? await lookForIt(asked, ask, request.settledBy) : null;
  if (!found && !response) throw notKept('not replayable');
  return found ?? response;
}

/** What must be true now may be true although its answer is lost. */
function lookForIt(asked: Write, ask: AskForRows, settledBy: number): Promise<Response | null> {
  const look = () => answerIfSaved(asked, ask).catch(() => null);
  const twice = async () => (await look()) ?? wait(SECOND_LOOK).then(look);
  return Promise.race([twice(), wait(settledBy - performance.now()).then(() => null)]);
}

/** Nobody waits for the copies: whoever reads one next gets it corrected. */
async function afterSuccess(request: RestRequest, asked: Write, response: Response): Promise<void> {
  const answered = await response.text();
  const rows = rowsOfBody(answered);
  if (asked.kind === 'insert' || asked.kind === 'upsert') {
    // The answer has the columns that the backend fills in, but perhaps only those that the caller has asked for.
    const sent = rowsOfBody(asked.body);
    const whole = rows.length === sent.length ? sent.map((row, i) => ({ ...row, ...rows[i] })) : rows;
    const body = rows.length > 0 ? JSON.stringify(whole) : asked.body;
    // A copy may have the row as an earlier try of its form said it.
    void settleInResponses({ ...asked, kind: 'upsert', body, createdAt: new Date(trueNow()).toISOString() });
  } else if (rows.length > 0 || answered === '') {
    void settleInResponses(asked, { certain: false }); // an empty list says that no row was changed
  }
  const table = announcedTable(request.target);
  if (table) announceMutation({ table, rpc: request.target.kind === 'rpc' ? request.target.name : null });
}
