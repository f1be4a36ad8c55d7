/*
 * Reads books in the app's own reader and judges the result by the pixels drawn, since a scanned
 * page has no text to look for. The first test carries one book through failure, paging, zoom,
 * reopening, a new edition and loss of network, in that order, because the later steps rely on
 * what the earlier ones left on the phone. The others cover a request that never gets an answer,
 * and a read mark that shows before the server agrees. `ink` is the common measure of a drawn page
 * in the first test.
 */
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { FIREFOX } from './firefox';
import { PASSWORD, phones, signIn } from './phone';

const phone = phones();

/** The share of a drawn page that is ink. */
function ink(page: Locator): Promise<number> {
  // evaluate waits for the canvas to be there, but not for anything further to be drawn on it.
  return page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    // Four values make a pixel, and i % 4 === 0 picks its red one; below 128 counts as dark. With
    // 100 pixels there are 400 values, and 2 dark pixels give 2 / 100 = 0.02.
    return data.filter((value, i) => i % 4 === 0 && value < 128).length / (data.length / 4);
  });
}

it('reads a scanned book from end to end, after a failure and without network', async () => {
  const page = await phone({ locale: 'en-GB' });
  await signIn(page, 'adulte');
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-books' })));
  const read = page.getByRole('button', { name: /^Read / });
  const book = page.getByRole('dialog', { name: 'Al-Ajroumiyya' });
  // exact matters: "page 6" would otherwise also match "page 60".
  const sheet = (number: number) => book.getByLabel(`Al-Ajroumiyya — page ${number}`, { exact: true });

  const files = '**/book-files/**';
  await page.route(files, (route) => route.fulfill({ status: 404 }));
  await read.click();
  await book.getByText('This document cannot be displayed').waitFor();
  expect(await book.getByRole('link', { name: 'New tab' }).last().getAttribute('href')).toMatch(/ajroumiya\.pdf$/);
  await page.unroute(files);
  await book.getByRole('button', { name: 'Try again' }).click();
  expect(await ink(sheet(1))).toBeGreaterThan(0.01);

  // The book has 60 pages, so 99 must end at the last one, and the field must say 60 rather than
  // what was typed.
  await book.getByLabel('Aller à la page').fill('99');
  await page.keyboard.press('Enter');
  expect(await ink(sheet(60))).toBeGreaterThan(0.01);
  expect(await book.getByLabel('Aller à la page').inputValue()).toBe('60');
  // Who hears the book goes on from there, by keys, too.
  const readFrom = () => page.evaluate(() => document.activeElement!.textContent);
  expect(await readFrom()).toBe('Page 60');
  await page.keyboard.press('PageUp');
  expect(await readFrom()).toBe('Page 59');
  await page.keyboard.press('PageDown');
  // Of 60 pages fewer than 7 may keep a canvas at a time, which bounds the memory a long book
  // takes. Those left behind are given up a little later, hence the polling.
  await expect.poll(() => book.locator('canvas').count()).toBeLessThan(7);

  const upright = (await sheet(60).boundingBox())!;
  await book.getByRole('button', { name: 'Zoom plus' }).click();
  // A precision of -1 allows a difference of less than 5 pixels: for a width of 300, anything
  // between 355 and 365 passes.
  expect((await sheet(60).boundingBox())!.width).toBeCloseTo(upright.width * 1.2, -1);
  await book.getByRole('button', { name: 'Tourner' }).click();
  await book.getByRole('button', { name: 'Tourner le document à droite' }).click();
  const turned = (await sheet(60).boundingBox())!;
  // An upright page is higher than wide, so a quarter turn shows as the opposite.
  expect(turned.width).toBeGreaterThan(turned.height);
  await page.keyboard.press('Escape');
  await book.waitFor({ state: 'detached' });

  // Looked at, requests pass the browser's own cache by, as those for large books do on a phone.
  const asked: string[] = [];
  // The server now fails on each request, so a page that still appears must come from what the
  // phone kept at the first reading.
  await page.route(files, (route) => {
    asked.push(route.request().method());
    return route.fulfill({ status: 503 });
  });
  await read.click();
  expect(await ink(sheet(1))).toBeGreaterThan(0.01);
  // One HEAD and no GET: the app asks whether the book has changed, and on a 503 goes on with its
  // own copy.
  expect(asked).toEqual(['HEAD']);
  await page.unroute(files);
  await page.keyboard.press('Escape');
  await book.waitFor({ state: 'detached' });

  // The office puts another edition in its place: that one is read from then on, also without network.
  const stored = '/storage/v1/object/public/book-files';
  const edition = await (await page.request.get(`${stored}/mots-2.pdf`)).body();
  // This token is the office's and goes into the header of the PUT alone; the page stays signed in
  // as the reader.
  const { access_token } = await (
    await page.request.post('/auth/v1/token?grant_type=password', {
      data: { email: 'agent@nuvrel.test', password: PASSWORD },
    })
  ).json();
  await page.request.put(`${stored.replace('/public', '')}/ajroumiya.pdf`, {
    headers: { authorization: `Bearer ${access_token}`, 'content-type': 'application/pdf' },
    data: edition,
  });
  // Opens the book, counts its pages and closes it again. The closing is part of the work, as the
  // polling below calls this repeatedly and each call has to find the "Read" button free.
  const pages = async () => {
    await read.click();
    expect(await ink(sheet(1))).toBeGreaterThan(0.001);
    const count = await book.getByLabel(/ — page \d+$/).count();
    await page.keyboard.press('Escape');
    await book.waitFor({ state: 'detached' });
    return count;
  };
  await expect.poll(pages).toBeLessThan(60); // a busy machine may answer too late which edition is the newest
  if (FIREFOX) return; // cut off by its driver, it doesn't look for the reader's code where it has it
  await page.context().setOffline(true);
  expect(await pages()).toBeLessThan(60);
});

