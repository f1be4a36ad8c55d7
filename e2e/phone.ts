import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core';
import { findChromium } from '../scripts/install.mjs';
import { afterAll, beforeAll, inject } from 'vitest';

export const PASSWORD = 'nuvrel-demo';

export interface PhoneOptions extends BrowserContextOptions {
  /** The device's language; French unless told. */
  locale?: string;
}

/** A browser for the file's journeys; each phone is a fresh one, as if just bought. */
export function phones(): (options?: PhoneOptions) => Promise<Page> {
  let browser: Browser;
  beforeAll(async () => {
    browser = await openBrowser();
  });
  afterAll(() => browser.close());
  return async (options = {}) => {
    const context = await browser.newContext({
      baseURL: inject('address'),
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      locale: 'fr-FR',
      timezoneId: 'Europe/Paris',
      ...options,
    });
    context.setDefaultTimeout(15_000);
    const page = await context.newPage();
    await page.goto('/');
    return page;
  };
}

export function openBrowser(): Promise<Browser> {
  return chromium.launch({ executablePath: findChromium() });
}

export async function signIn(page: Page, email: string, password = PASSWORD): Promise<void> {
  await page.getByRole('textbox', { name: 'E-mail' }).fill(email);
  await page.getByLabel('Mot de passe', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Se connecter' }).click();
}
