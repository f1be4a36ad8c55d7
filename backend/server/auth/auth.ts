/*
 * Answers the requests under /auth/v1/ by reading a JSON body and choosing a handler from the
 * method and path. POST token goes to signIn and needs no session; other calls must get through
 * signedIn before own handles them. Handlers refuse by throwing SignInRefusal, which auth turns
 * into a response, while other errors go on to the caller. Sign-ins and second-factor codes pass
 * through limitTries, which keeps its state in this module.
 */
import type { Caller, Claims, Context, Service } from '../context';
import type { Database } from '../database';
import { json } from '../http';
import { changePassword, checkPassword } from './accounts';
import { challengeFactor, enrolFactor, removeFactor, verifyFactor } from './factors';
import { SignInRefusal } from './refusal';
import { endSessions, openSession, renewSession } from './sessions';
import { userJson } from './users';

/** The sign-in service: "/auth/v1/…". */
export const auth: Service = async (request, url, caller, context) => {
  try {
    const body = await readBody(request);
    const path = url.pathname.slice('/auth/v1/'.length);
    // signedIn is awaited as an argument, before own looks at the path: without a session, an
    // unknown path gets 401 or 403 and not 404.
    const answer =
      request.method === 'POST' && path === 'token'
        ? await signIn(url.searchParams.get('grant_type'), body, context)
        : await own(`${request.method} ${path}`, url, body, await signedIn(caller, context), context);
    return answer === null ? new Response(null, { status: 204 }) : json(answer);
  } catch (error) {
    if (error instanceof SignInRefusal) return error.toResponse();
    throw error;
  }
};

type Body = Record<string, unknown>;

const NEXT_TRY_MS = 2000;
/**
 * Keyed by database, so two backends in one process don't slow each other, and weakly, so a
 * dropped database takes its entry along. The two maps keep wrong codes from using up sign-ins.
 */
const latest = { signIn: new WeakMap<Database, number>(), code: new WeakMap<Database, number>() };

/** Everybody comes from this machine, so from one address. */
function limitTries(of: keyof typeof latest, { db, clock, settings: { signInsAtOnce = Infinity } }: Context): void {
  const now = clock();
  // Each accepted try books two seconds after the last booking, or from now if that is past. With
  // signInsAtOnce 3, bookings may reach six seconds ahead. A refused try throws before it is
  // stored and so does not lengthen the wait; without the setting the bound is Infinity and
  // nothing is refused.
  const busyUntil = Math.max(latest[of].get(db) ?? 0, now) + NEXT_TRY_MS;
  if (busyUntil - now > signInsAtOnce * NEXT_TRY_MS) {
    throw new SignInRefusal(429, 'over_request_rate_limit', 'Request rate limit reached');
  }
  latest[of].set(db, busyUntil);
}

async function signIn(grant: string | null, body: Body, context: Context): Promise<object> {
  // Counted before the grant is looked at, so renewals and failed tries draw on the same allowance
  // as good passwords.
  limitTries('signIn', context);
  if (grant === 'password') {
    const userId = await checkPassword(context.db, text(body.email), text(body.password));
    // checkPassword gives null for an unknown email and for a wrong password, so the answer
    // doesn't tell which it was.
    if (!userId) throw new SignInRefusal(400, 'invalid_credentials', 'Invalid login credentials');
    return openSession(userId, context);
  }
  if (grant === 'refresh_token') {
    const session = await renewSession(text(body.refresh_token), context);
    if (!session)
      throw new SignInRefusal(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
    return session;
  }
  throw new SignInRefusal(400, 'validation_failed', 'unsupported_grant_type');
}

/** What a signed-in user does with the own account; null answers without a body. */
async function own(call: string, url: URL, body: Body, caller: Claims, context: Context): Promise<object | null> {
  if (call === 'POST logout') {
    await endSessions(caller, url.searchParams.get('scope') ?? 'global', context);
    return null;
  }
  // No return here: after a change the next line answers with the account, as for GET. A missing
  // password becomes an empty text and is refused as too short.
  if (call === 'PUT user') {
    await changePassword(caller, text(body.password), context);
  }
  if (call === 'GET user' || call === 'PUT user') return context.db.full((tx) => userJson(tx, caller.sub));
  if (call === 'POST factors') return enrolFactor(caller, text(body.friendly_name) || null, context);

  // "POST factors/<id>/verify" gives the verb POST and the step verify. A call that doesn't match
  // leaves verb undefined and falls through to the 404.
  const [, verb, id = '', step] =
    /^(\w+) factors\/([\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12})(?:\/(\w+))?$/.exec(call) ?? [];
  if (verb === 'DELETE' && !step) return removeFactor(caller, id, context);
  if (verb === 'POST' && step === 'challenge') return challengeFactor(caller, id, context);
  if (verb === 'POST' && step === 'verify') {
    // Only verify is limited, since that is where a code can be guessed; opening a challenge costs
    // nothing.
    limitTries('code', context);
    return verifyFactor(caller, id, { challengeId: text(body.challenge_id), code: text(body.code) }, context);
  }
  throw new SignInRefusal(404, 'not_found', 'Not found');
}

/** An access token outlives its session by up to an hour: here the session itself has to be open. */
async function signedIn(caller: Caller, { db }: Context): Promise<Claims> {
  if (!caller) throw new SignInRefusal(401, 'bad_jwt', 'Invalid JWT');
  // A token can still be valid after a sign-out has deleted its session; this lookup is what stops
  // it.
  const [session] = await db.full((tx) => tx.query('select id from auth.sessions where id = $1', [caller.session_id]));
  if (!session)
    throw new SignInRefusal(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
  return caller;
}

async function readBody(request: Request): Promise<Body> {
  const sent = await request.text();
  // Calls such as GET user or logout may come without a body, which counts as an empty object.
  if (!sent) return {};
  try {
    const body: unknown = JSON.parse(sent);
    // typeof null is also "object", hence the second test. Arrays pass, but their named fields are
    // undefined and text turns those into empty strings.
    if (typeof body === 'object' && body !== null) return body as Body;
  } catch {
    // refused below, like every other body that is no object
  }
  throw new SignInRefusal(400, 'bad_json', 'Could not parse request body as JSON');
}

function text(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
