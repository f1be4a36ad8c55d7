import type { Session, User } from '@supabase/supabase-js';
import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../../settings';
import { elapsedSince, learnTime } from '../time/true-time';
import { jsonObject } from './json-object';
import { PasEnvoye } from './network-failure';
import { removeSignIn, saveSignIn, storedSignIn } from './stored-sign-in';
import { type Fetch, timedFetch } from './timed-request';

const RENEW_BEFORE_END = 90_000;
const PAUSE_AFTER_ATTEMPT = 8_000;

/**
 * What the sign-in service said. Only "refused" ends a session; it stays without network, and while the service is in
 * trouble ("down"), however old its token is.
 */
export type SignInOutcome = 'done' | 'refused' | 'unreached' | 'down';

let running: Promise<SignInOutcome> | null = null;
let latest: { startedAt: number; outcome: SignInOutcome } | null = null;

/** Asks the backend for a new access token; one request at a time serves all who wait. */
function renewSignIn(): Promise<SignInOutcome> {
  if (!running) {
    const startedAt = Date.now();
    running = askForToken().then((outcome) => {
      running = null;
      latest = { startedAt, outcome };
      return outcome;
    });
  }
  return running;
}

/** For an access token that the backend refused: several refusals in a row share one renewal. */
export async function renewAfterRefusal(): Promise<SignInOutcome> {
  const isRecent = latest && elapsedSince(latest.startedAt) < PAUSE_AFTER_ATTEMPT;
  if (!running && latest && isRecent) return latest.outcome;
  return renewSignIn();
}

/** No decision now. One network address shares a number of sign-ins: a school or a mosque can use them up ("busy"). */
export class SignInPutOff extends Error {
  constructor(readonly why: 'down' | 'busy') {
    super(`sign-in service ${why}`);
  }
}

export async function decisionOf(response: Response): Promise<{ status: number; answer: unknown }> {
  const { status } = response;
  if (status === 429) throw new SignInPutOff('busy');
  if (status >= 500) throw new SignInPutOff('down');
  return { status, answer: await response.json() };
}

/**
 * Opens a session; null when the sign-in service refuses. Fails when it can't be reached. One that still needs the code
 * of a second factor (`factorOf`) is not kept: nothing could be read with it.
 */
export async function openSignIn(email: string, password: string): Promise<Session | null> {
  const { status, answer } = await askForSession('password', { email, password });
  if (isSession(answer) && answer.user) {
    if (!factorOf(answer.user)) saveSignIn(answer);
    return answer;
  }
  if (isRefusal(status, answer)) return null;
  throw new Error(`the sign-in service answers ${status}`);
}

/** The second factor whose code this account's sign-in asks for. */
export function factorOf({ factors }: Pick<User, 'factors'>): string | undefined {
  return factors?.find(({ status, factor_type }) => status === 'verified' && factor_type === 'totp')?.id;
}

async function askForSession(grant: string, proof: object): Promise<{ status: number; answer: unknown }> {
  const askedAt = Date.now();
  const response = await timedFetch(`${BACKEND_URL}/auth/v1/token?grant_type=${grant}`, {
    method: 'POST',
    headers: { apikey: BACKEND_PUBLIC_KEY, 'content-type': 'application/json' },
    body: JSON.stringify(proof),
  });
  const decision = await decisionOf(response);
  const { answer } = decision;
  // When a token was made, it says itself: the device may reckon with a wrong clock.
  if (isSession(answer)) {
    const end = claimsOf(answer.access_token)?.exp;
    if (typeof end === 'number') learnTime((end - answer.expires_in) * 1_000, askedAt);
  }
  return decision;
}

async function askForToken(): Promise<SignInOutcome> {
  const session = storedSignIn();
  if (!session) return 'refused';
  const { refresh_token } = session;
  // A hotel's or a school's own page is no answer of the backend.
  const asked = await askForSession('refresh_token', { refresh_token }).catch((failure: unknown) =>
    failure instanceof SignInPutOff ? 'down' : 'unreached',
  );
  if (typeof asked === 'string') return asked;
  const { status, answer } = asked;
  const now = storedSignIn();
  if (!now) return 'refused';
  if (now.refresh_token !== refresh_token) return 'done'; // another tab was faster
  if (isSession(answer)) {
    saveSignIn({ ...answer, user: answer.user ?? session.user });
    return 'done';
  }
  if (!isRefusal(status, answer)) return 'unreached';
  console.warn('[auth-recovery] refresh impossible — session expirée :', status);
  removeSignIn(true);
  return 'refused';
}

