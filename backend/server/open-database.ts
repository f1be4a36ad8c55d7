import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { PGlite } from '@electric-sql/pglite';
import { databaseOf, type Database } from './database';
import { keptCopy } from './kept-copy';

const SCHEMA = fileURLToPath(new URL('../schema', import.meta.url));

interface SqlFile {
  name: string;
  sql: string;
}

/** The schema in the order of its file names, as any Postgres with the roles of the hosted service takes it. */
export function schemaFiles(): SqlFile[] {
  const names = readdirSync(SCHEMA).filter((name) => name.endsWith('.sql'));
  return names.sort().map(sqlFile);
}

const sqlFile = (name: string): SqlFile => ({ name, sql: readFileSync(join(SCHEMA, name), 'utf8') });

/** Before the schema what the hosted service brings by itself, after it what the stand-in needs. */
function sqlFiles(): SqlFile[] {
  const before = ['roles', 'clock', 'auth', 'storage'].map((name) => sqlFile(`hosted/${name}.sql`));
  const after = ['hidden-columns', 'site', 'finish'].map((name) => sqlFile(`hosted/${name}.sql`));
  return [...before, ...schemaFiles(), ...after];
}

/** Changes with every change of the SQL: data made under another hash has to be made anew. */
function schemaHash(): string {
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

/** Making a Postgres with the schema takes seconds. */
export async function freshSchema(): Promise<Blob> {
  return new Blob([await keptCopy('database', schemaHash(), loadSchema)]);
}

async function loadSchema(): Promise<Uint8Array<ArrayBuffer>> {
  const engine = await PGlite.create();
  try {
    for (const { name, sql } of sqlFiles()) {
      await engine.exec(sql).catch((error: Error) => {
        throw new Error(`backend/schema/${name}: ${error.message}`, { cause: error });
      });
    }
    return new Uint8Array(await (await engine.dumpDataDir('none')).arrayBuffer());
  } finally {
    await engine.close();
  }
}
