/*
 * Takes a second factor from enrolment to use: a new secret is stored, a challenge is opened for
 * it, and a right code against that challenge marks the factor verified and raises the session to
 * aal2. Until then owesCode tells the backend to hold back an account that already has a verified
 * factor. Lookups by factor id also compare the caller's id, so somebody else's factor looks like
 * none.
 */
import type { Claims, Context } from '../context';
import { SignInRefusal } from './refusal';
import { raiseSession } from './sessions';
import { isTotpCode, newTotpSecret, totpPicture, totpUri } from './totp';

const CHALLENGE_MS = 5 * 60_000;

/** Signed in with the password alone, though the account has a verified factor. Every request asks: so without more ado. */
export async function owesCode(caller: Claims, db: Context['db']): Promise<boolean> {
  if (caller.aal === 'aal2') return false;
  // Only the number of rows matters, so no column is selected. Unverified factors don't count: an
  // enrolment left half done locks nobody out.
  const verified = `select from auth.mfa_factors where user_id = $1 and status = 'verified'`;
  return (await db.engine.transaction((tx) => tx.query(verified, [caller.sub]))).rows.length > 0;
}

export async function enrolFactor(caller: Claims, friendlyName: string | null, { db }: Context) {
  const secret = newTotpSecret();
  const uri = totpUri(secret, caller.email ?? caller.sub);
  const [factor] = await db.full((tx) =>
    tx.query<{ id: string }>(
      'insert into auth.mfa_factors (user_id, friendly_name, secret) values ($1, $2, $3) returning id',
      [caller.sub, friendlyName, secret],
    ),
  );
  return {
    id: factor!.id,
    type: 'totp',
    friendly_name: friendlyName,
    totp: { qr_code: totpPicture(uri), secret, uri },
  };
}

export async function challengeFactor(caller: Claims, factorId: string, { db, clock }: Context) {
  // With the clock at 1,000,000 ms the challenge ends at 1,300,000 ms, and the answer gives 1300,
  // in seconds.
  const expires = new Date(clock() + CHALLENGE_MS);
  const [challenge] = await db.full((tx) =>
    tx.query<{ id: string }>(
      `insert into auth.challenges (factor_id, expires_at)
       select id, $3 from auth.mfa_factors where id = $1 and user_id = $2 returning id`,
      [factorId, caller.sub, expires],
    ),
  );
  // The insert takes its row from the factor itself, so an unknown or foreign one inserts nothing
  // and returns no id.
  if (!challenge) throw unknownFactor();
  return { id: challenge.id, type: 'totp', expires_at: Math.floor(expires.getTime() / 1000) };
}

export async function verifyFactor(
  caller: Claims,
  factorId: string,
  { challengeId, code }: { challengeId: string; code: string },
  context: Context,
) {
  const { db, clock } = context;
  return db.full(async (tx) => {
    // An unknown, expired or already used challenge gives no row, and all get the same refusal.
    // The challenge id is compared as text, so a malformed one just doesn't match.
    const [factor] = await tx.query<{ secret: string }>(
      `select f.secret from auth.mfa_factors f join auth.challenges c on c.factor_id = f.id
       where f.id = $1 and f.user_id = $2 and c.id::text = $3 and c.expires_at > $4 and c.verified_at is null`,
      [factorId, caller.sub, challengeId, new Date(clock())],
    );
    if (!factor)
      throw new SignInRefusal(
        422,
        'mfa_challenge_expired',
        'MFA challenge has expired, verify against another challenge or create a new challenge.',
      );
    if (!isTotpCode(factor.secret, code, clock())) {
      throw new SignInRefusal(422, 'mfa_verification_failed', 'Invalid TOTP code entered');
    }
    await tx.query('update auth.challenges set verified_at = now() where id = $1', [challengeId]);
    // Has to come before the delete below, which would otherwise take this factor too on its first
    // verification.
    await tx.query(`update auth.mfa_factors set status = 'verified', updated_at = now() where id = $1`, [factorId]);
    // One that somebody began with the password alone would open the account later.
    await tx.query(`delete from auth.mfa_factors where user_id = $1 and status = 'unverified'`, [caller.sub]);
    // In the same transaction, so the factor and the session change together or not at all.
    return raiseSession(tx, caller, context);
  });
}

export async function removeFactor(caller: Claims, factorId: string, { db }: Context) {
  const [factor] = await db.full((tx) =>
    tx.query<{ id: string }>('delete from auth.mfa_factors where id = $1 and user_id = $2 returning id', [
      factorId,
      caller.sub,
    ]),
  );
  if (!factor) throw unknownFactor();
  return { id: factor.id };
}

function unknownFactor(): SignInRefusal {
  return new SignInRefusal(404, 'mfa_factor_not_found', 'Factor not found');
}
