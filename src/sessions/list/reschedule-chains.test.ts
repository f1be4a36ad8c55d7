/*
 * Checks how separate lessons are joined into chains of moves, and when two dates count as the
 * same. Small helpers build lessons on days of March 2026 and reduce each chain to its ids and
 * headline, so an expected result fits on one line.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { buildRescheduleChains, sameInstant } from './reschedule-chains';

/**
 * Months count from 0, so 2 is March.
 */
const jour = (n: number) => new Date(Date.UTC(2026, 2, n, 17)).toISOString();
const cours = (id: string, n: number, reste: Partial<Course> = {}) => ({ id, date: jour(n), ...reste }) as Course;
const lire = (lessons: Course[]) =>
  buildRescheduleChains(lessons).map(({ hops, headline }) => [hops.map((hop) => hop.course.id).join(' '), headline]);

// The tolerance of 60,000 ms is exclusive: 59.999 seconds apart still match, a full minute
// doesn't. Unreadable dates parse to NaN, which fails the comparison even against itself.
it.each([
  [jour(1), '2026-03-01T17:00:59.999Z', true],
  [jour(1), '2026-03-01T17:01:00.000Z', false],
  [jour(1), null, false],
  ['hier', 'hier', false],
])('%s and %s are the same moment: %s', (a, b, attendu) => {
  expect(sameInstant(a, b)).toBe(attendu);
});

// Lessons are given out of order in the first case to show that chains are sorted by initial date.
// Twelve moves make thirteen hops, so the fourteenth lesson stands alone.
it.each<[string, Course[], unknown]>([
  [
    'follows a lesson through both its moves, and tells of the teacher first',
    [
      cours('c', 9, { originalDate: jour(5), rescheduleReason: 'absence_teacher' }),
      cours('a', 2, { rescheduledToDate: jour(5) }),
      cours('b', 5, { rescheduledToDate: jour(9), rescheduledFromDate: jour(2) }),
      cours('seul', 1),
    ],
    [
      ['seul', null],
      ['a b c', 'absence_teacher'],
    ],
  ],
  [
    'finds a move that only the new lesson tells of',
    [cours('a', 2), cours('b', 5, { rescheduledFromDate: jour(2), rescheduleReason: 'absence_student' })],
    [['a b', 'absence_student']],
  ],
  [
    'shows each lesson of a circle by itself',
    [cours('a', 2, { rescheduledToDate: jour(5) }), cours('b', 5, { rescheduledToDate: jour(2) })],
    [
      ['a', null],
      ['b', null],
    ],
  ],
  [
    'ends a chain after twelve moves',
    Array.from({ length: 14 }, (_, i) => cours(String(i + 1), i + 1, { rescheduledToDate: jour(i + 2) })),
    [
      ['1 2 3 4 5 6 7 8 9 10 11 12 13', 'moved'],
      ['14', null],
    ],
  ],
])('%s', (_cas, lessons, attendu) => {
  expect(lire(lessons)).toEqual(attendu);
});

// The mode is stored on the lesson that left, but the flag belongs to the hop after it.
it('marks the lesson that came to the end of the session, not the one that left', () => {
  const lessons = [cours('a', 2, { rescheduledToDate: jour(5), rescheduledMode: 'end_of_session' }), cours('b', 5)];
  expect(buildRescheduleChains(lessons)[0]!.hops.map((hop) => hop.endOfSession)).toEqual([false, true]);
});
