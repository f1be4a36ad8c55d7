/*
 * Opens two tabs in one browser context, where cookies and local storage are shared, and checks
 * what the tabs should have in common and what not. A message draft is mirrored and then cleared
 * in both, a testimonial sent from one shows in the other, and homework begun in each stays
 * separate. otherTab is called after signing in, because the new tab relies on the session that
 * the context already holds.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn, troubleOnce } from './phone';

const phone = phones();

/** Another tab of the same browser. */
async function otherTab(page: Page): Promise<Page> {
  const tab = await page.context().newPage();
  await tab.goto('/');
  return tab;
}

it('forgets in one tab of a browser what was sent from another', async () => {
  const first = await phone({ locale: 'en-GB' });
  await signIn(first, 'adulte');
  const second = await otherTab(first);
  const [here, there] = [first, second].map((tab) => tab.getByPlaceholder('Type your message...'));
  for (const tab of [first, second]) {
    await bar(tab).getByText('Support').click();
    await tab.getByText('Payment problem').first().click();
  }
  await here!.fill('I have paid by transfer.');
  await expect.poll(() => there!.inputValue()).toBe('I have paid by transfer.');
  const arrived = first.locator('p, bdi').getByText('I have paid by transfer.');
  // Holds the PATCH on the thread until the first tab shows the message. For that while the
  // message is stored but the sending tab isn't done, which is when a tab still holding the draft
  // could send it again.
  await troubleOnce(second, 'PATCH', '/support_threads', async (route) => {
    await arrived.waitFor();
    await route.continue();
  });
  const sentAgain: string[] = [];
  // Watches the first tab alone. Send is pressed only in the second, so a POST of a message from
  // here would be a repeat.
  first.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes('/support_messages')) sentAgain.push(request.url());
  });
  await second.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(() => here!.inputValue()).toBe('');
  await first.getByText('I have paid by transfer.').waitFor();
  expect(sentAgain).toEqual([]);
});

it('keeps a testimonial as it was sent, though another tab hasn’t read it yet', async () => {
  const first = await phone();
  await signIn(first, 'abonnee');
  const tabs = [first, await otherTab(first)];
  const words = tabs.map((tab) => tab.getByLabel('Votre témoignage'));
  for (const [i, tab] of tabs.entries()) {
    // The banner shows that the app is running. An event dispatched before anything listens would
    // be lost, and the tab would stay where it is.
    await tab.getByRole('banner').waitFor();
    await tab.evaluate(() => window.dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-testimonial' })));
    await words[i]!.waitFor();
  }
  const written = 'J’ai appris à lire en trois mois.';
  await words[0]!.fill(written);
  await first.getByRole('button', { name: 'Mettre à jour' }).click();
  await first.getByText('Merci pour votre témoignage.').waitFor();
  // The second tab is neither reloaded nor touched after the sending, and still has to take over
  // the new words.
  for (const text of words) await expect.poll(() => text.inputValue()).toBe(written);
});

it('keeps the new homework of two tabs apart', async () => {
  const first = await phone();
  await signIn(first, 'parent');
  const tabs = [first, await otherTab(first)];
  const subjects = ['Langue arabe', 'Coran'];
  const page = { name: 'page.png', mimeType: 'image/png' };
  for (const [i, tab] of tabs.entries()) {
    await tab.getByRole('button', { name: 'Lina Benali' }).click();
    await bar(tab).getByText('Devoirs').click();
    // The bytes are just the subject's name, so the two files differ in content while sharing the
    // name page.png.
    await tab.getByLabel('Joindre ton devoir').setInputFiles({ ...page, buffer: Buffer.from(subjects[i]!) });
    await tab.getByRole('dialog').getByText(subjects[i]!, { exact: true }).click();
  }
  // Sending starts only when both tabs hold a prepared homework. If they shared one draft, the
  // second subject could have replaced the first, and the count of one for each subject below
  // would fail.
  for (const tab of tabs) {
    await tab.getByRole('button', { name: 'Envoyer le devoir' }).click();
    await tab.getByText('Devoir envoyé à ton professeur ✅ (1 fichier)').waitFor();
  }
  for (const subject of subjects) {
    const sent = first.getByRole('listitem').filter({ hasText: `Devoir — ${subject}` });
    await expect.poll(() => sent.count()).toBe(1);
  }
});
