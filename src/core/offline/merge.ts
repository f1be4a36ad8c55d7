import { isJsonObject } from '../client/json-object';
import { storable } from '../client/timed-request';
import type { FieldConflict } from './outbox-item';
import type { Row } from './pending-changes';

/** Time stamps and marks of having read something: the later one wins, nobody is asked. */
export const LWW_FIELDS = new Set([
  'read',
  'read_at',
  'seen',
  'seen_at',
  'viewed_at',
  'opened_at',
  'last_read_at',
  'last_seen_at',
  'last_activity_at',
  'derniere_consultee',
  'updated_at',
]);

export function sameValue(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (a === null || a === undefined || b === null || b === undefined) return (a ?? null) === (b ?? null);
  if (typeof a === 'object' || typeof b === 'object') return canonical(a) === canonical(b);
  if (!isInstant(a)) return canonical(String(a)) === canonical(String(b)) || (isInstant(b) && sameValue(b, a));
  // The device writes "…T10:00:00.000Z" where Postgres answers "…T10:00:00+00:00", or the day alone.
  return isInstant(b) ? Date.parse(a) === Date.parse(b) : a.slice(0, 10) === b;
}

function isInstant(value: unknown): value is string {
  return typeof value === 'string' && /^\d{4}-\d\d-\d\dT\d\d:\d\d/.test(value);
}

/** As the backend keeps it: a text may have been typed with signs that it drops. */
function canonical(value: unknown): string {
  const sorted = (_key: string, inner: unknown) =>
    isJsonObject(inner) ? Object.fromEntries(Object.entries(inner).sort(([a], [b]) => (a < b ? -1 : 1))) : inner;
  return storable(JSON.stringify(value, sorted));
}

function timeOf(value: unknown): number {
  return typeof value === 'string' || typeof value === 'number' ? new Date(value).getTime() : NaN;
}

/** Sorts the fields of a queued update: those to send, and those that somebody else has changed meanwhile. */
export function mergeFields(mine: Row, theirs: Row, base: Row): { apply: Row; conflicts: FieldConflict[] } {
  const apply: Row = {};
  const conflicts: FieldConflict[] = [];
  for (const [field, value] of Object.entries(mine)) {
    if (sameValue(theirs[field], value)) continue;
    if (!(field in base) || sameValue(theirs[field], base[field])) apply[field] = value;
    else if (!LWW_FIELDS.has(field)) conflicts.push({ field, mine: value, theirs: theirs[field], base: base[field] });
    else if (!(timeOf(value) <= timeOf(theirs[field]))) apply[field] = value; // without a time, mine wins
  }
  return { apply, conflicts };
}
