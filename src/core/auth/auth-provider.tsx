import { type ReactNode, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { setDedupeOwner } from '../cache/query-cache';
import { backendClient } from '../backend-client';
import { bootOfflineSync } from '../offline/replay';
import { onAppResume } from '../client/app-resume';
import { AuthContext, useAuth } from './auth-context';
import type { AuthUser } from './auth-user';
import { createSignIn } from './sign-in';

export function AuthProvider({ children }: { children: ReactNode }) {
  const [signIn] = useState(() => createSignIn(setDedupeOwner));
  const { user, isLoading } = useSyncExternalStore(signIn.subscribe, signIn.getState);
  const userId = user?.id;
  const isAgent = user?.role === 'agent_male' || user?.role === 'agent_female';

  useEffect(() => signIn.start(), [signIn]);

  useEffect(() => {
    if (userId) bootOfflineSync();
  }, [userId]);

  useEffect(() => {
    if (!userId || !isAgent) return;
    const refresh = () => void signIn.refreshUser();
    const stopResume = onAppResume(refresh);
    const stopChannel = followOwnProfile(userId, refresh);
    return () => {
      stopResume();
      stopChannel();
    };
  }, [signIn, userId, isAgent]);

  const value = useMemo(
    () => ({ user, isLoading, login: signIn.login, logout: signIn.logout, refreshUser: signIn.refreshUser }),
    [user, isLoading, signIn],
  );
  return <AuthContext.Provider value={value}>{children}</AuthContext.Provider>;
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

/** Shows its subtree as another user sees it: a parent's chosen child. Signing in and out stay the parent's. */
export function AuthUserOverride({ user, children }: { user: AuthUser; children: ReactNode }) {
  const auth = useAuth();
  const value = useMemo(() => ({ ...auth, user }), [auth, user]);
  return <AuthContext.Provider value={value}>{children}</AuthContext.Provider>;
}
