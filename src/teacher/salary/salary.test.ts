/*
 * Checks a teacher's monthly pay, as the salary service loads it, against a reckoning in SQL and
 * against small months laid out by hand. One backend and one teacher, PROF, serve all the tests:
 * beforeAll fills September to December 2026, and the tests themselves add June, July and August.
 * They have to run in the order written, since later ones rely on rows that earlier ones insert
 * and on the SQL function being back under its own name. The last two turn to failing parts and to
 * what other accounts can read.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createAccount } from '../../../backend/server/auth/accounts';
import { openTestPage } from '../../../testing/test-page';

/**
 * The service and the client are imported dynamically because static imports would be evaluated
 * before openTestPage has run.
 */
const page = await openTestPage();
const { loadSalaryMonth, loadSalaryMonths } = await import('./salary-service');
const { backendClient } = await import('../../core/backend-client');

const PROF = '00000000-0000-4000-8000-0000000000aa';
const sql = <T>(text: string, values?: unknown[]) => page.backend.db.full((tx) => tx.query<T & object>(text, values));

/** Lessons of every kind from September to December, some of them around the midnight at which a month ends. */
beforeAll(async () => {
  await createAccount(page.backend.db, { id: PROF, email: 'paie@nuvrel.test', password: 'nuvrel-demo' });
  await sql(
    `insert into profiles (id, email, first_name, role) values ('${PROF}', 'paie@nuvrel.test', 'Idris', 'teacher')`,
  );
  await sql(`insert into teachers (id) values ('${PROF}')`);
  await sql(`insert into teacher_payroll (teacher_id, hourly_rate) values ('${PROF}', 117.35)`);
  // Session 'paie 0' is PROF's own and 'paie 1' the colleague's. Among the lessons below, n = 10
  // stays with the colleague, n = 20 is given by PROF in his place, and n = 15 belongs to PROF's
  // session but is given by the colleague.
  await sql(`insert into sessions (id, student_id, teacher_id, subject)
    select md5('paie ' || n)::uuid, (select id from profiles where email = 'eleve@nuvrel.test'),
      case n when 0 then '${PROF}'::uuid else (select id from profiles where email = 'prof@nuvrel.test') end, 'Coran'
    from generate_series(0, 1) n`);
  // Of the colleague's session, some lessons are given in his place; of the own session, some by him.
  await sql(`insert into courses (id, session_id, teacher_id, course_date, duration_min, status, payroll_excluded)
    select md5('cours ' || n)::uuid, md5('paie ' || (n % 10 = 0)::int)::uuid,
      case when n % 20 = 0 then '${PROF}'::uuid
        when n % 15 = 0 or n % 37 = 0 then (select id from profiles where email = 'prof@nuvrel.test') end,
      '2026-09-01T00:10Z'::timestamptz + n * interval '160 minutes', (array[20, 30, 45, 60, 90])[1 + n % 5],
      case when n % 11 = 0 then 'absent_unjustified' when n % 13 = 0 then 'absent_justified' else 'done' end, n % 17 = 0
    from generate_series(1, 1040) n`);
  // Paris is back on winter time that night, so these are 22:30 and 23:30 UTC of the same 25
  // October. Cutting the month by the UTC date would put both into October; by the Paris date the
  // second one belongs to November.
  await sql(`insert into courses (id, session_id, course_date, duration_min, status) values
    (md5('avant minuit')::uuid, md5('paie 0')::uuid, '2026-10-25 23:30 Europe/Paris', 50, 'done'),
    (md5('après minuit')::uuid, md5('paie 0')::uuid, '2026-10-26 00:30 Europe/Paris', 35, 'done')`);
  // Has to follow both inserts of lessons, as it reads them back. Lessons done on the 9th of a
  // month get no tracking, which leaves some that byHand must not pay.
  await sql(`insert into daily_tracking (course_id, created_by)
    select id, '${PROF}' from courses where session_id in (md5('paie 0')::uuid, md5('paie 1')::uuid)
      and status = 'done' and extract(day from course_date) <> 9`);
  await sql(`insert into teacher_salary_adjustments (teacher_id, year, month, type, category, amount)
    select '${PROF}', 2026, month, type, category, amount from generate_series(9, 12) month,
      (values ('bonus', 'teacher_of_month', 500), ('bonus', 'Matériel', 120.55), ('deduction', 'Avance', 75.25)) a (type, category, amount)`);
  // Both ends are inclusive: October has Transport and Ancienneté, 210.4 + 60 = 270.4. The 999
  // enters none of the expected sums; every month tested already has a Matériel bonus of its own
  // among the adjustments above.
  await sql(`insert into teacher_recurring_bonuses (teacher_id, category, amount, debut, fin) values
    ('${PROF}', 'Transport', 210.4, '2026-10', null), ('${PROF}', 'Matériel', 999, null, null), ('${PROF}', 'Ancienneté', 60, null, '2026-10')`);
  await sql('delete from salary_periods'); // no month is closed
  // The full instalment is expected in all four months, although 4 × 333.33 is more than the 1000
  // remaining: nothing lowers `remaining` between them.
  await sql(`insert into teacher_loans (teacher_id, monthly_installment, remaining) values ('${PROF}', 333.33, 1000)`);
  // Dates near the month ends: 28 October counts in November and 28 November in December, so
  // October has no penalty. The cancelled 180 minutes must not count at all.
  await sql(`insert into teacher_penalties (teacher_id, infraction_date, reason_key, deduction_minutes, status) values
    ('${PROF}', '2026-09-30', 'phone_use', 25, 'active'), ('${PROF}', '2026-10-28', 'late_over_5min', 35, 'active'),
    ('${PROF}', '2026-11-03', 'phone_use', 180, 'cancelled'), ('${PROF}', '2026-11-28', 'late_not_declared', 50, 'active')`);
});
afterAll(() => page.backend.close());

