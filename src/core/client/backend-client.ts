import { SupabaseClient } from '@supabase/supabase-js';
import { BACKEND_PUBLIC_KEY, BACKEND_URL } from '../../settings';

export { isMissingColumnError, withoutKeys } from './query';

export function createClient(): SupabaseClient {
  return new SupabaseClient(BACKEND_URL, BACKEND_PUBLIC_KEY);
}

/** The one client of the app. Sign-in calls go through ../auth/session. */
export const backendClient = createClient();
