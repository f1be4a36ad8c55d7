/*
 * Drives the second step of a sign-in through a browser, on the demo account that already has a
 * factor: a wrong code, a right one, switching the factor off, enrolling again and getting in with
 * a recovery code. givePassword stops at the six-digit field, openSecurity reaches the settings,
 * and setUp enrols there and hands back what later sign-ins need. The test is one chain, so each
 * step relies on the account state that the step before it left.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { DEMO_FACTOR } from '../backend/demo/settings';
import { totpCode } from '../backend/server/auth/totp';
import { PASSWORD, phones } from './phone';

const phone = phones();

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * The message must show before the network returns, otherwise the attempt could still go through.
 * The action isn't repeated here; callers do that themselves.
 */
const offline = async (page: Page, act: () => Promise<void>) => {
  await page.context().setOffline(true);
  await act();
  await page.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
};

async function givePassword(page: Page): Promise<void> {
  await page.getByLabel('E-mail').fill(DEMO_FACTOR.email);
  await page.getByLabel('Mot de passe', { exact: true }).fill(PASSWORD);
  await page.keyboard.press('Enter');
  await page.getByLabel('Code à 6 chiffres').waitFor();
}

/** Six digits send themselves. */
const giveCode = (page: Page, secret: string) =>
  page.getByLabel('Code à 6 chiffres').fill(totpCode(secret, Date.now()));

async function openSecurity(page: Page): Promise<void> {
  await tap(page, 'Mon profil');
  await page.getByRole('tab', { name: 'Sécurité' }).click();
}

/** Gives the secret and the recovery codes. */
async function setUp(page: Page): Promise<{ secret: string; codes: string[] }> {
  await page.getByRole('button', { name: 'Activer', exact: true }).waitFor();
  await offline(page, () => tap(page, 'Activer'));
  await tap(page, 'Activer');
  const secret = (await page.getByRole('dialog').locator('code').textContent())!;
  await page.getByLabel('Étape 2/2').fill(totpCode(secret, Date.now()));
  // The code typed above outlives the failed attempt, so the second tap needs no new digits.
  await offline(page, () => tap(page, 'Vérifier & activer'));
  await tap(page, 'Vérifier & activer');
  const listed = page.getByRole('alertdialog').getByRole('listitem');
  await listed.first().waitFor();
  const lost = await listed.first().textContent();
  await page.reload(); // the phone has ended the app before they were written down
  await openSecurity(page);
  await listed.first().waitFor();
  // Codes shown before the reload are replaced, not repeated, so only the second list is worth
  // returning.
  expect(await listed.first().textContent()).not.toBe(lost);
  const codes = await listed.allTextContents();
  // Escape must leave the dialog open: the next tap needs its button.
  await page.keyboard.press('Escape'); // they are shown this once
  await tap(page, "J'ai sauvegardé");
  await page.getByText('✓ 2FA activé avec succès').waitFor();
  return { secret, codes };
}

it('asks for a code at each sign-in, lets a recovery code in once, and is set up anew', async () => {
  const page = await phone();
  await givePassword(page);
  await page.reload(); // nothing was kept: the password is due again
  await givePassword(page);
  await offline(page, () => page.getByLabel('Code à 6 chiffres').fill('000000'));
  // The zeros sent themselves offline and failed; the button sends the same digits again, this
  // time to get a refusal.
  await tap(page, 'Se connecter');
  await page.getByText('Code incorrect ou expiré.').waitFor();
  expect(await page.getByLabel('Code à 6 chiffres').inputValue()).toBe('');
  await giveCode(page, DEMO_FACTOR.secret);
  await openSecurity(page);
  await tap(page, 'Désactiver');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Désactiver' }).click();
  await page.getByText('2FA désactivé').waitFor();

  const first = await setUp(page);
  expect(first.codes).toHaveLength(8);
  await tap(page, 'Se déconnecter');
  await givePassword(page);
  await tap(page, "Je n'ai plus ce téléphone");
  const recovery = page.getByLabel('Code de récupération');
  await offline(page, async () => {
    // Any code of the set will do, in any order and in lower case. The offline attempt doesn't use
    // it up.
    await recovery.fill(first.codes[3]!.toLowerCase());
    await tap(page, 'Se connecter');
  });
  await tap(page, 'Se connecter');
  // Getting in with a recovery code switches the factor off, which is why setUp can run a second
  // time.
  await page.getByText('La double authentification est désactivée').waitFor();
  await tap(page, 'Fermer');

  await openSecurity(page);
  const second = await setUp(page);
  await tap(page, 'Se déconnecter');
  await givePassword(page);
  await tap(page, "Je n'ai plus ce téléphone");
  // This code was never spent, but it belongs to the first set, which enrolling again has made
  // void.
  await recovery.fill(first.codes[0]!);
  await tap(page, 'Se connecter');
  await page.getByText("Ce code n'est pas reconnu ou a déjà servi.").waitFor();
  await tap(page, 'Retour');
  await giveCode(page, second.secret);
  await page.getByRole('banner').waitFor();
});
