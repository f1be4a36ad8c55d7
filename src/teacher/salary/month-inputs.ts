/*
 * Gathers everything that the pay of one teacher in one month is computed from: hourly rate,
 * lessons, adjustments, loans and penalties. One database function is asked first; when it is
 * missing or gives no object, the same shape is read table by table. The recurring bonuses are
 * read alongside in either case and merged into the adjustments last, because whether one applies
 * depends on the adjustments already stored for the month.
 */
import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { backendFailure, Failed } from '../../core/client/failure';
import { jsonObject } from '../../core/client/json-object';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { fetchNames } from '../../core/people/fetch-names';
import {
  numberOf,
  type SalaryAdjustment,
  type SalaryCourse,
  type SalaryMonthInputs,
  type TeacherPenalty,
} from './salary-engine';
import { daysOfMonth, monthKey, startOfParisDay, type SalaryMonth } from './salary-period';

/** Rejects when anything could not be read: no pay is made of half a month. */
export async function fetchSalaryMonthInputs(teacherId: string, month: SalaryMonth): Promise<SalaryMonthInputs> {
  // The table reads start only after the function has come back with null, while the recurring
  // bonuses don't wait for either. If one side rejects, the whole call rejects.
  const [inputs, recurring] = await Promise.all([
    fetchThroughFunction(teacherId, month).then((read) => read ?? fetchSalaryMonthInputsDirect(teacherId, month)),
    fetchRecurringBonuses(teacherId),
  ]);
  // Stored adjustments come first and are also what the recurring ones are checked against. A new
  // array is built, so the one that was read stays as it is.
  const adjustments = [...inputs.adjustments, ...recurringBonusAdjustments(month, recurring, inputs.adjustments)];
  return { ...inputs, adjustments };
}

/** Null when the backend hasn't the function, or it says nothing. */
async function fetchThroughFunction(teacherId: string, month: SalaryMonth): Promise<SalaryMonthInputs | null> {
  const { data, error, status } = await backendClient.rpc('rpc_salary_month_inputs', {
    p_year: month.year,
    p_month: month.month,
    p_teacher_id: teacherId,
  });
  // Only a missing function leads on to the tables. Another error, such as a refused permission,
  // is thrown, so that it isn't hidden behind a second way of reading.
  if (error && !isMissingFunctionError(error)) throw new Failed(backendFailure({ error, status }));
  const given = jsonObject(data);
  if (error || !given) return null;
  // The function may answer colleagues' rows, too.
  const list = <T>(name: string, owner = 'teacher_id') =>
    ((Array.isArray(given[name]) ? given[name] : []) as (T & Record<string, unknown>)[]).filter(
      (row) => (row[owner] ?? teacherId) === teacherId,
    );
  // Each list keeps only rows whose owner is this teacher; a row without an owner counts as
  // theirs, and a list that isn't an array becomes empty. Teachers are matched by their own id,
  // since that row is the owner itself.
  return {
    ...month,
    teachers: list('teachers', 'id'),
    courses: list('courses'),
    adjustments: list('adjustments'),
    loans: list('loans'),
    penalties: list<Row<'teacher_penalties'>>('penalties').map(mapPenalty),
  };
}

/**
 * PGRST202 is PostgREST's code for a function it can't find, 42883 is PostgreSQL's for an
 * undefined one. The wording is tested as well, for errors that carry neither code; the s flag
 * lets the match run across line breaks.
 */
export function isMissingFunctionError({ code, message }: { code?: string; message: string }): boolean {
  return (
    code === 'PGRST202' || code === '42883' || /could not find the function|function.*does not exist/is.test(message)
  );
}

/** The same from the tables. */
export async function fetchSalaryMonthInputsDirect(teacherId: string, month: SalaryMonth): Promise<SalaryMonthInputs> {
  // The range holds periodStart and leaves out periodEnd. Lessons carry a time and need the bounds
  // as the start of a Paris day, whereas penalties are compared with the bare dates.
  const { periodStart, periodEnd } = daysOfMonth(month);
  // Adjustments are found by year and month number, penalties by date. Loans have no month at all:
  // one without a status counts as active.
  const [teachers, courses, adjustments, loans, penalties] = await Promise.all([
    lignesOuEchec(
      backendClient
        .from('teachers')
        .select('id, payroll:teacher_payroll!teacher_payroll_teacher_id_fkey(hourly_rate)')
        .eq('id', teacherId),
    ),
    fetchCourses(teacherId, startOfParisDay(periodStart), startOfParisDay(periodEnd)),
    lignesOuEchec(
      backendClient
        .from('teacher_salary_adjustments')
        .select('*')
        .eq('teacher_id', teacherId)
        .eq('year', month.year)
        .eq('month', month.month),
    ),
    lignesOuEchec(
      backendClient
        .from('teacher_loans')
        .select('*')
        .eq('teacher_id', teacherId)
        .or('status.is.null,status.eq.active')
        .order('id'),
    ),
    lignesOuEchec(
      backendClient
        .from('teacher_penalties')
        .select('*')
        .eq('teacher_id', teacherId)
        .gte('infraction_date', periodStart)
        .lt('infraction_date', periodEnd)
        .order('infraction_date')
        .order('id'),
    ),
  ]);
  // The joined payroll may come as one object or as a list; wrapping and flattening gives the
  // first entry either way. Without a payroll row the rate is 0.
  return {
    ...month,
    teachers: teachers.map(({ id, payroll }) => ({ id, hourly_rate: [payroll].flat()[0]?.hourly_rate ?? 0 })),
    courses,
    adjustments,
    loans,
    penalties: penalties.map(mapPenalty),
  };
}

