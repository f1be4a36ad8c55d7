export type WriteKind = 'insert' | 'upsert' | 'update' | 'delete' | 'rpc';

export interface FieldConflict {
  field: string;
  mine: unknown;
  theirs: unknown;
  base: unknown;
}

/** One write that waits on the device. */
export interface OutboxItem {
  id: string;
  createdAt: string;
  userId: string;
  origin: string;
  url: string;
  method: string;
  headers: Record<string, string>;
  body: string | null;
  table: string;
  kind: WriteKind;
  rowId: string | null;
  base: Record<string, unknown> | null;
  fields: string[];
  status: 'pending' | 'failed' | 'conflict';
  attempts: number;
  lastError: string | null;
  conflicts: FieldConflict[] | null;
  conflictReason: 'fields' | 'row_deleted' | null;
  force: boolean;
}

export function getOutbox(): OutboxItem[] {
  throw new Error('…');
}
export function subscribeOutbox(_listener: () => void): () => void {
  throw new Error('…');
}
