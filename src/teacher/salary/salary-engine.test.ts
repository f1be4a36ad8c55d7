/*
 * Checks the pay computation on invented months. Small builders give an ordinary lesson,
 * adjustment, penalty or whole month, and each case overrides only what it is about. The cases go
 * from the rule that decides whether a lesson is paid, through the month's totals and the time
 * bonus, to the ordered detail and the hour texts. Months are written out and the detail gets its
 * "now" as an argument, so results don't depend on the day of the run.
 */
import { expect, it } from 'vitest';
import {
  buildSalaryDetail,
  calculerBonusTemps,
  computeSalarySummary,
  formatHoursMinutes,
  formatMinutesHours,
  isCountedCourse,
  type SalaryCourse,
  type SalaryMonthInputs,
} from './salary-engine';

/**
 * Paid as it stands: given, recorded and not excluded. The spaces around the name are there for
 * the trimming check further down.
 */
const lesson = (changes: Partial<SalaryCourse> = {}): SalaryCourse => ({
  id: 'cours',
  course_date: '2026-11-03T17:00:00Z',
  duration_min: 60,
  status: 'done',
  payroll_excluded: false,
  subject: 'Coran',
  student_name: ' Adam Benali ',
  validation_unlocked_until: null,
  absence_kind: null,
  has_tracking: true,
  ...changes,
});
/**
 * The copies share one id, which the summary never looks at.
 */
const lessons = (count: number, duration_min: number | null) =>
  Array.from({ length: count }, () => lesson({ duration_min }));
const adjusted = (type: string, amount: number | string) => ({
  id: type,
  type,
  category: null,
  amount,
  note: null,
  created_at: null,
});
const penalty = (deductionMinutes: number, status = 'active') => ({
  id: `${status} ${deductionMinutes}`,
  infractionDate: '2026-11-02',
  reasonKey: 'late_over_5min',
  deductionMinutes,
  status,
  cancelNote: null,
});
/**
 * In November 2026 each counted lesson also earns 5 minutes, so cases that want plain hours move
 * to month 9.
 */
const inputs = (rate: number | string | null, changes: Partial<SalaryMonthInputs>): SalaryMonthInputs => ({
  year: 2026,
  month: 11,
  teachers: [{ id: 'prof', hourly_rate: rate }],
  courses: [],
  adjustments: [],
  loans: [],
  penalties: [],
  ...changes,
});

// Exclusion wins over any status, and only a lesson that was given needs its record.
it.each<[string, Partial<SalaryCourse>, boolean]>([
  ['given, with its record', {}, true],
  ['given, without it', { has_tracking: false }, false],
  ['missed without a word', { status: 'absent_unjustified', has_tracking: false }, true],
  ['missed, and left out by the office', { status: 'absent_unjustified', payroll_excluded: true }, false],
  ['missed with a reason', { status: 'absent_justified' }, false],
  ['still to come', { status: 'scheduled' }, false],
])('a lesson %s: paid or not', (_case, changes, paid) => {
  expect(isCountedCourse(lesson(changes))).toBe(paid);
});

