/** What offline mode is doing, for whoever wants to show it. */
export interface OfflineStatus {
  online: boolean;
  syncing: boolean;
  pending: number;
  failed: number;
  conflicts: number;
  lastSyncAt: number | null;
  lastSyncCount: number;
  servedFromCacheAt: number | null;
  supported: boolean;
  lastError: string | null;
}

let status: OfflineStatus = {
  online: true,
  syncing: false,
  pending: 0,
  failed: 0,
  conflicts: 0,
  lastSyncAt: null,
  lastSyncCount: 0,
  servedFromCacheAt: null,
  supported: false,
  lastError: null,
};
const listeners = new Set<() => void>();

export function getOfflineSnapshot(): OfflineStatus {
  return status;
}

/** Whether what was loaded since then may be the device's own copies: they are shown, but they are no news. */
export function servedFromDeviceSince(start: number): boolean {
  const at = status.servedFromCacheAt ?? 0;
  return at >= start && at <= Date.now(); // later than now: the clock has been set back since
}

/** False until the backend has answered in this run: who opens the app in a tunnel isn't kept waiting. */
let backendHasAnswered = false;
let unansweredSince: number | null = null;

/** Sends a request, and remembers how long the backend lets the app wait. */
export async function noteSilence(send: () => Promise<Response>): Promise<Response> {
  unansweredSince ??= Date.now();
  const response = await send();
  unansweredSince = null;
  backendHasAnswered = true;
  return response;
}

/**
 * When the wait for an answer began: screens that read one thing after another wait once, not each time. `first` is
 * true while the backend owes its first answer of this run.
 */
export function silence(): { since: number; first: boolean } {
  return { since: unansweredSince ?? Date.now(), first: !backendHasAnswered };
}

export function setOfflineStatus(patch: Partial<OfflineStatus>): void {
  const next = { ...status, ...patch };
  if (Object.entries(patch).every(([field, value]) => status[field as keyof OfflineStatus] === value)) return;
  status = next;
  runAll(listeners);
}

/** Runs every listener; one that fails doesn't keep the others from hearing. */
export function runAll(all: Iterable<() => void>): void {
  for (const listener of all) {
    try {
      listener();
    } catch (failure) {
      console.warn('[offline] listener failed:', failure);
    }
  }
}

/** True only when the web view itself says that there is no network; false proves nothing. */
export function isBrowserOffline(): boolean {
  return typeof navigator !== 'undefined' && navigator.onLine === false;
}

// --- No screen calls these yet

export function subscribeOfflineStatus(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
