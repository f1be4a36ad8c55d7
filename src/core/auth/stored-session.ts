import type { Session } from '@supabase/supabase-js';

const KEY = 'nuvrel-auth';
const listeners = new Set<() => void>();
/** Holds the session only where local storage refuses it. */
let unsaved: string | null = null;

/** The session kept on the device, its token valid or expired: it says who is signed in, without network. */
export function storedSession(): Session | null {
  try {
    const session = JSON.parse(read(KEY) ?? unsaved ?? 'null') as Session | null;
    return session?.access_token && session.refresh_token && session.user?.id ? session : null;
  } catch {
    return null;
  }
}

export function storedUserId(): string | null {
  return storedSession()?.user.id ?? null;
}

/** Keeps a session from the backend. Its end is reckoned on the device's clock, which may be wrong. */
export function saveSession(session: Session, now = Date.now()): void {
  write(JSON.stringify({ ...session, expires_at: Math.floor(now / 1000) + session.expires_in }));
  announce();
}

export function removeSession(): void {
  unsaved = null;
  remove(KEY);
  announce();
}

/** Runs the listener when somebody signs in or out or the token is renewed, in any tab; gives a remover. */
export function subscribeSession(listener: () => void): () => void {
  const inOtherTab = (event: StorageEvent) => {
    if (event.key === KEY) listener();
  };
  listeners.add(listener);
  window.addEventListener('storage', inOtherTab);
  return () => {
    listeners.delete(listener);
    window.removeEventListener('storage', inOtherTab);
  };
}

/**
 * The storage that the library's sign-in client works on. It always sees a session far from its end, because it would
 * renew the token by itself otherwise, and drop the session when the backend is merely busy.
 */
export const libraryStorage = {
  getItem(key: string): string | null {
    if (key !== KEY) return read(key);
    const session = storedSession();
    return session && JSON.stringify({ ...session, expires_at: Math.floor(Date.now() / 1000) + 86_400 });
  },
  setItem(key: string, value: string): void {
    if (key !== KEY) return void save(key, value);
    const session = JSON.parse(value) as Session;
    const before = storedSession();
    if (before?.access_token !== session.access_token) return saveSession(session);
    write(JSON.stringify({ ...session, expires_at: before.expires_at })); // only the account's own data changed
    announce();
  },
  removeItem(key: string): void {
    if (key === KEY) removeSession();
    else remove(key);
  },
};

function announce(): void {
  for (const listener of listeners) listener();
}

function write(text: string): void {
  unsaved = save(KEY, text) || (makeRoom() && save(KEY, text)) ? null : text;
}

/** Copies of the shared cache can be read again; a lost session means a new sign-in. */
function makeRoom(): boolean {
  try {
    for (const key of Object.keys(localStorage)) if (key.startsWith('nuvrel:dedupe:')) localStorage.removeItem(key);
    return true;
  } catch {
    return false;
  }
}

function read(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function save(key: string, value: string): boolean {
  try {
    localStorage.setItem(key, value);
    return true;
  } catch {
    return false;
  }
}

function remove(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // Nothing was kept there.
  }
}
