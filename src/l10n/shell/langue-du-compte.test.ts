/*
 * Checks on a simulated phone that a language the user has chosen survives a restart, whether or
 * not the account could be told. Each case signs in, chooses Spanish, then starts the app twice
 * more. The phone is shared by all cases, so each one has to undo its changes at the end.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { createPhone, type Phone } from '../../../testing/simulated-phone';

let phone: Phone;
beforeAll(async () => {
  phone = await createPhone();
});
afterAll(() => phone.end());
beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});
afterEach(() => vi.restoreAllMocks());

async function launch() {
  const page = await phone.openPage();
  return {
    page,
    langue: () => page.run(({ storedUserId, lireLangueDuCompte }) => lireLangueDuCompte(storedUserId()!)),
  };
}

/** What the network is like while the user chooses, and at the next start. */
it.each([
  ['saved, then no network', null, 'none'],
  ['saved, then a slow one', null, 'slow'],
  ['chosen without network', 'none', 'none'],
  ['chosen without network, then a good one', 'none', 'good'],
  ['refused by a busy backend', 'busy', 'good'],
  ['refused by a busy backend, then no network', 'busy', 'none'],
] as const)('keeps the language last chosen: %s', async (_how, choosing, starting) => {
  const { page, langue } = await launch();
  await page.run(({ createSignIn }) => createSignIn(() => {}).login('eleve@nuvrel.test', 'nuvrel-demo'));
  expect(await langue()).toBe('fr');

  if (choosing === 'none') phone.setNetwork('none');
  // Only one update is refused, so a later attempt can succeed.
  if (choosing === 'busy') await phone.fault({ match: 'PATCH /rest/v1/profiles', times: 1, status: 503 });
  await page.run(({ storedUserId, enregistrerLangue }) => enregistrerLangue(storedUserId()!, 'es'));
  page.close();

  phone.setNetwork(starting);
  const next = await launch();
  // The answer has to be right at once, before any time passes for the network.
  expect(await next.langue()).toBe('es');
  await phone.time.pass(20_000);
  phone.setNetwork('good');
  // Leaves time for a choice still waiting on the device to reach the account.
  await phone.time.pass(60_000);
  next.page.close();
  const later = await launch();
  expect(await later.langue()).toBe('es');

  // The next case expects 'fr' after its sign-in, so the account's language and the phone's memory
  // are both cleared.
  await phone.backend.db.full((tx) => tx.query('update profiles set preferred_lang = null'));
  phone.wipe();
});
