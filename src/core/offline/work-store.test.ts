/*
 * Runs workStore against an in-memory IndexedDB, once where opening fails at once and once where
 * it never answers, and checks what the next call gets.
 */
import 'fake-indexeddb/auto';
import { deleteDB, openDB } from 'idb';
import { expect, it, vi } from 'vitest';
import { openDb } from './offline-store';
import { WORK, workStore } from './work-store';

it('keeps what comes after an opening that failed', async () => {
  // workStore asks for version 1, and IndexedDB refuses to open a database below the version it
  // has.
  (await openDB('work', 2)).close(); // a newer version of the app was here
  const open = workStore('work');
  await expect(open()).rejects.toThrow();
  await deleteDB('work');
  await (await open()).put(WORK, 'a page', 'key');
  expect(await (await open()).get(WORK, 'key')).toBe('a page');
});

it('waits a few seconds for a damaged store that never answers, and but once', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.stubGlobal('window', globalThis);
  vi.spyOn(console, 'warn').mockReturnValue();
  // A bare request never fires an event, so only the time limit ends the opening.
  vi.spyOn(indexedDB, 'open').mockImplementation(() => new IDBOpenDBRequest());
  const open = workStore('damaged');
  const outcomes = Promise.allSettled([openDb(), open()]);
  await vi.advanceTimersByTimeAsync(5_000);
  expect(await outcomes).toMatchObject([{ value: null }, { status: 'rejected' }]);
  await expect(open()).rejects.toThrow();
});
