/*
 * Checks, on fake timers, that the lookup after a failed request settles within fifteen seconds,
 * with the row or with null.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { rowInSpite } from './lost-answer';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each<[string, boolean, () => Promise<{ data: string[] | null }>, string | null]>([
  ['the network was gone for a second', false, async () => ({ data: ['row'] }), 'row'],
  ['the line is dead, though the phone believes in it', true, () => new Promise(() => {}), null],
])('says within seconds whether a request was done when %s', async (_case, onLine, look, found) => {
  vi.useFakeTimers();
  const phone = { onLine };
  vi.stubGlobal('navigator', phone);
  // The look made at once is skipped offline; the one 2.5 s later finds the phone online again.
  setTimeout(() => (phone.onLine = true), 1_000);
  const said = vi.fn();
  void rowInSpite({ code: 'no_answer' }, look).then(said);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(said.mock.calls).toEqual([[found]]);
});
