/*
 * Checks that lesson states follow the true time when a phone's clock is an hour off. The setup
 * signs in as the office over HTTP and stores a session with three lessons, placed around the real
 * time of the test process. Each case then opens a student's and a teacher's page with a shifted
 * `Date` and waits for the buttons that the true time calls for. A wait that times out is the
 * failure.
 */
import { beforeAll, expect, inject, it } from 'vitest';
import { person } from '../backend/demo/people';
import { moveDate } from './move-date';
import { PASSWORD, phones, signIn } from './phone';

const phone = phones();
const HOUR = 3_600_000;
const MINUTE = 60_000;

/** The office gives Hafsa a session with Yahya: one lesson is running, and at two others an hour makes the difference. */
beforeAll(async () => {
  // Fails the setup at the first refused request, so that no case runs on half of the data. The
  // answer comes back as text, and only the sign-in's is parsed.
  const post = async (path: string, data: object, headers = {}) => {
    const json = { 'content-type': 'application/json', ...headers };
    const answer = await fetch(inject('address') + path, { method: 'POST', headers: json, body: JSON.stringify(data) });
    expect(answer.ok).toBe(true);
    return answer.text();
  };
  const login = { email: 'admin@nuvrel.test', password: PASSWORD };
  const { access_token } = JSON.parse(await post('/auth/v1/token?grant_type=password', login)) as Record<
    string,
    string
  >;
  const office = { authorization: `Bearer ${access_token}` };
  const id = crypto.randomUUID();
  const people = { student_id: person('hafsa'), teacher_id: person('yahya') };
  // Gives a day in UTC, as `toISOString` writes it. From `day(-7)` to `day(21)` the session spans
  // the three lessons.
  const day = (days: number) => new Date(Date.now() + days * 24 * HOUR).toISOString().slice(0, 10);
  const session = { id, ref: 'NVR-1990', subject: 'Coran', mode: 'individuel', start_date: day(-7), end_date: day(21) };
  await post('/rest/v1/sessions', { ...session, ...people }, office);
  // With 60 minutes each, the first lesson ended 5½ hours ago and the second is 10 minutes in.
  // Read by a phone an hour fast, the second would be over (70 minutes in) and the third 23½ hours
  // away instead of 24½; on a slow one the second would start in 50 minutes.
  const starts = [-6.5 * HOUR, -10 * MINUTE, 24.5 * HOUR].map((ms) => new Date(Date.now() + ms).toISOString());
  const lessons = starts.map((course_date) => ({ session_id: id, course_date, teacher_id: people.teacher_id }));
  await post(
    '/rest/v1/courses',
    lessons.map((lesson) => ({ ...lesson, duration_min: 60 })),
    office,
  );
});

it.each([
  ['fast', HOUR],
  ['slow', -HOUR],
])('shows what is true on phones that are an hour %s', async (_how, wrong) => {
  const wrongPhone = async (account: string) => {
    const page = await phone();
    // An init script runs only in documents loaded after it is added, hence the reload before
    // anybody signs in.
    await page.context().addInitScript(moveDate, wrong);
    await page.reload();
    await signIn(page, account);
    return page;
  };
  const student = await wrongPhone('nouvelle');
  await student.getByRole('button', { name: 'Rejoindre le cours' }).waitFor();
  await student.getByRole('button', { name: 'Faire une démarche' }).click();
  await student.getByRole('button', { name: 'Déclarer une absence' }).click();
  await student
    .getByRole('dialog')
    .getByRole('button', { name: /Yahya Saleh/ })
    .last()
    .click();
  await student.getByRole('button', { name: 'Demander un rattrapage' }).waitFor();

  const teacher = await wrongPhone('prof.nuit');
  await teacher.getByRole('button', { name: 'الدخول إلى الحصة' }).first().waitFor();
  await teacher.getByRole('link', { name: 'حصص بانتظار التحقق' }).click();
  const confirm = teacher.getByRole('row', { name: 'Hafsa Lopez' }).getByRole('button', { name: /^تأكيد/ });
  // `nth` counts from zero, so this waits until the row has at least two buttons.
  await confirm.nth(1).waitFor(); // of the running lesson, and of the one that ended 5½ hours ago
});
