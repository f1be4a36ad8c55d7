/*
 * Runs the change feed end to end in one process: a write to the test backend's database travels
 * through an in-memory web socket to the realtime code, and the tests count the reloads that
 * follow. They share one device, one simulated page and the state of the realtime module, so they
 * run in the order written. Timers and dates are faked, hence nothing timed moves until a test
 * advances the clock. The modules under test are imported inside the tests, after beforeAll has
 * set the globals.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import type { Backend, FeedSocket } from '../../../backend/server/backend';
import { openTestDevice } from '../../../testing/test-device';

/**
 * Sockets add themselves when constructed and are not taken out, so a test cuts the connection by
 * closing them all; close ignores those already closed.
 */
const ouverts = new Set<{ close: () => void }>();

/** A web socket whose other end is the change feed itself. */
function socketVers(backend: Backend) {
  return class {
    readyState = 0;
    onopen = () => {};
    onmessage = (_message: { data: unknown }) => {};
    onclose = (_fin: object) => {};
    #ecoutes = new Map<string, (data?: unknown) => void>();
    constructor() {
      ouverts.add(this);
      backend.connect({
        // Delivered in a later task, and only when the fake clock moves. onmessage is looked up at
        // that moment, so a handler set after construction is found.
        send: (data: string) => setTimeout(() => this.onmessage({ data })),
        close: () => this.close(),
        on: (type: string, entendre: (data?: unknown) => void) => this.#ecoutes.set(type, entendre),
      } as FeedSocket);
      // The client can set onopen only once the constructor has returned, so opening waits for a
      // timer.
      setTimeout(() => {
        this.readyState = 1;
        this.onopen();
      });
    }
    send(data: unknown) {
      this.#ecoutes.get('message')?.(data);
    }
    close() {
      // Both ends can call close, and the callbacks below may call it again. Since state 3 is set
      // before they run, such a nested call ends here.
      if (this.readyState === 3) return;
      this.readyState = 3;
      this.#ecoutes.get('close')?.();
      this.onclose({ code: 1000 });
    }
  };
}

const page = Object.assign(new EventTarget(), { visibilityState: 'visible' });
const attendre = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const montrer = (visibilityState: 'visible' | 'hidden') => {
  // The state comes first, because listeners read it while the event is being dispatched.
  page.visibilityState = visibilityState;
  page.dispatchEvent(new Event('visibilitychange'));
};
let device: Awaited<ReturnType<typeof openTestDevice>>;

beforeAll(async () => {
  device = await openTestDevice();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('document', page);
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('WebSocket', socketVers(device.backend));
  for (const niveau of ['info', 'warn'] as const) vi.spyOn(console, niveau).mockImplementation(() => {});
  // Faked after the device has been opened in real time. Only these functions are replaced;
  // setImmediate and the like stay real, so input and output can finish while the clock stands.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
});
afterAll(async () => {
  vi.useRealTimers();
  await device.backend.close();
});

/**
 * Writes one after the other, so a burst is several changes. The counter makes each note differ
 * even when the fake clock has not moved.
 */
async function changerUnCours(fois: number): Promise<void> {
  for (let i = 0; i < fois; i += 1) {
    await device.backend.db.full((tx) =>
      tx.query('update courses set note = $1 where id = $2', [`${Date.now()} ${i}`, DEMO.coursImminent]),
    );
  }
}

it('reloads each watching screen once for a burst of changes, and none while the page is hidden', async () => {
  const { dedupeFetch } = await import('../cache/query-cache');
  const { getRealtimeState } = await import('./realtime-manager');
  const { suivreTables } = await import('./follow-tables');
  await device.signIn('prof@nuvrel.test');

  const lecture = vi.fn(async () => [Date.now()]);
  const ecran = (tables: string[]) => {
    // Both lesson screens load under the same key, so one call of lecture can serve them together.
    const reload = vi.fn(() => dedupeFetch('courses:écran', lecture));
    return { reload, fermer: suivreTables(tables, () => ({ reload, invalidateKeys: [] })) };
  };
  const planning = ecran(['courses']);
  const validations = ecran(['courses', 'sessions']);
  const paiements = ecran(['payments']);
  const ferme = ecran(['courses']);
  ferme.fermer();
  const rechargements = () => [planning, validations, paiements, ferme].map(({ reload }) => reload.mock.calls.length);
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 5_000);

  await changerUnCours(5);
  // Each change restarts a wait of 1,500 ms, so five of them end in one reload; the rest of the
  // time is for delivery.
  await attendre(2_300);
  expect(rechargements()).toEqual([1, 1, 0, 0]);
  expect(lecture).toHaveBeenCalledTimes(1); // both show the same new answer

  montrer('hidden');
  await changerUnCours(1);
  await attendre(2_300);
  expect(rechargements()).toEqual([1, 1, 0, 0]);

  // The feed breaks off in the background. The screens don't wait for it on return, and it comes back by itself.
  for (const socket of ouverts) socket.close();
  expect(getRealtimeState()).toBe('error');
  montrer('visible');
  await attendre(100);
  // Returning reloads at once, without the 1,500 ms wait, and whatever the table: the payments
  // screen goes from 0 to 1 too.
  expect(rechargements()).toEqual([2, 2, 1, 0]);
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 5_000);
  await attendre(2_300);
  expect(rechargements()).toEqual([3, 3, 2, 0]); // what has changed before the feed listened again

  // What a screen was shown without network may be old.
  window.dispatchEvent(new Event('online'));
  // 'online' goes through the same 1,500 ms wait as a change, so 1,600 ms is just enough.
  await attendre(1_600);
  expect(rechargements()).toEqual([4, 4, 3, 0]);
});

