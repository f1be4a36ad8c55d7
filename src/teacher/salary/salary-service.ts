/*
 * Reads a teacher's pay from the backend and turns the rows into the shapes that the engine and
 * the settled months work with. One entry point loads a single month with its lessons, the other
 * the list of months; both start their reads together and then map the rows. For a single month
 * the pay is also computed live, next to what the office has settled, and figuresOfMonth gets
 * both. Numbers pass through numberOf on the way, so an empty column counts as 0.
 */
import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { jsonObject } from '../../core/client/json-object';
import { distincts, lignesOuEchec } from '../../core/client/read-rows';
import type { LessonStatus } from '../../core/lessons/course';
import { jourParis } from '../../core/time/paris';
import { auCentime } from '../../l10n/money';
import { fetchSalaryMonthInputs } from './month-inputs';
import {
  buildSalaryDetail,
  calculerBonusTemps,
  computeSalarySummary,
  numberOf,
  type SalaryDetail,
} from './salary-engine';
import { currentSalaryPeriod, daysOfMonth, type SalaryMonth } from './salary-period';
import {
  figuresOfMonth,
  listTeacherSalaryMonths,
  sumOfPayments,
  type SalaryMonthData,
  type SalaryMonthEntry,
  type SalaryPayment,
  type SalaryPeriod,
  type SalarySnapshot,
} from './settled-months';

/** Without the lessons, which are many. */
const FIGURES =
  'year, month, status, paid_at, hourly_rate, hours_worked, penalty_minutes, gross_salary, total_bonuses, total_deductions, net_salary, courses_total, courses_done, courses_absent_unjustified';
/** Of the other states no figure holds. */
const SETTLED = ['validated', 'paid'];

/**
 * Settled rows of all months, without `detail`; the list of months needs no lessons.
 */
const fetchFigures = (teacherId: string) =>
  lignesOuEchec(
    backendClient.from('teacher_salary_snapshots').select(FIGURES).eq('teacher_id', teacherId).in('status', SETTLED),
  );
/**
 * Taken from the query itself, so mapSnapshot follows the columns that are asked for.
 */
type Figures = Awaited<ReturnType<typeof fetchFigures>>[number];

/**
 * Returns the query before it is awaited, so that loadSalaryMonth can still narrow it to one
 * month.
 */
const paymentsOf = (teacherId: string) =>
  backendClient.from('teacher_salary_payments').select('*').eq('teacher_id', teacherId).order('paid_at');

/** One month of a teacher, read anew: pay is never shown from the shared cache. */
export async function loadSalaryMonth(teacherId: string, month: SalaryMonth): Promise<SalaryMonthData> {
  // Renamed because `month` is already the whole parameter.
  const { year, month: number } = month;
  // None of these reads needs another's result, so they run side by side, and one failure fails
  // the whole load. Period and snapshot are the first row, or undefined when there is none.
  const [inputs, [period], [snapshot], payments] = await Promise.all([
    fetchSalaryMonthInputs(teacherId, month),
    lignesOuEchec(backendClient.from('salary_periods').select('*').eq('year', year).eq('month', number)),
    lignesOuEchec(
      backendClient
        .from('teacher_salary_snapshots')
        .select(`${FIGURES}, detail`)
        .eq('teacher_id', teacherId)
        .in('status', SETTLED)
        .eq('year', year)
        .eq('month', number),
    ),
    lignesOuEchec(paymentsOf(teacherId).eq('year', year).eq('month', number)),
  ]);
  // A month without a period row counts as open.
  const closed = period?.status === 'closed';
  // Must come before mapSnapshot, which counts the paid lessons from it.
  const detail = storedDetail(snapshot?.detail);
  // Computed for settled months too: `otherLessons` below compares its hours with the settled
  // ones.
  const live = computeSalarySummary(inputs);
  const figures = figuresOfMonth(
    live,
    closed,
    snapshot ? mapSnapshot(snapshot, detail) : null,
    sumOfPayments(payments.map(mapPayment)),
  );
  // Kept lessons win over today's. Without them today's list is shown, and `otherLessons` is true
  // when its hours differ from those of the figures: 11 h settled against 10 h now, for instance.
  // Days stored with the period win over the computed ones.
  return {
    ...figures,
    ...(period ? mapPeriod(period) : daysOfMonth(month)),
    closed,
    detail: detail ?? buildSalaryDetail(inputs),
    otherLessons: !detail && auCentime(figures.summary?.hoursWorked ?? 0) !== (live?.hoursWorked ?? 0),
  };
}

export interface SalaryMonths {
  months: SalaryMonthEntry[];
  /** The number of the wallet to which the office sends the pay. */
  salaryTransferPhone: string | null;
}

export async function loadSalaryMonths(teacherId: string): Promise<SalaryMonths> {
  // The session and the lesson are each the earliest of this teacher, by ascending order and a
  // limit of one.
  const [periods, snapshots, payments, [session], [lesson], [payroll]] = await Promise.all([
    lignesOuEchec(backendClient.from('salary_periods').select('*')),
    fetchFigures(teacherId),
    lignesOuEchec(paymentsOf(teacherId)),
    lignesOuEchec(
      backendClient.from('sessions').select('start_date').eq('teacher_id', teacherId).order('start_date').limit(1),
    ),
    // The first sessions may be a colleague's by now.
    lignesOuEchec(
      backendClient.from('courses').select('course_date').eq('teacher_id', teacherId).order('course_date').limit(1),
    ),
    lignesOuEchec(backendClient.from('teacher_payroll').select('salary_transfer_phone').eq('teacher_id', teacherId)),
  ]);
  // A lesson has an instant, a session a day. The instant is turned into its Paris day first, so
  // that both compare as text: 22:30 UTC on 30 September is already 1 October in summer time.
  const days = distincts([session?.start_date, lesson && jourParis(new Date(lesson.course_date))]);
  // The earlier of the two days goes in as the teacher's beginning, or null when there is neither
  // session nor lesson.
  const months = listTeacherSalaryMonths(
    currentSalaryPeriod(),
    days.sort()[0] ?? null,
    periods.map(mapPeriod),
    snapshots.map((row) => mapSnapshot(row, null)),
    payments.map(mapPayment),
  );
  return { months, salaryTransferPhone: payroll?.salary_transfer_phone ?? null };
}

