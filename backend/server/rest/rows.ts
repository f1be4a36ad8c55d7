import { type Catalogue, columnOf, type Relation } from './catalogue';
import { type Condition, type Embedding, type Field, IS_VALUES, isIndex, OPERATORS, type Selection } from './query';
import { unreadable } from './refusals';
import { answerOf, arrayLiteral, quoted, type Values } from './statement';

export interface ReadWishes {
  /** Say how many rows fit, whatever the limits. */
  count: boolean;
  /** Without it only the numbers are answered. */
  withBody: boolean;
}

/** The database goes a level deeper with each star. */
const LONGEST_PATTERN = 1000;

/** Turns a selection into SQL. Aliases are numbered, so that any nesting of one table in itself works. */
export class Rows {
  #aliases = 0;

  constructor(
    readonly catalogue: Catalogue,
    readonly values: Values,
  ) {}

  /** The statement's end: the rows of a selection, and how many there are without its limits. */
  answer(relation: Relation, from: string, selection: Selection, { count, withBody }: ReadWishes): string {
    const total = count ? `(${this.#all(relation, from, selection)}) _all` : null;
    return answerOf(this.select(relation, from, selection), total, withBody);
  }

  /** `from` is what stands behind "from"; `linked` gives the conditions that tie the rows to an outer one. */
  select(relation: Relation, from: string, selection: Selection, linked?: (table: string) => string[]): string {
    const table = `t${++this.#aliases}`;
    const columns: string[] = [];
    const joins: string[] = [];
    for (const item of selection.items) {
      if (item.kind === 'everything') columns.push(`${table}.*`);
      else if (item.kind === 'field') {
        columns.push(`${this.#field(table, relation, item.field).sql} as ${quoted(item.name)}`);
      } else {
        const value = `e${++this.#aliases}`;
        joins.push(this.#join(table, relation, item.embedding, value));
        columns.push(`${value}.value as ${quoted(item.embedding.name)}`);
      }
    }
    const where = [...(linked?.(table) ?? []), ...this.conditions(table, relation, selection.where)];
    const order = selection.order.map(
      ({ field, descending, nulls }) =>
        `${this.#field(table, relation, field).sql}${descending ? ' desc' : ''}${nulls ? ` nulls ${nulls}` : ''}`,
    );
    return [
      `select ${columns.join(', ')} from ${from} ${table}`,
      ...joins,
      where.length > 0 ? `where ${where.join(' and ')}` : '',
      order.length > 0 ? `order by ${order.join(', ')}` : '',
      selection.limit === null ? '' : `limit ${this.values.add(selection.limit, 'bigint')}`,
      selection.offset === null ? '' : `offset ${this.values.add(selection.offset, 'bigint')}`,
    ].join(' ');
  }

  conditions(table: string, relation: Relation, conditions: Condition[]): string[] {
    return conditions.map((condition) => this.#condition(table, relation, condition));
  }

  /** All rows that fit, to be counted: without order and limits, and only with what can leave rows out. */
  #all(relation: Relation, from: string, selection: Selection): string {
    const items = selection.items.filter((item) => item.kind === 'embedding' && item.embedding.inner);
    return this.select(relation, from, { ...selection, items, order: [], limit: null, offset: null });
  }

  #join(table: string, relation: Relation, embedding: Embedding, value: string): string {
    const { to, many, pairs } = this.catalogue.relationship(relation, embedding.target, embedding.hint);
    const rows = this.select(to, quoted(to.name), embedding, (inner) =>
      pairs.map(([here, there]) => `${inner}.${quoted(there)} = ${table}.${quoted(here)}`),
    );
    if (!many) {
      return `${embedding.inner ? '' : 'left '}join lateral (select to_json(_row.*) as value from (${rows}) _row) ${value} on true`;
    }
    return embedding.inner
      ? `join lateral (select json_agg(_row.*) as value from (${rows}) _row) ${value} on ${value}.value is not null`
      : `join lateral (select coalesce(json_agg(_row.*), '[]') as value from (${rows}) _row) ${value} on true`;
  }

  #condition(table: string, relation: Relation, condition: Condition): string {
    const not = condition.negated ? 'not ' : '';
    if (condition.kind === 'group') {
      const parts = this.conditions(table, relation, condition.conditions);
      return `${not}(${parts.join(condition.any ? ' or ' : ' and ')})`;
    }
    const { sql, type } = this.#field(table, relation, condition.field);
    if (condition.kind === 'in') {
      // A list of JSON goes value by value: inside a text, nobody would see how deep each is.
      const list =
        type === 'jsonb'
          ? `array[${condition.values.map((value) => this.values.add(value, type)).join(', ')}]::jsonb[]`
          : this.values.add(arrayLiteral(condition.values), `${type}[]`);
      return `${not}(${sql} = any (${list}))`;
    }
    const { operator, value } = condition;
    if (operator === 'is') return `${not}(${sql} is ${IS_VALUES.get(value)})`;
    const like = operator === 'like' || operator === 'ilike';
    if (like && value.length > LONGEST_PATTERN) throw unreadable('The pattern is too long');
    const operand = like ? this.values.add(value.replaceAll('*', '%')) : this.values.add(value, type);
    return `${not}(${sql} ${OPERATORS.get(operator)} ${operand})`;
  }

  #field(table: string, relation: Relation, { column, path }: Field): { sql: string; type: string } {
    const { name, type } = columnOf(relation, column);
    const sql = `${table}.${quoted(name)}`;
    if (path.length === 0) return { sql, type };
    const steps = path.map(
      ({ key, asText }) => `${asText ? '->>' : '->'} ${this.values.add(key, isIndex(key) ? 'integer' : 'text')}`,
    );
    const json = type === 'json' || type === 'jsonb' ? sql : `to_jsonb(${sql})`;
    return {
      sql: `(${json} ${steps.join(' ')})`,
      type: path.at(-1)!.asText ? 'text' : type === 'json' ? type : 'jsonb',
    };
  }
}

export const tableOf = (relation: Relation) => `public.${quoted(relation.name)}`;