export function isSession(answer: unknown): answer is Session {
  const session = answer as Partial<Session> | null;
  return Boolean(session?.access_token && session.refresh_token && session.expires_in);
}

/** The sign-in service names its reason. Others on the way, such as a school's filter, also answer 403. */
function isRefusal(status: number, answer: unknown): boolean {
  const reason = answer as { error_code?: unknown; error?: unknown } | null;
  return [400, 401, 403].includes(status) && Boolean(reason?.error_code || reason?.error === 'invalid_grant');
}

/** True while no request can be sent before a new token has come. */
export function tokenHasExpired(session = storedSignIn(), now = Date.now()): boolean {
  if (!session?.expires_at) return false;
  const left = session.expires_at * 1000 - now;
  // More than it had when it came: the clock was set back, and nobody knows how old the token is.
  return left <= 0 || left > session.expires_in * 1000 + RENEW_BEFORE_END;
}

/** The access token for a call of the site, renewed when needed; null when nobody is signed in. */
export async function jetonAcces(): Promise<string | null> {
  const session = storedSignIn();
  if (!session) return null;
  if (tokenHasExpired(session)) await renewSignIn();
  else if (tokenHasExpired(session, Date.now() + RENEW_BEFORE_END)) void renewSignIn();
  return storedSignIn()?.access_token ?? null;
}

/** A token that the backend takes for this very user; fails without sending anything when there is none. */
export async function validTokenOf(userId: string, signal?: AbortSignal | null): Promise<string> {
  const token = await unlessCancelled(jetonAcces(), signal);
  if (!token || userIdOfToken(token) !== userId) throw new Error('session expirée : reconnectez-vous');
  if (tokenHasExpired()) throw new PasEnvoye('no valid access token');
  return token;
}

/**
 * Sends a user's request with a token that is still valid, or not at all: with the public key instead, the backend
 * would answer that there is nothing.
 */
export function withValidToken(next: Fetch): Fetch {
  return async (input, init) => {
    const headers = new Headers(init?.headers);
    const userId = userIdOfToken(headers.get('authorization'));
    if (!userId) return next(input, init);
    try {
      headers.set('authorization', `Bearer ${await validTokenOf(userId, init?.signal)}`);
    } catch (failure) {
      const isDown = failure instanceof PasEnvoye && latest?.outcome === 'down' && !init?.signal?.aborted;
      if (isDown) return new Response('{}', { status: 503 }); // as the backend answers while the token is young
      throw failure;
    }
    return next(input, { ...init, headers });
  };
}

function unlessCancelled<T>(work: Promise<T>, signal: AbortSignal | null | undefined): Promise<T> {
  if (!signal) return work;
  return new Promise((resolve, reject) => {
    const cancel = () => reject(new PasEnvoye('cancelled before it was sent'));
    if (signal.aborted) cancel();
    signal.addEventListener('abort', cancel, { once: true });
    void work.then(resolve, reject).finally(() => signal.removeEventListener('abort', cancel));
  });
}

/** The user that an access token, or an authorization header, belongs to; null for the public key. */
export function userIdOfToken(token: string | null | undefined): string | null {
  const sub = claimsOf(token)?.sub;
  return typeof sub === 'string' && sub.length > 20 ? sub : null;
}

function claimsOf(token: string | null | undefined): Record<string, unknown> | null {
  const claims = token?.replace(/^Bearer /, '').split('.')[1];
  try {
    return jsonObject(JSON.parse(atob((claims ?? '').replace(/-/g, '+').replace(/_/g, '/'))));
  } catch {
    return null;
  }
}

/** Ends the session here, or on all devices, with or without network; the backend is told if it can be reached. */
export function endSignIn(scope: 'local' | 'global' = 'local'): void {
  const session = storedSignIn();
  removeSignIn();
  if (!session) return;
  const headers = { apikey: BACKEND_PUBLIC_KEY, authorization: `Bearer ${session.access_token}` };
  void timedFetch(`${BACKEND_URL}/auth/v1/logout?scope=${scope}`, { method: 'POST', headers }).catch(() => undefined);
}
