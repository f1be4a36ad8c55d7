/*
 * Checks that a teacher's work is neither lost nor doubled when answers go missing or the app ends
 * in the middle of sending. The first test corrects a homework through such trouble, then signs in
 * as the student and counts the notices. The second sends files and exam papers, replaces the page
 * before the answer comes, and sends another one from the new page. There the current page is kept
 * in a variable that changes, and the helpers read it afresh at each call.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn, troubleOnce, withoutAnswer } from './phone';

const phone = phones();

it('a teacher confirms the files, gives a mark and a remark; the student hears of each once, though answers are lost', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(page, 'prof2');
  await bar(page).getByText('الواجبات').click();
  const main = page.getByRole('main');
  await main.getByRole('searchbox').fill('sarah');
  await main.getByText('Sarah Collins').click();
  await main.getByRole('button', { name: 'Ayat al-Kursi' }).click();
  const dialog = page.getByRole('dialog');

  await troubleOnce(page, 'PATCH', '/rest/v1/book_homework_submissions');
  // The double click must still lead to one notice for the student, which is counted at the end.
  await dialog.getByRole('button', { name: 'الملفات المستلمة ناقصة' }).dblclick();
  await dialog.getByText('الاستلام: ملفات ناقصة').waitFor();

  const save = dialog.getByRole('button', { name: 'حفظ التصحيح' });
  expect(await save.isDisabled()).toBe(true);
  const mark = dialog.getByLabel('علامة العمل');
  // This is 20.5 in Arabic digits, above the 20 that marks are given out of, so it is turned down.
  // The next one, 17.5, is accepted.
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
  // The mark typed in Arabic digits comes back in Western ones.
  expect(await mark.inputValue()).toBe('17.5');

  await troubleOnce(page, 'PATCH', '/rest/v1/book_homework_submissions');
  await save.click();
  await dialog.getByText('سيتم إعلام الطالب.').waitFor();
  await page.keyboard.press('Escape');
  await main.getByRole('button', { name: /Ayat al-Kursi.*مُصحَّح/ }).waitFor();

  const student = await phone();
  await signIn(student, 'adulte');
  await bar(student).getByText('Alerts').or(bar(student).getByText('Notifications')).first().click();
  const notices = student.getByRole('main').getByRole('listitem');
  for (const hasText of ['17.5/20', 'not received all your files']) {
    // Counting doesn't wait, so the first notice is awaited before checking that there is no
    // second.
    await notices.filter({ hasText }).first().waitFor();
    expect(await notices.filter({ hasText }).count()).toBe(1);
  }
});

/** The backend does as the next such request asks, and the phone ends the app before the answer. */
async function endDuring(page: Page, path: string, act: () => Promise<void>): Promise<Page> {
  // Settles from inside the route's handler, which runs only once the action has sent its request;
  // awaiting it any earlier would wait forever.
  const arrived = new Promise<void>((resolve) => {
    void troubleOnce(page, 'POST', path, async (route) => {
      await withoutAnswer(route);
      resolve();
    });
  });
  await act();
  await arrived;
  // The new page belongs to the same context, so what the app stored in the browser is still
  // there, while everything it held in memory is gone with the old page.
  const next = await page.context().newPage();
  await page.close();
  await next.goto('/');
  return next;
}

it('what a teacher sent as the phone ended the app stays, and the next is another one', async () => {
  let page = await phone();
  await signIn(page, 'prof2');
  // A function rather than a fixed locator: the page is replaced during the test, and a locator
  // stays tied to the page it was made from.
  const form = () => page.getByRole('dialog').last();
  const send = () => form().getByRole('button', { name: 'إرسال إلى الطالب' }).click();
  const choose = (name: string) =>
    form()
      .locator('input[type=file]:not([capture])')
      .setInputFiles({ name, mimeType: 'image/png', buffer: Buffer.from(name) });

  // Files for a student, then for another.
  const give = async (student: string, title: string) => {
    await bar(page).getByText('الواجبات').click();
    await page.getByRole('main').getByRole('button', { name: 'إرسال ملف إلى طالب' }).click();
    await form().getByRole('button', { name: student }).click();
    await form().getByLabel('العنوان').fill(title);
    await choose(`${title}.png`);
  };
  await give('Adam Benali', 'Fiche 1');
  page = await endDuring(page, '/rest/v1/book_homeworks', send);
  // The second student and title differ from the first, so the list can show whether the
  // interrupted sending was kept and the new one stored apart from it.
  await give('Lina Benali', 'Fiche 2');
  await send();
  await form().getByText('تم الإرسال').waitFor();
  await form().getByText('أُرسلت مؤخراً').click();
  await form().getByRole('listitem').filter({ hasText: 'Fiche 2' }).getByText('Lina Benali').waitFor();
  await form().getByRole('listitem').filter({ hasText: 'Fiche 1' }).getByText('Adam Benali').waitFor();

  // The paper of one exam held in class, then of the next.
  const sent = () => page.getByRole('tab', { name: /المُرسَلة \(/ });
  const photograph = async (name: string) => {
    await page.goto('/');
    await page.getByText('صفحات أخرى').click();
    await page.getByRole('link', { name: 'امتحانات للإرسال' }).click();
    await sent().waitFor();
    // Reads the count out of the tab's label: a label ending in (3) gives 3, and one without
    // digits gives 0.
    const before = Number(/\d+/.exec(await sent().innerText()));
    await page.getByRole('button', { name: 'امتحان ورقي' }).click();
    await form().getByRole('button', { name: 'Lina Benali' }).click();
    // The form has to start with no pages, or those of the interrupted exam would be sent along
    // with the next.
    await form().getByText('0 صفحة').waitFor();
    await choose(name);
    return before;
  };
  const before = await photograph('1.png');
  page = await endDuring(page, '/rest/v1/corrected_exams', send);
  // If 3 were sent at first, the tab must now say 4, although the answer to that sending never
  // came; the next sending makes it 5.
  expect(await photograph('2.png')).toBe(before + 1);
  await send();
  await page.getByRole('tab', { name: `المُرسَلة (${before + 2})` }).waitFor();
});
