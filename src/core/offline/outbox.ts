import { storedUserId } from '../client/stored-sign-in';
import { runAll, setOfflineStatus } from './offline-status';
import { idbDelete, idbGet, idbGetAll, idbPut, STORE_OUTBOX, timeAfter, withDb } from './offline-store';
import type { OutboxItem, Write } from './outbox-item';
import { changedRow, type Row } from './pending-changes';
import { findBaseRow } from './response-cache';
import { runningWork, withWebLock } from './web-lock';

/** One write enters after the other: each starts from what the one before it has written. */
const ENTRY = 'outbox entry';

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

/** Held by a page for as long as it sends a write for the first time; the write then stands in the outbox unseen. */
export const firstSending = (id: string) => `write ${id}`;

/** The user's items in the order they were written. The store has the truth: other tabs write there too. */
export async function readOutbox(userId = storedUserId()): Promise<OutboxItem[]> {
  const all = await readAll(userId);
  const running = all.length > 0 ? await runningWork() : null;
  return all.filter((item) => !running?.has(firstSending(item.id)));
}

async function readAll(userId: string | null): Promise<OutboxItem[]> {
  const all = await idbGetAll<OutboxItem>(STORE_OUTBOX);
  return all.filter((item) => item.userId === userId).sort((a, b) => (a.createdAt < b.createdAt ? -1 : 1));
}

const isPending = (item: OutboxItem) => item.status === 'pending';

/** The user's writes that wait to be sent; of one table, if it is named. */
export async function waitingWrites(userId: string, table?: string): Promise<OutboxItem[]> {
  return (await readOutbox(userId)).filter((item) => isPending(item) && (!table || item.table === table));
}

/** Whether the present user has written something that the backend may not have, also what is just under way. */
export function hasUnsentWrites(): Promise<boolean> {
  return withWebLock(ENTRY, async () => (await readAll(storedUserId())).some(isPending));
}

export async function loadOutbox(): Promise<OutboxItem[]> {
  list = await readOutbox();
  const count = (status: OutboxItem['status']) => list.filter((item) => item.status === status).length;
  setOfflineStatus({ pending: count('pending'), failed: count('failed'), conflicts: count('conflict') });
  runAll(listeners);
  return list;
}

/** Puts a write into the outbox; null when the device has no room for it. */
export function addOutboxItem(write: Write, id: string): Promise<OutboxItem | null> {
  return withWebLock(ENTRY, async () => {
    const base = await lastKnownFields(write);
    return withDb(null, async (db) => {
      const tx = db.transaction(STORE_OUTBOX, 'readwrite');
      const createdAt = await timeAfter(tx.store.index('createdAt').openKeyCursor(null, 'prev'));
      const item: OutboxItem = {
        ...write,
        id,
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
  });
}

/** For an update: the values it starts from, so that a change by somebody else is noticed later. */
async function lastKnownFields({ kind, table, rowId, userId, fields }: Write): Promise<Row | null> {
  if (kind !== 'update' || !rowId) return null;
  const before = (await readAll(userId)).filter((item) => isPending(item) && item.table === table);
  const row = changedRow(before, { id: rowId, ...(await findBaseRow(table, rowId, userId, fields)) });
  return row && Object.fromEntries(fields.filter((field) => field in row).map((field) => [field, row[field]]));
}

/** A write came to nothing: what was written on top of it starts from what it started from. */
export function passBaseOn({ id, userId, table, rowId, createdAt, base, fields }: OutboxItem): Promise<void> {
  return withWebLock(ENTRY, async () => {
    const left = new Set(fields);
    const ofRow = (await readAll(userId)).filter((item) => rowId && item.table === table && item.rowId === rowId);
    for (const later of ofRow) {
      if (later.id === id || later.createdAt < createdAt || !later.base) continue;
      const corrected = { ...later.base };
      const shared = later.fields.filter((field) => left.delete(field));
      for (const field of shared) {
        delete corrected[field];
        if (base && field in base) corrected[field] = base[field];
      }
      if (shared.length > 0) await idbPut(STORE_OUTBOX, { ...later, base: corrected });
    }
  });
}

/** Has the disk itself keep a write before the user hears that it is kept: the phone's battery may die. */
export async function secureOutboxItem(id: string): Promise<OutboxItem | null> {
  const item = await idbGet<OutboxItem>(STORE_OUTBOX, id);
  return item && (await idbPut(STORE_OUTBOX, item)) ? item : null;
}

export async function saveOutboxItem(...items: OutboxItem[]): Promise<void> {
  await Promise.all(items.map((item) => idbPut(STORE_OUTBOX, item)));
  await loadOutbox();
}

export async function removeOutboxItem(id: string): Promise<void> {
  await idbDelete(STORE_OUTBOX, id);
  await loadOutbox();
}
