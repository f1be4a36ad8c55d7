import { auCentime } from '../../l10n/money';
import { sum, type SalaryDetail, type SalarySummary } from './salary-engine';
import { addMonths, monthKey, type SalaryDays, type SalaryMonth } from './salary-period';

/** What the office has written about a month. */
export interface SalaryPeriod extends SalaryMonth, SalaryDays {
  closed: boolean;
}

/** The office's own figures of a teacher's month: once they are there, they hold. */
export interface SalarySnapshot extends SalaryMonth {
  summary: SalarySummary;
  paid: boolean;
  paidAt: string | null;
}

export interface SalaryPayment extends SalaryMonth {
  hoursWorked: number;
  hourlyRate: number;
  grossSalary: number;
  totalBonuses: number;
  /** Without the loan's instalment. */
  totalDeductions: number;
  loanDeduction: number;
  netSalary: number;
  paidAt: string | null;
}

/**
 * All that was paid for a month, the first payment first: a bonus that was forgotten comes in a payment of its own. Hours
 * and rate are those of the first.
 */
export function sumOfPayments(payments: readonly SalaryPayment[]): SalaryPayment | null {
  const [first] = payments;
  if (!first) return null;
  const total = (amount: (payment: SalaryPayment) => number) => auCentime(sum(payments.map(amount)));
  return {
    ...first,
    grossSalary: total(({ grossSalary }) => grossSalary),
    totalBonuses: total(({ totalBonuses }) => totalBonuses),
    totalDeductions: total(({ totalDeductions }) => totalDeductions),
    loanDeduction: total(({ loanDeduction }) => loanDeduction),
    netSalary: total(({ netSalary }) => netSalary),
    paidAt: payments.findLast(({ paidAt }) => paidAt !== null)?.paidAt ?? null,
  };
}

/** `live`: as it stands. `settled`: by the office, not paid yet. `pending`: closed, without figures. `unknown`: no teacher. */
export type MonthState = 'live' | 'settled' | 'paid' | 'pending' | 'unknown';

export interface MonthFigures {
  state: MonthState;
  summary: SalarySummary | null;
  /** Null where nobody has said: the account finds out. */
  loanDeduction: number | null;
  paidAt: string | null;
}

const NOTHING: SalarySummary = {
  hourlyRate: 0,
  hoursWorked: 0,
  coursesValidated: 0,
  coursesTotal: 0,
  grossSalary: 0,
  totalBonuses: 0,
  bonusTempsMinutes: 0,
  bonusTempsMontant: 0,
  totalDeductions: 0,
  penaltyMinutes: 0,
  payableHours: 0,
  netSalary: 0,
  activeLoan: null,
};

/** Of a month that was paid without the office's figures, and whose lessons have changed since. */
const LESSONS_UNKNOWN = { coursesValidated: 0, coursesTotal: 0, bonusTempsMinutes: 0, bonusTempsMontant: 0 };

/** Which figures hold: those of the payment, else those that the office has settled, else those of today. */
export function figuresOfMonth(
  live: SalarySummary | null,
  closed: boolean,
  snapshot: SalarySnapshot | null,
  payment: SalaryPayment | null,
): MonthFigures {
  const settled = snapshot && { ...snapshot.summary, activeLoan: live?.activeLoan ?? null };
  if (payment) {
    const known = settled ?? live ?? NOTHING;
    const hoursWorked = payment.hoursWorked || known.hoursWorked;
    const sameLessons = settled !== null || auCentime(hoursWorked) === known.hoursWorked;
    const summary = {
      ...known,
      ...(!sameLessons && LESSONS_UNKNOWN),
      hoursWorked,
      hourlyRate: payment.hourlyRate || known.hourlyRate,
      grossSalary: payment.grossSalary,
      totalBonuses: payment.totalBonuses,
      totalDeductions: payment.totalDeductions + payment.loanDeduction,
      payableHours: auCentime(hoursWorked - known.penaltyMinutes / 60),
      netSalary: payment.netSalary,
    };
    return { state: 'paid', summary, loanDeduction: payment.loanDeduction, paidAt: payment.paidAt };
  }
  const figures = { summary: settled, loanDeduction: null, paidAt: snapshot?.paidAt ?? null };
  if (snapshot) return { ...figures, state: snapshot.paid ? 'paid' : 'settled' };
  if (closed) return { ...figures, state: 'pending' };
  return { ...figures, state: live ? 'live' : 'unknown', summary: live };
}

export interface SalaryMonthData extends MonthFigures, SalaryDays {
  closed: boolean;
  detail: SalaryDetail;
  /** The office has kept no list, and the lessons have changed since: those of today aren't the ones that were paid. */
  otherLessons: boolean;
}

/** One month of the teacher's list; `net` is null until the office has settled it. */
export interface SalaryMonthEntry extends SalaryMonth {
  closed: boolean;
  paid: boolean;
  paidAt: string | null;
  net: number | null;
}

const MONTHS_WITHOUT_SESSION = 12;

/** From the first session, or the first pay, to the current month: newest first. */
export function listTeacherSalaryMonths(
  current: SalaryMonth,
  /** A date: of the first session or lesson. */
  firstDay: string | null,
  periods: readonly SalaryPeriod[],
  snapshots: readonly SalarySnapshot[],
  payments: readonly SalaryPayment[],
): SalaryMonthEntry[] {
  const oldest = [...snapshots, ...payments].map(monthKey);
  oldest.push(firstDay?.slice(0, 7) ?? monthKey(addMonths(current, 1 - MONTHS_WITHOUT_SESSION)));
  const first = oldest.sort()[0]!;
  const entries: SalaryMonthEntry[] = [];
  for (let month = current; monthKey(month) >= first; month = addMonths(month, -1)) {
    const ofMonth = (one: SalaryMonth) => monthKey(one) === monthKey(month);
    const snapshot = snapshots.find(ofMonth);
    const payment = sumOfPayments(payments.filter(ofMonth));
    entries.push({
      year: month.year,
      month: month.month,
      closed: periods.find(ofMonth)?.closed ?? false,
      paid: !!payment || (snapshot?.paid ?? false),
      paidAt: payment?.paidAt ?? snapshot?.paidAt ?? null,
      net: payment?.netSalary ?? snapshot?.summary.netSalary ?? null,
    });
  }
  return entries;
}
