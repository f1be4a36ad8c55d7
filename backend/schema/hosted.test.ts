/*
 * Builds databases in memory that are set up like a hosted service, then checks which rows and
 * functions each kind of user reaches and that the schema files can be loaded again over older
 * tables. hostedService makes the roles and leaves the session as a plain owner, load runs the
 * files in order, and read asks one question with a user's role and claims. The first tests share
 * one engine, which is filled once and stays as it was afterwards. The last group has a second
 * database, whose tests go on from the state that the earlier ones left and compare its
 * definitions with those of the first.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { PGlite } from '@electric-sql/pglite';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { openDatabase, schemaFiles } from '../server/open-database';
import { id, NOW } from './school.fixture';

/**
 * Filled once for the whole run. The reload test takes its definitions as the model of a new
 * database, so a test that writes here has to roll back.
 */
let engine: PGlite;
/**
 * map returns a plain string[], so the cast tells the compiler that there are five elements and
 * none of them is undefined.
 */
const [ADAM, LINA, AHMAD, MONA, NADIA] = [1, 2, 3, 4, 5].map((n) => id('person', n)) as [
  string,
  string,
  string,
  string,
  string,
];
/**
 * The first folder is the student's id. The same path stands in the submission's address and in
 * storage.objects, so both rows speak of one file.
 */
const COPY = `${ADAM}/copie.jpg`;

/** What the storage service brings; signing an address reads the file's row with the user's rights. */
const STORAGE = `
  create schema storage;
  create table storage.objects (id uuid primary key default gen_random_uuid(), bucket_id text, name text, owner uuid,
    owner_id text, metadata jsonb, created_at timestamptz default now(), unique (bucket_id, name));
  alter table storage.objects enable row level security;
  grant usage on schema storage to anon, authenticated, service_role;
  grant all on storage.objects to anon, authenticated, service_role;`;

/** Like a hosted service: an owner who is no superuser, and every new table open to "anon" by name. */
async function hostedService(): Promise<PGlite> {
  // Without a directory PGlite keeps the database in memory, so each call gives one of its own.
  const service = await PGlite.create();
  const hosted = (name: string) => readFileSync(new URL(`hosted/${name}.sql`, import.meta.url), 'utf8');
  // The order matters. The roles come first because the grants in STORAGE name them. Default
  // privileges hold for what the named role creates afterwards, so they are set before "set role
  // owner", and the files loaded later create their tables and functions as that role. Whatever
  // "anon" must not reach has to be revoked by the files themselves.
  await service.exec(`${hosted('roles')} ${hosted('auth')} ${STORAGE}
    create role owner;
    grant create on database postgres to owner;
    grant all on schema public to owner;
    grant all on schema storage to owner;
    alter table storage.objects owner to owner; -- who may give it policies, and no more
    alter publication supabase_realtime owner to owner;
    alter default privileges for role owner in schema public grant all on tables to anon, authenticated, service_role;
    alter default privileges for role owner in schema public grant all on functions to anon, authenticated, service_role;
    set role owner`);
  return service;
}

/**
 * Runs the files in the order given and stops at the first that fails, with its name in the
 * message, since the database's own error would not say which file it was.
 */
async function load(service: PGlite, files: { name: string; sql: string }[]): Promise<void> {
  for (const { name, sql } of files) {
    // Drops settings such as a search path that the file before may have left. "reset all" does
    // not touch the role, so the session stays "owner".
    await service.exec('reset all'); // each file is a command of its own
    await service.exec(sql).catch((error: Error) => expect.fail(`${name}: ${error.message}`));
  }
}