// In the first case 10 × 60 + 2 × 30 = 660 minutes make 11 h and 1100. The bonus is 200 plus 12 ×
// 5 = 60 minutes, worth 100. Deductions are 50, the first active loan's 300 and 30 penalty minutes
// worth 50, so the net is 1100 + 300 - 400 = 1000.
it.each<[string, SalaryMonthInputs, object]>([
  [
    'everything at once',
    inputs(100, {
      courses: [...lessons(10, 60), ...lessons(2, 30), lesson({ status: 'scheduled' })],
      adjustments: [adjusted('bonus', '200'), adjusted('deduction', 50)],
      loans: [
        { id: 'repaid', status: 'completed', monthly_installment: 150, remaining: 0 },
        { id: 'a', monthly_installment: 300, remaining: 900 },
        { id: 'b', monthly_installment: 70, remaining: 70 },
      ],
      penalties: [penalty(30), penalty(60, 'cancelled')],
    }),
    {
      hoursWorked: 11,
      coursesValidated: 12,
      coursesTotal: 13,
      grossSalary: 1100,
      totalBonuses: 300,
      bonusTempsMinutes: 60,
      totalDeductions: 400,
      payableHours: 10.5,
      netSalary: 1000,
      activeLoan: { remaining: 900, monthlyInstallment: 300 },
    },
  ],
  ['no time bonus before October 2026', inputs(100, { month: 9, courses: lessons(1, 60) }), { netSalary: 100 }],
  ['more owed than earned', inputs(80, { penalties: [penalty(90)] }), { netSalary: -120, payableHours: -1.5 }],
  ['a half cent goes up', inputs('110.02', { month: 9, courses: lessons(1, 45) }), { netSalary: 82.52 }],
  [
    'thirds are rounded once',
    inputs(100, { month: 9, courses: lessons(3, 20) }),
    { hoursWorked: 1, grossSalary: 100, netSalary: 100 },
  ],
  [
    'a lesson without a length',
    inputs(120, { courses: lessons(1, null) }),
    { hoursWorked: 0, grossSalary: 0, netSalary: 10 },
  ],
  ['no rate yet', inputs(null, { courses: lessons(1, 60) }), { hoursWorked: 1, netSalary: 0 }],
])('%s', (_case, month, expected) => {
  // Only the fields a case names are compared; a null summary fails.
  expect(computeSalarySummary(month)).toMatchObject(expected);
});

it('says nothing of a teacher who is not set up', () => {
  // The empty list replaces the builder's teacher, so the result is null and not a summary full of
  // zeros.
  expect(computeSalarySummary(inputs(0, { teachers: [] }))).toBeNull();
});

// The bonus starts with October 2026 and carries over the turn of the year: 40 lessons × 5 = 200
// minutes, at 100 an hour 333.33.
it.each([
  [{ year: 2026, month: 9 }, 12, 0, 0],
  [{ year: 2026, month: 10 }, 12, 60, 100],
  [{ year: 2027, month: 1 }, 40, 200, 333.33],
])('the time bonus of %o for %i lessons', (month, count, minutes, montant) => {
  expect(calculerBonusTemps(count, 100, month)).toEqual({ minutes, montant });
});

it('lists lessons by their start, changes newest first, and knows which lesson can no longer be confirmed', () => {
  const scheduled = { status: 'scheduled', has_tracking: false } as const;
  // Both scheduled lessons lie on the same Paris day, and at 14:00 UTC only the earlier one is
  // past its window. The input order differs from the expected one, so the sorting is really
  // tested.
  const detail = buildSalaryDetail(
    inputs(100, {
      courses: [
        lesson({ id: 'open', ...scheduled, course_date: '2026-11-04T12:00:00Z' }),
        lesson({ id: 'locked', ...scheduled, course_date: '2026-11-04T04:00:00Z' }),
        lesson({ id: 'done', course_date: '2026-11-01T04:00:00+00:00' }),
      ],
      adjustments: [
        { ...adjusted('bonus', 1), id: 'undated' },
        { ...adjusted('bonus', 1), id: 'old', created_at: '2026-11-01T00:00:00Z' },
        { ...adjusted('bonus', 1), id: 'new', created_at: '2026-11-02T00:00:00Z' },
      ],
    }),
    Date.parse('2026-11-04T14:00:00Z'),
  );
  expect(detail.courses.map(({ id, confirmationLocked }) => [id, confirmationLocked])).toEqual([
    ['done', false],
    ['locked', true],
    ['open', false],
  ]);
  expect(detail.courses[0]).toMatchObject({ studentName: 'Adam Benali', counted: true });
  // A change without a date sorts as if from the year 1, hence last.
  expect(detail.adjustments.map(({ id }) => id)).toEqual(['new', 'old', 'undated']);
});

it('writes hours', () => {
  expect([90, 120, 5, 0].map(formatMinutesHours)).toEqual(['1 h 30', '2 h', '0 h 05', '0 h']);
  // Hours kept to two decimals still give whole minutes: 36.33 × 60 = 2179.8, rounded to 2180, is
  // 36 h 20.
  expect([1.5, 36.33].map(formatHoursMinutes)).toEqual(['1 h 30', '36 h 20']);
});
