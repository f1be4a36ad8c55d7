/*
 * Follows a parent through the lesson notes of two children, the second partly without network.
 * Opening a new note has to take its mark away at once, even offline, and the page must stay as it
 * was when the line returns and the notes are read again.
 */
import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

it('a parent reads what was written of each child’s lessons, without network too', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  await page.getByRole('link', { name: 'Mon suivi' }).click();
  const lessons = page.getByRole('main').getByRole('group');
  await lessons.last().locator('summary').dblclick(); // by a trembling hand
  await lessons.last().getByText('Acquises').waitFor(); // an option of the template that it was written with

  await page.getByRole('button', { name: 'Lina Benali' }).click();
  const fresh = lessons.filter({ hasText: 'Nouveau' });
  await fresh.nth(1).waitFor();
  await page.context().setOffline(true);
  await page.getByRole('heading', { level: 1 }).click(); // beside it, and at once on it
  // A click event with a detail of 2 is what the browser sends as the second half of a double
  // click.
  await lessons.nth(1).locator('summary').dispatchEvent('click', { detail: 2 });
  await lessons.nth(0).locator('summary').click();
  await lessons
    .nth(0)
    .getByRole('heading', { name: /^À faire/ })
    .waitFor();
  expect(await fresh.count()).toBe(0);

  const marked = new Set<string>();
  let readAgain = false;
  page.on('response', (answer) => {
    if (!answer.ok() || !answer.url().includes('/daily_tracking')) return;
    // Addresses go into a set, so a repeated PATCH counts once. A reading counts when it is
    // answered after two different notes were marked.
    if (answer.request().method() === 'PATCH') marked.add(answer.url());
    else readAgain = marked.size === 2;
  });
  await page.context().setOffline(false);
  await expect.poll(() => readAgain).toBe(true);
  expect(await page.getByRole('heading', { name: /^À faire/ }).isVisible()).toBe(true);
  expect(await fresh.count()).toBe(0);
});
