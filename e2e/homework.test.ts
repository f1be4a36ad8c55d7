import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

const phone = phones();

it('hands in three photographed pages once, on a slow line, though the app is ended and an answer gets lost', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  const photograph = async () => {
    await bar(page).getByText('Devoirs').click();
    await page.getByRole('button', { name: 'Prendre une photo du devoir' }).click();
  };
  await photograph();
  const camera = page.getByRole('dialog', { name: 'Photographier votre devoir' });
  await camera.getByRole('button', { name: 'Prendre la photo' }).click();
  for (const taken of [1, 2, 3]) {
    await camera.getByRole('button', { name: `Ajouter au devoir (${taken})` }).waitFor();
    await camera.getByRole('button', { name: 'Photo suivante' }).click();
  }
  await camera.getByRole('button', { name: 'Retirer : Page 4' }).click();
  await camera.getByRole('button', { name: 'Ajouter au devoir (3)' }).click();

  await page.getByRole('button', { name: 'Page 3', exact: true }).waitFor();
  const sheet = page.getByRole('dialog', { name: 'Envoyer un devoir' });
  const send = sheet.getByRole('button', { name: 'Envoyer le devoir' });
  await sheet.getByText("Choisis d'abord une matière.").waitFor();
  await sheet.getByText('Langue arabe').click();
  await sheet.getByRole('button', { name: 'Titre (facultatif)' }).click();
  await sheet.getByLabel('Titre (facultatif)').fill('Les saisons');

  await page.reload(); // the phone has ended the app
  await photograph();
  await camera.getByRole('button', { name: 'Fermer' }).click();
  await sheet.getByText('Rattaché au dernier cours :').waitFor();

  await page.context().setOffline(true);
  await send.click();
  await sheet.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
  const line = await page.context().newCDPSession(page);
  const throughput = 1_000_000 / 8;
  const slow = { latency: 100, downloadThroughput: throughput, uploadThroughput: throughput };
  await line.send('Network.emulateNetworkConditions', { offline: false, ...slow });
  const lost = { match: 'POST /rest/v1/book_homework_submissions', drop: 'after' };
  await page.request.put('/local/faults', { data: lost });
  const sent: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'PUT') sent.push(new URL(request.url()).pathname.split('/').pop()!);
  });
  await send.dblclick();
  await page.getByText('Devoir envoyé à ton professeur ✅ (3 fichiers)').waitFor();

  const row = page.getByRole('listitem').filter({ hasText: 'Les saisons' });
  await row.getByText('Les saisons').click();
  const files = await row
    .getByRole('link')
    .evaluateAll((links) => links.map((link) => (link as HTMLAnchorElement).href));
  expect(files.map((file) => new URL(file).pathname.split('/').pop())).toEqual(sent);
  expect([await row.count(), sent.length]).toEqual([1, 3]);

  const teacher = await phone();
  await signIn(teacher, 'prof2');
  await bar(teacher).getByRole('button').nth(3).click();
  const told = teacher.getByText('Les saisons');
  await told.first().waitFor();
  expect(await told.count()).toBe(1);
});
