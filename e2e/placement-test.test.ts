/*
 * Walks a parent whose phone keeps London time through two jobs on one page: handing in a child's
 * test, then booking a lesson time. Each step builds on the last, as the files and message chosen
 * first must outlive a reload, a send without network, a refused upload and lost answers. Routes
 * on the page make the trouble, and the bodies of the requests show what the app really sends.
 */
import { expect, it } from 'vitest';
import { FIREFOX } from './firefox';
import { phones, signIn, troubleOnce } from './phone';

const phone = phones();

it('lets a parent abroad hand in the pages of a child’s test and book a lesson time again, losing nothing', async ({
  skip,
}) => {
  skip(!!FIREFOX, 'its driver doesn’t say what a request carries');
  const page = await phone({ timezoneId: 'Europe/London' });
  await signIn(page, 'parent.eleve');
  await page.getByRole('button', { name: 'Mon espace' }).click();
  await page.getByText('Autres pages').click();
  const test = page.getByRole('link', { name: "Mon test d'évaluation" });
  await test.click();
  const form = page.locator('section', { has: page.getByRole('heading', { name: "Votre examen d'évaluation" }) });
  await form.last().getByText('Ilyes Amrani').waitFor(); // not the father’s, whose space it is
  const pages = ['page 1.jpg', 'page 2.jpg'];
  const files = pages.map((name) => ({ name, mimeType: 'image/jpeg', buffer: Buffer.from(name) }));
  await page.locator('input[type=file]').setInputFiles(files);
  await page.getByRole('button', { name: 'Message (facultatif)' }).click();
  await page.getByLabel('Message (facultatif)').fill('Bonjour');
  await page.getByText('2 fichier(s) prêt(s)').waitFor();
  await page.goto('/'); // the phone has ended the app
  await page.getByRole('button', { name: 'Mon espace' }).click();
  await test.click();
  await page.getByText('2 fichier(s) prêt(s)').waitFor();

  const send = page.getByRole('button', { name: 'Envoyer mon examen au bureau' });
  await page.context().setOffline(true);
  await send.click();
  await page.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
  // Only the second file is refused. Each file's bytes are its own name, so "page 2" is found in
  // the body of that upload, and "page 1.jpg" goes through.
  await page.route('**/api/homework/upload', (route) =>
    route.request().postData()?.includes('page 2') ? route.fulfill({ status: 400, json: {} }) : route.continue(),
  );
  await send.click();
  await page.getByText("Échec de l'envoi de « page 2.jpg ».").waitFor();
  await page.unroute('**/api/homework/upload');
  // Two handlers, each good for one loss. The one added last runs first, and once used it falls
  // back to the other, so two POSTs reach the backend and lose their answers, and a third would
  // get through.
  for (let lost = 0; lost < 2; lost++) await troubleOnce(page, 'POST', '/api/inscription/eval-submission');
  // Listening starts before the tap, or a quick request could be missed.
  const handedIn = page.waitForRequest((request) => request.method() === 'POST' && /eval-sub/.test(request.url()));
  await send.dblclick();
  expect((await handedIn).postDataJSON()).toMatchObject({ message: 'Bonjour' });
  await page.getByText('Le bureau a bien reçu votre test (2 fichiers).').waitFor();

  await page.getByRole('button', { name: 'Choisir mon créneau' }).click();
  const dialog = page.getByRole('dialog', { name: 'Choisir mon créneau' });
  await dialog.getByText('Mercredi 08:00 → 09:00').waitFor(); // nine o'clock in Paris
  await dialog.getByRole('tab', { name: 'Dim' }).click();
  const time = dialog.getByRole('tabpanel').getByRole('button').last();
  const [hour] = (await time.textContent())!.split(':');
  await time.click();
  const booked = page.waitForRequest((request) => request.method() === 'POST' && /reclaim/.test(request.url()));
  await dialog.getByRole('button', { name: 'Réserver ce créneau' }).click();
  // London is an hour behind Paris, and the request must carry Paris time: a button reading 18:00
  // has to be sent as start_hour 19. Sunday is day 0.
  expect((await booked).postDataJSON()).toMatchObject({ slots: [{ day_of_week: 0, start_hour: Number(hour) + 1 }] });
  await page.getByText('Nouveau créneau réservé').waitFor();
  await dialog.waitFor({ state: 'detached' });
});
