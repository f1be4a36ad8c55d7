/*
 * Builds the account object that goes out with each new or renewed session, from one row of the
 * users table and the account's factors. It reads through the transaction it is given, so a factor
 * verified a moment earlier in the same one already shows as verified.
 */
import type { Queryable } from '../database';
import type { Json } from '../http';

interface UserJson {
  id: string;
  aud: string;
  role: string;
  email: string;
  app_metadata: { provider: string };
  user_metadata: { [key: string]: Json };
  /** Missing where there are none. */
  factors?: { id: string; factor_type: string; status: string; friendly_name: string | null }[];
  created_at: string;
  updated_at: string;
}

/** An account as the sign-in service shows it to its owner. */
export async function userJson(tx: Queryable, id: string): Promise<UserJson> {
  const [user] = await tx.query<{
    email: string;
    user_metadata: { [key: string]: Json };
    created_at: Date;
    updated_at: Date;
  }>('select email, user_metadata, created_at, updated_at from auth.users where id = $1', [id]);
  if (!user) throw new Error(`no account ${id}`);
  // Unverified factors are listed too, but the secret is left out. The id settles the order of
  // factors made at the same instant.
  const factors = await tx.query<NonNullable<UserJson['factors']>[number]>(
    'select id, factor_type, status, friendly_name from auth.mfa_factors where user_id = $1 order by created_at, id',
    [id],
  );
  return {
    id,
    aud: 'authenticated',
    role: 'authenticated',
    email: user.email,
    app_metadata: { provider: 'email' },
    user_metadata: user.user_metadata,
    ...(factors.length > 0 && { factors }),
    created_at: user.created_at.toISOString(),
    updated_at: user.updated_at.toISOString(),
  };
}
