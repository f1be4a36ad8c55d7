/*
 * Calls the database's functions as different people of one school and checks what each of them
 * gets, including the empty or null answers for those who may not ask. All tests share that school
 * and its clock, and many expectations count on the rows inserted before the first test. Set-up
 * and clean-up go through db.full, the questions through school.ask or the value helper on top of
 * it. A test that writes or moves the time either puts it back or comes after those that would
 * notice, so their order matters.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { id, LESSONS, NOW, openSchool, PAIR, PEOPLE, type Person, type School, STRANGE } from './school.fixture';

let school: School;
const MOVED = id('lesson', 10);
const MISSED = id('lesson', 11);
const REQUEST = id('other', 1);
const ONLINE = id('other', 2);
const DAY_OFF = id('other', 4);

beforeAll(async () => {
  school = await openSchool();
  await school.db.full(async (tx) => {
    // MISSED is the lesson of 5 March that the student was absent from, and MOVED makes up for it
    // on the 13th: its original_date is the date of MISSED.
    await tx.query(
      `insert into courses (id, session_id, course_date, original_date, duration_min, status) values
        ($1, $3, '2026-03-05T17:00Z', null, 60, 'absent_justified'),
        ($2, $3, '2026-03-13T10:00Z', '2026-03-05T17:00Z', 45, 'scheduled')`,
      [MISSED, MOVED, PAIR],
    );
    // The accepted request ties MISSED to MOVED. REQUEST is still pending and asks for 1440
    // minutes, a whole day, yet later tests expect it to block no more than the 60 minutes of its
    // lesson.
    await tx.query(
      `insert into rattrapage_requests (id, original_course_id, new_course_id, student_id, requested_date, requested_duration_min, status) values
        (gen_random_uuid(), $1, $2, $4, '2026-03-13T10:00Z', 45, 'accepted'),
        ($5, $3, null, $4, '2026-03-14T09:00Z', 1440, 'pending')`,
      [MISSED, MOVED, LESSONS.late, PEOPLE.student, REQUEST],
    );
    // A flood of them takes no more of the teacher's time: only the newest counts, and none for a lesson long done.
    await tx.query(
      `insert into rattrapage_requests (original_course_id, student_id, requested_date, created_at)
       select lesson, $3, '2026-03-16T09:00Z'::timestamptz + n * interval '1 hour', now() - interval '1 minute'
       from unnest(array[$1, $2]::uuid[]) lesson, generate_series(1, 9) n`,
      [LESSONS.late, LESSONS.done, PEOPLE.student],
    );
    // Day 6 is Saturday and the hour is on the Paris clock, so 8:30 shows up as 07:30 UTC on 14,
    // 21 and 28 March.
    await tx.query(
      `insert into registration_requests (id, teacher_id, paid, weekly_slots) values
        ($1, $2, true, '[{"dow": 6, "hour": 8, "minute": 30, "duration_min": 30}]')`,
      [ONLINE, PEOPLE.prof],
    );
    // Only the approved day may block anything; the rejected one is there to show that the 18th
    // stays free.
    await tx.query(
      `insert into teacher_absence_requests (id, teacher_id, kind, absence_date, reason, status) values
        ($1, $2, 'full_day', '2026-03-17', 'Voyage', 'approved'), (gen_random_uuid(), $2, 'full_day', '2026-03-18', 'Voyage', 'rejected')`,
      [DAY_OFF, PEOPLE.prof],
    );
  });
});
afterAll(() => school.db.engine.close());

/**
 * Evaluates one SQL expression as the given person. When the answer is not a list of rows it is
 * passed on as it is, which lets a test compare the text of a refusal.
 */
const value = async (who: Person, sql: string, params?: unknown[]) => {
  const rows = await school.ask(who, `select ${sql} as value`, params);
  return Array.isArray(rows) ? rows[0]!.value : rows;
};

