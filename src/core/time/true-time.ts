import { keep, readKept } from '../client/device-storage';

const KEY = 'nuvrel:clock';

/** How far the device's clock is ahead of the true time, in milliseconds. */
let ahead = Number(readKept(KEY)) || 0;

/**
 * The present moment, also on a phone whose clock is an hour wrong: `new Date(trueNow())`. What compares the device with
 * itself (a wait, the age of a copy) asks `Date`, which doesn't jump when the true time is learned.
 */
export function trueNow(): number {
  return Date.now() - ahead;
}

/**
 * The backend made an answer in the second that began at `madeAt`, for a request that left at `askedAt` by the device's
 * clock. Only what the way there and back can't explain is the clock's fault: a right one stays right on a slow line.
 */
export function learnTime(madeAt: number, askedAt: number): void {
  const most = Date.now() - madeAt;
  const least = Math.min(askedAt - madeAt - 1_000, most);
  ahead = Math.max(least, Math.min(most, 0));
  keep(KEY, ahead);
}