function mapPeriod(row: Row<'salary_periods'>): SalaryPeriod {
  const { year, month, status, period_start, period_end } = row;
  // Each missing date is filled in on its own, so a row with only one of them keeps that one.
  const days = daysOfMonth(row);
  return {
    year,
    month,
    closed: status === 'closed',
    periodStart: period_start ?? days.periodStart,
    periodEnd: period_end ?? days.periodEnd,
  };
}

/**
 * The caller passes `detail` separately because the plain figures don't contain it; the list of
 * months passes null and gets its lesson count from the columns.
 */
function mapSnapshot(row: Figures, detail: SalaryDetail | null): SalarySnapshot {
  const hourlyRate = numberOf(row.hourly_rate);
  const hoursWorked = numberOf(row.hours_worked);
  const penaltyMinutes = numberOf(row.penalty_minutes);
  // Among those that were given, only the kept lessons tell which ones were paid.
  const coursesValidated = detail?.courses.length
    ? detail.courses.filter(({ counted }) => counted).length
    : numberOf(row.courses_done) + numberOf(row.courses_absent_unjustified);
  // The snapshot has no column for the time bonus, so it is worked out again from the count: 12
  // lessons in November 2026 at 100 an hour give 60 minutes and 100. `totalBonuses` stays as
  // stored; nothing is added to it here.
  const timeBonus = calculerBonusTemps(coursesValidated, hourlyRate, row);
  // `payableHours` is derived as well: 11 h less 30 penalty minutes is 10.5. No loan is among the
  // columns, so `activeLoan` is null even if an instalment was deducted.
  return {
    year: row.year,
    month: row.month,
    paid: row.status === 'paid',
    paidAt: row.paid_at,
    summary: {
      hourlyRate,
      hoursWorked,
      coursesValidated,
      coursesTotal: numberOf(row.courses_total),
      grossSalary: numberOf(row.gross_salary),
      totalBonuses: numberOf(row.total_bonuses),
      bonusTempsMinutes: timeBonus.minutes,
      bonusTempsMontant: timeBonus.montant,
      totalDeductions: numberOf(row.total_deductions),
      penaltyMinutes,
      payableHours: auCentime(hoursWorked - penaltyMinutes / 60),
      netSalary: numberOf(row.net_salary),
      activeLoan: null,
    },
  };
}

function mapPayment(row: Row<'teacher_salary_payments'>): SalaryPayment {
  return {
    year: row.year,
    month: row.month,
    hoursWorked: numberOf(row.hours_worked),
    hourlyRate: numberOf(row.hourly_rate),
    grossSalary: numberOf(row.gross_salary),
    totalBonuses: numberOf(row.total_bonuses),
    totalDeductions: numberOf(row.total_deductions),
    loanDeduction: numberOf(row.loan_deduction),
    netSalary: numberOf(row.net_salary),
    paidAt: row.paid_at,
  };
}

/**
 * Stored JSON has no guaranteed shape, so anything but a string is dropped rather than converted.
 */
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const textOrNull = (value: unknown) => textOf(value) || null;

/** The lessons with which the office has settled a month; null when it kept none. Parts of it may be missing. */
function storedDetail(stored: unknown): SalaryDetail | null {
  const detail = jsonObject(stored);
  // With null the callers fall back: to today's lessons for the list, and to the row's own columns
  // for the count.
  if (!detail) return null;
  // A missing list becomes an empty one, and an entry that isn't an object is left out without
  // losing the others.
  const list = (name: string): Record<string, unknown>[] =>
    Array.isArray(detail[name]) ? detail[name].map(jsonObject).filter((one) => one !== null) : [];
  // `counted` and `confirmationLocked` are taken as stored and not judged again, so a settled
  // month keeps its verdicts when rules or lessons change. The order is kept as well. Flags hold
  // only when exactly true.
  return {
    courses: list('courses').map((course) => ({
      id: textOf(course.id),
      date: textOf(course.date),
      studentName: textOf(course.studentName),
      subject: textOf(course.subject),
      durationMin: numberOf(course.durationMin),
      status: textOf(course.status) as LessonStatus,
      absenceKind: textOrNull(course.absenceKind),
      counted: course.counted === true,
      hasTracking: course.hasTracking === true,
      payrollExcluded: course.payrollExcluded === true,
      confirmationLocked: course.confirmationLocked === true,
    })),
    adjustments: list('adjustments').map((one) => ({
      id: textOf(one.id),
      type: textOf(one.type),
      category: textOrNull(one.category),
      amount: numberOf(one.amount),
      note: textOrNull(one.note),
      createdAt: textOrNull(one.createdAt),
    })),
    penalties: list('penalties').map((penalty) => ({
      id: textOf(penalty.id),
      infractionDate: textOf(penalty.infractionDate),
      reasonKey: textOf(penalty.reasonKey),
      deductionMinutes: numberOf(penalty.deductionMinutes),
      status: textOf(penalty.status),
      cancelNote: textOrNull(penalty.cancelNote),
    })),
  };
}
