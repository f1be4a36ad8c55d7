import { PostgrestClient } from '@supabase/postgrest-js';
import { type RealtimeChannel, RealtimeClient } from '@supabase/realtime-js';
import { StorageClient } from '@supabase/storage-js';
import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../settings';
import { jetonAcces, withValidToken } from './client/access-token';
import type { Database } from './client/database';
import { withForcingHeader } from './client/forcing';
import { storedSignIn } from './client/stored-sign-in';
import { type Fetch, timedFetch } from './client/timed-request';
import { withWholeLists } from './client/whole-lists';
import { withOfflineLayer } from './offline/offline-layer';

export { isMissingColumnError } from './client/failure';
export { withoutKeys } from './client/query';

/** Says at once for whom a request is made; the chain sees to it that the token is valid. */
function withUser(next: Fetch): Fetch {
  return (input, init) => {
    const headers = new Headers(init?.headers);
    headers.set('apikey', BACKEND_PUBLIC_KEY);
    headers.set('authorization', `Bearer ${storedSignIn()?.access_token ?? BACKEND_PUBLIC_KEY}`);
    return next(input, { ...init, headers });
  };
}

const request = withUser(withForcingHeader(withOfflineLayer(withWholeLists(withValidToken(timedFetch)))));

/** The library's parts for data. Put together here, because its own client brings its sign-in code to every start. */
class BackendClient extends PostgrestClient<Database> {
  readonly storage = new StorageClient(`${BACKEND_URL}/storage/v1`, {}, request);
  readonly realtime = new RealtimeClient(`${BACKEND_URL.replace(/^http/, 'ws')}/realtime/v1`, {
    params: { apikey: BACKEND_PUBLIC_KEY },
    accessToken: jetonAcces,
  });

  constructor() {
    // The library would repeat a failed read for up to 7 s before the caller hears of it.
    super(`${BACKEND_URL}/rest/v1`, { fetch: request, retry: false });
  }

  channel(name: string): RealtimeChannel {
    return this.realtime.channel(name);
  }

  removeChannel(channel: RealtimeChannel) {
    return this.realtime.removeChannel(channel);
  }
}

export function createClient(): BackendClient {
  return new BackendClient();
}

/** The one client of the app: tables, functions, storage, change feed. The account itself: ../auth/account-client. */
export const backendClient = createClient();
