import { tokenHasExpired } from '../client/access-token';
import { estPanneReseau } from '../client/network-failure';
import { wait } from '../client/query';
import { storedUserId } from '../client/stored-sign-in';
import { isNetworkDegraded } from '../client/timed-request';
import { announceMutation } from './mutation-event';
import { isBrowserOffline, setOfflineStatus, silence } from './offline-status';
import { waitingWrites } from './outbox';
import { applyPendingChanges, parseJson } from './pending-changes';
import { acceptedWrites, type CachedResponse, cacheResponse, getCachedResponse } from './response-cache';
import { readKey, type RestRequest, tableReadBy } from './rest-target';

/** How long a read waits for news while the device has a copy: the screen shall stand after 2.5 s, drawing included. */
const PATIENCE = 2_000;

/** Answers a read from the backend, or from the copy on the device. */
export async function read(request: RestRequest): Promise<Response> {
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
  const { since, first } = silence();
  if (first || tokenHasExpired()) {
    const settled = asking.then(
      () => null,
      () => null,
    );
    const found = await Promise.race([settled, wait(since + PATIENCE - Date.now()).then(copy)]);
    if (found) {
      void followUp(request, found, asking);
      return serve(found);
    }
  }
  try {
    const { response, fresh } = await asking;
    if (fresh) return await answer(request, fresh);
    // A backend in trouble is none: what was just read stays.
    const kept = response.status >= 500 ? await copy() : null;
    return kept ? serve(kept) : response;
  } catch (failure) {
    const found = signal?.aborted || !estPanneReseau(failure) ? null : await copy();
    if (!found) throw failure;
    return serve(found);
  }
}

/** Asks the backend; a successful answer is kept on the device. */
async function ask(request: RestRequest, key: string): Promise<{ response: Response; fresh?: CachedResponse }> {
  const table = tableReadBy(request.target);
  const writes = acceptedWrites(table);
  const response = await request.send();
  if (!response.ok) return { response };
  if (acceptedWrites(table) > writes) return ask(request, key); // it may not know yet what the user has written since
  const fresh: CachedResponse = {
    key,
    table,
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
  const { status, table } = found;
  if (request.method === 'HEAD' || status === 204) return new Response(null, { status, headers });
  const waiting = await waitingWrites(request.userId, table);
  return new Response(applyPendingChanges(waiting, table, request.target.url, found.body), { status, headers });
}
