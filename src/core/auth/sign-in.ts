import type { User } from '@supabase/supabase-js';
import { factorOf, openSignIn, renewAfterRefusal, type SignInOutcome, SignInPutOff } from '../client/access-token';
import { onAppResume } from '../client/app-resume';
import { sansRelache } from '../client/essential-code';
import { failureOf } from '../client/failure';
import { wait } from '../client/query';
import { storedSignIn, storedUserId, subscribeSignIn } from '../client/stored-sign-in';
import { SIGN_IN_EXPIRED } from '../client/timed-request';
import { type AuthUser, estDuBureau } from './auth-user';
import type { Halfway } from './second-factor';
import { cachedProfile, forgetProfile, minimalUser, noteLogin } from './stored-profile';

/** Called while the user types, or before the first draw where somebody is signed in. */
export const loadSignedInCode = () => import('./signed-in');
export const signedInCode = sansRelache(loadSignedInCode);

const secondFactorCode = sansRelache(() => import('./second-factor'));

const LONGEST_SPLASH = 10_000;
const PROFILE_RETRY = { every: 2_000, times: 15 };
const FAREWELL = 3_000;

/**
 * "busy": too many sign in at this moment. "code": the password was right, and the code of the second factor is due.
 * "expired": the password is due again. "closed": whatever the code, this account or password lets nobody in any more.
 * "incomplete": a part of the app is missing.
 */
export type LoginOutcome = SignInOutcome | 'busy' | 'code' | 'expired' | 'closed' | 'incomplete';

export interface SignInState {
  user: AuthUser | null;
  isLoading: boolean;
}

/**
 * Who uses the app. The stored session says it at once and without network; the profile follows from the device's
 * copy, then from the backend. `beforeUser` runs before anybody sees the app as another user: the place to drop the
 * data of the one before.
 */
