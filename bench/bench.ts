/*
 * Builds a bare sign-in page and the app, compares what a first visit to each costs, then times
 * the app in a series of heavy situations. One demo backend serves the comparison and the
 * scenarios up to the marking of a long work. Those scenarios add their rows to it as they go, so
 * the comparison runs first. The large centre brings a backend of its own and starts once the
 * shared one is closed. The results are printed as sentences and then as one line of JSON.
 */
import { rm } from 'node:fs/promises';
import type { Browser } from 'playwright-core';
import { build } from 'vite';
import { createBackend } from '../backend/server/backend';
import { serve } from '../backend/server/server';
import { openBrowser } from '../e2e/phone';
import { builtApp, compress } from '../scripts/built-app';
import { busyTeacher } from './busy-teacher';
import { largeCentre } from './large-centre';
import { longBook } from './long-book';
import { longHistory } from './long-history';
import { longTalk } from './long-talk';
import { longWork } from './long-work';
import { manyInvoices } from './many-invoices';
import { nextMorning } from './morning';
import { outboxTrial } from './outbox-trial';
import { asOnAPhone, median } from './phone';

/**
 * An odd count, so that the sorted times have one value in the middle.
 */
const VISITS = 9;

/**
 * What one first visit costs. The time is read from the page's own clock, which starts with the
 * navigation.
 */
interface Cost {
  /**
   * Includes the fonts, so whoever wants the rest subtracts them.
   */
  bytes: number;
  fonts: number;
  ms: number;
}

/**
 * Both paths are relative to the working directory. Vite resolves outDir against the root of a
 * build, and the bare page has its root two folders down, hence the ../../ in its build.
 */
const folders = { bare: '.cache/bench/bare', app: '.cache/bench/app' };
// With force, a missing folder is no error, as on the first run.
await rm('.cache/bench', { recursive: true, force: true });
await build({ root: 'bench/bare', logLevel: 'warn', build: { outDir: `../../${folders.bare}`, emptyOutDir: true } });
await build({ mode: 'test', logLevel: 'warn', build: { outDir: folders.app, emptyOutDir: true } });

/**
 * The demo data is needed further on: the book and the long work sign in with accounts that their
 * scenarios do not create.
 */
const backend = await createBackend({ demo: true });
const browser = await openBrowser();
/**
 * firstVisit reads the backend constant of this module, so this call cannot move above the line
 * that creates it.
 */
const { bare, app } = await measure(browser);
/**
 * Port 0 lets the system pick a free port; the address is built from the one it gave.
 */
const site = await serve(backend, { port: 0, fallback: builtApp(folders.app) });
const address = `http://127.0.0.1:${site.port}/`;
const morning = await nextMorning(browser, address);
const sessions = await longHistory(browser, address, backend);
const invoices = await manyInvoices(browser, address, backend);
const { lessons, students, salary } = await busyTeacher(browser, address, backend);
const talk = await longTalk(browser, address, backend);
const book = await longBook(browser, address);
const work = await longWork(browser, address, backend);
// The server goes first, so that no request reaches a closed backend.
await site.close();
await backend.close();
const database = await largeCentre(browser, folders.app);
await browser.close();
const outbox = await outboxTrial();

/**
 * Keeps two decimals: 1.237 becomes 123.7, then 124, then 1.24.
 */
const round = (n: number) => Math.round(n * 100) / 100;
/**
 * Fonts are left out on both sides. An app of 300 kB with 100 kB of fonts against a bare page of
 * 110 kB with 10 kB of fonts gives 200 / 100 = 2.
 */
