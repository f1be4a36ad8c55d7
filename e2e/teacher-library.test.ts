/*
 * Follows a teacher through the library: a search in the folders, a filter in the programme, then
 * a board whose draft has to outlast a click beside the dialog, a reload, a refused save and a
 * lost network. The order matters, as the board saved without network is the one that is printed
 * and sent afterwards. A second phone, signed in as the student, shows the end of that path as a
 * single notification.
 */
import type { Route } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn, troubleOnce } from './phone';

const phone = phones();

it('a teacher looks a book up and writes a board, which reaches the student once', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  // Instead of opening the print dialog, the stub leaves a class on the body that the test can
  // look for. It is set on the context rather than the page, so that it also runs in the popup
  // that printing opens.
  await page.context().addInitScript(() => {
    window.print = () => document.body.classList.add('printed');
  });
  const boardsPath = '/rest/v1/course_boards';
  const button = (name: string) => page.getByRole('button', { name });
  await signIn(page, 'prof2');
  await page.getByText('صفحات أخرى').click();
  await page.getByRole('link', { name: 'مكتبتي' }).click();

  // What the user has closed stays closed when the list is read again.
  await button('Programme avancé').click();
  // Listening starts before the focus event is sent, so that even a quick response is caught.
  const read = page.waitForResponse(/library_folders/);
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await read;
  // The digits are Arabic-Indic for 10, so the search has to find 'leçon 10' whichever way the
  // number is written.
  await page.getByRole('searchbox').fill('leçon ١٠');
  await button('Mots de la leçon 10').waitFor();
  expect(await button('Niveau 3').count()).toBe(0);
  await page.getByRole('searchbox').fill('');
  await button('Niveau 3').waitFor();
  // The folder closed at the start must still hide this entry. It is checked only once Niveau 3 is
  // back, because count() doesn't wait and would also give 0 for a list not yet drawn.
  expect(await button('Al-Ajroumiyya').count()).toBe(0);

  await page.getByRole('tab', { name: 'البرنامج' }).click();
  await button('المستوى 2').click();
  await button('Lecture').click();
  expect(await button('les règles').count()).toBe(0);
  await button('كل المواد').click();
  await button('les règles').waitFor();

  // A new board, from the keys alone.
  await page.getByRole('tab', { name: 'سبورات الحصص' }).click();
  const dialog = page.getByRole('dialog');
  const type = async (...texts: string[]) => {
    for (const text of texts) {
      await page.keyboard.type(text);
      await page.keyboard.press('Enter');
    }
  };
  const cells = dialog.getByPlaceholder('العربية');
  await button('سبورة جديدة').press('Enter');
  await cells.focus();
  // The tags are typed as ordinary characters and have to come back as such on the printed sheet,
  // not as bold text.
  await type('سوق', 'marché', 'الجمع: أسواق', '<b>خبز</b>', 'pain');
  await page.mouse.click(200, 5); // beside the dialog
  await cells.nth(2).waitFor();
  await page.reload(); // as when the phone ends the app
  await page.getByRole('link', { name: 'مكتبتي' }).click();
  await page.getByRole('tab', { name: 'سبورات الحصص' }).click();
  await button('سبورة جديدة').press('Enter');
  await cells.nth(2).waitFor();
  await button('حفظ').press('Enter');
  await dialog.getByText('اختر الطالب المعني.').waitFor();
  await dialog.locator('select:focus').waitFor(); // the field that is missing
  // An option in a closed select doesn't count as visible, so the wait is for its presence in the
  // page. Typing the name earlier could find nobody to choose.
  await dialog.locator('option', { hasText: 'Adam' }).waitFor({ state: 'attached' });
  await page.keyboard.type('Adam');
  // This is a clear refusal, not a lost answer: the dialog has to stay open with an alert and with
  // its three cells.
  const refuse = (route: Route) => route.fulfill({ status: 403, json: { message: 'Refusé' } });
  await troubleOnce(page, 'POST', boardsPath, refuse);
  await button('حفظ').press('Enter');
  await dialog.getByRole('alert').waitFor();
  expect(await cells.count()).toBe(3);

  // Without network a draft waits, but nothing is sent.
  const boards = page.getByRole('tabpanel').getByRole('listitem');
  const board = boards.filter({ hasText: 'Adam Benali · 2 كلمة' });
  await page.context().setOffline(true);
  await button('حفظ').press('Enter');
  await board.getByRole('button', { name: 'إرسال' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'إغلاق' }).click();
  await page.context().setOffline(false);

  // Both start together, because the popup may open before the click resolves and a later wait
  // would miss it.
  const [sheet] = await Promise.all([page.waitForEvent('popup'), board.getByRole('button', { name: 'طباعة' }).click()]);
  await sheet.locator('.printed').getByText('<b>خبز</b>').waitFor();
  await sheet.close();

  // The board exists by now, so the trouble is set for PATCH instead of POST. A double tap comes
  // on top, and the student must still get one notification.
  await troubleOnce(page, 'PATCH', boardsPath);
  await board.getByRole('button', { name: 'إرسال' }).dblclick();
  await board.getByText('أُرسلت في').waitFor();
  await boards.filter({ hasText: 'Lina' }).getByRole('button', { name: 'حذف' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'حذف' }).click();
  await expect.poll(() => boards.count()).toBe(2);

  const student = await phone();
  await signIn(student, 'eleve');
  await bar(student).getByRole('button', { name: 'Notifications' }).click();
  const notice = student.getByText("2 mots notés par votre professeur. Vous pouvez le consulter et l'imprimer.");
  await notice.waitFor();
  expect(await notice.count()).toBe(1);
});
