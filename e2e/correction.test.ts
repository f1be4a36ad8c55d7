import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

const phone = phones();

/** From the list of received works to the tool, over the review. */
async function openWork(page: Page): Promise<{ tool: Locator; sheet: Locator }> {
  await bar(page).getByText('الواجبات').click();
  await page.getByRole('main').getByRole('searchbox').fill('sarah');
  await page.getByRole('main').getByText('Sarah Collins').click();
  await page.getByRole('main').getByRole('button', { name: 'Au marché' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'فتح العمل' }).click();
  const tool = page.getByRole('dialog', { name: /Au marché/ });
  const sheet = tool.getByRole('region', { name: 'صفحة 1 من 1' });
  await sheet.getByRole('img').waitFor();
  return { tool, sheet };
}

/** A finger on the page, in parts of its width. */
async function draw(page: Page, sheet: Locator, points: [x: number, y: number][]): Promise<void> {
  const box = (await sheet.getByRole('img').boundingBox())!;
  const devtools = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at?: [number, number]) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: at ? [{ x: box.x + at[0] * box.width, y: box.y + at[1] * box.width }] : [],
    });
  await touch('touchStart', points[0]);
  for (const point of points) await touch('touchMove', point);
  await touch('touchEnd');
  await devtools.detach();
}

/** The middle of what is red, green and yellow on a page, in parts of its width and height. */
async function marksOn(sheet: Locator): Promise<number[]> {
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
      const [red, green, blue] = data.subarray(4 * dot, 4 * dot + 3) as unknown as [number, number, number];
      const color = red - green > 100 ? 0 : green - red > 60 ? 1 : green - blue > 35 ? 2 : -1;
      if (color < 0) continue;
      colors[color]!.x += (dot % width) / width;
      colors[color]!.y += Math.floor(dot / width) / height;
      colors[color]!.count += 1;
    }
    return colors.flatMap(({ x, y, count }) => [x / count, y / count]);
  }, picture);
}

it('a teacher marks a work with a finger and in Arabic, loses the app in the middle, and sends; the student sees the same page', async () => {
  const first = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(first, 'prof2');
  let { tool, sheet } = await openWork(first);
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
  await tool.getByRole('button', { name: 'تراجع' }).click();
  await tool.getByText('تم الحفظ').waitFor();

  // The phone ends the app.
  const page = await first.context().newPage();
  await first.close();
  await page.goto('/');
  ({ tool, sheet } = await openWork(page));
  await tool.getByText('تم الحفظ').waitFor();
  const marked = await marksOn(sheet);

  await tool.getByRole('button', { name: 'إرسال' }).click();
  const sending = page.getByRole('dialog', { name: 'تصحيح وإعادة إرسال' });
  await sending.getByText('3 ملاحظة').waitFor();
  await sending.getByRole('textbox').fill('Bon travail.');
  await page.request.put('/local/faults', { data: { match: 'POST /rest/v1/document_corrections', drop: 'after' } });
  await sending.getByRole('button', { name: 'تصحيح وإعادة إرسال' }).click();
  await sending.getByText('أُعيد التصحيح إلى الطالب.').waitFor();
  await sending.getByRole('button', { name: 'إغلاق' }).last().click();
  await tool.waitFor({ state: 'detached' });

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

  const isFull = () => student.evaluate(() => document.fullscreenElement !== null);
  await read.getByRole('button', { name: 'More' }).click();
  await read.getByRole('button', { name: 'Full screen' }).click();
  await expect.poll(isFull).toBe(true);
  await student.keyboard.press('Escape'); // leaves the full screen, not the work
  await expect.poll(isFull).toBe(false);
  await read.getByText('Bon travail.').waitFor();
}, 120_000);
