import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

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
  await second.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(() => here!.inputValue()).toBe('');
  await first.getByText('I have paid by transfer.').waitFor();
});
