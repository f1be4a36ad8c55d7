/*
 * Plays journeys in which the page shows something that has meanwhile changed on the backend: a
 * lesson rated from another phone, a testimonial rewritten elsewhere, or one that the office has
 * just published. Where two phones are used, both sign in to the same account and load the page
 * before either one writes, so the second acts on old data. The tests then check what the app
 * tells that second phone, and what remains afterwards.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { PASSWORD, phones, signIn } from './phone';

const phone = phones();

/**
 * Resolves once the event has been dispatched, not once the page is drawn, so callers wait for
 * something on the page next.
 */
const ouvrir = (page: Page, chemin: string) =>
  page.evaluate((detail) => window.dispatchEvent(new CustomEvent('appli:aller', { detail })), chemin);

it('reads the office’s news and rates a lesson, which another phone can’t do again', async () => {
  const [page, autre] = [await phone(), await phone()];
  await Promise.all([signIn(page, 'abonnee'), signIn(autre, 'abonnee')]);

  await ouvrir(page, '/my-info-messages');
  const lu = page.getByRole('button', { name: 'Message lu' });
  const refus = { status: 403, json: { message: 'Compte suspendu' } };
  // The refusal is served once; the second click on the same button therefore reaches the backend.
  await page.route('**/rest/v1/info_message_recipients?id=*', (route) => route.fulfill(refus), { times: 1 });
  await lu.click();
  await page.getByText('Compte suspendu').waitFor();
  await lu.click();
  await page.locator('summary', { hasText: 'Une sortie au marché' }).click(); // among those that were read
  await page.getByText('samedi à 10 h').waitFor();

  const noter = (telephone: Page) => telephone.getByRole('button', { name: /^Noter — Hamza Farouk/ });
  await Promise.all([page, autre].map((telephone) => ouvrir(telephone, '/my-ratings')));
  await Promise.all([page, autre].map((telephone) => noter(telephone).first().waitFor()));
  // With 3 buttons before, the one at index 2 disappears when 2 are left, so waiting for the last
  // index to go shows that the list got shorter.
  const avant = await noter(page).count();
  const donner = async (telephone: Page) => {
    await noter(telephone).first().click();
    await telephone.getByRole('dialog').waitFor();
    for (const critere of await telephone.getByRole('radio', { name: /4\/5$/ }).all()) await critere.check();
    await telephone.getByRole('button', { name: 'Envoyer' }).click();
  };
  await donner(page);
  await noter(page)
    .nth(avant - 1)
    .waitFor({ state: 'detached' });
  // The second phone still lists the lesson that was just rated, because it loaded its list
  // earlier.
  await donner(autre);
  await autre.getByText('Vous avez déjà noté ce cours.').waitFor();
  await autre.getByRole('button', { name: 'Annuler' }).click();
  await noter(autre)
    .nth(avant - 1)
    .waitFor({ state: 'detached' });
});

it('joins what two phones write in one testimonial, and shows what would be covered', async () => {
  const [page, autre] = [await phone(), await phone()];
  await Promise.all([signIn(page, 'dette'), signIn(autre, 'dette')]);
  const envoyer = (telephone: Page) => telephone.getByRole('button', { name: 'Mettre à jour' }).click();
  const texte = (telephone: Page) => telephone.getByLabel('Votre témoignage');
  await Promise.all([page, autre].map((telephone) => ouvrir(telephone, '/my-testimonial')));
  // The second phone must have its form before the first one saves, or it would start from the new
  // text and there would be nothing to join.
  await texte(autre).waitFor();
  await texte(page).fill('Mes enfants lisent enfin tout seuls.');
  await envoyer(page);
  await page.getByText('Merci pour votre témoignage.').waitFor();

  await autre.getByLabel('Ville / Pays').fill('Lyon');
  await texte(autre).fill('Des professeurs patients et sérieux.');
  await envoyer(autre);
  // The first sending shows the text saved by the other phone instead of replacing it. What was
  // typed here stays in the field, and sending again goes through.
  await autre.getByText('« Mes enfants lisent enfin tout seuls. »').waitFor();
  expect(await texte(autre).inputValue()).toBe('Des professeurs patients et sérieux.');
  await envoyer(autre);
  await autre.getByText('Merci pour votre témoignage.').waitFor();

  await ouvrir(page, '/my-ratings');
  await ouvrir(page, '/my-testimonial');
  // The first phone never typed a town, so Lyon can come only from what the second one saved.
  await expect.poll(() => page.getByLabel('Ville / Pays').inputValue()).toBe('Lyon');
});

it('says that the office has published the testimonial that one wants to delete', async () => {
  const page = await phone();
  await signIn(page, 'dette');
  await ouvrir(page, '/my-testimonial');
  // The page must have read the testimonial as pending before the office approves it; otherwise
  // the delete button might not be offered.
  await page.getByText('En attente de validation').waitFor();

  const login = { email: 'admin@nuvrel.test', password: PASSWORD };
  const session = await page.request.post('/auth/v1/token?grant_type=password', { data: login });
  const { access_token } = (await session.json()) as { access_token: string };
  // The filter picks the rows by author name, so each testimonial under that name would be
  // approved.
  const approuve = await page.request.patch('/rest/v1/student_testimonials?author_name=eq.Karim', {
    headers: { authorization: `Bearer ${access_token}` },
    data: { status: 'approved' },
  });
  expect(approuve.ok()).toBe(true);

  await page.getByRole('button', { name: 'Supprimer' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Supprimer' }).click();
  await page.getByText('Ce témoignage est publié').waitFor();
  await page.getByText('Publié sur le site').waitFor();
  expect(await page.getByLabel('Nom affiché').isDisabled()).toBe(true);
});
