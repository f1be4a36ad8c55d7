import type { User } from '@supabase/supabase-js';
import { forget, keep, readKept, readKeptRecord } from '../device-storage';
import { type AuthUser, ROLES_BUREAU } from './auth-user';

const CACHE_KEY = 'nuvrel_profile_cache';

const UNKNOWN = {
  email: '',
  firstName: '',
  lastName: '',
  role: 'student',
  permissions: null,
  gender: null,
  country: null,
  alsoStudent: false,
} as const;

const ROLES = ['student', 'parent', 'teacher', ...ROLES_BUREAU] as const;

/** Stands in while the profile can't be read. The account's own word for its role opens its pages, and gives no right. */
export function minimalUser(account: User, email = account.email ?? ''): AuthUser {
  const text = (value: unknown) => (typeof value === 'string' ? value : '');
  return {
    ...UNKNOWN,
    id: account.id,
    role: ROLES.find((role) => role === account.user_metadata?.role) ?? 'student',
    email: account.email || email,
    firstName: text(account.user_metadata?.first_name),
    lastName: text(account.user_metadata?.last_name),
  };
}

export function keepProfile(user: AuthUser): void {
  keep(CACHE_KEY, user);
}

/** The profile last read on this device, perhaps by an earlier version of the app. */
export function cachedProfile(userId: string | undefined): AuthUser | null {
  const user = readKeptRecord(CACHE_KEY) as AuthUser | null;
  return user?.role && user.id === userId ? { ...UNKNOWN, ...user } : null;
}

/** Tells whoever examines a phone who signed in on it last. */
export function noteLogin(userId: string): void {
  keep('nuvrel_last_login_log', { id: userId, at: Date.now() });
}

export function forgetProfile(): void {
  if (!readKept(CACHE_KEY)) return; // storage of the tab is slow to open, and the sign-in form waits for it
  for (const storage of ['localStorage', 'sessionStorage'] as const) {
    forget(CACHE_KEY, storage);
    forget('nuvrel-user', storage); // left by earlier versions
  }
}
