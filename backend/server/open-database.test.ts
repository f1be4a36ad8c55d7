/*
 * Opens real databases, one in a folder and one in memory, to check what the rest of the backend
 * relies on: data that outlives a run, a time that comes from the given clock, and a feed of
 * changes. The feed is heard through a listener on the same database, in the order of the commits.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { openDatabase } from './open-database';

const ID = 'a0000000-0000-4000-8000-000000000001';

it('keeps its data between runs, and tells time by the clock that it is given', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'nuvrel-'));
  try {
    let now = Date.parse('2026-03-10T12:00:00Z');
    // The folder "data" doesn't exist yet, so opening has to make it. The clock reads the variable
    // at each call, and moving that moves the time of the database.
    const options = { dataDir: join(folder, 'data', 'database'), clock: () => now };
    const first = await openDatabase(options);
    await first.full((tx) => tx.query(`insert into profiles (id, role) values ($1, 'teacher')`, [ID]));
    await first.engine.close();

    // The folder now holds a database, so no fresh schema is loaded over the teacher's row.
    const second = await openDatabase(options);
    now += 3_600_000;
    const caller = { sub: ID, role: 'authenticated', aal: 'aal1', session_id: ID, exp: 0 } as const;
    await second.as(caller, (tx) => tx.query(`select rpc_presence_heartbeat('tab')`));
    const times = await second.full((tx) =>
      tx.query(
        `select created_at::text, last_seen_at::text, now()::text from profiles join user_presence on user_id = id`,
      ),
    );
    // The profile keeps 12:00 from the first run; the heartbeat and now() show 13:00, which is
    // 3,600,000 ms later.
    expect(times).toEqual([
      { created_at: '2026-03-10 12:00:00+00', last_seen_at: '2026-03-10 13:00:00+00', now: '2026-03-10 13:00:00+00' },
    ]);
    await second.engine.close();
  } finally {
    await rm(folder, { recursive: true });
  }
});

it('announces changes of published tables by key, once they are sure', async () => {
  const db = await openDatabase({ clock: Date.now });
  const heard: unknown[] = [];
  await db.listen('feed', (payload) => heard.push(JSON.parse(payload)));
  const book = { type: 'INSERT', table: 'books', key: { id: ID } };

  await db.full(async (tx) => {
    // Postgres takes less than 8000 bytes in a notice by default, so a row with this title could
    // not travel whole; the key can.
    await tx.query('insert into books (id, title) values ($1, $2)', [ID, 'x'.repeat(10_000)]);
    await tx.query(`insert into managed_subjects (key, name_fr) values ('coran', 'Coran')`); // not published
  });
  await db
    .full(async (tx) => {
      // Postgres sends notices at commit, so this deletion, undone by the error, must not be
      // heard.
      await tx.query('delete from books');
      throw new Error('undo');
    })
    .catch(() => {});
  await db.full((tx) => tx.query(`update books set title = 'y'`));
  await db.full((tx) => tx.query('delete from books'));

  expect(heard).toEqual([book, { ...book, type: 'UPDATE' }, { ...book, type: 'DELETE' }]);
  await db.engine.close();
});
