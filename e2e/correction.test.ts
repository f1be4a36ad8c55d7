/*
 * Takes works through a teacher's correction tool and on to the student's view, and compares the
 * two by the colours on the screen. The helpers lead to the tool, draw on a page by touch and send
 * the work back; marksOn then reduces a screenshot to the centres of its coloured dots. These
 * centres are fractions of the page, so pages shown at different sizes can be compared. A page has
 * to be in view before it is drawn on, and marks have to be saved before the app is closed.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { FIREFOX, type Place } from './firefox';
import { bar, phones, signIn, touch, troubleOnce } from './phone';

const phone = phones();

/** From the list of received works to the tool, over the review. */
async function openWork(page: Page, student = 'Sarah Collins', title = 'Au marché') {
  await bar(page).getByText('الواجبات').click();
  await page.getByRole('main').getByRole('searchbox').fill(student);
  await page.getByRole('main').getByText(student).click();
  await page.getByRole('main').getByRole('button', { name: title }).click();
  await openAgain(page);
  // The title becomes a pattern without escaping, which suits the titles used here: none has a
  // character with a meaning of its own in a regular expression.
  const tool = page.getByRole('dialog', { name: new RegExp(title) });
  // A string matches as a part of the name, so this fits a work of any length, yet not page 11,
  // where a second digit comes before the next word.
  const sheet = tool.getByRole('region', { name: 'صفحة 1 من' });
  // The tool counts as open once its first page has a picture. Whoever needs a later page has to
  // wait or scroll for it.
  await sheet.getByRole('img').waitFor();
  return { tool, sheet };
}

/**
 * Needs the review's dialog to be open, as it is after the tap on a title and again when the tool
 * above it has closed.
 */
const openAgain = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'فتح العمل' }).click();

/** The last look, and the way back to the student. */
async function sendBack(page: Page, tool: Locator, expected: string, remark = '') {
  await tool.getByRole('button', { name: 'إرسال' }).click();
  const sending = page.getByRole('dialog', { name: 'تصحيح وإعادة إرسال' });
  // The number of marks, and of pages where the caller names it, is checked before anything is
  // sent.
  await sending.getByText(expected).waitFor();
  // Filled even when the remark is empty, which clears whatever the field held.
  await sending.getByRole('textbox').fill(remark);
  await sending.getByRole('button', { name: 'تصحيح وإعادة إرسال' }).click();
  await sending.getByText('أُعيد التصحيح إلى الطالب.').waitFor();
  await sending.getByRole('button', { name: 'إغلاق' }).last().click();
  // The tool has to be gone from the document, or the next step of a test could still find the old
  // one.
  await tool.waitFor({ state: 'detached' });
}

/** A student's photos, each with its number. */
async function photos(page: Page, count: number) {
  // Drawn in the page, where there is a canvas. Only values that can be serialized come back from
  // it, hence base64.
  const pictures = await page.evaluate((all) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 300, height: 424 });
    const context = canvas.getContext('2d')!;
    context.font = '90px sans-serif';
    return Array.from({ length: all }, (_, i) => {
      // One canvas serves for all photos. Without a new white ground the numbers would pile up,
      // and what is never painted turns black in a JPEG.
      context.fillStyle = 'white';
      context.fillRect(0, 0, 300, 424);
      context.fillStyle = 'black';
      context.fillText(String(i + 1), 100, 100);
      // Base64 has no comma, so the part after the first one is the whole picture.
      return canvas.toDataURL('image/jpeg').split(',')[1]!;
    });
  }, count);
  return pictures.map((data, i) => ({
    name: `${i + 1}.jpg`,
    mimeType: 'image/jpeg',
    buffer: Buffer.from(data, 'base64'),
  }));
}

/** A finger on the page, in parts of its width. */
async function draw(page: Page, sheet: Locator, points: Place[]): Promise<void> {
  // The box is measured from the corner of the window, as it stands now. It has to be taken anew
  // after each scroll or turn.
  const box = (await sheet.getByRole('img').boundingBox())!;
  // Both x and y are multiplied by the width: on a page 300 wide and 424 high, [0.3, 0.8] lies at
  // 90 and 240, a little below the middle, and y may go beyond 1. The first point is given twice,
  // so that a single one, as for a check, still makes two steps of the finger.
  await touch(
    page,
    ...[points[0]!, ...points].map(([x, y]): Place[] => [[box.x + x * box.width, box.y + y * box.width]]),
  );
}

