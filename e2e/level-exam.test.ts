/*
 * Plans a level exam over the backend's HTTP interface, then lets a student hand in an unplanned
 * test and that exam, a teacher mark the exam, and the student find the next level. The two phones
 * share nothing but the backend, so the steps only work in this order: the exam must exist before
 * the student signs in, and must be sent before the teacher can open it. Locators are kept in
 * constants and looked up anew at each use, which lets one sheet and one send button serve several
 * openings of the dialog.
 */
import { expect, inject, it } from 'vitest';
import { person } from '../backend/demo/people';
import { bar, PASSWORD, phones, signIn, troubleOnce } from './phone';

const phone = phones();

/** Mariam has planned it for a lesson in September: it was sat, and never handed in. */
async function planExam() {
  // The answer is returned as text because only the sign-in answer is parsed; the caller of the
  // insert ignores it. A status outside 200 to 299 fails the test here, before any phone is
  // opened.
  const post = async (path: string, data: object, headers = {}) => {
    const json = { 'content-type': 'application/json', ...headers };
    const answer = await fetch(inject('address') + path, { method: 'POST', headers: json, body: JSON.stringify(data) });
    expect(answer.ok).toBe(true);
    return answer.text();
  };
  const login = { email: 'prof2@nuvrel.test', password: PASSWORD };
  const signedIn = await post('/auth/v1/token?grant_type=password', login);
  const { access_token } = JSON.parse(signedIn) as { access_token: string };
  const people = { created_by: person('mariam'), teacher_id: person('mariam'), student_id: person('sarah') };
  const lesson = { course_at: '2026-09-12T10:00:00Z', subject: 'Coran' };
  const level = { exam_program: 'nuvrel', exam_level: '4', exam_part: 'second_half' };
  const exam = { title: 'Niveau 4 — Deuxième moitié', kind: 'examen', ...people, ...lesson, ...level };
  // The row is inserted with the token from the sign-in just before, so the request is made as the
  // teacher and not anonymously.
  await post('/rest/v1/book_homeworks', exam, { authorization: `Bearer ${access_token}` });
}

it('a test sent with the nearest button stays one; the level exam that waits is sent by its name, and its mark leads to the next level', async () => {
  await planExam();
  const student = await phone({ locale: 'en-GB' });
  await signIn(student, 'adulte');
  await bar(student).getByText('My homework').or(bar(student).getByText('Homework')).first().click();
  // The stored title is French, yet the row is sought by its English name on this en-GB phone, so
  // the visible name cannot be the stored title as it stands.
  const exam = student.getByRole('main').getByRole('listitem').filter({ hasText: 'Level 4 — Second half' });
  await exam.getByText('Exam planned for').waitFor();
  const copy = { name: 'copy.png', mimeType: 'image/png', buffer: Buffer.from('copy') };
  const sheet = student.getByRole('dialog', { name: 'Send homework' });
  const send = sheet.getByRole('button', { name: 'Send my exam' });
  async function attach() {
    await student.getByLabel('Attach your homework').setInputFiles(copy);
    await sheet.getByText('An exam', { exact: true }).click();
    await sheet.getByText('For which exam?').first().waitFor();
  }
  await attach();
  await sheet.getByRole('radio', { name: 'Another exam' }).click();
  await sheet.getByRole('radio', { name: 'Quran', exact: true }).click();
  await sheet.getByRole('button', { name: 'Title (optional)' }).click();
  await sheet.getByLabel('Title (optional)').fill('Vocabulary test');
  await send.click();
  await sheet.waitFor({ state: 'detached' });
  const test = student.getByRole('main').getByRole('listitem').filter({ hasText: 'Vocabulary test' });
  await test.getByText('Sent', { exact: true }).waitFor();

  // The second file goes to the waiting exam. The sheet is closed without sending, and the
  // attached page then has to be found again both through the link and through the button that
  // offer to continue.
  await attach();
  await sheet.getByRole('radio', { name: 'Level 4 — Second half' }).click();
  await sheet.getByRole('button', { name: 'Close' }).click();
  const goOn = { name: 'Pages not sent yet: continue' };
  await student.getByRole('main').getByRole('link', goOn).click();
  await student.getByRole('main').getByRole('button', goOn).click();
  const copySheet = student.getByRole('dialog', { name: 'Level 4 — Second half' });
  await copySheet.getByRole('button', { name: 'Page 1', exact: true }).waitFor();
  await copySheet.getByRole('button', { name: 'Close' }).click();
  await bar(student).getByText('My homework').or(bar(student).getByText('Homework')).first().click();
  await student.getByRole('button', goOn).click();
  // The trouble is arranged just before the click it is meant for. There is one click on send
  // after it, so the exam has to reach "Sent" without a second press.
  await troubleOnce(student, 'POST', '/rest/v1/book_homework_submissions');
  await send.click();
  await sheet.waitFor({ state: 'detached' });
  await exam.getByText('Sent', { exact: true }).waitFor();
  // One entry must remain: the planned exam itself has become the sent one, with no second item of
  // the same name beside it.
  expect(await exam.count()).toBe(1);

  const teacher = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(teacher, 'prof2');
  await bar(teacher).getByText('الواجبات').click();
  await teacher.getByRole('main').getByText('Sarah Collins').click();
  await teacher.getByRole('main').getByRole('button', { name: 'المستوى 4' }).click();
  const dialog = teacher.getByRole('dialog');
  await dialog.getByRole('button', { name: 'استلمت جميع الملفات' }).click();
  await dialog.getByLabel('علامة العمل').fill('17');
  await dialog.getByRole('button', { name: 'حفظ التصحيح' }).click();
  await dialog.getByRole('link', { name: 'فتح هذه العلامة' }).click();
  await dialog.getByRole('button', { name: 'حفظ', exact: true }).click();
  // The student's phone loads the app again right after this, so the teacher's change has to be
  // confirmed first; otherwise the next level might be looked for too early.
  await dialog.getByText('تم تعديل العلامة.').waitFor();

  await student.goto('/');
  await student.getByText('Other pages').click();
  await student.getByRole('link', { name: 'My books & tests' }).click();
  await student.getByRole('heading', { name: 'Level 5' }).waitFor();
});
