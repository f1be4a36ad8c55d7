import type { Selected } from '../client/database-parts';
import { mayBeDone } from '../client/failure';
import { wait } from '../client/query';
import { isBrowserOffline, servedFromDeviceSince } from './offline-status';

/** An answer may take 14 s, and a write is given up after 12. */
const SECOND_LOOK = 2_500;
/** Who waits has waited for the failure already: on a line that is dead, they shall know soon. */
const LOOK_LIMIT = 15_000;

/**
 * After a failed request: the row that it was to lead to, if it is there all the same. An answer can be lost after the
 * work was done, and web views send a cut request again by themselves, which is then refused as a second one.
 */
export function rowInSpite<T>(
  failure: { code: string },
  look: () => PromiseLike<{ data: T[] | null }> & Selected<T>,
): Promise<T | null> {
  return Promise.race([lookTwice(failure, look), wait(LOOK_LIMIT).then(() => null)]);
}

async function lookTwice<T>(
  failure: { code: string },
  look: () => PromiseLike<{ data: T[] | null }>,
): Promise<T | null> {
  for (const delay of mayBeDone(failure) ? [0, SECOND_LOOK] : [0]) {
    await wait(delay);
    if (isBrowserOffline()) continue; // perhaps only for a second
    const start = Date.now();
    const { data } = await look();
    if (data?.[0] && !servedFromDeviceSince(start)) return data[0]; // a copy on the device proves nothing
  }
  return null;
}
