/*
 * Signs in with four accounts and opens, one after another, the pages that the menus link to,
 * noting under each path what went wrong there. The watcher's listeners keep the calls under way
 * and the refusals; the loop uses the first to tell when a page has settled and empties the second
 * after each page. Watching has to start before the sign-in, or calls already under way would be
 * missed.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { ar } from '../src/l10n/shell/textes-ar';
import { fr } from '../src/l10n/shell/textes-fr';
import { phones, signIn } from './phone';

const phone = phones();
const BACKEND = /\/(rest|auth|storage|api)\//;

const REFUSALS = [fr, ar].flatMap((t) => [t.pagePanne, t.reserveEleves, t.reserveProfs]);

/** What the app asks the backend for: how much is on its way, and what was refused since the last look. */
function watch(page: Page) {
  // Holds the request objects rather than their addresses, so two calls to the same address count
  // as two.
  const waiting = new Set<unknown>();
  let refused: string[] = [];
  const isCall = (url: string) => BACKEND.test(new URL(url).pathname);
  page.on('request', (request) => isCall(request.url()) && waiting.add(request));
  // A call that fails or is cancelled must leave the set as well, or the page would never count as
  // quiet.
  page.on('requestfailed', (request) => waiting.delete(request));
  page.on('requestfinished', (request) => waiting.delete(request));
  page.on('response', (response) => {
    const { pathname, search } = new URL(response.url());
    if (response.status() < 400 || !isCall(response.url())) return;
    refused.push(`${response.status()} ${response.request().method()} ${pathname}${decodeURIComponent(search)}`);
  });
  return {
    isQuiet: () => waiting.size === 0,
    takeRefused: () => {
      const all = refused;
      refused = [];
      return all;
    },
  };
}

const LOADS_AT_MOST = 60_000;

/** Opens a path as a tap on its link would; true once the page has drawn what it read. */
async function open(page: Page, path: string, isQuiet: () => boolean): Promise<boolean> {
  await page.evaluate((detail) => window.dispatchEvent(new CustomEvent('appli:aller', { detail })), path);
  const main = page.getByRole('main');
  /** Its code may be on its way, too. */
  const isDrawn = async () =>
    (await main.locator('.animate-spin').count()) === 0 && (await main.locator('h1').count()) > 0;
  const end = Date.now() + LOADS_AT_MOST;
  while (Date.now() < end) {
    // The pause comes before the first look, since the previous page may still stand there, drawn
    // and quiet.
    await page.waitForTimeout(50);
    // Looking at the page takes time, and a call may start meanwhile, hence the second check for
    // quiet.
    if (isQuiet() && (await isDrawn()) && isQuiet()) return true;
  }
  return false;
}

async function complaints(page: Page): Promise<string[]> {
  const main = page.getByRole('main');
  const text = await main.innerText();
  const errors = await main.locator('[role=alert], :has(> .lucide-wifi-off)').allInnerTexts();
  return [...errors, ...REFUSALS.filter((words) => text.includes(words))];
}

it.concurrent.each([
  ['eleve', null],
  ['parent', 'Adam Benali'],
  ['parent.eleve', 'Mon espace'],
  ['prof', null],
])('%s reads every page of the menus', async (account, space) => {
  const page = await phone({ reducedMotion: 'reduce' });
  const { isQuiet, takeRefused } = watch(page);
  await signIn(page, account);
  if (space) await page.getByRole('button', { name: space }).first().click();
  const links = page.getByRole('main').locator('nav a');
  // Links in a closed menu are attached but not visible, which is enough to read their addresses.
  await page.getByRole('main').locator('details nav a').first().waitFor({ state: 'attached' });
  const paths = await links.evaluateAll((all) => all.map((link) => link.getAttribute('href')!));
  expect(paths.length).toBeGreaterThan(10);

  const wrong: Record<string, string[]> = {};
  for (const path of paths) {
    const loaded = await open(page, path, isQuiet);
    // Taking the refusals empties the list, so the next path starts with none; those from the
    // sign-in fall to the first path.
    const found = [...takeRefused(), ...(loaded ? [] : ['still loading']), ...(await complaints(page))];
    if (found.length > 0) wrong[path] = found;
  }
  expect(wrong).toEqual({});
});
