/*
 * Answers chosen asset files with status 404 and checks that the app either recovers by loading
 * again or says that a part is missing. The page's clock is installed before the polling helper is
 * used, since that helper moves it forward so that waits inside the app pass quickly. Once a route
 * is removed, the file can be had again and the retry button has to succeed.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

/** The server has no such file any more, as after a release that took the place of the one before. */
const gone = (page: Page, file: RegExp) => page.route(file, (route) => route.fulfill({ status: 404 }));

/** The app asks again after a while: it needn't be waited for. */
async function until(page: Page, holds: () => Promise<boolean>): Promise<void> {
  // Every round moves the page's clock on by 3 seconds before it looks, so ten rounds give the app
  // 30 seconds for its own timers. A condition that never holds fails by the poll's time limit.
  await expect
    .poll(async () => {
      await page.clock.fastForward(3_000).catch(() => {}); // while the page is being loaded anew
      return holds();
    })
    .toBe(true);
}

it('opens the pages of a new release to whoever has the one before open, and says what is missing for good', async () => {
  const page = await phone();
  let loads = 0;
  // Counting starts here, so loads that were over before are left out.
  page.on('load', () => (loads += 1));
  await signIn(page, 'eleve');
  await page.clock.install();
  const missing = /assets\/my-payments-page/;
  await gone(page, missing);
  await page.getByRole('link', { name: 'Mes paiements' }).click();
  const told = page.getByText("Il manque une partie de l'application.");
  await until(page, () => told.isVisible());
  // A file that stays missing must not make the page load over and over: the count is one when the
  // message shows, and the retry adds exactly one.
  expect(loads).toBe(1);

  await page.unroute(missing);
  await page.getByRole('button', { name: 'Réessayer' }).click();
  await page.getByRole('heading', { name: 'Mes paiements' }).waitFor();
  expect(loads).toBe(2);
});

it('takes nothing away that somebody has begun', async () => {
  const page = await phone();
  await page.clock.install();
  await gone(page, /assets\/signed-in/);
  await page.getByLabel('E-mail').fill('eleve@nuvrel.test');
  await page.getByLabel('Mot de passe', { exact: true }).fill('nuvrel-demo');
  // Listening begins before the key is pressed, since a quick answer could otherwise be missed.
  const answered = page.waitForResponse(/auth\/v1\/token/); // its time limit runs by the page's clock, too
  await page.keyboard.press('Enter');
  await answered;
  const told = page.getByText("Il manque une partie de l'application.");
  await until(page, () => told.isVisible());
  // The typed address is still in the field, so the message came without the form being emptied.
  expect(await page.getByLabel('E-mail').inputValue()).toBe('eleve@nuvrel.test');
});

it('says what is missing for a book and for another language, which comes with the next load', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await page.clock.install();
  const told = page.getByText("Il manque une partie de l'application.");
  await gone(page, /assets\/pdf\.worker/);
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-books' })));
  await page
    .getByRole('button', { name: /^Lire / })
    .first()
    .click();
  await told.waitFor();

  const other = await phone();
  await other.clock.install();
  const missing = /assets\/textes-ar/;
  await gone(other, missing);
  await other.getByRole('combobox', { name: 'Langue' }).selectOption('ar');
  const again = other.getByRole('button', { name: 'Réessayer' });
  await until(other, () => again.isVisible());
  await other.unroute(missing);
  await again.click();
  await other.getByRole('button', { name: 'تسجيل الدخول' }).waitFor();
});

it('opens though the browser brings back a page whose files are gone', async () => {
  const page = await phone();
  await page.route(
    '/',
    async (route) => {
      // The first answer for the start page names a script that isn't there. The route applies
      // once, so a further load gets the page unaltered.
      const response = await route.fetch();
      const body = (await response.text()).replace(/assets\/index-[\w-]+\.js/, 'assets/gone.js');
      await route.fulfill({ response, body });
    },
    { times: 1 },
  );
  await page.goto('/');
  await page.getByLabel('E-mail').waitFor();
});
