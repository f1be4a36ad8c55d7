import { randomBytes } from 'node:crypto';
import type { Database } from '../database';

/** The key that signs tokens when no setting names one: made once, so that a restart signs nobody out. */
export async function signingKey(db: Database): Promise<string> {
  const [key] = await db.full((tx) =>
    tx.query<{ secret: string }>(
      'insert into auth.signing_key (secret) values ($1) on conflict (one) do update set one = true returning secret',
      [randomBytes(32).toString('base64url')],
    ),
  );
  return key!.secret;
}
