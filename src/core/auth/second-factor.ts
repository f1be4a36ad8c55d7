import type { Session, User } from '@supabase/supabase-js';
import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../../settings';
import { decisionOf, isSession } from '../client/access-token';
import { saveSignIn } from '../client/stored-sign-in';
import { timedFetch } from '../client/timed-request';
import type { LoginOutcome } from './sign-in';

/** The password was right: in memory alone, until the code has come too. */
export interface Halfway {
  email: string;
  password: string;
  session: Session;
  factorId: string;
}

/** `expired`: the password has to be given again. */
type CodeOutcome = 'refused' | 'expired';

/** Asks in the name of a session that waits for its code, and is kept nowhere. */
async function ask(session: Session, path: string, body: object = {}): Promise<{ status: number; answer: unknown }> {
  const response = await timedFetch(BACKEND_URL + path, {
    method: 'POST',
    headers: {
      apikey: BACKEND_PUBLIC_KEY,
      authorization: `Bearer ${session.access_token}`,
      'content-type': 'application/json',
    },
    body: JSON.stringify(body),
  });
  return decisionOf(response);
}

const MAY_BE_OVER = ['mfa_challenge_expired', 'mfa_ip_address_mismatch'];

/** The whole session for a code of the authenticator. Fails when the sign-in service can't be reached. */
async function giveCode(session: Session, factorId: string, code: string): Promise<Session | CodeOutcome> {
  const factor = `/auth/v1/factors/${factorId}`;
  for (let attempt = 1; ; attempt += 1) {
    // Both in one go: the service wants them from the same network address.
    const challenge = await ask(session, `${factor}/challenge`);
    const { id } = challenge.answer as { id?: string };
    const { status, answer } = id ? await ask(session, `${factor}/verify`, { challenge_id: id, code }) : challenge;
    if (isSession(answer)) return { ...answer, user: answer.user ?? session.user };
    const reason = (answer as { error_code?: string } | null)?.error_code ?? '';
    if (reason === 'mfa_verification_failed') return 'refused';
    if (MAY_BE_OVER.includes(reason) && attempt === 1) continue;
    if (reason && [401, 403, 404].includes(status)) return 'expired';
    throw new Error(`the sign-in service answers ${status}`);
  }
}

/** Whether the code took the second factor away. Fails when nobody knows. */
async function giveRecoveryCode(session: Session, code: string): Promise<boolean> {
  const { status, answer } = await ask(session, '/rest/v1/rpc/use_recovery_code', { p_code: code });
  if (status !== 200) throw new Error(`the backend answers ${status}`);
  return answer === true;
}

/** A refusal of the code itself can be mended by another one; this can't. */
const orClosed = (outcome: LoginOutcome) => (outcome === 'refused' ? 'closed' : outcome);

export async function finishWithCode(
  { email, session, factorId }: Halfway,
  code: string,
  enter: (account: User, email: string) => Promise<LoginOutcome>,
): Promise<LoginOutcome> {
  const whole = await giveCode(session, factorId, code);
  if (typeof whole === 'string') return whole;
  saveSignIn(whole);
  return orClosed(await enter(whole.user, email));
}

export async function finishWithRecoveryCode(
  { email, password, session }: Halfway,
  code: string,
  givePassword: (email: string, password: string) => Promise<LoginOutcome>,
): Promise<LoginOutcome> {
  const taken = await giveRecoveryCode(session, code).catch(() => null); // null: nobody knows
  // Once the factor is gone the password is enough, also when that answer was lost.
  const outcome = await givePassword(email, password);
  if (outcome !== 'code') return orClosed(outcome);
  return taken === null ? 'unreached' : 'refused';
}