/** As somebody at the office would reckon it. */
async function byHand(
  from: string,
  to: string,
  month: number,
  recurring: number,
): Promise<{ lessons: number; net: number }> {
  // A lesson belongs to whoever gave it, else to the session's teacher. An unjustified absence is
  // paid without tracking, a lesson done only with it. From October each paid lesson adds 5
  // minutes: 200 lessons would make 1000 × 117.35 / 60 = 1955.83. That bonus and the penalties are
  // rounded to the cent on their own before the total is; rounding just once could shift the net
  // by a cent.
  const [pay] = await sql<{ lessons: number; net: string }>(
    `with paid as (
      select duration_min from courses c join sessions s on s.id = c.session_id
      where coalesce(c.teacher_id, s.teacher_id) = $1 and c.payroll_excluded is not true
        and (c.course_date at time zone 'Europe/Paris')::date between $2 and $3
        and (c.status = 'absent_unjustified'
          or c.status = 'done' and c.id in (select course_id from daily_tracking)))
    select count(*)::int as lessons, round(
      sum(duration_min) * 117.35 / 60
      + case when $4 >= 10 then round(5 * count(*) * 117.35 / 60, 2) else 0 end
      - round((select coalesce(sum(deduction_minutes), 0) from teacher_penalties
          where teacher_id = $1 and status = 'active' and infraction_date between $2 and $3) * 117.35 / 60, 2)
      + 500 + 120.55 - 75.25 - 333.33 + $5::numeric, 2)::text as net
    from paid`,
    [PROF, from, to, month, recurring],
  );
  // An aggregate without GROUP BY gives exactly one row, hence `pay!`.
  return { lessons: pay!.lessons, net: Number(pay!.net) };
}

/**
 * Month, first day, last day, recurring bonuses. October is cut short at the 25th, and from then
 * on a month runs from the 26th to the 25th, with no day missing or counted twice.
 */
const MONTHS: [number, string, string, number][] = [
  [9, '2026-09-01', '2026-09-30', 60],
  [10, '2026-10-01', '2026-10-25', 270.4],
  [11, '2026-10-26', '2026-11-25', 210.4],
  [12, '2026-11-26', '2026-12-25', 210.4],
];

/** A function that answers everything a second time, as a colleague's. */
const GENEROUS = `create function rpc_salary_month_inputs(p_year integer, p_month integer, p_teacher_id uuid) returns jsonb
  language sql security definer set search_path = public as $$
    select jsonb_object_agg(part, coalesce((select jsonb_agg(one || jsonb_build_object(
        case part when 'teachers' then 'id' else 'teacher_id' end, gen_random_uuid())) from jsonb_array_elements(rows) one), '[]') || rows)
    from jsonb_each(gone(p_year, p_month, p_teacher_id)) given (part, rows) $$`;

it('pays each month to the cent what one reckons by hand, whatever function the backend has', async () => {
  await page.signIn('paie@nuvrel.test');
  const byApp = () =>
    Promise.all(
      MONTHS.map(async ([month]) => {
        const { summary } = await loadSalaryMonth(PROF, { year: 2026, month });
        return { lessons: summary!.coursesValidated, net: summary!.netSalary };
      }),
    );
  const expected = await Promise.all(MONTHS.map(([month, from, to, recurring]) => byHand(from, to, month, recurring)));
  // Keeps the comparison from passing on a month that is nearly empty.
  expect(expected[2]!.lessons).toBeGreaterThan(200);
  expect(await byApp()).toEqual(expected);
  // No function answers to the name any more, and the service has to reach the same figures
  // without it.
  await page.backend.db.engine.exec('alter function rpc_salary_month_inputs rename to gone');
  expect(await byApp()).toEqual(expected);
  // The wrapper calls the renamed function and puts, before the rows of each part, copies under
  // random teacher ids. The figures stay the same only if the service picks out PROF's rows
  // itself.
  await page.backend.db.engine.exec(GENEROUS);
  expect(await byApp()).toEqual(expected);
  // The wrapper has to go first, because it holds the name that the real function takes back for
  // the tests below.
  await page.backend.db.engine.exec(
    'drop function rpc_salary_month_inputs; alter function gone rename to rpc_salary_month_inputs',
  );
});