/** The middle of what is red, green and yellow on a page, in parts of its width and height. */
async function marksOn(sheet: Locator): Promise<number[]> {
  // Resolves once the picture can be painted; a screenshot taken earlier could show an empty page.
  await sheet.getByRole('img').evaluate((image: HTMLImageElement) => image.decode());
  // A list behind the work that is longer all at once would move the cut-out; one that stands at its top doesn't.
  await sheet.page().evaluate(() => scrollTo(0, 0));
  // A screenshot has everything painted at that place, so marks count whether they are in the
  // image or lie over it.
  const picture = (await sheet.getByRole('img').screenshot()).toString('base64');
  return sheet.page().evaluate(async (encoded) => {
    const bytes = Uint8Array.from(atob(encoded), (letter) => letter.charCodeAt(0));
    const bitmap = await createImageBitmap(new Blob([bytes]));
    const { width, height } = bitmap;
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(bitmap, 0, 0);
    const { data } = context.getImageData(0, 0, width, height);
    const colors = [0, 1, 2].map(() => ({ x: 0, y: 0, count: 0 }));
    for (let dot = 0; dot < width * height; dot += 1) {
      // Each dot has four bytes; the fourth, its opacity, is left out.
      const [red, green, blue] = data.subarray(4 * dot, 4 * dot + 3) as unknown as [number, number, number];
      // White, grey and black have no difference between their channels and give -1. A green of 0,
      // 160, 0 gives 1, and a pale yellow of 255, 255, 150 gives 2 by its 105 between green and
      // blue. Red is asked first: 200, 90, 20 would pass for yellow, too, but its 110 between red
      // and green decides.
      const color = red - green > 100 ? 0 : green - red > 60 ? 1 : green - blue > 35 ? 2 : -1;
      if (color < 0) continue;
      // The dots run row by row: in a picture 300 wide, dot 650 is in column 50 of row 2, both
      // counted from zero.
      colors[color]!.x += (dot % width) / width;
      colors[color]!.y += Math.floor(dot / width) / height;
      colors[color]!.count += 1;
    }
    // The order is red x and y, green x and y, yellow x and y, which the callers' slices rely on.
    // A colour without a dot gives 0 / 0, so NaN, and NaN is never less than the tolerance: a
    // colour that has vanished fails the comparison.
    return colors.flatMap(({ x, y, count }) => [x / count, y / count]);
  }, picture);
}

