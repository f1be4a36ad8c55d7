import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { estPanneReseau } from '../client/network-failure';
import { runTrial } from '../../../testing/outbox-trial';
import { createPhone, type Page, type Phone } from '../../../testing/simulated-phone';

const PASSWORD = 'nuvrel-demo';
const STUDENT = 'eleve@nuvrel.test';
const HOUR = 3_600_000;

let phone: Phone;
beforeAll(async () => {
  phone = await createPhone();
}, 60_000);
afterAll(() => phone.end());

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  vi.restoreAllMocks();
  phone.setNetwork('good');
  await phone.fault(null);
  phone.wipe();
});

/** Opens the app as its root does: who uses it, and the sending of what waits. */
async function launch(email?: string) {
  const page = await phone.openPage();
  const signIn = await page.run(async (app) => {
    const created = app.createSignIn(app.setDedupeOwner);
    created.start();
    if (email) await created.login(email, PASSWORD);
    app.bootOfflineSync();
    return created;
  });
  return Object.assign(page, { signIn, user: () => signIn.getState().user?.email });
}

const threads = (page: Page) =>
  page.run(async ({ backendClient }) => {
    const { data, error } = await backendClient.from('support_threads').select('id, subject').order('created_at');
    return error ? error.message : data.map((row) => row.subject);
  });

const write = (page: Page, subject: string) =>
  page.run(async ({ backendClient, storedUserId }) =>
    backendClient.from('support_threads').insert({ student_id: storedUserId(), subject }),
  );

const sql = (text: string, params: unknown[]) => phone.backend.db.full((tx) => tx.query(text, params));
const countOf = async (subject: string) =>
  (await sql('select id from support_threads where subject = $1', [subject])).length;

it('keeps what is written without network over a restart and sends it once', async () => {
  const evening = await launch(STUDENT);
  const known = await threads(evening);
  expect(known).toContain('Problème de connexion');

  phone.setNetwork('none');
  expect(await threads(evening)).toEqual(known);
  expect(await write(evening, 'Écrit dans le métro')).toMatchObject({ error: null });
  evening.close();

  const later = await launch();
  expect(later.user()).toBe(STUDENT);
  expect(await threads(later)).toEqual([...known, 'Écrit dans le métro']);
  expect(await countOf('Écrit dans le métro')).toBe(0);

  phone.setNetwork('good');
  await phone.time.pass(5_000);
  expect(await countOf('Écrit dans le métro')).toBe(1);
  expect(await threads(later)).toEqual([...known, 'Écrit dans le métro']);
});

it('has no copy for a read on which a write depends', async () => {
  const page = await launch(STUDENT);
  await threads(page);
  phone.setNetwork('none');
  const { error } = await page.run(async ({ backendClient, lectureImmediate }) =>
    lectureImmediate(backendClient.from('support_threads').select('id, subject').order('created_at')),
  );
  expect(estPanneReseau(error?.message)).toBe(true);
});

