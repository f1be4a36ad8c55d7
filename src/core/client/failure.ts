import { estPanneReseau, isDecision } from './network-failure';
import { databaseRefusalCode, enFrancais, siteRefusalCode } from './refusals';

/** Why something failed. Screens and services compare this, never the words. */
export type FailureCode =
  /** Nobody knows whether it was done: no answer came… */
  | 'no_answer'
  /** …or the service is in trouble. */
  | 'unavailable'
  | 'refused'
  /** Somebody else has changed it meanwhile: nothing was written. */
  | 'changed'
  /** Such a row is there already. */
  | 'duplicate'
  /** The backend's table is older than the app. */
  | 'missing_column'
  /** A part of the app's own code comes only once the page is loaded anew. */
  | 'incomplete'
  /** The time in which a teacher confirms a lesson is over. */
  | 'confirmation_locked';

/** What a service answers when it failed. */
export interface Failure<Code extends string = FailureCode> {
  success: false;
  code: Code;
  /** For a person to read: the backend's, the site's or the service's own words; else a code, see `failureWords`. */
  error: string;
}

/** What the service itself refuses: `return refusal(enFrancais('Choisis au moins un créneau.', 'incomplete_form'))`. */
export function refusal(error: string): Failure;
export function refusal<Code extends string>(error: string, code: Code): Failure<Code>;
export function refusal(error: string, code = 'refused'): Failure<string> {
  return { success: false, code, error };
}

const unsure = (code: 'no_answer' | 'unavailable') => refusal(code, code);

/** Whether the work may have been done all the same. */
export function mayBeDone({ code }: { code: string }): boolean {
  return code === 'no_answer' || code === 'unavailable';
}

const BY_STATE: Record<string, FailureCode> = {
  23505: 'duplicate',
  42703: 'missing_column',
  PGRST204: 'missing_column',
};

/** What the backend tells by words alone. */
const BY_WORDS: [RegExp, FailureCode][] = [
  [/CONFIRMATION_LOCKED/, 'confirmation_locked'],
  [/column.*does not exist|could not find the '?[a-z_]+'? column/i, 'missing_column'],
];

/** The database's own words, about its tables, or the page of a web server before it: a screen has better ones. */
const FOR_NOBODY = /violates |permission denied|^\s*</;

interface Refused {
  error: { message: string; code?: string };
  status: number;
}

/** Of an answer of the backend. */
export function backendFailure({ error, status }: Refused): Failure {
  if (status === 0) return unsure('no_answer');
  if (!isDecision(status)) return unsure('unavailable');
  const told = BY_WORDS.find(([words]) => words.test(error.message));
  const words = FOR_NOBODY.test(error.message) ? '' : error.message;
  if (words) enFrancais(words, databaseRefusalCode(words));
  return refusal(words, BY_STATE[error.code ?? ''] ?? told?.[1] ?? 'refused');
}

/** Of an answer of the web site; `status` is null when none came. */
export function siteFailure(
  { status, answer, path = '' }: { status: number | null; answer: Record<string, unknown>; path?: string },
  withoutWords?: string,
): Failure {
  if (status === null) return unsure('no_answer');
  if (status >= 500) return unsure('unavailable');
  const words = (typeof answer.error === 'string' && answer.error) || (withoutWords ?? `Erreur ${status}`);
  return refusal(words === withoutWords ? words : enFrancais(words, siteRefusalCode(path, status, words)));
}

/** A failure on its way through code that throws. */
export class Failed extends Error {
  constructor(readonly failure: Failure) {
    super(failure.error);
  }
}

/** Of whatever was thrown. A fault of the app's own has no words for a person. */
export function failureOf(thrown: unknown): Failure {
  if (thrown instanceof Failed) return thrown.failure;
  return estPanneReseau(thrown) ? unsure('no_answer') : refusal('');
}

/** True when the backend's table is older than the query: the same call is then repeated without the column. */
export function isMissingColumnError(error: { code?: string; message?: string } | null | undefined): boolean {
  return Boolean(error) && backendFailure({ error: { message: '', ...error }, status: 400 }).code === 'missing_column';
}
