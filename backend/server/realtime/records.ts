import type { Claims } from '../context';
import type { Database, Queryable, Row } from '../database';

/** What the database's notice says: which row, never what is in it. */
export interface Change {
  type: 'INSERT' | 'UPDATE' | 'DELETE';
  table: string;
  /** The primary key by column name. */
  key: Row;
}

export type Columns = Map<string, { name: string; type: string }[]>;

/** The columns of every table, as the feed names them to its listeners. */
export async function readColumns(db: Database): Promise<Columns> {
  const tables = await db.full((tx) =>
    tx.query<{ name: string; columns: { name: string; type: string }[] }>(
      `select c.relname as name, json_agg(json_build_object('name', a.attname, 'type', t.typname) order by a.attnum) as columns
       from pg_class c join pg_attribute a on a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped
       join pg_type t on t.oid = a.atttypid
       where c.relnamespace = 'public'::regnamespace and c.relkind = 'r' group by c.relname`,
    ),
  );
  return new Map(tables.map(({ name, columns }) => [name, columns]));
}

/** The changed rows that the user may read, in the order of the changes. Of a deleted row only the key is left. */
export async function readRecords(
  db: Database,
  caller: Claims,
  changes: Change[],
): Promise<{ change: Change; record: Row }[]> {
  const found = new Map<string, Row>();
  const standing = changes.filter(({ type }) => type !== 'DELETE');
  if (standing.length > 0) {
    await db.as(caller, async (tx) => {
      for (const table of new Set(standing.map((change) => change.table))) {
        const keys = standing.filter((change) => change.table === table).map(({ key }) => key);
        for (const record of await rowsOf(tx, table, keys)) found.set(nameOf(table, keys[0]!, record), record);
      }
    });
  }
  return changes.flatMap((change) => {
    const record = change.type === 'DELETE' ? {} : found.get(nameOf(change.table, change.key, change.key));
    return record ? [{ change, record }] : [];
  });
}

async function rowsOf(tx: Queryable, table: string, keys: Row[]): Promise<Row[]> {
  const columns = Object.keys(keys[0]!).map(quoted).join(', ');
  // Without a schema in front: the table as this user sees it, where some columns may be empty.
  const rows = await tx.query<{ record: Row }>(
    `select to_jsonb(t) as record from ${quoted(table)} t
     where (${columns}) in (select ${columns} from jsonb_populate_recordset(null::public.${quoted(table)}, $1))`,
    [JSON.stringify(keys)],
  );
  return rows.map(({ record }) => record);
}

function nameOf(table: string, key: Row, row: Row): string {
  return JSON.stringify([table, ...Object.keys(key).map((column) => row[column])]);
}

function quoted(name: string): string {
  return `"${name.replaceAll('"', '""')}"`;
}
