/*
 * Checks the filled demo from two sides: what each account can read and change through a signed-in
 * client, and whether the planned lessons agree with each other, asked straight from the database.
 * All tests share one backend, filled once, with a clock that stands still at NOW. One test does
 * change a hand-in's text, so a new test should not count on that text.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { version } from '../../package.json';
import { createBackend, type Backend } from '../server/backend';
import { PASSWORD, signedIn } from '../server/testing';
import { DEMO, DEMO_ACCOUNTS } from './demo';

// Just before midnight in Paris, the day before the clocks change: later today is tomorrow there.
const NOW = Date.parse('2026-03-28T22:40:00Z');

let backend: Backend;
// The demo's accounts are created with the password from these settings, so it has to be the one
// that the tests sign in with.
beforeAll(async () => {
  backend = await createBackend({ clock: () => NOW, settings: { demoPassword: PASSWORD }, demo: true });
});
// Closes the shared backend after the last test, not after each one.
afterAll(() => backend.close());

/**
 * These ids are derived from names, so they are known without asking the database.
 */
const { eleve, soeur, adulte, parentEleve, fils } = DEMO;

// Each line holds an account, the students whose payments it may see, and the children linked to
// it. A student who is also a parent, like parent.eleve, sees payments of both kinds but has one
// child.
it.each([
  ['eleve', [eleve], []],
  ['adulte', [adulte], []],
  ['parent', [eleve, soeur], [eleve, soeur]],
  ['parent.eleve', [parentEleve, fils], [fils]],
  ['prof', [], []],
  ['prof2', [], []],
])('shows %s the own rows and nobody else’s', async (name, payers, children) => {
  const client = await signedIn(backend, `${name}@nuvrel.test`);
  const { data: user } = await client.auth.getUser();
  // Asks without a filter, so the answer shows what the account is allowed to see. The error is
  // checked first, since a failed query must not pass for an empty list; doubles and order are
  // removed to compare ids alone.
  const column = async (table: string, key: string) => {
    const { data, error } = await client.from(table).select(key);
    expect(error).toBeNull();
    return [...new Set((data as unknown as Record<string, string>[]).map((row) => row[key]))].sort();
  };
  // Also fails when the account has no notification at all.
  expect(await column('notifications', 'user_id')).toEqual([user.user!.id]);
  // Sorts a copy, because sort would reorder the table of cases itself.
  expect(await column('payments', 'student_id')).toEqual([...payers].sort());
  expect(await column('parent_children', 'child_id')).toEqual([...children].sort());
  expect((await column('courses', 'id')).length).toBeGreaterThan(3);
});

it('lets a parent hand in for a child alone, and a teacher change no payment', async () => {
  const parent = await signedIn(backend, 'parent@nuvrel.test');
  // The update returns the rows it changed, and those are the only sign of whether it was let
  // through.
  const handIn = (student: string) =>
    parent.from('book_homework_submissions').update({ content: 'Fait' }).eq('student_id', student).select('student_id');
  expect((await handIn(eleve)).data).toContainEqual({ student_id: eleve });
  // Rows out of reach are passed over without an error: the update succeeds and changes nothing.
  expect(await handIn(adulte)).toMatchObject({ data: [], error: null });
  const teacher = await signedIn(backend, 'prof@nuvrel.test');
  const paid = await teacher.from('payments').update({ status: 'paid' }).eq('student_id', eleve).select();
  expect(paid).toMatchObject({ data: [], error: null });
});

it('lets the office see everything', async () => {
  // The cast matters for the comparison below: count(*) is a bigint in PostgreSQL, and the client
  // reports a plain number.
  const [all] = await backend.db.full((tx) => tx.query<{ count: number }>('select count(*)::int from payments'));
  // Relies on the order of the accounts: the last two must be those that see every payment.
  for (const { email } of DEMO_ACCOUNTS.slice(-2)) {
    const { count } = await (await signedIn(backend, email)).from('payments').select('id', { count: 'exact' });
    expect(count).toBe(all!.count);
  }
});

it('has the lessons of each session on its weekly slots', async () => {
  // Looks for lessons that miss every weekly slot of their session; a lesson with an original_date
  // is left out. Day and time are compared as clocks in Paris show them, so a slot survives the
  // change of clocks: Saturday 28 March at 17:00 UTC is day 6 at 18:00, and a week later the same
  // slot falls at 16:00 UTC.
  const strays = await backend.db.full((tx) =>
    tx.query(
      `select s.ref, c.course_date from courses c join sessions s on s.id = c.session_id
       cross join lateral (select c.course_date at time zone 'Europe/Paris' as here) p
       where c.original_date is null and not exists (
         select 1 from jsonb_to_recordset(s.weekly_slots) as slot (dow int, hour int, minute int)
         where (slot.dow, slot.hour, slot.minute)
           = (extract(dow from here), extract(hour from here), extract(minute from here)))`,
    ),
  );
  expect(strays).toEqual([]);
});

it('gives no teacher two lessons at once', async () => {
  // Comparing ids with "less than" gives each pair once and never pairs a lesson with itself. A
  // range leaves out its end, so a lesson until 18:00 and one from 18:00 do not clash. Lessons of
  // any other status take no time.
  const clashes = await backend.db.full((tx) =>
    tx.query(
      `with lessons as (
         select c.id, s.teacher_id, s.ref, tstzrange(c.course_date, c.course_date + c.duration_min * interval '1 minute') as span
         from courses c join sessions s on s.id = c.session_id where c.status in ('scheduled', 'done'))
       select a.ref, b.ref as other, a.span from lessons a
       join lessons b on a.teacher_id = b.teacher_id and a.id < b.id and a.span && b.span`,
    ),
  );
  expect(clashes).toEqual([]);
});

it('has a lesson that the child can enter, and tells phones the newest version', async () => {
  const client = await signedIn(backend, 'eleve@nuvrel.test');
  const { data } = await client.from('courses').select('course_date').eq('id', DEMO.coursImminent).single();
  // Measured from the fixed clock, not from the real time of the run.
  const minutes = (Date.parse(data!.course_date) - NOW) / 60_000;
  expect(minutes).toBeGreaterThan(0);
  expect(minutes).toBeLessThanOrEqual(15);

  // The request goes straight to the backend's handler, without a network and without signing in,
  // as the address is public.
  const address = client.storage.from('appli-bureau').getPublicUrl('android.json').data.publicUrl;
  expect(await (await backend.handle(new Request(address))).json()).toEqual({ version });
});
