/*
 * Gives tests a client that talks to a backend in the same process, and helpers that put accounts
 * and rows into its database. A person made by addPerson can sign in through signedIn, because
 * both use the one shared password.
 */
import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { WebSocket } from 'ws';
import { createAccount } from './auth/accounts';
import type { Backend } from './backend';
import type { Row } from './database';

export const PASSWORD = 'un bon mot de passe';

/** The public client library, unchanged, with the backend in place of the network. */
export function clientOf(backend: Backend, address = 'http://127.0.0.1'): SupabaseClient {
  // No session is stored and no refresh timer runs, so clients in one test process stay apart.
  return createClient(address, 'public-key', {
    auth: { persistSession: false, autoRefreshToken: false },
    global: { fetch: (input, init) => backend.handle(new Request(input, init)) },
    realtime: { transport: WebSocket as never },
  });
}

export async function signedIn(backend: Backend, email: string, address?: string): Promise<SupabaseClient> {
  const client = clientOf(backend, address);
  const { error } = await client.auth.signInWithPassword({ email, password: PASSWORD });
  if (error) throw error;
  return client;
}

/** An account with its profile; the n-th person has the id person(n). */
export async function addPerson({ db }: Backend, n: number, email: string, role: string): Promise<void> {
  // The account and the profile share one id.
  await createAccount(db, { id: person(n), email, password: PASSWORD });
  await insert({ db }, 'profiles', { id: person(n), email, role, first_name: email.split('@')[0] });
}

export function person(n: number): string {
  // person(7) ends in "000000000007".
  return `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`;
}

export async function insert({ db }: Pick<Backend, 'db'>, table: string, row: Row): Promise<void> {
  // Table and column names go into the SQL as they are; the values become $1, $2 and so on in the
  // same order.
  const columns = Object.keys(row);
  await db.full((tx) =>
    tx.query(
      `insert into ${table} (${columns.join(', ')}) values (${columns.map((_, i) => `$${i + 1}`).join(', ')})`,
      Object.values(row),
    ),
  );
}
