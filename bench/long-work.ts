/*
 * Turns a demo hand-in into one of thirty pages and has a teacher open it, draw on it, scroll
 * through it and close it. Before the page loads, the browser's functions for object addresses are
 * wrapped, so that those still held after closing can be counted. The work is opened once as a
 * warm-up before anything is timed. Drawing comes before scrolling, because the lines are placed
 * on the first page.
 */
import type { Browser, CDPSession, Page } from 'playwright-core';
import type { Backend } from '../backend/server/backend';
import { storeObject } from '../backend/server/storage/storage';
import { bar, signIn } from '../e2e/phone';
import { asOnAPhone, median } from './phone';

const PAGES = 30;
/**
 * Used both to find the homework in the database and to find its button and dialog on the page.
 */
const WORK = 'Au marché';

interface Marking {
  /** From the first page's arrival until it can be drawn on. */
  readyMs: number;
  /** The longest frame while a finger draws a line. */
  frameMs: number;
  /** The most canvases that had a size at once. */
  canvases: number;
  /** Addresses of pages that were left after closing. */
  left: number;
}

/** The one photo of a hand-in becomes thirty, each a file of its own. */
async function addPages({ db }: Backend, origin: string): Promise<void> {
  await db.full(async (tx) => {
    // The hand-in knows its photo only by address, so the stored object is found by its name at
    // the end of that address. The bytes travel as base64 text and are decoded again below.
    const [work] = await tx.query<{ id: string; owner: string; data: string; type: string }>(
      `select s.id, o.owner, encode(o.data, 'base64') as data, o.content_type as type
       from book_homework_submissions s join book_homeworks h on h.id = s.homework_id
       join storage.objects o on s.attachment_url like '%' || o.name where h.title = $1`,
      [WORK],
    );
    const { id, owner, data, type: contentType } = work!;
    const photo = { bucket: 'homework-submissions', owner, contentType, bytes: Buffer.from(data, 'base64') };
    const urls: string[] = [];
    // The same photo is stored thirty times; each call returns an address, and these replace the
    // list of the hand-in.
    while (urls.length < PAGES) urls.push((await storeObject(tx, { origin }, photo)).publicUrl);
    await tx.query('update book_homework_submissions set attachment_urls = $1 where id = $2', [urls, id]);
  });
}

/** A teacher marks a work of thirty photographed pages. */
export async function longWork(browser: Browser, address: string, backend: Backend): Promise<Marking> {
  await addPages(backend, address.replace(/\/$/, ''));
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
  });
  const page = await context.newPage();
  // Runs before the app's scripts, so no address is created unseen.
  await page.addInitScript(() => {
    const addresses = new Set<string>();
    const { createObjectURL, revokeObjectURL } = URL;
    // The original is called with URL as its receiver, and its result is passed on unchanged, so
    // the app notices nothing.
    URL.createObjectURL = (blob) => {
      const made = createObjectURL.call(URL, blob);
      addresses.add(made);
      return made;
    };
    URL.revokeObjectURL = (made) => {
      addresses.delete(made);
      revokeObjectURL.call(URL, made);
    };
    // Puts the set where the evaluate call at the end can reach it.
    Object.assign(window, { addresses });
  });
  await page.goto(address);
  await signIn(page, 'prof2');
  await bar(page).getByText('الواجبات').click();
  const main = page.getByRole('main');
  await main.getByText('Sarah Collins').click();
  await main.getByRole('button', { name: WORK }).click();
  const open = page.getByRole('button', { name: 'فتح العمل' });
  const tool = page.getByRole('dialog', { name: WORK });
  const close = tool.getByRole('button', { name: 'إغلاق' });
  await open.click(); // the app's own files are at hand from now on, as on a phone
  await tool.getByRole('img').first().waitFor();
  await close.click();

  const devtools = await asOnAPhone(page);
  // Click and clock both run inside the page, so the way between the test and the browser is not
  // measured.
  const readyMs = await open.evaluate(async (button: HTMLElement) => {
    const start = performance.now();
    button.click();
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector('[data-page] svg')); // where a finger's line will be
    // A timeout set in a frame callback's wake runs after that frame, so the drawing layer has had
    // its turn to be painted.
    await new Promise((painted) => setTimeout(painted));
    const ready = performance.now();
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    // Only photos requested after this click count; those of the warm-up started earlier.
    const photos = files.filter(({ name, startTime }) => startTime > start && /submissions.*token=/.test(name));
    // Counts from the end of the first photo's transfer: if it arrived at 5400 ms and the page was
    // ready at 5650 ms, the result is 250.
    return ready - Math.min(...photos.map(({ responseEnd }) => responseEnd));
  });
  await tool.getByText(`1 / ${PAGES}`).waitFor();

  const { x, y } = (await tool.getByRole('img').first().boundingBox())!;
  const frames: number[] = [];
  // Five lines, 60 px apart, from 150 to 390 px below the top of the page, so they do not cover
  // one another.
  for (let line = 0; line < 5; line += 1)
    frames.push(await longestFrame(page, devtools, [x + 40, y + 150 + 60 * line]));
  const frameMs = median(frames); // whatever else the machine does disturbs one line or another

  const canvases = await tool.evaluate(async (dialog) => {
    const area = dialog.querySelector('[data-page]')!.parentElement!.parentElement!;
    let most = 0;
    // The one pixel of tolerance is needed because scroll positions can be fractional, and the sum
    // may never quite reach the full height.
    while (area.scrollTop + area.clientHeight < area.scrollHeight - 1) {
      area.scrollTop += 120;
      await new Promise(requestAnimationFrame);
      // A canvas of width zero holds no pixels, so it is not counted.
      most = Math.max(most, [...document.querySelectorAll('canvas')].filter(({ width }) => width > 0).length);
    }
    return most;
  });
  await close.click();
  // Counting must wait until the dialog is gone, as addresses may be given back only while it
  // closes.
  await tool.waitFor({ state: 'detached' });
  const left = await page.evaluate(() => (window as unknown as { addresses: Set<string> }).addresses.size);
  await context.close();
  return { readyMs, frameMs, canvases, left };
}

/** Draws a wavy line with a finger. */
async function longestFrame(page: Page, devtools: CDPSession, [x, y]: [number, number]): Promise<number> {
  // Deliberately not awaited here: the loop has to run in the page while the touches below are
  // sent. Its result is awaited by the caller through the returned promise.
  const longest = page.evaluate(async () => {
    let [frame, last] = [0, performance.now()];
    let lifted = false;
    addEventListener('touchend', () => (lifted = true), { once: true });
    while (!lifted) {
      const now = await new Promise<number>(requestAnimationFrame);
      // The longest gap between two frames: frames at 100, 116 and 166 ms give 50.
      frame = Math.max(frame, now - last);
      last = now;
    }
    return frame;
  });
  // Each step moves 2 px to the right on a wave 20 px high, so 100 steps make a line of 200 px
  // with about two waves. A touchEnd must carry an empty list of points.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', at: number) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 2 * at, y: y + 20 * Math.sin(at / 8) }],
    });
  await touch('touchStart', 0);
  // Each move is awaited before the next, which keeps the points in order.
  for (let at = 1; at <= 100; at += 1) await touch('touchMove', at);
  await touch('touchEnd', 0);
  return longest;
}
