import { createHash, randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { PGlite } from '@electric-sql/pglite';
import { databaseOf, type Database } from './database';

const SCHEMA = fileURLToPath(new URL('../schema', import.meta.url));
const CACHE = fileURLToPath(new URL('../../.cache/database', import.meta.url));
const LAST = 'hosted/finish.sql';

/** What the hosted service brings by itself, then the schema in the order of its file names. */
function sqlFiles(): { name: string; sql: string }[] {
  const within = (folder: string) =>
    readdirSync(join(SCHEMA, folder))
      .filter((name) => name.endsWith('.sql'))
      .sort()
      .map((name) => join(folder, name));
  const hosted = ['hosted/roles.sql', 'hosted/clock.sql', 'hosted/auth.sql', 'hosted/storage.sql'];
  return [...hosted, ...within('.'), LAST].map((name) => ({ name, sql: readFileSync(join(SCHEMA, name), 'utf8') }));
}

/** Changes with every change of the SQL: data made under another hash has to be made anew. */
export function schemaHash(): string {
  const hash = createHash('sha256');
  for (const { name, sql } of sqlFiles()) hash.update(`${name}\0${sql}\0`);
  return hash.digest('hex').slice(0, 16);
}

/** Starts Postgres with the schema in it: in memory, or in a folder that keeps the data between runs. */
export async function openDatabase({ dataDir, clock }: { dataDir?: string; clock: () => number }): Promise<Database> {
  const kept = dataDir !== undefined && existsSync(join(dataDir, 'PG_VERSION'));
  if (dataDir) mkdirSync(dirname(dataDir), { recursive: true });
  const engine = await PGlite.create(dataDir ?? 'memory://', kept ? {} : { loadDataDir: await freshSchema() });
  await engine.exec('reset search_path'); // the engine starts with its own: take the database's, which has the clock
  return databaseOf(engine, clock);
}

/** Loading the schema takes seconds, a copy of the loaded one does not: it is made once for each state of the SQL. */
async function freshSchema(): Promise<Blob> {
  const snapshot = join(CACHE, `${schemaHash()}.tar`);
  if (existsSync(snapshot)) return new Blob([readFileSync(snapshot)]);

  const engine = await PGlite.create();
  for (const { name, sql } of sqlFiles()) {
    await engine.exec(sql).catch((error: Error) => {
      throw new Error(`backend/schema/${name}: ${error.message}`, { cause: error });
    });
  }
  const copy = await engine.dumpDataDir('none');
  await engine.close();

  // Several processes may get here at once: each writes its own file, and the last name given wins.
  mkdirSync(CACHE, { recursive: true });
  const own = `${snapshot}.${randomUUID()}`;
  writeFileSync(own, new Uint8Array(await copy.arrayBuffer()));
  renameSync(own, snapshot);
  for (const name of readdirSync(CACHE)) if (!name.startsWith(schemaHash())) rmSync(join(CACHE, name), { force: true });
  return copy;
}
