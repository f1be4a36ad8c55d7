import { createContext, useContext } from 'react';
import type { LoginOutcome } from './sign-in';
import type { AuthUser } from './auth-user';

export interface AuthContextValue {
  user: AuthUser | null;
  /** True until the device knows whether somebody is signed in; never again afterwards. */
  isLoading: boolean;
  login: (email: string, password: string) => Promise<LoginOutcome>;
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
