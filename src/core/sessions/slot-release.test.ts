/*
 * Checks the two steps that free a weekly slot: finding the sessions that an approved stop covers,
 * and picking the reason and date for one session. The first table turns the returned map into a
 * plain object, whose keys are the covered sessions and whose values are the ends of their renewal
 * chains. The second lays a few facts over a neutral session, so that a row shows just what
 * decides its case.
 */
import { expect, it } from 'vitest';
import { type FaitsLiberation, liberationOf, resolveStoppedSessions } from './slot-release';

type Status = FaitsLiberation['status'];
const session = (id: string, parentId: string | null = null, status: Status = 'active') => ({ id, parentId, status });

// The order of the sessions counts: c comes after b, so it replaces b as the last renewal of a.
it.each([
  ['the session and its renewal', [session('a'), session('b', 'a')], ['a'], { a: 'b', b: 'b' }],
  ['not a cancelled renewal', [session('a'), session('b', 'a', 'cancelled')], ['a'], { a: 'a' }],
  ['not the session before', [session('a'), session('b', 'a')], ['b'], { b: 'b' }],
  ['a renewal of a session that was not loaded', [session('b', 'a')], ['a'], { b: 'b', a: 'b' }],
  [
    'the last of two renewals ends the chain',
    [session('a'), session('b', 'a'), session('c', 'a')],
    ['a'],
    { a: 'c', b: 'b', c: 'c' },
  ],
  ['sessions that renew each other', [session('a', 'b'), session('b', 'a')], ['x'], { x: 'x' }],
])('a stop covers %s', (_cas, sessions, arretees, attendu) => {
  expect(Object.fromEntries(resolveStoppedSessions(sessions, new Set(arretees)))).toEqual(attendu);
});

/**
 * Nothing here frees the slot. The end date is a fallback and gives no result without a reason.
 */
const FAITS: FaitsLiberation = {
  status: 'active',
  suspendedAt: null,
  autoSuspendedAt: null,
  pauseEffectiveAt: null,
  arretApprouve: false,
  dernierCoursAt: null,
  endDate: '2025-06-30',
};
/**
 * Noon UTC on the end date of FAITS, expected where neither a last lesson nor a date of the reason
 * is known.
 */
const FIN = '2025-06-30T12:00:00.000Z';

it.each<[string, Partial<FaitsLiberation>, unknown]>([
  ['nothing frees it', {}, null],
  [
    'a suspension comes before a pause',
    { suspendedAt: 's', pauseEffectiveAt: 'p' },
    { raison: 'suspension', date: 's' },
  ],
  ['suspended without a date', { status: 'suspended' }, { raison: 'suspension', date: FIN }],
  ['a pause, after the last lesson', { pauseEffectiveAt: 'p', dernierCoursAt: 'd' }, { raison: 'pause', date: 'd' }],
  ['a pause without lessons', { pauseEffectiveAt: 'p', arretApprouve: true }, { raison: 'pause', date: 'p' }],
  ['a stop without lessons', { arretApprouve: true }, { raison: 'arret', date: FIN }],
  ['no date at all', { arretApprouve: true, endDate: null }, null],
])('the slot: %s', (_cas, faits, attendu) => {
  expect(liberationOf({ ...FAITS, ...faits })).toEqual(attendu);
});