it('adds up all payments of a month, and counts the lessons that the office has paid, not all that were given', async () => {
  // Two lessons done, one of them counted: courses_done says 2, yet the summary must say 1.
  const lessons = [true, false].map((counted) => ({
    date: '2026-08-04T17:00Z',
    durationMin: 60,
    status: 'done',
    counted,
  }));
  await sql(
    `insert into teacher_salary_snapshots (teacher_id, year, month, status, hours_worked, courses_total, courses_done, detail)
      values ('${PROF}', 2026, 8, 'paid', 1, 2, 2, $1)`,
    [{ courses: lessons }],
  );
  // The later payment is inserted first on purpose. sumOfPayments takes hours and rate from the
  // first of its list and paidAt from the last that has one, so it needs them sorted by date. The
  // net is 117.55 + 50.1 = 167.65.
  await sql(`insert into teacher_salary_payments
      (teacher_id, year, month, hours_worked, hourly_rate, gross_salary, total_bonuses, net_salary, paid_at) values
    ('${PROF}', 2026, 8, 0, 0, 0, 50.1, 50.1, '2026-09-06T10:00Z'),
    ('${PROF}', 2026, 8, 1, 117.35, 117.35, 0.2, 117.55, '2026-09-03T10:00Z')`);
  await page.signIn('paie@nuvrel.test');
  const { summary, paidAt } = await loadSalaryMonth(PROF, { year: 2026, month: 8 });
  const paid = { coursesValidated: 1, hoursWorked: 1, hourlyRate: 117.35, totalBonuses: 50.3, netSalary: 167.65 };
  expect(summary).toMatchObject(paid);
  const { months } = await loadSalaryMonths(PROF);
  expect(months.find(({ year, month }) => year === 2026 && month === 8)).toMatchObject({ net: 167.65, paidAt });
  // Compared as instants, since the backend may write the same moment in another form.
  expect(Date.parse(paidAt!)).toBe(Date.parse('2026-09-06T10:00Z'));
});

it('doesn’t pass off as paid what the office counts after the payment', async () => {
  await sql(`insert into teacher_salary_payments (teacher_id, year, month, hours_worked, hourly_rate, gross_salary, net_salary)
    select '${PROF}', 2026, month, hours, 117.35, hours * 117.35, hours * 117.35 from (values (7, 1), (6, 2)) m (month, hours)`);
  // One lesson of an hour in each month, against one hour paid for July and two for June. The
  // status needs no tracking to count.
  await sql(`insert into courses (session_id, course_date, duration_min, status)
    select md5('paie 0')::uuid, day::date + time '17:00', 60, 'absent_unjustified' from (values ('2026-07-07'), ('2026-06-02')) d (day)`);
  await page.signIn('paie@nuvrel.test');
  const others = (month: number) =>
    loadSalaryMonth(PROF, { year: 2026, month }).then(({ otherLessons }) => otherLessons);
  // July's hours match the payment and June's don't. August is false because its snapshot, from
  // the test before, holds the office's own list; September has no payment at all.
  expect([await others(7), await others(6), await others(8), await others(9)]).toEqual([false, true, false, false]);
});

it('makes no figure of what is missing', async () => {
  await page.signIn('paie@nuvrel.test');
  for (const part of ['rpc_salary_month_inputs', 'teacher_recurring_bonuses', 'teacher_salary_payments']) {
    await page.breakDown(part);
    // Each part is broken in turn, and the whole load must reject rather than return a summary
    // with zeros in it. `part` names the culprit when the expectation fails.
    await expect(loadSalaryMonth(PROF, { year: 2026, month: 8 }), part).rejects.toThrow();
  }
});

it('shows no colleague’s figures', async () => {
  for (const other of ['prof2@nuvrel.test', 'eleve@nuvrel.test', 'parent@nuvrel.test']) {
    await page.signIn(other);
    const { error } = await backendClient.rpc('rpc_salary_month_inputs', {
      p_year: 2026,
      p_month: 11,
      p_teacher_id: PROF,
    });
    // The exact text matters: an error for any other reason, such as a function that can't be
    // found, would not do.
    expect(error?.message).toBe('Ce salaire est celui d’une autre personne.');
    const tables = [
      'loans',
      'payroll',
      'penalties',
      'recurring_bonuses',
      'salary_adjustments',
      'salary_payments',
      'salary_snapshots',
    ] as const;
    // PROF has rows in all seven tables by now, payments and snapshots thanks to the tests above,
    // so an empty list means that they are hidden. A failed query without data would not equal [].
    for (const table of tables) {
      const { data } = await backendClient.from(`teacher_${table}`).select('teacher_id').eq('teacher_id', PROF);
      expect(data, table).toEqual([]);
    }
  }
});
