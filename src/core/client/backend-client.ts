import { SupabaseClient } from '@supabase/supabase-js';
import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../../settings';
import { jetonAcces, withValidToken } from '../auth/session';
import { storedSession } from '../auth/stored-session';
import { withForcingHeader } from '../forcing/forcing';
import { withOfflineLayer } from '../offline/offline-layer';
import { timedFetch } from './timed-request';

export { isMissingColumnError, withoutKeys } from './query';

class Client extends SupabaseClient {
  constructor() {
    let built = false;
    super(BACKEND_URL, BACKEND_PUBLIC_KEY, {
      // Says at once for whom a request is made; the chain sees to it that the token is valid. The library hands the
      // first answer to the change feed, which would keep that token for good: so the first answer is none.
      accessToken: async () => (built ? (storedSession()?.access_token ?? null) : null),
      realtime: { accessToken: jetonAcces },
      global: { fetch: withForcingHeader(withOfflineLayer(withValidToken(timedFetch))) },
    });
    built = true;
    // The library would repeat a failed read for up to 7 s before the caller hears of it.
    this.rest.retry = false;
  }
}

export function createClient(): SupabaseClient {
  return new Client();
}

/** The one client of the app: tables, functions, storage, change feed. Sign-in calls go through ../auth/session. */
export const backendClient = createClient();