export function createSignIn(beforeUser: (userId: string | null) => void) {
  const session = storedSignIn();
  const known = cachedProfile(session?.user.id);
  let state: SignInState = { user: known, isLoading: session !== null && known === null };
  /** The user whose profile has not been read yet. */
  let unread: string | null = null;
  let signingIn = false;
  let halfway: Halfway | null = null;
  const listeners = new Set<() => void>();

  beforeUser(session?.user.id ?? null);

  function set(change: Partial<SignInState>): void {
    const next = { ...state, ...change };
    if (next.user === state.user && next.isLoading === state.isLoading) return;
    if (next.user?.id !== state.user?.id) beforeUser(next.user?.id ?? null);
    state = next;
    for (const listener of listeners) listener();
  }

  /** Takes over a profile that was read by itself: it can't make a student of the office's staff, once they are known. */
  function take(user: AuthUser): void {
    const now = state.user;
    if (now?.id === user.id && unread !== user.id && estDuBureau(now.role) && !estDuBureau(user.role)) {
      console.warn('[auth] downgrade ignoré :', now.role, '→', user.role);
      return set({ isLoading: false });
    }
    set({ user: JSON.stringify(now) === JSON.stringify(user) ? now : user, isLoading: false });
  }

  async function adopt(account: User, email = account.email ?? '', force = false): Promise<void> {
    const { loadProfileMemo } = await signedInCode();
    const profile = await loadProfileMemo(account.id, email, { force });
    if (storedUserId() !== account.id) return; // signed out, or somebody else, in the meantime
    if (profile) {
      take(profile);
      unread = null;
    } else if (state.user?.id !== account.id) {
      standIn(account, email);
    }
  }

  function standIn(account: User, email?: string): void {
    console.warn('[auth] login : loadProfile a échoué — fallback profil minimal.');
    take(minimalUser(account, email));
    void readLater(account);
  }

  async function readLater(account: User): Promise<void> {
    unread = account.id;
    for (let attempt = 0; attempt < PROFILE_RETRY.times; attempt += 1) {
      await wait(PROFILE_RETRY.every);
      if (unread === account.id) await adopt(account);
      if (unread !== account.id) return;
    }
    console.warn('[auth] Abandon retry loadProfile après 30s.'); // the next return to the app tries again
  }

  function signInChanged(): void {
    if (signingIn) return;
    const current = storedSignIn();
    if (current) return void adopt(current.user);
    // Also when the session was ended elsewhere: what this user has read is not for the next one.
    if (state.user || state.isLoading) void signedInCode().then((code) => code.clearOfflineDataCache());
    unread = null;
    forgetProfile();
    set({ user: null, isLoading: false });
  }

  async function enter(account: User, email: string): Promise<SignInOutcome> {
    halfway = null;
    forgetProfile();
    await adopt(account, email, true);
    if (storedUserId() !== account.id) return 'refused'; // a suspended account has been signed out again
    void signedInCode().then((code) => code.logAuthEvent(state.user, 'user_login'));
    if (!unread) noteLogin(account.id);
    return 'done';
  }

  async function givePassword(email: string, password: string): Promise<LoginOutcome> {
    const session = await openSignIn(email, password);
    if (!session) return 'refused';
    const factorId = factorOf(session.user);
    if (!factorId) return enter(session.user, email);
    halfway = { email, password, session, factorId };
    return 'code';
  }

  const login = (email: string, password: string) => attempt(() => givePassword(email, password));

  const finishLogin = (code: string, kind: 'code' | 'recovery') =>
    attempt(async () => {
      const known = halfway;
      if (!known) return 'expired';
      const { finishWithCode, finishWithRecoveryCode } = await secondFactorCode();
      return kind === 'code' ? finishWithCode(known, code, enter) : finishWithRecoveryCode(known, code, givePassword);
    });

  async function attempt(work: () => Promise<LoginOutcome>): Promise<LoginOutcome> {
    signingIn = true;
    try {
      return await work();
    } catch (failure) {
      console.warn('[auth] login exception:', failure);
      if (failureOf(failure).code === 'incomplete') return 'incomplete';
      return failure instanceof SignInPutOff ? failure.why : 'unreached';
    } finally {
      signingIn = false;
    }
  }

  async function logout(farewell?: Promise<unknown>): Promise<void> {
    const { forgetUser, logAuthEvent, markPresenceOffline } = await signedInCode();
    void logAuthEvent(state.user, 'user_logout');
    await Promise.race([Promise.allSettled([farewell, markPresenceOffline()]), wait(FAREWELL)]);
    await forgetUser('local');
    signInChanged();
  }

  /** Reads the profile anew; a changed role or right holds from now on. */
  async function refreshUser(): Promise<void> {
    const current = storedSignIn();
    if (!current) return;
    const { loadProfileMemo } = await signedInCode();
    const user = await loadProfileMemo(current.user.id, current.user.email ?? '', { force: true });
    if (!user || storedUserId() !== user.id) return;
    const rights = (someone: AuthUser | null) => JSON.stringify([someone?.id, someone?.role, someone?.permissions]);
    if (rights(user) !== rights(state.user)) set({ user });
  }

  /** Follows the session for as long as the interface stands; gives the end of it. */
  function start(): () => void {
    recoverFromRefusedTokens();
    const splash = setTimeout(() => {
      if (!state.isLoading) return;
      console.warn('[auth] hard timeout 10s — isLoading forcé à false (sécurité)');
      const current = storedSignIn();
      if (current) standIn(current.user);
      else set({ isLoading: false });
    }, LONGEST_SPLASH);
    const stopListening = subscribeSignIn(signInChanged);
    const stopResume = onAppResume(signInChanged);
    window.addEventListener('online', signInChanged);
    signInChanged();
    return () => {
      clearTimeout(splash);
      stopListening();
      stopResume();
      window.removeEventListener('online', signInChanged);
    };
  }

  return {
    getState: () => state,
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    start,
    login,
    finishLogin,
    logout,
    refreshUser,
  };
}

/** A refused token is renewed; only when that is refused too, the session ends, and the login shows by itself. */
function recoverFromRefusedTokens(): void {
  const page = window as Window & { __authRecoverySetup?: boolean };
  if (page.__authRecoverySetup) return;
  page.__authRecoverySetup = true;
  window.addEventListener(SIGN_IN_EXPIRED, async () => {
    if ((await renewAfterRefusal()) === 'done') console.info('[auth-recovery] ✓ session rafraîchie automatiquement');
  });
}
