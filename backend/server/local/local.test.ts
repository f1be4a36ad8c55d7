/*
 * Asks for faults over HTTP as a developer would, then checks what a caller sees and whether the
 * work was done all the same. The mails that the backend notes in its list of sent things serve as
 * proof of work: one for each forgotten password that was really handled. Before each test that
 * list and the faults are emptied, so counts start at zero. The rest covers who may use the local
 * addresses, preflights, the app behind the backend and a port that is taken.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { createBackend, type Backend } from '../backend';
import { serve } from '../server';
import { addPerson } from '../testing';

let backend: Backend;
let server: Awaited<ReturnType<typeof serve>>;
let address: string;

beforeAll(async () => {
  backend = await createBackend();
  server = await serve(backend, { port: 0, fallback: (_, response) => response.end('the app') });
  address = `http://127.0.0.1:${server.port}`;
  await addPerson(backend, 1, 'a@x.test', 'student');
});
beforeEach(async () => {
  // Emptied in place, since the tests and the backend look at the same array.
  backend.sent.splice(0);
  await fetch(`${address}/local/faults`, { method: 'DELETE' });
});
afterAll(async () => {
  await server.close();
  await backend.close();
});

const fault = (body: object) => fetch(`${address}/local/faults`, { method: 'PUT', body: JSON.stringify(body) });
let asked = 0;
const forgotten = () => ({ method: 'POST', body: JSON.stringify({ email: 'a@x.test', time: (asked += 1) }) }); // none repeats another
const ask = (signal?: AbortSignal) => fetch(`${address}/api/auth/forgot-password`, { ...forgotten(), signal });

it('answers with the trouble asked for, as often as asked', async () => {
  await fault({ match: '^POST /api/auth/', times: 2, status: 503 });
  // The calls run one after the other. The first and the third use up the two times; the second
  // doesn't match the pattern and so costs none, and the fourth finds the fault gone.
  const answers = [await ask(), await fetch(`${address}/nothing`), await ask(), await ask()];
  expect(answers.map(({ status }) => status)).toEqual([503, 200, 503, 200]);
});

it('cuts before or after the work, stays silent, or takes its time', async () => {
  await fault({ match: 'forgot', times: 1, drop: 'before' });
  await expect(ask()).rejects.toThrow('fetch failed');
  expect(backend.sent).toHaveLength(0);
  await fault({ match: 'forgot', times: 1, drop: 'silent' });
  // A silent fault never settles by itself: the signal of the caller ends the wait after 100 ms.
  await expect(ask(AbortSignal.timeout(100))).rejects.toThrow(/timeout/);
  await fault({ match: 'forgot', times: 1, delayMs: 60 });
  const start = performance.now();
  expect((await ask()).ok).toBe(true);
  // A little less than the 60 ms asked for, as timers and this clock needn't agree to the
  // millisecond.
  expect(performance.now() - start).toBeGreaterThan(55);

  // This one is from the delayed call: a cut before the work and a silence both skip it.
  expect(backend.sent).toHaveLength(1);

  await fault({ match: 'forgot', times: 1, drop: 'after' });
  await expect(ask()).rejects.toThrow('fetch failed');
  // The caller saw a failure, but the second mail went out: with "after" the work is done and only
  // the answer is lost.
  expect(backend.sent).toHaveLength(2);
  // In the same process there is no socket: the call itself fails.
  await fault({ match: 'forgot', times: 1, drop: 'before' });
  const call = new Request(`${address}/api/auth/forgot-password`, forgotten());
  await expect(backend.handle(call)).rejects.toThrow('fetch failed');
});

// One reason each: a pattern that doesn't compile, no effect at all, and two effects at once.
it.each([
  { match: '(', times: 1, status: 500 },
  { match: 'x', times: 1 },
  { match: 'x', status: 500, delayMs: 5 },
])('refuses the fault %o', async (body) => expect((await fault(body)).status).toBe(400));

it('shows what was sent, newest first, to this machine alone', async () => {
  backend.sent.push(
    { at: '2027-01-01T10:00:00Z', kind: 'email', to: 'a@x.test', data: 1 },
    { at: '2027-01-01T11:00:00Z', kind: 'push', to: null, data: 2 },
  );
  const seen = (await (await fetch(`${address}/local/sent`)).json()) as { data: number }[];
  expect(seen.map(({ data }) => data)).toEqual([2, 1]);

  // Each call breaks one of the two conditions: the first has the right host but a foreign origin,
  // the second no origin but a foreign host.
  const refused = await Promise.all([
    fetch(`${address}/local/sent`, { headers: { origin: 'https://elsewhere.test' } }),
    backend.handle(new Request(`http://elsewhere.test:${server.port}/local/sent`)), // a name that leads to this machine
  ]);
  expect(refused.map(({ status }) => status)).toEqual([403, 403]);
});

it('answers preflights, and leaves the rest to the app', async () => {
  const preflight = await fetch(`${address}/rest/v1/courses`, {
    method: 'OPTIONS',
    headers: { origin: 'https://app.test', 'access-control-request-headers': 'apikey,x-forcage' },
  });
  expect(preflight.headers.get('access-control-allow-headers')).toBe('apikey,x-forcage');
  expect(await (await fetch(`${address}/login`)).text()).toBe('the app');
});

it('takes the next port when the first is in use', async () => {
  // The first try meets the port of the running server and moves on by one. The next may be taken
  // too, hence "greater" and not "one more".
  const next = await serve(backend, { port: server.port });
  expect(next.port).toBeGreaterThan(server.port);
  await next.close();
});
