import { backendClient } from '../backend-client';
import { onAppResume } from '../client/app-resume';
import '../notifications/kept-notices'; // also sends what an earlier run could not
import { bootOfflineSync } from '../offline/replay';
import type { AuthUser } from './auth-user';

/** What only a signed-in user needs: the sign-in page stands without it, and without the backend's client. */
export { clearOfflineDataCache } from '../offline/response-cache';
export { markPresenceOffline } from '../presence/presence-client';
export { forgetUser, loadProfileMemo, logAuthEvent } from './profile';

/** What runs while this user is signed in; gives the end of it. `refresh` reads the profile anew. */
export function accompany({ id, role }: Pick<AuthUser, 'id' | 'role'>, refresh: () => void): () => void {
  bootOfflineSync();
  const stopChannel = followOwnProfile(id, refresh);
  const isAgent = role === 'agent_male' || role === 'agent_female';
  const stopResume = isAgent ? onAppResume(refresh) : () => {};
  window.addEventListener('app-heartbeat', refresh); // the feed is down
  return () => {
    stopResume();
    stopChannel();
    window.removeEventListener('app-heartbeat', refresh);
  };
}

/**
 * Hears of changes to the user's own profile: the office may give an agent other rights during the day, or suspend an
 * account, which from then on would read everywhere that there is nothing.
 */
function followOwnProfile(userId: string, changed: () => void): () => void {
  const own = { event: 'UPDATE', schema: 'public', table: 'profiles', filter: `id=eq.${userId}` } as const;
  let listened = false;
  const channel = backendClient
    .channel(`profile-self-${userId}`)
    .on('postgres_changes', own, changed)
    .on('system', {}, ({ status }: { status?: string }) => {
      if (status !== 'ok') return;
      if (listened) changed(); // nobody has heard of what happened while the connection was cut
      listened = true;
    });
  let stopped = false;
  // A channel joined without the user's token hears nothing.
  void backendClient.realtime.setAuth().finally(() => stopped || channel.subscribe());
  return () => {
    stopped = true;
    void backendClient.removeChannel(channel);
  };
}
