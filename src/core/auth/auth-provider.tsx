/*
 * Gives the subtree the signed-in user and the sign-in actions. One `signIn` store lives as long
 * as the provider; its state feeds the context, and an effect runs the signed-in code beside each
 * user.
 */
import { type ReactNode, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { setDedupeOwner } from '../cache/owner';
import { AuthContext, useAuth } from './auth-context';
import type { AuthUser } from './auth-user';
import { createSignIn, signedInCode } from './sign-in';

export function AuthProvider({ children }: { children: ReactNode }) {
  const [signIn] = useState(() => createSignIn(setDedupeOwner));
  const { user, isLoading } = useSyncExternalStore(signIn.subscribe, signIn.getState);
  // The effect below depends on id and role, not on the user object, so a refresh that changes
  // only a name doesn't restart it.
  const id = user?.id;
  const role = user?.role;

  useEffect(() => signIn.start(), [signIn]);

  useEffect(() => {
    if (!id || !role) return;
    const end = signedInCode().then((code) => code.accompany({ id, role }, () => void signIn.refreshUser()));
    end.catch(() => {}); // the shell says what is missing
    // Stopping goes through the promise, so code that arrives after the cleanup is stopped too.
    return () => void end.then((stop) => stop()).catch(() => {});
  }, [signIn, id, role]);

  const value = useMemo(() => {
    const { login, finishLogin, logout, refreshUser } = signIn;
    return { user, isLoading, login, finishLogin, logout, refreshUser };
  }, [user, isLoading, signIn]);
  return <AuthContext.Provider value={value}>{children}</AuthContext.Provider>;
}

/** Shows its subtree as another user sees it: a parent's chosen child. Signing in and out stay the parent's. */
export function AuthUserOverride({ user, children }: { user: AuthUser; children: ReactNode }) {
  const auth = useAuth();
  const value = useMemo(() => ({ ...auth, user }), [auth, user]);
  return <AuthContext.Provider value={value}>{children}</AuthContext.Provider>;
}
