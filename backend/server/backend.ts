import { fillDemo } from '../demo/demo';
import { site } from '../site/site';
import { auth } from './auth/auth';
import { owesCode } from './auth/factors';
import { SignInRefusal } from './auth/refusal';
import { signingKey } from './auth/signing-key';
import { readToken } from './auth/tokens';
import type { Context, Sent, Service, Settings } from './context';
import type { Database } from './database';
import { json, limited, Refusal } from './http';
import { Faults } from './local/faults';
import { local } from './local/local';
import { openDatabase } from './open-database';
import { Feed } from './realtime/feed';
import { rest } from './rest/rest';
import { storage } from './storage/storage';

export interface BackendOptions {
  /** Where the data stays between runs; without it everything lives in memory. */
  dataDir?: string;
  clock?: () => number;
  /** The address the backend is reached at; without it, the one that each request names. */
  origin?: string;
  settings?: Partial<Settings>;
  /** Fill the database with demo people and lessons around the present day. */
  demo?: boolean;
}

/** One function from request to response; a server only wraps it, tests call it directly. */
export interface Backend {
  /** Throws where a fault cuts the connection, as `fetch` does. */
  handle(request: Request): Promise<Response>;
  /** A listener of the change feed has connected. */
  connect(socket: FeedSocket): void;
  db: Database;
  /** What would have left the house, oldest first. */
  sent: Sent[];
  close(): Promise<void>;
}

/** The part of a web socket that the change feed needs (the "ws" package has it). */
export interface FeedSocket {
  send(text: string): void;
  close(): void;
  on(event: 'message', hear: (data: unknown) => void): void;
  on(event: 'close', hear: () => void): void;
}

const DEFAULT_ORIGIN = 'http://127.0.0.1:5180';

const MIB = 1024 * 1024;

/** Files go to the storage and, in forms, to the site; the heaviest is the phone's package. */
const SERVICES: { prefix: string; service: Service; mostBytes: number }[] = [
  { prefix: '/rest/v1/', service: rest, mostBytes: 20 * MIB },
  { prefix: '/auth/v1/', service: auth, mostBytes: MIB },
  { prefix: '/storage/v1/', service: storage, mostBytes: 200 * MIB },
  { prefix: '/api/', service: site, mostBytes: 25 * MIB },
];

export async function createBackend(options: BackendOptions = {}): Promise<Backend> {
  const clock = options.clock ?? Date.now;
  const db = await openDatabase({ dataDir: options.dataDir, clock });
  const settings = { demoPassword: 'nuvrel-demo', secret: await signingKey(db), ...options.settings };
  const sent: Sent[] = [];
  const send: Context['send'] = (thing) => void sent.push({ at: new Date(clock()).toISOString(), ...thing });
  const context: Context = { db, clock, settings, send, origin: options.origin ?? DEFAULT_ORIGIN };
  if (options.demo) await fillDemo(context);
  const feed = await new Feed(context).open();
  const faults = new Faults();

  const answer = async (request: Request, url: URL): Promise<Response> => {
    const found = SERVICES.find(({ prefix }) => url.pathname.startsWith(prefix));
    if (!found) return isSocketPath(url) ? new Response(null, { status: 426 }) : json({ message: 'Not found' }, 404);
    const { service, mostBytes } = found;
    const token = userToken(request);
    const caller = token ? readToken(token, settings.secret, clock()) : null;
    // The site and the sign-in service refuse in their own words, and addresses of files carry their own tokens.
    const needsCaller = service === rest || (service === storage && request.method === 'POST');
    if (token && !caller && needsCaller) return new Refusal(401, 'PGRST301', 'JWT expired').toResponse();
    if (caller && (await owesCode(caller, db))) {
      const refused = refusalWithoutCode(service, request.method, url.pathname);
      if (refused) return refused;
    }
    const here = options.origin ? context : { ...context, origin: url.origin };
    return service(limited(request, mostBytes), url, caller, here);
  };

  return {
    db,
    sent,
    connect: (socket) => feed.connect(socket),
    async handle(request) {
      const url = new URL(request.url);
      url.pathname = url.pathname.replace(TRANSFER_PAGE, '/api/wise/instructions/');
      if (url.pathname.startsWith('/local/')) return local(request, url, sent, faults);
      if (request.method === 'OPTIONS') return preflight(request);
      const response = await faults.around(request, url.pathname, () => answer(request, url).catch(failure));
      response.headers.set('access-control-allow-origin', '*');
      response.headers.set('access-control-expose-headers', 'content-range');
      return response;
    },
    async close() {
      await feed.close();
      await db.engine.close();
    },
  };
}

/** A page of the web site that the app opens: how to pay an invoice by bank transfer. */
const TRANSFER_PAGE = /^\/[a-z]{2}\/wise-instructions\//;

/** Whether a request is the backend's, and not the app's own. */
export function isBackendPath(path: string): boolean {
  return /^\/((rest|auth|storage|realtime)\/v1|api|local)\//.test(path) || TRANSFER_PAGE.test(path);
}

export function isSocketPath(url: URL): boolean {
  return url.pathname === '/realtime/v1/websocket';
}

/** The token of a signed-in user; who is signed out sends the public key in its place. */
function userToken(request: Request): string | null {
  const token = request.headers.get('authorization')?.replace(/^Bearer\s+/i, '');
  return token && token !== request.headers.get('apikey') ? token : null;
}

/** With the password alone one reads the own account, signs out, gives the code or a recovery code: nothing else. */
function refusalWithoutCode(service: Service, method: string, path: string): Response | null {
  if (path === '/rest/v1/rpc/use_recovery_code') return null;
  if (service !== auth) return new Refusal(401, 'PGRST301', 'Code de vérification requis').toResponse();
  if (method !== 'PUT' && /\/(token|user|logout|factors\/[^/]+\/(challenge|verify))$/.test(path)) return null;
  const status = { POST: 403, DELETE: 422 }[method] ?? 401;
  return new SignInRefusal(status, 'insufficient_aal', 'Code de vérification requis').toResponse();
}

function preflight(request: Request): Response {
  return new Response(null, {
    status: 204,
    headers: {
      'access-control-allow-origin': '*',
      'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
      'access-control-allow-headers': request.headers.get('access-control-request-headers') ?? '',
      'access-control-max-age': '3600',
    },
  });
}

function failure(error: unknown): Response {
  if (error instanceof Refusal) return error.toResponse();
  // The sender has gone in the middle of a body: nobody reads this.
  if ((error as { code?: unknown }).code === 'ECONNRESET') return new Response(null, { status: 499 });
  // Postgres class 22: a value that is no id or date, or holds a zero character.
  const { code } = error as { code?: unknown };
  if (typeof code === 'string' && code.startsWith('22')) return json({ code, message: 'Demande invalide' }, 400);
  console.error('[backend]', error);
  return json({ code: 'XX000', message: 'The backend failed', details: null, hint: null }, 500);
}
