/*
 * Checks the shared cache by what its callers can see: the answers of dedupeFetch, the events on
 * window and the text left in storage. A start of the app is imitated by loading the modules
 * afresh over the same disque, so what lived in memory is gone and only the kept copies remain.
 * The clock is a fake one that moves when a test moves it, which lets waits of hours pass at once.
 * Each start replaces cache and setDedupeOwner, so a test has to go through these variables after
 * it.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';

type Cache = typeof import('./query-cache');

const MINUTE = 60_000;
const HEURE = 60 * MINUTE;
const JOUR = 24 * HEURE;

/** What the device keeps from one start to the next. */
let disque: Record<string, string>;
let evenements: { type: string; key: string; reason?: string }[];
let cache: Cache;
let setDedupeOwner: typeof import('./owner').setDedupeOwner;

/** The page is loaded afresh; the device keeps its storage. */
async function demarrer(utilisateur: string | null): Promise<void> {
  const fenetre = new EventTarget();
  evenements = [];
  for (const type of ['data-refreshed', 'data-load-failed']) {
    fenetre.addEventListener(type, (e) => evenements.push({ type, ...(e as CustomEvent).detail }));
  }
  // The methods sit on the prototype and the entries come from the proxy's traps, so
  // Object.keys(localStorage) lists the stored keys alone, which a search by prefix needs.
  const stockage = Object.create({
    getItem: (cle: string) => (Object.hasOwn(disque, cle) ? disque[cle] : null),
    setItem: (cle: string, texte: string) => (disque[cle] = texte),
    removeItem: (cle: string) => delete disque[cle],
  });
  vi.stubGlobal('window', fenetre);
  vi.stubGlobal('document', { visibilityState: 'visible' });
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('localStorage', new Proxy(stockage, { ownKeys: () => Object.keys(disque), getOwnPropertyDescriptor }));
  // Without the reset, import would give back the modules already loaded, memory included. The
  // globals are stubbed before it because device-copies looks through the kept copies while it
  // loads.
  vi.resetModules();
  cache = await import('./query-cache');
  ({ setDedupeOwner } = await import('./owner'));
  setDedupeOwner(utilisateur);
}
/**
 * Object.keys asks a proxy for the descriptor of each key and leaves out those without one. It
 * must say configurable, since a proxy may not report a fixed property that its target lacks.
 */
const getOwnPropertyDescriptor = () => ({ enumerable: true, configurable: true });

const ecrire = (table: string) =>
  window.dispatchEvent(new CustomEvent('data-mutated', { detail: { table, rpc: null } }));
/**
 * The async variant also lets promise callbacks run between timers, so a wait of 0 is enough for a
 * background load to finish.
 */
const attendre = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const jamais = () => new Promise<never>(() => {});
const panne = () => Promise.reject(new TypeError('Failed to fetch'));