it('hears for a screen that opened while the page was hidden, from the return on', async () => {
  const { getRealtimeState } = await import('./realtime-manager');
  const { suivreTables } = await import('./follow-tables');
  await device.signIn('prof@nuvrel.test');
  const reload = vi.fn();
  const ouvrir = (table: string) => suivreTables([table], () => ({ reload, invalidateKeys: [] }));
  montrer('visible');
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 5_000);
  montrer('hidden');
  ouvrir('books');
  await attendre(5_000);
  montrer('visible');
  await attendre(5_000);
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 5_000);
  // Drops the reloads caused by the return itself, so that only the next write counts.
  reload.mockClear();
  // Touches every book without altering a value; the feed still reports the rows, and the screen
  // reloads once.
  await device.backend.db.full((tx) => tx.query('update books set title = title'));
  await attendre(2_000);
  expect(reload).toHaveBeenCalledTimes(1);
});

it('misses nothing while the next channel is being set up, and listens to no table that nobody watches', async () => {
  const { getRealtimeState, subscribeRealtimeTables } = await import('./realtime-manager');
  const { backendClient } = await import('../backend-client');
  const canaux = vi.spyOn(backendClient, 'channel');
  const surCours = vi.fn();
  const surSalaire = vi.fn();
  subscribeRealtimeTables('library_folders', vi.fn())();
  const finir = [subscribeRealtimeTables('courses', surCours)];
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 5_000);
  await attendre(2_000);
  surCours.mockClear();

  finir.push(subscribeRealtimeTables('salary_periods', surSalaire));
  // A further table needs a new channel. The write below falls into the gap while that is pending
  // and must still reach surCours, once.
  await vi.waitFor(() => expect(getRealtimeState()).toBe('pending'), 5_000);
  await changerUnCours(1);
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 5_000);
  await attendre(1_000);
  // What came before the feed listened for a screen that has just opened, nobody has heard of.
  expect([surCours.mock.calls.length, surSalaire.mock.calls.length]).toEqual([1, 1]);
  const dernier = canaux.mock.results.at(-1)!.value as {
    bindings: { postgres_changes: { filter: { table: string } }[] };
  };
  const tables = dernier.bindings.postgres_changes.map(({ filter }) => filter.table);
  expect(tables).toEqual(expect.arrayContaining(['courses', 'salary_periods']));
  expect(tables).not.toContain('library_folders');
  finir.forEach((fin) => fin());
});

it('hears for a screen that opens after the clock was set back', async () => {
  const { subscribeRealtimeTables } = await import('./realtime-manager');
  await attendre(2_000);
  const surDossier = vi.fn();
  // One hour back: a wait measured by the difference of two Date.now() values would be negative
  // here.
  vi.setSystemTime(Date.now() - 3_600_000);
  const finir = subscribeRealtimeTables('library_folders', surDossier);
  await attendre(5_000);
  surDossier.mockClear();
  await device.backend.db.full((tx) => tx.query('update library_folders set id = id'));
  await attendre(2_000);
  expect(surDossier).toHaveBeenCalledTimes(1);
  finir();
});

it.each([
  ['eleve', ''],
  ['prof', ''],
  ['agent', ''],
  ['parent', ', also while the connection was cut'],
])('signs %s out as soon as the office has suspended the account%s', async (name, cut) => {
  const [{ createSignIn }, { accompany }, { storedUserId }] = await Promise.all([
    import('../auth/sign-in'),
    import('../auth/signed-in'),
    import('../client/stored-sign-in'),
  ]);
  const signIn = createSignIn(() => {});
  await signIn.login(`${name}@nuvrel.test`, 'nuvrel-demo');
  const user = signIn.getState().user!;
  const end = accompany(user, () => void signIn.refreshUser());
  const suspend = (status: string) =>
    device.backend.db.full((tx) => tx.query('update profiles set status = $1 where id = $2', [status, user.id]));
  await attendre(2_000);
  expect(storedUserId()).toBe(user.id);
  // `cut` is both the end of the test's name and the switch: only the parent's row closes the
  // sockets before the suspension is written.
  if (cut) for (const socket of ouverts) socket.close();
  await suspend('suspended');
  await vi.waitFor(() => expect(storedUserId()).toBe(null), 5_000);
  end();
  await suspend('active');
});

it('says at each beat that the feed is down, though its channel stands', async () => {
  const { getRealtimeState, subscribeRealtimeTables } = await import('./realtime-manager');
  const battement = vi.fn();
  window.addEventListener('app-heartbeat', battement);
  const finir = subscribeRealtimeTables('audit_log', vi.fn()); // not published
  await vi.waitFor(() => expect(getRealtimeState()).toBe('error'), 5_000);
  await attendre(45_000);
  expect(battement).toHaveBeenCalledTimes(1);
  finir();
  // Once nobody watches the unpublished table, the feed recovers by itself, though it may take a
  // while.
  await vi.waitFor(() => expect(getRealtimeState()).toBe('subscribed'), 60_000);
  window.removeEventListener('app-heartbeat', battement);
});
