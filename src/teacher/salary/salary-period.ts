import { jourParis, makeParisDate, parisDateParts } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';

/** A month of pay goes by its name; month 1 to 12. */
export interface SalaryMonth {
  year: number;
  month: number;
}

/** The lessons of a month are those of these Paris days; `periodEnd` is the first day of the next. */
export interface SalaryDays {
  periodStart: string;
  periodEnd: string;
}

/** "2026-10": months compare as text. */
export function monthKey({ year, month }: SalaryMonth): string {
  return `${year}-${String(month).padStart(2, '0')}`;
}

export function addMonths({ year, month }: SalaryMonth, count: number): SalaryMonth {
  const months = year * 12 + month - 1 + count;
  return { year: Math.floor(months / 12), month: (months % 12) + 1 };
}

/** Until September 2026 a salary month is a calendar month. October 2026 ends with the 25th, and so do all after it. */
const SHORT_MONTH = '2026-10';

export function daysOfMonth(month: SalaryMonth): SalaryDays {
  const key = monthKey(month);
  return {
    periodStart: key <= SHORT_MONTH ? `${key}-01` : `${monthKey(addMonths(month, -1))}-26`,
    periodEnd: key < SHORT_MONTH ? `${monthKey(addMonths(month, 1))}-01` : `${key}-26`,
  };
}

export function salaryPeriodFor(date: Date): SalaryMonth & SalaryDays {
  const { year, month } = parisDateParts(date);
  const named = { year, month };
  const period = jourParis(date) < daysOfMonth(named).periodEnd ? named : addMonths(named, 1);
  return { ...period, ...daysOfMonth(period) };
}

export function currentSalaryPeriod(): SalaryMonth & SalaryDays {
  return salaryPeriodFor(new Date(trueNow()));
}

/** The instant at which a Paris day begins. */
export function startOfParisDay(day: string): string {
  const [year, month, date] = day.split('-').map(Number) as [number, number, number];
  return makeParisDate(year, month, date, 0, 0).toISOString();
}
