/*
 * Drives suivreDonnees without React, on a fake clock, with bare event targets as window and
 * document. Each test opens screens through ouvrir, whose loads hang until the test settles them,
 * then fires events or moves the clock. It compares what was shown, or how many loads were begun.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

let page: EventTarget & { visibilityState: string };
/**
 * Only a type, which loads nothing: the module itself has to be imported after the globals are
 * stubbed.
 */
let donnees: typeof import('./use-donnees');
let liberer: (() => void)[] = [];

beforeEach(async () => {
  vi.useFakeTimers();
  page = Object.assign(new EventTarget(), { visibilityState: 'visible' });
  vi.stubGlobal('document', page);
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal(
    'WebSocket',
    class {
      close() {}
    },
  ); // the feed never opens
  vi.resetModules(); // the shared cache attaches itself to the window
  donnees = await import('./use-donnees');
});
afterEach(() => {
  // Closed while the clock is still fake, since closing clears a timer that was set on it.
  for (const fin of liberer) fin();
  liberer = [];
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A screen whose loads are answered by hand, in any order. */
function ouvrir(...tables: string[]) {
  const chargements: { repondre: (texte: string) => void; echouer: () => void }[] = [];
  // An answer is kept bare, a failure as a pair with the data still held: [null, 'erreur'] means
  // that nothing had been read before.
  const vus: unknown[] = [];
  const ecran = donnees.suivreDonnees<string>(
    tables,
    () => new Promise((resolve, reject) => chargements.push({ repondre: resolve, echouer: () => reject(new Error()) })),
    ({ donnees: lues, erreur }) => vus.push(erreur ? [lues, 'erreur'] : lues),
  );
  liberer.push(ecran.fermer);
  return { ...ecran, chargements, vus };
}
const dire = (type: string, detail?: object) => window.dispatchEvent(new CustomEvent(type, { detail }));
const attendre = (ms: number) => vi.advanceTimersByTimeAsync(ms);

// Load 1 comes from the opening, load 2 from recharger. If 2 answers first, 1 is older and
// dropped; if 2 fails, 1 still counts. A change by anticiper takes number 3, so both answers come
// too late.
it.each<[string, (n: ReturnType<typeof ouvrir>) => void, unknown[]]>([
  ['shows each answer', ({ chargements: [a, b] }) => (a!.repondre('1'), b!.repondre('2')), ['1', '2']],
  ['drops the late answer of an older load', ({ chargements: [a, b] }) => (b!.repondre('2'), a!.repondre('1')), ['2']],
  ['drops the late failure too', ({ chargements: [a, b] }) => (b!.repondre('2'), a!.echouer()), ['2']],
  [
    'takes the late answer of an older load when the newer one has failed',
    ({ chargements: [a, b] }) => (b!.echouer(), a!.repondre('1')),
    [[null, 'erreur'], '1'],
  ],
  [
    'keeps the data when a load fails',
    ({ chargements: [a, b] }) => (a!.repondre('1'), b!.echouer()),
    ['1', ['1', 'erreur']],
  ],
  [
    'keeps a change that is being saved, whatever was read before it',
    (n) => (n.chargements[0]!.repondre('1'), n.anticiper('2'), n.chargements[1]!.repondre('1')),
    ['2'],
  ],
  ['says that nothing could be read', ({ chargements: [a] }) => a!.echouer(), [[null, 'erreur']]],
  ['shows nothing once another child is chosen', (n) => (n.fermer(), n.chargements[0]!.repondre('1')), []],
])('%s', async (_cas, jouer, attendu) => {
  const ecran = ouvrir('courses');
  ecran.recharger();
  await attendre(0);
  jouer(ecran);
  await attendre(0);
  expect(ecran.vus).toEqual(attendu);
});

// Loads begun by the screens of courses, of payments and of no table. Each starts at 1 by opening,
// so 2 means one more load, even where two events come together.
it.each<[string, () => void, number[]]>([
  ['a write', () => dire('data-mutated', { table: 'courses' }), [2, 1, 2]],
  ['a write of a table without cached values', () => dire('data-mutated', { table: 'parent_add_requests' }), [1, 1, 2]],
  ['a function that may have changed anything', () => dire('data-mutated', { table: '*' }), [2, 2, 2]],
  ['a late answer of the backend', () => dire('data-refreshed', { key: 'courses:1' }), [2, 1, 2]],
  ['the return to the app', () => (page.dispatchEvent(new Event('visibilitychange')), dire('focus')), [2, 2, 2]],
  ['the return of the network', () => (dire('online'), dire('focus')), [2, 2, 2]],
])('%s causes one load of each screen that it concerns', async (_cas, evenement, attendu) => {
  const ecrans = [ouvrir('courses'), ouvrir('payments'), ouvrir()];
  // Far below the period of 180 s, so no load counted here comes from the timer.
  await attendre(5_000);
  evenement();
  await attendre(5_000);
  expect(ecrans.map(({ chargements }) => chargements.length)).toEqual(attendu);
});

it('reads every three minutes, but not while nobody looks', async () => {
  const { chargements } = ouvrir(); // while the feed of a table is down, it would be read more often
  await attendre(donnees.PERIODE_DONNEES);
  expect(chargements).toHaveLength(2);
  // From here neither the write nor the next period may add a load: the timer only sets itself
  // again while the page is hidden.
  page.visibilityState = 'hidden';
  dire('data-mutated', { table: 'courses' });
  await attendre(donnees.PERIODE_DONNEES);
  expect(chargements).toHaveLength(2);
});
