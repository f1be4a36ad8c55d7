import type { Browser, Page } from 'playwright-core';
import { signIn } from '../e2e/phone';
import { asOnAPhone } from './phone';

const BOOK = 'Programme Nuvrel — Niveau 2, livre principal';

interface Reading {
  /** From the tap to the first page, with the file in the browser's cache. */
  ms: number;
  /** The longest time in which the middle of the window was blank while a thumb went through the book. */
  blankMs: number;
  /** The most pages that were drawn at once. */
  canvases: number;
}

/** A student reads a book of 200 pages. */
export async function longBook(browser: Browser, address: string): Promise<Reading> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    locale: 'fr-FR',
  });
  const page = await context.newPage();
  await page.goto(address);
  await signIn(page, 'eleve');
  await openBook(page);
  await page.reload();
  await page.getByRole('banner').waitFor();
  await asOnAPhone(page);
  const ms = await openBook(page);
  const reading = await page.evaluate(async () => {
    const area = document.querySelector('dialog [role=region] > div')!;
    const { left, top, width, height } = area.getBoundingClientRect();
    let [blankMs, canvases, seen] = [0, 0, performance.now()];
    for (let frame = 0; frame < 240; frame += 1) {
      area.scrollTop += 40;
      await new Promise(requestAnimationFrame);
      const middle = document.elementFromPoint(left + width / 2, top + height / 2)!;
      if (middle.matches('[role=img]')) blankMs = Math.max(blankMs, performance.now() - seen);
      else seen = performance.now();
      canvases = Math.max(canvases, area.querySelectorAll('canvas').length);
    }
    return { blankMs, canvases };
  });
  await context.close();
  return { ms, ...reading };
}

async function openBook(page: Page): Promise<number> {
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-books' })));
  const read = page.getByRole('listitem').filter({ hasText: BOOK }).getByRole('button', { name: 'Lire' });
  await read.waitFor();
  await page.waitForTimeout(1000);
  return read.evaluate(async (button: HTMLElement) => {
    const start = performance.now();
    button.click();
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector('dialog canvas'));
    await new Promise((painted) => setTimeout(painted));
    return performance.now() - start;
  });
}
