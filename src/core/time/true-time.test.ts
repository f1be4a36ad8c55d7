/*
 * Checks that `trueNow` finds the true time from one answer of the backend, and that a second
 * answer, read after a long sleep, barely moves it. A right clock must stay exactly as it was; a
 * wrong one may be off by the way plus the second that the answer names.
 */
import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => vi.useRealTimers());

const TRUE = Date.parse('2027-01-06T10:00:00.600Z');
const HOUR = 3_600_000;

it.each([
  ['a right clock', 0, 300, 0],
  ['a right clock, after an answer of 16 s', 0, 16_000, 0],
  ['a right clock, after an answer within the same second', 0, 0, 0],
  ['an hour ahead', HOUR, 300, HOUR],
  ['an hour behind', -HOUR, 300, -HOUR],
  ['an hour ahead, after an answer of 16 s', HOUR, 16_000, HOUR],
])('tells the true time with %s', async (_what, ahead, way, found) => {
  vi.useFakeTimers({ now: TRUE + ahead });
  // The difference is read once, when the module loads, so each case needs a fresh import.
  vi.resetModules();
  const { learnTime, trueNow } = await import('./true-time');
  const askedAt = Date.now();
  vi.advanceTimersByTime(way);
  // The answer was made in the middle of the way, and names its second.
  learnTime(Math.floor((TRUE + way / 2) / 1_000) * 1_000, askedAt);
  const wrong = Math.abs(Date.now() - trueNow() - found);
  expect(wrong).toBeLessThanOrEqual(found === 0 ? 0 : way + 1_000);

  const known = trueNow();
  const askedAgainAt = Date.now();
  vi.advanceTimersByTime(HOUR / 2); // the phone sleeps before it reads the answer
  learnTime(Math.floor((TRUE + way) / 1_000) * 1_000, askedAgainAt);
  expect(Math.abs(trueNow() - known - HOUR / 2)).toBeLessThan(way + 1_000);
});
