/*
 * Hands in homework under the conditions of real phones: a slow or missing line, an app that is
 * ended, very large pictures and full storage. The tests go through the app's own camera or its
 * file field, then look at what was stored, as the student and in one case also as the teacher.
 * Between choosing and sending, the pages live on the device, which is why they can survive a
 * reload and why a lack of room matters.
 */
import { expect, it } from 'vitest';
import { bar, phones, signIn, slowLine, troubleOnce } from './phone';

const phone = phones();

it('hands in three photographed pages once, on a slow line, though the app is ended and an answer gets lost', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  // Keeps the list of homeworks waiting until the camera button has been pressed, which proves
  // that the button doesn't depend on it.
  let listComes = () => {};
  const list = new Promise<void>((come) => (listComes = come));
  await page.route(/\/v1\/book_homeworks\?/, (route) => list.then(() => route.fallback()));
  await bar(page).getByText('Devoirs').click();
  await page.getByRole('button', { name: 'Prendre une photo du devoir' }).click(); // it waits for no list
  listComes();
  const camera = page.getByRole('dialog', { name: 'Photographier votre devoir' });
  await camera.getByRole('button', { name: 'Prendre la photo' }).click();
  // The counter is awaited before each further photo, so no click falls while a picture is still
  // being taken. The last round leaves a fourth page, which is removed again to get back to 3.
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
  await bar(page).getByText('Devoirs').click();
  await page.getByRole('button', { name: 'Pages pas encore envoyées : continuer' }).click();
  // Subject and title aren't entered again after the reload; the row found later under that title
  // shows that it was kept.
  await sheet.getByText('Rattaché au dernier cours :').waitFor();

  await page.context().setOffline(true);
  await send.click();
  await sheet.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
  const setLine = await slowLine(page);
  await setLine('slow');
  await troubleOnce(page, 'POST', '/rest/v1/book_homework_submissions');
  const sent: string[] = [];
  page.on('request', (request) => {
    // Notes the last part of the path of each file uploaded, in the order of sending.
    if (request.method() === 'PUT') sent.push(new URL(request.url()).pathname.split('/').pop()!);
  });
  await send.dblclick();
  await page.getByText('Devoir envoyé à ton professeur ✅ (3 fichiers)').waitFor();

  const row = page.getByRole('listitem').filter({ hasText: 'Les saisons' });
  await row.getByText('Les saisons').click();
  const files = () =>
    row
      .getByRole('link')
      .evaluateAll((links) => links.map((link) => new URL((link as HTMLAnchorElement).href).pathname.split('/').pop()));
  // The links must show the same files in the same order. A page uploaded twice, after the double
  // click or the lost answer, would make the list of uploads longer than 3.
  await expect.poll(files).toEqual(sent);
  expect([await row.count(), sent.length]).toEqual([1, 3]);

  const teacher = await phone();
  await signIn(teacher, 'prof2');
  await bar(teacher).getByRole('button').nth(3).click();
  const told = teacher.getByText('Les saisons');
  await told.first().waitFor();
  // The teacher too must see the homework once, although the student's request was made under
  // trouble.
  expect(await told.count()).toBe(1);
});

it('sends photos and a long screenshot from the gallery light enough for a dear line, and large enough to read', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await bar(page).getByText('Devoirs').click();
  const chosen = await page.getByLabel('Joindre ton devoir').evaluate(async (field: HTMLInputElement) => {
    // 750,000 values make 500 by 375 pixels of four bytes each. Random noise compresses badly, so
    // the pictures drawn from it become heavy files.
    const grain = new ImageData(
      Uint8ClampedArray.from({ length: 750_000 }, () => 255 * Math.random()),
      500,
    );
    const gallery = new DataTransfer();
    for (const [width, height] of [
      [4000, 3000],
      [1200, 5000],
    ] as const) {
      const paper = new OffscreenCanvas(width, height);
      paper.getContext('2d')!.drawImage(await createImageBitmap(grain), 0, 0, width, height);
      const jpeg = await paper.convertToBlob({ type: 'image/jpeg', quality: 1 });
      gallery.items.add(new File([jpeg], `IMG_${width}.jpg`, { type: jpeg.type }));
    }
    field.files = gallery.files;
    // Setting the files from a script fires no event, so the change is announced by hand; it
    // bubbles because React listens further up the document.
    field.dispatchEvent(new Event('change', { bubbles: true }));
    return Array.from(gallery.files, ({ size }) => size);
  });
  // Makes sure that the pictures start out heavy, without which the size limit below would prove
  // nothing.
  expect(Math.min(...chosen)).toBeGreaterThan(2e6);
  const sheet = page.getByRole('dialog', { name: 'Envoyer un devoir' });
  await sheet.getByText('Langue arabe').click();
  await sheet.getByRole('button', { name: 'Envoyer le devoir' }).click();
  await page.getByText('Devoir envoyé à ton professeur ✅ (2 fichiers)').waitFor();

  await page.getByRole('listitem').filter({ hasText: 'Devoir — Langue arabe' }).first().click();
  // The photo goes from 4000 to 2000 across. The screenshot goes from 1200 to 1000: bringing its
  // height of 5000 down to 2000 would leave it 480 across, too narrow to read.
  for (const [i, across] of [2000, 1000].entries()) {
    const file = page.getByRole('link', { name: `Fichier ${i + 1}` }).first();
    // The link gets its signed address some time after the row opens, and fetching before that
    // would read something else.
    await expect.poll(() => file.getAttribute('href')).toContain('/sign/');
    const [bytes, width] = await file.evaluate(async (link) => {
      const stored = await (await fetch((link as HTMLAnchorElement).href)).blob();
      return [stored.size, (await createImageBitmap(stored)).width];
    });
    expect(width).toBe(across);
    expect(bytes).toBeLessThan(1.5 * 1024 * 1024);
  }
});

it('keeps photos on a full phone as soon as there is room again', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await bar(page).getByText('Devoirs').click();
  const attach = page.getByLabel('Joindre ton devoir');
  await attach.waitFor({ state: 'attached' });
  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    // Makes every write to the browser's database fail as on a full device. The original is kept
    // inside the page, so the test brings it back by an event.
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('no room', 'QuotaExceededError');
    };
    window.addEventListener('room-again', () => (IDBObjectStore.prototype.put = put));
  });
  await attach.setInputFiles({ name: 'page.png', mimeType: 'image/png', buffer: Buffer.from('page') });
  const sheet = page.getByRole('dialog', { name: 'Envoyer un devoir' });
  const question = page.getByRole('alertdialog', { name: 'Supprimer ces pages ?' });
  await sheet.getByText("Il n'y a plus de place sur cet appareil").waitFor();
  await sheet.getByRole('button', { name: 'Fermer' }).click();
  // Closing now would lose the page that couldn't be stored, so the app asks first; going back
  // keeps it in the sheet.
  await question.getByRole('button', { name: 'Retour' }).click();
  await page.evaluate(() => window.dispatchEvent(new Event('room-again')));
  await sheet.getByRole('button', { name: 'Fermer' }).click();
  // Once there is room, closing asks nothing, and the button's count of one page shows that it was
  // stored after all.
  await page.getByRole('button', { name: 'Pages pas encore envoyées : continuer (1 page)' }).waitFor();
});
