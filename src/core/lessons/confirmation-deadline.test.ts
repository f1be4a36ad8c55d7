/*
 * Checks until when a lesson can be confirmed and which month counts as the current one. The
 * tables pass the present moment in, so their results don't depend on the day of the run.
 */
import { expect, it } from 'vitest';
import { isCurrentParisMonthOrUnlocked, validationWindowExpired } from './confirmation-deadline';

const COURS = '2025-12-13T10:00:00Z';

// From 10:00, an hour of lesson and six hours of grace end at 17:00:00, which is still open; with
// 45 minutes the limit is 16:45:00.
it.each([
  ['open at the limit itself', '2025-12-13T17:00:00Z', null, 60, false],
  ['locked one second later', '2025-12-13T17:00:01Z', null, 60, true],
  ['no duration counts as an hour', '2025-12-13T17:00:01Z', null, 0, true],
  ['a short lesson closes earlier', '2025-12-13T16:45:01Z', null, 45, true],
  ['reopened by the office', '2025-12-13T20:00:00Z', '2025-12-14T00:00:00Z', 60, false],
  ['reopened until yesterday', '2025-12-13T20:00:00Z', '2025-12-12T00:00:00Z', 60, true],
  ['an unreadable reopening', '2025-12-13T20:00:00Z', 'demain', 60, true],
])('confirming a lesson: %s', (_cas, maintenant, rouvert, duree, attendu) => {
  expect(validationWindowExpired(COURS, rouvert, duree, Date.parse(maintenant))).toBe(attendu);
});

it('never closes a lesson without a readable date', () => {
  expect(validationWindowExpired('', null, 60)).toBe(false);
});

// Paris is one hour ahead in November: 23:30 UTC is 00:30 on 1 December.
it.each([
  ['2025-11-30T23:30:00Z', null, true], // already December in Paris
  ['2025-11-30T22:30:00Z', null, false],
  ['2025-11-30T22:30:00Z', '2025-12-14T00:00:00Z', true],
])('the month of %s, reopened until %s', (date, rouvert, attendu) => {
  expect(isCurrentParisMonthOrUnlocked(date, rouvert, Date.parse(COURS))).toBe(attendu);
});
