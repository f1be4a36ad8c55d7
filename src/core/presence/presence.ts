// No screen of the app shows who is online yet.
import { fullName } from '../people/full-name';
import { trueNow } from '../time/true-time';

/**
 * Four beats of a minute: a tab may miss a few before it counts as gone.
 */
export const PRESENCE_ONLINE_WINDOW_MS = 240_000;
/**
 * Covers a reload, which closes the page and beats again shortly after.
 */
export const PRESENCE_LEAVE_GRACE_MS = 20_000;

/** One person online, whatever the number of tabs. */
export interface PresenceEntry {
  id: string;
  name: string;
  role: string | null;
  online_at: string;
  last_seen_at: string;
  path: string | null;
}

interface Person {
  first_name: string | null;
  last_name: string | null;
}

export interface PresenceRow {
  user_id: string;
  role: string | null;
  path: string | null;
  started_at: string;
  last_seen_at: string;
  left_at: string | null;
  /**
   * The joined profile is accepted as one object or as a list.
   */
  profiles: Person | Person[] | null;
}

/** The page's path without its language. */
export function presencePath(pathname: string): string {
  // The lookahead asks for a slash or the end, so "/arabic" stays whole; "/ar" leaves nothing and
  // becomes "/".
  return pathname.replace(/^\/(fr|en|ar|ru)(?=\/|$)/, '') || '/';
}

export function deviceKind(userAgent: string): 'tablet' | 'mobile' | 'desktop' {
  // Tablets first, as their user agents may also match the mobile pattern.
  if (/ipad|tablet/i.test(userAgent)) return 'tablet';
  return /mobi|android|iphone/i.test(userAgent) ? 'mobile' : 'desktop';
}

export function isPresenceRowAlive(row: Pick<PresenceRow, 'last_seen_at' | 'left_at'>, now = trueNow()): boolean {
  const seen = Date.parse(row.last_seen_at);
  // Written as a negation so that an unreadable date, which gives NaN, counts as not alive.
  if (!(now - seen <= PRESENCE_ONLINE_WINDOW_MS)) return false;
  const left = Date.parse(row.left_at ?? '');
  // Alive if it never left, was seen again after leaving, or left less than 20 s ago.
  return Number.isNaN(left) || left < seen || now - left < PRESENCE_LEAVE_GRACE_MS;
}

/** The live rows of all tabs, one entry a person. */
export function peopleOnline(rows: PresenceRow[], now = trueNow()): PresenceEntry[] {
  // Keyed by person; the first live row makes the entry and later ones only adjust it.
  const people = new Map<string, PresenceEntry>();
  for (const row of rows) {
    if (!isPresenceRowAlive(row, now)) continue;
    const known = people.get(row.user_id);
    if (!known) {
      const person = Array.isArray(row.profiles) ? row.profiles[0] : row.profiles;
      people.set(row.user_id, {
        id: row.user_id,
        name: fullName(person?.first_name, person?.last_name) || 'Utilisateur',
        role: row.role,
        online_at: row.started_at,
        last_seen_at: row.last_seen_at,
        path: row.path,
      });
      continue;
    }
    // The dates are compared as text, which needs them all in the same ISO form.
    if (row.started_at < known.online_at) known.online_at = row.started_at;
    if (row.last_seen_at > known.last_seen_at) {
      known.last_seen_at = row.last_seen_at;
      // A latest tab without a path keeps the place known before.
      known.path = row.path ?? known.path;
    }
  }
  return [...people.values()];
}
