import type { Page, Route } from 'playwright-core';
import { expect, it } from 'vitest';
import { moveDate } from './move-date';
import { bar, phones, signIn } from './phone';

const phone = phones();
const OUTSIDE = /\/(rest|auth|storage|realtime|api)\//;

/** What the app has shown is being written to the device: a later transaction there waits for the earlier ones. */
function allIsKept(): Promise<unknown> {
  return new Promise((done) => {
    const opening = indexedDB.open('nuvrel-offline');
    opening.onsuccess = () => {
      const responses = opening.result.transaction('responses', 'readwrite').objectStore('responses');
      responses.count().onsuccess = done;
    };
  });
}

/** The app is closed in the evening and opened the next morning; its own files are on the phone. */
async function nextMorning(page: Page, network: (route: Route) => unknown): Promise<Page> {
  const context = page.context();
  await page.evaluate(allIsKept);
  const now = await page.evaluate(() => Date.now());
  await page.close();
  await context.route(OUTSIDE, network);
  const morning = await context.newPage();
  await morning.clock.install({ time: now + 20 * 3_600_000 });
  await morning.goto('/');
  return morning;
}

it.each([
  ['unreachable', (route: Route) => route.abort()],
  ['silent', () => {}],
])('shows what it knew when the backend is %s', async (_how, network) => {
  const evening = await phone();
  await signIn(evening, 'parent');
  await evening.getByRole('button', { name: 'Adam Benali' }).click();
  await bar(evening).getByRole('button', { name: 'Planning' }).click();
  await evening.getByText('avec Ahmad Mansour').first().waitFor();
  const lessons = await evening.getByRole('listitem').count();
  await bar(evening).getByRole('button', { name: 'Notifications' }).click();
  await evening.getByText('Étudiant ajouté à ton compte').waitFor();

  const morning = await nextMorning(evening, network);
  await morning.getByRole('banner').waitFor();
  const opened = Date.now();
  await morning.getByRole('button', { name: 'Adam Benali' }).click();
  await bar(morning).getByRole('button', { name: 'Notifications (' }).waitFor();
  await bar(morning).getByRole('button', { name: 'Planning' }).click();
  await morning.getByText('avec Ahmad Mansour').first().waitFor();
  // The children, then the week wait 2.5 s each for a network that doesn't answer, and no more.
  expect(Date.now() - opened).toBeLessThan(8000);
  expect(await morning.getByRole('listitem').count()).toBeGreaterThan(0);
  expect(lessons).toBeGreaterThan(0);
  await bar(morning).getByRole('button', { name: 'Notifications' }).click();
  await morning.getByText('Étudiant ajouté à ton compte').waitFor();

  // The network returns: everything is fresh, and nobody has to sign in.
  await morning.context().unroute(OUTSIDE);
  await morning.evaluate(() => window.dispatchEvent(new Event('online')));
  await bar(morning).getByRole('button', { name: 'Planning' }).click();
  await morning.getByText('avec Ahmad Mansour').first().waitFor();
  expect(await morning.getByText('Nouvel essai automatique').count()).toBe(0);
});

it('knows the day as soon as the phone wakes', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await bar(page).getByRole('button', { name: 'Planning' }).click();
  const today = page.getByText("Aujourd'hui").locator('..');
  const before = await today.innerText();
  await page.context().setOffline(true);
  await page.evaluate(moveDate, 24 * 3_600_000); // no timer has run meanwhile
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(() => today.innerText(), { timeout: 3_000 }).not.toBe(before);
});