describe('the next morning', () => {
  it.each([
    ['without network', () => phone.setNetwork('none')],
    ['with a network that swallows everything', () => phone.setNetwork('dead')],
    ['with a very slow network', () => phone.setNetwork('slow')],
    ['with a backend that cuts every connection', () => phone.fault({ match: '.', times: 99, drop: 'before' })],
    ['with a backend out of order', () => phone.fault({ match: '.', times: 99, status: 503 })],
  ])('%s, the user and the data are there within 2.5 s, and fresh later without a sign-in', async (name, trouble) => {
    const evening = await launch(STUDENT);
    const known = await threads(evening);
    evening.close();
    await phone.time.pass(14 * HOUR);
    const news = `Pendant la nuit, ${name}`;
    const student = `select student_id, $1 from support_threads where subject = 'Problème de connexion'`;
    await sql(`insert into support_threads (student_id, subject) ${student}`, [news]);

    await trouble();
    const opened = phone.time.now;
    const morning = await launch();
    expect(morning.user()).toBe(STUDENT);
    expect(await threads(morning)).toEqual(known);
    expect(await threads(morning)).toEqual(known); // one read after another: they don't each wait
    expect(phone.time.now - opened).toBeLessThanOrEqual(2_500);

    phone.setNetwork('good');
    await phone.fault(null);
    await phone.time.pass(60_000);
    expect(await threads(morning)).toEqual([...known, news]);
    expect(morning.user()).toBe(STUDENT);
  });

  it('shows the lessons, children and notifications of yesterday, and those of today once the network is back', async () => {
    const all = (page: Page) =>
      page.run(async (app) => {
        const parent = app.storedUserId()!;
        const children = await app.fetchMyChildrenOrThrow(parent);
        const now = new Date().toISOString().slice(0, 10);
        const lessons = await app.getCoursesInRangeOrThrow(`${now}T00:00:00Z`, `${now}T23:59:59Z`, children[0]!.id);
        const notifications = await app.fetchUserNotificationsOrThrow(parent);
        return [children[0]!.lastName, lessons[0]!.note, notifications[0]!.title];
      });
    const evening = await launch('parent@nuvrel.test');
    const yesterday = await all(evening);
    evening.close();
    await phone.time.pass(5 * HOUR);
    const today = ['Matin', 'Matin', 'Matin'];
    await sql(
      `with a as (update profiles set last_name = $1), b as (update courses set note = $1)
               update notifications set title = $1`,
      ['Matin'],
    );

    phone.setNetwork('none');
    const morning = await launch();
    expect(await all(morning)).toEqual(yesterday);
    phone.setNetwork('good');
    expect(await all(morning)).toEqual(today);
  });

  it('tells the screens when a late answer says more than the copy they show', async () => {
    const evening = await launch(STUDENT);
    const homeworks = (page: Page) =>
      page.run(async ({ backendClient }) => backendClient.from('book_homeworks').select('id, title'));
    await threads(evening);
    await homeworks(evening);
    evening.close();
    await sql(`update support_threads set subject = subject || ' !' where subject = 'Problème de connexion'`, []);
    await sql(`update book_homeworks set title = title || ' !'`, []);

    phone.setNetwork('slow');
    const morning = await launch();
    const told = vi.fn();
    await morning.run(async () =>
      window.addEventListener('data-mutated', (event) => told((event as CustomEvent).detail.table)),
    );
    await homeworks(morning);
    expect(await threads(morning)).toContain('Problème de connexion');
    await phone.time.pass(10_000);
    expect(told.mock.calls.flat().sort()).toEqual(['book_homeworks', 'support_threads']);
    await sql(`update support_threads set subject = rtrim(subject, ' !')`, []);
  });
});

