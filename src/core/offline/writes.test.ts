/*
 * Drives the app's backend client on a simulated phone and compares three views of a write: what
 * the page shows, what the user is told, and what stands in the backend's tables. Callbacks given
 * to a page's run get the app's modules; the phone switches the network, injects faults and moves
 * the clock on, while sql looks at or changes the tables past the app, often in the part of
 * another user. The usual course is to write without network or with a fault, restore the network,
 * let time pass for the sending, then compare. Some tests put back the rows they changed, because
 * others look for them.
 */
import { randomUUID } from 'node:crypto';
import { describe, expect, it, vi } from 'vitest';
import { runTrial } from '../../../testing/outbox-trial/run-trial';
import { PASSWORD, phoneForTests } from '../../../testing/phone-for-tests';
import type { Page } from '../../../testing/simulated-phone';
import { estPanneReseau } from '../client/network-failure';

type App = typeof import('../../../testing/app');
type Client = App['backendClient'];

const STUDENT = 'eleve@nuvrel.test';
const HOUR = 3_600_000;
const { phone, launch, sql } = await phoneForTests();

/**
 * A failed read gives its message instead of the list, so a comparison that fails shows the
 * reason.
 */
const threads = (page: Page) =>
  page.run(async ({ backendClient }) => {
    const { data, error } = await backendClient.from('support_threads').select('id, subject').order('created_at');
    return error ? error.message : data.map((row) => row.subject);
  });

const write = (page: Page, subject: string) =>
  page.run(async ({ backendClient, storedUserId }) =>
    backendClient.from('support_threads').insert({ student_id: storedUserId(), subject }),
  );

/**
 * No order is asked for, so a test takes the id once and names the row by it from then on.
 */
const firstThread = (page: Page) =>
  page.run(async ({ backendClient }) => {
    const { data } = await backendClient.from('support_threads').select().limit(1).single();
    return data!.id;
  });

/**
 * Asks the table directly: copies on the device and writes that still wait are not counted, and a
 * write sent twice as two rows would give 2.
 */
const countOf = async (subject: string) =>
  (await sql('select id from support_threads where subject = $1', [subject])).length;

