/*
 * Makes the salary side of the demo: rates, a loan, penalties, bonuses, closed months, their
 * snapshots and the payments. For a settled month, settle invents lessons through lessonsOf and
 * runs them through the real salary engine, so the stored totals and the stored detail come from
 * the same inputs. pay then derives a payment from such a snapshot, which is why snapshots have to
 * be made first. The last function stands apart and gives another teacher three lessons with a
 * single record between them. All of it returns rows for insertRows and writes nothing itself.
 */
import { addDaysParis, makeParisDate } from '../../src/core/time/paris';
import {
  buildSalaryDetail,
  computeSalarySummary,
  type SalaryCourse,
  type SalaryMonthInputs,
} from '../../src/teacher/salary/salary-engine';
import {
  addMonths,
  daysOfMonth,
  monthKey,
  salaryPeriodFor,
  startOfParisDay,
  type SalaryMonth,
} from '../../src/teacher/salary/salary-period';
import type { Row } from '../server/database';
import { fullName, person, type Name } from './people';
import { demoId, type Rows } from './rows';
import { weeklySlot, type Times } from './times';

/**
 * settle looks up the rate here and fails for a name that has none, so a teacher needs an entry
 * before a month of theirs can be settled.
 */
const RATES: [Name, number][] = [
  ['ahmad', 120],
  ['mariam', 110],
];
/**
 * Shared by the loan's row, the engine's inputs and the payments, so that the three agree on id
 * and installment. The 1000 remaining is four installments of 250, and it is the same for every
 * month that is settled.
 */
const LOAN = { id: demoId('prêt d’Ahmad'), monthly_installment: 250, remaining: 1000 };
/** The first month that isn't a calendar month; the demo has it and all since. */
const SHORT_MONTH = '2026-10';

/**
 * Ahmad's months: the running one, one that is closed while the office still reckons, one that is settled but not paid,
 * paid ones. Mariam's last month is settled.
 */
export function salaryRows(times: Times): Rows {
  // Months are counted back from the salary period that `times.now` falls in, which needn't be the
  // calendar month.
  const current = salaryPeriodFor(times.now);
  const { year, month } = current;
  const last = addMonths(current, -1);
  const paid: SalaryMonth[] = [];
  // The month three back is taken whatever its date, so at least one is paid; older ones follow
  // down to SHORT_MONTH. With 2027-02 running, -3 gives 2026-11 and -4 gives 2026-10, then 2026-09
  // ends the loop. The keys are compared as text, which works while year and month keep their
  // fixed width.
  for (let back = -3; back === -3 || monthKey(addMonths(current, back)) >= SHORT_MONTH; back -= 1) {
    paid.push(addMonths(current, back));
  }
  // Settled once and used twice below: each payment takes its amounts and its own id from the very
  // snapshot that is inserted.
  const paidMonths = paid.map((one) => settle('ahmad', one, 'paid'));
  /** So many days ago, but in the running month. */
  const recent = (days: number) => [times.day(-days), current.periodStart].sort()[1]!;
  // The keys are in insert order, so the loan comes before the payments that name it. The last
  // month is closed in salary_periods but only Mariam has a snapshot for it, which leaves Ahmad's
  // closed and not yet settled.
  return {
    teacher_payroll: RATES.map(([name, hourly_rate], i) => ({
      teacher_id: person(name),
      hourly_rate,
      salary_transfer_phone: `+20 100 000 00 0${i + 1}`,
    })),
    teacher_loans: [{ ...LOAN, teacher_id: person('ahmad'), status: 'active' }],
    teacher_penalties: [
      {
        id: demoId('retard d’Ahmad'),
        infraction_date: recent(4),
        infraction_time: '17:30',
        reason_key: 'late_over_5min',
        deduction_minutes: 30,
        status: 'active',
      },
      {
        id: demoId('téléphone d’Ahmad'),
        infraction_date: recent(2),
        reason_key: 'phone_use',
        deduction_minutes: 180,
        status: 'cancelled',
        cancelled_by: person('bilal'),
        cancelled_at: times.at(-1, 10),
        cancel_note: 'كان يبحث عن معنى كلمة للطالب.',
      },
    ].map((penalty) => ({
      ...penalty,
      teacher_id: person('ahmad'),
      created_by: person('bilal'),
      created_at: times.at(-2, 10),
    })),
    teacher_recurring_bonuses: [
      {
        id: demoId('prime d’Ahmad'),
        teacher_id: person('ahmad'),
        category: 'Transport',
        amount: 200,
        currency: 'EGP',
        debut: monthKey(addMonths(current, -6)),
        active: true,
      },
    ],
    teacher_salary_adjustments: [
      { name: 'professeur du mois', type: 'bonus', category: 'teacher_of_month', amount: 500, note: null },
      { name: 'prime de matériel', type: 'bonus', category: 'Matériel', amount: 300, note: 'سماعة جديدة' },
      { name: 'avance', type: 'deduction', category: 'Avance', amount: 100, note: null },
    ].map(({ name, ...change }) => ({
      ...change,
      id: demoId(name),
      teacher_id: person('ahmad'),
      year,
      month,
      created_at: times.at(-2, 10),
    })),
    salary_periods: [last, addMonths(current, -2), ...paid].map((one) => ({
      year: one.year,
      month: one.month,
      status: 'closed',
      closed_at: startOfParisDay(daysOfMonth(one).periodEnd),
      closed_by: person('bilal'),
    })),
    teacher_salary_snapshots: [
      settle('mariam', last, 'validated'),
      settle('ahmad', addMonths(current, -2), 'validated'),
      ...paidMonths,
    ],
    teacher_salary_payments: paidMonths.map(pay),
  };
}

