import { backendClient } from '../backend-client';
import { endSignIn } from '../client/access-token';
import { wait } from '../client/query';
import { storedUserId } from '../client/stored-sign-in';
import { servedFromDeviceSince } from '../offline/offline-status';
import { clearOfflineDataCache } from '../offline/response-cache';
import { nomDe } from '../people/full-name';
import { elapsedSince, trueNow } from '../time/true-time';
import { type AuthUser, estDuBureau, type Role } from './auth-user';
import { cachedProfile, forgetProfile, keepProfile } from './stored-profile';

const MEMO_MS = 60_000;
const PATIENCE = 15_000;
const COLUMNS = 'id, email, first_name, last_name, role, permissions, gender, status, country, also_student';

interface ProfileRow {
  id: string;
  email: string | null;
  first_name: string | null;
  last_name: string | null;
  role: Role | null;
  permissions: unknown;
  gender: string | null;
  status: string | null;
  country: string | null;
  also_student: boolean | null;
}

function toAuthUser(row: ProfileRow, email: string): AuthUser {
  return {
    id: row.id,
    email: row.email || email,
    firstName: row.first_name ?? '',
    lastName: row.last_name ?? '',
    role: row.role || 'student',
    permissions: Array.isArray(row.permissions) ? row.permissions : null,
    gender: row.gender,
    country: row.country,
    alsoStudent: row.also_student ?? false,
  };
}

/** Ends the sign-in first: what is still being read is then no longer kept. */
export async function forgetUser(scope: 'local' | 'global'): Promise<void> {
  endSignIn(scope);
  forgetProfile();
  await clearOfflineDataCache();
}

let memo: { userId: string; at: number; loading: boolean; load: Promise<AuthUser | null> } | null = null;

/** One load per user serves all who ask while it runs, and for a minute after. */
export function loadProfileMemo(userId: string, email: string, { force = false } = {}): Promise<AuthUser | null> {
  if (memo?.userId === userId && !force && (memo.loading || elapsedSince(memo.at) < MEMO_MS)) return memo.load;
  const entry = { userId, at: Date.now(), loading: true, load: loadProfile(userId, email) };
  memo = entry;
  void entry.load.then((user) => {
    if (memo !== entry) return;
    memo = user && !servedFromDeviceSince(entry.at) ? { ...entry, at: Date.now(), loading: false } : null;
  });
  return entry.load;
}

/** The user's profile, or the device's copy of it; null when there is neither, or when the account is suspended. */
export async function loadProfile(userId: string, email: string): Promise<AuthUser | null> {
  const read = await Promise.race([readProfile(userId, email), wait(PATIENCE)]);
  if (read !== undefined) return read;
  const cached = cachedProfile(userId);
  if (cached) console.warn('[auth] profil illisible : copie de l’appareil utilisée');
  else console.error('[auth] ni profil ni copie sur l’appareil');
  return cached;
}

/** Null when the user is signed out, by a suspension or meanwhile; undefined when nothing could be read. */
async function readProfile(userId: string, email: string): Promise<AuthUser | null | undefined> {
  for (let attempt = 1; attempt <= 3; attempt += 1) {
    const askedAt = Date.now();
    const { data, error } = await backendClient.from('profiles').select(COLUMNS).eq('id', userId).maybeSingle();
    if (storedUserId() !== userId) return null;
    // The device's copy may be older than the end of a suspension.
    if (data?.status === 'suspended' && !servedFromDeviceSince(askedAt)) {
      console.warn('[auth] compte suspendu — déconnexion');
      await forgetUser('global');
      return null;
    }
    if (data) {
      const user = toAuthUser(data, email);
      keepProfile(user);
      console.info('[auth] ✓ profil chargé — rôle :', user.role);
      return user;
    }
    if (error) console.warn('[auth] loadProfile error:', error.message);
    else console.warn('[auth] loadProfile: aucun profil trouvé pour', userId);
    if (attempt < 3) await wait(250 * attempt);
  }
}

/** The office's sign-ins and sign-outs are kept on record. */
export async function logAuthEvent(user: AuthUser | null, actionType: string, details: object = {}): Promise<void> {
  if (!user || !estDuBureau(user.role)) return;
  try {
    await backendClient.from('audit_log').insert({
      actor_id: user.id,
      actor_role: user.role,
      action_type: actionType,
      entity_type: 'user',
      entity_id: user.id,
      entity_label: nomDe(user) || user.email || null,
      details: { timestamp: new Date(trueNow()).toISOString(), user_agent: navigator.userAgent ?? null, ...details },
    });
  } catch (failure) {
    console.warn('[auth] logAuthEvent', actionType, 'failed:', failure);
  }
}
