import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { Database } from '../database';
import type { Json } from '../http';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);
const KEY_BYTES = 32;

/** The fewest characters of a password. */
export const MIN_PASSWORD = 8;

export interface NewAccount {
  id: string;
  email: string;
  password: string;
  /** first_name, last_name and role, for when no profile can be read. */
  metadata?: { [key: string]: Json };
}

export async function createAccount(db: Database, { id, email, password, metadata = {} }: NewAccount): Promise<void> {
  const hash = await hashPassword(password);
  await db.full((tx) =>
    tx.query('insert into auth.users (id, email, password_hash, user_metadata) values ($1, $2, $3, $4)', [
      id,
      normalEmail(email),
      hash,
      metadata,
    ]),
  );
}

export async function setPassword(db: Database, userId: string, password: string): Promise<void> {
  const hash = await hashPassword(password);
  await db.full((tx) =>
    tx.query('update auth.users set password_hash = $2, updated_at = now() where id = $1', [userId, hash]),
  );
}

export async function findByEmail(db: Database, email: string): Promise<{ id: string; email: string } | null> {
  const [found] = await db.full((tx) =>
    tx.query<{ id: string; email: string }>('select id, email from auth.users where email = $1', [normalEmail(email)]),
  );
  return found ?? null;
}

/** The account's id when the password is its own. */
export async function checkPassword(db: Database, email: string, password: string): Promise<string | null> {
  const [user] = await db.full((tx) =>
    tx.query<{ id: string; password_hash: string | null }>(
      'select id, password_hash from auth.users where email = $1',
      [normalEmail(email)],
    ),
  );
  const [salt, key] = (user?.password_hash ?? '').split(':');
  if (!user || !salt || !key) return null;
  const given = await derive(password, Buffer.from(salt, 'hex'), KEY_BYTES);
  return timingSafeEqual(given, Buffer.from(key, 'hex')) ? user.id : null;
}

function normalEmail(email: string): string {
  return email.trim().toLowerCase();
}

async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${(await derive(password, salt, KEY_BYTES)).toString('hex')}`;
}
