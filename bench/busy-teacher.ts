/*
 * Gives a new teacher many students and lessons, then times three pages in a browser: lessons to
 * confirm, students and salary. The rows are written straight to the database of the backend that
 * also serves the page. The lessons of the salary month are added only after the first two pages
 * have been measured, so that they do not weigh on those.
 */
import type { Browser } from 'playwright-core';
import { createAccount } from '../backend/server/auth/accounts';
import type { Backend } from '../backend/server/backend';
import { PASSWORD, signIn } from '../e2e/phone';
import { currentSalaryPeriod, startOfParisDay } from '../src/teacher/salary/salary-period';
import { answerMs, asOnAPhone, median } from './phone';

/**
 * Fixed, so that both functions that fill the database and the account mean the same person.
 */
const TEACHER = '00000000-0000-4000-8000-000000000050';

/** 60 students, and 200 lessons in two months, of which the last twenty are not confirmed. */
async function addTeacher({ db }: Backend): Promise<void> {
  // The account and the profile below share this id, which ties the sign-in to the teacher's data.
  await createAccount(db, { id: TEACHER, email: 'occupe@nuvrel.test', password: PASSWORD });
  await db.full(async (tx) => {
    // Student ids are hashes of a numbered name, so later statements can compute them again
    // instead of reading them back. The teacher's language is Arabic, which is why the labels
    // looked for below are Arabic.
    await tx.query(
      `insert into profiles (id, email, first_name, role, preferred_lang)
       select $1::uuid, 'occupe@nuvrel.test', 'Idris', 'teacher', 'ar'
       union all select md5('eleve ' || n)::uuid, 'eleve' || n || '@x.test', 'Élève ' || n, 'student', 'fr' from generate_series(1, 60) n`,
      [TEACHER],
    );
    // SQL arrays start at 1: student 1 gets element 2, 'Langue arabe', and student 2 gets element
    // 1, 'Coran'.
    await tx.query(
      `insert into sessions (id, student_id, teacher_id, subject, status)
       select md5('suivie ' || n)::uuid, md5('eleve ' || n)::uuid, $1, (array['Coran', 'Langue arabe'])[1 + n % 2], 'active'
       from generate_series(1, 60) n`,
      [TEACHER],
    );
    // Lessons go back in steps of 7 hours, the newest one hour ago and the oldest 199 × 7 + 1 =
    // 1394 hours, about 58 days. They go round the 60 sessions: n = 59 falls on session 60, n = 60
    // on session 1 again. The first twenty are past but still 'scheduled', so they wait for
    // confirmation.
    await tx.query(
      `insert into courses (session_id, course_date, duration_min, status, note)
       select md5('suivie ' || 1 + n % 60)::uuid, now() - n * interval '7 hours' - interval '1 hour', 60,
         case when n < 20 then 'scheduled' else 'done' end, case when n % 5 = 0 then 'Son coupé' end
       from generate_series(0, 199) n`,
    );
  });
}

/** A salary month of 200 lessons more. */
async function fillSalaryMonth({ db }: Backend): Promise<void> {
  const { periodStart, periodEnd } = currentSalaryPeriod();
  await db.full(async (tx) => {
    await tx.query('insert into teachers (id) values ($1)', [TEACHER]);
    await tx.query('insert into teacher_payroll (teacher_id, hourly_rate) values ($1, 120)', [TEACHER]);
    // Spreads the lessons evenly over the period: in one of 30 days they are 3.6 hours apart, and
    // n = 199 still falls before the end. The ids returned by the first insert give each new
    // lesson its tracking row in the same statement.
    await tx.query(
      `with given as (
         insert into courses (session_id, course_date, duration_min, status)
         select md5('suivie ' || 1 + n % 60)::uuid, $2::timestamptz + n * ($3::timestamptz - $2::timestamptz) / 200, 60, 'done'
         from generate_series(0, 199) n returning id)
       insert into daily_tracking (course_id, created_by) select id, $1 from given`,
      [TEACHER, startOfParisDay(periodStart), startOfParisDay(periodEnd)],
    );
  });
}

/**
 * How long a page takes to open, and how long a tap on it takes to be answered.
 */
interface Opened {
  ms: number;
  tapMs: number;
}

/** A busy teacher's lessons to confirm, students and salary: how long each page takes to open, and to answer a tap. */
export async function busyTeacher(
  browser: Browser,
  address: string,
  backend: Backend,
): Promise<{ lessons: Opened; students: Opened; salary: Opened }> {
  await addTeacher(backend);
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  await page.goto(address);
  await signIn(page, 'occupe');
  const tile = page.getByRole('link', { name: 'حصص بانتظار التحقق' });
  await tile.waitFor();
  await page.waitForTimeout(1000);
  // Comes after the sign-in and a second of rest, so that neither is part of what is measured.
  await asOnAPhone(page);

  const ms = await answerMs(tile, 'Élève 2');
  const taps: number[] = [];
  // Opens the confirmation and cancels it, twice. Nothing gets confirmed, so the list is the same
  // for each round. The pattern stops at the dash because the button's name goes on after it.
  for (const [button, words] of [
    [/^تأكيد —/, 'حالة الدرس'],
    ['إلغاء'],
    [/^تأكيد —/, 'حالة الدرس'],
    ['إلغاء'],
  ] as const) {
    await page.waitForTimeout(500);
    taps.push(await answerMs(page.getByRole('button', { name: button, exact: true }).first(), words));
  }
  const lessons = { ms, tapMs: median(taps) };

  await page.getByRole('button', { name: 'رجوع' }).click();
  // The tap can only be timed once the page is open, so its value is filled in two lines later.
  const students = { ms: await answerMs(page.getByRole('link', { name: 'طلابي' }), 'Élève 1'), tapMs: 0 };
  await page.waitForTimeout(500);
  students.tapMs = await answerMs(page.locator('summary', { hasText: 'Élève 1' }).first());

  // The salary page has not been opened yet in this context, so it meets these lessons on its
  // first visit.
  await fillSalaryMonth(backend);
  await page.getByRole('button', { name: 'رجوع' }).click();
  const salary = { ms: await answerMs(page.getByRole('link', { name: 'راتبي' }), 'المجموع الصافي'), tapMs: 0 };
  await page.waitForTimeout(500);
  salary.tapMs = await answerMs(page.locator('summary', { hasText: 'الحصص المحتسبة' }));
  await context.close();
  return { lessons, students, salary };
}
