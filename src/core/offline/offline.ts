// Offline mode for a screen of its own. No screen of the app shows it yet.
import { useSyncExternalStore } from 'react';
import { getOfflineSnapshot, subscribeOfflineStatus } from './offline-status';
import { getOutbox, subscribeOutbox } from './outbox';

export { withOfflineLayer } from './offline-layer';
export { getOfflineSnapshot, isBrowserOffline, type OfflineStatus } from './offline-status';
export { getOutbox } from './outbox';
export type { OutboxItem } from './outbox-item';
export {
  bootOfflineSync,
  discardItem,
  flushOutbox,
  type OfflineSyncDetail,
  resolveConflict,
  retryItem,
} from './replay';
export { clearOfflineDataCache, getHistory } from './response-cache';

/**
 * React compares snapshots by identity, so `getOfflineSnapshot` has to return the same object
 * until the status really changes.
 */
export function useOfflineStatus() {
  return useSyncExternalStore(subscribeOfflineStatus, getOfflineSnapshot);
}

/**
 * Re-renders because `loadOutbox` puts a new array in place before it calls the listeners;
 * changing the old one in place would go unnoticed. Empty until the first load.
 */
export function useOutbox() {
  return useSyncExternalStore(subscribeOutbox, getOutbox);
}
