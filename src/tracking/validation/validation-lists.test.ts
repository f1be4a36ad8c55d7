/*
 * Checks where a lesson is listed as time passes, how many lessons a teacher is called to confirm,
 * and what the totals count. Each case passes its own moment, so the real clock plays no part.
 * Most cases stand in pairs, just before and just after a limit, to pin down on which side the
 * limit itself falls.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { classerCours, nombreAConfirmer } from './validation-lists';
import { estVerrouille } from './validation-rules';

/**
 * The date is also the id, so lessons in one list need different dates.
 */
const cours = (date: string, plus: Partial<Course> = {}) =>
  ({ id: date, date, status: 'scheduled', durationMin: 60, ...plus }) as Course;

/** Where a lesson stands at a moment: to confirm, and then open or locked; in a month's history; nowhere. */
function place(un: Course, maintenant: string): string {
  const instant = Date.parse(maintenant);
  // A locked lesson can still be among those to confirm: being listed there depends on the month
  // too, being open on the deadline.
  const { aConfirmer, historique } = classerCours([un], instant);
  if (aConfirmer.length > 0) return estVerrouille(un, 'teacher', instant) ? 'verrouillé' : 'ouvert';
  return historique[0]?.mois ?? 'nulle part';
}

// The six hours run from the end and include their last second: begun at 17:30Z, over at 18:30Z,
// open at 00:30:00Z, locked a second later. A reopening, however, is already over at its very end.
// Where the clock changes, Paris goes from 01:00 to 08:00 in those six true hours. And 31 January
// 23:30Z is 1 February in Paris, so on 20 February the lesson is locked but not yet in the
// history.
it.each<[string, Course, string, string]>([
  ['not begun', cours('2026-03-10T10:00:00Z'), '2026-03-10T09:59:59Z', 'nulle part'],
  ['begun', cours('2026-03-10T10:00:00Z'), '2026-03-10T10:00:00Z', 'ouvert'],
  ['at six hours, past midnight', cours('2026-03-10T17:30:00Z'), '2026-03-11T00:30:00Z', 'ouvert'],
  ['a second later', cours('2026-03-10T17:30:00Z'), '2026-03-11T00:30:01Z', 'verrouillé'],
  [
    'without a length: an hour',
    cours('2026-03-10T10:00:00Z', { durationMin: 0 }),
    '2026-03-10T17:00:01Z',
    'verrouillé',
  ],
  ['six true hours where the clock changes', cours('2026-03-28T23:00:00Z'), '2026-03-29T06:00:00Z', 'ouvert'],
  ['and no more', cours('2026-03-28T23:00:00Z'), '2026-03-29T06:00:01Z', 'verrouillé'],
  ['the month turns before its time is over', cours('2026-03-31T20:00:00Z'), '2026-04-01T03:00:00Z', 'ouvert'],
  ['and then it is over', cours('2026-03-31T20:00:00Z'), '2026-04-01T03:00:01Z', '2026-03'],
  ['in Paris it was February already', cours('2026-01-31T23:30:00Z'), '2026-02-20T12:00:00Z', 'verrouillé'],
  [
    'reopened after its month',
    cours('2026-02-10T10:00:00Z', { validationUnlockedUntil: '2026-03-05T12:00:00Z' }),
    '2026-03-05T11:59:59Z',
    'ouvert',
  ],
  [
    'no longer reopened',
    cours('2026-02-10T10:00:00Z', { validationUnlockedUntil: '2026-03-05T12:00:00Z' }),
    '2026-03-05T12:00:00Z',
    '2026-02',
  ],
  ['confirmed', cours('2026-03-10T10:00:00Z', { status: 'done' }), '2026-03-10T12:00:00Z', '2026-03'],
  ['moved', cours('2026-03-10T10:00:00Z', { rescheduledToDate: '2026-03-12' }), '2026-03-10T12:00:00Z', 'nulle part'],
  ['reported', cours('2026-03-10T10:00:00Z', { status: 'reported' }), '2026-03-10T12:00:00Z', 'nulle part'],
])('%s', (_cas, un, maintenant, attendu) => {
  expect(place(un, maintenant)).toBe(attendu);
});

// The lesson lasts from 10:00Z to 11:00Z. It counts from its very end until 17:00Z; after that it
// may still be listed, but calls nobody. The one already done never counts.
it.each([
  ['it runs', '2026-03-10T10:59:59Z', 0],
  ['it is over', '2026-03-10T11:00:00Z', 1],
  ['its six hours are over, too', '2026-03-10T17:00:01Z', 0],
])('calls a teacher to confirm a lesson: %s', (_cas, maintenant, attendu) => {
  const liste = [cours('2026-03-10T10:00:00Z'), cours('2026-03-10T08:00:00Z', { status: 'done' })];
  expect(nombreAConfirmer(liste, Date.parse(maintenant))).toBe(attendu);
});

it('counts what was said, what was not, and all but paused lessons', () => {
  const liste = [
    cours('2026-03-02T10:00:00Z', { status: 'done' }),
    cours('2026-03-09T10:00:00Z', { status: 'cancelled' }),
    cours('2026-03-10T10:00:00Z'),
    cours('2026-02-20T10:00:00Z'),
    cours('2026-02-21T10:00:00Z', { status: 'absent_unjustified' }),
    cours('2026-02-22T10:00:00Z', { status: 'reported' }),
    cours('2026-02-23T10:00:00Z', { status: 'paused' }),
  ];
  const { aConfirmer, recents, total, historique } = classerCours(liste, Date.parse('2026-03-10T12:00:00Z'));
  // One is to confirm, that of 10 March. Three have an outcome: done, cancelled, absent. The total
  // is six of seven: the paused lesson is dropped, while the reported one counts here and is in
  // neither list.
  expect([aConfirmer.length, recents, total]).toEqual([1, 3, 6]);
  // The day of each month's first lesson stands for the order within it: '09' before the 2nd, '21'
  // before the 20th.
  const bref = historique.map(({ mois, confirmes, nonConfirmes, cours: [premier] }) => [
    mois,
    confirmes,
    nonConfirmes,
    premier!.date.slice(8, 10),
  ]);
  expect(bref).toEqual([
    ['2026-03', 2, 0, '09'],
    ['2026-02', 1, 1, '21'],
  ]);
});
