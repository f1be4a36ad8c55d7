/*
 * Runs whole pages of the app on a simulated phone with its own backend and clock, and checks what
 * becomes of a sign-in when the network, a service, the clock, the storage or the account itself
 * gives trouble. One phone serves all the tests, and pages open on it together act as tabs that
 * share the stored session. A test signs in, sets a trouble, lets simulated time pass so that
 * tokens age, then looks at the user's state or reads the user's own profile row. Since the phone
 * outlives each test, its troubles and stored data are cleared in between.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { DEMO_FACTOR } from '../../../backend/demo/settings';
import { totpCode } from '../../../backend/server/auth/totp';
import { createPhone, type Fault, type Page, type Phone } from '../../../testing/simulated-phone';

const STUDENT = 'eleve@nuvrel.test';
const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

let phone: Phone;
beforeAll(async () => {
  phone = await createPhone();
});
afterAll(() => phone.end());

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
// The network, the full storage, the clock error and the faults all belong to the one shared
// phone, so whatever a test leaves set would reach the next one.
afterEach(async () => {
  vi.restoreAllMocks();
  phone.setNetwork('good');
  phone.setFull(false);
  phone.time.clockError = 0;
  await phone.fault(null);
  phone.wipe();
});

/**
 * Opens one more page on the same phone and starts the sign-in there. What an earlier page stored
 * is still present, so a second launch finds the user signed in without a login; this is how the
 * tests get a second tab or a restart of the app.
 */
async function launch() {
  const page = await phone.openPage();
  const signIn = await page.run(async ({ createSignIn }) => createSignIn(() => {}));
  await page.run(async () => signIn.start());
  const login = (email: string, password = 'nuvrel-demo') => page.run(() => signIn.login(email, password));
  return Object.assign(page, { signIn, login, user: () => signIn.getState().user });
}

/**
 * Needs a signed-in user, because the id comes from the stored session. A read that brings no row
 * gives undefined instead of throwing, so comparing the result with the expected name also catches
 * a failed read.
 */
const ownName = (page: Page) =>
  page.run(async ({ backendClient, storedUserId }) => {
    const own = backendClient.from('profiles').select('first_name').eq('id', storedUserId()!);
    return (await own.maybeSingle()).data?.first_name as string | undefined;
  });

/**
 * Goes straight to the backend's database, past the simulated network and its faults, so a test
 * can change an account while the phone's line is bad.
 */
const sql = (text: string, params: unknown[] = []) => phone.backend.db.full((tx) => tx.query(text, params));

