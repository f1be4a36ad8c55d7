/*
 * Stores accounts in auth.users and creates, finds and checks them by email and password.
 * Addresses pass through normalEmail when written and when looked up, so case and outer spaces
 * don't matter. hashPassword writes the "salt:key" text that checkPassword takes apart again.
 * changePassword runs its checks first, then stores the new hash and ends the user's other
 * sessions.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { Claims, Context } from '../context';
import type { Database } from '../database';
import type { Json } from '../http';
import { SignInRefusal } from './refusal';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);
/**
 * Stored keys have this length. With another value, checkPassword would compare buffers of unequal
 * length, and timingSafeEqual throws on those.
 */
const KEY_BYTES = 32;
const DAY = 24 * 3_600_000;

const MIN_CHARACTERS = 8;
/** The hosted service's way to keep passwords looks at no more bytes: an Arabic letter has two. */
const MAX_BYTES = 72;

export interface NewAccount {
  id: string;
  email: string;
  password: string;
  /** first_name, last_name and role, for when no profile can be read. */
  metadata?: { [key: string]: Json };
}

export async function createAccount(db: Database, { id, email, password, metadata = {} }: NewAccount): Promise<void> {
  // Derived before the transaction opens, so the slow scrypt work does not hold it.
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

/** The refusals of a hosted service, in its words; the app has its own for each code. */
export async function changePassword(
  { sub, email = '', session_id }: Claims,
  password: string,
  { db, clock, settings }: Context,
): Promise<void> {
  // This counts UTF-16 units, the next check UTF-8 bytes: 37 Arabic letters pass here but make 74
  // bytes and fail there.
  if (password.length < MIN_CHARACTERS) {
    throw new SignInRefusal(422, 'weak_password', `Password should be at least ${MIN_CHARACTERS} characters.`);
  }
  if (Buffer.byteLength(password) > MAX_BYTES) {
    throw new SignInRefusal(400, 'validation_failed', `Password cannot be longer than ${MAX_BYTES} characters`);
  }
  const [session] = await db.full((tx) =>
    tx.query<{ created_at: Date }>('select created_at from auth.sessions where id = $1', [session_id]),
  );
  // The age is that of the session, not of the access token, so renewing the token does not help.
  // Exactly 24 hours still passes.
  if (settings.passwordNeedsNewSignIn && clock() - session!.created_at.getTime() > DAY) {
    throw new SignInRefusal(400, 'reauthentication_needed', 'Password update requires reauthentication');
  }
  if (await checkPassword(db, email, password)) {
    throw new SignInRefusal(422, 'same_password', 'New password should be different from the old password.');
  }
  await setPassword(db, sub, password);
  // The calling session is spared, so the device that changed the password stays signed in.
  await db.full((tx) => tx.query('delete from auth.sessions where user_id = $1 and id <> $2', [sub, session_id]));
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
  // An unknown email or a null hash gives an empty string, whose split has no key, so both end in
  // null on the next line.
  const [salt, key] = (user?.password_hash ?? '').split(':');
  if (!user || !salt || !key) return null;
  const given = await derive(password, Buffer.from(salt, 'hex'), KEY_BYTES);
  return timingSafeEqual(given, Buffer.from(key, 'hex')) ? user.id : null;
}

function normalEmail(email: string): string {
  return email.trim().toLowerCase();
}

async function hashPassword(password: string): Promise<string> {
  // A fresh salt makes two hashes of the same password differ, so a password can only be checked
  // by deriving again with the stored salt, never by comparing two stored texts.
  const salt = randomBytes(16);
  return `${salt.toString('hex')}:${(await derive(password, salt, KEY_BYTES)).toString('hex')}`;
}
