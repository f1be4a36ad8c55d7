/*
 * Reads the tables, views, foreign keys and functions of the `public` schema and resolves the
 * names in a request against them. `catalogueOf` is the way in: it keeps one promise for each
 * database and drops it on a `pgrst` notice, so the next call reads afresh. `read` runs the three
 * queries and shapes their rows into a `Catalogue`. Its lookups and `columnOf` throw when a name
 * isn't found, so callers get a usable result or an error, never undefined.
 */
import type { Database } from '../database';
import { Refusal } from '../http';
import { unknownColumn } from './refusals';

export interface Column {
  name: string;
  type: string;
  /** The SQL of its default, as the database prints it. */
  fallback: string | null;
  nullable: boolean;
  /** A new row may leave it out. */
  optional: boolean;
}

/** Something with rows: a table, a view, or the answer of a function. */
export interface Relation {
  name: string;
  columns: Map<string, Column>;
  primaryKey: string[];
}

interface ForeignKey {
  name: string;
  table: string;
  /**
   * Runs parallel to `target_columns`: the column at one position refers to the target column at
   * the same position.
   */
  columns: string[];
  target: string;
  target_columns: string[];
  /** No two rows name the same target. */
  one_each: boolean;
}

/** A function of the database. */
export interface Routine {
  name: string;
  parameters: { name: string; type: string; optional: boolean }[];
  returns: 'nothing' | 'value' | 'row';
  many: boolean;
  /** Of its value. */
  type: string;
  /** The table whose rows it gives. */
  table: string | null;
  columns: Map<string, Column>;
}

export interface Relationship {
  to: Relation;
  /**
   * Whether one row here may have several related rows, which depends on the side that holds the
   * foreign key.
   */
  many: boolean;
  /** Pairs of columns: here and in the related table. */
  pairs: [string, string][];
}

/** What the database holds: every name of a request is looked up here before it becomes part of a statement. */
export class Catalogue {
  readonly #relations: Map<string, Relation>;

  constructor(
    relations: Relation[],
    readonly foreignKeys: ForeignKey[],
    readonly routines: Routine[],
  ) {
    this.#relations = new Map(relations.map((relation) => [relation.name, relation]));
  }

