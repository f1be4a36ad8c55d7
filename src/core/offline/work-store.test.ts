import 'fake-indexeddb/auto';
import { deleteDB, openDB } from 'idb';
import { expect, it } from 'vitest';
import { WORK, workStore } from './work-store';

it('keeps what comes after an opening that failed', async () => {
  (await openDB('work', 2)).close(); // a newer version of the app was here
  const open = workStore('work');
  await expect(open()).rejects.toThrow();
  await deleteDB('work');
  await (await open()).put(WORK, 'a page', 'key');
  expect(await (await open()).get(WORK, 'key')).toBe('a page');
});
