/*
 * Checks the rules that the database itself keeps on confirming lessons, handing over sessions,
 * ratings, pay periods, tests and evaluations, and compares their limits with the constants and
 * functions of the app. school.ask runs a statement as one person and answers with rows or with
 * the text of the refusal, while full prepares and inspects rows without a person. One school
 * serves all tests, and its clock goes back to NOW before each. Rows stay, so tests that move
 * sessions, teachers or exams put them back themselves.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { ATTENTE_MIN, VALIDATION_GRACE_HOURS } from '../../src/core/lessons/confirmation-deadline';
import { ratingDeadline } from '../../src/support/ratings/rating-window';
import { daysOfMonth } from '../../src/teacher/salary/salary-period';
import { id, LESSONS, NOW, openSchool, PAIR, PEOPLE, type Person, type School } from './school.fixture';

let school: School;
// Opening the school may take up to ninety seconds here, in place of the shorter default limit for
// a hook.
beforeAll(async () => (school = await openSchool()), 90_000);
beforeEach(() => school.setTime(NOW));
afterAll(() => school.db.engine.close());

const [SECOND, MINUTE, HOUR] = [1_000, 60_000, 3_600_000];

/**
 * Arranges rows and reads results without a person's identity. What depends on who acts goes
 * through school.ask, which gives a refusal back as text instead of throwing.
 */
const full = (sql: string, params?: unknown[]) => school.db.full((tx) => tx.query(sql, params));

