import { unreadable } from './refusals';

export interface Statement {
  sql: string;
  values: string[];
}

/** The one row that every statement answers with. */
export interface Answer {
  /** JSON as the database wrote it; null when no rows were asked for. */
  body: string | null;
  /** The number of rows in the body. */
  shown: number;
  /** The number of rows that fit the filters, or that were changed; null when not asked for. */
  total: number | null;
}

/** The values of a statement: they travel beside its text, which names them `$1`, `$2` … */
export class Values {
  readonly list: string[] = [];

  /** All values leave as text; the database reads them as it reads any text of that type. */
  add(value: string, type = 'text'): string {
    this.list.push(value);
    return `$${this.list.length}::text${type === 'text' ? '' : `::${type}`}`;
  }
}

export function quoted(name: string): string {
  if (name.includes('\0')) throw unreadable('A name holds a zero character');
  return `"${name.replaceAll('"', '""')}"`;
}

export const arrayLiteral = (values: string[]) =>
  `{${values.map((value) => `"${value.replace(/[\\"]/g, '\\$&')}"`).join(',')}}`;

/** Lets the database write the JSON: numbers, instants and stored JSON keep its own form. */
export const answerOf = (rows: string, total: string | null, withBody = true) =>
  `select ${withBody ? `coalesce(json_agg(_row.*), '[]')::text` : 'null'} as body, count(*)::int as shown,
    ${total === null ? 'null' : `(select count(*)::int from ${total})`} as total
  from (${rows}) _row`;
