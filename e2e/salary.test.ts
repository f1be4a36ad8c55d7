/*
 * Follows a teacher's salary page from a month still being counted to a paid one and its printed
 * payslip. The figures are checked against each other rather than against fixed sums, and a
 * refused request shows what becomes of them when a month can't be loaded.
 */
import { expect, it } from 'vitest';
import { FIREFOX } from './firefox';
import { phones, signIn } from './phone';

const phone = phones();

it('a teacher sees what a month brings so far, what it lacks, and the payslip of a paid one', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(page, 'prof');
  await page.getByRole('link', { name: 'راتبي' }).click();
  const main = page.getByRole('main');
  const account = main.getByRole('table', { name: 'تفاصيل الراتب' });
  const amounts = async () => {
    const texts = await account.getByRole('cell').allInnerTexts();
    // Turns the printed amounts into numbers: "≈ +120.50" becomes 120.5, and "−30" with its
    // typographic minus becomes -30. Empty cells are dropped first, as Number('') would be 0.
    return texts.filter(Boolean).map((text) => Number(text.replace('−', '-').replace(/[+≈\s]/g, '')));
  };
  await main.getByText('غير مدفوع — الحساب جارٍ').waitFor();
  const lines = await amounts();
  // The last amount is the net. Taken off the list, it must equal the sum of the remaining lines
  // to within half a cent.
  const net = lines.pop();
  expect(lines.length).toBeGreaterThan(5);
  expect(lines.reduce((sum, line) => sum + line, 0)).toBeCloseTo(net!, 2);
  await account.getByText('ألغاه المكتب').waitFor();

  // Another month is never shown with the figures of the last one.
  await page.route('**/rpc/rpc_salary_month_inputs', (route) =>
    route.fulfill({ status: 403, json: { message: 'non' } }),
  );
  await main.getByText('أشهري').click();
  // The word for "paid" is also part of "unpaid", so the unpaid months have to be filtered out.
  await main.getByRole('button', { name: 'مدفوع' }).filter({ hasNotText: 'غير مدفوع' }).first().click();
  await main.getByRole('button', { name: 'إعادة المحاولة' }).waitFor();
  expect(await account.count()).toBe(0);
  await page.unroute('**/rpc/rpc_salary_month_inputs');
  await main.getByRole('button', { name: 'إعادة المحاولة' }).click();
  await main.getByText('دُفع الراتب في').waitFor();

  // No print dialog opens; only the event that comes before printing is sent, which is enough for
  // the app to prepare its sheet.
  await page.evaluate(() => {
    window.print = () => window.dispatchEvent(new Event('beforeprint'));
  });
  await main.getByRole('button', { name: 'طباعة / PDF' }).click();
  if (FIREFOX) return; // its driver can't show what is printed
  await page.emulateMedia({ media: 'print' });
  const sheet = page.getByRole('article');
  await sheet.getByText('Ahmad Mansour').waitFor();
  expect(await sheet.getByRole('row').count()).toBeGreaterThan(40);
  expect(await main.isVisible()).toBe(false);
});
