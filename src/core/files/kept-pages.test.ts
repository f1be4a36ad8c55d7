import 'fake-indexeddb/auto';
import { expect, it, vi } from 'vitest';
import { WORK, workStore } from '../offline/work-store';
import { hasArrived, type KeptForm, keepPages, noPages, readKeptForms, readKeptPages } from './kept-pages';
import { addressOf, noteArrival } from './upload';

let user = '';
vi.stubGlobal('localStorage', {
  getItem: () => JSON.stringify({ access_token: 'a', refresh_token: 'r', user: { id: user } }),
});

const photo = (name: string) => new File([name], name, { type: 'image/jpeg' });
const waiting = async () => [...(await readKeptForms()).keys()];

it('shows each user of a device the forms whose own pages wait, also those that an older app has kept', async () => {
  const former = await workStore('nuvrel-pages')();
  await former.put(WORK, { pages: [new Blob()] }, ['karim', 'nouveau']);
  await former.put(WORK, { pages: [] }, ['karim', 'left']);

  user = 'adam';
  const stored = photo('1');
  noteArrival(stored, '/1.jpg');
  expect(await keepPages('nouveau', { ...noPages(), pages: [stored, photo('2')] })).toBe(true);
  expect(await keepPages('given up', { ...noPages(), pages: [photo('3')] })).toBe(true);
  void keepPages('given up', null);
  expect(await waiting()).toEqual(['nouveau']);
  user = 'adam2';
  expect(await waiting()).toEqual([]);
  user = 'karim';
  expect(await waiting()).toEqual(['nouveau']);
  await keepPages('nouveau', null);

  user = 'adam';
  const { pages } = (await readKeptPages('nouveau'))!;
  expect(await Promise.all(pages.map((page) => page.text()))).toEqual(['1', '2']);
  expect(pages.map(addressOf), 'what is stored isn’t sent again').toEqual(['/1.jpg', undefined]);
});

it('says so when the device can’t keep pages', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('no room', 'QuotaExceededError');
  });
  expect(await keepPages('nouveau', { ...noPages(), pages: [photo('1')] })).toBe(false);
  full.mockRestore();
});

const TRIED = '2027-01-04T18:00:00Z';

it.each<[string, string | null, KeptForm['addresses'], boolean]>([
  ['never tried', null, undefined, false],
  ['tried, and come by its time', TRIED, undefined, true],
  ['tried, and not come', '2027-01-04T18:05:00Z', undefined, false],
  ['all its pages are there, also where others have come since', '2027-01-04T17:00:00Z', ['/1.jpg'], true],
  ['a page was added after the try that came', TRIED, ['/1.jpg', undefined], false],
  ['the page that was added came no further than the storage', TRIED, ['/1.jpg', '/2.jpg'], false],
])('knows whether a form has arrived: %s', (_how, at, addresses, known) => {
  expect(hasArrived({ id: 'a', at, addresses }, ['b', '2027-01-04T18:00:00+00:00', '/1.jpg'])).toBe(known);
});
