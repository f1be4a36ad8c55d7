/*
 * Plays a random but repeatable history against a simulated phone and backend, then checks that no
 * accepted work was lost or written twice. runTrial opens a page, signs in, takes 30 steps and
 * lets the phone recover, after which it reads the rows back and compares them. The inner
 * functions share the lists and flags at its top, where they note what must be true at the end.
 * The steps run one at a time, and their choices draw on one generator, so an added or moved draw
 * changes the rest of the trial.
 */
import { randomUUID } from 'node:crypto';
import type { Changes } from '../src/core/client/database';
import type { Fault, Page, Phone } from './simulated-phone';
import { type Field, FIELDS, type FoundThread, lostWork, newThread, type Notice, type Thread } from './written-work';

const USERS = ['admin@nuvrel.test', 'agent@nuvrel.test'] as const;
const STEPS = 30;
const HOUR = 3_600_000;
/**
 * The step that causes a fault adds which requests it hits and how many times.
 */
const TROUBLES: Omit<Fault, 'match' | 'times'>[] = [
  { status: 403 },
  { status: 503 },
  { drop: 'before' },
  { drop: 'after' },
  { drop: 'silent' },
];

export interface TrialResult {
  seed: number;
  lost: string[];
  /**
   * Holds a subject once for each row beyond the first: three rows with one subject give two
   * entries.
   */
  doubled: string[];
  /** What happened, step by step. */
  log: string[];
}

/**
 * Two users of one phone, one or two tabs, a network and a backend that fail at random, a clock that is set. At the end
 * every write that the app has accepted must stand on the backend once, unless another user changed it or the user was
 * told. The seed replays it.
 */
