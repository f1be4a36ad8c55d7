/*
 * Runs the support functions against a test backend and then reads its tables and sent notices
 * directly, to see what a call has left there. One page and backend serve all tests, so rows stay
 * from one to the next: some tests begin a thread with fresh ids, others write into an existing
 * demo thread. Failures are brought about by breaking a route, cutting the network or replacing
 * `fetch`; the same message is then sent again or the outbox flushed.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { person } from '../../../backend/demo/people';
import { threadId } from '../../../backend/demo/support';
import { openTestPage } from '../../../testing/test-page';
import type { SupportThread } from './support-service';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Only a type, which loads nothing: the module is imported in `beforeAll`, after the page is open.
 */
let support: typeof import('./support-service');

beforeAll(async () => {
  page = await openTestPage();
  support = await import('./support-service');
});
afterAll(() => page.backend.close());

const sql = <T>(text: string, ...values: unknown[]) => page.backend.db.full((tx) => tx.query<T>(text, values));
const messagesOf = (thread: string) =>
  sql<{ body: string; author_role: string }>(
    'select body, author_role, jsonb_array_length(attachments) as files from support_messages where thread_id = $1 order by created_at',
    thread,
  );
const stateOf = async (thread: string) =>
  (
    await sql(
      `select status, last_message_by, unread_for_student, unread_for_bureau from support_threads where id = $1`,
      thread,
    )
  )[0];
/**
 * Counts only the notices that name this thread, because the backend keeps those of the other
 * tests too.
 */
const toldOf = (thread: string) =>
  page.backend.sent.filter(({ to, kind, data }) => {
    const { focusId } = data as { focusId?: string };
    return to === 'bureau' && kind === 'notice' && focusId === thread;
  });
const file = (n: number) => ({ url: `http://x.test/${n}.jpg`, name: `${n}.jpg`, type: 'image/jpeg', size: n });
/**
 * Five files, of which four are expected in the table: `insertSupportMessage` cuts the rest. The
 * id is made here, so passing the same object again is another try, not another message.
 */
const written = (body: string) => ({ id: crypto.randomUUID(), body, attachments: [1, 2, 3, 4, 5].map(file) });
/**
 * The spaces around the body show that it is trimmed before it is stored.
 */
const newThread = (change = {}) => ({
  ...written(' Bonjour '),
  threadId: crypto.randomUUID(),
  subject: 'Problème de paiement',
  category: 'payment',
  categoryOther: '',
  ...change,
});
const threadOf = async (threads: Promise<SupportThread[]>, id: string) => (await threads).find((one) => one.id === id)!;

// A parent writes under the child's id, so the stored role is `student` there as well.
describe.each([
  ['a student', 'eleve@nuvrel.test', 'adam', 'student'],
  ['a parent for a child', 'parent@nuvrel.test', 'lina', 'student'],
  ['a teacher', 'prof@nuvrel.test', 'ahmad', 'teacher'],
] as const)('%s', (_who, email, name, side) => {
  const id = person(name);
  const teacher = side === 'teacher';
  const create = (thread: ReturnType<typeof newThread>) =>
    (teacher ? support.createTeacherThread : support.createStudentThread)(id, thread);
  const read = (thread: string) =>
    threadOf((teacher ? support.fetchTeacherThreads : support.fetchStudentThreads)(id), thread);
  // The functions for both sides take the same arguments, which lets one test body serve students
  // and teachers.
  const answer = (thread: SupportThread, message: ReturnType<typeof written>) =>
    (teacher ? support.replyAsTeacher : support.postSupportReply)(thread, id, message);

  it('writes to the office, reads its answer and replies', async () => {
    const reader = await page.signIn(email);
    const thread = newThread();
    expect(await create(thread)).toMatchObject({ success: true });
    expect(await messagesOf(thread.threadId)).toEqual([{ body: 'Bonjour', author_role: side, files: 4 }]);

    await page.signIn('agent@nuvrel.test');
    const { askSite } = await import('../../core/client/ask-site');
    expect(await askSite('POST', '/api/support/reply', { threadId: thread.threadId, body: 'Merci' })).toMatchObject({
      ok: true,
    });
    await page.signIn(email);
    const answered = await read(thread.threadId);
    expect(answered).toMatchObject({ officeReplied: true, unreadForStudent: true, status: 'waiting_reply' });
    expect((await support.fetchThreadMessages(thread.threadId)).at(-1)).toMatchObject({
      body: 'Merci',
      authorName: expect.stringContaining('Salma') as string,
    });
    await support.markThreadReadForStudent(thread.threadId);
    // A select without columns still gives one row for each match, so an empty list means that
    // this reader has no unread notice of the thread.
    const unread = `select from notifications where not is_read and metadata ->> 'focus_id' = $1 and user_id = $2`;
    expect(await sql(unread, thread.threadId, reader)).toEqual([]);
    expect(await answer(answered, written('À bientôt'))).toEqual({ success: true });
    // For a teacher `unread_for_student` is false only through `markThreadReadForStudent`, as
    // `replyAsTeacher` doesn't write it; a student's reply sets it again.
    expect(await stateOf(thread.threadId)).toEqual({
      status: 'in_progress',
      last_message_by: side,
      unread_for_student: false,
      unread_for_bureau: true,
    });
    // One notice for the new thread and one for the reply. They may arrive after the calls have
    // returned, hence the waiting.
    await vi.waitFor(() => expect(toldOf(thread.threadId)).toHaveLength(2));
  });
});