it('waits seconds, not for ever, for a book on a line that has died', async () => {
  const page = await phone();
  // The clock is replaced before signing in, so that timers the app starts later obey it.
  await page.clock.install();
  await signIn(page, 'eleve');
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-books' })));
  const files = '**/book-files/**';
  await page.route(files, () => {});
  // GET is named because the reader may also send a HEAD, which isn't the loading of the book.
  const asked = page.waitForRequest((request) => request.method() === 'GET' && request.url().includes('/book-files/'));
  await page
    .getByRole('button', { name: /^Lire / })
    .first()
    .click();
  await asked;
  // The time is moved only once the request is out; done earlier, it wouldn't count towards a wait
  // that hadn't begun.
  await page.clock.fastForward(21_000);
  const book = page.getByRole('dialog');
  await book.getByText("Impossible d'afficher ce document").waitFor();
  await page.unroute(files);
  await book.getByRole('button', { name: 'Réessayer' }).click();
  await book.locator('canvas').first().waitFor();
});

it('marks a child’s book as read at once, and takes the mark back when it is refused', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-books' })));
  const book = page.getByRole('listitem').filter({ hasText: 'les règles' });
  const count = page.getByRole('definition').nth(1);
  const marks = '**/rest/v1/book_assignments?id=*';
  let refuse = () => {};
  const refused = new Promise<void>((answer) => (refuse = answer));
  // The refusal is held until refuse() is called, which leaves time to see the mark that the app
  // sets in advance.
  await page.route(marks, async (route) => {
    await refused;
    await route.fulfill({ status: 403, json: { code: '42501', message: 'permission denied' } });
  });
  await book.getByRole('button', { name: 'Marquer comme lu' }).click();
  await book.getByRole('button', { name: 'Marquer non lu' }).waitFor();
  // The count has to follow the button both ways: 2 while the answer is open, back to 1 after the
  // 403.
  expect(await count.textContent()).toBe('2');
  refuse();
  await book.getByRole('button', { name: 'Marquer comme lu' }).waitFor();
  expect(await count.textContent()).toBe('1');

  await page.unroute(marks);
  // Awaited from before the tap; this time the server itself must accept the mark, not only the
  // screen.
  const saved = page.waitForResponse((response) => response.request().method() === 'PATCH');
  await book.getByRole('button', { name: 'Marquer comme lu' }).click();
  expect((await saved).ok()).toBe(true);
  await expect.poll(() => count.textContent()).toBe('2'); // the list may still be read again after the refusal

  // Its words are there for who hears the page.
  await book.getByRole('button', { name: /^Lire / }).click();
  await page
    .getByRole('group', { name: /page 1$/ })
    .getByText('Leçon 1', { exact: true })
    .waitFor();
});
