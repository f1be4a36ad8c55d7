import { createHash } from 'node:crypto';
import type { Context } from '../server/context';
import type { Row } from '../server/database';

/** The same name gives the same id in every demo, so that tests and bookmarks can rely on it. */
export function demoId(name: string): string {
  const hex = createHash('sha256').update(`nuvrel demo ${name}`).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-8${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}

/** The rows of each table; a column that only some rows of a table name is empty in the others. */
export type Rows = Record<string, Row[]>;

/** One statement a table, in the order given: rows that others name come first. */
export async function insertRows(context: Context, rows: Rows): Promise<void> {
  await context.db.full(async (tx) => {
    for (const [table, list] of Object.entries(rows)) {
      const columns = [...new Set(list.flatMap((row) => Object.keys(row)))].join(', ');
      await tx.query(
        `insert into ${table} (${columns}) select ${columns} from json_populate_recordset(null::${table}, $1::json)`,
        [JSON.stringify(list)],
      );
    }
  });
}