describe('the confirmation of a lesson', () => {
  // Sets the status alone. The time in validated_at comes from the database, so the tests can
  // compare it with the school's clock.
  const confirm = `update public.courses set status = 'done' where id = $1 returning validated_at as at`;
  // A confirmation is final for the teacher, so each test needs this lesson open again. The note
  // and the lesson's own teacher are not reset here, and tests that set a teacher clear it
  // themselves.
  beforeEach(() =>
    full(
      `update courses set status = 'scheduled', validated_at = null, validation_unlocked_until = null where id = $1`,
      [LESSONS.late],
    ),
  );

  // It lasts an hour. The app closes its form at the same moment.
  const begins = Date.parse('2026-03-10T04:00Z');
  // The grace period counts from the end of the lesson, not from its start, and is taken from the
  // app so that the two cannot drift apart unnoticed.
  const closes = begins + HOUR + VALIDATION_GRACE_HOURS * HOUR;
  const reopened = closes + HOUR;
  // Each row gives the clock, the end of a reopening if there is one, and the expected refusal.
  // Both ends belong to the window: the first moment of the lesson and the limit itself are
  // accepted, one second outside either is not. A reopening ends in the same way, one second after
  // its own limit.
  it.each([
    ['before it begins', begins - SECOND, null, 'pas encore commencé'],
    ['while it runs', begins, null, null],
    ['at the limit itself', closes, null, null],
    ['a second later', closes + SECOND, null, 'CONFIRMATION_LOCKED'],
    ['reopened by the office', closes + SECOND, reopened, null],
    ['reopened, but over', reopened + SECOND, reopened, 'CONFIRMATION_LOCKED'],
  ])('%s', async (_when, now, unlocked, refusal) => {
    // Null stays null, which means not reopened, and a number of milliseconds becomes a date for
    // the query.
    const until = unlocked && new Date(unlocked);
    await full('update courses set validation_unlocked_until = $2 where id = $1', [LESSONS.late, until]);
    school.setTime(now);
    const answer = await school.ask('prof', confirm, [LESSONS.late]);
    // A refusal is matched by part of its text. Otherwise the one row must carry exactly the time
    // to which the clock was set.
    expect(answer).toEqual(refusal ? expect.stringContaining(refusal) : [{ at: new Date(now) }]);
  });

  const set = `update public.courses set status = $2, note = $3 where id = $1 returning status, note`;
  it('is said once: then the note may change, and the status only by the office', async () => {
    // Two hours after the lesson began, so the wait for an absent student is over and the
    // confirmation still open.
    school.setTime('2026-03-10T06:00:00Z');
    const say = (who: Person, status: string, note: string) => school.ask(who, set, [LESSONS.late, status, note]);
    const absent = { status: 'absent_unjustified', note: '15 min' };
    expect(await say('prof', 'zz', '')).toContain('Statut inconnu');
    expect(await say('prof', absent.status, absent.note)).toEqual([absent]);
    // The same status with another note passes, so the rule looks at whether the status changes
    // and not at whether the row was saved before.
    expect(await say('prof', absent.status, 'retard')).toEqual([{ ...absent, note: 'retard' }]);
    expect(await say('prof', 'done', 'retard')).toContain('seul le bureau');
    expect(await say('agent', 'done', 'retard')).toEqual([{ status: 'done', note: 'retard' }]);
  });

  it('is for who gives it, in place of the session’s teacher', async () => {
    school.setTime('2026-03-10T06:00:00Z');
    // The path collects the ids of the lessons in the bundle into one array, which is empty and
    // not null when there are none.
    const lists = `select jsonb_path_query_array(rpc_teacher_courses_bundle('2026-03-10', '2026-03-11'), '$.courses.id') as ids`;
    const seen = async () => [await school.ask('prof', lists), await school.ask('otherProf', lists)];
    expect(await seen()).toEqual([[{ ids: [LESSONS.late] }], [{ ids: [] }]]);
    // A teacher on the lesson itself takes precedence over the session's. The lesson then leaves
    // one list and appears in the other.
    await full('update courses set teacher_id = $2 where id = $1', [LESSONS.late, PEOPLE.otherProf]);
    expect(await seen()).toEqual([[{ ids: [] }], [{ ids: [LESSONS.late] }]]);
    // An update of a row that the person may not change finds nothing and returns no rows. The
    // insert below has no such filter and fails with 42501 instead.
    expect(await school.ask('prof', confirm, [LESSONS.late])).toEqual([]);
    const record = `insert into public.daily_tracking (course_id, created_by, data) values ($1, $2, '{}')`;
    expect(await school.ask('prof', record, [LESSONS.late, PEOPLE.prof])).toContain('42501');
    // The empty list means success here, as the insert returns no columns. A refusal would be
    // text.
    expect(await school.ask('otherProf', record, [LESSONS.late, PEOPLE.otherProf])).toEqual([]);
    expect(await school.ask('otherProf', confirm, [LESSONS.late])).toHaveLength(1);
    await full('delete from daily_tracking where course_id = $1', [LESSONS.late]);
    // With null the lesson follows the teacher of its session again, which the next tests count
    // on.
    await full('update courses set teacher_id = null where id = $1', [LESSONS.late]);
  });

  it('and its pay stay with who gave it when the session goes to a colleague; exams to come go along', async () => {
    const { prof, otherProf } = PEOPLE;
    // Has no where clause, so it reaches each session that the office may change and not PAIR
    // alone. That is why PAIR is named when it is given back.
    const give = (teacher: string) => school.ask('agent', 'update public.sessions set teacher_id = $1', [teacher]);
    // Joins the ids from the teacher's list and from the salary of March. When both agree each id
    // comes twice, which is what twice() builds, so a lesson cannot be shown to one teacher and
    // paid to another.
    const lists = `select jsonb_path_query_array(rpc_teacher_courses_bundle('-infinity', 'infinity'), '$.courses.id') ||
      jsonb_path_query_array(rpc_salary_month_inputs(2026, 3, auth.uid()), '$.courses.id') as ids`;
    const twice = (...ids: string[]) => [{ ids: [...ids, ...ids] }];
    await full(`update sessions set status = 'ended' where id = $1`, [PAIR]);
    // Five tasks of which two should move: the exams tied to the coming lesson by its id or by its
    // time. The others each fail one condition: a homework is no exam, one exam is already handed
    // in, and one belongs to a student outside the session.
    await full(
      `insert into book_homeworks (title, kind, created_by, teacher_id, student_id, course_id, course_at) values
         ('by lesson', 'examen', $1, $1, $2, $3, null), ('by time', 'examen', $1, $1, $2, null, '2026-03-12T17:00Z'),
         ('homework', 'devoir', $1, $1, $2, $3, null), ('handed in', 'examen', $1, $1, $2, $3, null),
         ('of another', 'examen', $1, $1, $4, null, '2026-03-12T17:00Z')`,
      [prof, PEOPLE.student, LESSONS.next, PEOPLE.stranger],
    );
    await full(`insert into book_homework_submissions (homework_id, student_id)
      select id, student_id from book_homeworks where title = 'handed in'`);
    await give(otherProf);
    // The lessons already given stay with the first teacher although the session has changed
    // hands.
    expect(await school.ask('prof', lists)).toEqual(twice(LESSONS.done, LESSONS.late));
    expect(await school.ask('otherProf', lists)).toEqual(twice(LESSONS.next, LESSONS.strange));
    const exams = 'select title from book_homeworks where teacher_id = $1 order by title';
    expect(await full(exams, [otherProf])).toEqual([{ title: 'by lesson' }, { title: 'by time' }]);
    // Cascade empties the submissions too, as they refer to these exams.
    await full('truncate book_homeworks cascade');
    await full(`update sessions set status = 'active', teacher_id = $2 where id = $1`, [PAIR, prof]);
    // Clears the teacher on the single lessons, so that they follow their session again.
    await full('update courses set teacher_id = null');
  });

  it('that is paused comes back with the session’s next teacher, its exam too, also after a while without one', async () => {
    const give = (teacher: string | null) => full('update sessions set teacher_id = $2 where id = $1', [PAIR, teacher]);
    school.setTime('2026-03-17T06:00:00Z');
    await full(`update courses set status = 'paused' where id = $1`, [LESSONS.late]);
    await full(
      `insert into book_homeworks (title, kind, created_by, teacher_id, student_id, course_id) values ('', 'examen', $1, $1, $2, $3)`,
      [PEOPLE.prof, PEOPLE.student, LESSONS.late],
    );
    // Two steps on purpose: the session first has no teacher and then a new one. The exam must
    // still find its way, although the second change no longer knows who had it before.
    await give(null);
    await give(PEOPLE.otherProf);
    const teachers = `select c.teacher_id as lesson, h.teacher_id as exam from courses c join book_homeworks h on h.course_id = c.id`;
    // Null for the lesson means that it follows the session and so belongs to the new teacher. The
    // exam names its teacher itself and must have been rewritten.
    expect(await full(teachers)).toEqual([{ lesson: null, exam: PEOPLE.otherProf }]);
    await full('truncate book_homeworks cascade');
    await give(PEOPLE.prof);
    // Only the paused lesson becomes scheduled again, and the others keep the status they had.
    await full(`update courses set teacher_id = null, status = case id when $1 then 'scheduled' else status end`, [
      LESSONS.late,
    ]);
  });

  it('and an exam for the next one, go to who renews the session, though its teacher is known later', async () => {
    const renewal = id('session', 99);
    // A renewal is a session of its own that points to the one before through parent_session_id.
    // It always gets the same id, so it must be deleted before it can be made again.
    const renew = (teacher: string | null) =>
      full(`insert into sessions (id, student_id, teacher_id, parent_session_id) values ($1, $2, $3, $4)`, [
        renewal,
        PEOPLE.student,
        teacher,
        PAIR,
      ]);
    // The time of setting decides which lesson an exam is for. One set a day before the last
    // lesson was due in it, and one set thirty minutes into the lesson before was as well. One set
    // thirty minutes into the last lesson is for the next, which lies in the renewal, so it alone
    // of these three moves.
    await full(
      `insert into book_homeworks (title, kind, created_by, teacher_id, student_id, course_id, created_at)
       select title, 'examen', $1, $1, $2, c.id, c.course_date + set
       from (values ('for the last', $3::uuid, interval '-1 day'), ('during the last', $3, interval '30 minutes'),
         ('during the one before', $4, interval '30 minutes')) exams (title, lesson, set) join courses c on c.id = lesson`,
      [PEOPLE.prof, PEOPLE.student, LESSONS.next, LESSONS.late],
    );
    // Only one of the two came.
    await full(
      `with missed as (insert into course_student_absences (course_id, student_id, status)
         values ($3, $2, 'absent_justified') returning *)
       insert into book_homeworks (title, kind, created_by, teacher_id, student_id, course_id, created_at)
       select 'missed', 'examen', $1, $1, student_id, course_id, '2026-03-01' from missed`,
      [PEOPLE.prof, PEOPLE.classmate, LESSONS.next],
    );
    const exams = async () =>
      (await full('select title from book_homeworks where teacher_id = $1 order by title', [PEOPLE.otherProf])).map(
        (exam) => exam.title,
      );
    // First way: the renewal names its teacher from the start. Besides the exam set during the
    // last lesson, the classmate's goes along, because that student was absent when it was due.
    await renew(PEOPLE.otherProf);
    expect(await exams()).toEqual(['during the last', 'missed']);
    await full('update book_homeworks set teacher_id = $1', [PEOPLE.prof]);
    await full('delete from sessions where id = $1', [renewal]);
    // Second way: the renewal has no teacher yet, so nothing may move until the update below names
    // one. The result must then be the same.
    await renew(null);
    expect(await exams()).toEqual([]);
    await full('update sessions set teacher_id = $2 where id = $1', [renewal, PEOPLE.otherProf]);
    expect(await exams()).toEqual(['during the last', 'missed']);
    await full('truncate book_homeworks, course_student_absences cascade');
    await full('delete from sessions where id = $1', [renewal]);
  });

  it('takes as long as the app says for a student who does not come', async () => {
    // One second before the waiting time is over the absence is refused, and at the exact minute
    // it is accepted. The number in the message is compared with the app's constant too.
    school.setTime(begins + ATTENTE_MIN * MINUTE - SECOND);
    const say = () => school.ask('prof', set, [LESSONS.late, 'absent_unjustified', null]);
    expect(await say()).toContain(`attendu ${ATTENTE_MIN} minutes`);
    school.setTime(begins + ATTENTE_MIN * MINUTE);
    expect(await say()).toEqual([{ status: 'absent_unjustified', note: null }]);
  });

  it('has no way round through another status', async () => {
    school.setTime('2026-03-17T06:00:00Z');
    // A refused update leaves the lesson as it was, so each status starts from the same state. The
    // date is a week after the lesson, well past the limit.
    for (const status of ['absent_justified', 'reported', 'done']) {
      expect(await school.ask('prof', set, [LESSONS.late, status, null])).toContain('CONFIRMATION_LOCKED');
    }
  });
});