it('finishes with the next try what got half done, once', async () => {
  await page.signIn('eleve@nuvrel.test');
  const thread = newThread();
  // The thread is inserted before its message, so this try leaves a thread without one. The next
  // must accept the `duplicate` of the thread and go on to the message.
  await page.breakDown('POST /rest/v1/support_messages');
  expect(await support.createStudentThread(person('adam'), thread)).toMatchObject({ success: false });
  expect(await messagesOf(thread.threadId)).toEqual([]);
  await page.signIn('eleve@nuvrel.test');
  // Here the answer to the message is lost, and the caller can't know whether it arrived. The last
  // try finds both ids taken and counts that as success.
  page.cutAfter('POST', 'support_messages');
  expect(await support.createStudentThread(person('adam'), thread)).toMatchObject({ code: 'no_answer' });
  page.reconnect();
  await sql(`update support_threads set status = 'task', unread_for_bureau = false where id = $1`, thread.threadId);
  expect(await support.createStudentThread(person('adam'), thread)).toMatchObject({ success: true });
  expect(await messagesOf(thread.threadId)).toHaveLength(1);
  await vi.waitFor(() => expect(toldOf(thread.threadId)).toHaveLength(1));
});

// Each case fails one filter of the waiting update: a later `last_message_at` is beyond the limit
// that `reply` sets, and `closed` is excluded outright.
it.each([
  ['answered', `status = 'waiting_reply', last_message_by = 'bureau', last_message_at = now()`],
  ['closed it', `status = 'closed'`],
])('undoes nothing with what waited for the network when the office has meanwhile %s', async (_what, done) => {
  await page.signIn('eleve@nuvrel.test');
  const { flushOutbox } = await import('../../core/offline/replay');
  const thread = await threadOf(support.fetchStudentThreads(person('adam')), threadId('adam'));
  const network = globalThis.fetch;
  // Only updates fail: the message itself is a POST and gets through, so `reply` gives success
  // while its change of the thread waits.
  vi.stubGlobal('fetch', (...call: Parameters<typeof fetch>) =>
    call[1]?.method === 'PATCH' ? Promise.reject(new TypeError('Failed to fetch')) : network(...call),
  );
  expect(await support.postSupportReply(thread, person('adam'), written('Merci'))).toEqual({ success: true });
  await support.markThreadReadForStudent(thread.id);
  page.reconnect();
  await sql(`update support_threads set ${done} where id = $1`, thread.id);
  // Taken after the office's change and before the flush, so the comparison shows whether the
  // waiting update touched the thread.
  const before = await stateOf(thread.id);
  await flushOutbox();
  expect(await stateOf(thread.id)).toEqual(before);
  const { loadOutbox } = await import('../../core/offline/outbox');
  // An update that matches no row any more must also leave the outbox, or it would be tried again.
  expect(await loadOutbox()).toEqual([]);
});

it('has own words for what no category names', async () => {
  await page.signIn('eleve@nuvrel.test');
  // The blank is trimmed to nothing and refused before the first insert, so no thread may exist
  // afterwards.
  const thread = newThread({ category: 'other', categoryOther: ' ' });
  expect(await support.createStudentThread(person('adam'), thread)).toMatchObject({ error: 'Précisez votre demande' });
  expect(await sql('select from support_threads where id = $1', thread.threadId)).toEqual([]);
});

it('tells where the files are when messages can’t hold them', async () => {
  await page.signIn('eleve@nuvrel.test');
  const network = globalThis.fetch;
  // Refuses only a body with the key `attachments`. The second insert carries the files' addresses
  // in its text instead, lacks that key and passes.
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) =>
    String(call[1]?.body).includes('"attachments"')
      ? Response.json({ code: 'PGRST204', message: "Could not find the 'attachments' column" }, { status: 400 })
      : network(...call),
  );
  const thread = await threadOf(support.fetchStudentThreads(person('adam')), threadId('adam'));
  const message = { ...written('Voilà'), attachments: [file(1)] };
  expect(await support.postSupportReply(thread, person('adam'), message)).toEqual({ success: true });
  page.reconnect();
  expect((await messagesOf(thread.id)).at(-1)).toMatchObject({ body: 'Voilà\nhttp://x.test/1.jpg' });
});

it('shows no notes of the office, and fails when it can’t read', async () => {
  await page.signIn('eleve@nuvrel.test');
  const seen = await support.fetchThreadMessages(threadId('adam'));
  expect(seen.filter(({ body }) => body.includes('micro'))).toEqual([]);
  // An account that may not see the thread gets an empty list; a request that fails must reject,
  // so that the two can be told apart.
  await page.signIn('adulte@nuvrel.test');
  expect(await support.fetchThreadMessages(threadId('adam'))).toEqual([]);
  await page.breakDown('GET /rest/v1/support_threads');
  await expect(support.fetchStudentThreads(person('sarah'))).rejects.toThrow();
});

it('answers what the office began, as the office keeps it', async () => {
  await page.signIn('eleve@nuvrel.test');
  const id = crypto.randomUUID();
  // `admin_id` is what makes `byOffice` true and sends the reply down its own branch.
  await sql(
    `insert into support_threads (id, student_id, admin_id, subject, status, last_message_by) values ($1, $2, $3, 'Message du bureau', 'open', 'bureau')`,
    id,
    person('adam'),
    person('bilal'),
  );
  const thread = await threadOf(support.fetchStudentThreads(person('adam')), id);
  expect(thread.officeReplied).toBe(true);
  expect(await support.postSupportReply(thread, person('adam'), written('D’accord'))).toEqual({ success: true });
  const after = await threadOf(support.fetchStudentThreads(person('adam')), id);
  // `last_message_by` stays `bureau` in that branch; `officeReplied` turns false through
  // `last_message_role`, and the status isn't written.
  expect(after).toMatchObject({ officeReplied: false, status: 'open' });
  expect(await sql('select unread_for_admin from support_threads where id = $1', id)).toEqual([
    { unread_for_admin: true },
  ]);
});
