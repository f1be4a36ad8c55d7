import type { Caller, Context } from '../server/context';
import type { Queryable } from '../server/database';
import { Refusal } from '../server/http';
import type { Person } from './people';

interface Asked {
  /** Only what somebody sent: the site has full rights, so each path checks whom it serves. */
  body: Record<string, unknown>;
  /** The file of a form. */
  file: File | null;
  url: URL;
  /** What stands in the place of the star of the path. */
  rest: string;
}

/**
 * A signed-in person asks. All of it is one transaction, which a refusal undoes: what was written stays only when the
 * answer is sent, and what goes to the outside leaves after it.
 */
export interface Visit extends Asked, Omit<Context, 'db'> {
  person: Person;
  tx: Queryable;
}

/** Anybody asks, maybe signed in; the path opens its own transactions. */
export interface OpenVisit extends Asked, Context {
  caller: Caller;
}

/**
 * What a path does. An answer that is no Response is sent as JSON.
 *
 *   'POST session-pause/create': async ({ person, tx, body }) => ({ ok: true, id: … }),
 *
 * A filled-in form that comes again within a minute counts once and gets the first answer, without a word from the
 * path; only "everyTime" acts on each call. Where anybody may ask, that takes "once".
 */
export type Route =
  | ((visit: Visit) => Promise<unknown>)
  | { everyTime: (visit: Visit) => Promise<unknown> }
  | { anybody: (visit: OpenVisit) => Promise<unknown>; once?: true };

/** By method and path below "/api/"; a star at the end stands for the rest of the path. */
export type Routes = Record<string, Route>;

/** Ends the request: nothing of it stays. The app shows the text as it comes. */
export function refuse(status = 403, message = 'Action non autorisée'): never {
  throw new Refusal(status, 'site', message);
}

export function text(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}

export function texts(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((item): item is string => typeof item === 'string' && item !== '') : [];
}