it.each<[Person, string]>([
  ['prof', 'rpc_teacher_courses_bundle'],
  ['classmate', 'rpc_student_courses_bundle'],
])('gives %s the lessons of a range with all that belongs to them', async (who, name) => {
  // The range begins exactly when LESSONS.next does, so this also checks that the start is
  // included. MISSED lies a week before it and must not be among the courses, but comes along as
  // the parent in links and in orig_courses.
  const bundle = (await value(who, `${name}('2026-03-12T17:00Z', '2026-03-13T23:00Z')`)) as Record<
    string,
    Record<string, unknown>[]
  >;
  expect(bundle.courses).toMatchObject([
    { id: LESSONS.next, course_date: '2026-03-12T17:00:00+00:00', cancelled_counted: false },
    { id: MOVED },
  ]);
  expect(bundle.sessions).toMatchObject([{ id: PAIR, subject: 'Coran', teacher_id: PEOPLE.prof }]);
  expect(bundle.session_students).toEqual([{ session_id: PAIR, student_id: PEOPLE.classmate }]);
  expect(bundle.profiles!.map((p) => p.first_name).sort()).toEqual(['classmate', 'prof', 'student']);
  expect(bundle.links).toMatchObject([{ child_id: MOVED, parent_id: MISSED, parent_status: 'absent_justified' }]);
  expect(bundle.rattrapages).toMatchObject([{ original_course_id: MISSED, new_course_id: MOVED, status: 'accepted' }]);
  expect(bundle.orig_courses).toEqual([{ id: MISSED, course_date: '2026-03-05T17:00:00+00:00' }]);
  expect(bundle.session_courses).toEqual([]);
});

// Whoever may not read the session gets an empty list, not an error.
it('shows the links of a session only to whoever may read it', async () => {
  const links = 'select child_id from rpc_course_links($1)';
  expect(await school.ask('parent', links, [[PAIR]])).toEqual([{ child_id: MOVED }]);
  expect(await school.ask('stranger', links, [[PAIR]])).toEqual([]);
});

it('lists when a teacher is taken, on the Paris clock through the change to summer time', async () => {
  // The window reaches past 29 March, when Paris changes to summer time.
  const busy = `select to_char(busy_start, 'MM-DD HH24:MI') as at, kind, source_id
    from rpc_teacher_busy_slots($1, '2026-03-12T00:00Z', '2026-04-03T00:00Z')`;
  // The weekly slot is at 18:00 in Paris: 17:00 UTC until 26 March, 16:00 on 2 April. The day off
  // on the 17th likewise begins at 23:00 UTC on the 16th. The flood of older requests must not
  // show up at all.
  const taken = [
    { at: '03-12 17:00', kind: 'course', source_id: LESSONS.next }, // in place of that week's slot
    { at: '03-13 10:00', kind: 'makeup', source_id: MOVED },
    { at: '03-14 07:30', kind: 'pre_booked', source_id: ONLINE },
    { at: '03-14 09:00', kind: 'pending_request', source_id: REQUEST },
    { at: '03-16 23:00', kind: 'absence', source_id: DAY_OFF },
    { at: '03-19 17:00', kind: 'weekly_slot', source_id: PAIR },
    { at: '03-21 07:30', kind: 'pre_booked', source_id: ONLINE },
    { at: '03-26 17:00', kind: 'weekly_slot', source_id: PAIR },
    { at: '03-28 07:30', kind: 'pre_booked', source_id: ONLINE },
    { at: '04-02 16:00', kind: 'weekly_slot', source_id: PAIR },
  ];
  expect(await school.ask('parent', busy, [PEOPLE.prof])).toEqual(taken);
  expect(await school.ask('prof', busy, [PEOPLE.prof])).toEqual(taken);
  expect(await school.ask('stranger', busy, [PEOPLE.prof])).toEqual([]);
  // Null means that the stranger is told nothing; false would already give away that the teacher
  // is taken.
  expect(await value('stranger', `rpc_teacher_slot_is_free($1, '2026-03-12T09:00Z', 60)`, [PEOPLE.prof])).toBeNull();
});