describe('a lesson of a finished session', () => {
  const change = `update public.courses set note = note || 'x' where id = $1 returning 1 as changed`;
  // An ended session freezes its confirmed lessons for the office but not for the admin, and a
  // lesson still to be confirmed stays open to its teacher. A cancelled session closes that one as
  // well.
  it.each<[string, Person, string, boolean]>([
    ['ended', 'agent', LESSONS.done, false],
    ['ended', 'admin', LESSONS.done, true],
    ['ended', 'prof', LESSONS.next, true], // still to be confirmed
    ['cancelled', 'prof', LESSONS.next, false],
    ['active', 'prof', LESSONS.done, true],
  ])('%s, changed by %s', async (status, who, lesson, passes) => {
    await full(`update courses set note = ''`);
    await full('update sessions set status = $2 where id = $1', [PAIR, status]);
    const answer = await school.ask(who, change, [lesson]);
    // Made active again before the expectation, so that a failure in one case does not spoil the
    // following ones.
    await full(`update sessions set status = 'active' where id = $1`, [PAIR]);
    expect(answer).toEqual(passes ? [{ changed: 1 }] : expect.stringContaining('Session terminée'));
  });

  it('names the rule, and lets the office force it for one request', async () => {
    await full(`update sessions set status = 'ended' where id = $1`, [PAIR]);
    // The claims are written out because school.db.as throws the error itself. Its hint, which
    // names the rule that may be forced, would not be compared on its own in the text that
    // school.ask gives.
    const agent = { sub: PEOPLE.agent, role: 'authenticated' as const, aal: 'aal1' as const, session_id: '', exp: 0 };
    await expect(school.db.as(agent, (tx) => tx.query(change, [LESSONS.done]))).rejects.toMatchObject({
      hint: 'FORCABLE:session_terminee_figee',
    });
    const force = `select * from rpc_autoriser_forcage(p_regle => 'session_terminee_figee', p_confirmation => $1)`;
    // The right to force needs both the exact word and the right person: the office fails with
    // another word, and the teacher fails with the correct one.
    expect(await school.ask('agent', force, ['CONFIRME'])).toContain('La confirmation manque');
    expect(await school.ask('prof', force, ['CONSEQUENCES_LUES'])).toContain('42501');
    // The id goes into the header of the forced request, and groupe is what ends the permission
    // afterwards.
    const [allowed] = (await school.ask('agent', force, ['CONSEQUENCES_LUES'])) as { id: string; groupe: string }[];
    const forced = () =>
      school.db.as(agent, async (tx) => {
        // The header is set for this transaction alone, as it would be for a single request, and
        // must be set before the update whose rule reads it.
        await tx.query(`select set_config('request.headers', $1, true)`, [
          JSON.stringify({ 'x-forcage': allowed!.id }),
        ]);
        return tx.query(change, [LESSONS.done]);
      });
    expect(await forced()).toHaveLength(1);
    await school.ask('agent', 'select rpc_forcage_termine($1, true)', [allowed!.groupe]);
    // The same id is sent again and no longer helps, since the group was closed just before.
    await expect(forced()).rejects.toThrow('Session terminée');
    await full(`update sessions set status = 'active' where id = $1`, [PAIR]);
  });
});

