/*
 * Drives the profile screen as three kinds of user: a parent switching between children, a user
 * whose reads and saves fail, and a teacher. The small helpers at the top find buttons and fields
 * by their visible names, while routes hold back or refuse chosen requests to the profiles table.
 * What counts is what the fields hold afterwards, so the tests move away from a form and come back
 * before they compare.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

const openProfile = (page: Page) => page.getByRole('button', { name: 'Mon profil' }).click();
const space = (page: Page, name: string) => page.getByRole('button', { name }).click();
const save = (page: Page) => page.getByRole('button', { name: 'Enregistrer', exact: true }).click();
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

it('keeps apart what a parent changes for two children, also while an answer is under way', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await openProfile(page);
  await space(page, 'Adam Benali');
  await field(page, 'Téléphone').fill('01 01 01 01 01');
  // A child's space has just these two tabs, which is why the "Sécurité" tab can later serve as
  // the sign that the parent's own space is showing.
  expect(await page.getByRole('tab').allTextContents()).toEqual(['Profil', 'Notifications']);

  let release = () => {};
  // Holds back the first child's save until release() is called. A promise once resolved stays so,
  // and the second child's save then passes without waiting.
  const gate = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route('**/rest/v1/profiles?*', async (route) => {
    // Only the PATCH waits. Reads go on, or the other child's profile could not load meanwhile.
    if (route.request().method() === 'PATCH') await gate;
    await route.continue();
  });
  const asked = page.waitForRequest((request) => request.method() === 'PATCH');
  await save(page);
  // The save must be on its way before the child is changed, else there would be nothing under way
  // to mix up.
  await asked;
  await space(page, 'Lina Benali');
  await page.getByRole('tabpanel').getByText('Lina', { exact: true }).waitFor();
  await field(page, 'Pays').fill('ma ');
  // Adam's save ends while Lina's form is open with an unsaved country in it. Neither his number
  // nor a fresh reading may replace what stands there.
  release();
  await save(page);
  await page.getByText('Profil mis à jour').waitFor();
  const seen = async () => [await field(page, 'Téléphone').inputValue(), await field(page, 'Pays').inputValue()];
  // Lina keeps her own number, not Adam's 01 01 01 01 01, and "ma " comes back trimmed and in
  // capitals as "MA".
  expect(await seen()).toEqual(['+33 6 39 98 10 11', 'MA']);
  await space(page, 'Adam Benali');
  await page.getByRole('tabpanel').getByText('Adam', { exact: true }).waitFor();
  expect(await seen()).toEqual(['01 01 01 01 01', 'FRANCE']);
  await space(page, 'Mon espace');
  await page.getByRole('tab', { name: 'Sécurité' }).waitFor();
  expect(await seen()).toEqual(['+33 6 39 98 10 12', 'FRANCE']);
});

it('saves nothing over what it could not read, and keeps what was typed when it is refused', async () => {
  const page = await phone();
  await signIn(page, 'nouvelle');
  const failing = { status: 500, body: '{}' };
  // The pattern takes requests whose query names notification_prefs, so the failure strikes the
  // preferences and not each reading of a profile.
  await page.route('**/rest/v1/profiles?*notification_prefs*', (route) => route.fulfill(failing));
  await openProfile(page);
  await page.getByRole('tab', { name: 'Notifications' }).click();
  await page.getByRole('tabpanel').getByText('Mise à jour impossible').waitFor();
  // count() doesn't wait, so it comes after the error message. A switch shown here would stand for
  // a value nobody has read, and saving it could overwrite the real one.
  expect(await page.getByRole('switch').count()).toBe(0);
  await page.unroute('**/rest/v1/profiles?*notification_prefs*');
  await page.getByRole('button', { name: 'Réessayer' }).click();
  await page.getByRole('switch', { name: /^Donner mon avis/ }).uncheck();
  await page.getByRole('button', { name: 'Enregistrer mes préférences' }).click();
  await page.getByText('Préférences enregistrées.').waitFor();

  await page.getByRole('tab', { name: 'Profil' }).click();
  await field(page, 'Nationalité').fill('Espagnole');
  const refused = { status: 400, contentType: 'application/json', body: '{"message":"Non."}' };
  // Reads still pass; only the save gets the 400, whose message must reach the user word for word.
  await page.route('**/rest/v1/profiles?*', (route) =>
    route.request().method() === 'PATCH' ? route.fulfill(refused) : route.continue(),
  );
  await save(page);
  await page.getByText('Non.').waitFor();
  // The focus is still at the save button after the refusal, so someone using a keyboard can try
  // again from there.
  expect(await page.evaluate(() => document.activeElement?.textContent)).toContain('Enregistrer');
  await page.getByRole('tab', { name: 'Notifications' }).click();
  expect(await page.getByRole('switch', { name: /^Donner mon avis/ }).isChecked()).toBe(false);
  await page.getByRole('tab', { name: 'Profil' }).click();
  expect(await field(page, 'Nationalité').inputValue()).toBe('Espagnole');

  const address = page.getByLabel("Votre lien d'abonnement personnel (ne le partagez pas)");
  const before = await address.inputValue();
  await page.getByRole('button', { name: 'Régénérer le lien' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Régénérer le lien' }).click();
  // The field changes only once the new link has arrived, and inputValue() reads a single moment,
  // hence the polling.
  await expect.poll(() => address.inputValue()).not.toBe(before);
  const status = async (link: string) => (await page.request.get(link)).status();
  // The old link has to die with the change, not merely vanish from the screen: 404 for it, 200
  // for the new one.
  expect([await status(before), await status(await address.inputValue())]).toEqual([404, 200]);
});

it('shows a teacher the week where the teacher lives, and changes the phone number alone', async () => {
  const page = await phone();
  await signIn(page, 'prof.nuit');
  await page.getByRole('button', { name: 'ملفي الشخصي' }).click();
  // The phone keeps the default Paris time, so the hours awaited below show whose clock the week
  // is told by.
  const day = (name: string) => page.getByRole('listitem').filter({ hasText: name });
  await day('الأحد').getByText('20:00 - 23:30').waitFor();
  await day('الثلاثاء').getByText('16:00 - 20:30').waitFor();
  await page.getByText('حفص عن عاصم').waitFor();
  await page.getByRole('button', { name: 'تعديل' }).click();
  await page.getByLabel('الهاتف').fill('+1 212 555 0101');
  await page.getByRole('button', { name: 'حفظ', exact: true }).click();
  await page.getByRole('button', { name: 'تعديل' }).waitFor();
  await page.getByText('+1 212 555 0101').waitFor();
});
