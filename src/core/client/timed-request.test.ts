/*
 * Runs timedFetch against a stubbed fetch on fake timers: how long it waits, whose answer it
 * accepts, what it sends and what counts towards a bad network. The count of failures and the
 * degraded mark live in the module and outlast a test, so each test ends with an answered request
 * that clears them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PasEnvoye } from './network-failure';
import { isNetworkDegraded, timedFetch } from './timed-request';

const TABLE = 'https://backend.test/rest/v1/courses';
const FILE = 'https://backend.test/storage/v1/object/homework';

/** Takes every request and never answers. */
const silent = () =>
  vi.stubGlobal('fetch', (_input: unknown, { signal }: { signal: AbortSignal }) => {
    // A signal that is aborted already fires no further event: without this the promise would stay
    // pending.
    if (signal.aborted) return Promise.reject(signal.reason);
    return new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  });

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  silent();
});
afterEach(async () => {
  vi.stubGlobal('fetch', async () => new Response());
  // Has to come before the stubs are removed, or it would go out to the real network.
  await timedFetch(TABLE);
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** How long the request waits for an answer that never comes. */
async function patience(address: string, init?: RequestInit): Promise<number> {
  const start = Date.now();
  // The catch is attached before the timers run, so the rejection is never unhandled. Date.now()
  // is faked too, which makes the difference exactly the limit.
  const ended = timedFetch(address, init).catch(() => Date.now() - start);
  await vi.runAllTimersAsync();
  return (await ended) as number;
}

it('waits less after two failures in a row, until anything answers', async () => {
  // The second request still gets its full 18 seconds, because its limit is set before its own
  // failure is counted.
  expect([await patience(TABLE), await patience('https://backend.test/auth/v1/token')]).toEqual([20_000, 18_000]);
  expect([await patience(TABLE), isNetworkDegraded()]).toEqual([6_000, true]);
  // Even a 500 is an answer, so it clears the count; the single failure after it is not enough to
  // degrade again.
  vi.stubGlobal('fetch', async () => new Response(null, { status: 500 }));
  await timedFetch(TABLE);
  silent();
  expect([isNetworkDegraded(), await patience(TABLE), isNetworkDegraded()]).toEqual([false, 20_000, false]);
});

it.each([
  ['a filter’s page for rows', TABLE, 200, 'text/html', 'none'],
  ['a filter’s page for a file', FILE, 200, 'text/html', 'none'],
  ['a web server without the backend', TABLE, 404, 'text/html; charset=utf-8', 'none'],
  ['one that takes no writes, and says nothing', TABLE, 405, '', 'none'],
  ['one for which the write is too large', TABLE, 413, 'text/html', 413],
  ['a refusal', TABLE, 404, 'application/json; charset=utf-8', 404],
  ['done, nothing to say', TABLE, 201, '', 201],
  ['a backend in trouble', TABLE, 502, 'text/html', 502],
  ['a token that has ended', TABLE, 401, '', 401],
  ['the site', '/api/notify/absence', 404, 'text/html', 404],
])('knows whose answer it is: %s', async (_case, address, status, type, expected) => {
  // The body is the same in each case: only address, status and content type decide.
  vi.stubGlobal('fetch', async () => new Response('<html>', { status, headers: { 'content-type': type } }));
  const answer = timedFetch(address).then((response) => response.status);
  expect(await answer.catch((failure) => (failure instanceof PasEnvoye ? 'none' : failure))).toBe(expected);
});

it('sends a text without what the database would refuse it for', async () => {
  const sent = vi.fn(async (_address: unknown, _request?: RequestInit) => new Response());
  vi.stubGlobal('fetch', sent);
  // JSON writes the zero sign and the lone half of the emoji as escapes, which are dropped. In the
  // last text the backslash itself is escaped, so its u0000 is plain text and stays.
  const body = JSON.stringify({ note: ['سوق\0', 'Bravo 👏'.slice(0, -1), '👏\n', String.raw`C:\u0000`] });
  await timedFetch(TABLE, { method: 'POST', body });
  expect(JSON.parse(sent.mock.lastCall![1]!.body as string)).toEqual({
    note: ['سوق', 'Bravo ', '👏\n', String.raw`C:\u0000`],
  });
});

it('gives a file ten minutes, and counts neither that nor a cancelled request as a bad network', async () => {
  const file = { method: 'POST', body: new Blob(['page']) };
  // Above 100,000 characters a row counts as an upload, with a file's limit.
  const heavyRow = { method: 'POST', body: 'a'.repeat(200_000) };
  expect([await patience(FILE, file), await patience(TABLE, heavyRow)]).toEqual([600_000, 600_000]);
  const reason = new Error('moved on');
  // Twice, since two counted failures in a row would mark the network as degraded.
  for (let i = 0; i < 2; i += 1) {
    await expect(timedFetch(TABLE, { signal: AbortSignal.abort(reason) })).rejects.toBe(reason);
  }
  expect(isNetworkDegraded()).toBe(false);
});

it.each([
  [3, 'page'.repeat(3)],
  [Infinity, 'TimeoutError'],
])('waits for a file as long as something comes: %d parts', async (parts, outcome) => {
  let sent = 0;
  const slow = new ReadableStream<Uint8Array>({
    async pull(file) {
      if (sent === parts) return file.close();
      if (sent === 3) await new Promise(() => {}); // the line has died
      // Each part comes within the 20 seconds of silence allowed, though the three together take
      // 45.
      await new Promise((pass) => setTimeout(pass, 15_000));
      file.enqueue(new TextEncoder().encode('page'));
      sent += 1;
    },
  });
  vi.stubGlobal('fetch', async () => new Response(slow));
  const file = timedFetch(FILE).then((answer) => answer.text());
  const ended = file.catch((failure: DOMException) => failure.name);
  // The third part comes at 45 s and the silence ends the file at 65 s, so 70 s cover both cases.
  await vi.advanceTimersByTimeAsync(70_000);
  expect(await ended).toBe(outcome);
});