it('takes one rating a lesson, once it is done and for as long as the app offers it', async () => {
  const closes = ratingDeadline('2026-03-09T17:00Z');
  // The number n changes the id of the row. A second rating with another id thus meets the rule of
  // one per lesson and not merely the primary key.
  const rate = (lesson: string, n = 1) =>
    school.ask(
      'student',
      `insert into public.course_ratings (id, course_id, student_id, teacher_id, punctuality, pedagogy, patience, connection)
       values ($1, $2, $3, $4, 5, 5, 5, 5) returning 1 as rated`,
      [id('other', n), lesson, PEOPLE.student, PEOPLE.prof],
    );
  expect(await rate(LESSONS.next)).toContain('terminé');
  school.setTime(closes);
  // The deadline itself is already too late and one second earlier is in time, unlike the
  // confirmation, whose limit still counts.
  expect(await rate(LESSONS.done)).toContain('expirée');
  school.setTime(closes - SECOND);
  expect(await rate(LESSONS.done)).toEqual([{ rated: 1 }]);
  expect(await rate(LESSONS.done, 2)).toContain('23505');
  school.setTime(closes);
  // The rating that was stored is sent again after the deadline. The answer must be the duplicate
  // key, 23505, and not that the time is over, so that the sender learns that the first one
  // arrived.
  expect(await rate(LESSONS.done)).toContain('23505');
});

