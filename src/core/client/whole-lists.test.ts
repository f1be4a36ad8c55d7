/*
 * Tries the reading of whole lists against a test backend: the keys in `KEYS` are compared with
 * those of the database, then 2,400 lessons are read through the app's service and through the
 * bare client. The tests share one device and its rows, so their order counts: the last one needs
 * what the second has inserted.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { openTestDevice } from '../../../testing/test-device';
import { KEYS } from './whole-lists';

let device: Awaited<ReturnType<typeof openTestDevice>>;
const sql = <T>(text: string, ...values: unknown[]) => device.backend.db.full((tx) => tx.query<T>(text, values));

beforeAll(async () => {
  device = await openTestDevice();
});
afterAll(() => device.backend.close());

it('knows what tells the rows of each table apart', async () => {
  // A plain `id` is left out, being the fallback of `wholeList`. The comparison is exact: a new
  // table with another key fails here until `KEYS` names it, columns in index order.
  const keys = await sql<{ name: string; key: string }>(
    `select c.relname as name, string_agg(a.attname, ',' order by array_position(i.indkey::int2[], a.attnum)) as key
     from pg_class c join pg_index i on i.indrelid = c.oid and i.indisprimary
     join pg_attribute a on a.attrelid = c.oid and a.attnum = any (i.indkey)
     where c.relnamespace = 'public'::regnamespace group by c.relname having string_agg(a.attname, ',') <> 'id'`,
  );
  expect(KEYS).toEqual(Object.fromEntries(keys.map(({ name, key }) => [name, key])));
});

it('gives the 2,400 lessons of a teacher’s year', async () => {
  const year = ['2031-01-01T00:00:00Z', '2032-01-01T00:00:00Z'] as const;
  const [session] = await sql<{ id: string }>('select id from sessions where teacher_id = $1 limit 1', DEMO.prof);
  // Whole-number division puts eight lessons at one instant on each of 300 days, so their date
  // alone gives them no fixed order.
  await sql(
    `insert into courses (session_id, course_date, duration_min)
     select $1, $2::timestamptz + n / 8 * interval '1 day', 60 from generate_series(0, 2399) n`,
    session!.id,
    year[0],
  );
  const { fetchCoursesInRange } = await import('../lessons/courses-service');

  await device.signIn('prof@nuvrel.test');
  expect(await fetchCoursesInRange(...year, null, DEMO.prof)).toHaveLength(2400);

  // The office reads the tables.
  await device.signIn('admin@nuvrel.test');
  const lessons = await fetchCoursesInRange(...year, null, DEMO.prof);
  expect(new Set(lessons.map(({ id }) => id)).size).toBe(2400);
});

it('asks once where the first answer was not full, and leaves a limit as it is', async () => {
  const { backendClient } = await import('../backend-client');
  const asked = vi.fn(fetch);
  vi.stubGlobal('fetch', asked);
  const rows = async (limit?: number) => {
    const list = backendClient.from('courses').select('id', { count: 'exact' }).gte('course_date', '2031-01-01');
    const { data, count } = await (limit ? list.limit(limit) : list);
    return [data?.length, count, asked.mock.calls.splice(0).length];
  };
  expect(await rows(1000)).toEqual([1000, 2400, 1]);
  // The first answer is full, so the list is read anew from offset 0: 1,000, 1,000 and 400 rows,
  // which makes four requests.
  expect(await rows()).toEqual([2400, 2400, 4]);
  await sql(`delete from courses where course_date >= '2031-05-06'`);
  // 125 days of eight leave exactly 1,000: only the empty page at offset 1,000 ends the reading.
  expect(await rows()).toEqual([1000, 1000, 3]);
  await sql(`delete from courses where course_date >= '2031-05-05'`);
  expect(await rows()).toEqual([992, 992, 1]);
  device.reconnect();
});