// Lina has no session, parent or submission, which makes her the outsider of the tests below.
// Three people get recovery codes through profiles, and two get null.
beforeAll(async () => {
  engine = await hostedService();
  await load(engine, schemaFiles());
  await engine.exec(`
    insert into profiles (id, first_name, role, recovery_codes) values
      ('${ADAM}', 'Adam', 'student', '{hash}'), ('${LINA}', 'Lina', 'student', '{hash}'), ('${AHMAD}', 'Ahmad', 'teacher', '{hash}'),
      ('${MONA}', 'Mona', 'parent', null), ('${NADIA}', 'Nadia', 'agent_female', null);
    insert into parent_children values ('${MONA}', '${ADAM}');
    insert into sessions (id, student_id, teacher_id) values ('${id('session', 1)}', '${ADAM}', '${AHMAD}');
    insert into courses (session_id, course_date) values ('${id('session', 1)}', now());
    insert into payments (student_id, amount, status) values ('${ADAM}', 100, 'paid'), ('${LINA}', 90, 'paid');
    insert into teachers (id) values ('${AHMAD}');
    insert into teacher_payroll (teacher_id, hourly_rate) values ('${AHMAD}', 120);
    insert into book_homeworks (id, title, created_by, teacher_id, student_id)
      values ('${id('other', 1)}', 'Leçon 3', '${AHMAD}', '${AHMAD}', '${ADAM}');
    insert into book_homework_submissions (homework_id, student_id, attachment_urls)
      values ('${id('other', 1)}', '${ADAM}', '{https://x.test/storage/v1/object/public/homework-submissions/${COPY}}');
    insert into storage.objects (bucket_id, name) values ('homework-submissions', '${COPY}')`);
});
afterAll(() => engine.close());

/**
 * Runs one query as a signed-in person, or as "anon" when sub is null, and returns its rows. An
 * error of the database rejects the promise with its code, which the tests look at.
 */
async function read(sub: string | null, sql: string): Promise<unknown> {
  return engine.transaction(async (tx) => {
    // The third argument keeps role and claims to this transaction. Without it the next query on
    // the shared engine would still run as that person and not as the owner.
    await tx.query(`select set_config('role', $1, true), set_config('request.jwt.claims', $2, true)`, [
      sub ? 'authenticated' : 'anon',
      JSON.stringify({ sub }),
    ]);
    return (await tx.query(sql)).rows;
  });
}

it('shows each user the own rows, by the full names of the tables, and nobody’s recovery codes', async () => {
  const people = `select first_name, recovery_codes from public.profiles where role in ('student', 'teacher') order by 1`;
  const payments = 'select amount::int from public.payments';
  // Expects the codes to be null for everybody, although beforeAll wrote some through profiles.
  const seen = (...names: string[]) => names.map((first_name) => ({ first_name, recovery_codes: null }));
  // Adam sees himself and the teacher of his session, and of the payments 100 and 90 just his own.
  // Lina, without a session, sees no teacher.
  expect([await read(ADAM, people), await read(ADAM, payments)]).toEqual([seen('Adam', 'Ahmad'), [{ amount: 100 }]]);
  expect([await read(LINA, people), await read(LINA, payments)]).toEqual([seen('Lina'), [{ amount: 90 }]]);
  // Row security leaves out rows without an error, so the teacher gets an empty list. The next
  // query fails with 42501, insufficient privilege, because there the right to read is missing
  // altogether.
  expect(await read(AHMAD, payments)).toEqual([]);
  await expect(read(ADAM, 'select codes from access.recovery_codes')).rejects.toMatchObject({ code: '42501' });
  // Asked as the owner: Adam, Lina and Ahmad have a row, while the two people with null have none.
  // This shows that the codes were moved and not lost.
  expect((await engine.query('select user_id from access.recovery_codes')).rows).toHaveLength(3);
});