it('a teacher marks a work with a finger and in Arabic, loses the app in the middle, and sends; the student sees the same page', async () => {
  const first = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(first, 'prof2');
  let { tool, sheet } = await openWork(first);
  // This stroke uses the tool that is on when a work opens. With the check and the comment below
  // it makes the three marks that are expected at the sending.
  await draw(first, sheet, [
    [0.52, 0.71],
    [0.58, 0.7],
    [0.64, 0.71],
  ]);
  await tool.getByRole('button', { name: 'صحيح' }).click();
  await draw(first, sheet, [[0.3, 0.45]]);
  await tool.getByRole('button', { name: 'تعليق' }).click();
  await draw(first, sheet, [[0.3, 0.9]]);
  await first.keyboard.type('راجِع جمعَ التكسير');
  await tool.getByRole('button', { name: 'تم', exact: true }).click();
  await tool.getByRole('button', { name: /تدوير لليمين/ }).click();
  await tool.getByRole('button', { name: /تدوير لليمين/ }).click();
  // Two turns and one step back leave the page turned once, so the marks are also compared on a
  // turned page.
  await tool.getByRole('button', { name: 'تراجع' }).click();
  // Closing the page before this message could lose the last step.
  await tool.getByText('تم الحفظ').waitFor();

  // The phone ends the app.
  const page = await first.context().newPage();
  // The new page was opened in the same context before this one closes, so the session and the
  // stored marks are there and nobody signs in again.
  await first.close();
  await page.goto('/');
  ({ tool, sheet } = await openWork(page));
  await tool.getByText('تم الحفظ').waitFor();
  // Measured after the app has come back: the student's page is compared with the marks as they
  // were restored.
  const marked = await marksOn(sheet);

  // One request of the sending runs into trouble, yet sendBack taps only once and still waits for
  // the message of success.
  await troubleOnce(page, 'POST', '/rest/v1/document_corrections');
  await sendBack(page, tool, '3 ملاحظة', 'Bon travail.');

  const student = await phone();
  await signIn(student, 'adulte');
  await bar(student).getByText('Homework').click();
  await student
    .getByRole('listitem')
    .filter({ hasText: 'Au marché' })
    .getByRole('button', { name: /correction/ })
    .click();
  const read = student.getByRole('dialog', { name: /Au marché/ });
  await read.getByText('Bon travail.').waitFor();
  const received = await marksOn(read.getByRole('region'));
  received.forEach((place, i) => expect(Math.abs(place - marked[i]!)).toBeLessThan(0.02));
  // Who hears the page hears them after it, from top to bottom.
  const heard = read.getByRole('region').getByRole('listitem');
  // Reading all texts doesn't wait for them, so the second item is awaited first. The pen stroke
  // has no item in this list.
  await heard.nth(1).waitFor();
  expect(await heard.allTextContents()).toEqual(['Right ✓', 'راجِع جمعَ التكسير']);

  const isFull = () => student.evaluate(() => document.fullscreenElement !== null);
  await read.getByRole('button', { name: 'More' }).click();
  await read.getByRole('button', { name: 'Full screen' }).click();
  await expect.poll(isFull).toBe(true);
  // The app hears of it a moment later.
  await student.evaluate(() => new Promise((heard) => requestAnimationFrame(() => requestAnimationFrame(heard))));
  await student.keyboard.press('Escape'); // leaves the full screen, not the work
  await expect.poll(isFull).toBe(false);
  await read.getByText('Bon travail.').waitFor();
});

it('a work of thirty photos that opens without network waits for all of them, with the marks that were made before', async () => {
  const student = await phone();
  await signIn(student, 'eleve');
  await bar(student).getByText('Devoirs').click();
  await student.getByRole('button', { name: 'Prendre une photo du devoir' }).waitFor();
  await student.locator('input[type=file]').setInputFiles(await photos(student, 30));
  const handIn = student.getByRole('dialog', { name: 'Envoyer un devoir' });
  await handIn.getByText('Langue arabe').click();
  await handIn.getByRole('button', { name: 'Titre (facultatif)' }).click();
  await handIn.getByLabel('Titre (facultatif)').fill('Trente pages');
  await handIn.getByRole('button', { name: 'Envoyer le devoir' }).click();
  await student.getByText('(30 fichiers)').waitFor();

  const page = await phone();
  await signIn(page, 'prof2');
  const { tool } = await openWork(page, 'Adam Benali', 'Trente pages');
  const twelfth = tool.getByRole('region', { name: 'صفحة 12 من 30' });
  await tool.getByRole('button', { name: 'صحيح' }).click();
  // draw touches a place in the window, so the twelfth page has to be scrolled there first.
  await twelfth.scrollIntoViewIfNeeded();
  await draw(page, twelfth, [[0.3, 0.8]]);
  await tool.getByText('تم الحفظ').waitFor();
  // The page has a check and nothing else, so just the green pair is compared; the other colours
  // have no centre.
  const marked = (await marksOn(twelfth)).slice(2, 4);
  await tool.getByRole('button', { name: 'إغلاق' }).click();

  // Short of room, the phone has thrown away the photos that it had loaded. Firefox, cut off by its driver, doesn't look.
  if (!FIREFOX) await (await page.context().newCDPSession(page)).send('Network.clearBrowserCache');
  // Cut off before the work is opened again, so that none of the thirty photos can come.
  await page.context().setOffline(true);
  await openAgain(page);
  await tool.getByText('بقي تحميل 30 ملفًا').first().waitFor();
  expect(await tool.getByRole('button', { name: 'إرسال' }).isDisabled()).toBe(true);
  const photo = '/storage/v1/object/sign/homework-submissions';
  // Both troubles are set up before the network returns: one answer is an error of the server, the
  // other request breaks off. sendBack can tap only when its button is enabled, so the photos have
  // to arrive in spite of them.
  await troubleOnce(page, 'GET', photo, (route) => route.fulfill({ status: 503 }));
  await troubleOnce(page, 'GET', photo, (route) => route.abort());
  await page.context().setOffline(false);
  await sendBack(page, tool, '1 ملاحظة · 30 صفحة');

  await student
    .getByRole('listitem')
    .filter({ hasText: 'Trente pages' })
    .getByRole('button', { name: /correction/ })
    .click();
  const read = student.getByRole('region', { name: 'Page 12 sur' });
  await read.scrollIntoViewIfNeeded();
  const received = (await marksOn(read)).slice(2, 4);
  received.forEach((place, i) => expect(Math.abs(place - marked[i]!)).toBeLessThan(0.02));
});

