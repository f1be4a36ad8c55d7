/*
 * Checks how the pages of unsent forms are kept in a simulated IndexedDB, apart for each user, and
 * when they count as waiting. The variable `user` decides who is signed in: the stubbed storage
 * puts it into the sign-in at each call, so changing it switches accounts in the middle of a test.
 */
import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import { WORK, workStore } from '../offline/work-store';
import { forgetForm, isWaiting, keepPages, noPages, readKeptForms, readKeptPages } from './kept-pages';
import { addressOf, noteArrival } from './upload';

let user = '';
vi.stubGlobal('localStorage', {
  getItem: () => JSON.stringify({ access_token: 'a', refresh_token: 'r', user: { id: user } }),
});

const photo = (name: string) => new File([name], name, { type: 'image/jpeg' });
const waiting = async () => (await readKeptForms()).map(({ name }) => name);

it('shows each user of a device the forms whose own pages wait, also those that an older app has kept', async () => {
  const former = await workStore('nuvrel-pages')();
  // An older app's record has neither id nor addresses; the second one, without pages, must not be
  // listed.
  await former.put(WORK, { pages: [new Blob()] }, ['karim', 'nouveau']);
  await former.put(WORK, { pages: [] }, ['karim', 'left']);

  user = 'adam';
  const stored = photo('1');
  // Has to come before `keepPages`, which notes the addresses of the pages as soon as it is
  // called.
  noteArrival(stored, '/1.jpg');
  expect(await keepPages('nouveau', { ...noPages(), pages: [stored, photo('2')] })).toBe(true);
  expect(await keepPages('given up', { ...noPages(), pages: [photo('3')] })).toBe(true);
  // Not awaited on purpose: the reading below waits for `lastWrite`, so the form is gone by then.
  void forgetForm('given up');
  expect(await waiting()).toEqual(['nouveau']);
  // A name that begins with the other's: the key range must take the whole id, not a prefix.
  user = 'adam2';
  expect(await waiting()).toEqual([]);
  user = 'karim';
  expect(await waiting()).toEqual(['nouveau']);
  await keepPages('nouveau', null);

  user = 'adam';
  // Karim's form of the same name was deleted, this one stays. Its pages are new `File` objects,
  // so their addresses had to be noted again.
  const { pages } = (await readKeptPages('nouveau'))!;
  expect(await Promise.all(pages.map((page) => page.text()))).toEqual(['1', '2']);
  expect(pages.map(addressOf), 'what is stored isn’t sent again').toEqual(['/1.jpg', undefined]);
});

it('says so when the device can’t keep pages', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  // Fails both tries of `keepPages`, the one with files and the one with their bytes.
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('no room', 'QuotaExceededError');
  });
  expect(await keepPages('nouveau', { ...noPages(), pages: [photo('1')] })).toBe(false);
  full.mockRestore();
});

it.each<[string, (string | undefined)[], boolean]>([
  ['never tried, or by an older app', [undefined, undefined], true],
  ['all are in a hand-in, also where others have come since', ['/1.jpg'], false],
  ['one was added after the try that came', ['/1.jpg', undefined], true],
  ['the one that was added came no further than the storage', ['/1.jpg', '/2.jpg'], true],
])('knows whether pages of a form wait: %s', (_how, addresses, waits) => {
  expect(isWaiting({ name: 'nouveau', id: 'a', addresses }, ['/0.jpg', '/1.jpg'])).toBe(waits);
});
