import type { Session } from '@supabase/supabase-js';
import { forget, keepAtAnyRate, readKeptRecord, SIGN_IN_KEY } from '../device-storage';

const listeners = new Set<() => void>();
/** Holds the session only where the device has no room for it, beside the older one that is kept there. */
let unsaved: Session | null = null;
let expired = false;

/** The session kept on the device, its token valid or expired: it says who is signed in, without network. */
export function storedSignIn(): Session | null {
  const kept = readKeptRecord(SIGN_IN_KEY) as Session | null;
  const session = unsaved && !(Number(kept?.expires_at) > Number(unsaved.expires_at)) ? unsaved : kept;
  return session?.access_token && session.refresh_token && session.user?.id ? session : null;
}

export function storedUserId(): string | null {
  return storedSignIn()?.user.id ?? null;
}

/** Keeps a session from the backend. Its end is reckoned on the device's clock, which may be wrong. */
export function saveSignIn(session: Session, now = Date.now()): void {
  replaceSignIn({ ...session, expires_at: Math.floor(now / 1000) + session.expires_in });
}

export function replaceSignIn(session: Session): void {
  unsaved = keepAtAnyRate(SIGN_IN_KEY, session) ? null : session;
  announce();
}

/** The last session was ended by the backend: nobody has signed out here. */
export const signInExpired = () => expired;

export function removeSignIn(refused = false): void {
  expired = refused;
  unsaved = null;
  forget(SIGN_IN_KEY);
  announce();
}

/** Runs the listener when somebody signs in or out or the token is renewed, in any tab; gives a remover. */
export function subscribeSignIn(listener: () => void): () => void {
  const inOtherTab = ({ key }: StorageEvent) => {
    if (key !== SIGN_IN_KEY && key !== null) return; // null: everything was cleared
    if (!readKeptRecord(SIGN_IN_KEY)) unsaved = null;
    listener();
  };
  listeners.add(listener);
  window.addEventListener('storage', inOtherTab);
  return () => {
    listeners.delete(listener);
    window.removeEventListener('storage', inOtherTab);
  };
}

function announce(): void {
  for (const listener of listeners) listener();
}
