/*
 * Parses the query parameters of a request's address into a Selection, a tree of items,
 * conditions, order and limits. The select parameter is read first because it creates the
 * embeddings; the other parameters then walk into those embeddings by name and fill the selection
 * they reach. The recursive readers of one text share a Reader, which holds the position and
 * throws a refusal where the text doesn't fit. Names and values stay plain strings, and whether a
 * column exists is not checked here.
 */
import { Refusal } from '../http';
import { Reader } from './reader';
import { unreadable } from './refusals';

/** A column, or a place inside its JSON: `data->a->>b`. */
export interface Field {
  column: string;
  /**
   * `data->a->>b` gives `a` with asText false, then `b` with asText true. Only the last step can
   * have asText true, since readPath stops there.
   */
  path: { key: string; asText: boolean }[];
}

export type Condition =
  | { kind: 'group'; any: boolean; negated: boolean; conditions: Condition[] }
  | { kind: 'comparison'; negated: boolean; field: Field; operator: string; value: string }
  | { kind: 'in'; negated: boolean; field: Field; values: string[] };

export interface Order {
  field: Field;
  descending: boolean;
  nulls: 'first' | 'last' | null;
}

export type Item =
  | { kind: 'everything' }
  | { kind: 'field'; field: Field; name: string }
  | { kind: 'embedding'; embedding: Embedding };

export interface Selection {
  items: Item[];
  where: Condition[];
  order: Order[];
  limit: string | null;
  offset: string | null;
}

/** Rows of a related table inside each row: `name:target!hint!inner(…)`. */
export interface Embedding extends Selection {
  name: string;
  target: string;
  hint: string | null;
  inner: boolean;
}

/**
 * `in` and `is` are absent because readComparison handles them itself.
 */
export const OPERATORS = new Map([
  ['eq', '='],
  ['neq', '<>'],
  ['gt', '>'],
  ['gte', '>='],
  ['lt', '<'],
  ['lte', '<='],
  ['like', 'like'],
  ['ilike', 'ilike'],
  ['cs', '@>'],
  ['cd', '<@'],
  ['ov', '&&'],
]);

export const IS_VALUES = new Map([
  ['null', 'null'],
  ['not_null', 'not null'],
  ['true', 'true'],
  ['false', 'false'],
  ['unknown', 'unknown'],
]);

/** Parameters that say how to write; they choose no rows. */
const NOT_FILTERS = new Set(['select', 'columns', 'on_conflict']);

/** What a request's address asks for. */
export function readSelection(params: URLSearchParams): Selection {
  // `||` makes an empty select read as `*`, just like a missing one. This must come before the
  // loop, which looks up embeddings in these items.
  const selection = blank(readItems(params.get('select') || '*'));
  // Repeated keys all count: `id=gt.1&id=lt.5` gives two conditions, while a second `order` or
  // `limit` replaces the first.
  for (const [key, value] of params) {
    if (!NOT_FILTERS.has(key)) readParameter(selection, key, value);
  }
  return selection;
}

/** A list of column names: `"a","b"`. */
export function readNames(text: string): string[] {
  const reader = new Reader(text, 'columns parameter');
  const names = reader.list(() => reader.name());
  reader.end();
  return names;
}

const blank = (items: Item[]): Selection => ({ items, where: [], order: [], limit: null, offset: null });

function readItems(text: string): Item[] {
  const reader = new Reader(text, 'select parameter');
  const items = reader.list(() => readItem(reader));
  reader.end();
  return items;
}

/**
 * Whether the first name is an alias shows only at `:`, and whether the item is an embedding only
 * at `(`. So `pay:payroll!key(rate)` gives name `pay`, target `payroll` and hint `key`.
 */
function readItem(reader: Reader): Item {
  if (reader.take('*')) return { kind: 'everything' };
  let column = reader.name();
  let alias: string | null = null;
  if (reader.take(':')) {
    alias = column;
    column = reader.name();
  }
  let hint: string | null = null;
  let inner = false;
  while (reader.take('!')) {
    const word = reader.name();
    // `left` is accepted and changes nothing; of several hints the last one stays.
    if (word === 'inner') inner = true;
    else if (word !== 'left') hint = word;
  }
  if (reader.take('(')) {
    const items = reader.list(() => readItem(reader));
    reader.expect(')');
    return {
      kind: 'embedding',
      embedding: { ...blank(items), name: alias ?? column, target: column, hint, inner },
    };
  }
  if (hint !== null || inner) reader.fail('"("');
  const field = { column, path: readPath(reader) };
  // `fields->a->0` is named `a`, and `fields->0` falls back to `fields`.
  const lastKey = field.path.findLast((step) => !isIndex(step.key))?.key;
  return { kind: 'field', field, name: alias ?? lastKey ?? column };
}

export const isIndex = (key: string) => /^-?\d+$/.test(key);

const DEEPEST_PATH = 20;

