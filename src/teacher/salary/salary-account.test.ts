/*
 * Checks that the account of a month adds up to its net pay wherever the figures come from: the
 * running computation, the office's snapshot or a payment. The fixtures describe one month with
 * the same reasons throughout, while the sums differ on purpose, so that the difference has to
 * turn up as a line without a reason. A last test covers how far back the list of months reaches
 * and which source gives its net.
 */
import { expect, it } from 'vitest';
import { auCentime } from '../../l10n/money';
import { salaryAccount } from './salary-account';
import { computeSalarySummary, sum, type SalaryDetail } from './salary-engine';
import { figuresOfMonth, listTeacherSalaryMonths, type SalaryPayment, type SalarySnapshot } from './settled-months';

const MONTH = { year: 2026, month: 11 };
const bonus = (amount: number) => ({
  id: 'b',
  type: 'bonus',
  category: 'Matériel',
  amount,
  note: null,
  createdAt: null,
});
const penalty = (deductionMinutes: number, status = 'active') => ({
  id: 'p',
  infractionDate: '2026-11-02',
  reasonKey: 'phone_use',
  deductionMinutes,
  status,
  cancelNote: null,
});
/**
 * The cancelled hour lies between two active penalties, so it shows both that it costs nothing and
 * that it doesn't disturb the rounding of the one after it.
 */
const REASONS = { adjustments: [bonus(200)], penalties: [penalty(10), penalty(60, 'cancelled'), penalty(10)] };

/** Ten hours at 100 with the reasons above, and a loan. */
const live = computeSalarySummary({
  ...MONTH,
  teachers: [{ id: 'prof', hourly_rate: 100 }],
  courses: Array.from({ length: 10 }, () => ({
    id: '',
    course_date: '2026-11-03T17:00:00Z',
    duration_min: 60,
    status: 'done',
    payroll_excluded: false,
    subject: null,
    student_name: null,
    validation_unlocked_until: null,
    absence_kind: null,
    has_tracking: true,
  })),
  adjustments: [{ id: 'b', type: 'bonus', category: 'Matériel', amount: 200, note: null, created_at: null }],
  loans: [{ id: 'pret', monthly_installment: 300, remaining: 900 }],
  penalties: REASONS.penalties,
})!;
/**
 * Deductions are 100 higher than the 33.33 that the penalties explain, and there is no loan: 1000
 * + 283.33 - 133.33 = 1150.
 */
const settled: SalarySnapshot = {
  ...MONTH,
  paid: false,
  paidAt: null,
  summary: { ...live, totalDeductions: 133.33, netSalary: 1150, activeLoan: null },
};
/**
 * Bonuses are 100 higher than the known 83.33 + 200, and the instalment is 250 where the loan says
 * 300. The net is 1000 + 383.33 - 33.33 - 250 = 1100.
 */
const payment: SalaryPayment = {
  ...MONTH,
  hoursWorked: 10,
  hourlyRate: 100,
  grossSalary: 1000,
  totalBonuses: 383.33,
  totalDeductions: 33.33,
  loanDeduction: 250,
  netSalary: 1100,
  paidAt: '2026-12-03T10:00:00Z',
};

/**
 * The lines in the order of the account: base, time, adjustment, then the penalties. The cases
 * below cut this list at 3 to slip a line in before the penalties.
 */
const known = (penalties: number[]) => [
  ['base', 1000],
  ['temps', 83.33],
  ['ajustement', 200],
  ...penalties.map((p) => ['penalite', p]),
];
/**
 * Two active penalties of 10 minutes at 100 an hour make 20 minutes, or 33.33. The first takes
 * 16.67 and the second the remaining 16.66; rounded one by one they would come to 33.34.
 */
const minutes = known([-16.67, 0, -16.66]);

// Each case gives the arguments of figuresOfMonth, the state and the lines. With a payment of 8
// hours against 10 computed ones, the time line is gone and its 83.33 joins the unexplained 100 as
// 183.33.
it.each<[string, Parameters<typeof figuresOfMonth>, string, unknown[]]>([
  ['as it stands', [live, false, null, null], 'live', [...minutes, ['pret', -300]]],
  [
    'settled by the office, before there was a loan',
    [live, true, settled, null],
    'settled',
    [...minutes, ['autresRetenues', -100]],
  ],
  [
    'paid, with a bonus of which nobody has told the reason',
    [live, false, settled, payment],
    'paid',
    [...minutes.slice(0, 3), ['autresPrimes', 100], ...minutes.slice(3), ['pret', -250]],
  ],
  ['paid, without figures of the office', [null, false, null, payment], 'paid', []],
  [
    'paid without them, and with other lessons since',
    [live, false, null, { ...payment, hoursWorked: 8 }],
    'paid',
    [['base', 1000], ['ajustement', 200], ['autresPrimes', 183.33], ...minutes.slice(3), ['pret', -250]],
  ],
  ['closed, without figures', [live, true, null, null], 'pending', []],
  ['of somebody who is not set up', [null, false, null, null], 'unknown', []],
])('a month %s: its lines add up to the net pay', (_case, month, state, expected) => {
  const figures = figuresOfMonth(...month);
  const lines = salaryAccount(figures, REASONS);
  expect(figures.state).toBe(state);
  // The sum is rounded because adding cents as floating-point numbers can leave a tiny remainder.
  // Without a summary there are no lines, and both sides are 0.
  expect(auCentime(sum(lines.map(({ montant }) => montant)))).toBe(figures.summary?.netSalary ?? 0);
  // An empty list means that the lines aren't compared; the state and the sum are still checked.
  if (expected.length) expect(lines.map(({ quoi, montant }) => [quoi, montant])).toEqual(expected);
});

// With no adjustments or penalties to name, the whole 383.33 and 33.33 of the payment become lines
// without a reason, and the time line is left out.
it('without reasons, the sums stand alone', () => {
  const nothing: SalaryDetail = { courses: [], adjustments: [], penalties: [] };
  const lines = salaryAccount(figuresOfMonth(null, false, null, payment), nothing);
  expect(lines.map(({ quoi, montant }) => [quoi, montant])).toEqual([
    ['base', 1000],
    ['autresPrimes', 383.33],
    ['pret', -250],
    ['autresRetenues', -33.33],
  ]);
});

// The helper keeps the closed period and the snapshot of November fixed, so that only the first
// session and the payments vary.
it('lists the months from the first session or the first pay to now, newest first', () => {
  const months = (first: string | null, paid: SalaryPayment[] = []) =>
    listTeacherSalaryMonths(
      MONTH,
      first,
      [{ ...MONTH, periodStart: '', periodEnd: '', closed: true }],
      [settled],
      paid,
    );
  // March 2025 to November 2026, both included: 10 months and 11 more.
  expect(months('2025-03-14')).toHaveLength(21);
  expect(months('2025-03-14').at(-1)).toMatchObject({ year: 2025, month: 3, closed: false, paid: false, net: null });
  // Without a first session or a payment, the list goes back a year.
  expect(months(null)).toHaveLength(12);
  // The payment of August is earlier than the session in November and sets the start: August to
  // November are 4 months.
  expect(months('2026-11-30', [{ ...payment, month: 8 }])).toHaveLength(4);
  expect(months(null)[0]).toMatchObject({ closed: true, paid: false, net: 1150 });
  // The payment's 1100 takes the place of the snapshot's 1150 once the month is paid.
  expect(months(null, [payment])[0]).toMatchObject({ paid: true, paidAt: payment.paidAt, net: 1100 });
});
