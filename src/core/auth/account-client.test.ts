/*
 * Runs the library's account client against a test backend, sharing one device and its stored
 * session across the whole scenario. The order matters: the sign-in comes first, and the later
 * steps act on that session.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDevice } from '../../../testing/test-device';

let device: Awaited<ReturnType<typeof openTestDevice>>;
beforeAll(async () => {
  device = await openTestDevice();
});
afterAll(() => device.backend.close());

it('changes the password and the second factor of the user who is signed in, and keeps the session', async () => {
  // These modules are loaded only once `beforeAll` has opened the test device.
  const { authClient } = await import('./account-client');
  const { openSignIn } = await import('../client/access-token');
  const { storedSignIn } = await import('../client/stored-sign-in');
  const id = await device.signIn('eleve@nuvrel.test');
  const before = storedSignIn();
  expect((await authClient.getUser()).data.user?.id).toBe(id);

  expect(await authClient.updateUser({ password: 'Un-autre-mot-2027' })).toMatchObject({ error: null });
  // The library is shown an expiry a day ahead, so an unchanged `expires_at` proves that the
  // made-up one was not saved.
  expect(storedSignIn()).toMatchObject({ access_token: before!.access_token, expires_at: before!.expires_at });
  expect(await openSignIn('eleve@nuvrel.test', 'nuvrel-demo')).toBeNull();
  expect(await openSignIn('eleve@nuvrel.test', 'Un-autre-mot-2027')).toMatchObject({ user: { id } });

  const { data } = await authClient.mfa.enroll({ factorType: 'totp', friendlyName: 'Téléphone' });
  expect(data).toMatchObject({ type: 'totp', totp: { secret: expect.any(String) } });
  expect(await authClient.mfa.unenroll({ factorId: data!.id })).toMatchObject({ error: null });
});
