/*
 * Checks the common handling of site paths against a real backend, with a few made-up wish paths
 * in place of the real ones. It covers who is let in, what a refusal leaves behind, whom an office
 * task reaches, and when a repeated form gets its first answer. The tests share one backend, a
 * clock that moves only by hand and a counter of the work done; a step before each test keeps them
 * apart.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { createBackend, type Backend } from '../server/backend';
import { addPerson, insert, person } from '../server/testing';
import { writeAudit } from './audit';
import { writeOfficeTask } from './notices';
import { actedFor } from './people';
import { refuse, text } from './route';
import { siteOf } from './site';

const [MOTHER, CHILD, STRANGER] = [person(1), person(2), person(3)];
const [SISTERS, BROTHERS, ADMIN] = [person(4), person(5), person(6)];

let backend: Backend;
let now = Date.parse('2026-03-10T12:00:00Z');
let calls = 0;
let fullMoon = false;

/** A wish that a path grants, or not; what it wrote and sent shows whether it did. */
const site = siteOf({
  'POST wishes/make': async (visit) => {
    const { tx, person, body, send } = visit;
    const student = await actedFor(visit, body.studentId);
    await writeAudit(visit, 'wish_made', { type: 'user', id: student, label: text(body.wish) });
    await writeOfficeTask(tx, 'female', { category: 'request', title: `Vœu de ${person.name}`, taskKey: 'wish' });
    send({ kind: 'email', to: 'bureau', data: body.wish });
    // The refusal comes after the writing and sending on purpose: the test can then show that both
    // are undone with it.
    if (body.wish === 'la lune' && !fullMoon) refuse(409, 'Pas ce soir.');
    // The number tells a fresh run from a repeated answer, which carries the old number.
    return { ok: true, call: ++calls };
  },
  'POST wishes/withdraw': async () => ({ ok: true }),
  'POST wishes/count': async () => ({ call: ++calls }),
  'POST wishes/again': { everyTime: async () => ({ call: ++calls }) },
});

beforeAll(async () => {
  backend = await createBackend({ clock: () => now });
  // The order fixes the ids: index 3, agent_female, becomes person 4, which is SISTERS above.
  const roles = ['parent', 'student', 'student', 'agent_female', 'agent_male', 'admin'];
  for (const [i, role] of roles.entries()) await addPerson(backend, i + 1, `${role}${i}@x.test`, role);
  await insert(backend, 'parent_children', { parent_id: MOTHER, child_id: CHILD });
});
beforeEach(() => {
  // An hour is well past the minute in which a form counts as repeated, so no test gets the answer
  // of an earlier one. It also gives each test its own now(), by which traces finds its rows.
  now += 3_600_000;
  calls = 0;
  backend.sent.splice(0);
});
afterAll(() => backend.close());

async function ask(sub: string | null, path: string, body?: object) {
  const [method, rest] = path.split(' ') as [string, string];
  const url = new URL(`http://nuvrel.test/api/${rest}`);
  const caller = sub ? { sub, role: 'authenticated' as const, aal: 'aal1' as const, session_id: '', exp: 0 } : null;
  const { db, sent } = backend;
  const context = {
    db,
    clock: () => now,
    origin: url.origin,
    settings: { secret: '', demoPassword: '' },
    // Collects in the same list that traces counts, so nothing leaves the test.
    send: (thing: object) => void sent.push(thing as (typeof sent)[number]),
  };
  const response = await site(new Request(url, { method, body: body && JSON.stringify(body) }), url, caller, context);
  return [response.status, await response.json()];
}

/**
 * Reads what the present moment left behind. Comparing created_at with now() works only while the
 * clock stands still between the request and this call.
 */
const traces = () =>
  backend.db.full(async (tx) => ({
    log: await tx.query('select actor_role, entity_id from audit_log where created_at = now()'),
    tasks: (await tx.query('select user_id from notifications where created_at = now()')).map((row) => row.user_id),
    scopes: await tx.query('select distinct scope, status from notifications where created_at = now()'),
    sent: backend.sent.length,
  }));
