/*
 * Finds the routine that a name and a set of argument names mean, and writes the SQL that calls
 * it. The arguments travel as one JSON value, which the database splits into typed columns.
 * Whatever the routine returns, the statement gives the body, shown and total that rest.ts reads.
 */
import { Refusal } from '../http';
import type { Catalogue, Relation, Routine } from './catalogue';
import type { Selection } from './query';
import { Rows } from './rows';
import { quoted, type Statement, Values } from './statement';

/** The function of that name whose parameters fit the names given. */
export function routineFor(catalogue: Catalogue, name: string, given: string[]): Routine {
  const named = catalogue.routines.filter((routine) => routine.name === name);
  // With a required "a" and an optional "b", the names [a] and [a, b] fit, while [b] and [a, c]
  // don't. If several fit, the first in the catalogue wins.
  const routine = named.find(
    ({ parameters }) =>
      given.every((argument) => parameters.some((parameter) => parameter.name === argument)) &&
      parameters.every((parameter) => parameter.optional || given.includes(parameter.name)),
  );
  if (routine) return routine;
  throw new Refusal(
    404,
    'PGRST202',
    `Could not find the function public.${name}${given.length > 0 ? `(${given.join(', ')})` : ' without parameters'} in the schema cache`,
    null,
    named.length > 0
      ? `Its parameters are: ${named[0]!.parameters.map((parameter) => parameter.name).join(', ')}`
      : null,
  );
}

/** Calls the function once with the arguments of a JSON object, whatever is then asked of its rows. */
export function callOf(
  catalogue: Catalogue,
  routine: Routine,
  json: string,
  names: string[],
  selection: Selection,
  count: boolean,
): Statement {
  const values = new Values();
  // Parameters that weren't given are left out of the call, so that the database fills in their
  // defaults.
  const parameters = routine.parameters.filter((parameter) => names.includes(parameter.name));
  const called = `public.${quoted(routine.name)}(${parameters.map(({ name }) => `${quoted(name)} => a.${quoted(name)}`).join(', ')})`;
  // Without arguments the source is one row without columns, which still calls the function once.
  const from =
    parameters.length > 0
      ? `json_to_record(${values.add(json, 'json')}) a(${parameters.map((p) => `${quoted(p.name)} ${p.type}`).join(', ')})`
      : '(select) a';

  if (routine.returns === 'nothing') {
    return { sql: `select null as body, 1 as shown, null as total, ${called} from ${from}`, values: values.list };
  }
  if (routine.returns === 'value') {
    // No rows aggregate to SQL null, so coalesce turns that into an empty list, or into JSON null
    // for a single value.
    const body = routine.many ? `coalesce(json_agg(f.value), '[]')` : `coalesce(json_agg(f.value) -> 0, 'null')`;
    const sql = `select ${body}::text as body, count(*)::int as shown, null as total from (select ${called} as value from ${from}) f`;
    return { sql, values: values.list };
  }
  const relation: Relation = {
    name: routine.table ?? routine.name,
    columns: routine.columns,
    primaryKey: [],
  };
  // A count makes the answer read "called" a second time; as a "with" query it still runs the
  // function once.
  const answer = new Rows(catalogue, values).answer(relation, 'called', selection, { count, withBody: true });
  return { sql: `with called as (select f.* from ${from}, lateral ${called} f) ${answer}`, values: values.list };
}
