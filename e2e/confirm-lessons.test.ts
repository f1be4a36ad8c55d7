import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

/** Opens the confirmation of a student's lesson, the earliest or the latest, and answers the question on lateness. */
async function open(page: Page, student: string, late?: string, which: 'first' | 'last' = 'first') {
  const confirm = page.getByRole('row', { name: student }).getByRole('button', { name: /^تأكيد/ });
  await confirm[which]().click();
  await page.getByText(late ? 'نعم، تأخرت' : 'لا، في الموعد').click();
  if (late) await page.getByLabel('عدد دقائق التأخر').fill(late);
  await page.getByRole('button', { name: 'التالي : المتابعة اليومية' }).dblclick(); // the second tap saves nothing
}

/** Whether the next tap shows another button under the finger, for who taps again. */
const uncovers = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<boolean>((tell) => {
        const look = ({ clientX, clientY }: MouseEvent) =>
          tell(document.elementFromPoint(clientX, clientY)!.closest('button') !== null);
        const once = { once: true, capture: true };
        addEventListener('click', (tap) => addEventListener('focusin', () => look(tap), { once: true }), once);
      }),
  );

/** What a screen reader says by itself from the next load on, apart from what an open dialog hides. */
async function listen(page: Page): Promise<() => Promise<string[]>> {
  await page.addInitScript(() => {
    const heard: string[] = Object.assign(window, { heard: [] }).heard;
    const attach = Element.prototype.attachShadow;
    Element.prototype.attachShadow = function (init) {
      const place = attach.call(this, init);
      new MutationObserver(() => {
        const hidden = document.querySelector('dialog:modal') && !this.closest('dialog');
        if (place.textContent && !hidden) heard.push(place.textContent);
      }).observe(place, { childList: true, subtree: true });
      return place;
    };
  });
  return () => page.evaluate(() => (window as unknown as { heard: string[] }).heard);
}

it('lets a teacher confirm lessons in a few taps, with a network that comes and goes, and families read them', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  const heard = await listen(page);
  await signIn(page, 'prof');
  await page.getByRole('link', { name: 'حصص بانتظار التحقق' }).click();

  await open(page, 'Adam Benali');
  await page.getByRole('dialog').getByRole('button', { name: 'رجوع' }).click();
  const next = uncovers(page);
  await page.getByRole('button', { name: 'التالي : المتابعة اليومية' }).click();
  expect(await next).toBe(false);
  const save = page.getByRole('button', { name: 'حفظ', exact: true });
  const remarks = page.getByLabel('ملاحظات الأستاذ');
  const verses = () =>
    page
      .getByRole('dialog')
      .getByRole('textbox')
      .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value).slice(0, -1));
  await remarks.fill('أحسنت يا آدم');
  const passages = await verses();
  expect(passages.filter(Boolean).length).toBeGreaterThan(3);
  await page.context().setOffline(true);
  await save.click();
  await page.getByRole('alert').getByText('لا يوجد اتصال بالإنترنت').waitFor();
  expect(await remarks.inputValue()).toBe('أحسنت يا آدم');
  await page.context().setOffline(false);
  await page.reload(); // the phone has ended the app
  await page.getByRole('link', { name: 'حصص بانتظار التحقق' }).click();
  await page
    .getByRole('row', { name: 'Adam Benali' })
    .getByRole('button', { name: /^تأكيد/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'التالي : المتابعة اليومية' }).click();
  expect(await remarks.inputValue()).toBe('أحسنت يا آدم');
  await save.dblclick();
  await page.getByText('تم تأكيد الدرس مع حفظ المتابعة.').waitFor();
  await page.getByText('Cours validé : Adam Benali · Coran').waitFor();

  // The next lesson of the session begins where this one was planned to.
  await open(page, 'Adam Benali');
  await page.getByText('تمت التعبئة من آخر حصة').waitFor();
  expect(await verses()).toEqual(passages);
  expect(await remarks.inputValue()).toBe('');
  const cancel = page.getByRole('button', { name: 'إلغاء' });
  await cancel.click();

  // What was given up is gone; closed in another way it waits, but never ready to count an absence.
  const reopen = page
    .getByRole('row', { name: 'Adam Benali' })
    .getByRole('button', { name: /^تأكيد/ })
    .first();
  const absent = page.getByRole('radio', { name: /غياب غير مبرر/ });
  const waited = page.getByRole('checkbox');
  await reopen.click();
  await absent.waitFor();
  expect(await page.getByRole('radio', { checked: true }).count()).toBe(1);
  await absent.check();
  await waited.check();
  await page.keyboard.press('Escape');
  await reopen.click();
  expect([await absent.isChecked(), await waited.isChecked()]).toEqual([true, false]);
  await cancel.click();

  await open(page, 'Sarah Collins', '٧');
  const student = (name: string) => page.getByRole('radiogroup', { name: new RegExp(`^${name}`) });
  await student('Youssef Amrani').getByText('غياب مبرر', { exact: true }).click();
  await student('Omar Diallo').getByText('غياب غير مبرر').click();
  await page.getByRole('radiogroup', { name: 'التقييم — Sarah Collins' }).getByText('ممتاز').click();
  const before = (await heard()).length;
  await page.getByRole('button', { name: 'تأكيد الكل' }).press('Enter');
  const saved = 'تم تأكيد الدرس مع حفظ المتابعة.';
  await expect.poll(async () => (await heard()).slice(before)).toEqual([saved]); // once the dialog has closed
  // The lesson's line has gone with its button: the next Tab leads to the next lesson.
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).toBe('H2');
  await page.getByRole('cell', { name: /Professeur en retard de 7 min\. 2 eleve\(s\)/ }).waitFor();

  // One that was written with a template is changed in it.
  await open(page, 'Rayan');
  const mistakes = page.getByLabel('عدد الأخطاء');
  await mistakes.fill('');
  await mistakes.pressSequentially('١٫٥');
  expect(await mistakes.inputValue()).toBe('1.5');
  await save.click();
  await page.getByText('تم تأكيد الدرس مع حفظ المتابعة.').waitFor();

  // An exam is planned once, whatever becomes of the confirmation.
  const plan = async () => {
    await open(page, 'Omar Diallo', undefined, 'last');
    await page.getByRole('button', { name: 'امتحان في الدرس القادم' }).click();
    await page.getByRole('radio', { name: 'النصف الأول' }).check();
  };
  const send = page.getByRole('button', { name: 'إرسال الامتحان' });
  await plan();
  await send.click();
  await page.getByRole('button', { name: 'OK' }).click();
  await cancel.click();
  await plan();
  await page.getByText('تمت برمجة الامتحان').waitFor();
  expect(await send.isDisabled()).toBe(true);
  await page.reload();

  const family = await phone();
  await signIn(family, 'eleve');
  await family.getByRole('link', { name: 'Suivi' }).click();
  await family.locator('summary', { hasText: 'Coran' }).first().click();
  await family.getByText('أحسنت يا آدم').waitFor();
});
