/*
 * Checks which lesson can be joined, which comes next and which are still ahead. The functions get
 * the current time as an argument, so a fixed day in UTC replaces the real clock and the limits
 * can be tested to the second.
 */
import { expect, it } from 'vitest';
import type { Course } from './course';
import { coursAVenir, coursEnDirect, dansFenetreCours, prochainCours } from './lesson-window';

const le = (heure: string) => `2026-12-13T${heure}Z`;
/**
 * A scheduled lesson of 60 minutes, with `autres` overriding any field. The casts widen the types
 * so that cases can set null or another status.
 */
const cours = (id: string, heure: string, autres = {}) => ({
  id,
  date: le(heure),
  durationMin: 60 as number | null,
  status: 'scheduled' as Course['status'],
  absenceKind: null as string | null,
  rescheduledToDate: null as string | null,
  ...autres,
});

// Both limits are included: 10:00 less 15 minutes opens at 09:45:00, and 11:00 plus 5 closes after
// 11:05:00. A null duration keeps the room shut even at the start.
it.each([
  ['09:44:59', 60, false],
  ['09:45:00', 60, true],
  ['11:05:00', 60, true],
  ['11:05:01', 60, false],
  ['10:00:00', null, false],
])('a lesson from 10 can be joined at %s when it lasts %s minutes: %s', (heure, duree, ouvert) => {
  expect(dansFenetreCours(le('10:00:00'), duree, Date.parse(le(heure)))).toBe(ouvert);
});

/**
 * A runs from 09:00 to 10:02 and B from 10:10, with its room open from 09:55, so both rooms are
 * open for a while.
 */
const A = cours('A', '09:00:00', { durationMin: 62 });
const B = cours('B', '10:10:00');

// At 10:02 A counts as ended, because its end must be later than now, and B is offered. D ends at
// 11:00 by the usual hour but is still offered at 11:04, within the closing five minutes.
it.each([
  ['two open, the one under way', [B, A], '10:00:00', 'A'],
  ['the first has just ended', [B, A], '10:02:00', 'B'],
  ['both have just ended: the last one', [cours('C', '10:01:00', { durationMin: 10 }), A], '10:05:00', 'C'],
  ['no duration counts as an hour', [cours('D', '10:00:00', { durationMin: null })], '11:04:00', 'D'],
  ['zero too', [cours('D', '10:00:00', { durationMin: 0 })], '11:04:00', 'D'],
  ['one that was moved is not offered', [{ ...A, rescheduledToDate: le('18:00:00') }], '09:10:00', undefined],
  ['nor a reported one', [{ ...A, status: 'reported' as const }], '09:10:00', undefined],
  [
    'nor one for which an absence was announced',
    [{ ...A, status: 'absent_unjustified' as const, absenceKind: 'student' }],
    '09:10:00',
    undefined,
  ],
])('to join now: %s', (_cas, liste, heure, attendu) => {
  expect(coursEnDirect(liste, Date.parse(le(heure)))?.id).toBe(attendu);
});

// A `done` lesson counts once its start has passed, and not before. A moved lesson is skipped and
// its target date is not turned into a lesson: without a row standing there the result is null.
it.each([
  ['begun and confirmed early', [cours('A', '10:00:00', { status: 'done' }), B], '10:05:00', ['A', '10:00:00']],
  ['not begun and already done', [cours('A', '10:00:00', { status: 'done' }), B], '09:05:00', ['B', '10:10:00']],
  [
    'moved, and no lesson stands there: the session is paused',
    [cours('A', '08:00:00', { rescheduledToDate: le('10:30:00') })],
    '09:00:00',
    null,
  ],
  [
    'moved twice: not where it was in between',
    [
      cours('A', '08:00:00', { rescheduledToDate: le('10:30:00') }),
      cours('C', '10:30:00', { status: 'absent_justified', rescheduledToDate: le('12:00:00') }),
      cours('D', '12:00:00'),
    ],
    '09:00:00',
    ['D', '12:00:00'],
  ],
  ['all over', [A], '10:02:00', null],
])('next: %s', (_cas, liste, heure, attendu) => {
  const prochain = prochainCours(liste, Date.parse(le(heure)));
  expect(prochain && [prochain.id, prochain.date]).toEqual(attendu && [attendu[0], le(attendu[1]!)]);
});

it('lists what is to come in order, whatever way the dates are written', () => {
  // 12:30 at +01:00 is 11:30Z, after B at 10:10Z. A began at 09:00Z, before the 09:30 used as now,
  // and drops out.
  const tard = { ...cours('T', '00:00:00'), date: '2026-12-13T12:30:00+01:00' };
  expect(coursAVenir([tard, B, A], Date.parse(le('09:30:00'))).map((c) => c.id)).toEqual(['B', 'T']);
});