// The numbers are counts of visible rows. There is one lesson, one file and one salary in all, so
// 1 means seen and 0 means filtered out. A string stands for the error code of a query that is
// refused as a whole.
it.each<[string, string | null, { lesson: number; file: number; salary: number } | string]>([
  ['the student', ADAM, { lesson: 1, file: 1, salary: 0 }],
  ['the student’s parent', MONA, { lesson: 1, file: 1, salary: 0 }],
  ['another student', LINA, { lesson: 0, file: 0, salary: 0 }],
  ['the teacher', AHMAD, { lesson: 1, file: 1, salary: 1 }],
  ['the office', NADIA, { lesson: 1, file: 1, salary: 1 }],
  ['nobody', null, '42501'],
])('shows a lesson, a private file and a salary to whom they concern: %s', async (_who, sub, seen) => {
  // Not awaited here, because for "nobody" the promise has to reject and the expectation below
  // must receive it unsettled.
  const rows = read(
    sub,
    `select (select count(*)::int from public.courses) as lesson, (select count(*)::int from storage.objects) as file,
       (select count(*)::int from public.teacher_payroll) as salary`,
  );
  if (typeof seen === 'string') await expect(rows).rejects.toMatchObject({ code: seen });
  else expect(await rows).toEqual([seen]);
});

it('gives nothing to who is not signed in, and no function either', async () => {
  await expect(read(null, 'select id from public.books')).rejects.toMatchObject({ code: '42501' });
  // has_function_privilege also counts rights that come through "public", so a function shows up
  // here whether it was opened to "anon" by name or to everybody. New functions start open in both
  // ways.
  const open = `select oid::regprocedure::text as name from pg_proc
    where pronamespace = 'public'::regnamespace and has_function_privilege('anon', oid, 'execute')`;
  expect((await engine.query(open)).rows).toEqual([]);
});

/** Names each function whose search path doesn't end with the caller's temporary tables. */
const searchPaths = async (db: PGlite) =>
  (
    await db.query<{ found: string }>(
      `select distinct case when setting like '%, pg\\_temp' then 'sound' else p.oid::regprocedure::text end as found
       from pg_proc p, unnest(proconfig) setting where setting like 'search\\_path=%'`,
    )
  ).rows.map(({ found }) => found);

it('has no function that reads its caller’s temporary tables first', async () => {
  // The list holds "sound" once for all functions that pass and the names of the others. An empty
  // list would fail too, as it would mean that no function sets a path at all. Postgres looks into
  // temporary tables first unless the path names pg_temp, hence the demand that it come last.
  expect(await searchPaths(engine)).toEqual(['sound']);
  const standIn = await openDatabase({ clock: () => NOW });
  expect(await searchPaths(standIn.engine)).toEqual(['sound']);
  await standIn.engine.close();
});

it('runs nothing with its owner’s rights that somebody with a sign-in to the database has prepared', async () => {
  await engine.transaction(async (tx) => {
    // A temporary view takes the name of a real table, and reading its teacher_id calls take(),
    // which tries to make everybody an admin. Were the view read inside a function with the
    // owner's rights, that update would succeed. The role changes back at the end so that the
    // check below sees every profile.
    await tx.exec(`set local role authenticated;
      create function pg_temp.take() returns uuid language plpgsql as
      $$ begin update public.profiles set role = 'admin'; return '${AHMAD}'; end $$;
      create temp view course_ratings as select gen_random_uuid() as id, 5 as punctuality, 5 as pedagogy, 5 as patience,
        5 as connection, now() as created_at, pg_temp.take() as teacher_id;
      grant select on course_ratings to public;
      select set_config('request.jwt.claims', '{"sub": "${AHMAD}"}', true);
      select * from rpc_get_teacher_marks();
      set local role owner`);
    expect((await tx.query(`select from profiles where role = 'admin'`)).rows).toEqual([]);
    // Removes the temporary view and function along with any change, since later tests use the
    // same engine.
    await tx.rollback();
  });
});

