import { chromium, type Browser, type BrowserContextOptions, type Page, type Route } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject } from 'vitest';
import { findChromium } from '../scripts/install.mjs';
import { FIREFOX, holdAnswer, openFirefox, touchInFirefox, typeAsUsersDo, type Place } from './firefox';
import { moveDate } from './move-date';

export const PASSWORD = 'nuvrel-demo';

/** A browser for the journeys of a file; each phone is a fresh one, as if just bought. */
export function phones(): (options?: BrowserContextOptions) => Promise<Page> {
  let browser: Browser;
  let complaints: string[] = [];
  beforeAll(async () => {
    browser = await openBrowser();
  });
  afterAll(() => browser.close());
  afterEach(() => {
    // Whatever the journey was about: the page broke nothing of its own and kept to its policy.
    const heard = complaints;
    complaints = [];
    expect(heard).toEqual([]);
  });
  return async (options = {}) => {
    const context = await browser.newContext({
      baseURL: inject('address'),
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      locale: 'fr-FR',
      timezoneId: 'Europe/Paris',
      ...options,
    });
    context.setDefaultTimeout(120_000);
    if (FIREFOX) await typeAsUsersDo(context);
    await context.addInitScript(moveDate, inject('ahead'));
    const page = await context.newPage();
    page.on('pageerror', (error) => {
      if (!FIREFOX || /^\w+$/.test(error.name)) complaints.push(String(error)); // else it couldn’t load a file
    });
    page.on('console', (message) => {
      if (message.text().includes('Content Security Policy')) complaints.push(message.text());
    });
    await page.goto('/');
    return page;
  };
}

/** Its camera shows a moving picture, and may always be used. */
export function openBrowser(): Promise<Browser> {
  if (FIREFOX) return openFirefox();
  const args = ['--use-fake-device-for-media-stream=fps=5', '--use-fake-ui-for-media-stream'];
  return chromium.launch({ executablePath: findChromium(), args });
}

/** From the sign-in screen, in whatever language it stands, to the shell. */
export async function signIn(page: Page, account: string): Promise<void> {
  await page.locator('input[type=email]').fill(`${account}@nuvrel.test`);
  await page.locator('input[type=password]').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await page.getByRole('banner').waitFor();
}

/** Fingers on the page: for each moment a list of places, one for each finger. */
export async function touch(page: Page, ...moments: Place[][]): Promise<void> {
  if (FIREFOX) return touchInFirefox(page, moments);
  const devtools = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', places: Place[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: places.map(([x, y], id) => ({ x, y, id })) });
  let fingers = 0;
  for (const places of moments) {
    await send(places.length > fingers ? 'touchStart' : 'touchMove', places);
    fingers = places.length;
  }
  await send('touchEnd', []);
  await devtools.detach();
}

/** Has the phone send slowly, or not at all. Firefox can't be slowed. */
export async function slowLine(page: Page): Promise<(state: 'slow' | 'cut') => Promise<unknown>> {
  if (FIREFOX) return (state) => page.context().setOffline(state === 'cut');
  const line = await page.context().newCDPSession(page);
  const speed = { latency: 100, downloadThroughput: -1, uploadThroughput: 1_000_000 / 8 };
  return (state) => line.send('Network.emulateNetworkConditions', { offline: state === 'cut', ...speed });
}

/** The backend does what was asked for, and the phone waits for its answer; gives what loses that. */
export async function withoutAnswer(route: Route): Promise<() => Promise<unknown>> {
  if (FIREFOX) return holdAnswer(route);
  await route.fetch();
  return () => route.abort();
}

async function loseAnswer(route: Route): Promise<void> {
  const lose = await withoutAnswer(route);
  await lose();
}

/** The next such request of this phone meets a trouble: other journeys run at the same time. */
export function troubleOnce(page: Page, method: string, path: string, trouble = loseAnswer): Promise<unknown> {
  let waits = true;
  return page.route(
    ({ pathname }) => pathname.includes(path),
    (route) => {
      if (!waits || route.request().method() !== method) return route.fallback();
      waits = false;
      return trouble(route);
    },
  );
}

interface Notice {
  kind?: string;
  studentId?: string;
  summary?: string;
  details?: string;
}

/** What the office has been told so far, by all journeys. */
export async function toldOffice(): Promise<Notice[]> {
  const sent = await fetch(`${inject('address')}/local/sent`);
  const things = (await sent.json()) as { kind: string; to: string; data: Notice }[];
  return things.flatMap(({ kind, to, data }) => (kind === 'notice' && to === 'bureau' ? [data] : []));
}

/** Takes the first free time of the open day that isn't the lesson's own, and says what the lesson is called there. */
export async function moveLesson(page: Page, lesson = 0): Promise<string> {
  const present = await page.getByRole('radiogroup').nth(lesson).locator('legend').textContent();
  const [ownTime] = /\d+:\d+ → \d+:\d+/.exec(present!)!;
  await page.getByRole('tabpanel').getByRole('button').filter({ hasNotText: ownTime }).first().click();
  const asked = page.getByRole('dialog').getByRole('listitem').filter({ hasText: 'nouveau' });
  return (await asked.locator('span').first().innerText()).replaceAll('\u00a0', ' ');
}

/** The bar of sections. */
export function bar(page: Page) {
  return page.getByRole('navigation').first();
}
