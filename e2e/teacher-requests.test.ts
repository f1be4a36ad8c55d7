/*
 * Sends an absence and a prayer time change from a teacher's phone, compares the lines the office
 * received, then withdraws one request from two phones at nearly the same time. The same lesson is
 * read on three clocks: 19:00 in the office's line, 20:00 in Helsinki and 18:00 in London. The
 * counter of waiting requests closes the journey, going from 4 to 3 and no further on either
 * phone.
 */
import { expect, it } from 'vitest';
import { phones, signIn, toldOffice, troubleOnce } from './phone';

const phone = phones();

it('asks for a lesson off and for another prayer time, and takes the absence back once, from two phones', async () => {
  const page = await phone({ timezoneId: 'Europe/Helsinki' });
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // Open on all seven days from hour 0 to 24, so the result doesn't hang on when the test runs.
  const openHours = { open_days: [0, 1, 2, 3, 4, 5, 6], open_hour: 0, close_hour: 24 };
  await signIn(page, 'prof');
  await page.route('**/rest/v1/support_settings*', (route) => route.fulfill({ json: [openHours] }));
  await page.getByText('صفحات أخرى').click();
  await page.getByRole('link', { name: 'طلب غياب' }).click();

  // Tomorrow there is one lesson of a group, and one that was moved there.
  const form = page.getByRole('dialog');
  await form.getByRole('tab').nth(1).click();
  await form.getByText('التجويد').click();
  await form.getByRole('textbox').fill('موعد عند الطبيب');
  await page.context().setOffline(true);
  await button('إرسال الطلب').click();
  await form.getByText('لا يوجد اتصال بالإنترنت').waitFor();
  await page.context().setOffline(false);
  // Set only after the try without network. The absence is thus tapped three times in all, once
  // offline and twice here, and the office may hear of it once.
  await troubleOnce(page, 'POST', '/rest/v1/teacher_absence');
  await button('إرسال الطلب').dblclick();
  await form.waitFor({ state: 'detached' });

  await button('تعديل وقت صلاة').click();
  await page.getByRole('button', { name: 'الظهر' }).click();
  await page.getByRole('radio', { name: 'تقديم 15 دقيقة' }).click();
  await button('إرسال الطلب').click();
  const entry = page.getByRole('listitem').filter({ hasText: 'الظهر' }).filter({ hasText: 'أُرسل' });
  await entry.getByText(/→/).waitFor();
  // Other summaries are dropped, and sorting makes the order of arrival irrelevant: the absence
  // comes first, as 'd' sorts before 'm' after the common 'Demande '. The list is compared whole,
  // so a second line for the same absence wouldn't match.
  const told = async () =>
    (await toldOffice()).flatMap(({ summary }) => (summary?.startsWith('Demande') ? [summary] : [])).sort();
  await expect
    .poll(told)
    .toEqual([
      expect.stringMatching(
        /^Demande d'absence — Cours précis le .+ — 19:00 — Tajwîd — Sarah Collins, .+« موعد عند الطبيب »$/,
      ),
      'Demande modif horaire prière (dhor) → 12:00',
    ]);

  const second = await phone({ timezoneId: 'Europe/London' });
  await signIn(second, 'prof');
  await second.getByRole('link', { name: 'كل طلباتي' }).click();
  const mine = (screen: typeof page) => screen.getByRole('listitem').filter({ hasText: 'غياب عن حصة' }).first();
  await mine(page).getByText('20:00').waitFor(); // on each phone's clock, as in its planning
  await mine(second).getByText('18:00').waitFor();
  const takeBack = (screen: typeof page) =>
    screen
      .getByRole('button', { name: /^إلغاء الطلب —/ })
      .first()
      .click();
  const confirm = (screen: typeof page) => screen.getByRole('alertdialog').getByRole('button').last().click();
  await page.getByRole('tab', { name: 'قيد الانتظار (4)' }).waitFor();
  // Both confirmations are open before either is given, so the second phone confirms a withdrawal
  // that the first has already made and must still arrive at 3, not 2. This relies on first()
  // meaning the same request on both phones.
  await takeBack(second);
  await takeBack(page);
  await confirm(page);
  await page.getByRole('tab', { name: 'قيد الانتظار (3)' }).waitFor();
  await confirm(second);
  await second.getByRole('tab', { name: 'قيد الانتظار (3)' }).waitFor();
});