// Exactly one year passes and one minute more is refused. Infinite bounds are refused as well,
// even when both are the same and the range between them might seem empty.
it.each([
  ['2026-03-10T12:00Z', '2027-03-10T12:00Z', true],
  ['2026-03-10T12:00Z', '2027-03-10T12:01Z', false],
  ['2026-03-10T12:00Z', 'infinity', false],
  ['-infinity', '-infinity', false],
])('tells of a year at most: from %s to %s', async (from, to, told) => {
  const count = await value('prof', '(select count(*)::int from rpc_teacher_busy_slots($1, $2, $3))', [
    PEOPLE.prof,
    from,
    to,
  ]);
  expect(count).toEqual(told ? expect.any(Number) : expect.stringContaining('un an au plus'));
});

// Times touch without overlapping: 60 minutes from 16:00 end as the 17:00 lesson begins, 61 do
// not. Naming a session ignores its weekly slot but not its actual lessons, and naming a request
// ignores that request. The day off ends at midnight in Paris: 22:30 UTC on the 17th is still
// 23:30 there, while 23:00 UTC is already the 18th.
it.each([
  ['ends when the lesson begins', '2026-03-12T16:00Z', 60, null, null, true],
  ['runs a minute into it', '2026-03-12T16:00Z', 61, null, null, false],
  ['a lesson of the own session', '2026-03-12T17:30Z', 30, PAIR, null, false],
  ['the weekly slot of the own session', '2026-03-19T17:30Z', 30, PAIR, null, true],
  ['the weekly slot of another one', '2026-03-19T17:30Z', 30, null, null, false],
  ['another request', '2026-03-14T09:00Z', 30, null, null, false],
  ['after the request, which is no longer than its lesson', '2026-03-14T10:00Z', 30, null, null, true],
  ['the request itself', '2026-03-14T09:00Z', 30, null, REQUEST, true],
  ['at no time', 'infinity', 60, null, null, false],
  ['on a day that the teacher has off', '2026-03-17T22:30Z', 30, null, null, false],
  ['on the next day in Paris', '2026-03-17T23:00Z', 30, null, null, true],
  ['on a day off that was refused', '2026-03-18T12:00Z', 30, null, null, true],
])('a free slot: %s', async (_case, at, minutes, session, request, free) => {
  const args = [PEOPLE.prof, at, minutes, session, request];
  expect(await value('student', 'rpc_teacher_slot_is_free($1, $2, $3, $4, $5)', args)).toBe(free);
});