/** Two lessons a day but on Fridays, the first an hour after the month begins, the last half an hour before it ends. */
function lessonsOf({ periodStart, periodEnd }: ReturnType<typeof daysOfMonth>): SalaryCourse[] {
  // Splitting the text avoids reading it as a UTC date; makeParisDate then takes the parts as a
  // day in Paris.
  const [year, month, day] = periodStart.split('-').map(Number) as [number, number, number];
  // periodEnd is treated as the first day after the month: lessons must start before its midnight.
  const end = new Date(startOfParisDay(periodEnd));
  // The first lesson is at 00:30 and the last, added after the loop, half an hour before the end.
  // Both sit just inside the borders, where a mistake of an hour or two in the time zone would put
  // them in another month.
  const dates = [makeParisDate(year, month, day, 0, 30)];
  for (let at = makeParisDate(year, month, day, 17, 0); at < end; at = addDaysParis(at, 1)) {
    // 17:00 in Paris is 15:00 or 16:00 UTC, so the UTC weekday is also the one in Paris; 5 is
    // Friday. The second lesson begins at 18:30.
    if (at.getUTCDay() !== 5) dates.push(at, new Date(at.getTime() + 90 * 60_000));
  }
  dates.push(new Date(end.getTime() - 30 * 60_000));
  const students: Name[] = ['adam', 'sarah', 'omar', 'rayan'];
  // The position decides each lesson's special cases, so adding a date early shifts them all.
  // Positions 7, 26 and 45 are justified absences, 5, 28 and 51 unjustified ones; 9 is excluded
  // from pay and 13 has no record, both being done. Every third lesson from 0 on lasts 45 minutes.
  // Subjects and students both repeat by four, so the Arabic lessons are all Omar's.
  return dates.map((date, i) => ({
    id: demoId(`cours payé ${date.toISOString()}`),
    course_date: date.toISOString(),
    duration_min: i % 3 ? 60 : 45,
    status: i % 19 === 7 ? 'absent_justified' : i % 23 === 5 ? 'absent_unjustified' : 'done',
    absence_kind: i % 19 === 7 ? 'student' : null,
    payroll_excluded: i === 9,
    subject: i % 4 === 2 ? 'Langue arabe' : 'Coran',
    student_name: fullName(students[i % students.length]!),
    validation_unlocked_until: null,
    has_tracking: i !== 13,
  }));
}

