/*
 * Drives the sign-in service through its client and, for forged tokens, through raw requests. The
 * tests share one backend and one account, and a clock variable they push forward to age tokens
 * and sessions without waiting. A test that changes a password or needs other settings uses an
 * account or a backend of its own, so the shared account keeps PASSWORD.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { createBackend, type Backend } from '../backend';
import { addPerson, clientOf, person, PASSWORD, signedIn } from '../testing';
import { sign } from './tokens';
import { totpCode } from './totp';

const START = Date.now();
const SECRET = 'the key of this test';
const EMAIL = 'amina@nuvrel.test';
const HOUR = 3_600_000;

let backend: Backend;
let now = START;

beforeAll(async () => {
  backend = await createBackend({ clock: () => now, settings: { secret: SECRET } });
  await addPerson(backend, 1, EMAIL, 'student');
});
// Tests move the clock forward by hours, so each one starts again from START.
beforeEach(() => (now = START));
afterAll(() => backend.close());

it('signs in with the right password alone', async () => {
  const client = clientOf(backend);
  const refused = await client.auth.signInWithPassword({ email: EMAIL, password: 'autre chose' });
  expect(refused.error).toMatchObject({ status: 400, code: 'invalid_credentials' });
  // The capitals differ from the stored address on purpose: the lookup lowercases it.
  const { data } = await client.auth.signInWithPassword({ email: 'Amina@Nuvrel.test', password: PASSWORD });
  expect(data.user?.id).toBe(person(1));
  expect((await client.from('profiles').select('id')).data).toEqual([{ id: person(1) }]);
});

it('takes a refresh token once, again when its answer was lost, and ends the session when it comes back after that', async () => {
  const client = clientOf(backend);
  const { data } = await client.auth.signInWithPassword({ email: EMAIL, password: PASSWORD });
  const first = data.session!.refresh_token;
  // A new client for each renewal, so the token passed in is the only one at play and no session
  // kept by a client steps in.
  const renew = (refresh_token: string) => clientOf(backend).auth.refreshSession({ refresh_token });

  const second = (await renew(first)).data.session!.refresh_token;
  expect(second).not.toBe(first);
  now += 20_000;
  expect((await renew(first)).data.session!.refresh_token).toBe(second); // another tab
  now += 3_600_000;
  expect((await renew(first)).data.session!.refresh_token).toBe(second); // the answer was lost, then the network
  // Until here second was never used, so a repeat of first could still mean a lost answer. Using
  // second shows that it arrived, and first has no more reason to come back.
  const third = (await renew(second)).data.session!.refresh_token;
  now += 40_000;
  expect((await renew(first)).error?.status).toBe(400);
  expect((await renew(third)).error?.status).toBe(400); // one of the two was a thief
});

it('refuses expired and forged tokens, and takes the public key for nobody', async () => {
  const client = await signedIn(backend, EMAIL);
  const token = (await client.auth.getSession()).data.session!.access_token;
  // A raw request, because the header must carry tokens that the client would not send by itself.
  const read = async (authorization: string) => {
    const headers = { apikey: 'public-key', authorization: `Bearer ${authorization}` };
    const response = await backend.handle(new Request('http://127.0.0.1/rest/v1/profiles', { headers }));
    return [response.status, ((await response.json()) as { code?: string }).code];
  };
  // The claims name a real person and an expiry still ahead, but the key is not SECRET.
  const stranger = sign({ sub: person(1), role: 'authenticated', exp: now + HOUR }, 'another key');

  expect(await read(token)).toEqual([200, undefined]);
  expect(await read(stranger)).toEqual([401, 'PGRST301']);
  expect((await read('public-key'))[0]).not.toBe(500);
  expect((await clientOf(backend).from('profiles').select('id')).data ?? []).toEqual([]);
  // The clock lands exactly one hour after the token was issued, and it is already refused then.
  now += HOUR;
  expect(await read(token)).toEqual([401, 'PGRST301']);
});

// Each pair tells whether the phone, which signs out, and then the tablet can no longer renew:
// "others" leaves the phone its session and ends the tablet's.
it.each([
  ['local', [true, false]],
  ['others', [false, true]],
  ['global', [true, true]],
] as const)('signs out %s', async (scope, [here, elsewhere]) => {
  const phone = await signedIn(backend, EMAIL);
  const tablet = await signedIn(backend, EMAIL);
  // Read before the sign-out, since the client forgets its own session afterwards.
  const tokens = await Promise.all([phone, tablet].map(async (c) => (await c.auth.getSession()).data.session!));
  expect((await phone.auth.signOut({ scope })).error).toBeNull();
  const ended = await Promise.all(
    tokens.map(
      async ({ refresh_token }) => (await clientOf(backend).auth.refreshSession({ refresh_token })).error !== null,
    ),
  );
  expect(ended).toEqual([here, elsewhere]);
});

it('changes a password by the rules of a hosted service, and signs out the other devices', async () => {
  // An account of its own, because its password really changes and the other tests sign in with
  // PASSWORD.
  await addPerson(backend, 2, 'bilal@nuvrel.test', 'student');
  const [client, other] = [await signedIn(backend, 'bilal@nuvrel.test'), await signedIn(backend, 'bilal@nuvrel.test')];
  const change = async (password: string) => (await client.auth.updateUser({ password })).error?.code;
  // One case for each check, in the order the service makes them: five characters are too few, 37
  // letters of two bytes make 74 of the 72 allowed, and PASSWORD has a good length but is the
  // current one.
  expect([await change('court'), await change('س'.repeat(37)), await change(PASSWORD)]).toEqual([
    'weak_password',
    'validation_failed',
    'same_password',
  ]);
  expect(await change('nouveau secret')).toBeUndefined();
  expect([(await client.auth.refreshSession()).error, (await other.auth.refreshSession()).error?.status]).toEqual([
    null,
    400,
  ]);
  const again = (password: string) =>
    clientOf(backend).auth.signInWithPassword({ email: 'bilal@nuvrel.test', password });
  expect((await again(PASSWORD)).error).not.toBeNull();
  expect((await again('nouveau secret')).error).toBeNull();
});

it('can ask for a new sign-in before a new password, and take few at once', async () => {
  // The limits are counted per database, so the tries made here don't use up those of the shared
  // backend.
  const strict = await createBackend({
    clock: () => now,
    settings: { passwordNeedsNewSignIn: true, signInsAtOnce: 3 },
  });
  await addPerson(strict, 1, EMAIL, 'student');
  const { auth } = await signedIn(strict, EMAIL);
  // 25 hours pass the one-day limit. The refresh brings a valid token but keeps the old session,
  // so the change is still refused until a new sign-in opens another.
  now += 25 * HOUR;
  await auth.refreshSession();
  expect((await auth.updateUser({ password: 'nouveau secret' })).error?.code).toBe('reauthentication_needed');
  await auth.signInWithPassword({ email: EMAIL, password: PASSWORD });
  expect((await auth.updateUser({ password: 'nouveau secret' })).error).toBeNull();

  const { data: factor } = await auth.mfa.enroll({ factorType: 'totp' });
  const guess = async () => (await auth.mfa.challengeAndVerify({ factorId: factor!.id, code: 'guess' })).error?.code;
  // The clock stands still, so three tries book 2, 4 and 6 seconds. The fourth would reach 8, over
  // the 6 that three at once allow.
  const guesses = [await guess(), await guess(), await guess(), await guess()];
  expect(guesses.slice(2)).toEqual(['mfa_verification_failed', 'over_request_rate_limit']);

  const signIn = () => clientOf(strict).auth.signInWithPassword({ email: EMAIL, password: PASSWORD });
  // The refresh and the sign-in above were the first two tries, so these are the third and fourth.
  // PASSWORD is the old one by now: invalid_credentials means that the try got past the limit.
  const [third, fourth] = [await signIn(), await signIn()];
  // Two seconds free the room of exactly one try. The refused fourth was not booked, or the next
  // one would fail too.
  now += 2000;
  const codes = [third, fourth, await signIn()].map(({ error }) => error?.code);
  expect(codes).toEqual(['invalid_credentials', 'over_request_rate_limit', 'invalid_credentials']);
  await strict.close();
});

it('adds a second factor, drops those that were only begun, and removes it', async () => {
  const { auth } = await signedIn(backend, EMAIL);
  const enrolled = await auth.mfa.enroll({ factorType: 'totp', friendlyName: 'Nuvrel' });
  const { id, totp } = enrolled.data!;
  await auth.mfa.enroll({ factorType: 'totp', friendlyName: 'Autre' });
  expect(totp.qr_code).toMatch(/^data:image\/svg\+xml;utf-8,<svg/);

  const code = totpCode(totp.secret, now);
  // The code is right, but no such challenge was opened, and that alone is enough to refuse it.
  expect((await auth.mfa.verify({ factorId: id, challengeId: 'none', code })).error?.status).toBe(422);
  // Picks a code that surely differs from the right one, even if that happens to be 000000.
  const wrong = await auth.mfa.challengeAndVerify({ factorId: id, code: code === '000000' ? '111111' : '000000' });
  expect(wrong.error).toMatchObject({ status: 422, code: 'mfa_verification_failed' });
  expect((await auth.mfa.listFactors()).data!.totp).toEqual([]); // not verified yet
  expect((await auth.mfa.challengeAndVerify({ factorId: id, code })).error).toBeNull();
  expect((await auth.mfa.getAuthenticatorAssuranceLevel()).data!.currentLevel).toBe('aal2');
  // Only the verified factor is left: the second enrolment, never confirmed, is gone.
  expect((await auth.mfa.listFactors()).data!.all).toMatchObject([{ id, status: 'verified', friendly_name: 'Nuvrel' }]);

  expect((await auth.mfa.unenroll({ factorId: id })).data).toEqual({ id });
  expect((await auth.mfa.listFactors()).data!.all).toEqual([]);
});
