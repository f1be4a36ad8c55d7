/*
 * Runs the app on a simulated phone and checks what a user still sees when the network is missing,
 * slow or dead, and what reaches the backend afterwards. A test first reads with a working network
 * so that the device has copies, then changes the network, the clock or the backend's rows and
 * reads again. `launch` with an address starts signed in as that user; without one it has to find
 * the user on the device. Page reads go through the app's own client, while `sql` goes straight to
 * the database, so the two views can be compared.
 */
import { describe, expect, it, vi } from 'vitest';
import { phoneForTests } from '../../../testing/phone-for-tests';
import type { Page } from '../../../testing/simulated-phone';
import { estPanneReseau } from '../client/network-failure';

const STUDENT = 'eleve@nuvrel.test';
const HOUR = 3_600_000;
const { phone, launch, sql } = await phoneForTests();

/**
 * An error comes back as its message, so a failed read shows up as a mismatch in the comparison.
 * With `created_at` ascending, a waiting insert is laid at the end of the list.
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
 * Counts in the database itself, where a write that still waits on the device can't be mistaken
 * for a saved one.
 */
const countOf = async (subject: string) =>
  (await sql('select id from support_threads where subject = $1', [subject])).length;

it('keeps what is written without network over a restart and sends it once', async () => {
  const evening = await launch(STUDENT);
  const known = await threads(evening);
  expect(known).toContain('Problème de connexion');

  phone.setNetwork('none');
  expect(await threads(evening)).toEqual(known);
  expect(await write(evening, 'Écrit dans le métro')).toMatchObject({ error: null });
  // Closing drops the page's memory, so what the next launch shows must come from the device's
  // storage.
  evening.close();

  const later = await launch();
  expect(later.user()).toBe(STUDENT);
  expect(await threads(later)).toEqual([...known, 'Écrit dans le métro']);
  // Zero here proves that the new subject in the list above came from the outbox and not from the
  // backend.
  expect(await countOf('Écrit dans le métro')).toBe(0);

  phone.setNetwork('good');
  await phone.time.pass(5_000);
  expect(await countOf('Écrit dans le métro')).toBe(1);
  // The sent row carries the id it was given on the device; by that id it is recognised in the
  // answer and not listed twice.
  expect(await threads(later)).toEqual([...known, 'Écrit dans le métro']);
});

it('has no copy for a read on which a write depends', async () => {
  const page = await launch(STUDENT);
  // Leaves a copy of the very query used below, so the failure can't be put down to there being
  // none.
  await threads(page);
  phone.setNetwork('none');
  const { error } = await page.run(async ({ backendClient, lectureImmediate }) =>
    lectureImmediate(backendClient.from('support_threads').select('id, subject').order('created_at')),
  );
  expect(estPanneReseau(error?.message)).toBe(true);
});

it('keeps nothing of what was still being read when its user signed out', async () => {
  const page = await launch(STUDENT);
  phone.setNetwork('slow');
  // A different limit makes each read a request of its own. They start 100 ms apart; the sign-out
  // comes after the eleventh, about 1.1 s in, and 29 more follow it.
  for (let i = 0; i < 40; i += 1) {
    page.start(async ({ backendClient }) =>
      backendClient
        .from('support_threads')
        .select('id')
        .limit(i + 1),
    );
    await phone.time.pass(100); // their answers come before, while and after the copies are cleared
    if (i === 10) page.start(() => page.signIn.logout());
  }
  // Counting earlier would miss a late answer that still stores itself after the sign-out.
  await phone.time.pass(10_000);
  expect([page.user(), await page.run(({ idbCount }) => idbCount('responses'))]).toEqual([undefined, 0]);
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
    // The case's name makes the subject unique, as rows added by one case may still be there in
    // the next.
    const news = `Pendant la nuit, ${name}`;
    // Takes the student's id from a thread that is already there, so the new row belongs to the
    // same user.
    const student = `select student_id, $1 from support_threads where subject = 'Problème de connexion'`;
    await sql(`insert into support_threads (student_id, subject) ${student}`, [news]);

    await trouble();
    // The limit covers the launch and both reads, not the setting up of the trouble.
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
    // The range is the current UTC day, so the five hours that pass below must not cross midnight
    // if the same lessons are to be asked for again.
    const all = (page: Page) =>
      page.run(async (app) => {
        const parent = app.storedUserId()!;
        const children = await app.fetchMyChildren(parent);
        const now = new Date().toISOString().slice(0, 10);
        const lessons = await app.getCoursesInRange(`${now}T00:00:00Z`, `${now}T23:59:59Z`, children[0]!.id);
        const notifications = await app.fetchUserNotifications(parent);
        return [children[0]!.lastName, lessons[0]!.note, notifications[0]!.title];
      });
    const evening = await launch('parent@nuvrel.test');
    const yesterday = await all(evening);
    evening.close();
    await phone.time.pass(5 * HOUR);
    const today = ['Matin', 'Matin', 'Matin'];
    // PostgreSQL runs all three updates although nothing reads `a` or `b`. Without a `where` each
    // row gets the same text, so it doesn't matter which one comes first.
    await sql(
      `with a as (update profiles set last_name = $1), b as (update courses set note = $1)
               update notifications set title = $1`,
      ['Matin'],
    );

    phone.setNetwork('dead');
    const opened = phone.time.now;
    const silent = await launch();
    // These 700 ms count towards the 2,600 below, which leaves less than 1,900 ms for three reads
    // made one after another.
    await phone.time.pass(700); // until the first screen stands
    expect(await all(silent)).toEqual(yesterday);
    expect(phone.time.now - opened).toBeLessThan(2_600); // one wait for all
    silent.close();

    phone.setNetwork('none');
    const morning = await launch();
    expect(await all(morning)).toEqual(yesterday);
    phone.setNetwork('good');
    // No time passes after the network returns: these reads themselves have to bring today's
    // values.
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
    // Has to listen before the first read, or an early event would be missed.
    await morning.run(async () =>
      window.addEventListener('data-mutated', (event) => told((event as CustomEvent).detail.table)),
    );
    await homeworks(morning);
    // `toContain` compares whole subjects, so the one without ' !' proves that the old copy was
    // shown.
    expect(await threads(morning)).toContain('Problème de connexion');
    await phone.time.pass(10_000);
    // Exactly one event for each table: a second one for the same change would fail here too.
    expect(told.mock.calls.flat().sort()).toEqual(['book_homeworks', 'support_threads']);
    // Restores the subject by which other tests find this thread.
    await sql(`update support_threads set subject = rtrim(subject, ' !')`, []);
  });
});
