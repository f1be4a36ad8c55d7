import type { Caller } from '../context';
import { Refusal } from '../http';

export const unreadable = (message: string, details: string | null = null) =>
  new Refusal(400, 'PGRST100', message, details);

export const badBody = (message: string) => new Refusal(400, 'PGRST102', message);

export const unknownColumn = (table: string, column: string) =>
  new Refusal(400, '42703', `column ${table}.${column} does not exist`);

/** The first prefix of an SQLSTATE that fits decides the status; all others are 400. */
const STATUS_BY_STATE: [string, number][] = [
  ['23503', 409],
  ['23505', 409],
  ['42883', 404],
  ['42P01', 404],
  ['42P17', 500],
  ['08', 503],
  ['53', 503],
  ...['09', '25', '2D', '38', '39', '3B', '40', '54', '55', '57', '58', 'F0', 'XX'].map((state): [string, number] => [
    state,
    500,
  ]),
];

/** What the database threw, as the answer it becomes. Anything else is a fault of ours and is thrown on. */
export function refusalOf(error: unknown, caller: Caller): Refusal {
  if (error instanceof Refusal) return error;
  if (!isDatabaseError(error)) throw error;
  return new Refusal(statusOf(error.code, caller), error.code, error.message, error.detail ?? null, error.hint ?? null);
}

interface DatabaseError {
  code: string;
  message: string;
  detail?: string;
  hint?: string;
}

function isDatabaseError(error: unknown): error is DatabaseError {
  return error instanceof Error && 'code' in error && typeof error.code === 'string' && /^\w{5}$/.test(error.code);
}

function statusOf(state: string, caller: Caller): number {
  if (state === '42501') return caller ? 403 : 401;
  // A function chooses the status itself with "raise sqlstate 'PT404'".
  const chosen = /^PT([2-5]\d\d)$/.exec(state);
  if (chosen) return Number(chosen[1]);
  return STATUS_BY_STATE.find(([prefix]) => state.startsWith(prefix))?.[1] ?? 400;
}
