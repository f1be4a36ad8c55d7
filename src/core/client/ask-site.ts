import { jetonAcces, renewAfterRefusal, tokenHasExpired } from './access-token';
import { Failed, siteFailure } from './failure';
import { jsonObject } from './json-object';
import { FILE_LIMIT, timedFetch } from './timed-request';

export interface SiteAnswer {
  /** Null when no answer came: nobody knows then whether the site did as asked. */
  status: number | null;
  ok: boolean;
  /** What the site said, as far as that is an object. */
  answer: Record<string, unknown>;
  path?: string;
}

const NO_ANSWER: SiteAnswer = { status: null, ok: false, answer: {} };

/**
 * Sends a request in the name of whoever is signed in. Only the sign-in service ends a session: while it gives no new
 * token, or the site refuses the one that it has just given, a service is down, and to sign in again would not help.
 */
async function sendToSite(path: string, init: RequestInit, limit: number): Promise<Response> {
  const send = (jeton: string | null) => {
    const headers = new Headers(init.headers);
    if (jeton) headers.set('authorization', `Bearer ${jeton}`);
    return timedFetch(path, { ...init, headers, cache: 'no-store' }, limit);
  };
  const jeton = await jetonAcces();
  const response = await send(jeton);
  if (response.status !== 401 || !jeton) return response;
  if (!tokenHasExpired()) {
    const renewal = await renewAfterRefusal();
    if (renewal === 'refused') return response;
    const again = renewal === 'done' ? await send(await jetonAcces()) : response;
    if (again.status !== 401) return again;
  }
  return new Response(null, { status: 503 });
}

/**
 * Asks the centre's web site something, in the name of whoever is signed in. Never throws; `siteFailure(answer)` then
 * says why it wasn't done.
 *
 *   const { status, answer } = await askSite('POST', '/api/session-pause/create', { sessionId, from, to });
 *
 * The body is sent as JSON, a form with a file as it is.
 */
export async function askSite(
  method: 'GET' | 'POST' | 'PATCH' | 'DELETE',
  path: `/api/${string}`,
  body?: object,
  limit = 20_000,
): Promise<SiteAnswer> {
  const json = body && !(body instanceof FormData) ? JSON.stringify(body) : undefined;
  const headers = new Headers(json ? { 'content-type': 'application/json' } : {});
  try {
    const response = await sendToSite(path, { method, headers, body: json ?? (body as FormData | undefined) }, limit);
    // A school's or a hotel's own page is no answer of the site.
    if (response.ok && response.headers.get('content-type')?.includes('text/html')) return NO_ANSWER;
    const answer = jsonObject(await response.json().catch(() => null)) ?? {};
    return { status: response.status, ok: response.ok, answer, path };
  } catch {
    return NO_ANSWER;
  }
}

/** A file that the site holds. Rejects when it could not be had; a file may take minutes. */
export async function fetchSiteFile(path: `/api/${string}`): Promise<Blob> {
  const response = await sendToSite(path, {}, FILE_LIMIT);
  if (!response.ok) throw new Failed(siteFailure({ status: response.status, answer: {} }, '')); // the screen has words
  return response.blob();
}
