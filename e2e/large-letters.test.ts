/*
 * Doubles the root font size on a phone 320 pixels wide, signs an account in and steps through its
 * listed pages, expecting none to overflow sideways. The boxes measured are the document and the
 * cards that hide their overflow, because a hidden overflow never widens the document.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

/** What runs out of the page, or out of a card that cuts it off. */
function cut(page: Page): Promise<string[]> {
  return page.getByRole('main').evaluate((main) => {
    const cards = [...main.querySelectorAll<HTMLElement>('section.overflow-hidden')];
    // One pixel is allowed for rounding: at a width of 320, a content width of 321 passes, while
    // 322 is returned as a line that begins "322 > 320".
    return [document.documentElement, ...cards]
      .filter((box) => box.scrollWidth > box.clientWidth + 1)
      .map((box) => `${box.scrollWidth} > ${box.clientWidth}: ${box.innerText.slice(0, 60)}`);
  });
}

it.concurrent.each([
  [
    'abonnee',
    { '/my-payments': 'Mes paiements', '/my-ratings': 'Mes avis sur les cours', '/my-testimonial': 'Mon témoignage' },
  ],
  ['prof', { '/my-salary': 'راتبي', '/my-profile': 'ملفي الشخصي', '/homework': 'الواجبات والامتحانات' }],
])('%s reads with letters twice as large on the narrowest phone', async (account, pages) => {
  const page = await phone({ viewport: { width: 320, height: 740 }, reducedMotion: 'reduce' });
  await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
  await signIn(page, account);
  for (const [path, name] of Object.entries(pages)) {
    // A full page load would drop the inline font size set on the root element.
    await page.evaluate((detail) => window.dispatchEvent(new CustomEvent('appli:aller', { detail })), path);
    await page.getByRole('heading', { level: 1, name }).waitFor();
    await page.waitForFunction(() => !document.querySelector('main .animate-spin'));
    expect(await cut(page), path).toEqual([]);
  }
});
