import type { Caller, Claims, Context } from '../server/context';

/** One request as a path of the site sees it: `caller` is checked, `body` is only what somebody sent. */
export interface Visit<Who extends Caller = Claims> {
  caller: Who;
  context: Context;
  url: URL;
  body: Record<string, unknown>;
  /** What stands in the place of the star of the path. */
  rest: string;
}

/** An answer that is no Response is sent as JSON. The site has full rights, so each path checks whom it serves. */
export type Route =
  | { path: string; signedIn: (visit: Visit) => Promise<unknown> }
  | { path: string; anybody: (visit: Visit<Caller>) => Promise<unknown> };

export class Refused extends Error {
  constructor(
    readonly status: number,
    message: string,
  ) {
    super(message);
  }
}

export const REFUS = 'Action non autorisée';

export function text(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}

export function texts(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((item): item is string => typeof item === 'string' && item !== '') : [];
}
