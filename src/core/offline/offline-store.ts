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

export interface SyncHistoryEntry {
  id: string;
  table: string;
  kind: string;
  rowId: string | null;
  fields: string[];
  createdAt: string;
  syncedAt: number;
  note: string | null;
}

export function getOfflineSnapshot(): OfflineStatus {
  throw new Error('…');
}
export function subscribeOfflineStatus(_listener: () => void): () => void {
  throw new Error('…');
}
export function isBrowserOffline(): boolean {
  throw new Error('…');
}
export function clearOfflineDataCache(): Promise<void> {
  throw new Error('…');
}
export function getHistory(): Promise<SyncHistoryEntry[]> {
  throw new Error('…');
}