/** A lesson is its own teacher's; most have none but their session's. */
async function fetchCourses(teacherId: string, from: string, to: string): Promise<SalaryCourse[]> {
  // The query isn't narrowed to the teacher, because a lesson with no teacher_id gets its owner
  // from the joined session. The choice is made on the rows below.
  const read = await lignesOuEchec(
    backendClient
      .from('courses')
      .select(
        'id, course_date, duration_min, status, teacher_id, validation_unlocked_until, absence_kind, payroll_excluded, session:sessions!courses_session_id_fkey(teacher_id, subject, student_id)',
      )
      .gte('course_date', from)
      .lt('course_date', to)
      .order('course_date'),
  );
  // The lesson's own teacher wins over the session's: with 'a' on the lesson and 'b' on the
  // session, it is paid to 'a' and left out for 'b'.
  const own = read.filter(({ teacher_id, session }) => (teacher_id ?? session?.teacher_id) === teacherId);
  const [tracked, names] = await Promise.all([
    parTranches(
      own.map(({ id }) => id),
      (ids) => lignesOuEchec(backendClient.from('daily_tracking').select('id, course_id').in('course_id', ids)),
    ),
    fetchNames(own.map(({ session }) => session?.student_id)),
  ]);
  // Several tracking rows for one lesson collapse into a single entry; what counts is whether
  // there is one.
  const withRecord = new Set(tracked.map(({ course_id }) => course_id));
  return own.map(({ session, ...course }) => ({
    ...course,
    subject: session?.subject ?? null,
    student_name: names.get(session?.student_id ?? '') ?? null,
    has_tracking: withRecord.has(course.id),
  }));
}

/**
 * Both ways of reading end here, so that a penalty has the same shape whichever of them answered.
 */
function mapPenalty(row: Row<'teacher_penalties'>): TeacherPenalty {
  return {
    id: row.id,
    infractionDate: row.infraction_date,
    reasonKey: row.reason_key,
    deductionMinutes: numberOf(row.deduction_minutes),
    status: row.status,
    cancelNote: row.cancel_note,
  };
}

type RecurringBonus = Pick<Row<'teacher_recurring_bonuses'>, 'id' | 'category' | 'amount' | 'note' | 'debut' | 'fin'>;

function fetchRecurringBonuses(teacherId: string): Promise<RecurringBonus[]> {
  return lignesOuEchec(
    backendClient
      .from('teacher_recurring_bonuses')
      .select('id, category, amount, note, debut, fin')
      .eq('teacher_id', teacherId)
      .eq('active', true)
      .order('id'),
  );
}

/** The bonuses of every month that fall into this one, unless it has one of the same kind already. */
export function recurringBonusAdjustments(
  month: SalaryMonth,
  recurring: readonly RecurringBonus[],
  adjustments: readonly SalaryAdjustment[],
): SalaryAdjustment[] {
  // Months are compared as text, both ends included. With debut '2026-09' and fin '2026-11', the
  // bonus falls into '2026-11' but not into '2026-12'; an empty bound leaves that side open.
  const key = monthKey(month);
  // The check looks at the stored adjustments alone, so two recurring bonuses of one category both
  // stay when none is stored. The prefix in the id keeps them apart from stored rows.
  return recurring
    .filter(({ debut, fin }) => (!debut || debut <= key) && (!fin || fin >= key))
    .filter(({ category }) => !adjustments.some((one) => one.type === 'bonus' && one.category === category))
    .map(({ id, category, amount, note }) => ({
      id: `fixe:${id}`,
      type: 'bonus',
      category,
      amount,
      note,
      created_at: `${key}-01T00:00:00Z`,
    }));
}
