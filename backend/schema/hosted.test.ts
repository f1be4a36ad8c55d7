import { readFileSync } from 'node:fs';
import { PGlite } from '@electric-sql/pglite';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { schemaFiles } from '../server/open-database';
import { id } from './school.fixture';

vi.setConfig({ hookTimeout: 90_000 });

let engine: PGlite;
const [ADAM, LINA, AHMAD] = [id('person', 1), id('person', 2), id('person', 3)];

/** Like a hosted service: an owner who is no superuser, and every new table open to "anon" by name. */
beforeAll(async () => {
  engine = await PGlite.create();
  const hosted = (name: string) => readFileSync(new URL(`hosted/${name}.sql`, import.meta.url), 'utf8');
  await engine.exec(`${hosted('roles')} ${hosted('auth')}
    create role owner;
    grant create on database postgres to owner;
    grant all on schema public to owner;
    alter publication supabase_realtime owner to owner;
    alter default privileges for role owner in schema public grant all on tables to anon, authenticated, service_role;
    alter default privileges for role owner in schema public grant all on functions to anon, authenticated, service_role;
    set role owner`);
  for (const { name, sql } of schemaFiles()) {
    await engine.exec('reset all'); // each file is a command of its own
    await engine.exec(sql).catch((error: Error) => expect.fail(`${name}: ${error.message}`));
  }
  await engine.exec(`
    insert into profiles (id, first_name, role, recovery_codes) values
      ('${ADAM}', 'Adam', 'student', '{hash}'), ('${LINA}', 'Lina', 'student', '{hash}'), ('${AHMAD}', 'Ahmad', 'teacher', '{hash}');
    insert into sessions (student_id, teacher_id) values ('${ADAM}', '${AHMAD}');
    insert into payments (student_id, amount, status) values ('${ADAM}', 100, 'paid'), ('${LINA}', 90, 'paid')`);
});
afterAll(() => engine.close());

async function read(sub: string | null, sql: string): Promise<unknown> {
  return engine.transaction(async (tx) => {
    await tx.query(`select set_config('role', $1, true), set_config('request.jwt.claims', $2, true)`, [
      sub ? 'authenticated' : 'anon',
      JSON.stringify({ sub }),
    ]);
    return (await tx.query(sql)).rows;
  });
}

it('shows each user the own rows, by the full names of the tables, and nobody’s recovery codes', async () => {
  const people = 'select first_name, recovery_codes from public.profiles order by 1';
  const payments = 'select amount::int from public.payments';
  const seen = (...names: string[]) => names.map((first_name) => ({ first_name, recovery_codes: null }));
  expect([await read(ADAM, people), await read(ADAM, payments)]).toEqual([seen('Adam', 'Ahmad'), [{ amount: 100 }]]);
  expect([await read(LINA, people), await read(LINA, payments)]).toEqual([seen('Lina'), [{ amount: 90 }]]);
  expect(await read(AHMAD, payments)).toEqual([]);
  await expect(read(ADAM, 'select codes from access.recovery_codes')).rejects.toMatchObject({ code: '42501' });
  expect((await engine.query('select user_id from access.recovery_codes')).rows).toHaveLength(3);
});

it('gives nothing to who is not signed in, and no function either', async () => {
  await expect(read(null, 'select id from public.books')).rejects.toMatchObject({ code: '42501' });
  const open = `select oid::regprocedure::text as name from pg_proc
    where pronamespace = 'public'::regnamespace and has_function_privilege('anon', oid, 'execute')`;
  expect((await engine.query(open)).rows).toEqual([]);
});