it.each([
  [2026, 9],
  [2026, 10],
  [2026, 11],
  [2027, 1],
])('pays in %i-%i for the days that the app names', async (year, month) => {
  // The aliases carry the field names that daysOfMonth returns, and the dates become text so that
  // both sides compare as plain strings.
  const days = `select first_day::text as "periodStart", next_day::text as "periodEnd" from access.salary_days($1, $2)`;
  expect(await full(days, [year, month])).toEqual([daysOfMonth({ year, month })]);
});

it('refuses a second tracking of the whole class and a second report of one kind', async () => {
  const track = `insert into public.daily_tracking (course_id, created_by) values ($1, $2)`;
  expect(await school.ask('prof', track, [LESSONS.done, PEOPLE.prof])).toEqual([]);
  expect(await school.ask('prof', track, [LESSONS.done, PEOPLE.prof])).toContain('23505');
  const report = `insert into public.course_reports (course_id, student_id, type) values ($1, $2, 'teacher_late')`;
  expect(await school.ask('student', report, [LESSONS.done, PEOPLE.student])).toEqual([]);
  // Matched by the name of the key and not by the code, so that another unique key cannot pass for
  // this one.
  expect(await school.ask('student', report, [LESSONS.done, PEOPLE.student])).toContain(
    'course_reports_course_id_student_id_type_key',
  );
});

