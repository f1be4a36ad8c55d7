import { createHmac, randomBytes, randomUUID } from 'node:crypto';
import type { Claims, Context } from '../context';
import type { Queryable } from '../database';
import { signToken, tokenHash } from './tokens';
import { userJson } from './users';

const ACCESS_SECONDS = 3600;
// A used refresh token still serves for a while: two tabs may send the same one, and an answer may be lost on the way
// (the app gives up on it after 18 s and asks again).
const GRACE_MS = 30_000;

interface Opened {
  id: string;
  user_id: string;
  aal: Claims['aal'];
}

/** A new sign-in on one device. */
export async function openSession(userId: string, context: Context) {
  return context.db.full(async (tx) => {
    const session: Opened = { id: randomUUID(), user_id: userId, aal: 'aal1' };
    await tx.query('insert into auth.sessions (id, user_id) values ($1, $2)', [session.id, userId]);
    await tx.query('update auth.users set last_sign_in_at = now() where id = $1', [userId]);
    return sessionJson(tx, session, await newRefreshToken(tx, session.id), context);
  });
}

/**
 * Changes a refresh token for a new session; null when it is unknown, or used and past the grace. One whose next token
 * was never used still serves: that answer was lost on its way.
 */
export async function renewSession(token: string, context: Context) {
  const { db, clock, settings } = context;
  return db.full(async (tx) => {
    const [session] = await tx.query<Opened & { used_at: Date | null }>(
      `select s.id, s.user_id, s.aal, t.used_at from auth.refresh_tokens t join auth.sessions s on s.id = t.session_id
       where t.token_hash = $1`,
      [tokenHash(token)],
    );
    if (!session) return null;
    // The next token follows from the used one, so that a repeated request gets the same answer.
    const next = createHmac('sha256', settings.secret).update(`refresh:${token}`).digest('base64url');
    if (session.used_at && clock() - session.used_at.getTime() > GRACE_MS && (await isUsed(tx, next))) {
      // Two hold the session, and one of them may have stolen it: it ends for both.
      await tx.query('delete from auth.sessions where id = $1', [session.id]);
      return null;
    }
    if (!session.used_at) {
      await tx.query('update auth.refresh_tokens set used_at = $2 where token_hash = $1', [
        tokenHash(token),
        new Date(clock()),
      ]);
      await keepRefreshToken(tx, next, session.id);
    }
    return sessionJson(tx, session, next, context);
  });
}

/**
 * The same sign-in after a second factor, with a new refresh token in place of the others. Those with the password alone
 * end, in the centre's other programs too.
 */
export async function raiseSession(tx: Queryable, caller: Claims, context: Context) {
  const session: Opened = { id: caller.session_id, user_id: caller.sub, aal: 'aal2' };
  await tx.query(`update auth.sessions set aal = 'aal2' where id = $1`, [session.id]);
  await tx.query('delete from auth.refresh_tokens where session_id = $1', [session.id]);
  await tx.query(`delete from auth.sessions where user_id = $1 and aal = 'aal1'`, [caller.sub]);
  return sessionJson(tx, session, await newRefreshToken(tx, session.id), context);
}

const ENDED = { local: 'id = $1', global: 'user_id = $2', others: 'id <> $1 and user_id = $2' };

export async function endSessions(caller: Claims, scope: string, { db }: Context): Promise<void> {
  const which = ENDED[scope as keyof typeof ENDED] ?? ENDED.global;
  // Both parameters are named in every form: Postgres has to know their types.
  await db.full((tx) =>
    tx.query(`delete from auth.sessions where $1::uuid is not null and $2::uuid is not null and ${which}`, [
      caller.session_id,
      caller.sub,
    ]),
  );
}

async function isUsed(tx: Queryable, token: string): Promise<boolean> {
  const [used] = await tx.query('select 1 from auth.refresh_tokens where token_hash = $1 and used_at is not null', [
    tokenHash(token),
  ]);
  return used !== undefined;
}

async function newRefreshToken(tx: Queryable, sessionId: string): Promise<string> {
  const token = randomBytes(32).toString('base64url');
  await keepRefreshToken(tx, token, sessionId);
  return token;
}

async function keepRefreshToken(tx: Queryable, token: string, sessionId: string): Promise<void> {
  await tx.query('insert into auth.refresh_tokens (token_hash, session_id) values ($1, $2)', [
    tokenHash(token),
    sessionId,
  ]);
}

async function sessionJson(tx: Queryable, session: Opened, refreshToken: string, { clock, settings }: Context) {
  const user = await userJson(tx, session.user_id);
  const exp = Math.floor(clock() / 1000) + ACCESS_SECONDS;
  const claims: Claims = {
    sub: session.user_id,
    role: 'authenticated',
    aal: session.aal,
    session_id: session.id,
    exp,
    email: user.email,
  };
  return {
    access_token: signToken(claims, settings.secret),
    token_type: 'bearer',
    expires_in: ACCESS_SECONDS,
    expires_at: exp,
    refresh_token: refreshToken,
    user,
  };
}