// The classmate gets a second session elsewhere with a lesson on 13 March from 15:00 to 15:45. It
// takes up none of PAIR's teacher's time, so only the learners' side can make that time count as
// taken.
it('lists when those who learn in a session are taken, also by another home’s lessons, for who may ask something there', async () => {
  const [elsewhere, lesson] = [id('session', 9), id('lesson', 90)];
  const write = (sql: string, ...values: string[]) => school.db.full((tx) => tx.query(sql, values));
  await write('insert into sessions (id, student_id) values ($1, $2)', elsewhere, PEOPLE.classmate);
  await write(
    `insert into courses (id, session_id, course_date, duration_min) values ($1, $2, '2026-03-13T15:00Z', 45)`,
    lesson,
    elsewhere,
  );
  const busy = `select to_char(busy_start, 'MM-DD HH24:MI') as at, duration_min as minutes, kind
    from rpc_learners_busy($1, '2026-03-12T00:00Z', '2026-04-03T00:00Z') order by 1`;
  const taken = [
    { at: '03-12 17:00', minutes: 60, kind: 'course' },
    { at: '03-13 10:00', minutes: 45, kind: 'makeup' },
    { at: '03-13 15:00', minutes: 45, kind: 'course' },
    { at: '03-14 09:00', minutes: 60, kind: 'makeup' }, // asked for
  ];
  // Being part of the session is not enough: the classmate and the teacher get nothing here, while
  // the parent and the office do.
  for (const who of ['parent', 'agent'] as const) expect(await school.ask(who, busy, [PAIR])).toEqual(taken);
  for (const other of ['classmate', 'stranger', 'prof'] as const)
    expect(await school.ask(other, busy, [PAIR])).toEqual([]);
  const free = (at: string, session: string | null, who: Person = 'student') =>
    value(who, 'rpc_teacher_slot_is_free($1, $2, 60, $3)', [PEOPLE.prof, at, session]);
  // The lesson elsewhere ends at 15:45, so a start at 15:30 collides with it and one at 15:45 does
  // not.
  expect([await free('2026-03-13T15:30Z', PAIR), await free('2026-03-13T15:45Z', PAIR)]).toEqual([false, true]);
  // Whoever may not ask for the session hears of the teacher alone.
  expect([await free('2026-03-13T15:30Z', null), await free('2026-03-13T15:30Z', elsewhere)]).toEqual([true, true]);
  // The teacher may not ask about the learners, so the lesson elsewhere stays hidden and 15:30
  // looks free. The teacher's own lesson on the 12th still counts.
  expect([await free('2026-03-13T15:30Z', PAIR, 'prof'), await free('2026-03-12T17:30Z', PAIR, 'prof')]).toEqual([
    true,
    false,
  ]);

  // The pair is over: its last lesson can still be moved, and then neither home has to know the other's hours.
  await write(`update sessions set status = 'ended' where id = $1`, PAIR);
  expect(await school.ask('parent', busy, [PAIR])).toEqual(taken);
  // By now the lessons and the requested time of the pair have all passed, and with them the
  // reason to show these hours.
  school.setTime('2026-03-14T12:00Z');
  expect(await school.ask('parent', busy, [PAIR])).toEqual([]);
  // The clock, the status and the extra lesson are put back, because the tests below use the same
  // school.
  school.setTime(NOW);
  await write(`update sessions set status = 'active' where id = $1`, PAIR);
  await write('delete from courses where id = $1', lesson);
});

// REQUEST holds 09:00 to 10:00, and the later request wants 09:30. REQUEST is not blocked by the
// one that came after it, while the later one and a question without any request both find the
// time taken.
it('gives a time that two have asked for to the one who asked first', async () => {
  const at = '2026-03-14T09:30Z';
  const later = id('other', 3);
  await school.db.full((tx) =>
    tx.query(
      `insert into rattrapage_requests (id, original_course_id, student_id, requested_date, created_at)
       values ($1, $2, $3, $4, now() + interval '1 second')`,
      [later, LESSONS.next, PEOPLE.student, at],
    ),
  );
  // The request that is asking is passed along, so that it does not stand in its own way.
  const free = (request: string | null) =>
    value('student', 'rpc_teacher_slot_is_free($1, $2, 60, null, $3)', [PEOPLE.prof, at, request]);
  expect([await free(REQUEST), await free(later), await free(null)]).toEqual([true, false, false]);
  // Left in place, this pending request would still count in the tests that follow.
  await school.db.full((tx) => tx.query('delete from rattrapage_requests where id = $1', [later]));
});

// A token has one owner at a time: registering it again moves it from the student to the parent.
// After that the student's removal changes nothing, and only the parent's own removal deletes the
// row.
it('gives a phone to whoever signed in on it last', async () => {
  const owner = () => school.db.full((tx) => tx.query('select user_id from appareils_push'));
  await value('student', `enregistrer_appareil_push('phone')`);
  await value('parent', `enregistrer_appareil_push('phone')`);
  expect(await owner()).toEqual([{ user_id: PEOPLE.parent }]);
  await value('student', `retirer_appareil_push('phone')`);
  expect(await owner()).toHaveLength(1);
  await value('parent', `retirer_appareil_push('phone')`);
  expect(await owner()).toEqual([]);
});

