import { estPanneReseau, isDecision, PasEnvoye } from './network-failure';

export type Fetch = (input: RequestInfo | URL, init?: RequestInit) => Promise<Response>;

/** Raised on the window when the backend no longer takes the access token. */
export const SIGN_IN_EXPIRED = 'sign-in-expired';

/** On a line of 1 Mbit/s a photo of the greatest size takes three minutes. */
export const FILE_LIMIT = 10 * 60_000;
const LIMITS = { auth: 18_000, rest: 20_000, upload: FILE_LIMIT };
const LIMIT_WHILE_DEGRADED = 6_000;
const DEGRADED_FOR = 60_000;
const SLOW = 1_000;

let failuresInARow = 0;
let degradedUntil = 0;

/** After two requests in a row without answer, the device's copies are served without waiting. */
export function isNetworkDegraded(now = Date.now()): boolean {
  return degradedUntil > now;
}

let underWay = 0;

/** Whether the app waits for an answer: what nobody needs at once comes after it. */
export const isLoading = () => underWay > 0;

/** One web request with a time limit that holds for the whole answer, unless that is a file. */
export async function timedFetch(input: RequestInfo | URL, init: RequestInit = {}, limit?: number): Promise<Response> {
  const address = input instanceof Request ? input.url : String(input);
  const kind = kindOf(address, init);
  const label = labelOf(address);
  const ms = limit ?? limitOf(kind);
  const caller = init.signal;

  const own = new AbortController();
  const timer = setTimeout(() => own.abort(new DOMException(`[${kind}] no answer in ${ms} ms`, 'TimeoutError')), ms);
  const passOn = () => own.abort(caller?.reason);
  if (caller?.aborted) passOn();
  caller?.addEventListener('abort', passOn, { once: true });

  const start = performance.now();
  const logIfSlow = (outcome: unknown) => {
    const duration = Math.round(performance.now() - start);
    if (label && duration > SLOW) console.warn(`[requête] ${label} ${duration} ms :`, outcome);
  };
  underWay += 1;
  try {
    const body = typeof init.body === 'string' ? storable(init.body) : init.body;
    const answer = await fetch(input, { ...init, body, signal: own.signal });
    const response = address.includes('/storage/v1/') ? unlessSilent(answer) : await withWholeBody(answer);
    if (isOfAnother(address, response)) throw new PasEnvoye('not the backend');
    if (label && !response.ok && response.status >= 400) await logRefusal(label, response.clone());
    else logIfSlow(response.status);
    if (response.status === 401 && kind !== 'auth') raiseSignInExpired();
    failuresInARow = 0;
    degradedUntil = 0;
    return response;
  } catch (error) {
    if (label) console.warn(`[requête] ${label} ${Math.round(performance.now() - start)} ms :`, String(error));
    const cancelled = caller?.aborted && !estPanneReseau(caller.reason); // a caller's own time limit is no change of mind
    if (kind !== 'upload' && !cancelled && estPanneReseau(error)) recordFailure();
    throw error;
  } finally {
    underWay -= 1;
    clearTimeout(timer);
    caller?.removeEventListener('abort', passOn);
  }
}

/**
 * A school's or a hotel's filter may answer in the backend's place, or a web server that has no backend behind it. To take
 * that for a success or a refusal would lose what was written, or a page to be read.
 */
function isOfAnother(address: string, { ok, status, headers }: Response): boolean {
  const type = headers.get('content-type') ?? '';
  if (ok) return type.includes('text/html') && /\/(rest|storage)\/v1\//.test(address);
  const isTooLarge = status === 413; // whoever says it: sent again, it would be no smaller
  return isDecision(status) && !isTooLarge && !type.includes('json') && address.includes('/rest/v1/');
}

function kindOf(address: string, init: RequestInit): keyof typeof LIMITS {
  if (address.includes('/auth/v1/')) return 'auth';
  const { body } = init;
  const carriesFile = typeof body === 'string' ? isHeavy(body) : Boolean(body) && address.includes('/storage/v1/');
  return carriesFile ? 'upload' : 'rest';
}

/** Whether a row takes as long on its way as a file: minutes of handwriting do. */
export function isHeavy(body: string | null): boolean {
  return body !== null && body.length > 100_000;
}

function limitOf(kind: keyof typeof LIMITS): number {
  return kind !== 'upload' && isNetworkDegraded() ? LIMIT_WHILE_DEGRADED : LIMITS[kind];
}

/**
 * JSON without what no database stores as text: the invisible zero sign that pasted text may bring, and half an emoji, where
 * a text was cut.
 */
export function storable(json: string): string {
  return json.replace(/\\(?:(u0000|ud[89a-f]..)|.)/g, (escaped, refused) => (refused ? '' : escaped));
}

/** The one place where refusals are logged. */
async function logRefusal(label: string, response: Response): Promise<void> {
  const said = (await response.json().catch(() => null)) as Record<string, unknown> | null;
  const words = [said?.code, said?.message ?? said?.msg ?? said?.error].filter(Boolean).join(' ');
  console.warn(`[requête] ${label} ${response.status} :`, words);
}

/** Names the table, the function call, the sign-in path or that of the site: never the values of the address. */
function labelOf(address: string): string | null {
  const site = /^(?:https?:\/\/[^/]+)?(\/api\/[^?]*)/.exec(address)?.[1];
  if (site) return `site:${site}`;
  const table = /\/rest\/v1\/([^/?]+)/.exec(address)?.[1];
  if (table) return `rest:${table}`;
  const auth = /\/auth\/v1\/([^?]*)/.exec(address);
  return auth && (auth[1] ? `auth:${auth[1]}` : 'auth');
}

/** A connection may also die after the first bytes: only a complete answer counts as one. */
async function withWholeBody(response: Response): Promise<Response> {
  const { status, statusText, headers } = response;
  const body = [204, 205, 304].includes(status) ? null : await response.arrayBuffer();
  return new Response(body, { status, statusText, headers });
}

/** A file takes as long as it needs; a line that brings nothing more is dead, though the phone believes in it. */
function unlessSilent(file: Response): Response {
  if (!file.body) return file;
  const dead = new AbortController();
  let silence: ReturnType<typeof setTimeout>;
  const listen = () => {
    clearTimeout(silence);
    silence = setTimeout(() => dead.abort(new DOMException('[file] nothing more comes', 'TimeoutError')), LIMITS.rest);
  };
  const heard = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    start: listen,
    transform(part, contents) {
      listen();
      contents.enqueue(part);
    },
    flush: () => clearTimeout(silence),
  });
  return new Response(file.body.pipeThrough(heard, { signal: dead.signal }), file);
}

function recordFailure(): void {
  failuresInARow += 1;
  if (failuresInARow >= 2) degradedUntil = Date.now() + DEGRADED_FOR;
}

function raiseSignInExpired(): void {
  if (typeof window !== 'undefined') window.dispatchEvent(new Event(SIGN_IN_EXPIRED));
}
