import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

const phone = phones();

/** The backend does as the next such request asks, but this phone gets no answer. */
async function loseOneAnswer(page: Page, method: string, path: string) {
  let lost = false;
  await page.route(`**${path}**`, async (route) => {
    if (lost || route.request().method() !== method) return route.fallback();
    lost = true;
    await route.fetch();
    return route.abort();
  });
}

it('a teacher confirms the files, gives a mark and a remark; the student hears of each once, though answers are lost', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(page, 'prof2');
  await bar(page).getByText('الواجبات').click();
  const main = page.getByRole('main');
  await main.getByRole('searchbox').fill('sarah');
  await main.getByText('Sarah Collins').click();
  await main.getByRole('button', { name: 'Ayat al-Kursi' }).click();
  const dialog = page.getByRole('dialog');

  await loseOneAnswer(page, 'PATCH', '/rest/v1/book_homework_submissions');
  await dialog.getByRole('button', { name: 'الملفات المستلمة ناقصة' }).dblclick();
  await dialog.getByText('الاستلام: ملفات ناقصة').waitFor();

  const save = dialog.getByRole('button', { name: 'حفظ التصحيح' });
  expect(await save.isDisabled()).toBe(true);
  const mark = dialog.getByLabel('علامة العمل');
  await mark.fill('٢٠٫٥');
  await save.click();
  await dialog.getByText('علامة غير صالحة').waitFor();
  await mark.fill('١٧٫٥');
  await dialog.getByLabel('التقدير').fill('Belle voix, continue.');

  await page.context().setOffline(true);
  await save.click();
  await dialog.getByText('لا يوجد اتصال بالإنترنت').waitFor();
  await page.context().setOffline(false);
  // What was typed outlives the dialog.
  await page.keyboard.press('Escape');
  await main.getByRole('button', { name: 'Ayat al-Kursi' }).click();
  expect(await mark.inputValue()).toBe('17.5');

  await loseOneAnswer(page, 'PATCH', '/rest/v1/book_homework_submissions');
  await save.click();
  await dialog.getByText('سيتم إعلام الطالب.').waitFor();
  await page.keyboard.press('Escape');
  await main.getByRole('button', { name: /Ayat al-Kursi.*مُصحَّح/ }).waitFor();

  const student = await phone();
  await signIn(student, 'adulte');
  await bar(student).getByText('Alerts').or(bar(student).getByText('Notifications')).first().click();
  const notices = student.getByRole('main').getByRole('listitem');
  await notices.filter({ hasText: '17.5/20' }).first().waitFor();
  expect(await notices.filter({ hasText: '17.5/20' }).count()).toBe(1);
  expect(await notices.filter({ hasText: 'not received all your files' }).count()).toBe(1);
});
