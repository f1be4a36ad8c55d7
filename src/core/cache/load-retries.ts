import { pageHidden } from '../client/app-resume';

const DELAYS = [10_000, 30_000, 90_000];

/** Loads that failed without a stored value, by the key of what they read. */
const failing = new Map<string, { tries: number; timer?: ReturnType<typeof setTimeout> }>();

export const isFailing = (key: string) => failing.has(key);

/** Tries a load again after a while, a few times; a wait without network or behind another app counts as one. */
export function retryLater(key: string, load: () => void): void {
  const { tries = 0, timer } = failing.get(key) ?? {};
  clearTimeout(timer);
  const delay = DELAYS[tries];
  if (delay === undefined) {
    failing.set(key, { tries });
    return;
  }
  const again = () => {
    if (pageHidden() || globalThis.navigator?.onLine === false) retryLater(key, load);
    else load();
  };
  failing.set(key, { tries: tries + 1, timer: setTimeout(again, delay) });
}

export function endRetries(key: string): void {
  clearTimeout(failing.get(key)?.timer);
  failing.delete(key);
}

export function endAllRetries(): void {
  for (const key of failing.keys()) endRetries(key);
}