const ratio = { bytes: round((app.bytes - app.fonts) / (bare.bytes - bare.fonts)), time: round(app.ms / bare.ms) };
for (const [name, cost] of Object.entries({ bare, app })) {
  console.log(`${name}: first visit ${kb(cost.bytes - cost.fonts)} compressed, usable after ${Math.round(cost.ms)} ms`);
  console.log(`${name}: fonts ${kb(cost.fonts)}`);
}
console.log(`ratio: ${ratio.bytes} in bytes without fonts, ${ratio.time} in time`);
console.log(
  `next morning: what was known stands after ${Math.round(morning.ms)} ms without network, ${Math.round(morning.onlineMs)} ms with one; the tiles move by ${morning.jump} px`,
);
console.log(`a tap is answered after ${Math.round(morning.tapMs)} ms`);
console.log(
  `40 sessions and 600 lessons open after ${Math.round(sessions.ms)} ms, a tap there takes ${Math.round(sessions.tapMs)} ms`,
);
console.log(
  `300 invoices open after ${Math.round(invoices.ms)} ms, a tap there takes ${Math.round(invoices.tapMs)} ms`,
);
console.log(
  `200 lessons of a teacher open after ${Math.round(lessons.ms)} ms, a tap there takes ${Math.round(lessons.tapMs)} ms`,
);
console.log(
  `60 students of a teacher open after ${Math.round(students.ms)} ms, a tap there takes ${Math.round(students.tapMs)} ms`,
);
console.log(
  `a salary month of 200 lessons opens after ${Math.round(salary.ms)} ms, a tap there takes ${Math.round(salary.tapMs)} ms`,
);
console.log(
  `a conversation of 500 messages opens after ${Math.round(talk.ms)} ms, and goes on after ${Math.round(talk.scrollMs)} ms where one scrolls up`,
);
console.log(
  `a book of 200 pages shows the first after ${Math.round(book.ms)} ms, is blank for ${Math.round(book.blankMs)} ms at most, and has ${book.canvases} pages drawn at once`,
);
console.log(
  `with 5,000 students and 500,000 lessons, a first start keeps the database busy for ${Object.entries(database)
    .map(([who, ms]) => `${Math.round(ms)} ms (${who})`)
    .join(', ')}`,
);
console.log(
  `a work of 30 photos can be marked ${Math.round(work.readyMs)} ms after its first page has arrived; the longest frame while drawing takes ${Math.round(work.frameMs)} ms, ${work.canvases} canvases have a size at once, ${work.left} pages are left in memory after closing`,
);
console.log(`${outbox.runs} trials of the outbox: ${outbox.lost} lost, ${outbox.doubled} doubled`);
// Times and bytes go out unrounded here, unlike in the sentences above; only the ratio is already
// rounded.
console.log(
  JSON.stringify({
    bare,
    app,
    ratio,
    morning,
    sessions,
    invoices,
    lessons,
    students,
    salary,
    talk,
    book,
    database,
    outbox,
  }),
);
// Ends the run even if something still keeps the event loop alive. The functions below are
// hoisted, so the code above could already call them.
process.exit(0);

/** Pages in turns, so that whatever else keeps the machine busy slows both down. */
async function measure(on: Browser): Promise<{ bare: Cost; app: Cost }> {
  compress(folders.bare);
  compress(folders.app);
  const visits: { bare: Cost; app: Cost }[] = [];
  for (let i = 0; i < VISITS; i += 1) {
    // The properties are evaluated in order and each is awaited, so the two pages are never loaded
    // at the same time.
    visits.push({ bare: await firstVisit(on, folders.bare), app: await firstVisit(on, folders.app) });
  }
  // Bytes and fonts are those of the first visit; only the time is a median. Times of 900, 1400
  // and 950 ms would give 950, so one slow visit does not count.
  const typical = (page: 'bare' | 'app') => ({
    ...visits[0]![page],
    ms: median(visits.map((visit) => visit[page].ms)),
  });
  return { bare: typical('bare'), app: typical('app') };
}

/** What a visit with an empty cache transfers, and when the form stands. */
async function firstVisit(on: Browser, folder: string): Promise<Cost> {
  const site = await serve(backend, { port: 0, fallback: builtApp(folder) });
  // A new context has no cache and no storage, which is what makes this a first visit.
  const context = await on.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
  const page = await context.newPage();
  const devtools = await asOnAPhone(page);
  // The event that tells the size does not tell the type, so the type is kept by request id until
  // the request has finished.
  const types = new Map<string, string>();
  let bytes = 0;
  let fonts = 0;
  devtools.on('Network.responseReceived', ({ requestId, type }) => types.set(requestId, type));
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    // The length as transferred, so compressed content counts at its compressed size.
    bytes += encodedDataLength;
    if (types.get(requestId) === 'Font') fonts += encodedDataLength;
  });
  // Installed before the page's own scripts run, so the form cannot appear unnoticed.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('input[type=password]')) return;
      // Without this, later changes to the page would report again.
      observer.disconnect();
      // The next frame has painted the form, with its handlers in place.
      requestAnimationFrame(() => setTimeout(() => console.log('usable', performance.now())));
    }).observe(document, { childList: true, subtree: true });
  });
  // Nothing else runs in the page until it has said so: looking for the form from outside would slow it down.
  const said = page.waitForEvent('console', (message) => message.text().startsWith('usable'));
  // Returns as soon as the response is committed; the end of the measurement comes from the
  // console message, which is already being waited for.
  await page.goto(`http://127.0.0.1:${site.port}/`, { waitUntil: 'commit' });
  // The message reads like "usable 812.5"; the second word is the number of milliseconds.
  const ms = Number((await said).text().split(' ')[1]);
  // Fonts may arrive after the form is usable. Their bytes belong to the visit, though not to its
  // time.
  await page.evaluate(() => document.fonts.ready);
  await page.waitForTimeout(500); // what the page fetches after its first screen
  await context.close();
  await site.close();
  return { bytes, fonts, ms };
}

/**
 * A kilobyte is 1000 bytes here: 153400 gives "153.4 kB".
 */
function kb(bytes: number): string {
  return `${(bytes / 1000).toFixed(1)} kB`;
}
