import { keep, readKept } from '../device-storage';

const KEY = 'nuvrel:clock';

const keptDifference = () => Number(readKept(KEY)) || 0;

/** How far the device's clock is ahead of the true time, in milliseconds. */
let ahead = keptDifference();

function correct(difference: number): void {
  const news = Math.abs(difference - ahead) > 60_000;
  ahead = difference;
  // The screens have asked for the lessons of another day, or hour.
  if (news) globalThis.window?.dispatchEvent(new Event('data-refreshed'));
}

// One tab renews the session for all.
globalThis.window?.addEventListener('storage', ({ key }) => {
  if (key === KEY) correct(keptDifference());
});

/**
 * The present moment, also on a phone whose clock is an hour wrong: `new Date(trueNow())`. What compares the device with
 * itself (a wait, the age of a copy) asks `Date`, which doesn't jump when the true time is learned.
 */
export function trueNow(): number {
  return Date.now() - ahead;
}

/**
 * How long ago something was, by the device's own clock. One that has been set back since makes it long ago: nothing
 * stands still until that time comes again.
 */
export function elapsedSince(at: number): number {
  return Math.abs(Date.now() - at);
}

/**
 * The backend made an answer in the second that began at `madeAt`, for a request that left at `askedAt` by the device's
 * clock. Only what the way there and back can't explain is the clock's fault: a right one stays right on a slow line, and a
 * wrong one as wrong as it is known to be, also when the phone has slept before it read the answer.
 */
export function learnTime(madeAt: number, askedAt: number): void {
  const most = Date.now() - madeAt;
  const least = Math.min(askedAt - madeAt - 1_000, most);
  if (ahead >= least && ahead <= most) return;
  correct(Math.max(least, Math.min(most, 0)));
  keep(KEY, ahead);
}
