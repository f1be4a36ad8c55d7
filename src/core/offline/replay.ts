/** Detail of the window event "offline-sync". */
export interface OfflineSyncDetail {
  synced: number;
  failed: number;
  conflicts: number;
  reason: string;
}

export function flushOutbox(_reason = 'manual'): Promise<void> {
  throw new Error('…');
}
export function retryItem(_id: string): Promise<void> {
  throw new Error('…');
}
export function resolveConflict(_id: string, _choice: 'server' | 'mine'): Promise<void> {
  throw new Error('…');
}
export function discardItem(_id: string): Promise<void> {
  throw new Error('…');
}
export function bootOfflineSync(): void {
  throw new Error('…');
}