it('counts the attempts at a test and refuses the third', async () => {
  await full(`insert into books (id, title) values ($1, 'Test')`, [id('other', 1)]);
  const attempt = (n: number) =>
    school.ask(
      'prof',
      `insert into public.level_test_attempts (id, student_id, book_id, program_type, level_code, test_type, taken_at, recorded_by)
       values ($1, $2, $3, 'general', 'n1', 'final_level', '2026-03-10', $4) returning attempt_no`,
      [id('other', n), PEOPLE.student, id('other', 1), PEOPLE.prof],
    );
  // The statement never sends attempt_no, so the 1 and the 2 are counted by the database. The
  // calls wait for one another because the count depends on their order. The repeat below has to
  // reach its key even though the limit is used up.
  expect([await attempt(1), await attempt(2), await attempt(3)]).toEqual([
    [{ attempt_no: 1 }],
    [{ attempt_no: 2 }],
    expect.stringContaining('tentatives ont déjà'),
  ]);
  // The answer to the second was lost.
  expect(await attempt(2)).toContain('23505');
});

it('lets a row that was sent twice reach its key, whatever refuses new rows of its table', async () => {
  // Looks for triggers on insert, the bit 4 in tgtype, whose function can raise an exception and
  // which have no "when" condition. Such a trigger before the insert would refuse a repeated row
  // with its own message before the key is checked, and the sender could not tell a repeat from a
  // real refusal.
  const deaf = await full(
    `select tgrelid::regclass::text as name, tgname from pg_trigger join pg_proc on pg_proc.oid = tgfoid
     where pronamespace = 'rules'::regnamespace and tgtype & 4 = 4 and prosrc like '%raise exception%' and tgqual is null`,
  );
  expect(deaf, 'these need "when (rules.is_new(…))", see 00-rules.sql').toEqual([]);
});

describe('an evaluation', () => {
  // The columns are the level examined, the student's level before, what differs from a passed
  // full exam, and the level after. Passing moves the student up, from -1 straight to 1, but never
  // down: level 2 passed at level 5 leaves 5. An oral mark of 15 beside 16 gives 15.5, which is
  // not enough.
  it.each<[string, number | null, Record<string, unknown>, number | null]>([
    ['tamhidi_a', null, {}, -1],
    ['tamhidi_b', -1, {}, 1],
    ['niveau_12', 12, {}, 13],
    ['niveau_2', 5, {}, 5],
    ['niveau_2', 2, { oral_score: 15 }, 2],
    ['niveau_2', 2, { exam_part: 'first_half' }, 2],
    ['niveau_2', 2, { is_level_exam: false }, 2],
  ])('of %s at level %s with %o leads to %s', async (level, before, changes, after) => {
    // Set for each case, since the evaluation before may have raised it.
    await full('update profiles set program_level = $2 where id = $1', [PEOPLE.student, before]);
    const row = { exam_part: 'full', is_level_exam: true, written_score: 16, oral_score: 16, ...changes };
    const [evaluation] = (await school.ask(
      'prof',
      `insert into public.student_evaluations (student_id, teacher_id, program_id, level, exam_date, exam_part, is_level_exam, written_score, oral_score)
       values ($1, $2, 'nuvrel', $3, '2026-03-10', $4, $5, $6, $7) returning score::float, level_validated`,
      [PEOPLE.student, PEOPLE.prof, level, row.exam_part, row.is_level_exam, row.written_score, row.oral_score],
    )) as { score: number; level_validated: boolean }[];
    const [student] = await full('select program_level from profiles where id = $1', [PEOPLE.student]);
    expect(student).toEqual({ program_level: after });
    // The score is the mean of both marks, and any change to the passed exam stops the validation.
    // For the student at level 5 the exam is validated all the same, though the level does not
    // move.
    expect(evaluation).toEqual({
      score: (row.written_score + row.oral_score) / 2,
      level_validated: Object.keys(changes).length === 0,
    });
  });

  // Each of these must break a check constraint, code 23514. Postgres treats NaN as greater than
  // every number, so an upper bound is what stops it.
  it.each([160, -1, 'NaN'])('is no mark of %s', async (mark) => {
    const row = [PEOPLE.student, PEOPLE.prof, mark];
    const insert = `insert into public.student_evaluations (student_id, teacher_id, program_id, exam_date, written_score)
      values ($1, $2, 'nuvrel', '2026-03-10', $3)`;
    expect(await school.ask('prof', insert, row)).toContain('23514');
  });
});
