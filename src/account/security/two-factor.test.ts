/*
 * Exercises the security calls against a test backend that can withhold its answers, to check that
 * a change which took effect without its answer arriving is recognised on a later look or try. One
 * test page is opened before the tests and shared by both, and its backend is closed after them.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { totpCode } from '../../../backend/server/auth/totp';
import { openTestPage } from '../../../testing/test-page';

let device: Awaited<ReturnType<typeof openTestPage>>;
beforeAll(async () => {
  device = await openTestPage();
});
afterAll(() => device.backend.close());

it('counts as set up when the answer to the code was lost, and the session goes on', async () => {
  // Imported inside the test so that the modules load only once beforeAll has opened the page.
  const factors = await import('./two-factor-service');
  const { fetchProfile } = await import('../profile/profile-service');
  const id = await device.signIn('nouvelle@nuvrel.test');
  await factors.enrollTotp(); // given up
  const begun = await factors.enrollTotp('Nuvrel');
  if (!begun.success) throw new Error(begun.error);
  const { factorId, secret } = begun.data;
  // Two factors were begun, yet the list holds one: enrollTotp removes the unverified ones before
  // it adds its own.
  expect(await factors.listMfaFactors()).toMatchObject([{ id: factorId, status: 'unverified' }]);
  // The factor is still unverified here, so verifyTotpCode finds no active factor with this id and
  // hands back the refusal.
  expect(await factors.verifyTotpCode(factorId, '12345')).toMatchObject({ code: 'mfa_verification_failed' });

  await device.loseAnswers('/verify', 1);
  expect(await factors.verifyTotpCode(factorId, totpCode(secret, Date.now()))).toEqual({ success: true });
  // Reading the profile shows that the session still works after the factor was verified.
  expect(await fetchProfile({ id } as Parameters<typeof fetchProfile>[0])).toMatchObject({ id });
  expect(await factors.unenrollMfaFactor(factorId)).toEqual({ success: true });
  expect(await factors.unenrollMfaFactor(factorId)).toEqual({ success: true }); // its answer was lost
});

it('takes a password as changed whose answer was lost, and refuses the present one', async () => {
  const { changePassword } = await import('./change-password');
  await device.signIn('nouvelle@nuvrel.test');
  await device.loseAnswers('PUT /auth/v1/user', 1);
  // The first try reports no answer, the same password sent again counts as success, and only a
  // change already confirmed is refused as the same password.
  expect(await changePassword('un-nouveau-mot')).toMatchObject({ code: 'no_answer' });
  expect(await changePassword('un-nouveau-mot')).toEqual({ success: true });
  expect(await changePassword('un-autre-mot')).toEqual({ success: true });
  expect(await changePassword('un-autre-mot')).toMatchObject({ code: 'same_password' });
});