describe('the files that a database takes which has the tables already', () => {
  /** As the first release had them: databases may stand there. */
  const EARLIER = new URL('first-release.fixture/', import.meta.url);
  // Sorted by name because the order decides: the first file is loaded before the tables and the
  // rest after them.
  const earlier = readdirSync(EARLIER)
    .sort()
    .map((name) => ({ name, sql: readFileSync(new URL(name, EARLIER), 'utf8') }));
  const LIVE = ['00-rules', '91-access', '96-homework', '96-ratings', '97-files', '98-recovery-codes'];
  const live = schemaFiles().filter(({ name }) => LIVE.includes(name.replace('.sql', '')));
  const others = schemaFiles().filter((file) => !live.includes(file));

  /** All that the files make, as text. */
  const MADE = `
    with ours as (select oid from pg_namespace where nspname in ('public', 'access', 'rules'))
    select pg_get_functiondef(oid) || coalesce(proacl::text, '') as made from pg_proc where pronamespace in (select oid from ours)
    union all select pg_get_triggerdef(oid) from pg_trigger where not tgisinternal
    union all select indexdef from pg_indexes where schemaname in ('public', 'access')
    union all select conrelid::regclass || ' ' || conname || pg_get_constraintdef(oid) from pg_constraint where connamespace in (select oid from ours)
    union all select p::text from pg_policies p
    union all select c.oid::regclass || coalesce(relacl::text, '') || coalesce(pg_get_viewdef(c.oid), '') ||
      array(select attname || format_type(atttypid, atttypmod) from pg_attribute where attrelid = c.oid and attnum > 0)::text
      from pg_class c where relnamespace in (select oid from ours) and relkind in ('r', 'v')
    order by 1`;
  // Compares definitions as sorted text. Object ids and the order of creation differ between two
  // databases even when everything in them is the same.
  const madeIn = async (service: PGlite) => (await service.query<{ made: string }>(MADE)).rows.map(({ made }) => made);

  let service: PGlite;
  beforeAll(async () => {
    service = await hostedService();
    await load(service, earlier.slice(0, 1));
    // Names are compared as text: "90-x.sql" comes before "91", but "91-access.sql" comes after
    // it, because the longer string is the greater one.
    await load(service, [...live.slice(0, 1), ...others.filter(({ name }) => name < '91')]); // the tables
    await load(service, earlier.slice(1));
    // These rows go in before the present release is loaded, so they show what an update does to
    // existing data. Adam's code enters through profiles and is looked up in access.recovery_codes
    // at the end.
    await service.exec(`
      insert into profiles (id, first_name, role, recovery_codes) values
        ('${ADAM}', 'Adam', 'student', '{hash}'), ('${AHMAD}', 'Ahmad', 'teacher', null);
      insert into sessions (id, student_id) values ('${id('session', 1)}', '${ADAM}');
      insert into courses (id, session_id, course_date) values ('${id('lesson', 1)}', '${id('session', 1)}', now());
      insert into course_ratings (course_id, student_id, teacher_id, punctuality, pedagogy, patience, connection)
        values ('${id('lesson', 1)}', '${ADAM}', '${AHMAD}', 5, 5, 5, 5);
      insert into storage.objects (bucket_id, name) values ('homework-submissions', '${COPY}')`);
  });
  afterAll(() => service.close());

  it('load over an earlier release and over themselves: all is as in a new database, and no row is lost', async () => {
    // An index that is dropped and made again gets a new oid, so equal lists mean that none was
    // rebuilt.
    const indexes = async () =>
      (await service.query(`select oid, relname from pg_class where relname like '%\\_files' order by 1`)).rows;
    await load(service, live);
    expect(await searchPaths(service)).toEqual(['sound']);
    const page = readFileSync(new URL('../../GOING-LIVE.md', import.meta.url), 'utf8');
    // Collects the function names that the page writes in backticks. to_regproc gives null for a
    // name that does not exist, so renaming such a function without changing the page fails here.
    const named = [...page.matchAll(/`(access\.\w+)/g)].map(([, name]) => name); // the centre's row access needs them
    expect((await service.query('select n, to_regproc(n) from unnest($1::text[]) n', [named])).rows).not.toContainEqual(
      expect.objectContaining({ to_regproc: null }),
    );
    const made = await indexes();
    await load(service, [...others.filter(({ name }) => name > '91'), ...live]);
    expect(await madeIn(service)).toEqual(await madeIn(engine));
    expect(await indexes()).toEqual(made); // while one is made anew, nobody can hand in
    // Postgres does not rebuild an index on an expression when the function in it is replaced. The
    // wrong body put in here makes the next load notice the difference and build the indexes anew.
    await service.exec(
      `create or replace function access.files_in(addresses anyelement) returns text[] language sql immutable strict as 'select null::text[]'`,
    );
    await load(service, live);
    const anew = await indexes();
    expect(anew).toHaveLength(made.length);
    expect(anew).not.toEqual(made); // they would hold what another function said
    // Each inner select fails if it finds more than one row, so this shows that nothing was
    // doubled as well as that nothing was lost.
    const kept = `select (select codes from access.recovery_codes) as codes, (select punctuality from course_ratings) as mark,
      (select name from storage.objects) as file`;
    expect((await service.query(kept)).rows).toEqual([{ codes: ['hash'], mark: 5, file: COPY }]);
  });

  const GONE = id('person', 99);
  // The file names run from newest to oldest, and "loads" says whether 97-files.sql is accepted
  // with them in place.
  it.each<[what: string, bucket: string, newestFirst: string[], loads: boolean, mendedAt?: string]>([
    ['a page in its sender’s folder', 'homework-submissions', [`${ADAM}/1.jpg`], true],
    ['a page elsewhere', 'homework-submissions', ['2027/1.jpg'], false],
    ['a page in a folder of nobody', 'homework-submissions', [`${GONE}/1.jpg`], false],
    ['a correction in its teacher’s folder', 'corrections', [`${AHMAD}/1.pdf`], true],
    ['a correction in its student’s folder', 'corrections', [`${ADAM}/1.pdf`], false],
    ['a public file anywhere', 'book-files', ['2027/1.pdf'], true],
    ['one form of the site elsewhere', 'homework-submissions', [`${ADAM}/1.jpg`, 'sheets/1.pdf'], false],
    ['it was so until yesterday', 'homework-submissions', [`${ADAM}/1.jpg`, 'sheets/1.pdf'], true, '2027-01-02 12:00Z'],
    ['it is still so', 'homework-submissions', ['sheets/2.pdf', `${ADAM}/1.jpg`], false, '2027-01-02 12:00Z'],
    ['somebody has left', 'homework-submissions', [`${ADAM}/1.jpg`, `${GONE}/1.jpg`], true],
  ])('load only where new private files can still be sent: %s', async (_what, bucket, names, loads, mendedAt = '') => {
    // The first name is dated 2 January 12:00 and the second 1 January 12:00. With mendedAt at 2
    // January 12:00, a misplaced file in second place is older and no longer counts, while one in
    // first place, sent at that very moment, still does.
    const sent = `insert into storage.objects (bucket_id, name, created_at)
      select $1, name, '2027-01-03 12:00Z'::timestamptz - place * interval '1 day' from unnest($2::text[]) with ordinality n (name, place)`;
    await service.query('delete from storage.objects');
    await service.query(sent, [bucket, names]);
    // The last argument is false so that the setting outlasts this statement and the file can read
    // it.
    await service.query(`select set_config('access.site_mended_at', $1, false)`, [mendedAt]);
    // Not through load, whose "reset all" would wipe the setting just made.
    const loading = service.exec(live.find((file) => file.name === '97-files.sql')!.sql);
    if (loads) await loading;
    else await expect(loading).rejects.toThrow(`Files sent to "${bucket}" would be refused`);
    // After a refusal a transaction may still be open and would reject the delete. With none open,
    // rollback gives no more than a warning.
    await service.exec('rollback; delete from storage.objects');
  });

  it('load as the owner of the tables alone: the next release has to replace what they make', async () => {
    // Goes back to the role that the session began with. The file has to refuse even that one, and
    // the role must be set again afterwards, as the rollback does not bring it back.
    await service.exec('reset role');
    await expect(service.exec(live[0]!.sql)).rejects.toThrow('the tables are those of owner');
    await service.exec('rollback; set role owner');
    await load(service, live.slice(0, 1));
  });

  it('load where a table lacks a column that would name files', async () => {
    // Cascade also removes what depends on the column. This comes last because from here on the
    // database differs from a new one.
    await service.exec('alter table teacher_penalties drop column attachment_url cascade');
    await load(service, live);
  });
});
