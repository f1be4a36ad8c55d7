/**
 * Small things that the device keeps: for the app, or for this tab alone. A phone may refuse storage, and storage may
 * be full: nothing here fails, a value that can't be read counts as missing.
 */
type Where = 'localStorage' | 'sessionStorage';

export function readKept(key: string, where: Where = 'localStorage'): string | null {
  try {
    return globalThis[where].getItem(key);
  } catch {
    return null;
  }
}

/** A value kept as JSON; null when it is missing or was cut off. Its form is for the caller to check. */
export function readKeptRecord(key: string, where?: Where): unknown {
  try {
    return JSON.parse(readKept(key, where) ?? 'null');
  } catch {
    return null;
  }
}

/** Keeps a text, or anything else as JSON; false where there is no room for it. */
export function keep(key: string, value: unknown, where: Where = 'localStorage'): boolean {
  try {
    globalThis[where].setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
    return true;
  } catch {
    return false;
  }
}

/** Who is signed in. */
export const SIGN_IN_KEY = 'nuvrel-auth';

/** Where the shared cache has its copies. */
export const COPIES = 'nuvrel:dedupe';

/** They can be read again. */
export function forgetCopies(): void {
  for (const copy of keptKeys(COPIES)) forget(copy);
}

/** For what would be lost for good: without room, the copies of the shared cache go. */
export function keepAtAnyRate(key: string, value: unknown): boolean {
  if (keep(key, value)) return true;
  forgetCopies();
  return keep(key, value);
}

export function forget(key: string, where: Where = 'localStorage'): void {
  try {
    globalThis[where].removeItem(key);
  } catch {
    // Nothing was kept there.
  }
}

export function keptKeys(prefix: string): string[] {
  try {
    return Object.keys(localStorage).filter((key) => key.startsWith(prefix));
  } catch {
    return [];
  }
}