it('keeps the user signed in for thirty days of bad network', async () => {
  let page = await launch();
  expect(await page.login(STUDENT)).toBe('done');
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
  // The trouble changes with a cycle of seven days and the restart with one of three, so by day 18
  // each trouble has also met a fresh start: days 0, 3, 6, 9, 12, 15 and 18 leave the remainders
  // 0, 3, 6, 2, 5, 1 and 4.
  for (let day = 0; day < 30; day += 1) {
    await phone.time.pass(20 * HOUR);
    const trouble = troubles[day % troubles.length]!;
    if (typeof trouble === 'string') phone.setNetwork(trouble);
    else await phone.fault({ match: '/auth/', ...trouble });
    if (day % 3 === 0) {
      page.close();
      page = await launch();
    }
    // Read while the trouble lasts, and after a restart on some days: the name must be there even
    // on a day without any network.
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

  // Deleting the session changes nothing on the phone by itself. Two hours later the token needs
  // renewing, the read below asks for that, and the refusal makes `askForToken` remove the stored
  // sign-in. The second after it leaves time for the other tab to follow.
  await sql('delete from auth.sessions');
  await phone.time.pass(2 * HOUR);
  await ownName(page);
  await phone.time.pass(1_000);
  expect([page.user(), second.user()]).toEqual([null, null]);
  expect(await page.run(({ jetonAcces }) => jetonAcces())).toBeNull();
  expect(await page.run(({ idbCount }) => idbCount('responses')), 'answers left to the next user').toBe(0);
});

it('takes a new token when the backend refuses one that looks valid', async () => {
  const page = await launch();
  await page.login(STUDENT);
  const before = await page.run(({ jetonAcces }) => jetonAcces());
  await phone.time.pass(MINUTE);
  // Just one 401, on a read: the token still looks valid by its end time, so only the backend's
  // refusal can lead to a renewal here.
  await phone.fault({ match: 'GET /rest', times: 1, status: 401 });
  await ownName(page);
  await phone.time.pass(1_000);
  expect(await page.run(({ jetonAcces }) => jetonAcces())).not.toBe(before);
  expect(page.user()?.email).toBe(STUDENT);
});

/** What a user reads who wants to join a lesson, and to save something that can't wait. */
async function refusals(page: Page) {
  // Gives a pair: the reason why no room was given, or false without one, then true for a saved
  // change or else its error code. Both are asked at once, so they meet the same trouble.
  return page.run(async ({ demanderSalle, writeNow, backendClient, storedUserId }) => {
    const own = backendClient.from('profiles').update({ phone: '0600000000' }).eq('id', storedUserId()!);
    const [salle, saved] = await Promise.all([demanderSalle('essai-libre'), writeNow(own)]);
    return ['raison' in salle && salle.raison, saved.success || saved.code];
  });
}

// The minutes decide whether the token is still young. After one minute the site can still judge
// the request and answers "forbidden"; after ninety the token must be renewed first, and with the
// backend down that fails, so the same request is told "panne". The write gets "unavailable" both
// times, because `withValidToken` answers 503 itself when the renewal found the service down.
it.each<[string, number, Omit<Fault, 'times'>[] | 'none', unknown[]]>([
  ['the backend for ninety minutes', 90, [{ match: '/(auth|rest)/', status: 503 }], ['panne', 'unavailable']],
  ['the backend for a moment', 1, [{ match: '/(auth|rest)/', status: 503 }], ['forbidden', 'unavailable']],
  [
    'the backend, which the site asks whose token it is',
    1,
    [
      { match: '/(auth|rest)/', status: 503 },
      { match: '/api/', status: 401 },
    ],
    ['panne', 'unavailable'],
  ],
  ['the site', 90, [{ match: '/api/', status: 502 }], ['panne', true]],
  ['the network', 90, 'none', ['reseau', 'no_answer']],
])('says what is down, and never to sign in again: %s', async (_what, minutes, trouble, told) => {
  const page = await launch();
  await page.login(STUDENT);
  // The faults have no count of their own, so 10,000 makes them last until they are cleared below.
  if (trouble === 'none') phone.setNetwork(trouble);
  else for (const fault of trouble) await phone.fault({ times: 10_000, ...fault });
  await phone.time.pass(minutes * MINUTE);
  expect(await refusals(page)).toEqual(told);
  phone.setNetwork('good');
  await phone.fault(null);
  // Longer than the 8 s in which `renewAfterRefusal` repeats its last outcome, so a "down" from
  // the time of trouble is no longer given as the answer.
  await phone.time.pass(10_000);
  expect(await refusals(page)).toEqual(['forbidden', true]); // the room is a teacher's
  expect(page.user()?.email).toBe(STUDENT);
});

// With the clock a day back, the token seems to have 24 hours more left than it should.
// `tokenHasExpired` counts anything above the full lifetime plus 90 s as expired, so a new token
// is fetched instead of an old one being trusted.
it.each([
  ['a day back', -24 * HOUR],
  ['two hours back', -2 * HOUR],
  ['two hours on', 2 * HOUR],
])('goes on when the clock is set %s', async (_how, by) => {
  const page = await launch();
  await page.login(STUDENT);
  phone.time.clockError = by;
  for (let hour = 0; hour < 4; hour += 1) {
    expect(await ownName(page)).toBe('Adam');
    await phone.time.pass(HOUR);
  }
});

it('knows the true time in every tab, whichever has renewed the session, and has all screens read again', async () => {
  const page = await launch();
  await page.login(STUDENT);
  const second = await launch();
  const reads = vi.fn();
  for (const tab of [page, second]) await tab.run(async () => window.addEventListener('data-refreshed', reads));
  phone.time.clockError = HOUR;
  await ownName(page);
  // The read in the first tab renews the session, and the new token tells when it was made. This
  // second lets the other tab learn the time as well, though it asked for nothing.
  await phone.time.pass(1_000);
  for (const tab of [page, second]) {
    const wrong = Math.abs((await tab.run(async ({ trueNow }) => trueNow())) - phone.time.now);
    expect(wrong).toBeLessThan(2_000);
  }
  // Both tabs share one mock, so two calls in all stand for one announcement in each tab.
  expect(reads).toHaveBeenCalledTimes(2);
});

it('goes on with the newest session when the device has no room for it', async () => {
  const page = await launch();
  await page.login(STUDENT);
  phone.setFull(true);
  for (let hour = 0; hour < 3; hour += 1) {
    // Nothing can be written, so each round has to go on from a session held elsewhere than on the
    // full device.
    await phone.time.pass(2 * HOUR);
    expect(await ownName(page)).toBe('Adam');
  }
});

it('asks to sign in once the data of the app are cleared', async () => {
  const page = await launch();
  await page.login(STUDENT);
  const second = await launch();
  // Browsers send the storage event to the other tabs, not to the one that made the change, so the
  // clearing is done in the second tab and observed in the first.
  await second.run(async () => localStorage.clear());
  expect(page.user()).toBeNull();
});

// A 403 alone counts as "unreached": `isRefusal` also wants the service's own `error_code` or
// "invalid_grant", which a filter's answer lacks. A 503 becomes "down" through `SignInPutOff`.
it.each<[string, string, Omit<Fault, 'match' | 'times'> | null, string]>([
  ['a wrong password', 'faux', null, 'refused'],
  ['a sign-in service in trouble', 'nuvrel-demo', { status: 503 }, 'down'],
  ['a filter on the way', 'nuvrel-demo', { status: 403 }, 'unreached'],
  ['a broken connection', 'nuvrel-demo', { drop: 'before' }, 'unreached'],
  ['a silent line', 'nuvrel-demo', { drop: 'silent' }, 'unreached'],
])('says why nobody gets in: %s', async (_why, password, trouble, outcome) => {
  const page = await launch();
  if (trouble) await phone.fault({ match: 'POST /auth', times: 1, ...trouble });
  expect(await page.login(STUDENT, password)).toBe(outcome);
  expect(page.user()).toBeNull();
});

it('signs a suspended account out everywhere, and lets it in again afterwards, on a slow line too', async () => {
  const page = await launch();
  const sessions = async () =>
    (await sql('select 1 from auth.sessions s join profiles p on p.id = s.user_id where email = $1', [STUDENT])).length;
  await page.login(STUDENT);
  await sql(`update profiles set status = 'suspended' where email = $1`, [STUDENT]);
  await page.run(() => page.signIn.refreshUser());
  // Ending a sign-in doesn't wait for the backend's answer to the logout, so the sessions are
  // counted a moment later.
  await phone.time.pass(1_000);
  expect([page.user(), await sessions()]).toEqual([null, 0]);
  expect(await page.login(STUDENT)).toBe('refused');
  expect([page.user(), await page.run(async ({ storedUserId }) => storedUserId())]).toEqual([null, null]);

  await sql(`update profiles set status = 'active' where email = $1`, [STUDENT]);
  page.close();
  const later = await launch();
  phone.setNetwork('slow');
  expect(await later.login(STUDENT)).toBe('done');
});

it('blames the account, not the code, when a suspended one signs in with a second factor', async () => {
  const { email, secret } = DEMO_FACTOR;
  await sql(`update profiles set status = 'suspended' where email = $1`, [email]);
  const page = await launch();
  expect(await page.login(email)).toBe('code');
  const give = (code: string) => page.run(() => page.signIn.finishLogin(code, 'code'));
  expect(await give('000000')).toBe('refused');
  // The code is reckoned from the phone's simulated time, which the backend goes by too. It must
  // still be accepted after the wrong one, so a refused code may not end the attempt.
  expect(await give(totpCode(secret, phone.time.now))).toBe('closed');
  expect(page.user()).toBeNull();
});

it('shows the app within 16 s of the password when the line falls silent', async () => {
  const page = await launch();
  // Only the data requests fall silent; the password itself is still accepted, so the limit is
  // about not waiting for the profile.
  await phone.fault({ match: '/rest/', times: 100, drop: 'silent' });
  const start = phone.time.now;
  expect(await page.login(STUDENT)).toBe('done');
  expect(phone.time.now - start).toBeLessThan(16_000);
});

it('signs out within 3 s on a silent line, and keeps nothing that comes later', async () => {
  const page = await launch();
  await page.login(STUDENT);
  phone.setNetwork('slow');
  // Started without waiting, and given a few turns to get under way, so that on the slow line its
  // answer arrives after the logout. The profile must not be stored again by then.
  page.start(() => page.signIn.refreshUser());
  await phone.time.turns(5);
  const start = phone.time.now;
  // The promise handed over never settles, so the logout has to stop waiting for it by itself.
  await page.run(() => page.signIn.logout(new Promise(() => {})));
  expect(phone.time.now - start).toBeLessThanOrEqual(3_000);
  await phone.time.pass(MINUTE);
  expect(await page.run(async () => localStorage.getItem('nuvrel_profile_cache'))).toBeNull();
});

it('shows who has no readable profile the pages that the account names, until the true role can be read', async () => {
  const page = await launch();
  await sql(`update profiles set role = 'teacher' where email = 'admin@nuvrel.test'`);
  // Four failed reads cover the login, which then falls back on the role named by the account,
  // "admin". Later reads succeed and bring the table's "teacher" without anybody asking.
  await phone.fault({ match: 'GET /rest/v1/profiles', times: 4, status: 500 });
  expect(await page.login('admin@nuvrel.test')).toBe('done');
  expect(page.user()?.role).toBe('admin');
  await phone.time.pass(10_000);
  expect(page.user()?.role).toBe('teacher');
  await sql(`update profiles set role = 'admin' where email = 'admin@nuvrel.test'`);
  await page.run(() => page.signIn.refreshUser());
  expect(page.user()?.role).toBe('admin');

  // What a reload says by itself makes no student of the office's staff; asking for it does.
  await sql(`update profiles set role = 'teacher' where email = 'admin@nuvrel.test'`);
  await phone.time.pass(2 * HOUR);
  // Coming back online makes the app read again by itself. The table says "teacher" now, yet the
  // role shown stays "admin" until `refreshUser` is called.
  await page.run(async () => window.dispatchEvent(new Event('online')));
  await phone.time.pass(1_000);
  expect(page.user()?.role).toBe('admin');
  await page.run(() => page.signIn.refreshUser());
  expect(page.user()?.role).toBe('teacher');
  await sql(`update profiles set role = 'admin' where email = 'admin@nuvrel.test'`);
});
