import type { AuthClient, Session } from '@supabase/supabase-js';

/** The library's sign-in client: password, second factor, the account's own data. */
export const authClient: InstanceType<typeof AuthClient> = null as never;

/** The session kept on the device, valid or expired. */
export function storedSession(): Session | null {
  throw new Error('…');
}

/** The id of the signed-in user, known at once and without network. */
export function storedUserId(): string | null {
  return storedSession()?.user.id ?? null;
}

/** A valid access token for a call of the site, renewed when needed; null when nobody is signed in. */
export function jetonAcces(): Promise<string | null> {
  throw new Error('…');
}
