import { backendClient } from '../backend-client';
import { onAppResume } from '../client/app-resume';
import { bootOfflineSync, flushOutbox } from '../offline/replay';
import { markPresenceOffline } from '../presence/presence-client';
import type { AuthUser } from './auth-user';

/** What only a signed-in user needs: the sign-in page stands without it, and without the backend's client. */
export { forgetUser, loadProfileMemo, logAuthEvent } from './profile';

/** What runs while this user is signed in; gives the end of it. `refresh` reads the profile anew. */
export function accompany({ id, role }: Pick<AuthUser, 'id' | 'role'>, refresh: () => void): () => void {
  bootOfflineSync();
  if (role !== 'agent_male' && role !== 'agent_female') return () => {};
  const stopResume = onAppResume(refresh);
  const stopChannel = followOwnProfile(id, refresh);
  return () => {
    stopResume();
    stopChannel();
  };
}

/** Hears of changes to the user's own profile: the office may give an agent other rights during the day. */
function followOwnProfile(userId: string, changed: () => void): () => void {
  const own = { event: 'UPDATE', schema: 'public', table: 'profiles', filter: `id=eq.${userId}` } as const;
  const channel = backendClient.channel(`profile-self-${userId}`).on('postgres_changes', own, changed);
  let stopped = false;
  // A channel joined without the user's token hears nothing.
  void backendClient.realtime.setAuth().finally(() => stopped || channel.subscribe());
  return () => {
    stopped = true;
    void backendClient.removeChannel(channel);
  };
}

/** What the backend should still hear from a user who leaves. */
export function sayGoodbye(): Promise<unknown> {
  // What still waits would otherwise stay here until this user signs in on this device again.
  return Promise.all([flushOutbox('logout'), markPresenceOffline()]);
}
