/*
 * Follows a parent who reports a late teacher for a child's past lesson, from the menu of requests
 * to the text that reaches the office. The network is cut for the first attempt, and the second is
 * a double click, so the test shows both that a failure can be retried and that one report
 * results. A reload with the data requests left hanging then checks that the lesson is still
 * marked as reported.
 */
import { expect, it } from 'vitest';
import { phones, signIn, toldOffice } from './phone';

const phone = phones();

it('lets a parent report a lesson in the name of the child, once, and has the way there at the next start', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  const request = page.getByRole('button', { name: 'Faire une démarche' });
  await request.click();
  await page.getByRole('button', { name: /Langue arabe · NVR-1088/ }).click();
  await page.getByRole('button', { name: 'Demander un arrêt ou une pause' }).click();
  await page.getByRole('button', { name: 'Pause ou arrêt ?' }).click();
  const difference = page.getByRole('heading', { name: 'Pause ou arrêt : quelle différence ?' });
  await difference.waitFor();
  await page.keyboard.press('Escape'); // one step back each time, not out
  await difference.waitFor({ state: 'detached' });
  await page.getByRole('heading', { name: 'Pause (temporaire) ou arrêt (définitif)' }).waitFor();
  await page.keyboard.press('Escape');

  const report = page.getByRole('button', { name: 'Signaler un problème sur un cours passé' });
  const dialog = page.getByRole('dialog', { name: 'Signaler un problème sur un cours passé' });
  await report.click();
  await dialog.getByRole('button', { name: /Cours du/ }).click();
  await dialog.getByText('Professeur en retard').click();
  // Arabic-Indic digits for 20; the office must read them as "20 min" in the text checked below.
  await dialog.getByLabel('Retard (minutes)').fill('٢٠');
  await dialog.getByLabel('Commentaire').fill('Sans prévenir');

  const send = dialog.getByRole('button', { name: 'Envoyer le signalement' });
  await page.context().setOffline(true);
  await send.click();
  await dialog.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
  // Both clicks fall on the same button, yet the list polled below must hold a single report.
  await send.dblclick();
  await dialog.getByText('Signalement envoyé au bureau.').waitFor();
  await page.getByRole('dialog').first().waitFor({ state: 'detached' });
  // Keeps only reports with this test's own comment, so other messages to the office don't disturb
  // the comparison.
  const told = async () =>
    (await toldOffice()).flatMap(({ details }) => (details?.includes('Sans prévenir') ? [details] : []));
  await expect.poll(told).toEqual(['Retard professeur (20 min) – Sans prévenir']);

  await page.route('**/rest/v1/**', () => {}); // the backend lets the app wait
  await page.reload();
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  await request.click();
  await page.getByRole('button', { name: /Langue arabe · NVR-1088/ }).click();
  await report.click();
  await dialog.getByRole('button', { name: /Cours du/ }).click();
  // The reads from that path never finish, so the mark has to show without their answer.
  await dialog.getByText('Professeur en retard (déjà signalé)').waitFor();
});
