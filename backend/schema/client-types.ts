/*
 * Builds the TypeScript source text of the types that the client has for the tables and functions.
 * It opens a database, reads the catalogue and the words that text columns may hold, closes it,
 * and then composes everything from what it has in memory. Tables and functions take separate
 * paths, and both end in the same mapping from SQL types to TypeScript ones. The text is returned,
 * not written to disk.
 */
import { openDatabase } from '../server/open-database';
import { catalogueOf, type Column, type Relation, type Routine } from '../server/rest/catalogue';

/**
 * Compares by code unit, not by locale, so the order is the same on every machine.
 */
const byName = (a: { name: string }, b: { name: string }) => (a.name < b.name ? -1 : 1);
const list = (names: string[]) => `[${names.map((name) => `'${name}'`).join(', ')}]`;

/** What a text can be: `check (status in ('pending', 'done'))`, or `comment on column … is 'pending, done'`. */
const WORDS = `
  select conrelid::regclass::text as table, attname::text as column,
    array(select word[1] from regexp_matches(pg_get_constraintdef(k.oid), '''([^'']*)''::text', 'g') word) as words
  from pg_constraint k join pg_attribute a on attrelid = conrelid and conkey = array[attnum]
  where contype = 'c' and pg_get_constraintdef(k.oid) ~ '^CHECK \\(\\(\\w+ = ANY \\(ARRAY\\[[^\\[]*\\]\\)\\)\\)$'
  union all
  select attrelid::regclass::text, attname::text, string_to_array(description, ', ')
  from pg_description join pg_attribute on attrelid = objoid and attnum = objsubid
  where classoid = 'pg_class'::regclass`;

/**
 * The composed text goes below this head, which already refers to the Tables and Functions
 * declared there.
 */
const HEAD = `
// Written by "npm run types" from backend/schema: change the SQL, not this file.
import type { Key, Table } from './database-parts';

export interface Database {
  public: { Tables: Tables; Views: Record<never, never>; Functions: Functions };
}

export type TableName = keyof Tables;
export type FunctionName = keyof Functions;
export type Row<Name extends TableName> = Tables[Name]['Row'];
export type NewRow<Name extends TableName> = Tables[Name]['Insert'];
export type Changes<Name extends TableName> = Tables[Name]['Update'];
/** One row of what a function gives: the database can't say which of its columns are never empty. */
export type Given<Name extends FunctionName> = Functions[Name]['Returns'] extends (infer One)[] ? One : never;
`;

/** The types of tables and functions for the app's client, as TypeScript. */
export async function clientTypes(): Promise<string> {
  const db = await openDatabase({ clock: Date.now });
  const { relations, foreignKeys, routines } = await catalogueOf(db);
  // Has to run before the engine closes; everything after that works on plain values.
  const known = await db.full((tx) => tx.query<{ table: string; column: string; words: string[] }>(WORDS));
  await db.engine.close();

  // Gives a union such as 'pending' | 'done', or undefined for a column without words. If a column
  // has several entries, the first one found counts.
  const wordsOf = (table: string, column: string) =>
    known
      .find((one) => one.table === table && one.column === column)
      ?.words.map((word) => `'${word}'`)
      .join(' | ');

  const fields = (table: string, columns: Column[]) => [
    '    {',
    ...columns.map(({ name, type, nullable }) => {
      // Without words, or with an empty list of them, the column falls back to the type that its
      // SQL type gives.
      const words = wordsOf(table, name);
      return `      ${name}: ${words ? words + (nullable ? ' | null' : '') : typeOf(type, nullable)};`;
    }),
    '    },',
  ];

  const tableOf = ({ name, columns }: Relation) => {
    const all = [...columns.values()];
    // Columns that an insert must give and those it may leave out go into two separate blocks, so
    // their place alone tells them apart.
    const given = all.filter(({ optional }) => !optional);
    const filled = all.filter(({ optional }) => optional);
    // The filter makes a new array, so sorting it leaves the shared list of foreign keys as it
    // was.
    const keys = foreignKeys.filter(({ table }) => table === name).sort(byName);
    return [
      `  ${name}: Table<`,
      ...fields(name, given),
      ...fields(name, filled),
      '    [',
      ...keys.map(
        (key) =>
          `      Key<'${key.name}', ${list(key.columns)}, '${key.target}', ${list(key.target_columns)}, ${key.one_each}>,`,
      ),
      '    ]',
      '  >;',
    ];
  };
  return `${HEAD}
type Tables = {
${relations.sort(byName).flatMap(tableOf).join('\n')}
};

type Functions = {
${routines.sort(byName).flatMap(functionOf).join('\n')}
};
`;
}

/**
 * Each argument accepts null, and an array argument is readonly: uuid[] becomes "readonly string[]
 * | null". A row that belongs to a table refers to that table's Row; otherwise its columns are
 * spelled out, all nullable.
 */
function functionOf({ name, parameters, returns, many, type, table, columns }: Routine): string[] {
  const args = parameters.map(
    (one) =>
      `${one.name}${one.optional ? '?' : ''}: ${one.type.endsWith('[]') ? 'readonly ' : ''}${typeOf(one.type, true)}`,
  );
  const value = [...columns.values()].map((column) => `${column.name}: ${typeOf(column.type, true)}`).join('; ');
  const row = table ? `Tables['${table}']['Row']` : `{ ${value} }`;
  const one = returns === 'row' ? row : returns === 'nothing' ? 'undefined' : typeOf(type, true);
  return [
    `  ${name}: {`,
    `    Args: ${args.length > 0 ? `{ ${args.join('; ')} }` : 'Record<never, never>'};`,
    `    Returns: ${many ? `(${one})[]` : one};`,
    '  };',
  ];
}

/**
 * Peels off one [] at a time: a nullable integer[] becomes "number[] | null", with elements that
 * are not nullable. JSON is unknown, which already includes null. Number types match by their
 * beginning, so numeric(10,2) counts too, and whatever is left, such as uuid or a timestamp, is a
 * string.
 */
function typeOf(type: string, nullable: boolean): string {
  if (type.endsWith('[]')) return `${typeOf(type.slice(0, -2), false)}[]${nullable ? ' | null' : ''}`;
  if (/^jsonb?$/.test(type)) return 'unknown';
  const plain = /^(smallint|integer|bigint|numeric|real|double precision)/.test(type)
    ? 'number'
    : type === 'boolean'
      ? 'boolean'
      : 'string';
  return nullable ? `${plain} | null` : plain;
}