/** As the office keeps a month that it has settled. */
function settle(name: Name, month: SalaryMonth, status: 'validated' | 'paid') {
  const days = daysOfMonth(month);
  const hourly_rate = RATES.find(([who]) => who === name)![1];
  const inputs: SalaryMonthInputs = {
    ...month,
    teachers: [{ id: person(name), hourly_rate }],
    courses: lessonsOf(days),
    adjustments: [
      {
        id: demoId(`assiduité ${name} ${monthKey(month)}`),
        type: 'bonus',
        category: 'حضور كامل',
        amount: 150,
        note: null,
        created_at: startOfParisDay(days.periodEnd),
      },
    ],
    loans: name === 'ahmad' ? [LOAN] : [],
    penalties: [],
  };
  // Both calls must get the same inputs, or the detail would no longer explain the totals saved
  // beside it.
  const summary = computeSalarySummary(inputs)!;
  const detail = buildSalaryDetail(inputs);
  const count = (wanted: string) => detail.courses.filter((course) => course.status === wanted).length;
  // A month whose periodEnd is 1 February is settled on 2 February and, if paid, paid on the 5th.
  const settled = addDaysParis(new Date(startOfParisDay(days.periodEnd)), 1);
  return {
    id: demoId(`salaire ${name} ${monthKey(month)}`),
    teacher_id: person(name),
    year: month.year,
    month: month.month,
    status,
    teacher_name: fullName(name),
    hourly_rate,
    hours_worked: summary.hoursWorked,
    penalty_minutes: 0,
    penalty_amount: 0,
    gross_salary: summary.grossSalary,
    total_bonuses: summary.totalBonuses,
    total_deductions: summary.totalDeductions,
    net_salary: summary.netSalary,
    courses_total: summary.coursesTotal,
    // also those without their record, which aren't paid
    courses_done: detail.courses.filter((one) => one.status === 'done' && !one.payrollExcluded).length,
    courses_absent_unjustified: count('absent_unjustified'),
    courses_cancelled: count('absent_justified'),
    courses_unconfirmed: 0,
    detail,
    computed_at: settled,
    validated_at: settled,
    paid_at: status === 'paid' ? addDaysParis(settled, 3) : null,
  };
}

/**
 * Moves the loan's installment out of the deductions into its own column: the two add up to the
 * snapshot's total, and the net salary stays as it was. This holds for Ahmad alone, since settle
 * gives the loan to no one else and the loan's id is fixed here.
 */
function pay(settled: ReturnType<typeof settle>): Row {
  const { teacher_id, year, month, hours_worked, hourly_rate, gross_salary, total_bonuses, paid_at } = settled;
  return {
    id: demoId(`virement ${settled.id}`),
    teacher_id,
    year,
    month,
    hours_worked,
    hourly_rate,
    gross_salary,
    total_bonuses,
    total_deductions: settled.total_deductions - LOAN.monthly_installment,
    loan_deduction: LOAN.monthly_installment,
    net_salary: settled.net_salary,
    loan_id: LOAN.id,
    paid_at,
    paid_by: person('bilal'),
  };
}

/** Lessons that Yahya has given and confirmed, of which only the first has its record: the others aren't paid yet. */
export function lessonsWithoutRecord(times: Times): Rows {
  const session = demoId('session de Safiya');
  // Oldest first, and the code below relies on it: lessons[0], three days ago, is the one that
  // gets the record. Each is confirmed an hour after it starts.
  const lessons = [-3, -2, -1].map((days) => ({
    id: demoId(`cours de Safiya ${days}`),
    session_id: session,
    course_date: times.at(days, 20),
    duration_min: 45,
    status: 'done',
    validated_at: times.at(days, 21),
  }));
  // Slots and quota are derived from the lessons, so a fourth day in the list would change both;
  // start_date and end_date are written by hand and would have to follow. The session comes before
  // its courses, and these before the record that names one.
  return {
    teacher_payroll: [{ teacher_id: person('yahya'), hourly_rate: 150 }],
    sessions: [
      {
        id: session,
        ref: 'NVR-1150',
        subject: 'Coran',
        student_id: person('safiya'),
        teacher_id: person('yahya'),
        mode: 'individuel',
        status: 'ended',
        payment_status: 'paid',
        start_date: times.day(-3),
        end_date: times.day(-1),
        weekly_slots: lessons.map(({ course_date }) => weeklySlot(course_date, 45)),
        course_duration_min: 45,
        quota_courses: lessons.length,
        price: 30,
        currency: 'EUR',
        created_at: times.at(-10, 9),
      },
    ],
    courses: lessons,
    daily_tracking: [
      {
        id: demoId('suivi de Safiya'),
        course_id: lessons[0]!.id,
        data: {},
        created_by: person('yahya'),
        created_at: times.at(-3, 21),
      },
    ],
  };
}
