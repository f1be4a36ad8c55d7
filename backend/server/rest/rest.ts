/*
 * Turns a request under /rest/v1/ into a single SQL statement, and the one row that comes back
 * into a response. The path picks a table, or a function after "rpc/"; the query string becomes a
 * selection, and the statement runs as the caller. The database writes the JSON itself, so the
 * code here mostly works out status and content-range from the numbers beside it. For reads and
 * function calls the selection has to be cut before the SQL is built, since the response takes its
 * offset from the same object. Refusals thrown on the way, inside the transaction too, meet in one
 * catch.
 */
import type { Service } from '../context';
import type { Queryable } from '../database';
import { Refusal } from '../http';
import { type Catalogue, catalogueOf, type Relation } from './catalogue';
import { deletion, insertion, readObject, update } from './changes';
import { type Preferences, readPreferences } from './preferences';
import { readNames, readSelection, type Selection } from './query';
import { refusalOf } from './refusals';
import { callOf, routineFor } from './routines';
import { Rows } from './rows';
import { type Answer, quoted, type Statement, Values } from './statement';

interface Call {
  method: string;
  params: URLSearchParams;
  body: string;
  preferences: Preferences;
}

/** Tables and functions of the database over HTTP, under /rest/v1/. */
export const rest: Service = async (request, url, caller, { db }) => {
  try {
    const call: Call = {
      method: request.method,
      params: url.searchParams,
      body: await request.text(),
      preferences: readPreferences(request),
    };
    // What follows the first /rest/v1/ is the name: "/rest/v1/rpc/add" leaves "rpc/add", and
    // slice(4) below then leaves "add".
    const name = url.pathname.replace(/^.*?\/rest\/v1\//, '');
    const catalogue = await catalogueOf(db);
    return await db.as(
      caller,
      (tx) =>
        name.startsWith('rpc/') ? useRoutine(tx, catalogue, name.slice(4), call) : useTable(tx, catalogue, name, call),
      Object.fromEntries(request.headers),
    );
  } catch (error) {
    const response = refusalOf(error, caller).toResponse();
    // HEAD gets no body even when refused; the refusal's status and headers are carried over.
    return request.method === 'HEAD' ? new Response(null, response) : response;
  }
};

async function useTable(tx: Queryable, catalogue: Catalogue, name: string, call: Call): Promise<Response> {
  const { method, params, preferences } = call;
  const relation = catalogue.relation(name);
  const selection = readSelection(params);
  // Changes leave before cut, so neither the range header nor the cap on rows applies to them.
  if (method !== 'GET' && method !== 'HEAD') {
    return changed(await ask(tx, changeOf(catalogue, relation, selection, call)), call);
  }
  cut(selection, preferences);
  // Rows fills this list while it writes the SQL, which keeps each $n in step with its place in
  // the list.
  const values = new Values();
  const wishes = { count: preferences.count, withBody: method === 'GET' };
  const sql = new Rows(catalogue, values).answer(relation, quoted(relation.name), selection, wishes);
  return listed(await ask(tx, { sql, values: values.list }), selection, call);
}

function changeOf(catalogue: Catalogue, relation: Relation, selection: Selection, call: Call): Statement {
  const { method, params, body, preferences } = call;
  if (method === 'PATCH') return update(catalogue, relation, body, selection, preferences);
  if (method === 'DELETE') return deletion(catalogue, relation, selection, preferences);
  if (method !== 'POST') throw unsupported(method);
  const columns = params.get('columns');
  const conflict = params.get('on_conflict');
  return insertion(catalogue, relation, body, selection, {
    ...preferences,
    columns: columns === null ? null : readNames(columns),
    conflict: conflict === null ? null : readNames(conflict),
  });
}

async function useRoutine(tx: Queryable, catalogue: Catalogue, name: string, call: Call): Promise<Response> {
  const { method, params, body, preferences } = call;
  // A link must not be able to change anything.
  if (method !== 'POST') throw unsupported(method);
  // An empty body stands for no arguments. Only the names are taken from the parsed object; the
  // text itself goes on to the database, which reads the values.
  const json = body || '{}';
  const given = Object.keys(readObject(json));
  const routine = routineFor(catalogue, name, given);
  const selection = readSelection(params);
  cut(selection, preferences);
  const statement = callOf(catalogue, routine, json, given, selection, preferences.count);
  const answer = await ask(tx, statement);
  if (routine.returns === 'nothing') return new Response(null, { status: 204 });
  if (routine.returns === 'value') return respond(answer.body, 200, {}, method);
  // A function that gives a single row answers with a bare object: "one" is set on a copy of the
  // preferences, and bodyOf then strips the list or refuses with 406 if no row came.
  return listed(answer, selection, routine.many ? call : { ...call, preferences: { ...preferences, one: true } });
}

/**
 * The first row can be relied on because answerOf aggregates without grouping, which gives one row
 * even when nothing fits.
 */
const ask = async (tx: Queryable, { sql, values }: Statement) => (await tx.query<Answer>(sql, values))[0]!;

const unsupported = (method: string) => new Refusal(405, 'PGRST117', `Unsupported HTTP method: ${method}`);

/** The header's range holds where the address names none. */
function cut(selection: Selection, { range }: Preferences) {
  // Both ends of a range count: 10-19 becomes offset 10 and limit 10. An open end sets no limit
  // here, and cutAll then puts the cap in.
  if (range !== null && selection.limit === null && selection.offset === null) {
    if (range.last !== null && range.last < range.first) throw outOfRange(null);
    selection.offset = String(range.first);
    if (range.last !== null) selection.limit = String(range.last - range.first + 1);
  }
  cutAll(selection);
}

/** A hosted service gives no more rows of any list, those inside others too, and doesn't say that there are more. */
const MOST_ROWS = 1000;

function cutAll(selection: Selection): void {
  // No limit becomes 1000, 5000 becomes 1000 and 20 stays 20. An embedding is a selection with a
  // limit of its own, hence the recursion.
  selection.limit = String(Math.min(Number(selection.limit ?? MOST_ROWS), MOST_ROWS));
  for (const item of selection.items) if (item.kind === 'embedding') cutAll(item.embedding);
}

const outOfRange = (details: string | null) => new Refusal(416, 'PGRST103', 'Requested range not satisfiable', details);

function listed(answer: Answer, selection: Selection, { method, preferences }: Call): Response {
  const { shown, total } = answer;
  const offset = Number(selection.offset ?? 0);
  if (total !== null && offset > total) {
    throw outOfRange(`An offset of ${offset} was requested, but there are only ${total} rows.`);
  }
  // With offset 10, ten rows shown and a total of 25, this gives 206 and "10-19/25"; without a
  // count the status stays 200 and the total is "*".
  const status = total !== null && shown < total ? 206 : 200;
  const range = shown > 0 ? `${offset}-${offset + shown - 1}` : '*';
  return respond(bodyOf(answer, preferences), status, { 'content-range': `${range}/${total ?? '*'}` }, method);
}

function changed(answer: Answer, { method, preferences }: Call): Response {
  const { shown, total } = answer;
  const range = method === 'PATCH' && shown > 0 ? `0-${shown - 1}` : '*';
  const headers = { 'content-range': `${range}/${total ?? '*'}` };
  const made = method === 'POST';
  // Only a returned body goes through bodyOf, so the demand for exactly one row isn't checked when
  // the caller wants nothing back.
  if (preferences.returned) return respond(bodyOf(answer, preferences), made ? 201 : 200, headers, method);
  return new Response(null, { status: made ? 201 : 204, headers });
}

/** Thrown inside the transaction, so that a change of too many rows is undone. */
function bodyOf({ body, shown }: Answer, { one }: Preferences): string | null {
  if (!one) return body;
  if (shown !== 1) {
    throw new Refusal(
      406,
      'PGRST116',
      'Cannot coerce the result to a single JSON object',
      `The result contains ${shown} rows`,
    );
  }
  // A list of one is its element between brackets: [{"id":1}] becomes {"id":1}. A null body, as
  // for HEAD, stays null.
  return body && body.slice(1, -1);
}

const respond = (body: string | null, status: number, headers: Record<string, string>, method: string) =>
  new Response(method === 'HEAD' ? null : body, {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8', ...headers },
  });
