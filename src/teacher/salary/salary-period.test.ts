/*
 * Pins down which salary month an instant belongs to, and the days that month covers. The cases
 * sit on both sides of each border: Paris midnight, the short October 2026, the 25th and 26th, and
 * the turn of the year.
 */
import { expect, it } from 'vitest';
import { daysOfMonth, salaryPeriodFor, startOfParisDay } from './salary-period';

it.each([
  ['the last calendar month', '2026-09-30T21:59:00Z', '2026-9', '2026-09-01', '2026-10-01'],
  ['October has begun in Paris', '2026-09-30T22:30:00Z', '2026-10', '2026-10-01', '2026-10-26'],
  ['the last evening of the short month', '2026-10-25T22:30:00Z', '2026-10', '2026-10-01', '2026-10-26'],
  ['after midnight in Paris, not yet in London', '2026-10-25T23:30:00Z', '2026-11', '2026-10-26', '2026-11-26'],
  ['the 25th', '2026-11-25T12:00:00Z', '2026-11', '2026-10-26', '2026-11-26'],
  ['the 26th', '2026-11-26T12:00:00Z', '2026-12', '2026-11-26', '2026-12-26'],
  ['into the next year', '2026-12-26T12:00:00Z', '2027-1', '2026-12-26', '2027-01-26'],
  ['the January that follows', '2027-01-25T12:00:00Z', '2027-1', '2026-12-26', '2027-01-26'],
  ['a December of old', '2025-12-31T12:00:00Z', '2025-12', '2025-12-01', '2026-01-01'],
])('%s', (_case, date, name, periodStart, periodEnd) => {
  const { year, month, ...days } = salaryPeriodFor(new Date(date));
  expect([`${year}-${month}`, days]).toEqual([name, { periodStart, periodEnd }]);
  // The name alone must lead back to the same days, since other code asks for a month by name.
  expect(daysOfMonth({ year, month })).toEqual(days);
});

it('begins a day at midnight in Paris, in summer and in winter', () => {
  // Paris is two hours ahead of UTC here, but one hour on 26 October, the day after the clocks
  // change.
  expect(startOfParisDay('2026-10-01')).toBe('2026-09-30T22:00:00.000Z');
  expect(startOfParisDay('2026-10-26')).toBe('2026-10-25T23:00:00.000Z');
});
