import { isJsonObject } from '../client/json-object';

export type Row = Record<string, unknown>;

/** The part of a write that says which rows it changes, and how. */
export interface Change {
  kind: 'insert' | 'upsert' | 'update' | 'delete' | 'rpc';
  url: string;
  rowId: string | null;
  body: string | null;
  /** ISO time at which the user made it. */
  createdAt?: string;
}

/** Undefined for what is no JSON. */
export function parseJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

/** The rows in a JSON body: those of a list, or the single one. */
export function rowsOfBody(text: string | null): Row[] {
  const body = parseJson(text);
  return (Array.isArray(body) ? body : [body]).filter(isJsonObject);
}

/** The rows of a table in an answer, with what the filters of the read say of them. A function names the table. */
export function rowsOfAnswer(table: string, asked: URL, body: string): Row[] {
  const rows = rowsOfBody(body);
  if (isFunction(asked)) return rows.flatMap((bundle) => bundle[table] ?? []).filter(isJsonObject);
  const known = knownByFilters(asked.searchParams);
  return rows.map((row) => ({ ...known, ...row }));
}

const isFunction = (asked: URL) => asked.pathname.includes('/rpc/');

const NOT_A_FILTER = new Set(['select', 'order', 'limit', 'offset', 'on_conflict', 'columns']);

/** Whether a row is sure to pass the filters of a read; a filter that can't be judged here counts as not passed. */
export function rowMatchesFilters(row: Row, query: URLSearchParams): boolean {
  return [...query].every(([column, filter]) => {
    if (NOT_A_FILTER.has(column)) return true;
    const dot = filter.indexOf('.');
    if (column === 'or' || column === 'and' || column.includes('.') || dot < 0 || !(column in row)) return false;
    return passes(row[column], filter.slice(0, dot), filter.slice(dot + 1));
  });
}

function passes(value: unknown, operator: string, operand: string): boolean {
  const empty = value === null || value === undefined;
  switch (operator) {
    case 'eq':
      return !empty && String(value) === operand;
    case 'neq':
      return empty || String(value) !== operand;
    case 'is':
      return operand === 'null' ? empty : ['true', 'false'].includes(operand) && value === (operand === 'true');
    case 'in': {
      const allowed = operand.replace(/^\(|\)$/g, '').split(',');
      return !empty && allowed.some((one) => one.trim().replace(/^"|"$/g, '') === String(value));
    }
    case 'lte': {
      const sizeOf = (one: unknown) => (typeof value === 'number' ? Number(one) : Date.parse(String(one)));
      return !empty && sizeOf(value) <= sizeOf(operand); // what is neither number nor time compares as false
    }
    default:
      return false;
  }
}

/** Whether a change concerns a row that is already there: by its id, else by all the filters of the write. */
export function itemMatchesRow(change: Change, row: Row): boolean {
  if (change.kind === 'insert' || change.kind === 'rpc') return false;
  if (change.kind === 'upsert') return sentFor(change, row) !== undefined;
  if (change.rowId !== null) return String(row.id) === change.rowId;
  const query = new URL(change.url).searchParams;
  const filters = [...query.keys()].filter((name) => !NOT_A_FILTER.has(name));
  return filters.length > 0 && rowMatchesFilters(row, query);
}

/** The row that an insert or upsert carries for one that is there: the columns that must not occur twice are equal. */
function sentFor(change: Change, row: Row): Row | undefined {
  const unique = new URL(change.url).searchParams.get('on_conflict')?.split(',') ?? ['id'];
  const known = (value: unknown) => value !== undefined && value !== null;
  return rowsOfBody(change.body).find((sent) =>
    unique.every((column) => known(sent[column]) && String(sent[column]) === String(row[column])),
  );
}

/** The row as it will be once the changes are saved; null when one deletes it. */
export function changedRow(changes: readonly Change[], row: Row): Row | null {
  let result = row;
  for (const change of changes) {
    if (!itemMatchesRow(change, result)) continue;
    if (change.kind === 'delete') return null;
    result = { ...result, ...(change.kind === 'upsert' ? sentFor(change, result) : rowsOfBody(change.body)[0]) };
  }
  return result;
}

/** What the filters of a read say of each of its rows, also of columns that it doesn't ask for. */
function knownByFilters(query: URLSearchParams): Row {
  const equal = [...query].filter(([, filter]) => filter.startsWith('eq.'));
  return Object.fromEntries(equal.map(([column, filter]) => [column, filter.slice(3)]));
}

/** Lays the changes of a table over an answer that holds rows of it. */
export function applyPendingChanges(changes: readonly Change[], table: string, asked: URL, body: string): string {
  const relevant = changes.filter((change) => change.kind !== 'rpc');
  const answer = relevant.length > 0 ? parseJson(body) : undefined;
  const query = asked.searchParams;
  const known = knownByFilters(query);
  const asksForAll = query.get('select')?.split(',').includes('*');
  /** The row with the columns that the read has asked for and no others; null when it is deleted. */
  const changed = (row: Row): Row | null => {
    const whole = { ...known, ...row };
    const next = changedRow(relevant, whole);
    if (next === whole) return row;
    if (!next || asksForAll) return next;
    return Object.fromEntries(Object.keys(row).map((column) => [column, next[column]]));
  };

  if (isJsonObject(answer) && isFunction(asked)) {
    const rows = answer[table];
    return Array.isArray(rows)
      ? JSON.stringify({ ...answer, [table]: rows.flatMap((row) => changed(row) ?? []) })
      : body;
  }
  if (isJsonObject(answer)) {
    const row = changed(answer) ?? answer;
    return row === answer ? body : JSON.stringify(row);
  }
  if (!Array.isArray(answer)) return body;

  const rows = answer.flatMap((row: unknown) => (isJsonObject(row) ? (changed(row) ?? []) : [row]));
  const there = answer.filter(isJsonObject).map((row) => ({ ...known, ...row }));
  const newestFirst = query.get('order')?.startsWith('created_at.desc');
  const onFirstPage = !Number(query.get('offset'));
  relevant.forEach((change, place) => {
    if (change.kind !== 'insert' && change.kind !== 'upsert') return;
    for (const sent of rowsOfBody(change.body)) {
      const own = { ...change, body: JSON.stringify(sent) };
      if (there.some((row) => sentFor(own, row))) continue;
      there.push(sent);
      // The backend will fill in the time; screens can't do without one until then.
      const added = changedRow(relevant.slice(place + 1), { created_at: change.createdAt, ...sent });
      if (!added || !rowMatchesFilters(added, query)) continue;
      if (!newestFirst) rows.push(added);
      else if (onFirstPage) rows.unshift(added);
    }
  });
  const same = rows.length === answer.length && rows.every((row, i) => row === answer[i]);
  const most = Number(query.get('limit')) || rows.length;
  return same ? body : JSON.stringify(rows.slice(0, most));
}
