/*
 * Pins the day rules for a teacher's leave to fixed instants; `now` is passed in, so the results
 * don't depend on when the tests run. Days are those of Paris, and many cases sit at its midnight
 * or around 29 March and 25 October 2026, when its clocks change. The `lesson` helper builds the
 * courses that the later tests filter.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { checkAbsenceDate, daysOffered, lessonStart, lessonsToMiss } from './absence-day';

// On 29 March Paris ends the day two hours ahead of UTC, so the day is over at 22:00Z. The two
// rows for 16 December show the order of the checks: a past day is reported as past even while the
// office is closed.
it.each([
  ['today, to the last minute in Paris', '2026-03-29', true, '2026-03-29T21:59:59Z', 'ok'],
  ['over in Paris, not yet in Montreal', '2026-03-29', true, '2026-03-29T22:00:00Z', 'past_date'],
  ['today in Paris, tomorrow already in Moscow', '2026-10-25', null, '2026-10-25T22:30:00Z', 'ok'],
  ['an office that is closed', '2026-12-18', false, '2026-12-16T20:00:00Z', 'office_closed'],
  ['a past day while it is closed', '2026-12-15', false, '2026-12-16T20:00:00Z', 'past_date'],
  ['an office of which nobody knows', '2026-12-18', null, '2026-12-16T20:00:00Z', 'ok'],
])('leave on a day: %s', (_case, day, open, now, expected) => {
  const checked = checkAbsenceDate(day, open, new Date(now));
  expect(checked.ok ? 'ok' : checked.reason).toBe(expected);
});

// Adding 24 hours to a Paris midnight would give 25 October twice, since that day lasts 25 hours;
// the steps are counted from noon UTC instead.
it('offers each day once in the weeks in which the clocks change', () => {
  const october = daysOffered(new Date('2026-10-24T22:30:00Z'), 0); // 00:30 in Paris
  expect([october[0], october[1], october.length]).toEqual(['2026-10-25', '2026-10-26', 7]);
  expect(daysOffered(new Date('2026-03-22T12:00:00Z'), 1)[0]).toBe('2026-03-29');
});

const lesson = (date: string, change: Partial<Course> = {}) =>
  ({ id: date, date, status: 'scheduled', teacherId: 'ahmad', ...change }) as Course;

// In Paris this day runs from 22:00Z on the 24th to 23:00Z on the 25th, and the end is exclusive.
it.each<[string, Course, boolean]>([
  ['just after midnight in Paris', lesson('2026-10-24T22:00:00Z'), true],
  ['just before the next one, an hour later than usual', lesson('2026-10-25T22:59:00Z'), true],
  ['the day after', lesson('2026-10-25T23:00:00Z'), false],
  ['moved once', lesson('2026-10-25T17:00:00Z', { status: 'reported' }), true],
  ['called off', lesson('2026-10-25T17:00:00Z', { status: 'cancelled' }), false],
  ["a colleague's", lesson('2026-10-25T17:00:00Z', { teacherId: 'mariam' }), false],
])('the lessons of 25 October 2026: %s', (_case, course, counts) => {
  expect(lessonsToMiss([course], '2026-10-25', 'ahmad', new Date('2026-10-20T12:00:00Z'))).toHaveLength(counts ? 1 : 0);
});

// `now` is exactly the start of the first lesson, which already counts as begun.
it('leaves out the lessons of today that have begun', () => {
  const begun = lesson('2026-10-25T17:00:00Z');
  const later = lesson('2026-10-25T17:30:00Z');
  expect(lessonsToMiss([begun, later], '2026-10-25', 'ahmad', new Date(begun.date))).toEqual([later]);
});

// The form and the list name a lesson alike; the day under which it stands is that of the centre.
it.each([
  ['Africa/Cairo', '2026-03-29T16:30Z', '2026-03-29 18:30', '2026-03-29'],
  ['Africa/Cairo', '2026-04-24T16:30Z', '2026-04-24 19:30', '2026-04-24'],
  ['Africa/Cairo', '2026-10-25T22:30Z', '2026-10-26 01:30', '2026-10-25'],
  ['Europe/Moscow', '2026-10-25T21:15Z', '2026-10-26 00:15', '2026-10-25'],
  ['America/Montreal', '2026-03-28T23:30Z', '2026-03-28 19:30', '2026-03-29'],
  ['America/Montreal', '2026-10-24T22:30Z', '2026-10-24 18:30', '2026-10-25'],
])('in %s a lesson of %s starts at %s, on the %s of the centre', (zone, time, shown, day) => {
  const { day: local, hour } = lessonStart(time, zone);
  expect(`${local} ${hour}`).toBe(shown);
  // With a `now` before all these lessons, only the day can leave one out.
  expect(lessonsToMiss([lesson(time)], day, 'ahmad', new Date('2026-01-01'))).toHaveLength(1);
});