  get relations(): Relation[] {
    return [...this.#relations.values()];
  }

  relation(name: string): Relation {
    const relation = this.#relations.get(name);
    if (relation) return relation;
    throw new Refusal(404, 'PGRST205', `Could not find the table 'public.${name}' in the schema cache`);
  }

  /** By table, by constraint (`profiles!teachers_id_fkey`) or by column (`profiles!student_id`, `student_id`). */
  relationship(from: Relation, target: string, hint: string | null): Relationship {
    const found: { relationship: Relationship; key: ForeignKey }[] = [];
    for (const key of this.foreignKeys) {
      // Only a key of a single column can be named by that column; a longer one needs its table or
      // constraint name.
      const column = key.columns.length === 1 ? key.columns[0] : null;
      if (hint !== null && hint !== key.name && hint !== column) continue;
      // The key lies in `from`, so a row has at most one related row. With `lessons.student_id`
      // referring to `profiles.id`, going from `lessons` gives the pair `student_id`, `id` and
      // `many: false`.
      if (key.table === from.name && [key.target, key.name, column].includes(target)) {
        const pairs = key.columns.map((name, i): [string, string] => [name, key.target_columns[i]!]);
        found.push({ key, relationship: { to: this.relation(key.target), many: false, pairs } });
      }
      // The same key seen from its target: from `profiles` the pair is `id`, `student_id`, and
      // `many` is true unless `one_each` holds. This is no `else`: a key from a table to itself
      // fits both ways when named by table, which counts as ambiguous, while its column name picks
      // the first way only.
      if (key.target === from.name && key.table === target) {
        const pairs = key.columns.map((name, i): [string, string] => [key.target_columns[i]!, name]);
        found.push({ key, relationship: { to: this.relation(key.table), many: !key.one_each, pairs } });
      }
    }
    if (found.length === 1) return found[0]!.relationship;
    if (found.length === 0) {
      throw new Refusal(
        400,
        'PGRST200',
        `Could not find a relationship between '${from.name}' and '${target}' in the schema cache`,
        `Searched for a foreign key relationship between '${from.name}' and '${target}'${hint === null ? '' : ` using the hint '${hint}'`} in the schema 'public', but no matches were found.`,
      );
    }
    throw new Refusal(
      300,
      'PGRST201',
      `Could not embed because more than one relationship was found for '${from.name}' and '${target}'`,
      null,
      `Try changing '${target}' to one of the following: ${found.map(({ key }) => `'${target}!${key.name}'`).join(', ')}.`,
    );
  }
}

export function columnOf(relation: Relation, name: string): Column {
  const column = relation.columns.get(name);
  if (!column) throw unknownColumn(relation.name, name);
  return column;
}

/**
 * Keeps the promise rather than its result, so requests that come during a read share it. Weak
 * keys let a discarded database go.
 */
const known = new WeakMap<Database, Promise<Catalogue>>();
const heard = new WeakSet<Database>();

/** Read once, and after each "notify pgrst": until then a hosted service doesn't know what is new either. */
export async function catalogueOf(db: Database): Promise<Catalogue> {
  if (!heard.has(db)) {
    // Marked before the await, so a call that arrives meanwhile doesn't register a second
    // listener.
    heard.add(db);
    await db.listen('pgrst', () => known.delete(db));
  }
  const last = known.get(db);
  if (last) return last;
  const fresh = read(db);
  known.set(db, fresh);
  // A failed read must not stay in the map, or later calls would get the same error; those already
  // waiting still receive it through `fresh`.
  fresh.catch(() => known.delete(db));
  return fresh;
}

/**
 * `format_type` with -1 leaves out lengths, so `varchar(20)` reads as `character varying`. Dropped
 * columns keep their entry in `pg_attribute` and have to be filtered out. A view has no primary
 * index, so its key is an empty list.
 */
const RELATIONS = `
  select c.relname::text as name,
    (select json_agg(json_build_object(
        'name', a.attname, 'type', format_type(a.atttypid, -1), 'fallback', pg_get_expr(d.adbin, d.adrelid),
        'nullable', not a.attnotnull,
        'optional', not a.attnotnull or a.atthasdef or a.attidentity <> '') order by a.attnum)
      from pg_attribute a left join pg_attrdef d on d.adrelid = a.attrelid and d.adnum = a.attnum
      where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped) as columns,
    array(select a.attname::text from pg_index i join pg_attribute a on a.attrelid = i.indrelid
      where i.indrelid = c.oid and i.indisprimary and a.attnum = any (i.indkey)) as primary_key
  from pg_class c
  where c.relnamespace = 'public'::regnamespace and c.relkind in ('r', 'p', 'v', 'm')`;

/**
 * `with ordinality` keeps the order of the key's columns, on which the pairing rests. For
 * `one_each` a full unique index must lie within the key's columns: for a key over columns 1 and 2
 * an index on 1 is enough, but one on 1 and 3 isn't, as it allows several rows for one target.
 */
const FOREIGN_KEYS = `
  select k.conname::text as name, here.relname::text as table, there.relname::text as target,
    array(select a.attname::text from unnest(k.conkey) with ordinality x(n, i)
      join pg_attribute a on a.attrelid = k.conrelid and a.attnum = n order by i) as columns,
    array(select a.attname::text from unnest(k.confkey) with ordinality x(n, i)
      join pg_attribute a on a.attrelid = k.confrelid and a.attnum = n order by i) as target_columns,
    exists (select from pg_index i where i.indrelid = k.conrelid and i.indisunique
      and i.indpred is null and i.indexprs is null and i.indkey::int2[] <@ k.conkey) as one_each
  from pg_constraint k join pg_class here on here.oid = k.conrelid join pg_class there on there.oid = k.confrelid
  where k.contype = 'f' and here.relnamespace = 'public'::regnamespace and there.relnamespace = 'public'::regnamespace`;

/**
 * PostgreSQL leaves `proallargtypes` and `proargmodes` null when a function has input arguments
 * only, hence the fallbacks to `proargtypes` and mode `i`.
 */
const ROUTINES = `
  select p.proname::text as name, p.proretset as many, p.pronargdefaults as optional,
    p.prorettype = 'void'::regtype as void,
    format_type(p.prorettype, -1) as type, c.relname::text as composite, c.relkind = 'r' as stored,
    (select coalesce(json_agg(json_build_object(
        'name', coalesce(p.proargnames[i], ''), 'type', format_type(t, -1), 'mode', coalesce(p.proargmodes[i], 'i'))
        order by i), '[]')
      from unnest(coalesce(p.proallargtypes, p.proargtypes::oid[])) with ordinality x(t, i)) as arguments,
    (select coalesce(json_agg(json_build_object('name', a.attname, 'type', format_type(a.atttypid, -1))), '[]')
      from pg_attribute a where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped) as columns
  from pg_proc p join pg_type t on t.oid = p.prorettype left join pg_class c on c.oid = t.typrelid
  where p.pronamespace = 'public'::regnamespace and p.prokind = 'f' and p.prorettype <> 'trigger'::regtype`;

interface RoutineRow {
  name: string;
  many: boolean;
  /**
   * How many parameters have a default, not whether one has.
   */
  optional: number;
  void: boolean;
  type: string;
  composite: string | null;
  /**
   * Null when the function returns no composite type, and false when that type doesn't belong to
   * an ordinary table.
   */
  stored: boolean | null;
  arguments: { name: string; type: string; mode: string }[];
  columns: Column[];
}

function read(db: Database): Promise<Catalogue> {
  return db.full(async (tx) => {
    const relations = await tx.query<{ name: string; columns: Column[]; primary_key: string[] }>(RELATIONS);
    const foreignKeys = await tx.query<ForeignKey>(FOREIGN_KEYS);
    const routines = await tx.query<RoutineRow>(ROUTINES);
    return new Catalogue(
      relations.map(({ name, columns, primary_key }) => ({
        name,
        columns: byName(columns),
        primaryKey: primary_key,
      })),
      foreignKeys,
      routines.map(routineOf),
    );
  });
}

const byName = (columns: Column[]) => new Map(columns.map((column) => [column.name, column]));

function routineOf(row: RoutineRow): Routine {
  // Mode `b` is both input and output, so such an argument appears in both lists.
  const given = row.arguments.filter(({ mode }) => mode === 'i' || mode === 'b');
  const answered = row.arguments.filter(({ mode }) => mode === 'o' || mode === 'b' || mode === 't');
  // Declared output arguments come before the columns of a composite return type; with neither,
  // the function answers a plain value.
  const columns = answered.length > 0 ? answered : row.columns;
  // PostgreSQL allows defaults only at the end of the inputs, so the count is enough: of three
  // parameters with one default, only index 2 satisfies `i >= 3 - 1`.
  return {
    name: row.name,
    parameters: given.map(({ name, type }, i) => ({ name, type, optional: i >= given.length - row.optional })),
    returns: row.void ? 'nothing' : columns.length > 0 ? 'row' : 'value',
    many: row.many,
    type: row.type,
    table: row.stored ? row.composite : null,
    columns: byName(columns.map(({ name, type }) => ({ name, type, fallback: null, nullable: true, optional: true }))),
  };
}
