import { createContext, useContext } from 'react';
import type { AuthUser } from './auth-user';
import type { LoginOutcome } from './sign-in';

export interface AuthContextValue {
  user: AuthUser | null;
  /** True until the device knows whether somebody is signed in; never again afterwards. */
  isLoading: boolean;
  login: (email: string, password: string) => Promise<LoginOutcome>;
  /** After `code`: with a code of the authenticator, or with a recovery code, which takes the second factor away. */
  finishLogin: (code: string, kind: 'code' | 'recovery') => Promise<LoginOutcome>;
  /** Takes 3 s at most. `farewell` is what else the backend should hear from this user. */
  logout: (farewell?: Promise<unknown>) => Promise<void>;
  refreshUser: () => Promise<void>;
}

export const AuthContext = createContext<AuthContextValue | null>(null);

export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext);
  if (!value) throw new Error('useAuth doit etre dans AuthProvider');
  return value;
}
