import { type IDBPDatabase, openDB } from 'idb';
import { withTimeout } from '../client/query';
import type { OutboxItem } from './outbox-item';

export const STORE_RESPONSES = 'responses';
export const STORE_OUTBOX = 'outbox';
export const STORE_HISTORY = 'history';

type Store = typeof STORE_RESPONSES | typeof STORE_OUTBOX | typeof STORE_HISTORY;

let opening: Promise<IDBPDatabase | null> | null = null;

export function isIdbSupported(): boolean {
  return typeof window !== 'undefined' && typeof indexedDB !== 'undefined';
}

/** A damaged one may never answer, and everything that is read or sent looks there first. */
export const OPENING_LIMIT = 4_000;

/** The device's own database, or null where there is none; a failed opening is not tried again, a late one serves yet. */
export function openDb(): Promise<IDBPDatabase | null> {
  if (opening) return opening;
  const opened = open();
  opening = withTimeout(opened, OPENING_LIMIT).catch((failure: unknown) => {
    console.warn('[offline] base locale indisponible :', failure);
    return null;
  });
  void opened.then(
    () => (opening = opened),
    () => {},
  );
  return opening;
}

/** Writes by which somebody has only read (a notification, a message, a corrected paper), or the phone was registered. */
const READ_MARKS = /(^|_)(un)?(read|seen|viewed|opened|consultee|updated|appareil)(_|$)/;
const isReadMark = ({ table, fields }: Partial<OutboxItem>) =>
  table === 'notifications' ||
  READ_MARKS.test(table ?? '') ||
  (!!fields?.length && fields.every((field) => READ_MARKS.test(field)));

async function open(): Promise<IDBPDatabase | null> {
  if (!isIdbSupported()) return null;
  return new Promise((resolve, reject) => {
    openDB('nuvrel-offline', 2, {
      async upgrade(db, before, _now, tx) {
        if (before === 0) {
          db.createObjectStore(STORE_RESPONSES, { keyPath: 'key' }).createIndex('savedAt', 'savedAt');
          db.createObjectStore(STORE_OUTBOX, { keyPath: 'id' }).createIndex('createdAt', 'createdAt');
          db.createObjectStore(STORE_HISTORY, { keyPath: 'id' }).createIndex('syncedAt', 'syncedAt');
        }
        const responses = tx.objectStore(STORE_RESPONSES);
        if (responses.indexNames.contains('table')) responses.deleteIndex('table');
        responses.createIndex('table', ['table', 'savedAt']);
        if (before !== 1) return;
        // The app before this one never sent what it kept. By now that would undo what was written since: the user hears of it.
        const outbox = tx.objectStore(STORE_OUTBOX);
        for (const item of (await outbox.getAll()) as Partial<OutboxItem>[]) {
          await outbox.put({ ...item, status: 'failed', told: isReadMark(item) });
        }
      },
      blocked: () => resolve(null),
      blocking(_current, _wanted, event) {
        (event.target as IDBDatabase).close(); // a newer version of the app is waiting for it
        opening = null;
      },
      terminated: () => (opening = null),
    }).then(resolve, reject);
  });
}

/** Works on the database; without one, or when it fails, gives the fallback. */
export async function withDb<T>(fallback: T, work: (db: IDBPDatabase) => Promise<T>): Promise<T> {
  const db = await openDb();
  if (!db) return fallback;
  try {
    return await work(db);
  } catch (failure) {
    console.warn('[offline] base locale :', failure);
    return fallback;
  }
}

export function idbGet<T>(store: Store, key: string): Promise<T | undefined> {
  return withDb<T | undefined>(undefined, (db) => db.get(store, key));
}

/** True once the record is safely kept. */
export function idbPut(store: Store, record: object): Promise<boolean> {
  return withDb(false, async (db) => {
    // "strict" waits for the disk itself: a phone whose battery dies keeps what the user was told is kept.
    const durability = store === STORE_OUTBOX ? 'strict' : 'relaxed';
    const tx = db.transaction(store, 'readwrite', { durability });
    await Promise.all([tx.store.put(record), tx.done]);
    return true;
  });
}

/** Now, but always later than the latest record: the device's clock may have been set back. */
export async function timeAfter(latest: Promise<{ key: IDBValidKey } | null>): Promise<number> {
  const { key = 0 } = (await latest) ?? {};
  return Math.max(Date.now(), new Date(key as string | number).getTime() + 1);
}

export function idbDelete(store: Store, key: string): Promise<void> {
  return withDb(undefined, (db) => db.delete(store, key));
}

export function idbClear(store: Store): Promise<void> {
  return withDb(undefined, (db) => db.clear(store));
}

export function idbGetAll<T>(store: Store): Promise<T[]> {
  return withDb<T[]>([], (db) => db.getAll(store));
}

/** Deletes the records with the lowest index keys: those beyond `keep`, and those below `olderThan`. */
export function idbPruneOldest(store: Store, index: string, keep: number, olderThan = -Infinity): Promise<number> {
  return withDb(0, async (db) => {
    const tx = db.transaction(store, 'readwrite');
    const excess = (await tx.store.count()) - keep;
    let deleted = 0;
    let cursor = await tx.store.index(index).openCursor();
    while (cursor && (deleted < excess || Number(cursor.key) < olderThan)) {
      await cursor.delete();
      deleted += 1;
      cursor = await cursor.continue();
    }
    await tx.done;
    return deleted;
  });
}

// --- No screen calls these yet

export function idbCount(store: Store): Promise<number> {
  return withDb(0, (db) => db.count(store));
}
