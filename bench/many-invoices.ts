/*
 * Measures how a long list of payments holds up: it fills the database, signs in at phone size and
 * opens the list once at full speed. Only after a reload is the page slowed down, so the figures
 * leave out the first download. The opening is timed by the words that show the whole list, and
 * the tap time is the median of three tabs.
 */
import type { Browser } from 'playwright-core';
import type { Backend } from '../backend/server/backend';
import { signIn } from '../e2e/phone';
import { answerMs, asOnAPhone, median } from './phone';

/** The invoices of the student of `long-history.ts`: 300, one of them to be paid, and a card subscription. */
async function addInvoices({ db }: Backend): Promise<void> {
  await db.full(async (tx) => {
    const student = `(select id from profiles where email = 'fidele@nuvrel.test')`;
    // With n = 0 the payment is pending, due today and without a paid date; with n = 3 it was due
    // and paid 21 days ago. The remainder by 40 spreads the rows over 40 sessions.
    await tx.query(
      `insert into payments (student_id, session_id, amount, status, method, due_date, paid_date, created_at)
       select ${student}, md5('session ' || n % 40)::uuid, 96, case n when 0 then 'pending' else 'paid' end, 'stripe',
         current_date - 7 * n, case when n > 0 then current_date - 7 * n end, now() - n * interval '7 days'
       from generate_series(0, 299) n`,
    );
    await tx.query(
      `insert into subscriptions (session_id, student_id, plan_type, plan_price, status, activated_at)
       select md5('session 39')::uuid, ${student}, '4weeks', 96, 'active', now()`,
    );
  });
}

/** How long 300 invoices take to open, and to answer a tap. */
export async function manyInvoices(
  browser: Browser,
  address: string,
  backend: Backend,
): Promise<{ ms: number; tapMs: number }> {
  await addInvoices(backend);
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
  const page = await context.newPage();
  await page.goto(address);
  await signIn(page, 'fidele');
  const tile = page.getByRole('link', { name: 'Mes paiements' });
  await tile.click();
  await page.getByText('Tous (300)').waitFor();
  await page.reload(); // a phone has the app's own files at hand
  await tile.waitFor();
  await page.waitForTimeout(1000);
  await asOnAPhone(page);
  const ms = await answerMs(tile, 'Tous (300)');
  const taps: number[] = [];
  // Each tab awaits a count that the tab before it doesn't show; with the same words the first
  // frame would already pass for the answer.
  for (const [name, words] of [
    ['Payés', '1–12 sur 299'],
    ['À payer', '1–1 sur 1'],
    ['Tous', '1–12 sur 300'],
  ] as const) {
    await page.waitForTimeout(500);
    taps.push(await answerMs(page.getByRole('tab', { name }), words));
  }
  await context.close();
  return { ms, tapMs: median(taps) };
}