function readPath(reader: Reader): Field['path'] {
  const path: Field['path'] = [];
  for (;;) {
    // The longer arrow must be tried first, because `->` is also the beginning of `->>`.
    const asText = reader.take('->>');
    if (!asText && !reader.take('->')) return path;
    if (path.length === DEEPEST_PATH) reader.fail('a shorter path');
    path.push({ key: reader.jsonKey(), asText });
    if (asText) return path;
  }
}

const readField = (reader: Reader): Field => ({ column: reader.name(), path: readPath(reader) });

/** `sessions.teacher_id=eq.…`, `or=(…)`, `sessions.order=…`: the names before the last lead into embedded tables. */
function readParameter(root: Selection, key: string, text: string) {
  const reader = new Reader(key, 'filter');
  const names = [reader.name()];
  while (reader.take('.')) names.push(reader.name());
  const path = readPath(reader);
  reader.end();
  const last = names.pop()!;
  // With a JSON path, `or` is an ordinary column. In `sessions.not.or` the `not` must be removed
  // before the walk below, or it would be sought as an embedding.
  const logic = path.length === 0 && (last === 'and' || last === 'or');
  const negated = logic && names.at(-1) === 'not';
  if (negated) names.pop();

  const selection = names.reduce(embeddedIn, root);
  if (logic) selection.where.push(readLogic(text, last, negated));
  else if (path.length === 0 && last === 'order') selection.order = readOrder(text);
  else if (path.length === 0 && (last === 'limit' || last === 'offset')) selection[last] = readNumber(text, last);
  else {
    const value = new Reader(text, 'filter');
    // Outside a logic tree the value runs to the end of the text, so commas and parentheses belong
    // to it.
    selection.where.push(readComparison(value, { column: last, path }, () => value.rest()));
    value.end();
  }
}

function embeddedIn(selection: Selection, name: string): Selection {
  for (const item of selection.items) {
    if (item.kind === 'embedding' && item.embedding.name === name) return item.embedding;
  }
  throw new Refusal(
    400,
    'PGRST108',
    `'${name}' is not an embedded resource in this request`,
    null,
    `Verify that '${name}' is included in the 'select' query parameter.`,
  );
}

function readNumber(text: string, name: string): string {
  // Eighteen digits still fit a signed 64-bit integer; a sign or a fraction is refused.
  if (!/^\d{1,18}$/.test(text)) throw unreadable(`"failed to parse ${name} parameter (${text})"`, 'expecting a number');
  return text;
}

function readOrder(text: string): Order[] {
  const reader = new Reader(text, 'order');
  const orders = reader.list((): Order => {
    const field = readField(reader);
    // The direction must precede the place of nulls: `a.nullsfirst.desc` leaves `.desc` unread,
    // and end() refuses it.
    const descending = reader.take('.desc');
    if (!descending) reader.take('.asc');
    const nulls = reader.take('.nullsfirst') ? 'first' : reader.take('.nullslast') ? 'last' : null;
    return { field, descending, nulls };
  });
  reader.end();
  return orders;
}

function readLogic(text: string, word: string, negated: boolean): Condition {
  const reader = new Reader(text, 'logic tree');
  const condition = readGroup(reader, word, negated);
  reader.end();
  return condition;
}

function readGroup(reader: Reader, word: string, negated: boolean): Condition {
  reader.expect('(');
  const conditions = reader.list((): Condition => {
    reader.match(/ */y);
    // The lookahead for `(` keeps `or.eq.1` a comparison on a column named `or`.
    const group = reader.match(/(?:not\.)?(?:and|or)(?=\()/y);
    if (group) return readGroup(reader, group.replace('not.', ''), group.startsWith('not.'));
    const field = readField(reader);
    reader.expect('.');
    return readComparison(reader, field, () => reader.element());
  });
  reader.expect(')');
  return { kind: 'group', any: word === 'or', negated, conditions };
}

/**
 * Callers pass readValue because they differ in where a value ends: at the end of the text, or at
 * a comma or parenthesis inside a group.
 */
function readComparison(reader: Reader, field: Field, readValue: () => string): Condition {
  const negated = reader.take('not.');
  const operator = reader.match(/[a-z]+(?=\.)/y);
  if (operator === 'in') {
    reader.expect('.(');
    // Without this check `in.()` would yield a list holding one empty text instead of no values.
    const values = reader.take(')') ? [] : reader.list(() => reader.listValue());
    if (values.length > 0) reader.expect(')');
    return { kind: 'in', negated, field, values };
  }
  if (operator === null || !(OPERATORS.has(operator) || operator === 'is')) reader.fail('operator (eq, gt, ...)');
  reader.expect('.');
  const value = readValue();
  if (operator === 'is' && !IS_VALUES.has(value)) reader.fail('null, not_null, true, false or unknown');
  return { kind: 'comparison', negated, field, operator, value };
}