export async function runTrial(phone: Phone, seed: number): Promise<TrialResult> {
  const random = generator(seed);
  // Gives a whole number from 0 to n - 1. pick therefore needs a list that is not empty, or it
  // returns undefined in spite of its type.
  const below = (n: number) => Math.floor(random() * n);
  const pick = <T>(all: readonly T[]): T => all[below(all.length)]!;
  const { time, backend } = phone;
  // Goes to the backend's database directly and not through a page, for the other user's work and
  // the final count.
  const sql = <T>(text: string, params: unknown[]) => backend.db.full((tx) => tx.query<T>(text, params));

  // Stands as the category on every thread and notice of this trial, so the deletes at the end
  // find its rows and no others.
  const run = `trial-${seed}`;
  const log: string[] = [];
  const threads: Thread[] = [];
  const notices: Notice[] = [];
  const pages: Page[] = [];
  // Kept apart from pages, because a restart takes a page out of that list while what its user was
  // told still counts.
  const told: Page['told'][] = [];
  // One counter for all subjects and values, so none occurs twice in a trial and a value found
  // later points to a single write.
  let written = 0;
  let user: string | null = null;
  let offline = false;
  // Stays true once a 403 has been arranged, since an unanswered write may have met it at any time
  // after that.
  let refusing = false;

  const open = async () => {
    const page = await phone.openPage();
    pages.push(page);
    told.push(page.told);
    await page.run(async ({ bootOfflineSync, createSignIn }) => {
      createSignIn(() => {}).start(); // renews refused tokens
      bootOfflineSync();
    });
  };

  // Works through the first page, so one must be open. It logs out only when someone else is
  // signed in, and logs in only when no user is stored; asking for the current user again changes
  // nothing.
  async function signIn(email: string): Promise<void> {
    const id = await pages[0]!.run(async ({ createSignIn, storedUserId }) => {
      const signedIn = createSignIn(() => {});
      if (storedUserId() && email !== user) await signedIn.logout();
      if (!storedUserId()) await signedIn.login(email, 'nuvrel-demo');
      return storedUserId();
    });
    // Has to come before user is set, as it compares with the user until now.
    if (email !== user) for (const thread of threads) thread.known = false; // the copies are gone
    // A failed login leaves no id, so user becomes null and the next step tries again.
    user = id && email;
    log.push(`signed in: ${user}`);
  }

  async function insert(page: Page): Promise<void> {
    const subject = `${run}-${(written += 1)}`;
    const { data, error } = await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').insert({ subject, category: run }).select('id').single(),
    );
    log.push(`insert ${subject}: ${error?.message ?? 'accepted'}`);
    // Only an accepted insert is recorded; after an error the app has promised nothing.
    if (data) threads.push(newThread(data.id, subject, user!));
  }

  /** A form has one id for all its tries; its user taps again until it says that it is saved, or gives up. */
  async function fillIn(page: Page): Promise<void> {
    const row = { id: randomUUID(), subject: `${run}-${(written += 1)}`, category: run };
    let failed = true;
    // Between one and three tries, ending at the first that succeeds.
    for (let tries = 1 + below(3); failed && tries > 0; tries -= 1) {
      const { error } = await page.run(async ({ backendClient, ecritureImmediate }) =>
        ecritureImmediate(backendClient.from('support_threads').insert(row)),
      );
      log.push(`form ${row.subject}: ${error?.message ?? 'saved'}`);
      failed = error !== null;
    }
    // A form given up after an error is recorded as well, marked as unsure because its row may
    // have arrived all the same. Later steps leave unsure threads alone.
    threads.push(newThread(row.id, row.subject, user!, failed));
  }

  /** The phone may end the app at any moment: while it sends what waits, or before it has answered a write. */
  async function restart(page: Page, thread: Thread | null): Promise<void> {
    // With a thread this changes one of its fields, without one it inserts a new row.
    const value = `${run}-${(written += 1)}`;
    const id = thread?.id ?? randomUUID();
    const field = pick(FIELDS);
    let answer: { error: unknown } | null = null;
    // Neither start is awaited, so sending the outbox and the new write overlap when the page is
    // closed.
    page.start(({ flushOutbox }) => flushOutbox());
    page.start(async ({ backendClient }) => {
      const table = backendClient.from('support_threads');
      const row = { id, subject: value, category: run };
      const change: Changes<'support_threads'> = { [field]: value };
      answer = await (thread ? table.update(change).eq('id', id) : table.insert(row));
    });
    // Anything from 0 to 149 turns, so the app may end before, during or after the write.
    await time.turns(below(150));
    // The cast is needed because TypeScript does not see the assignment inside the callback and
    // takes answer for null. An answer settles the matter: it is unsure only with an error.
    // Without one, the write counts as sure only if its value was in a sent body and no 403 has
    // been arranged so far.
    const heard = answer as { error: unknown } | null;
    // A refusal may have come that the app had no time to show.
    const unsure = heard ? heard.error !== null : refusing || !page.sent.some((body) => body.includes(value));
    page.close();
    log.push(`the app ends while it writes ${thread ? `${thread.subject} ${field}=` : ''}${value}; unsure: ${unsure}`);
    if (thread) thread.changes[field].push({ value, by: 'app', unsure, blind: !thread.known });
    else threads.push(newThread(id, value, user!, unsure));
    // The closed page leaves the list before a new one joins it, so later steps cannot pick it and
    // there is again at least one.
    pages.splice(pages.indexOf(page), 1);
    await open();
  }

  /** One change, or two in a row without waiting for the first. */
  async function update(page: Page, thread: Thread, field: Field, immediate = false): Promise<void> {
    const values = Array.from({ length: 1 + below(2) }, () => `v${(written += 1)}`);
    // Both changes start before either is answered, so their order has to be kept by the app.
    const results = await page.run(async ({ backendClient, ecritureImmediate }) =>
      Promise.all(
        values.map((value) => {
          const row: Changes<'support_threads'> = { [field]: value };
          const change = backendClient.from('support_threads').update(row).eq('id', thread.id);
          return immediate ? ecritureImmediate(change) : change;
        }),
      ),
    );
    // The last change by the other user is the one that this write could replace without the phone
    // having seen it.
    const theirs = thread.changes[field].findLast(({ by }) => by === 'other');
    // That takes a phone without network, a write that may wait, a copy of the row, and a change
    // made by the other user in the meantime. The outbox is read only if all of this holds.
    const mayHide = offline && !immediate && thread.known && theirs?.unseen;
    const hides = mayHide && !(await waitsBlind(page, thread, field)) ? theirs.value : undefined;
    // A plain update that fails was not accepted and is forgotten. An immediate one that fails may
    // still have reached the backend, so it is kept as unsure.
    results.forEach(({ error }, i) => {
      log.push(`update ${thread.subject} ${field}=${values[i]}: ${error?.message ?? 'accepted'}`);
      if (!error || immediate)
        thread.changes[field].push({
          value: values[i]!,
          by: 'app',
          unsure: error !== null,
          hides,
          blind: !thread.known,
        });
    });
  }

  /** Whether a change still waits that the phone made without a copy of the row: it replaces theirs before later ones. */
  async function waitsBlind(page: Page, thread: Thread, field: Field): Promise<boolean> {
    const waiting = await page.run(({ readOutbox }) => readOutbox());
    const blind = thread.changes[field].filter((change) => change.blind);
    // The quotes keep v1 from matching a body that holds "v12".
    return blind.some(({ value }) => waiting.some(({ body }) => body?.includes(`"${value}"`)));
  }

  async function remove(page: Page, thread: Thread): Promise<void> {
    const { error } = await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').delete().eq('id', thread.id),
    );
    log.push(`delete ${thread.subject}: ${error?.message ?? 'accepted'}`);
    // A deleted thread is not picked again, and after an error it stays in use.
    thread.deleted = !error;
  }

  async function updateByOther(thread: Thread, field: Field): Promise<void> {
    const value = `other${(written += 1)}`;
    // A column name cannot be a parameter, so the field is written into the text; it comes from
    // FIELDS, while id and value are passed as parameters.
    const changed = await sql(`update support_threads set ${field} = $2 where id = $1 returning id`, [
      thread.id,
      value,
    ]);
    log.push(`other user: ${thread.subject} ${field}=${value}: ${changed.length} row`);
    // What was written while the phone had no copy of the row may wait, and then replaces it.
    const unsure = thread.changes[field].some(({ blind }) => blind);
    // No row changes while the thread's insert still waits on the phone, and then there is nothing
    // to expect. Without network the phone cannot have seen the change, which setNetwork later
    // clears.
    if (changed.length > 0) thread.changes[field].push({ value, by: 'other', unsure, unseen: offline });
  }

  /** Lists ask for all columns or for a few. */
  async function read(page: Page): Promise<void> {
    // '*' stands twice so that half of the reads fetch whole rows.
    const columns = pick(['*', '*', 'id, category', 'id, subject, priority']);
    const { data } = await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').select(columns).eq('category', run),
    );
    const rows = (data ?? []) as unknown as Partial<FoundThread>[];
    log.push(`read ${columns}: ${rows.length} rows`);
    // Only a row with all of FIELDS counts as a copy on the phone; 'id, category' does not make a
    // thread known.
    const whole = rows.filter((row) => FIELDS.every((field) => field in row)).map(({ id }) => id);
    for (const thread of threads) thread.known ||= whole.includes(thread.id);
  }

  async function receiveNotice(): Promise<void> {
    // One millisecond passes first, so that each notice is newer than the one before.
    await time.pass(1);
    const text = `insert into notifications (user_id, category, title, created_at)
      select id, $1, 'Cours annulé', $2 from profiles where email = $3 returning id`;
    const [row] = await sql<{ id: string }>(text, [run, new Date(time.now).toISOString(), USERS[0]]);
    notices.push({ id: row!.id, shown: false, read: false });
    log.push(`notice ${notices.length}`);
  }

  /** The user looks at the notices, and may mark them all as read. */
  async function readNotices(page: Page): Promise<void> {
    const marks = below(2) === 0;
    const { ids, success } = await page.run(async (app) => {
      const me = app.storedUserId()!;
      // A list that fails to load counts as no notices shown, and then nothing is marked.
      const shown = await app.fetchUserNotifications(me).catch(() => []);
      const marked = marks && shown.length > 0 ? await app.markAllNotificationsRead(me) : null;
      return { ids: shown.map(({ id }) => id), success: marked?.success };
    });
    log.push(`${ids.length} notices shown, marked: ${success}`);
    // read has three values: true must be read at the end, false must not be, and null allows
    // both. If marking succeeds with notice 1 shown and notice 2 not, 1 becomes true and 2 null,
    // since the call covers all of them. A failed marking gives null too, but a true stays true.
    for (const notice of notices) {
      notice.shown ||= ids.includes(notice.id);
      if (success !== undefined) notice.read = notice.read || (success && notice.shown ? true : null);
    }
  }

  function setNetwork(network: 'good' | 'none' | 'dead'): void {
    log.push(`network: ${network}`);
    offline = network === 'none';
    const changes = threads.flatMap((thread) => Object.values(thread.changes).flat());
    // Both 'good' and 'dead' end the time in which the other user's changes count as unseen.
    if (!offline) for (const change of changes) change.unseen = false;
    phone.setNetwork(network);
  }

  async function step(): Promise<void> {
    const page = pick(pages);
    // Only the three newest usable threads of the current user are offered, so changes pile up on
    // the same rows.
    const there = threads.filter((one) => !one.deleted && !one.unsure && one.user === user).slice(-3);
    const thread = there.length > 0 ? pick(there) : null;
    const dice = below(100);
    // A login needs the network, so it is restored before the next attempt.
    if (!user) setNetwork('good');
    if (!user || dice < 3) return signIn(pick(USERS));
    // Until there is a thread to work on, every roll from 3 up inserts one.
    if (dice < 13 || !thread) return insert(page);
    if (dice < 17) return fillIn(page);
    // Rolls 17 to 36 update, and the first four of these do so immediately.
    if (dice < 37) return update(page, thread, pick(FIELDS), dice < 21);
    if (dice < 47) return updateByOther(thread, pick(FIELDS));
    if (dice < 50) return remove(page, thread);
    if (dice < 59) return read(page);
    if (dice < 62) return receiveNotice();
    // For the second user rolls 62 to 64 fall through to a restart, as the notices belong to the
    // first.
    if (dice < 65 && user === USERS[0]) return readNotices(page);
    if (dice < 72) return restart(page, pick([thread, null]));
    if (dice < 75 && pages.length < 2) {
      log.push('second tab');
      return open();
    }
    // Rolls 72 to 74 also end here once two tabs are open.
    if (dice < 84) return setNetwork(pick(['good', 'good', 'none', 'none', 'dead']));
    if (dice < 92) {
      const trouble = pick(TROUBLES);
      const match = pick(['^(POST|PATCH) /rest', '^GET /rest', '^POST /auth', '.']);
      log.push(`fault: ${JSON.stringify(trouble)} for ${match}`);
      refusing ||= trouble.status === 403;
      return phone.fault({ match, times: 1 + below(3), ...trouble });
    }
    if (dice < 94) {
      time.clockError = pick([0, -2, -26, 30]) * HOUR;
      return void log.push(`the phone's clock is ${time.clockError / HOUR} h ahead`);
    }
    // The longest wait is more than an hour, the shortest a second.
    const seconds = pick([1, 5, 50, 4_000]);
    log.push(`${seconds} s pass`);
    return time.pass(seconds * 1000);
  }

  await open();
  await signIn(USERS[0]);
  for (let i = 0; i < STEPS; i += 1) await step();

  // The network and the faults are put right first, so that the minute that follows can be used
  // for sending.
  phone.setNetwork('good');
  await phone.fault(null);
  await time.pass(60_000);
  // What a user wrote who was signed out since is kept until then.
  for (const email of USERS) {
    await signIn(email);
    await time.pass(120_000);
  }

  // Deleting with returning reads the result and clears the trial's rows in one go.
  const found = await sql<FoundThread>('delete from support_threads where category = $1 returning *', [run]);
  const marked = await sql<{ id: string; is_read: boolean }>(
    'delete from notifications where category = $1 returning id, is_read',
    [run],
  );
  const unsaved = told.flat();
  const lost = lostWork(threads, found, unsaved);
  for (const { id, read: expected } of notices) {
    const { is_read } = marked.find((one) => one.id === id)!;
    const refused = unsaved.some((item) => item.table === 'notifications');
    // Reports a notice that is read though nobody marked it, or one still unread after a marking
    // that succeeded, unless the user was told of a failure. A null passes either way.
    if (is_read ? expected === false : expected && !refused) lost.push(`notice ${id}: read ${is_read}`);
  }
  const subjects = found.map((row) => row.subject);
  const doubled = subjects.filter((subject, i) => subjects.indexOf(subject) !== i);

  // Closes and resets what the trial has changed on the phone, so that the same one can serve
  // another seed.
  for (const page of pages) page.close();
  phone.wipe();
  time.clockError = 0;
  return { seed, lost, doubled, log };
}

/** Random numbers that are the same for the same seed. */
function generator(seed: number): () => number {
  // The state stays a 32-bit integer through | 0 and Math.imul. At the end >>> 0 makes the result
  // unsigned, and dividing by 2^32 keeps it below 1, so below(n) never reaches n.
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
