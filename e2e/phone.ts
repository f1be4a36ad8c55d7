import { chromium, type Browser, type BrowserContextOptions, type Page, type Route } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject } from 'vitest';
import { findChromium } from '../scripts/install.mjs';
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
    await context.addInitScript(moveDate, inject('ahead'));
    const page = await context.newPage();
    page.on('pageerror', (error) => complaints.push(String(error)));
    page.on('console', (message) => {
      if (message.text().includes('Content Security Policy')) complaints.push(message.text());
    });
    await page.goto('/');
    return page;
  };
}

/** Its camera shows a moving picture, and may always be used. */
export function openBrowser(): Promise<Browser> {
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

/** The backend does what was asked for, but its answer gets lost. */
async function loseAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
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
  const day = page.getByRole('tabpanel');
  const time = day.getByRole('button').filter({ hasNotText: ownTime }).first();
  const name = `${await day.getByRole('heading').textContent()} ${await time.textContent()}`;
  await time.click();
  return name;
}

/** The bar of sections. */
export function bar(page: Page) {
  return page.getByRole('navigation').first();
}
