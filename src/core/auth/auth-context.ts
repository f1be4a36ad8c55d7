import { createContext, useContext } from 'react';
import type { AuthUser } from './auth-user';

export interface AuthContextValue {
  user: AuthUser | null;
  /** True until the device knows whether somebody is signed in; never again afterwards. */
  isLoading: boolean;
  /** True when signed in. */
  login: (email: string, password: string) => Promise<boolean>;
  logout: () => Promise<void>;
  refreshUser: () => Promise<void>;
}

export const AuthContext = createContext<AuthContextValue | null>(null);

export function useAuth(): AuthContextValue {
  const value = useContext(AuthContext);
  if (!value) throw new Error('useAuth doit etre dans AuthProvider');
  return value;
}
