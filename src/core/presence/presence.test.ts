/*
 * Checks the rules of presence against a fixed moment: when a row counts as alive, how tabs merge
 * into one person, and how paths and devices are named.
 */
import { expect, it } from 'vitest';
import { deviceKind, isPresenceRowAlive, peopleOnline, presencePath, type PresenceRow } from './presence';

const NOW = Date.parse('2026-12-13T10:00:00Z');
const ago = (seconds: number) => new Date(NOW - seconds * 1000).toISOString();

// The window is 240 s and the grace after leaving 20 s. In the fifth case the tab was seen 20 s
// ago, after it had left 30 s ago, so the leaving no longer counts.
it.each<[string, string, string | null, boolean]>([
  ['seen 3 minutes ago', ago(180), null, true],
  ['seen 5 minutes ago', ago(300), null, false],
  ['left 10 s ago', ago(60), ago(10), true],
  ['left 30 s ago', ago(60), ago(30), false],
  ['came back after leaving', ago(20), ago(30), true],
  ['never seen', '', null, false],
])('%s', (_case, last_seen_at, left_at, alive) => {
  expect(isPresenceRowAlive({ last_seen_at, left_at }, NOW)).toBe(alive);
});

it('two tabs are one person, at the place of the latest', () => {
  const tab = (plus: Partial<PresenceRow>): PresenceRow => ({
    user_id: 'a',
    role: 'teacher',
    path: '/x',
    started_at: ago(600),
    last_seen_at: ago(60),
    left_at: null,
    profiles: [{ first_name: ' ', last_name: null }],
    ...plus,
  });
  // Opened later but seen last: the entry keeps the older start and takes this path. The blank
  // name falls back to "Utilisateur", and "b", seen 500 s ago, is dropped.
  const later = tab({ path: '/y', started_at: ago(300), last_seen_at: ago(5) });
  expect(peopleOnline([tab({}), later, tab({ user_id: 'b', last_seen_at: ago(500) })], NOW)).toEqual([
    { id: 'a', name: 'Utilisateur', role: 'teacher', online_at: ago(600), last_seen_at: ago(5), path: '/y' },
  ]);
});

// A language goes only as a whole segment and only if listed.
it.each([
  ['/ar/my-students', '/my-students'],
  ['/ar', '/'],
  ['/es/my-students', '/es/my-students'],
  ['/arabic', '/arabic'],
])('path %s', (path, sent) => {
  expect(presencePath(path)).toBe(sent);
});

// The iPad's text also contains "Mobile", so this holds the order of the tests in place.
it.each([
  ['Mozilla/5.0 (iPad; CPU OS 15_0) Mobile/15E148', 'tablet'],
  ['Mozilla/5.0 (Linux; Android 13) Mobile Safari', 'mobile'],
  ['Mozilla/5.0 (X11; Linux x86_64)', 'desktop'],
])('device %s', (userAgent, kind) => {
  expect(deviceKind(userAgent)).toBe(kind);
});
