import { Refusal } from '../http';

const ONE_OBJECT = 'application/vnd.pgrst.object+json';

/** What the headers of a request ask for. */
export interface Preferences {
  /** One object instead of a list; any other number of rows is an error. */
  one: boolean;
  count: boolean;
  returned: boolean;
  duplicates: 'merge' | 'ignore' | null;
  defaults: boolean;
  /** First and last row asked for (`range: 0-24`). */
  range: { first: number; last: number | null } | null;
}

export function readPreferences({ headers }: Request): Preferences {
  const accepted = headers.get('accept') ?? '*/*';
  const one = accepted.includes(ONE_OBJECT);
  if (!one && !/\*\/\*|application\/(json|\*)/.test(accepted)) {
    throw new Refusal(406, 'PGRST107', `None of these media types are available: ${accepted}`);
  }
  const schema = headers.get('accept-profile') ?? headers.get('content-profile') ?? 'public';
  if (schema !== 'public') throw new Refusal(406, 'PGRST106', 'The schema must be one of the following: public');
  const prefer = new Set((headers.get('prefer') ?? '').split(',').map((wish) => wish.trim()));
  const range = /^(\d+)-(\d*)$/.exec(headers.get('range') ?? '');
  return {
    one,
    count: prefer.has('count=exact'),
    returned: prefer.has('return=representation'),
    duplicates: prefer.has('resolution=merge-duplicates')
      ? 'merge'
      : prefer.has('resolution=ignore-duplicates')
        ? 'ignore'
        : null,
    defaults: prefer.has('missing=default'),
    range: range ? { first: Number(range[1]), last: range[2] ? Number(range[2]) : null } : null,
  };
}
