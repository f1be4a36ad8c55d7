import { validationWindowExpired } from '../../core/lessons/confirmation-deadline';
import type { LessonStatus } from '../../core/lessons/course';
import { trueNow } from '../../core/time/true-time';
import { auCentime } from '../../l10n/money';
import { monthKey, type SalaryMonth } from './salary-period';

/** What a teacher's pay for a month is made of. Amounts are Egyptian pounds, as the backend gives them. */
export interface SalaryMonthInputs extends SalaryMonth {
  /** The teacher, or nobody when the office hasn't set one up. */
  teachers: { id: string; hourly_rate: Numeric }[];
  courses: SalaryCourse[];
  adjustments: SalaryAdjustment[];
  /** Only the first active one is repaid; one without a status is active. */
  loans: { id: string; status?: string | null; monthly_installment: Numeric; remaining: Numeric }[];
  penalties: TeacherPenalty[];
}

type Numeric = number | string | null;

export interface SalaryCourse {
  id: string;
  course_date: string;
  duration_min: number | null;
  status: LessonStatus;
  payroll_excluded: boolean | null;
  subject: string | null;
  student_name: string | null;
  validation_unlocked_until: string | null;
  absence_kind: string | null;
  has_tracking: boolean;
}

export interface SalaryAdjustment {
  id: string;
  type: string;
  category: string | null;
  amount: Numeric;
  note: string | null;
  created_at: string | null;
}

export interface TeacherPenalty {
  id: string;
  infractionDate: string;
  reasonKey: string;
  deductionMinutes: number;
  /** Only an "active" one counts. */
  status: string;
  cancelNote: string | null;
}

export interface SalarySummary {
  hourlyRate: number;
  hoursWorked: number;
  coursesValidated: number;
  coursesTotal: number;
  grossSalary: number;
  /** With the time bonus. */
  totalBonuses: number;
  bonusTempsMinutes: number;
  bonusTempsMontant: number;
  /** With the loan's instalment and the penalties. */
  totalDeductions: number;
  penaltyMinutes: number;
  payableHours: number;
  netSalary: number;
  activeLoan: { remaining: number; monthlyInstallment: number } | null;
}

/** A month lesson by lesson. The office keeps one with the figures that it has settled. */
export interface SalaryDetail {
  courses: SalaryDetailCourse[];
  adjustments: SalaryDetailAdjustment[];
  penalties: TeacherPenalty[];
}

export interface SalaryDetailCourse {
  id: string;
  date: string;
  studentName: string;
  subject: string;
  durationMin: number;
  status: LessonStatus;
  absenceKind: string | null;
  /** It is paid. */
  counted: boolean;
  hasTracking: boolean;
  payrollExcluded: boolean;
  /** The time in which the teacher could confirm it is over. */
  confirmationLocked: boolean;
}

export interface SalaryDetailAdjustment {
  id: string;
  type: string;
  category: string | null;
  amount: number;
  note: string | null;
  createdAt: string | null;
}

/** Unreadable numbers count as 0. */
export const numberOf = (value: unknown): number => Number(value) || 0;

export const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

/** A student who stays away without a word has had the lesson; a lesson without its record isn't finished. */
export function isCountedCourse(course: Pick<SalaryCourse, 'payroll_excluded' | 'status' | 'has_tracking'>): boolean {
  if (course.payroll_excluded) return false;
  return course.status === 'absent_unjustified' || (course.status === 'done' && course.has_tracking);
}

/** From which month on. Months that are over keep theirs: a change is a new line. */
const MINUTES_A_LESSON: readonly [since: string, minutes: number][] = [['2026-10', 5]];

/** Each lesson that counts earns some minutes more. */
export function calculerBonusTemps(
  lessons: number,
  hourlyRate: number,
  month: SalaryMonth,
): { minutes: number; montant: number } {
  const [, each] = MINUTES_A_LESSON.findLast(([since]) => since <= monthKey(month)) ?? ['', 0];
  const minutes = lessons * each;
  return { minutes, montant: auCentime((minutes * hourlyRate) / 60) };
}

export function penaltyMinutesOf(penalties: readonly TeacherPenalty[]): number {
  return sum(penalties.map((penalty) => (penalty.status === 'active' ? penalty.deductionMinutes : 0)));
}

/** A month's pay as it stands; null when the teacher isn't set up. Sums are rounded at their end, not on the way. */
export function computeSalarySummary(inputs: SalaryMonthInputs): SalarySummary | null {
  const teacher = inputs.teachers[0];
  if (!teacher) return null;
  const rate = numberOf(teacher.hourly_rate);
  const counted = inputs.courses.filter(isCountedCourse);
  const minutes = sum(counted.map((course) => numberOf(course.duration_min)));
  const gross = (minutes * rate) / 60;
  const adjusted = (type: string) =>
    sum(inputs.adjustments.filter((one) => one.type === type).map(({ amount }) => numberOf(amount)));
  const bonuses = adjusted('bonus');
  const timeBonus = calculerBonusTemps(counted.length, rate, inputs);
  const loan = inputs.loans.find(({ status }) => (status ?? 'active') === 'active');
  const penaltyMinutes = penaltyMinutesOf(inputs.penalties);
  const deductions =
    adjusted('deduction') + numberOf(loan?.monthly_installment) + auCentime((penaltyMinutes * rate) / 60);
  return {
    hourlyRate: rate,
    hoursWorked: auCentime(minutes / 60),
    coursesValidated: counted.length,
    coursesTotal: inputs.courses.length,
    grossSalary: auCentime(gross),
    totalBonuses: auCentime(bonuses + timeBonus.montant),
    bonusTempsMinutes: timeBonus.minutes,
    bonusTempsMontant: timeBonus.montant,
    totalDeductions: deductions,
    penaltyMinutes,
    payableHours: auCentime((minutes - penaltyMinutes) / 60),
    netSalary: auCentime(gross + bonuses + timeBonus.montant - deductions),
    activeLoan: loan
      ? { remaining: numberOf(loan.remaining), monthlyInstallment: numberOf(loan.monthly_installment) }
      : null,
  };
}

export function buildSalaryDetail(inputs: SalaryMonthInputs, now = trueNow()): SalaryDetail {
  return {
    courses: inputs.courses
      .map((course) => ({
        id: course.id,
        date: course.course_date,
        studentName: course.student_name?.trim() ?? '',
        subject: course.subject ?? '',
        durationMin: numberOf(course.duration_min),
        status: course.status,
        absenceKind: course.absence_kind,
        counted: isCountedCourse(course),
        hasTracking: course.has_tracking,
        payrollExcluded: course.payroll_excluded === true,
        confirmationLocked:
          course.status === 'scheduled' &&
          validationWindowExpired(course.course_date, course.validation_unlocked_until, course.duration_min, now),
      }))
      .sort((a, b) => Date.parse(a.date) - Date.parse(b.date)),
    adjustments: inputs.adjustments
      .map(({ id, type, category, amount, note, created_at }) => ({
        id,
        type,
        category,
        amount: numberOf(amount),
        note,
        createdAt: created_at,
      }))
      .sort((a, b) => Date.parse(b.createdAt ?? '0001-01-01') - Date.parse(a.createdAt ?? '0001-01-01')),
    penalties: inputs.penalties,
  };
}

/** "1 h 30", "2 h" */
export function formatMinutesHours(minutes: number): string {
  const rest = minutes % 60;
  return `${Math.floor(minutes / 60)} h${rest ? ` ${String(rest).padStart(2, '0')}` : ''}`;
}

export function formatHoursMinutes(hours: number): string {
  return formatMinutesHours(Math.round(hours * 60));
}
