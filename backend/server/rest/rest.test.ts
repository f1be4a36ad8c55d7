/*
 * Exercises the REST handler by passing it Request objects directly, mostly through the public
 * client library with its fetch replaced, and with raw addresses where the exact answer or an
 * unusual request matters. One database is opened and filled before the first test and shared to
 * the end, so the tests rely on running in order. Rows, functions and schema changes made by one
 * block stay for the next unless the test removes them. Expectations therefore trace back to the
 * rows inserted in the first beforeAll, such as four templates, two courses and one session.
 */
import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import type { Caller, Context } from '../context';
import type { Database } from '../database';
import { openDatabase } from '../open-database';
import { rest } from './rest';

/**
 * Pads the number to twelve digits, so id(5) ends in `000000000005`. The ids are valid UUIDs and
 * sort as their numbers do, which the ordering tests use.
 */
const id = (n: number) => `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`;
const OFFICE = id(1);
const TEACHER = id(2);
const AMINA = id(3);
const BILAL = id(4);
const SESSION = id(5);
const LESSON = id(6);

let db: Database;
let office: SupabaseClient;

/**
 * Signed-in callers differ only in `sub`; a signed-out caller is null instead.
 */
const callerOf = (sub: string): Caller => ({ sub, role: 'authenticated', aal: 'aal1', session_id: id(0), exp: 0 });

/**
 * Building a Request first gives the handler the method, headers and body in the form a server
 * would receive. Only `db` is supplied from the context, and the cast covers for the rest.
 */
const send = (caller: Caller, input: RequestInfo | URL, init?: RequestInit) => {
  const request = new Request(input, init);
  return rest(request, new URL(request.url), caller, { db } as Context);
};

/** The public client library, with the service in place of the network. */
const clientOf = (caller: Caller) =>
  createClient('http://backend', 'key', {
    auth: { persistSession: false },
    global: { fetch: (input, init) => send(caller, input, init) },
    realtime: { transport: WebSocket as never },
  });

/** A request as it stands, for what the library would not send. */
const get = (path: string, init?: RequestInit) => send(callerOf(OFFICE), `http://backend/rest/v1/${path}`, init);

/**
 * Holds the signs that separate or quote things in the query language, the wildcards of `like`,
 * and an SQL quote. A filter that reads any of them as syntax misses the row with this name.
 */
const FULL_OF_SIGNS = String.raw`1,"2",(3),{4},\5\,50%_*,'6' or.eq.7`;
/**
 * Puts a backslash before each backslash and double quote, so `"2"` becomes `\"2\"`. The reader
 * undoes this inside quoted values, which is why the `in` and `or` cases need this form while `eq`
 * takes the bare text.
 */