it('a page that the student adds leaves the teacher’s pen alone, and waits for a correction of its own, which keeps the first one’s marks', async () => {
  const page = await phone();
  await signIn(page, 'prof2');
  const { tool, sheet } = await openWork(page, 'Adam Benali', 'Les animaux');
  await tool.getByRole('button', { name: 'تعليق' }).click();
  await draw(page, sheet, [[0.3, 0.5]]);
  // The comment stays open, half written. Its second part is typed further down without a new tap,
  // which works only if the student's new page has taken neither the focus nor the text.
  await page.keyboard.type('أحسنت');

  const student = await phone();
  await signIn(student, 'eleve');
  await bar(student).getByText('Devoirs').click();
  const row = student.getByRole('listitem').filter({ hasText: 'Les animaux' });
  await student.getByRole('button', { name: 'Voir plus' }).last().click();
  await row.getByRole('button', { name: 'Ajouter un fichier' }).click();
  await student.getByRole('button', { name: 'Prendre la photo' }).click();
  await student.getByRole('button', { name: 'Ajouter au devoir (1)' }).click();
  await student.getByRole('button', { name: 'Envoyer le devoir' }).click();
  await row.getByText('Envoyé', { exact: true }).waitFor();

  // The review below the tool has it already.
  await page.locator('[aria-label="واجب الطالب (2 ملف)"]').waitFor({ state: 'attached' });
  await page.keyboard.type(' يا آدم');
  await tool.getByRole('button', { name: 'تم', exact: true }).click();
  await tool.getByRole('button', { name: 'صحيح' }).click();
  await tool.getByRole('group', { name: 'الصفحات' }).press('Enter'); // a mark by keyboard
  // A comment and a check, but no pen stroke: the red pair is cut off.
  const marked = (await marksOn(sheet)).slice(2);
  // Two marks on one page: the page that was added while the tool was open isn't part of this
  // correction, so the student's row still says that the work is sent.
  await sendBack(page, tool, '2 ملاحظة · 1 صفحة');
  await row.getByRole('button', { name: /correction/ }).waitFor();
  await row.getByText('Envoyé', { exact: true }).waitFor();

  // That all files are there now corrects none of them.
  const work = page.getByRole('main').getByRole('button', { name: 'Les animaux' });
  await page.keyboard.press('Escape');
  await work.getByText('جديد').waitFor();
  await work.click();
  await page.getByRole('button', { name: 'استلمت جميع الملفات' }).click();
  await page.getByText('تم تأكيد الاستلام').waitFor();
  await row.getByText('Bien reçu', { exact: true }).waitFor();

  await openAgain(page);
  const second = tool.getByRole('region', { name: 'صفحة 2 من 2' });
  await second.scrollIntoViewIfNeeded();
  await draw(page, second, [[0.3, 0.1]]);
  // The two marks of the first correction and the new check make three.
  await sendBack(page, tool, '3 ملاحظة · 2 صفحة');
  await row.getByText('Corrigé', { exact: true }).waitFor();
  await row.getByRole('button', { name: /correction/ }).click();
  const received = (await marksOn(student.getByRole('region', { name: 'Page 1 sur 2' }))).slice(2);
  received.forEach((place, i) => expect(Math.abs(place - marked[i]!)).toBeLessThan(0.02));
});

