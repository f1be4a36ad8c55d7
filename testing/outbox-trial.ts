import type { Fault, Page, Phone } from './simulated-phone';

const USER = 'admin@nuvrel.test';
const FIELDS = ['priority', 'category_other', 'last_message_role'] as const;
const STEPS = 30;
const TROUBLES: Omit<Fault, 'match' | 'times'>[] = [
  { status: 403 },
  { status: 503 },
  { drop: 'before' },
  { drop: 'after' },
  { drop: 'silent' },
];

type Field = (typeof FIELDS)[number];

/** A row that the app wrote, with the last value accepted for each field, and those that another user has set since. */
interface Thread {
  id: string;
  subject: string;
  accepted: Partial<Record<Field, string>>;
  byOthers: Set<Field>;
  deleted: boolean;
}

export interface TrialResult {
  seed: number;
  lost: string[];
  doubled: string[];
  /** What happened, step by step. */
  log: string[];
}

/**
 * One user, one or two tabs, a network and a backend that fail at random. At the end every write that the app has
 * accepted must stand on the backend once, unless another user changed it or the user was told. The seed replays it.
 */
export async function runTrial(phone: Phone, seed: number): Promise<TrialResult> {
  const random = generator(seed);
  const below = (n: number) => Math.floor(random() * n);
  const pick = <T>(all: readonly T[]): T => all[below(all.length)]!;
  const { time, backend } = phone;

  const run = `trial-${seed}`;
  const log: string[] = [];
  const threads: Thread[] = [];
  const pages: Page[] = [];
  const told: Page['told'][] = [];
  let written = 0;

  const open = async () => {
    const page = await phone.openPage();
    pages.push(page);
    told.push(page.told);
    await page.run(async ({ bootOfflineSync }) => bootOfflineSync());
  };

  async function insert(page: Page): Promise<void> {
    const subject = `${run}-${(written += 1)}`;
    const { data, error } = await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').insert({ subject, category: run }).select('id').single(),
    );
    log.push(`insert ${subject}: ${error?.message ?? 'accepted'}`);
    if (data) threads.push({ id: data.id, subject, accepted: {}, byOthers: new Set(), deleted: false });
  }

  /** The phone may end the app at any moment: while it sends what waits, or before it has answered a write. */
  async function restart(page: Page): Promise<void> {
    const subject = `${run}-${(written += 1)}`;
    log.push(`restart during the insert of ${subject}`);
    page.start(({ flushOutbox }) => flushOutbox());
    page.start(async ({ backendClient }) => backendClient.from('support_threads').insert({ subject, category: run }));
    await time.turns(below(60));
    page.close();
    pages.splice(pages.indexOf(page), 1);
    await open();
  }

  /** One change, or two in a row without waiting for the first. */
  async function update(page: Page, thread: Thread, field: Field): Promise<void> {
    const values = Array.from({ length: 1 + below(2) }, () => `v${(written += 1)}`);
    const results = await page.run(async ({ backendClient }) =>
      Promise.all(
        values.map((value) =>
          backendClient
            .from('support_threads')
            .update({ [field]: value })
            .eq('id', thread.id),
        ),
      ),
    );
    results.forEach(({ error }, i) => {
      log.push(`update ${thread.subject} ${field}=${values[i]}: ${error?.message ?? 'accepted'}`);
      if (error) return;
      thread.accepted[field] = values[i];
      thread.byOthers.delete(field);
    });
  }

  async function remove(page: Page, thread: Thread): Promise<void> {
    const { error } = await page.run(async ({ backendClient }) =>
      backendClient.from('support_threads').delete().eq('id', thread.id),
    );
    log.push(`delete ${thread.subject}: ${error?.message ?? 'accepted'}`);
    thread.deleted = !error;
  }

  async function updateByOther(thread: Thread, field: Field): Promise<void> {
    const value = `other${(written += 1)}`;
    const sql = `update support_threads set ${field} = $2 where id = $1 returning id`;
    const changed = await backend.db.full((tx) => tx.query(sql, [thread.id, value]));
    log.push(`other user: ${thread.subject} ${field}=${value}: ${changed.length} row`);
    if (changed.length > 0) thread.byOthers.add(field);
  }

  async function step(): Promise<void> {
    const page = pick(pages);
    const there = threads.filter((one) => !one.deleted);
    const thread = there.length > 0 ? pick(there) : null;
    const dice = below(100);
    if (dice < 15 || !thread) return insert(page);
    if (dice < 40) return update(page, thread, pick(FIELDS));
    if (dice < 50) return updateByOther(thread, pick(FIELDS));
    if (dice < 53) return remove(page, thread);
    if (dice < 60) {
      await page.run(async ({ backendClient }) => backendClient.from('support_threads').select().eq('category', run));
      return void log.push('read');
    }
    if (dice < 67) return restart(page);
    if (dice < 72 && pages.length < 2) {
      log.push('second tab');
      return open();
    }
    if (dice < 82) {
      const network = pick(['good', 'good', 'none', 'dead'] as const);
      log.push(`network: ${network}`);
      return phone.setNetwork(network);
    }
    if (dice < 92) {
      const trouble = pick(TROUBLES);
      const match = pick(['^(POST|PATCH) /rest', '^GET /rest', '^POST /auth', '.']);
      log.push(`fault: ${JSON.stringify(trouble)} for ${match}`);
      return phone.fault({ match, times: 1 + below(3), ...trouble });
    }
    const seconds = pick([1, 5, 50, 4_000]);
    log.push(`${seconds} s pass`);
    return time.pass(seconds * 1000);
  }

  const signIn = () =>
    pages[0]!.run(async ({ createSignIn, storedUserId }) => {
      if (!storedUserId()) await createSignIn(() => {}).login(USER, 'nuvrel-demo');
    });

  await open();
  await signIn();
  for (let i = 0; i < STEPS; i += 1) await step();

  phone.setNetwork('good');
  await phone.fault(null);
  await time.pass(60_000);
  await signIn(); // what a user wrote who was signed out since is kept until then
  await time.pass(120_000);

  type Found = { id: string; subject: string } & Record<Field, string | null>;
  const found = await backend.db.full((tx) =>
    tx.query<Found>('delete from support_threads where category = $1 returning *', [run]),
  );
  const unsaved = told.flat();
  const lost = threads.flatMap(({ id, subject, accepted, byOthers, deleted }) => {
    const row = found.find((one) => one.id === id);
    const wasTold = (field?: Field) =>
      unsaved.some((item) => item.rowId === id && (!field || item.fields.includes(field) || item.kind === 'insert'));
    if (deleted) return !row || wasTold() ? [] : [`the deletion of ${subject}`];
    if (!row) return wasTold() ? [] : [subject];
    return FIELDS.filter((field) => accepted[field] && row[field] !== accepted[field])
      .filter((field) => !byOthers.has(field) && !wasTold(field))
      .map((field) => `${subject} ${field}: ${row[field]} instead of ${accepted[field]}`);
  });
  const subjects = found.map((row) => row.subject);
  const doubled = subjects.filter((subject, i) => subjects.indexOf(subject) !== i);

  for (const page of pages) page.close();
  phone.wipe();
  return { seed, lost, doubled, log };
}

/** Random numbers that are the same for the same seed. */
function generator(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