beforeEach(async () => {
  vi.useFakeTimers({ now: Date.parse('2025-12-12T18:00Z') });
  for (const niveau of ['info', 'warn', 'error'] as const) vi.spyOn(console, niveau).mockImplementation(() => {});
  // Only here is the device emptied; a further demarrer inside a test finds what the earlier start
  // kept.
  disque = {};
  await demarrer('amina');
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

describe('one read for everybody', () => {
  it('shares a running load, reuses its answer, then serves it while a new one is fetched', async () => {
    let n = 0;
    // Each run gives the next number, so an answer tells which load it came from.
    const load = vi.fn(async () => [(n += 1)]);
    expect(await Promise.all([cache.dedupeFetch('books:all', load), cache.dedupeFetch('books:all', load)])).toEqual([
      [1],
      [1],
    ]);
    await attendre(5_000);
    expect(await cache.dedupeFetch('books:all', load)).toEqual([1]);
    expect(load).toHaveBeenCalledTimes(1);
    await attendre(5_000);
    expect(await cache.dedupeFetch('books:all', load)).toEqual([1]); // at once; the new answer comes behind it
    await attendre(0);
    expect(load).toHaveBeenCalledTimes(2);
    expect(evenements).toEqual([{ type: 'data-refreshed', key: 'books:all', reason: 'background' }]);
  });

  it.each([
    ['goes on', async () => {}],
    ['starts anew', () => demarrer('amina')],
  ])('reads at once what is from before the clock was set back, when the app %s', async (_cas, continuer) => {
    await cache.dedupeFetch('courses:1', async () => ['avant']);
    // The stored answer now has an age of minus one hour, which is below any limit of freshness; a
    // plain comparison would go on serving it.
    vi.setSystemTime(Date.now() - HEURE);
    await continuer();
    expect(await cache.dedupeFetch('courses:1', async () => ['depuis'])).toEqual(['depuis']);
  });

  it('keeps heavy lists for 90 s, and does not keep an empty one', async () => {
    const eleves = vi.fn(async () => ['Yanis']);
    const rien = vi.fn(async () => []);
    // The second round comes 80 s after the first: the students are still within their 90 s and
    // load once, the empty list loads twice.
    for (let i = 0; i < 2; i += 1) {
      await cache.dedupeFetch('students:t1', eleves);
      await cache.dedupeFetch('tracking:s1', rien);
      await attendre(80_000);
    }
    expect([eleves, rien].map((load) => load.mock.calls.length)).toEqual([1, 2]);
  });

  it('tells a failed read from an empty one, and tries three times more', async () => {
    const load = vi.fn(panne);
    await expect(cache.dedupeFetch('books:all', load)).rejects.toThrow('Failed to fetch');
    expect(await cache.dedupeFetch('tracking:s1', async () => [])).toEqual([]);
    load.mockClear();
    // The delays in load-retries are 10, 30 and 90 s, so the tries fall at 10, 40 and 130 s. The
    // checks come at 30, 120 and 720 s and count 1, 2 and 3, with no fourth.
    for (const [attente, essais] of [
      [30_000, 1],
      [90_000, 2],
      [10 * MINUTE, 3],
    ] as const) {
      await attendre(attente);
      expect(load).toHaveBeenCalledTimes(essais);
    }
    expect(evenements).toEqual([{ type: 'data-load-failed', key: 'books:all' }]);
    await cache.dedupeFetch('books:all', async () => ['Tome 1']);
    expect(evenements.at(-1)).toEqual({ type: 'data-refreshed', key: 'books:all', reason: 'recovered' });
  });
});

describe('writes', () => {
  it('drop the families of their table and are announced once for a burst', async () => {
    // The value is the time of its load, and the hour keeps it fresh throughout, so a different
    // value after 1.4 s means that the write dropped the old one.
    const lire = (key: string) => cache.dedupeFetch(key, async () => [Date.now()], HEURE);
    const cles = ['courses:range:1', 'sessions:1', 'support:unread:1'];
    const avant = await Promise.all(cles.map(lire));
    await attendre(1_000);
    for (let i = 0; i < 5; i += 1) ecrire('courses');
    ecrire('book_homeworks'); // feeds nothing here
    await attendre(400);
    const apres = await Promise.all(cles.map(lire));
    expect(apres.map((valeur, i) => valeur[0] === avant[i]![0])).toEqual([false, false, true]);
    expect(evenements.map(({ key, reason }) => [key, reason])).toEqual([
      ['courses:', 'mutation'],
      ['sessions:', 'mutation'],
    ]);
  });

  it.each([
    ['a write', () => ecrire('courses')],
    ['another user', () => setDedupeOwner('bilal')],
  ])('a load overtaken by %s answers its caller and stores nothing', async (_cas, depasser) => {
    // The load has to start within the call of dedupeFetch itself: otherwise repondre would still
    // be the empty function below, and the old promise would never settle.
    let repondre = (_valeur: string[]) => {};
    const ancien = cache.dedupeFetch('courses:1', () => new Promise<string[]>((resolve) => (repondre = resolve)));
    depasser();
    repondre(['ancien']);
    expect(await ancien).toEqual(['ancien']);
    expect(await cache.dedupeFetch('courses:1', async () => ['nouveau'])).toEqual(['nouveau']);
    expect(JSON.stringify(disque)).not.toContain('ancien');
  });
});

describe('the next start', () => {
  beforeEach(async () => {
    await cache.dedupeFetch('courses:1', async () => ['hier']);
    await attendre(13 * HEURE);
  });

  it.each([
    ['the load fails', panne, 0],
    ['nobody answers', jamais, 2_500],
  ])('shows the value of yesterday when %s', async (_cas, load, delai) => {
    await demarrer('amina');
    const lu = vi.fn();
    void cache.dedupeFetch('courses:1', load).then(lu);
    // A stored value is held back for 2.5 s in favour of a fresh answer: nothing at 2,499 ms, the
    // old value at 2,500. A failed load doesn't wait for that.
    if (delai) await attendre(delai - 1);
    if (delai) expect(lu).not.toHaveBeenCalled();
    await attendre(1);
    expect(lu).toHaveBeenCalledWith(['hier']);
  });

  it('waits for a quick answer, and announces a late one that differs', async () => {
    await demarrer('amina');
    const apres = (ms: number, valeur: string) => () =>
      new Promise<string[]>((resolve) => setTimeout(() => resolve([valeur]), ms));
    const lent = cache.dedupeFetch('courses:1', apres(9_000, 'neuf'));
    await attendre(9_000);
    expect(await lent).toEqual(['hier']);
    expect(evenements).toEqual([{ type: 'data-refreshed', key: 'courses:1', reason: 'background' }]);

    // After an hour the kept value is old enough to wait for the load again. The answer takes 1 s,
    // within the 2.5 s, so the caller gets it directly and no event is due.
    await attendre(HEURE);
    const rapide = cache.dedupeFetch('courses:1', apres(1_000, 'plus neuf'));
    await attendre(1_000);
    expect(await rapide).toEqual(['plus neuf']);
    expect(evenements).toHaveLength(1);
  });

  it.each([
    ['another user', 'bilal', 0],
    ['nobody signed in', null, 0],
    ['a fortnight later', 'amina', 14 * JOUR],
    ['another version of the app', 'amina', 0, '9.9.9'],
  ])('drops it for %s', async (_cas, utilisateur, plusTard, version?: string) => {
    // doMock acts on later imports only, so it must come before demarrer. The owner mark then
    // reads "amina 9.9.9" and no longer matches the kept one.
    if (version) vi.doMock('../../../package.json', () => ({ version }));
    onTestFinished(() => void vi.doUnmock('../../../package.json'));
    await attendre(plusTard);
    await demarrer(utilisateur);
    // A failing load brings any surviving copy to light, because it would be given instead of the
    // error.
    await expect(cache.dedupeFetch('courses:1', panne)).rejects.toThrow('Failed to fetch');
    expect(JSON.stringify(disque)).not.toContain('hier');
  });

  it('has for want of an answer what a change had made old as the phone ended the app, and only then', async () => {
    await cache.dedupeFetch('students:children', async () => ['Adam']);
    ecrire('sessions');
    // During the run that saw the change, readCopy refuses an outdated copy. That mark lives in
    // memory, so the next start may fall back on it.
    await expect(cache.dedupeFetch('students:children', panne)).rejects.toThrow();
    await demarrer('amina');
    expect(await cache.dedupeFetch('students:children', panne)).toEqual(['Adam']);
    await demarrer('amina');
    expect(await cache.dedupeFetch('students:children', async () => ['Lina'])).toEqual(['Lina']);
  });

  it('drops it when the backend has answered that there is nothing', async () => {
    await demarrer('amina');
    expect(await cache.dedupeFetch('courses:1', async () => [])).toEqual([]);
    await attendre(2_000);
    await expect(cache.dedupeFetch('courses:1', panne)).rejects.toThrow('Failed to fetch');
  });

  it('leaves room for the session in local storage', async () => {
    for (let i = 0; i < 10; i += 1) await cache.dedupeFetch(`tracking:${i}`, async () => ['x'.repeat(400_000)]);
    // As JSON each list has 400,004 characters. Five make 2,000,020, just over the 2,000,000
    // allowed, so four stay at most; the margin covers times and owner.
    const total = Object.values(disque).reduce((somme, texte) => somme + texte.length, 0);
    expect(total).toBeLessThan(2_100_000);
    await demarrer('amina');
    expect(await cache.dedupeFetch('tracking:9', panne)).toHaveLength(1); // the latest are kept
  });

  it('has what somebody has begun to write, whatever was read meanwhile and whoever was there', async () => {
    const texte = { note: 'Lit jusqu’au verset 12' };
    const avant = await import('../client/kept-drafts');
    avant.keepDraft(avant.draftKey('confirmation:1', 'amina'), texte);
    // These reads overflow the room for copies, and the starts below change the owner, which
    // clears them; the draft must outlast both.
    for (let i = 0; i < 6; i += 1) await cache.dedupeFetch(`courses:${i}`, async () => ['x'.repeat(400_000)]);
    await demarrer(null);
    await demarrer('bilal');
    await demarrer('amina');
    const { draftKey, readDraft } = await import('../client/kept-drafts');
    expect(['amina', 'bilal'].map((qui) => readDraft(draftKey('confirmation:1', qui)))).toEqual([texte, null]);
  });
});
