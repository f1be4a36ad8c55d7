import { storedUserId } from '../client/stored-sign-in';
import { newUuid } from '../client/query';
import { runAll, setOfflineStatus } from './offline-status';
import { idbDelete, idbGetAll, idbPut, STORE_OUTBOX, withDb } from './offline-store';
import type { OutboxItem, Write } from './outbox-item';
import type { Row } from './pending-changes';

let list: OutboxItem[] = [];
const listeners = new Set<() => void>();

/** The present user's writes that wait or could not be saved, as last read from the store. */
export function getOutbox(): OutboxItem[] {
  return list;
}

export function subscribeOutbox(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** The present user's items in the order they were written. The store has the truth: other tabs write there too. */
export async function readOutbox(userId = storedUserId()): Promise<OutboxItem[]> {
  const all = await idbGetAll<OutboxItem>(STORE_OUTBOX);
  return all.filter((item) => item.userId === userId).sort((a, b) => (a.createdAt < b.createdAt ? -1 : 1));
}

/** The user's writes that will still be sent; of one table, if it is named. */
export async function waitingWrites(userId: string, table?: string): Promise<OutboxItem[]> {
  const items = await readOutbox(userId);
  return items.filter((item) => item.status === 'pending' && (!table || item.table === table));
}

export async function loadOutbox(): Promise<OutboxItem[]> {
  list = await readOutbox();
  const count = (status: OutboxItem['status']) => list.filter((item) => item.status === status).length;
  setOfflineStatus({ pending: count('pending'), failed: count('failed'), conflicts: count('conflict') });
  runAll(listeners);
  return list;
}

/** Keeps a write to be sent later; null when the device could not keep it. */
export async function addOutboxItem(write: Write, base: Row | null): Promise<OutboxItem | null> {
  const added = await withDb(null, async (db) => {
    const tx = db.transaction(STORE_OUTBOX, 'readwrite', { durability: 'strict' });
    // Always after the latest item, also when the device's clock was set back.
    const latest = await tx.store.index('createdAt').openKeyCursor(null, 'prev');
    const createdAt = Math.max(Date.now(), latest ? Date.parse(String(latest.key)) + 1 : 0);
    const item: OutboxItem = {
      ...write,
      id: newUuid(),
      createdAt: new Date(createdAt).toISOString(),
      base,
      status: 'pending',
      told: false,
      attempts: 0,
      lastError: null,
      conflicts: null,
      conflictReason: null,
      force: false,
    };
    await Promise.all([tx.store.put(item), tx.done]);
    return item;
  });
  await loadOutbox();
  return added;
}

export async function saveOutboxItem(item: OutboxItem): Promise<void> {
  await idbPut(STORE_OUTBOX, item);
  await loadOutbox();
}

export async function removeOutboxItem(id: string): Promise<void> {
  await idbDelete(STORE_OUTBOX, id);
  await loadOutbox();
}
