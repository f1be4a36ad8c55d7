import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { createPhone, type Fault, type Page, type Phone } from '../../../testing/simulated-phone';

const STUDENT = 'eleve@nuvrel.test';
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

let phone: Phone;
beforeAll(async () => {
  phone = await createPhone();
}, 60_000);
afterAll(() => phone.end());

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(async () => {
  vi.restoreAllMocks();
  phone.setNetwork('good');
  await phone.fault(null);
  phone.wipe();
});

async function launch() {
  const page = await phone.openPage();
  const signIn = await page.run(async ({ createSignIn }) => createSignIn(() => {}));
  await page.run(async () => signIn.start());
  const login = (email: string, password = 'nuvrel-demo') => page.run(() => signIn.login(email, password));
  return Object.assign(page, { signIn, login, user: () => signIn.getState().user });
}

const ownName = (page: Page) =>
  page.run(async ({ backendClient, storedUserId }) => {
    const own = backendClient.from('profiles').select('first_name').eq('id', storedUserId()!);
    return (await own.maybeSingle()).data?.first_name as string | undefined;
  });

const sql = (text: string, params: unknown[] = []) => phone.backend.db.full((tx) => tx.query(text, params));

it('keeps the user signed in for thirty days of bad network', async () => {
  let page = await launch();
  expect(await page.login(STUDENT)).toBe(true);
  expect(await ownName(page)).toBe('Adam');
  const troubles: (Omit<Fault, 'match'> | 'none' | 'dead')[] = [
    'none',
    'dead',
    { times: 3, drop: 'before' },
    { times: 1, drop: 'after' },
    { times: 3, status: 503 },
    { times: 3, status: 429 },
    { times: 3, status: 403 }, // a filter on the way, not the sign-in service
  ];
  for (let day = 0; day < 30; day += 1) {
    await phone.time.pass(20 * HOUR);
    const trouble = troubles[day % troubles.length]!;
    if (typeof trouble === 'string') phone.setNetwork(trouble);
    else await phone.fault({ match: '/auth/', ...trouble });
    if (day % 3 === 0) {
      page.close();
      page = await launch();
    }
    expect(await ownName(page), `day ${day}, in trouble`).toBe('Adam');
    await phone.time.pass(10_000);
    phone.setNetwork('good');
    await phone.fault(null);
    expect(await ownName(page), `day ${day}`).toBe('Adam');
    expect(page.user()?.email).toBe(STUDENT);
    await phone.time.pass(4 * HOUR);
  }
});

it('ends the session once the backend refuses it, in every tab', async () => {
  const page = await launch();
  await page.login(STUDENT);
  const second = await launch();
  expect(second.user()?.email).toBe(STUDENT);

  await sql('delete from auth.sessions');
  await phone.time.pass(2 * HOUR);
  await ownName(page);
  await phone.time.pass(1_000);
  expect([page.user(), second.user()]).toEqual([null, null]);
  expect(await page.run(({ jetonAcces }) => jetonAcces())).toBeNull();
});

it('takes a new token when the backend refuses one that looks valid', async () => {
  const page = await launch();
  await page.login(STUDENT);
  const before = await page.run(({ jetonAcces }) => jetonAcces());
  await phone.time.pass(MINUTE);
  await phone.fault({ match: 'GET /rest', times: 1, status: 401 });
  await ownName(page);
  await phone.time.pass(1_000);
  expect(await page.run(({ jetonAcces }) => jetonAcces())).not.toBe(before);
  expect(page.user()?.email).toBe(STUDENT);
});

it('lets nobody in with a wrong password or a suspended account', async () => {
  const page = await launch();
  expect(await page.login(STUDENT, 'faux')).toBe(false);
  await sql(`update profiles set status = 'suspended' where email = $1`, [STUDENT]);
  expect(await page.login(STUDENT)).toBe(false);
  expect([page.user(), await page.run(async ({ storedUserId }) => storedUserId())]).toEqual([null, null]);
  await sql(`update profiles set status = 'active' where email = $1`, [STUDENT]);
});

it('counts who has no readable profile as a student, and takes the true role as soon as it can be read', async () => {
  const page = await launch();
  await phone.fault({ match: 'GET /rest/v1/profiles', times: 4, status: 500 });
  expect(await page.login('admin@nuvrel.test')).toBe(true);
  expect(page.user()?.role).toBe('student');
  await phone.time.pass(10_000);
  expect(page.user()?.role).toBe('admin');

  // What a reload says by itself makes no student of the office's staff; asking for it does.
  await sql(`update profiles set role = 'teacher' where email = 'admin@nuvrel.test'`);
  await phone.time.pass(2 * HOUR);
  await page.run(async () => window.dispatchEvent(new Event('online')));
  await phone.time.pass(1_000);
  expect(page.user()?.role).toBe('admin');
  await page.run(() => page.signIn.refreshUser());
  expect(page.user()?.role).toBe('teacher');
  await sql(`update profiles set role = 'admin' where email = 'admin@nuvrel.test'`);
});
