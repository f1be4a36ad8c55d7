/*
 * Narrows a teacher's list to one student, then works in two dialogs: the earlier lessons with
 * their subject filter, and the marks, where one is added, changed and deleted. Adding it is held
 * up by a missing field, then by a 503 on the profiles, then by a troubled POST, and still a
 * single mark may be listed. The locators are looked up anew at each use, so dialog serves for
 * whichever of the two is open.
 */
import { expect, it } from 'vitest';
import { phones, signIn, troubleOnce } from './phone';

const phone = phones();

it('a teacher finds a student, reads earlier lessons and gives one mark, though its answer is lost', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(page, 'prof');
  await page.getByRole('link', { name: 'طلابي' }).click();
  const students = page.getByRole('main').getByRole('group');
  // Waits for at least five groups, so that the fall to one comes from the search and not from a
  // list still loading.
  await students.nth(4).waitFor();
  await page.getByRole('searchbox').fill('rayan التجويد');
  await expect.poll(() => students.count()).toBe(1);
  await students.locator('summary').click();

  await page.getByRole('button', { name: 'المتابعة', exact: true }).click();
  const dialog = page.getByRole('dialog');
  const lessons = dialog.getByRole('listitem');
  await lessons.first().waitFor();
  // The full number is noted before filtering. Choosing القرآن has to give it back, which works
  // because the lessons listed for this student are of that subject and the Arabic one is empty.
  const all = await lessons.count();
  await dialog.getByRole('button', { name: 'اللغة العربية' }).click();
  await dialog.getByText('لا توجد متابعة في هذه الفترة أو هذه المادة.').waitFor();
  await dialog.getByRole('button', { name: 'القرآن' }).click();
  expect(await lessons.count()).toBe(all);
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'علامة', exact: true }).click();
  const save = dialog.getByRole('button', { name: 'حفظ' });
  await dialog.getByRole('button', { name: 'إضافة علامة' }).click();
  await dialog.getByLabel('البرنامج المدروس').selectOption('nuvrel');
  await dialog.getByLabel('المستوى', { exact: true }).selectOption('tamhidi_b');
  await dialog.getByRole('radio', { name: 'اختبار كامل' }).click();
  await save.click();
  await dialog.getByText('علامة واحدة على الأقل مطلوبة').waitFor();
  // Arabic-Indic digits with the Arabic decimal sign, to be read as 14.5, which is how the mark is
  // listed after saving.
  await page.keyboard.type('١٤٫٥'); // the field that is missing has the focus
  await dialog.getByText('جيد — حسن').waitFor();

  // Whether the exam counts for the level rests on the level. Other journeys read profiles too: only this page fails.
  const profiles = '**/rest/v1/profiles?**';
  await page.route(profiles, (route) => route.fulfill({ status: 503, json: {} }));
  await save.click();
  await dialog.getByRole('alert').waitFor();
  expect(await dialog.getByRole('alert').textContent()).toContain('الخدمة متوقفة مؤقتًا');
  // Lifted before the next try, since the 503 would otherwise meet that one too.
  await page.unroute(profiles);

  await troubleOnce(page, 'POST', '/rest/v1/student_evaluations');
  await save.dblclick();
  await dialog.getByText('تمت إضافة العلامة.').waitFor();
  const marks = dialog.getByRole('listitem');
  await marks.filter({ hasText: '14.5' }).waitFor();
  // The lost answer and the second tap could each have stored one more mark. As count() doesn't
  // wait, the 14.5 is awaited first.
  expect(await marks.count()).toBe(1);

  await dialog.getByRole('button', { name: 'تعديل' }).click();
  await dialog.getByLabel('العلامة شفوي').fill('17');
  await save.click();
  await marks.filter({ hasText: '17' }).waitFor();
  await dialog.getByRole('button', { name: 'حذف' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'حذف' }).click();
  await dialog.getByText('لا توجد علامات لهذا الطالب بعد.').waitFor();
});
