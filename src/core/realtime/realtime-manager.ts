export type RealtimeState = 'idle' | 'pending' | 'subscribed' | 'error';

/** Calls back when a row of one of the tables changes; gives the release function. */
export function subscribeRealtimeTables(tables: string | readonly string[], listener: () => unknown): () => void {
  throw new Error('…');
}

export function getRealtimeState(): RealtimeState {
  throw new Error('…');
}

export function cacheKeysForTables(tables: readonly string[]): string[] {
  throw new Error('…');
}