const escaped = FULL_OF_SIGNS.replace(/[\\"]/g, String.raw`\$&`);

beforeAll(async () => {
  db = await openDatabase({ clock: () => Date.parse('2026-03-01T12:00:00Z') });
  // This profile is written straight to the database, because the rows below are inserted through
  // the service by this very caller.
  await db.full((tx) => tx.query('insert into profiles (id, role) values ($1, $2)', [OFFICE, 'admin']));
  office = clientOf(callerOf(OFFICE));
  // Rows that others refer to come first: the profiles before the teacher, the teacher before the
  // payroll, the session before its students and courses. Another order would break foreign keys.
  const rows: [string, object | object[]][] = [
    [
      'profiles',
      [
        { id: TEACHER, role: 'teacher', first_name: 'Zayd' },
        { id: AMINA, role: 'student', first_name: 'Amina' },
        { id: BILAL, role: 'student', first_name: 'Bilal' },
      ],
    ],
    ['teachers', { id: TEACHER, subjects: ['Coran', 'Tajwîd, avancé'], status: 'active' }],
    ['teacher_payroll', { teacher_id: TEACHER, hourly_rate: 120.5 }],
    ['sessions', { id: SESSION, student_id: AMINA, teacher_id: TEACHER, subject: 'Coran' }],
    [
      'session_students',
      [
        { session_id: SESSION, student_id: AMINA },
        { session_id: SESSION, student_id: BILAL },
      ],
    ],
    [
      'courses',
      [
        { id: LESSON, session_id: SESSION, course_date: '2026-03-03T18:00:00+01:00' },
        { id: id(7), session_id: null, course_date: '2026-03-04T17:00:00Z' },
      ],
    ],
    [
      'tracking_templates',
      [
        {
          name: FULL_OF_SIGNS,
          display_order: 1,
          fields: { kind: 'a', sizes: [1, 2], deep: { 'full name': 'x' } },
          is_active: true,
        },
        { name: FULL_OF_SIGNS.replace('%', '!'), display_order: 2, fields: [{ kind: 'b' }], is_active: false },
        { name: 'Plain', display_order: 3, fields: null, is_active: null },
        { name: 'null', display_order: 4, fields: { kind: 'c' }, is_active: true },
      ],
    ],
  ];
  // Inserts one table at a time to keep that order. The client returns failures in `error` rather
  // than throwing, so each is checked, with the table name as the label.
  for (const [table, values] of rows) {
    const { error } = await office.from(table).insert(values as never);
    expect(error, table).toBeNull();
  }
});

afterAll(() => db.engine.close());

describe('filters and order', () => {
  // Results are told apart by display_order, so the expected numbers say which templates come back
  // and in what sequence.
  const templates = () => office.from('tracking_templates').select('display_order');
  type Query = ReturnType<typeof templates>;

  // In the `not` case, `is_active` not null leaves 1, 2 and 4, and excluding (1,2) leaves 4. The
  // negated group matches 2 and 3 inside, so 1 and 4 remain. When ordering by `fields->>kind`,
  // rows 2 and 3 have no such value, one being a list and the other null, so they follow `c` and
  // `a`.
  it.each<[string, (query: Query) => PromiseLike<{ data: unknown; error: unknown }>, number[]]>([
    ['eq takes the value as it stands', (q) => q.eq('name', FULL_OF_SIGNS), [1]],
    ['in takes quoted values', (q) => q.in('name', [escaped, 'nobody']), [1]],
    ['or takes quoted values', (q) => q.or(`name.eq."${escaped}",display_order.eq.3`), [1, 3]],
    ['in with nothing finds nothing', (q) => q.in('name', []), []],
    ['the word null is a text', (q) => q.in('name', ['null']), [4]],
    ['like', (q) => q.like('name', 'Pl%'), [3]],
    ['ilike with stars', (q) => q.ilike('name', '*LAI*'), [3]],
    ['comparisons', (q) => q.gt('display_order', 1).lte('display_order', 3).neq('display_order', 2), [3]],
    ['is null, is true', (q) => q.or('is_active.is.null,and(is_active.is.true,display_order.gte.4)'), [3, 4]],
    ['not', (q) => q.not('is_active', 'is', null).not('display_order', 'in', '(1,2)'), [4]],
    ['a negated group inside a group', (q) => q.or('not.and(display_order.gt.1,display_order.lt.4)'), [1, 4]],
    ['a place in JSON', (q) => q.eq('fields->>kind', 'a'), [1]],
    [
      'a place in a list, a key with a space',
      (q) => q.or('fields->0->>kind.eq.b,fields->deep->>"full name".eq.x'),
      [1, 2],
    ],
    ['cs on an object', (q) => q.contains('fields', { kind: 'c' }), [4]],
    ['cs on a list', (q) => q.contains('fields', JSON.stringify([{ kind: 'b' }])), [2]],
    [
      'descending, without value last',
      (q) => q.order('is_active', { ascending: false, nullsFirst: false }).order('display_order'),
      [1, 4, 2, 3],
    ],
    ['by a place in JSON', (q) => q.order('fields->>kind', { ascending: false, nullsFirst: false }), [4, 1, 2, 3]],
    ['a range', (q) => q.range(1, 2), [2, 3]],
  ])('%s', async (_case, build, expected) => {
    const { data, error } = await build(templates()).then((answer) => answer);
    expect(error).toBeNull();
    expect((data as { display_order: number }[]).map((row) => row.display_order)).toEqual(expected);
  });

  // The only teacher has two subjects. `cs` needs all the listed ones to be present, `ov` needs
  // one in common, and `cd` needs the teacher's whole list to lie within the given one, so
  // `{Coran}` fails it. The quoted subject contains a comma and must still count as one element.
  it.each([
    ['cs.{Coran}', 1],
    ['cs.{"Tajwîd, avancé"}', 1],
    ['cs.{Coran,Arabe}', 0],
    ['ov.{Coran,Arabe}', 1],
    ['cd.{Coran}', 0],
  ])('list column: %s', async (filter, expected) => {
    const query = new URLSearchParams({ subjects: filter });
    expect(await (await get(`teachers?${query}`)).json()).toHaveLength(expected);
  });
});

// Compares the raw text because parsing would hide the differences. The lesson was stored as 18:00
// at +01:00 and must come back as 17:00 at +00:00, under its own name and under the alias `at`.
it('writes values as the database does', async () => {
  const answer = await get(`courses?select=course_date,session:sessions(price),at:course_date&id=eq.${LESSON}`);
  expect(await answer.text()).toBe(
    '[{"course_date":"2026-03-03T17:00:00+00:00","session":{"price":null},"at":"2026-03-03T17:00:00+00:00"}]',
  );
  // The price goes in as a string and is checked as text: a JavaScript number cannot hold 20
  // digits before the point, so parsing either way would round it.
  await office.from('sessions').update({ price: '12345678901234567890.50' }).eq('id', SESSION);
  expect(await (await get('sessions?select=price')).text()).toBe('[{"price":12345678901234567890.50}]');
});

describe('embedded tables', () => {
  const amina = { first_name: 'Amina' };

  // A relation can be named by table, column or constraint. A link to one row gives an object or
  // null, a link to many gives a list. In the nested case `!inner` drops the course without a
  // session, so one outer row remains; the hints on `profiles` are needed because a session leads
  // there in more than one way.
  it.each([
    [
      'by table, absent where there is none',
      'courses',
      'sessions(subject)',
      [{ sessions: { subject: 'Coran' } }, { sessions: null }],
    ],
    ['by column', 'sessions', 'student_id(first_name)', [{ student_id: amina }]],
    [
      'by constraint, one to one',
      'teachers',
      'pay:teacher_payroll!teacher_payroll_teacher_id_fkey(hourly_rate),profile:profiles!teachers_id_fkey(first_name)',
      [{ pay: { hourly_rate: 120.5 }, profile: { first_name: 'Zayd' } }],
    ],
    [
      'nested, with hints',
      'courses',
      'sessions!inner(student:profiles!student_id(first_name), session_students(student:profiles!student_id(first_name)))',
      [
        {
          sessions: {
            student: amina,
            session_students: [{ student: amina }, { student: { first_name: 'Bilal' } }],
          },
        },
      ],
    ],
  ])('%s', async (_case, table, select, expected) => {
    const { data, error } = await office.from(table).select(select);
    expect(error).toBeNull();
    expect(data).toEqual(expected);
  });

  it('are filtered, ordered and cut by their name; only !inner leaves out the outer row', async () => {
    // Order and limit are addressed to the alias `members`, not to the table. Amina is id(3) and
    // Bilal id(4), so descending order with a limit of one leaves Bilal.
    const members = await office
      .from('sessions')
      .select('members:session_students(student_id)')
      .order('student_id', { referencedTable: 'members', ascending: false })
      .limit(1, { referencedTable: 'members' });
    expect(members.data).toEqual([{ members: [{ student_id: BILAL }] }]);

    // The filter applies to the embedded session. When the teacher doesn't fit, `!inner` removes
    // the course and lowers the count to 0; without it both courses stay, each with `sessions`
    // null.
    const lessons = (join: string, teacher: string) =>
      office
        .from('courses')
        .select(`id, sessions${join}(subject)`, { count: 'exact' })
        .in('sessions.teacher_id', [teacher]);
    expect(await lessons('!inner', TEACHER)).toMatchObject({ count: 1, data: [{ id: LESSON }] });
    expect(await lessons('!inner', AMINA)).toMatchObject({ count: 0, data: [] });
    expect(await lessons('', AMINA)).toMatchObject({ count: 2, data: [{ sessions: null }, { sessions: null }] });
  });
});

describe('counts and ranges', () => {
  // The total is `*` unless a count is requested. With a count, a page smaller than the whole
  // gives 206, as in rows 1-2 of 4, and an offset beyond the total gives 416 with no
  // content-range. The requested range 2-9 is reported as 2-3, the rows really found.
  it.each([
    ['', {}, 200, '0-3/*'],
    ['', { prefer: 'count=exact' }, 200, '0-3/4'],
    ['?limit=2&offset=1', { prefer: 'count=exact' }, 206, '1-2/4'],
    ['', { range: '2-9' }, 200, '2-3/*'],
    ['?display_order=eq.9', { prefer: 'count=exact' }, 200, '*/0'],
    ['?offset=9', { prefer: 'count=exact' }, 416, null],
  ])('%s %j', async (query, headers, status, range) => {
    // HEAD must match GET in status and range and differ only in its empty body.
    for (const method of ['GET', 'HEAD']) {
      const answer = await get(`tracking_templates${query}`, { method, headers: headers as HeadersInit });
      expect([answer.status, answer.headers.get('content-range')]).toEqual([status, range]);
      if (method === 'HEAD') expect(await answer.text()).toBe('');
    }
  });
});

it('cuts every list at 1,000 rows, whatever limit is asked for, and says nothing', async () => {
  // Adds 1,001 courses to one session, one more than the cap. At five hours apart they span about
  // 209 days, less than the year requested from the function below.
  await db.full((tx) =>
    tx.query(
      `insert into courses (session_id, course_date) select $1, now() + n * interval '5 hours' from generate_series(1, 1001) n`,
      [SESSION],
    ),
  );
  // The same cap is checked on three kinds of list: a table's rows, an embedded list and the rows
  // of a function. The status stays 200, so a caller cannot tell from it that rows were cut.
  const lessons = await office.from('courses').select('id').limit(5000);
  const inside = await office.from('sessions').select('courses(id)').eq('id', SESSION).single();
  const year = { p_from: '2026-03-01', p_to: '2027-03-01' };
  const called = await office.rpc('rpc_teacher_busy_slots', { p_teacher_id: TEACHER, ...year });
  expect([lessons.data?.length, inside.data?.courses.length, called.data?.length]).toEqual([1000, 1000, 1000]);
  expect(lessons.status).toBe(200);
  // Restores the two original courses, on which later tests depend.
  await db.full((tx) => tx.query(`delete from courses where id not in ($1, $2)`, [LESSON, id(7)]));
});

describe('changes', () => {
  const subjects = () => office.from('managed_subjects');

  it('lets missing columns take their defaults, or null in a list of unlike rows', async () => {
    const one = await subjects().insert({ key: 'one', name_fr: 'Un' }).select('is_active').single();
    expect(one).toMatchObject({ status: 201, data: { is_active: true } });
    // The second row lacks `is_active`. For a list the client names the columns of all rows
    // together, so the gap becomes null; with defaultToNull off the column's default applies.
    const rows = [
      { key: 'two', name_fr: 'Deux', is_active: false },
      { key: 'three', name_fr: 'Trois' },
    ];
    const nulls = await subjects().insert(rows).select('is_active');
    expect(nulls.data).toEqual([{ is_active: false }, { is_active: null }]);
    // Inserts the same two keys again and expects that to succeed.
    const defaults = await subjects().insert(rows, { defaultToNull: false }).select('is_active');
    expect(defaults.data).toEqual([{ is_active: false }, { is_active: true }]);
  });

  it('merges or ignores a row that is there', async () => {
    // Each call writes the same kind and source_id, so only the first can insert; later ones meet
    // the existing row. The space after the comma in onConflict must be tolerated.
    const write = (annotations: object, ignoreDuplicates = false) =>
      office
        .from('correction_drafts')
        .upsert(
          { kind: 'homework', source_id: id(9), annotations },
          { onConflict: 'kind, source_id', ignoreDuplicates },
        )
        .select('annotations');
    expect((await write({ 0: [`it's "1"`] })).data).toEqual([{ annotations: { 0: [`it's "1"`] } }]);
    expect((await write({ 1: [] })).data).toEqual([{ annotations: { 1: [] } }]);
    // An ignored row is not returned, hence the empty list; the read that follows shows that the
    // second write is still in place.
    expect((await write({ 2: [] }, true)).data).toEqual([]);
    const kept = await office.from('correction_drafts').select('annotations');
    expect(kept.data).toEqual([{ annotations: { 1: [] } }]);
  });

  it('counts and returns what an update or a deletion touched, by the state before', async () => {
    // Removes what the earlier test left, so the counts below start from three known rows.
    await subjects().delete().neq('key', '');
    await subjects().insert(['a', 'b', 'c'].map((key) => ({ key, name_fr: key, sort_order: 1 })));
    // The filter tests the very column being changed: `a` and `b` had 1 and now have 2. Judging
    // rows after the change would count none. With no select the answer is 204 without data.
    const updated = await subjects().update({ sort_order: 2 }, { count: 'exact' }).eq('sort_order', 1).neq('key', 'c');
    expect(updated).toMatchObject({ status: 204, count: 2, data: null });
    // The new row no longer fits `key = c`, yet it must be returned.
    const renamed = await subjects().update({ key: 'd' }).eq('key', 'c').select('key,sort_order');
    expect(renamed).toMatchObject({ status: 200, data: [{ key: 'd', sort_order: 1 }] });
    // An update that sets nothing succeeds and reports no touched rows.
    expect(await subjects().update({}).eq('key', 'a').select()).toMatchObject({ status: 200, data: [] });
    // One object was asked for and two rows fit: nothing stays changed.
    const tooMany = await subjects().update({ key: 'x' }).eq('sort_order', 2).select().single();
    expect(tooMany).toMatchObject({ status: 406, error: { code: 'PGRST116' } });
    // Finding both `a` and `b` under their old keys proves that the refused update above was
    // undone.
    expect((await subjects().delete({ count: 'exact' }).in('key', ['a', 'b'])).count).toBe(2);
    expect((await subjects().select('key')).data).toEqual([{ key: 'd' }]);
  });
});

describe('functions', () => {
  // The functions cover the different shapes of result. `notify pgrst` signals that the schema has
  // changed, so that the service learns of them. They are not dropped afterwards, and a later test
  // still calls try_value.
  beforeAll(() =>
    db.engine.exec(`
      create function try_value(p_a integer, p_b text default 'b') returns jsonb language sql as
        $$ select jsonb_build_object('a', p_a, 'b', p_b) $$;
      create function try_rows(p_ids uuid[], p_at timestamptz) returns table (id uuid, at timestamptz) language sql as
        $$ select unnest(p_ids), p_at $$;
      create function try_profiles() returns setof profiles language sql as 'select * from profiles order by id';
      create function try_list() returns setof integer language sql as 'select generate_series(1, 2)';
      create function try_pair(out x integer, out y text) language sql as $$ select 1, 'y' $$;
      create function try_nothing(p_key text) returns void language sql as
        $$ insert into managed_subjects (key, name_fr) values (p_key, '') $$;
      create function try_refusal(p_state text) returns void language plpgsql as
        $$ begin raise exception 'Trop tard' using errcode = p_state, hint = 'Demain', detail = 'Hier'; end $$;
      grant execute on all functions in schema public to authenticated;
      notify pgrst;`),
  );

  const at = '2026-03-03T17:00:00+00:00';

  // A jsonb result is returned bare, a table as a list of objects, a set of integers as a list of
  // plain numbers and out parameters as one object. A void function gives 204. Leaving out `p_b`
  // uses its default.
  it.each<[string, object | undefined, number, unknown]>([
    ['try_value', { p_a: 1 }, 200, { a: 1, b: 'b' }],
    ['try_rows', { p_ids: [AMINA, BILAL], p_at: at }, 200, [AMINA, BILAL].map((who) => ({ id: who, at }))],
    ['try_list', undefined, 200, [1, 2]],
    ['try_pair', undefined, 200, { x: 1, y: 'y' }],
    ['try_nothing', { p_key: 'made' }, 204, null],
  ])('%s %j', async (name, args, status, data) => {
    expect(await office.rpc(name, args)).toMatchObject({ status, data, error: null });
  });

  it('gives rows that can be filtered, ordered, embedded and counted', async () => {
    // Of four profiles the filter leaves three, and the count ignores the limit. Zayd comes first
    // in descending order; his teacher row is a single object because the two tables share one id.
    const { data, count } = await office
      .rpc('try_profiles', {}, { count: 'exact' })
      .select('first_name,teachers(status)')
      .neq('role', 'admin')
      .order('first_name', { ascending: false })
      .limit(1);
    expect({ data, count }).toEqual({ data: [{ first_name: 'Zayd', teachers: { status: 'active' } }], count: 3 });
  });

  // The first state fits no entry in the status table and falls to 400, the second carries its
  // status in its own code, and the third gives 403 because the caller is signed in. Code,
  // message, hint and detail must arrive unchanged.
  it.each([
    ['P0001', 400],
    ['PT409', 409],
    ['42501', 403],
  ])('refuses with %s', async (p_state, status) => {
    const error = { code: p_state, message: 'Trop tard', hint: 'Demain', details: 'Hier' };
    expect(await office.rpc('try_refusal', { p_state })).toMatchObject({ status, error });
  });

  it('changes nothing by an address alone', async () => {
    // try_nothing declares no volatility, so PostgreSQL treats it as volatile, and a GET must not
    // run such a function.
    const answer = await office.rpc('try_nothing', { p_key: 'by a link' }, { get: true });
    expect(answer).toMatchObject({ status: 405, error: { code: 'PGRST117' } });
  });
});

describe('errors', () => {
  // Codes starting with PGRST are the service's own; the others are SQLSTATEs. Both 42501 cases
  // differ only in the caller: 403 when signed in, 401 when null. Of the constraint errors, 23505
  // and 23503 map to 409, while 23502 falls to the default 400.
  it.each<[string, () => PromiseLike<unknown>, number, string]>([
    ['unknown table', () => office.from('nothing').select(), 404, 'PGRST205'],
    ['table of another schema', () => office.schema('auth').from('users').select(), 406, 'PGRST106'],
    ['unknown column read', () => office.from('courses').select('colour'), 400, '42703'],
    ['unknown column filtered', () => office.from('courses').select().eq('colour', 1), 400, '42703'],
    ['unknown column written', () => office.from('courses').insert({ colour: 1 }), 400, 'PGRST204'],
    ['unknown operator', () => office.from('courses').select().filter('id', 'equals', 1), 400, 'PGRST100'],
    ['unknown function', () => office.rpc('nothing', { a: 1 }), 404, 'PGRST202'],
    ['unknown argument', () => office.rpc('rpc_course_links', { p_ids: [] }), 404, 'PGRST202'],
    ['no relationship', () => office.from('courses').select('books(*)'), 400, 'PGRST200'],
    ['several relationships', () => office.from('sessions').select('profiles(*)'), 300, 'PGRST201'],
    ['filter on a table not embedded', () => office.from('courses').select().eq('sessions.id', 1), 400, 'PGRST108'],
    ['value of another type', () => office.from('courses').select().eq('id', 'x'), 400, '22P02'],
    ['no row for one object', () => office.from('courses').select().eq('id', id(99)).single(), 406, 'PGRST116'],
    ['a key twice', () => office.from('teachers').insert({ id: TEACHER }), 409, '23505'],
    ['a key of nobody', () => office.from('teachers').insert({ id: id(99) }), 409, '23503'],
    ['a value missing', () => office.from('courses').insert({ id: id(99) }), 400, '23502'],
    ['not allowed', () => clientOf(callerOf(AMINA)).from('books').insert({ title: 'x' }), 403, '42501'],
    ['signed out', () => clientOf(null).from('books').select(), 401, '42501'],
  ])('%s', async (_case, ask, status, code) => {
    expect(await ask()).toMatchObject({ status, error: { code, message: expect.any(String) } });
  });

  // Drops a column and a function for good, so later tests must not use them.
  it('follows a change of the schema', async () => {
    const read = () => office.from('sessions').select('quota_courses');
    // Reads the column once before the change, so that an answer based on a remembered schema
    // would show up afterwards.
    expect((await read()).error).toBeNull();
    await db.engine.exec(
      'alter table sessions drop column quota_courses; drop function rpc_presence_offline; notify pgrst',
    );
    expect((await read()).error).toMatchObject({
      code: '42703',
      message: 'column sessions.quota_courses does not exist',
    });
    // Writing to the dropped column is refused with a different message than reading it.
    const written = await office.from('sessions').update({ quota_courses: 1 }).eq('id', SESSION);
    expect(written.error?.message).toBe("Could not find the 'quota_courses' column of 'sessions' in the schema cache");
    expect((await office.rpc('rpc_presence_offline')).error?.code).toBe('PGRST202');
  });
});

describe('text in the place of a name', () => {
  // The double quote would close a quoted SQL identifier if it reached the statement unescaped,
  // and the rest would then run as a statement of its own.
  const attack = `id" from t1; drop table tracking_templates; --`;
  // Written as a quoted name of the query language. The text contains a single double quote, so
  // replacing the first is enough.
  const quoted = `"${attack.replace('"', String.raw`\"`)}"`;
  // Covers select, alias, target, hint, JSON key, filter, order, logic tree, limit and offset.
  // Quoted, the text is one readable name and gets as far as the lookup; unquoted, its signs must
  // stop the reader.
  const places: Record<string, string>[] = [
    { select: quoted },
    { select: `x:${quoted}` },
    { select: `${quoted}(id)` },
    { select: `fields->${quoted}`, order: `fields->>${quoted}` },
    { select: `profiles!${quoted}(id)` },
    { select: 'id::text;drop table tracking_templates' },
    { select: `${quoted}:id` },
    { [quoted]: 'eq.1' },
    { [`fields->>${quoted}`]: 'eq.1' },
    { order: quoted },
    { order: 'id.desc;drop table tracking_templates' },
    { or: `(${quoted}.eq.1)` },
    { id: `${attack}.1` },
    { is_active: `is.null;${attack}` },
    { limit: `1;${attack}` },
    { offset: `0 union select 1` },
    { select: '"\0"' },
    { select: '"\0":id' },
  ];

  it.each(places)('%j', async (query) => {
    const answer = await get(`tracking_templates?${new URLSearchParams(query)}`);
    const body = await answer.json();
    // Refused as unknown or unreadable, never by the database for its syntax; or taken as the plain text it is.
    if (answer.status !== 200) expect(body.code).toMatch(/^(42703|PGRST(100|200))$/);
    // All four templates must remain after each request, whatever its answer was.
    expect((await office.from('tracking_templates').select('id', { count: 'exact', head: true })).count).toBe(4);
  });

  it('is refused in changes, too, and in names of tables and functions', async () => {
    const row = { name: 'x' };
    const table = office.from('tracking_templates');
    expect((await table.insert({ [attack]: 1 })).error?.code).toBe('PGRST204');
    // For a list the client also sends the column names in the address, so the refusal may come
    // from reading that parameter; only the prefix of the code is fixed.
    expect((await table.insert([{ [attack]: 1 }])).error?.code).toMatch(/^PGRST/);
    expect((await table.update({ [attack]: 1 }).eq('name', 'x')).error?.code).toBe('PGRST204');
    expect((await table.upsert(row, { onConflict: quoted })).error?.code).toBe('42703');
    expect((await office.from(attack).select()).error?.code).toBe('PGRST205');
    expect((await office.rpc(attack, {})).error?.code).toBe('PGRST202');
    // Uses try_value from the functions block, so the name is known and only the argument is
    // refused.
    expect((await office.rpc('try_value', { [attack]: 1 })).error?.code).toBe('PGRST202');
    expect((await table.select()).data).toHaveLength(4);
  });
});

it("answers 200 reads of a teacher's month at once", async () => {
  const teacher = clientOf(callerOf(TEACHER));
  // Building a query sends nothing yet; a request starts when its `then` is called. Promise.all
  // does that for all 200 at once, so they overlap.
  const reads = Array.from({ length: 200 }, () =>
    teacher
      .from('courses')
      .select('id, sessions!inner(subject, student:profiles!student_id(first_name))')
      .in('sessions.teacher_id', [TEACHER])
      .gte('course_date', '2026-03-01T00:00:00Z')
      .lt('course_date', '2026-04-01T00:00:00Z'),
  );
  // Only the lesson of 3 March fits: the other course also falls within the month but has no
  // session, and `!inner` leaves it out.
  const lesson = { id: LESSON, sessions: { subject: 'Coran', student: { first_name: 'Amina' } } };
  for (const { data } of await Promise.all(reads)) expect(data).toEqual([lesson]);
});
