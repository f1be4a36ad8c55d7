import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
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
  return databaseOf(engine, clock);
}

/**
 * Making a Postgres with the schema takes seconds, copying one does not: it is made once for each state of the SQL.
 * Several processes may ask at once (tests do): one makes it, the others wait.
 */
export async function freshSchema(): Promise<Blob> {
  const snapshot = join(CACHE, `${schemaHash()}.tar`);
  const making = `${snapshot}.making`;
  mkdirSync(CACHE, { recursive: true });
  // Whoever was stopped while making it leaves its mark: nobody waits longer than a minute.
  for (let waited = 0; waited < 60_000 && !existsSync(snapshot) && !claim(making); waited += 100) await sleep(100);
  if (existsSync(snapshot)) {
    rmSync(making, { recursive: true, force: true });
    return new Blob([readFileSync(snapshot)]);
  }

  try {
    const copy = await loadSchema();
    writeFileSync(`${making}/copy`, new Uint8Array(await copy.arrayBuffer()));
    for (const name of readdirSync(CACHE)) if (name.endsWith('.tar')) rmSync(join(CACHE, name), { force: true });
    renameSync(`${making}/copy`, snapshot);
    return copy;
  } finally {
    rmSync(making, { recursive: true, force: true });
  }
}

/** A folder is made by one process only. */
function claim(folder: string): boolean {
  try {
    mkdirSync(folder);
    return true;
  } catch {
    return false;
  }
}

async function loadSchema(): Promise<Blob> {
  const engine = await PGlite.create();
  try {
    for (const { name, sql } of sqlFiles()) {
      await engine.exec(sql).catch((error: Error) => {
        throw new Error(`backend/schema/${name}: ${error.message}`, { cause: error });
      });
    }
    return await engine.dumpDataDir('none');
  } finally {
    await engine.close();
  }
}