it('a teacher who has the work open on a phone, too, is told that the tablet has sent it back, and may send again', async () => {
  const [mobile, tablet] = [await phone(), await phone({ viewport: { width: 1024, height: 768 } })];
  await signIn(mobile, 'prof2');
  const { tool, sheet } = await openWork(mobile);
  await draw(mobile, sheet, [[0.3, 0.5]]);
  await signIn(tablet, 'prof2');
  // The tablet counts no mark although the phone has just drawn one: unsent marks stay on the
  // device where they were made.
  await sendBack(tablet, (await openWork(tablet)).tool, '0 ملاحظة', 'من اللوح');

  await tool.getByRole('button', { name: 'إرسال' }).click();
  const sending = mobile.getByRole('dialog', { name: 'تصحيح وإعادة إرسال' });
  const send = sending.getByRole('button', { name: 'تصحيح وإعادة إرسال' });
  // This tap is answered with the news of the other correction. The same button, tapped again,
  // sends over it.
  await send.click();
  await sending.getByText('صُحّح هذا العمل في هذه الأثناء.').waitFor();
  await send.click();
  await sending.getByText('أُعيد التصحيح إلى الطالب.').waitFor();

  // Only the phone has the marks that the student sees.
  const elsewhere = (page: Page) => page.getByText('ملاحظاته ليست على هذا الجهاز');
  const borrowed = await phone();
  await signIn(borrowed, 'prof2');
  await openWork(borrowed);
  await elsewhere(borrowed).waitFor();
  await openAgain(tablet);
  await elsewhere(tablet).waitFor();
  await sending.getByRole('button', { name: 'إغلاق' }).last().click();
  await openAgain(mobile);
  await tool.getByText('تم الحفظ').waitFor();
  // Counting doesn't wait, so the line before makes sure that the tool has loaded its marks.
  expect(await elsewhere(mobile).count()).toBe(0);
});

it('a work that is open in two tabs of a browser has the marks of both', async () => {
  const first = await phone();
  await signIn(first, 'prof2');
  // A page of the same context shares its storage, which makes it a second tab and not a second
  // device.
  const second = await first.context().newPage();
  await second.goto('/');
  const works = [await openWork(first, 'Adam Benali', 'Dictée'), await openWork(second, 'Adam Benali', 'Dictée')];
  // Opens the sending dialog in each tab only to read the number of marks, and closes it without
  // sending.
  const seeMarks = async (expected: string) => {
    for (const { tool } of works) {
      await tool.getByRole('button', { name: 'إرسال' }).click();
      const sending = tool.page().getByRole('dialog', { name: 'تصحيح وإعادة إرسال' });
      await sending.getByText(expected).waitFor();
      await sending.getByRole('button', { name: 'إغلاق' }).first().click();
    }
  };
  for (const [i, { sheet }] of works.entries()) {
    // The first tab draws at 0.2 and the second at 0.4, so the strokes lie apart. After each, both
    // tabs must show the new number.
    const y = 0.2 + i / 5;
    await draw(sheet.page(), sheet, [
      [0.2, y],
      [0.6, y],
    ]);
    await seeMarks(`${i + 1} ملاحظة`);
  }
  const undo = works[0]!.tool.getByRole('button', { name: 'تراجع' });
  if (await undo.isEnabled()) await undo.click(); // what the other tab has drawn since stays
  await seeMarks('2 ملاحظة');

  // The first goes on while a third is still loading the work.
  const third = await first.context().newPage();
  await third.goto('/');
  let load = () => {};
  // The function given to a promise runs at once, so load is already the real one when it is
  // called below.
  const loaded = new Promise<void>((resolve) => (load = resolve));
  const asked = new Promise<void>((tell) => {
    void third.route('**/object/sign/homework-submissions/**', async (route) => {
      // Only the GET requests are held back; others, such as a preflight, go on. The first one
      // settles asked, and once loaded is settled later ones pass without waiting.
      if (route.request().method() === 'GET') {
        tell();
        await loaded;
      }
      await route.continue();
    });
  });
  // Not awaited here: openWork can't end while the photos are held, and load() would never be
  // reached.
  const opening = openWork(third, 'Adam Benali', 'Dictée');
  await asked;
  await draw(first, works[0]!.sheet, [
    [0.2, 0.6],
    [0.6, 0.6],
  ]);
  load();
  // From here on seeMarks asks the third tab, too, which must know the stroke drawn while it was
  // loading.
  works.push(await opening);
  await seeMarks('3 ملاحظة');
});