const NOTHING = { log: [], tasks: [], scopes: [], sent: 0 };

it.each([
  ['nobody', null, 'POST wishes/make', {}, 401, 'Session expirée'],
  ['somebody without a profile', person(99), 'POST wishes/make', {}, 403, 'Action non autorisée'],
  ['who names another’s child', STRANGER, 'POST wishes/make', { studentId: CHILD }, 403, 'Action non autorisée'],
  ['an id that is none', MOTHER, 'POST wishes/make', { studentId: 'x' }, 400, 'Demande invalide'],
  ['a wish refused at its end', MOTHER, 'POST wishes/make', { wish: 'la lune' }, 409, 'Pas ce soir.'],
  ['another path', MOTHER, 'GET wishes', undefined, 404, 'Adresse inconnue'],
])('refuses %s, and keeps nothing of it', async (_case, who, path, body, status, error) => {
  expect(await ask(who, path, body)).toMatchObject([status, { error }]);
  expect(await traces()).toEqual(NOTHING);
});

it('writes down who acted for whom, and tells the side of the office that it concerns', async () => {
  expect(await ask(MOTHER, 'POST wishes/make', { studentId: CHILD })).toEqual([200, { ok: true, call: 1 }]);
  const { tasks, ...others } = await traces();
  // Sorted, because the rows come in no fixed order. The task for the female side reaches person 4
  // and the admin, person 6, but not person 5.
  expect(tasks.sort()).toEqual([SISTERS, ADMIN]);
  expect(tasks).not.toContain(BROTHERS);
  expect(others).toEqual({
    log: [{ actor_role: 'parent', entity_id: CHILD }],
    scopes: [{ scope: 'agents_female', status: 'pending' }],
    sent: 1,
  });
});

// The last number is the "call" of the second answer: 1 means that the first answer came back, 2
// that the work ran again. It is 3 where another wish ran in between as call 2; withdrawing does
// not count. The window is open at its end: 59,999 ms still repeats, 60,000 no longer does.
it.each<[string, { who?: string; path?: string; body?: object; after?: number; between?: string }, number]>([
  ['the same at once', {}, 1],
  ['the same within a minute', { after: 59_999 }, 1],
  ['a minute later', { after: 60_000 }, 2],
  ['other words', { body: { wish: 'un vélo' } }, 2],
  ['another person', { who: STRANGER }, 2],
  ['after it was withdrawn', { between: 'POST wishes/withdraw' }, 2],
  ['after another wish for the same session', { between: 'POST wishes/make' }, 3],
  ['a question, without words', { path: 'POST wishes/count', body: {} }, 2],
  ['a path that acts on each call', { path: 'POST wishes/again' }, 2],
])('takes a form that comes again as one: %s', async (_case, second, expected) => {
  const path = second.path ?? 'POST wishes/make';
  const form = { wish: 'un livre', sessionId: 'a' };
  // A case with its own path sends the same body twice. The others start from the usual form, so
  // that a body given in the case differs from the first.
  await ask(MOTHER, path, second.path ? (second.body ?? form) : form);
  if (second.between) await ask(MOTHER, second.between, { ...form, wish: 'un stylo' });
  now += second.after ?? 0;
  expect(await ask(second.who ?? MOTHER, path, second.body ?? form)).toMatchObject([200, { call: expected }]);
});

it('waits for the first answer, and tries again what was refused', async () => {
  // Both requests start before either is answered, so the second has to wait for the work of the
  // first.
  const both = await Promise.all([1, 2].map(() => ask(MOTHER, 'POST wishes/make', { wish: 'un livre' })));
  expect(both).toEqual([both[0], both[0]]);
  expect(calls).toBe(1);
  const moon = () => ask(MOTHER, 'POST wishes/make', { wish: 'la lune' });
  expect(await moon()).toMatchObject([409, {}]);
  fullMoon = true;
  // The same form within the same minute runs again, since a refused answer is not kept. It is
  // call 2 because the refused try stopped before the counter.
  expect(await moon()).toMatchObject([200, { call: 2 }]);
});