describe('a write', () => {
  it('that was sent shows in what is read without network afterwards, unless it changed nothing', async () => {
    const page = await launch(STUDENT);
    const unread = () =>
      page.run(async ({ backendClient }) => {
        const { data } = await backendClient.from('support_threads').select('id, unread_for_student, status').limit(1);
        return data![0]!;
      });
    const before = await unread();
    const change = (status: string) =>
      page.run(async ({ backendClient }) =>
        backendClient
          .from('support_threads')
          .update({ unread_for_student: !before.unread_for_student })
          .eq('id', before.id)
          .eq('status', status),
      );
    for (const [status, expected] of [
      ['closed', before.unread_for_student],
      [before.status, !before.unread_for_student],
    ]) {
      await change(status);
      phone.setNetwork('none');
      expect((await unread()).unread_for_student).toBe(expected);
      phone.setNetwork('good');
    }
  });

  it('whose answer is lost is accepted and stands on the backend once', async () => {
    const page = await launch(STUDENT);
    await phone.fault({ match: 'POST /rest', times: 1, drop: 'after' });
    expect(await write(page, 'Réponse perdue')).toMatchObject({ error: null });
    expect(await threads(page)).toContain('Réponse perdue');
    await phone.time.pass(60_000);
    expect(await countOf('Réponse perdue')).toBe(1);
    expect(page.told).toEqual([]);
  });

  describe('that must be true now', () => {
    const id = '00000000-0000-4000-8000-0000000000f1';
    const backend = () => phone.backend;
    /** As web views do with a request whose connection was cut after it had arrived. */
    const sentTwice = (method: string) => {
      const handle = backend().handle.bind(backend());
      const spy = vi.spyOn(backend(), 'handle').mockImplementation(async (request) => {
        if (request.method !== method) return handle(request);
        spy.mockImplementation(handle);
        await handle(request.clone());
        return handle(request);
      });
    };
    const lost = (method: string, times = 1) => phone.fault({ match: `^${method} /rest`, times, drop: 'after' });
    const cut = (method: string) => phone.fault({ match: `^${method} /rest`, times: 1, drop: 'before' });

    it.each<[string, () => unknown, 'insert' | 'update' | 'delete', object]>([
      ['arrived, its answer lost', () => lost('POST'), 'insert', { data: [{ id }], saved: 1 }],
      ['arrived, sent again by the web view', () => sentTwice('POST'), 'insert', { data: [{ id }], saved: 1 }],
      ['never arrived', () => cut('POST'), 'insert', { data: null, saved: 0 }],
      ['arrived, its answer lost', () => lost('PATCH'), 'update', { data: [{ id }], saved: 1 }],
      ['arrived, sent again by the web view', () => sentTwice('PATCH'), 'update', { data: [{ id }], saved: 1 }],
      ['never arrived', () => cut('PATCH'), 'update', { data: null, saved: 0 }],
      ['arrived, its answer lost', () => lost('DELETE'), 'delete', { data: [{ id }], saved: 0 }],
      ['arrived, sent again by the web view', () => sentTwice('DELETE'), 'delete', { data: [{ id }], saved: 0 }],
    ])('%s: the caller of the %3$s learns the truth', async (_case, trouble, kind, expected) => {
      await sql('delete from support_threads where id = $1', [id]);
      if (kind !== 'insert') await sql(`insert into support_threads (id, subject) values ($1, 'avant')`, [id]);
      const page = await launch('admin@nuvrel.test');
      const mutated = vi.fn();
      await page.run(async () => window.addEventListener('data-mutated', mutated));
      await trouble();
      const { data, error } = await page.run(async ({ backendClient, ecritureImmediate }) => {
        const table = backendClient.from('support_threads');
        const change = {
          insert: () => table.insert({ id, subject: 'après' }),
          update: () => table.update({ subject: 'après' }).eq('id', id).eq('subject', 'avant'),
          delete: () => table.delete().eq('id', id).eq('subject', 'avant'),
        };
        return ecritureImmediate(change[kind]().select('id'));
      });
      const saved = await countOf('après');
      expect({ data, saved }).toEqual(expected);
      expect(estPanneReseau(error?.message)).toBe(data === null);
      expect(mutated).toHaveBeenCalledTimes(data ? 1 : 0);
    });
  });

  it('with the id of a form is saved once, however often it is sent, but never over the row of somebody else', async () => {
    const page = await launch(STUDENT);
    const insert = (id: string) =>
      page.run(async ({ backendClient, storedUserId }) =>
        backendClient.from('support_threads').insert({ id, student_id: storedUserId(), subject: 'Un formulaire' }),
      );
    const [other] = await sql(`insert into support_threads (subject) values ('À un autre') returning id`, []);
    const own = '00000000-0000-4000-8000-0000000000f2';
    const errors = [await insert(own), await insert(own), await insert(String(other!.id))].map(
      ({ error }) => error?.code,
    );
    expect(errors).toEqual([undefined, undefined, '23505']);
    expect(await countOf('Un formulaire')).toBe(1);
  });

  it('that could happen twice, or must be true now, fails without an answer and is not kept', async () => {
    const page = await launch(STUDENT);
    const sent = vi.spyOn(phone.backend, 'handle');
    await phone.fault({ match: 'POST /rest', times: 1, drop: 'after' });
    const call = await page.run(async ({ backendClient }) =>
      backendClient.rpc('enregistrer_appareil_push', { p_jeton: 'jeton' }),
    );
    await phone.fault({ match: 'PATCH /rest', times: 1, drop: 'before' });
    const now = await page.run(async ({ backendClient, ecritureImmediate }) =>
      ecritureImmediate(backendClient.from('support_threads').update({ unread_for_student: false }).neq('subject', '')),
    );
    expect([call, now].map(({ error }) => estPanneReseau(error?.message))).toEqual([true, true]);
    expect(await page.run(({ readOutbox }) => readOutbox())).toEqual([]);
    expect(sent.mock.calls.some(([request]) => request.headers.has('x-ecriture-immediate'))).toBe(false);
  });

  it('is sent or kept before its caller gives up, also behind another of the same row', async () => {
    const page = await launch('admin@nuvrel.test');
    phone.setNetwork('dead');
    const started = phone.time.now;
    const results = await page.run(async ({ backendClient }) =>
      Promise.all(
        ['a', 'b', 'c'].map((priority) =>
          backendClient.from('support_threads').update({ priority }).eq('subject', 'Problème de connexion'),
        ),
      ),
    );
    expect(results.map(({ error }) => error)).toEqual([null, null, null]);
    expect(phone.time.now - started).toBeLessThan(15_000);
  });

  it('that the phone has no room for fails', async () => {
    const page = await launch(STUDENT);
    phone.setNetwork('none');
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    const { error } = await write(page, 'Sans place');
    expect(estPanneReseau(error?.message)).toBe(true);
  });

  it('gives way, field by field, to what somebody else has saved since, and the user hears of it', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await page.run(async ({ backendClient }) => {
      const { data } = await backendClient.from('support_threads').select().limit(1).single();
      return data.id as string;
    });
    phone.setNetwork('none');
    await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').update({ priority: 'mine', category_other: 'mine' }).eq('id', id),
    );
    await sql(`update support_threads set priority = 'theirs' where id = $1`, [id]);
    page.hears = false; // the interface doesn't stand yet
    phone.setNetwork('good');
    await phone.time.pass(5_000);
    page.hears = true;
    await phone.time.pass(120_000);

    const [row] = await sql('select priority, category_other from support_threads where id = $1', [id]);
    expect(row).toEqual({ priority: 'theirs', category_other: 'mine' });
    const conflicts = [{ field: 'priority', mine: 'mine', theirs: 'theirs', base: null }];
    expect(page.told).toMatchObject([{ rowId: id, status: 'conflict', conflicts }]);
  });

  it('stays with its user when somebody else signs in on the phone', async () => {
    const first = await launch(STUDENT);
    await threads(first);
    phone.setNetwork('none');
    await write(first, 'Pour plus tard');
    await first.run(() => first.signIn.logout());
    expect(first.user()).toBeUndefined();
    phone.setNetwork('good');
    await first.run(() => first.signIn.login('adulte@nuvrel.test', PASSWORD));
    await phone.time.pass(60_000);
    expect(await threads(first)).not.toContain('Pour plus tard');
    expect(await countOf('Pour plus tard')).toBe(0);

    await first.run(() => first.signIn.logout());
    await first.run(() => first.signIn.login(STUDENT, PASSWORD));
    await phone.time.pass(60_000);
    expect(await countOf('Pour plus tard')).toBe(1);
  });
});

it.each([1, 2, 3, 4, 5, 6])('loses and doubles nothing in random use (seed %i)', async (seed) => {
  const { lost, doubled, log } = await runTrial(phone, seed);
  expect({ lost, doubled }, log.join('\n')).toEqual({ lost: [], doubled: [] });
});