describe('a write', () => {
  it('that was sent shows in what is read without network afterwards, unless it changed nothing', async () => {
    const page = await launch(STUDENT);
    const unread = () =>
      page.run(async ({ backendClient }) => {
        const { data } = await backendClient.from('support_threads').select('id, unread_for_student, status').limit(1);
        return data![0]!;
      });
    const before = await unread();
    const change = (status: typeof before.status) =>
      page.run(async ({ backendClient }) =>
        backendClient
          .from('support_threads')
          .update({ unread_for_student: !before.unread_for_student })
          .eq('id', before.id)
          .eq('status', status),
      );
    // The filter on status decides whether the update finds its row. The first round counts on a
    // thread that is not closed: nothing matches, so an unread_for_student of true must still read
    // true. The second round names the real status, the row changes, and the copy must read false.
    for (const [status, expected] of [
      ['closed', before.unread_for_student],
      [before.status, !before.unread_for_student],
    ] as const) {
      await change(status);
      phone.setNetwork('none');
      expect((await unread()).unread_for_student).toBe(expected);
      // The next round's update has to reach the backend again; without network it would not be a
      // write that was sent.
      phone.setNetwork('good');
    }
  });

  it.each<[string, (client: Client, id: string) => PromiseLike<{ data: unknown }>]>([
    ['a list', (client) => client.from('support_threads').select('id, priority').eq('category', 'copies')],
    [
      'a row whose id is only named',
      (client, id) => client.from('support_threads').select('priority').eq('id', id).single(),
    ],
  ])('shows without network in %s, also where only its id was read back', async (_case, read) => {
    // Both cases run the same steps. In the second, the answer holds nothing but the priority, so
    // the row can be recognised only by the id in the filter.
    const page = await launch('admin@nuvrel.test');
    const id = randomUUID();
    const written = await page.run(async ({ backendClient }) => {
      // This read comes before the row exists. Whatever the device remembers of it must not hide
      // the insert that follows.
      await read(backendClient, id);
      const row = { id, subject: 'Copies', category: 'copies', priority: 'a' };
      await backendClient.from('support_threads').insert(row).select('id');
      const { data } = await read(backendClient, id);
      // Only the id comes back, so the new priority is not in the answer and the device has to
      // take it from the write itself.
      await backendClient.from('support_threads').update({ priority: 'b' }).eq('id', id).select('id');
      return data;
    });
    phone.setNetwork('none');
    const shown = await page.run(async ({ backendClient }) => (await read(backendClient, id)).data);
    // The expected answer is the one read after the insert with the priority exchanged: a list of
    // one row with 'a' becomes the same list with 'b', and the id and the shape stay as they were.
    expect(shown).toEqual(JSON.parse(JSON.stringify(written).replace('"a"', '"b"')));
    // The list case reads by category, so a row left behind would turn up in later reads of it.
    await sql('delete from support_threads where id = $1', [id]);
  });

  it('to a lesson shows without network in the lessons that a function gave', async () => {
    const page = await launch('prof@nuvrel.test');
    // Picks a scheduled lesson from a session of the teacher who is signed in above, and moves it
    // to an hour ago.
    const [lesson] = await sql<{ id: string }>(`update courses set course_date = now() - interval '1 hour'
      where id = (select c.id from courses c join sessions s on s.id = session_id join profiles p on p.id = s.teacher_id
        where p.email = 'prof@nuvrel.test' and c.status = 'scheduled' limit 1) returning id`);
    const status = async ({ getCoursesInRange, storedUserId }: App) => {
      const day = new Date().toISOString().slice(0, 10);
      const all = await getCoursesInRange(`${day}T00:00:00Z`, `${day}T23:59:59Z`, null, storedUserId());
      return all.find(({ id }) => id === lesson!.id)?.status;
    };
    // This first read also leaves on the device the answer that the write has to amend.
    expect(await page.run(status)).toBe('scheduled');
    // The change goes to the courses table and brings back only the id, while the lessons are read
    // through another call. The copy of that call's answer must still take on the new status.
    await page.run(async ({ backendClient, ecritureImmediate }) =>
      ecritureImmediate(backendClient.from('courses').update({ status: 'done' }).eq('id', lesson!.id).select('id')),
    );
    phone.setNetwork('none');
    expect(await page.run(status)).toBe('done');
  });

  it('is not undone on the device by an answer that left the backend before', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    const subject = async ({ backendClient }: App) =>
      (await backendClient.from('support_threads').select('subject').eq('id', id).single()).data?.subject as string;
    phone.setNetwork('slow');
    // Started and not awaited: the read has to be still under way when the update below is sent.
    page.start(subject);
    await phone.time.pass(1_000);
    phone.setNetwork('good');
    await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').update({ subject: 'Neuf' }).eq('id', id),
    );
    // Time enough for the slow answer, which carries the old subject, to come in after the write.
    // Were it stored as the newest state, the read without network would give the old subject.
    await phone.time.pass(10_000);
    phone.setNetwork('none');
    expect(await page.run(subject)).toBe('Neuf');
    // A later test picks its row by this subject, so it is put back.
    await sql(`update support_threads set subject = 'Problème de connexion' where id = $1`, [id]);
  });

  it('of a column that the backend has only just got waits until the backend knows it', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    phone.setNetwork('none');
    await page.run(async ({ backendClient }) =>
      backendClient
        .from('support_threads')
        .update({ wish: 'un livre' } as never)
        .eq('id', id),
    );
    const { engine } = phone.backend.db;
    // The column now exists in the table, but PostgREST works from its own cached schema and does
    // not know it until it is told to reload.
    await engine.exec('alter table support_threads add column wish text');
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    const wish = () => sql('select wish from support_threads where id = $1', [id]);
    // The refusal for an unknown column must count neither as final nor as something to tell the
    // user: the value is still missing and nothing was reported.
    expect([await wish(), page.told]).toEqual([[{ wish: null }], []]);
    // This makes PostgREST reload its schema, after which the waiting write has to go through
    // without the user's help.
    await engine.exec('notify pgrst');
    await phone.time.pass(60_000);
    expect(await wish()).toEqual([{ wish: 'un livre' }]);
    await engine.exec('alter table support_threads drop column wish; notify pgrst');
  });

  it('whose answer is lost is accepted and stands on the backend once', async () => {
    const page = await launch(STUDENT);
    // The fault strikes after the backend has done its work: the row is saved, and only the answer
    // gets lost.
    await phone.fault({ match: 'POST /rest', times: 1, drop: 'after' });
    expect(await write(page, 'Réponse perdue')).toMatchObject({ error: null });
    expect(await threads(page)).toContain('Réponse perdue');
    // The failed look says nothing about the row. Taken for a sign that it is missing, it could
    // lead to a second insert.
    await phone.fault({ match: 'GET /rest/v1/support_threads', times: 1, status: 503 }); // whether it is there
    await phone.time.pass(60_000);
    expect(await countOf('Réponse perdue')).toBe(1);
    expect(page.told).toEqual([]);
  });

  it('is what the next one starts from, also when only its answer was lost', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    const set = (priority: string) =>
      page.run(async ({ backendClient }) => backendClient.from('support_threads').update({ priority }).eq('id', id));
    await phone.fault({ match: 'PATCH /rest', times: 1, drop: 'after' });
    await set('first');
    await phone.time.pass(60_000);
    phone.setNetwork('none');
    // The device has to count 'first' as its own saved value. If it still started from the older
    // priority, the 'first' on the backend would look like somebody else's change, and 'second'
    // would give way to it as a conflict.
    await set('second');
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    expect(await sql('select priority from support_threads where id = $1', [id])).toEqual([{ priority: 'second' }]);
    expect(page.told).toEqual([]);
  });

  it('that could happen twice, or must be true now, fails without an answer and is not kept', async () => {
    const page = await launch(STUDENT);
    const sent = vi.spyOn(phone.backend, 'handle');
    // The call is carried out and loses its answer. Since repeating it could have an effect twice,
    // the caller gets the failure instead of a later retry.
    await phone.fault({ match: 'POST /rest', times: 1, drop: 'after' });
    const call = await page.run(async ({ backendClient }) =>
      backendClient.rpc('enregistrer_appareil_push', { p_jeton: 'jeton' }),
    );
    // Here the request is lost before the backend acts. The update is wrapped in
    // ecritureImmediate, so it may not be kept for later either.
    await phone.fault({ match: 'PATCH /rest', times: 1, drop: 'before' });
    const now = await page.run(async ({ backendClient, ecritureImmediate }) =>
      ecritureImmediate(backendClient.from('support_threads').update({ unread_for_student: false }).neq('subject', '')),
    );
    expect([call, now].map(({ error }) => estPanneReseau(error?.message))).toEqual([true, true]);
    // An empty outbox proves that neither of the two will be sent after its caller was told of the
    // failure.
    expect(await page.run(({ readOutbox }) => readOutbox())).toEqual([]);
    expect(sent.mock.calls.some(([request]) => request.headers.has('x-ecriture-immediate'))).toBe(false);
  });

  it('is sent or kept before its caller gives up, also behind another of the same row', async () => {
    const page = await launch('admin@nuvrel.test');
    phone.setNetwork('dead');
    const started = phone.time.now;
    // The three updates of one row start together. With a dead network none can be confirmed, yet
    // each must end without error, and the limit of 15 seconds on the phone's clock holds for all
    // three together, however they wait for one another.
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

  it('that must be true now waits as long for its answer as a file, when it is as heavy', async () => {
    const page = await launch(STUDENT);
    // The answer comes two minutes late, to a body of 200,000 characters. A wait made for small
    // requests would end long before.
    await phone.fault({ match: 'POST /rest/v1/support_threads', times: 1, lateMs: 120_000 });
    const { error } = await page.run(async ({ backendClient, ecritureImmediate }) =>
      ecritureImmediate(backendClient.from('support_threads').insert({ subject: 'a'.repeat(200_000) })),
    );
    // The refusal of the long text shows that the late answer itself came through; giving up early
    // would have shown a network failure.
    expect(error?.message).toContain('Texte trop long');
  });

  it('that the phone has no room for fails', async () => {
    const page = await launch(STUDENT);
    phone.setNetwork('none');
    // Every put on the device fails as it does when storage is full, so the write can be neither
    // sent nor kept. Its caller must then get an error, since success would promise something that
    // is stored nowhere.
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError');
    });
    const { error } = await write(page, 'Sans place');
    expect(estPanneReseau(error?.message)).toBe(true);
  });

  it('gives way, field by field, to what somebody else has saved since, and the user hears of it', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    await page.run(async ({ backendClient }) => backendClient.from('support_threads').select('id, subject')); // knows less
    phone.setNetwork('none');
    await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').update({ priority: 'mine', category_other: 'mine' }).eq('id', id),
    );
    // Only priority is now changed on both sides. The field category_other was changed by this
    // user alone, so that half of the same update still has to be saved.
    await sql(`update support_threads set priority = 'theirs' where id = $1`, [id]);
    page.hears = false; // the interface doesn't stand yet
    phone.setNetwork('good');
    // The conflict comes up while nobody listens. The message must be held back until the page
    // hears again, and then arrive once.
    await phone.time.pass(5_000);
    page.hears = true;
    await phone.time.pass(120_000);

    const [row] = await sql('select priority, category_other from support_threads where id = $1', [id]);
    expect(row).toEqual({ priority: 'theirs', category_other: 'mine' });
    const conflicts = [{ field: 'priority', mine: 'mine', theirs: 'theirs', base: null }];
    expect(page.told).toMatchObject([{ rowId: id, status: 'conflict', conflicts }]);
  });

  it('gives way also to a value that its own user had asked for in vain', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    const set = (priority: string, now: boolean) =>
      page.run(async ({ backendClient, ecritureImmediate }) => {
        const change = backendClient.from('support_threads').update({ priority }).eq('id', id);
        return now ? ecritureImmediate(change) : change;
      });
    await phone.fault({ match: '(GET|PATCH) /rest', times: 3, status: 503 });
    // The user's own 'high' is refused and reported as failed, so the device may not remember it
    // as a value that it has saved.
    expect((await set('high', true)).error).not.toBeNull();
    phone.setNetwork('none');
    await set('low', false);
    // The backend now holds just the value that the user had tried before. Taken for the user's
    // own late success, it would be overwritten by 'low'; it is a colleague's change, so 'low' has
    // to give way.
    await sql(`update support_threads set priority = 'high' where id = $1`, [id]); // a colleague
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    expect(await sql('select priority from support_threads where id = $1', [id])).toEqual([{ priority: 'high' }]);
    expect(page.told).toMatchObject([{ rowId: id, status: 'conflict' }]);
  });

  it('that the phone interrupts by ending the app is shown and sent at the next start', async () => {
    const page = await launch(STUDENT);
    await threads(page);
    phone.setNetwork('dead');
    // Not awaited, since the app is to end in the middle of this insert.
    page.start(async ({ backendClient, storedUserId }) =>
      backendClient.from('support_threads').insert({ student_id: storedUserId(), subject: 'Interrompu' }),
    );
    await phone.time.pass(3_000);
    expect(await page.run(({ readOutbox }) => readOutbox())).toEqual([]); // nobody else sends it or shows it yet
    page.close();
    const next = await launch();
    // The network is still dead, so the thread can show only because the interrupted page had put
    // it on the device before sending.
    expect(await threads(next)).toContain('Interrompu');
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    expect(await countOf('Interrompu')).toBe(1);
  });

  it('of all that is there leaves alone what comes before it is sent, and raises no alarm when nothing is left', async () => {
    const page = await launch(STUDENT);
    const [{ id: me }] = (await sql('select id from profiles where email = $1', [STUDENT])) as [{ id: string }];
    const arrive = (title: string) =>
      sql('insert into notifications (user_id, category, title) values ($1, $2, $3)', [me, 'course', title]);
    // With a clean table, the first notification read below is surely 'hier'.
    await sql('delete from notifications where user_id = $1', [me]);
    await arrive('hier');
    await page.run(({ fetchUserNotifications }) => fetchUserNotifications(me));
    phone.setNetwork('none');
    await page.run(({ markAllNotificationsRead }) => markAllNotificationsRead(me));
    const [shown] = await page.run(({ fetchUserNotifications }) => fetchUserNotifications(me));
    expect(shown).toMatchObject({ title: 'hier', isRead: true });

    // The waiting write now finds nothing left to change for 'hier'. That has to count as done and
    // not as a conflict.
    await sql('update notifications set is_read = true where user_id = $1', [me]); // on another device
    // The hour puts the next notification clearly after the user's tap. Sent as a plain update of
    // all unread rows, the write would mark it read as well, though the user has never seen it.
    await phone.time.pass(HOUR);
    await arrive('Cours annulé');
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    const unread = await sql('select title from notifications where user_id = $1 and not is_read', [me]);
    expect([unread, page.told]).toEqual([[{ title: 'Cours annulé' }], []]);
  });

  it('that never gets an answer holds up no other, and the user hears of it after a day', async () => {
    const page = await launch(STUDENT);
    // The count is high enough for the fault to last through the whole test, the second page
    // included.
    await phone.fault({ match: 'POST /rest/v1/support_messages', times: 10_000, drop: 'silent' });
    await page.run(async ({ backendClient, storedUserId }) => {
      const { data: thread } = await backendClient.from('support_threads').select('id').limit(1).single();
      return backendClient.from('support_messages').insert({
        thread_id: thread!.id,
        author_id: storedUserId()!,
        author_role: 'student',
        body: 'Une longue lettre',
      });
    });
    phone.setNetwork('none');
    await write(page, 'Une autre question');
    phone.setNetwork('good');
    await phone.time.pass(3 * 60_000);
    // After three minutes the later write has arrived, although the message before it still has no
    // answer, and it is too early to trouble the user.
    expect([await countOf('Une autre question'), page.told]).toEqual([1, []]);
    page.close();
    // The day passes with no page open, so the age of the write must be kept on the device and not
    // counted by a running page.
    await phone.time.pass(24 * HOUR);
    const next = await launch();
    await phone.time.pass(60_000);
    // The status is still pending: the user is told of a write that waits, not of one that was
    // refused.
    expect(next.told).toMatchObject([{ table: 'support_messages', status: 'pending' }]);
  });

  it('of a function is not sent every other second to a backend in trouble', async () => {
    const page = await launch(STUDENT);
    phone.setNetwork('none');
    await page.run(async ({ backendClient }) => backendClient.rpc('rpc_mark_exam_viewed', { p_exam_id: randomUUID() }));
    await phone.fault({ match: 'POST /rest/v1/rpc/rpc_mark_exam_viewed', times: 10_000, status: 503 });
    phone.setNetwork('good');
    await phone.time.pass(3 * 60_000);
    // At one try every other second, three minutes would give about 90. Between 3 and 7 shows that
    // the pauses are long enough and that the sending has not been given up.
    const tries = page.sent.filter((body) => body.includes('p_exam_id')).length;
    expect(tries).toBeGreaterThan(2);
    expect(tries).toBeLessThan(8);
  });

  it('that corrects a refused one is saved', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    phone.setNetwork('none');
    // Both changes wait in the outbox for the same field of the same row. The refusal of the first
    // must not take the second along, and the user hears of the first alone.
    for (const status of ['nonsense' as 'open', 'closed'] as const) {
      await page.run(async ({ backendClient }) =>
        backendClient.from('support_threads').update({ status }).eq('id', id),
      );
    }
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    expect(await sql('select status from support_threads where id = $1', [id])).toEqual([{ status: 'closed' }]);
    expect(page.told).toMatchObject([{ body: '{"status":"nonsense"}' }]);
  });

  it('waits while a web server without the backend answers in its place', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    const set = (change: { priority: string } | { category_other: string }) =>
      page.run(async ({ backendClient }) => backendClient.from('support_threads').update(change).eq('id', id));
    phone.setNetwork('none');
    await set({ priority: 'waits' });
    // The 404 is an HTML page, so it comes from some web server and says nothing about the row.
    // Read as the backend's answer, it would end the write as refused.
    const sent = vi.spyOn(phone.backend, 'handle').mockImplementation(async () => {
      return new Response('<h1>Not Found</h1>', { status: 404, headers: { 'content-type': 'text/html' } });
    });
    phone.setNetwork('good');
    // This update is made while the wrong server answers. It is accepted like one without network
    // and has to wait behind the other.
    expect(await set({ category_other: 'now' })).toMatchObject({ error: null });
    await phone.time.pass(60_000);
    sent.mockRestore();
    await phone.time.pass(120_000);
    const [row] = await sql('select priority, category_other from support_threads where id = $1', [id]);
    expect([row, page.told]).toEqual([{ priority: 'waits', category_other: 'now' }, []]);
  });

  it('that is refused later goes from the screens again', async () => {
    const page = await launch('admin@nuvrel.test');
    const id = await firstThread(page);
    const status = () =>
      page.run(async ({ backendClient }) => {
        const { data } = await backendClient.from('support_threads').select('status').eq('id', id).single();
        return data!.status as string;
      });
    const before = await status();
    phone.setNetwork('none');
    await page.run(async ({ backendClient }) =>
      backendClient
        .from('support_threads')
        .update({ status: 'nonsense' as 'open' })
        .eq('id', id),
    );
    // Without network the screen shows the value that the backend has yet to refuse.
    const shown = [await status()];
    // Reads again at each data-mutated event, as a screen would. Exactly one further entry is
    // expected, so the event must come once, and only when the old status can be read again.
    await page.run(async () =>
      window.addEventListener('data-mutated', () => void status().then((read) => shown.push(read))),
    );
    phone.setNetwork('good');
    await phone.time.pass(60_000);
    expect(shown).toEqual(['nonsense', before]);
  });

  it('stays with its user when somebody else signs in on the phone', async () => {
    const first = await launch(STUDENT);
    await threads(first);
    phone.setNetwork('none');
    await write(first, 'Pour plus tard');
    // Signing out without network must leave the waiting write on the device, for it is the only
    // copy.
    await first.run(() => first.signIn.logout());
    expect(first.user()).toBeUndefined();
    phone.setNetwork('good');
    // The network is back, but under another account. For a minute the write must be neither sent
    // in that user's name nor shown among that user's threads.
    await first.run(() => first.signIn.login('adulte@nuvrel.test', PASSWORD));
    await phone.time.pass(60_000);
    expect(await threads(first)).not.toContain('Pour plus tard');
    expect(await countOf('Pour plus tard')).toBe(0);

    await first.run(() => first.signIn.logout());
    await first.run(() => first.signIn.login(STUDENT, PASSWORD));
    await phone.time.pass(60_000);
    // Only the return of its owner sends the write, and it arrives once.
    expect(await countOf('Pour plus tard')).toBe(1);
  });
});

it.each([1, 2, 3, 4, 5, 6])('loses and doubles nothing in random use (seed %i)', async (seed) => {
  // The trial's log serves as the assertion's message, so a failing seed shows the steps that led
  // to the lost or doubled write.
  const { lost, doubled, log } = await runTrial(phone, seed);
  expect({ lost, doubled }, log.join('\n')).toEqual({ lost: [], doubled: [] });
});