// The same tab beats, goes offline and beats again a minute later, and all of it stays in one row.
// The start is kept and last_seen_at moves to 12:01, while left_at remains at 12:00. It is the
// later last_seen_at that shows the return.
it('knows who is there', async () => {
  const beat = `rpc_presence_heartbeat('tab', '/planning', 'mobile')`;
  await value('prof', beat);
  await value('prof', 'rpc_presence_offline()');
  school.setTime('2026-03-10T12:01:00Z');
  await value('prof', beat);
  const seen = 'select role, path, started_at::text, last_seen_at::text, left_at::text from user_presence';
  expect(await school.ask('admin', seen)).toEqual([
    {
      role: 'teacher',
      path: '/planning',
      started_at: '2026-03-10 12:00:00+00',
      last_seen_at: '2026-03-10 12:01:00+00',
      left_at: '2026-03-10 12:00:00+00',
    },
  ]);
});

// Two people hold a notification with the same task_key. The agent names only their own, and
// affected is 2 because the admin's copy moves along. The student may not move it, and learns so
// from ok: false instead of an error.
it('moves an office task for everybody who has it', async () => {
  await school.db.full((tx) =>
    tx.query(
      `insert into notifications (id, user_id, category, title, task_key) values ($1, $2, 'request', 'x', 'k'), ($3, $4, 'request', 'x', 'k')`,
      [id('other', 8), PEOPLE.admin, id('other', 9), PEOPLE.agent],
    ),
  );
  const move = `set_notification_task_status($1, 'done')`;
  expect(await value('agent', move, [id('other', 9)])).toEqual({ ok: true, affected: 2, error: null });
  expect(await value('student', move, [id('other', 9)])).toMatchObject({ ok: false, affected: 0 });
});

it('names the day on which a session renews: the one before its last lesson in Paris', async () => {
  // STRANGE is asked for too, but only one row is expected back: a session that the person may not
  // see is left out, not answered with null.
  const dates = async (who: Person) =>
    school.ask(who, 'select next_renewal_date::text as day from rpc_next_renewal_dates($1)', [[PAIR, STRANGE]]);
  const change = (sql: string) => school.db.full((tx) => tx.query(sql, [PAIR]));
  school.setTime('2026-03-10T12:00:00Z');
  // 23:30 UTC on the 28th is 00:30 on the 29th in Paris, so the day before is the 28th; counting
  // in UTC would give the 27th.
  const last = `update courses set course_date = '2026-03-28T23:30Z' where session_id = $1 and status = 'scheduled'`;
  await change(last); // the 29th in Paris
  expect(await dates('student')).toEqual([{ day: '2026-03-28' }]);
  // In Paris it is now 00:15 on the 29th. The day before the last lesson is over, and the answer
  // is the current day instead of one in the past.
  school.setTime('2026-03-28T23:15:00Z');
  expect(await dates('parent')).toEqual([{ day: '2026-03-29' }]);
  // Without automatic renewal the session keeps its row, but has no day.
  await change('update sessions set auto_renew = false where id = $1');
  expect(await dates('student')).toEqual([{ day: null }]);
});

// The teacher and the classmate may call the function without an error, yet leave no mark. The
// parent's opening sets the time, and the student's, under a different clock, must not replace it.
it('notes when a corrected paper was first opened on the student’s side', async () => {
  const paper = id('other', 20);
  await school.db.full((tx) =>
    tx.query('insert into corrected_exams (id, student_id, teacher_id) values ($1, $2, $3)', [
      paper,
      PEOPLE.student,
      PEOPLE.prof,
    ]),
  );
  // The select list is empty, so a call that goes through gives one row without columns. The mark
  // itself is then read through db.full, independent of what the person may see.
  const openedBy = async (who: Person) => {
    expect(await school.ask(who, 'select from rpc_mark_exam_viewed($1)', [paper])).toHaveLength(1);
    const [row] = await school.db.full((tx) =>
      tx.query('select viewed_at from corrected_exams where id = $1', [paper]),
    );
    return row!.viewed_at;
  };
  expect([await openedBy('prof'), await openedBy('classmate')]).toEqual([null, null]);
  const first = await openedBy('parent');
  expect(first).not.toBeNull();
  school.setTime('2026-03-11T12:00:00Z');
  expect(await openedBy('student')).toEqual(first);
});
