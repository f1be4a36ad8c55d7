import type { ReactNode } from 'react';
import { AuthContext, useAuth } from './auth-context';
import type { AuthUser } from './auth-user';

export function AuthProvider(_props: { children: ReactNode }): ReactNode {
  throw new Error('…');
}

/** Shows its subtree as another user sees it: a parent's chosen child. Signing in and out stay the parent's. */
export function AuthUserOverride({ user, children }: { user: AuthUser; children: ReactNode }) {
  const auth = useAuth();
  return <AuthContext.Provider value={{ ...auth, user }}>{children}</AuthContext.Provider>;
}
