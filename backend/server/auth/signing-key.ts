import { randomBytes } from 'node:crypto';
import type { Database } from '../database';

/** The key that signs tokens when no setting names one: made once, so that a restart signs nobody out. */
export async function signingKey({ engine }: Database): Promise<string> {
  await engine.exec(`create table if not exists auth.signing_key (one boolean primary key default true, secret text)`);
  await engine.query('insert into auth.signing_key (secret) values ($1) on conflict do nothing', [
    randomBytes(32).toString('base64url'),
  ]);
  const { rows } = await engine.query<{ secret: string }>('select secret from auth.signing_key');
  return rows[0]!.secret;
}
