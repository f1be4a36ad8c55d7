import { PGlite, type Transaction } from '@electric-sql/pglite';
import type { Caller } from './context';
import { Refusal } from './http';

export type Row = Record<string, unknown>;

export interface Queryable {
  /** Values travel as parameters ($1, $2 …), never inside the text. */
  query<T = Row>(sql: string, params?: unknown[]): Promise<T[]>;
}

/**
 * One Postgres session for everybody: each piece of work is a transaction of its own and waits for its turn.
 * A failure inside rolls the transaction back and is thrown on, with the fields of Postgres (code, detail, hint).
 */
export interface Database {
  /**
   * With the rights of the caller, as row access has them. Read a table by its bare name ("from profiles"): columns that
   * the caller may not see are then empty. Write to it as "public.profiles". The database reads the authorisations of a
   * forced rule among the request's headers.
   */
  as<T>(caller: Caller, work: (tx: Queryable) => Promise<T>, headers?: Record<string, string>): Promise<T>;
  /** With full rights: for the site and the sign-in service, which check by themselves. */
  full<T>(work: (tx: Queryable) => Promise<T>): Promise<T>;
  /** Notices raised with pg_notify; gives a remover. */
  listen(channel: string, hear: (payload: string) => void): Promise<() => Promise<void>>;
  /** The embedded database itself, for the Postgres address and for snapshots. */
  engine: PGlite;
}

// The backend's clock stands before the built-in now() (schema/hosted/clock.sql).
const EVERYTHING = 'public, clock, pg_catalog';
/** Tables with columns that are not for everybody are read through a view (schema/hosted/hidden-columns.sql). */
const READER = `seen, ${EVERYTHING}`;

export function databaseOf(engine: PGlite, clock: () => number): Database {
  const run = <T>(
    role: 'authenticated' | 'anon' | 'service_role',
    path: string,
    claims: object,
    work: (tx: Queryable) => Promise<T>,
    headers: Record<string, string> = {},
  ) =>
    engine.transaction(async (tx) => {
      await tx.query(
        `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true), set_config('local.now', $3, true),
           set_config('search_path', $4, true), set_config('request.headers', $5, true)`,
        [role, JSON.stringify(claims), new Date(clock()).toISOString(), path, JSON.stringify(headers)],
      );
      return work(queryable(tx));
    });
  return {
    engine,
    as: (caller, work, headers) =>
      run(caller ? 'authenticated' : 'anon', READER, caller ?? { role: 'anon' }, work, headers),
    full: (work) => run('service_role', EVERYTHING, { role: 'service_role' }, work),
    listen: (channel, hear) => engine.listen(channel, hear),
  };
}

function queryable(tx: Transaction): Queryable {
  return {
    async query<T>(sql: string, params: unknown[] = []) {
      if (params.some((value) => typeof value === 'string' && isTooDeep(value))) {
        throw new Refusal(400, '54001', 'Demande trop imbriquée');
      }
      return (await tx.query<T>(sql, params)).rows;
    },
  };
}

const DEEPEST = 200;

/** The embedded database doesn't survive JSON of some thousand levels: everybody's next answers would be wrong. */
function isTooDeep(text: string): boolean {
  if (!/^\s*[[{]/.test(text)) return false;
  let depth = 0;
  let quoted = false;
  for (let i = 0; i < text.length; i++) {
    const sign = text[i];
    if (sign === '"') quoted = !quoted;
    else if (quoted) i += sign === '\\' ? 1 : 0;
    else if (sign === '[' || sign === '{') depth += 1;
    else if (sign === ']' || sign === '}') depth -= 1;
    if (depth > DEEPEST) return true;
  }
  return false;
}
