import { AuthClient, type Session } from '@supabase/supabase-js';
import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../../settings';
import { withValidToken } from '../client/access-token';
import { removeSignIn, replaceSignIn, saveSignIn, storedSignIn } from '../client/stored-sign-in';
import { timedFetch } from '../client/timed-request';
import { SIGN_IN_KEY } from '../device-storage';

/**
 * Where the library finds the session. It always sees one far from its end, because it would renew the token by itself
 * otherwise, and drop the session when the backend is merely busy.
 */
const storage = {
  getItem(key: string): string | null {
    const session = key === SIGN_IN_KEY ? storedSignIn() : null;
    return session && JSON.stringify({ ...session, expires_at: Math.floor(Date.now() / 1000) + 86_400 });
  },
  setItem(key: string, value: string): void {
    if (key !== SIGN_IN_KEY) return;
    const session = JSON.parse(value) as Session;
    const before = storedSignIn();
    if (before?.access_token !== session.access_token) saveSignIn(session);
    else replaceSignIn({ ...session, expires_at: before.expires_at }); // only the account's own data changed
  },
  removeItem(key: string): void {
    if (key === SIGN_IN_KEY) removeSignIn();
  },
};

/**
 * The library's sign-in client, for the screens where users change their password or second factor. It is heavy: the
 * start of the app does without it, and signs in and renews tokens with ../client/access-token.
 */
export const authClient = new AuthClient({
  url: `${BACKEND_URL}/auth/v1`,
  headers: { apikey: BACKEND_PUBLIC_KEY, Authorization: `Bearer ${BACKEND_PUBLIC_KEY}` },
  storageKey: SIGN_IN_KEY,
  storage,
  autoRefreshToken: false,
  detectSessionInUrl: false,
  flowType: 'implicit',
  fetch: withValidToken(timedFetch),
});
