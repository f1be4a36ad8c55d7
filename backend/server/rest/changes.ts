import { Refusal } from '../http';
import { type Catalogue, columnOf, type Relation } from './catalogue';
import type { Selection } from './query';
import { badBody } from './refusals';
import { Rows, tableOf } from './rows';
import { answerOf, quoted, type Statement, Values } from './statement';

export interface ChangeWishes {
  /** Answer with the changed rows. */
  returned: boolean;
  count: boolean;
}

export interface InsertWishes extends ChangeWishes {
  /** What to do with a row whose key is there already; null refuses it. */
  duplicates: 'merge' | 'ignore' | null;
  /** The key that makes a duplicate; null: the primary key. */
  conflict: string[] | null;
  /** The columns to write; null: those of the rows. */
  columns: string[] | null;
  /** A column that a row lacks takes its default instead of null. */
  defaults: boolean;
}

export function insertion(
  catalogue: Catalogue,
  relation: Relation,
  body: string,
  selection: Selection,
  wishes: InsertWishes,
): Statement {
  const { text, keys } = readRows(body, wishes.columns === null);
  const names = writable(relation, wishes.columns ?? keys);
  const values = new Values();
  const rows = values.add(text, 'json');
  const given = names.map((name) => {
    const fallback = relation.columns.get(name)!.fallback;
    if (!wishes.defaults || fallback === null) return `r.${quoted(name)}`;
    return `case when e.value -> ${values.add(name)} is null then ${fallback} else r.${quoted(name)} end`;
  });
  const insert = `insert into ${tableOf(relation)} as t0 ${names.length > 0 ? `(${names.map(quoted).join(', ')})` : ''}
    select ${given.join(', ')}
    from json_array_elements(${rows}) e(value), json_populate_record(null::${tableOf(relation)}, e.value) r
    ${onConflict(relation, names, wishes)} ${returning(wishes)}`;
  return changing(catalogue, relation, insert, selection, wishes, values);
}

export function update(
  catalogue: Catalogue,
  relation: Relation,
  body: string,
  selection: Selection,
  wishes: ChangeWishes,
): Statement {
  const names = writable(relation, Object.keys(readObject(body)));
  const values = new Values();
  const table = tableOf(relation);
  // Without a column to set nothing changes, but the answer keeps its form.
  if (names.length === 0) {
    return changing(catalogue, relation, `select * from ${table} where false`, selection, wishes, values);
  }
  const where = chosen(catalogue, relation, selection, values);
  const change = `update ${table} t0 set ${names.map((name) => `${quoted(name)} = r.${quoted(name)}`).join(', ')}
    from json_populate_record(null::${table}, ${values.add(body, 'json')}) r ${where} ${returning(wishes)}`;
  return changing(catalogue, relation, change, selection, wishes, values);
}

export function deletion(
  catalogue: Catalogue,
  relation: Relation,
  selection: Selection,
  wishes: ChangeWishes,
): Statement {
  const values = new Values();
  const where = chosen(catalogue, relation, selection, values);
  const change = `delete from ${tableOf(relation)} t0 ${where} ${returning(wishes)}`;
  return changing(catalogue, relation, change, selection, wishes, values);
}

function chosen(catalogue: Catalogue, relation: Relation, selection: Selection, values: Values): string {
  const conditions = new Rows(catalogue, values).conditions('t0', relation, selection.where);
  if (conditions.length === 0) return '';
  return `where ${conditions.join(' and ')}`;
}

// Whoever may write a row but not read it can still write: only returned rows need the right to read.
const returning = (wishes: ChangeWishes) => (wishes.returned ? 'returning t0.*' : 'returning 1');

/** The changed rows as the request wants to see them; its filters chose the rows before the change. */
function changing(
  catalogue: Catalogue,
  relation: Relation,
  change: string,
  selection: Selection,
  { returned, count }: ChangeWishes,
  values: Values,
): Statement {
  const rows = returned
    ? new Rows(catalogue, values).select(relation, 'changed', { ...selection, where: [] })
    : 'select from changed';
  return {
    sql: `with changed as (${change}) ${answerOf(rows, count ? 'changed' : null, returned)}`,
    values: values.list,
  };
}

function onConflict(relation: Relation, names: string[], { duplicates, conflict }: InsertWishes): string {
  const key = (conflict ?? relation.primaryKey).map((name) => quoted(columnOf(relation, name).name));
  if (duplicates === null || key.length === 0) return '';
  const merged = names.map((name) => `${quoted(name)} = excluded.${quoted(name)}`).join(', ');
  return `on conflict (${key.join(', ')}) do ${duplicates === 'merge' && merged ? `update set ${merged}` : 'nothing'}`;
}

function writable(relation: Relation, names: string[]): string[] {
  const missing = names.find((name) => !relation.columns.has(name));
  if (missing === undefined) return names;
  throw new Refusal(
    400,
    'PGRST204',
    `Could not find the '${missing}' column of '${relation.name}' in the schema cache`,
  );
}

/** The rows as a JSON list, still in the words of the request: the database reads the values. */
function readRows(body: string, alike: boolean): { text: string; keys: string[] } {
  const parsed = parse(body);
  if (!Array.isArray(parsed)) return { text: `[${body}]`, keys: Object.keys(objectOf(parsed)) };
  const [first = [], ...others] = parsed.map((row) => Object.keys(objectOf(row)));
  const differs = (keys: string[]) => keys.length !== first.length || keys.some((key) => !first.includes(key));
  if (alike && others.some(differs)) throw badBody('All object keys must match');
  return { text: body, keys: first };
}

export const readObject = (body: string) => objectOf(parse(body));

function parse(body: string): unknown {
  try {
    return JSON.parse(body);
  } catch {
    throw badBody('Empty or invalid json');
  }
}

function objectOf(value: unknown): object {
  if (typeof value === 'object' && value !== null && !Array.isArray(value)) return value;
  throw badBody('A row must be a JSON object');
}
