import type { Browser } from 'playwright-core';
import { bar, signIn } from '../e2e/phone';
import { answerMs, asOnAPhone, median } from './phone';

const OUTSIDE = /\/(rest|auth|storage|realtime|api)\//;

/**
 * The app opened the next morning without network: how long until the lesson, the unread notifications and the week
 * stand there, and how long a tap waits for its answer.
 */
export async function nextMorning(browser: Browser, address: string): Promise<{ ms: number; tapMs: number }> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
  const evening = await context.newPage();
  await evening.goto(address);
  await signIn(evening, 'eleve');
  await bar(evening).getByRole('button', { name: 'Planning' }).click();
  await evening.getByText('60 min').first().waitFor();
  await evening.waitForTimeout(1000);
  await evening.close();

  await context.route(OUTSIDE, (route) => route.abort());
  const page = await context.newPage();
  await page.clock.install({ time: Date.now() + 20 * 3_600_000 });
  await asOnAPhone(page);
  const opened = performance.now();
  await page.goto(address);
  await page.getByText('avec Ahmad Mansour').first().waitFor();
  await bar(page).getByText('Notifications (').waitFor();
  const ms = performance.now() - opened;

  const taps: number[] = [];
  for (const section of ['Planning', 'Notifications', 'Accueil', 'Planning', 'Support', 'Accueil']) {
    taps.push(await answerMs(bar(page).getByRole('button', { name: section })));
    await page.waitForTimeout(300);
  }
  await context.close();
  return { ms, tapMs: median(taps) };
}
