/*
 * Acts as different people of a school on one PostgreSQL database and compares the rows they see
 * or change, or the code that refuses them, with what each should get. `beforeAll` writes a shared
 * set of rows, and the tests work on it one after the other. `school.db.full` prepares and cleans
 * up whatever the access rules say, while `school.ask` and `school.db.as` act for one person.
 * `ask` returns rows, or a text with the error code when refused, and what it writes stays, so
 * tests that change shared rows mostly put them back themselves.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { id, LESSONS, openSchool, PAIR, PEOPLE, type Person, type School, STRANGE } from './school.fixture';

let school: School;
/**
 * `id` gives the same value for the same kind and number. That lets the set-up, the cases and the
 * clean-up name one row without passing it around.
 */
const HOMEWORK = id('other', 1);
const HAND_IN = id('other', 2);
const THREAD = id('other', 3);
const SUBSCRIPTION = id('other', 4);
/**
 * The session that was renewed. `id('session', 4)` is its successor, linked through
 * `parent_session_id`, and is written out where it is needed.
 */
const RENEWED = id('session', 3);

beforeAll(async () => {
  school = await openSchool();
  const { prof, otherProf, student, classmate, stranger } = PEOPLE;
  await school.db.full(async (tx) => {
    // The `of` text names each record in the expected lists. "class" and "alone" both have no
    // student, but belong to different lessons: the classmate was at the late one and not at the
    // done one, so only "class" may reach that person.
    await tx.query(
      `insert into daily_tracking (course_id, student_id, created_by, data) values
        ($1, $3, $5, '{"of": "student"}'), ($1, $4, $5, '{"of": "classmate"}'), ($2, null, $5, '{"of": "class"}'),
        ($1, null, $5, '{"of": "alone"}'), ($6, $7, $8, '{"of": "stranger"}')`,
      [LESSONS.done, LESSONS.late, student, classmate, prof, LESSONS.strange, stranger, otherProf],
    );
    // This presence is what connects the classmate with the class record of the late lesson. The
    // done lesson gets no such row here, and several cases below count on that.
    await tx.query(`insert into course_student_absences (course_id, student_id, status) values ($1, $2, 'present')`, [
      LESSONS.late,
      classmate,
    ]);
    // No two payments of the set-up share an amount, so an amount alone tells in the read cases
    // which row was seen.
    await tx.query(
      `insert into payments (student_id, session_id, amount, status) values
        ($1, $2, 100, 'pending'), ($3, $4, 90, 'paid'), ($5, $2, 80, 'late')`,
      [student, PAIR, stranger, STRANGE, classmate],
    );
    // The classmate paid for the ended session and is only asked to pay for the one that follows.
    // This makes one person both a former payer and a payer who has not answered, for the same
    // student.
    await tx.query(
      `insert into sessions (id, parent_session_id, student_id, payer_student_id, pending_payer_student_id, status) values
        ($1, null, $3, $4, null, 'ended'), ($2, $1, $3, null, $4, 'active')`,
      [RENEWED, id('session', 4), student, classmate],
    );
    // Three invoices of the session to take over. The classmate is expected to see 60 and 61,
    // which have a due date, and not 62, which is late and has none; the student sees all three.
    await tx.query(
      `insert into payments (student_id, session_id, amount, status, due_date) values
        ($1, $2, 60, 'scheduled', '2026-03-11'), ($1, $2, 61, 'pending', '2026-03-10'), ($1, $2, 62, 'late', null)`,
      [student, id('session', 4)],
    );
    // Written by `prof` about a student whose lessons `otherProf` gives. The delete cases use this
    // to tell the author of an evaluation from the present teacher.
    await tx.query(
      `insert into student_evaluations (student_id, teacher_id, program_id, exam_date) values ($1, $2, 'nuvrel', now())`,
      [stranger, prof],
    );
    await tx.query(
      `insert into book_homeworks (id, title, created_by, teacher_id, student_id) values ($1, 'Leçon 3', $2, $2, $3)`,
      [HOMEWORK, prof, student],
    );
    await tx.query('insert into book_homework_submissions (id, homework_id, student_id) values ($1, $2, $3)', [
      HAND_IN,
      HOMEWORK,
      student,
    ]);
    await tx.query(`insert into support_threads (id, student_id, subject) values ($1, $2, 'Paiement')`, [
      THREAD,
      student,
    ]);
    // One message is internal, so the read case can show that the student and the parent get
    // "Bonjour" alone while the agent gets both.
    await tx.query(
      `insert into support_messages (thread_id, author_id, author_role, body, is_internal) values
        ($1, $2, 'student', 'Bonjour', false), ($1, $3, 'admin', 'À surveiller', true)`,
      [THREAD, student, PEOPLE.admin],
    );
    // The two states are needed for the same upsert later: the approved testimonial must refuse to
    // be rewritten, the rejected one must accept it.
    await tx.query(
      `insert into student_testimonials (user_id, author_name, quote, gender, status) values
        ($1, 'S', 'Bien', 'male', 'approved'), ($2, 'C', 'Bien', 'male', 'rejected')`,
      [student, classmate],
    );
    // The four marks differ, so the 4 in "secret4" and "anonymous 4" can only be the one for
    // pedagogy. The comment shows who gets the full row and who gets the mark alone.
    await tx.query(
      `insert into course_ratings (course_id, student_id, teacher_id, punctuality, pedagogy, patience, connection, comment)
       values ($1, $2, $3, 5, 4, 3, 2, 'secret')`,
      [LESSONS.done, student, prof],
    );
    // Marks the student's rating of the done lesson as cancelled. The write case that rates this
    // lesson again as the student expects a refusal because of it.
    await tx.query('insert into avis_annules (course_id, student_id) values ($1, $2)', [LESSONS.done, student]);
    await tx.query(
      `insert into subscriptions (id, session_id, student_id, plan_type, status) values ($1, $2, $3, 'monthly', 'active')`,
      [SUBSCRIPTION, STRANGE, stranger],
    );
    // A pending and an accepted request for the same lesson: withdrawing is to work on the first
    // and to find no row for the second.
    await tx.query(
      `insert into rattrapage_requests (id, original_course_id, student_id, status) values ($1, $3, $4, 'pending'), ($2, $3, $4, 'accepted')`,
      [id('other', 5), id('other', 6), LESSONS.done, student],
    );
    await tx.query(`insert into notifications (user_id, category, title) values ($1, 'course', 'Nouveau devoir')`, [
      student,
    ]);
    // The stranger is no member of the pair, yet has a request in it. Both tables get the same
    // row, so one read case can be run for each of them.
    for (const kind of ['stop', 'pause']) {
      await tx.query(
        `insert into session_${kind}_requests (session_id, student_id, reason) values ($1, $2, 'left since')`,
        [PAIR, stranger],
      );
    }
    await tx.query(
      `insert into teacher_penalties (teacher_id, infraction_date, reason_key) values ($1, now(), 'late')`,
      [prof],
    );
  });
});
afterAll(() => school.db.engine.close());

describe('reads', () => {
  // Who sees which rows, as one text of each row.
  const tracked = `select data->>'of' as seen from daily_tracking`;
  // A person missing from a case is not checked there, whereas an empty list demands that nothing
  // is seen. In "lessons" the text is the session id followed by the count, so `${PAIR}3` means
  // three lessons of the pair. Tests further down add lessons and sessions, and some stay, so
  // these counts hold because the reads come first.
  it.each<[string, string, Partial<Record<Person, string[]>>]>([
    [
      'trackings: the own one and the class’s, of lessons at which one was there',
      tracked,
      {
        student: ['alone', 'class', 'student'],
        parent: ['alone', 'class', 'student'],
        classmate: ['class', 'classmate'],
        stranger: ['stranger'],
        prof: ['alone', 'class', 'classmate', 'student'],
        otherProf: ['stranger'],
        admin: ['alone', 'class', 'classmate', 'stranger', 'student'],
      },
    ],
    ...['stop', 'pause'].map((kind): [string, string, Partial<Record<Person, string[]>>] => [
      `${kind} requests, the own ones also of a group that one has left`,
      `select reason as seen from session_${kind}_requests`,
      { student: ['left since'], classmate: ['left since'], stranger: ['left since'], otherProf: [] },
    ]),
    [
      'lessons',
      `select session_id::text || count(*) as seen from courses group by session_id`,
      {
        student: [`${PAIR}3`],
        classmate: [`${PAIR}3`],
        parent: [`${PAIR}3`],
        prof: [`${PAIR}3`],
        stranger: [`${STRANGE}1`],
        otherProf: [`${STRANGE}1`],
      },
    ],
    [
      'payments: the own ones, and what a card was to take for a session to take over',
      'select amount::text as seen from payments',
      {
        student: ['100', '60', '61', '62'],
        parent: ['100', '60', '61', '62'],
        classmate: ['60', '61', '80'],
        stranger: ['90'],
        prof: [],
        agent: ['100', '60', '61', '62', '80', '90'],
      },
    ],
    [
      'people',
      'select first_name as seen from profiles',
      {
        student: ['admin', 'agent', 'classmate', 'prof', 'student'],
        parent: ['admin', 'agent', 'classmate', 'parent', 'prof', 'student'],
        prof: ['admin', 'agent', 'classmate', 'prof', 'student'],
        stranger: ['admin', 'agent', 'otherProf', 'stranger'],
      },
    ],
    [
      'nobody else’s country',
      `select concat_ws(' ', first_name, country) as seen from profiles where first_name in ('student', 'prof')`,
      {
        student: ['prof', 'student FRANCE'],
        parent: ['prof', 'student FRANCE'],
        prof: ['prof FRANCE', 'student'],
      },
    ],
    [
      'how to reach the own people, and a teacher’s own students',
      `select concat_ws(' ', first_name, phone, email) as seen from profiles where phone is not null`,
      {
        student: ['student 1 student@x.test'],
        parent: ['parent 1 parent@x.test', 'student 1 student@x.test'],
        prof: ['classmate 1 classmate@x.test', 'prof 1 prof@x.test', 'student 1 student@x.test'],
      },
    ],
    [
      'ratings: teachers get the marks alone, from a function',
      `select concat(comment, pedagogy) as seen from course_ratings
       union all select concat('anonymous ', pedagogy) from rpc_get_teacher_marks()`,
      { prof: ['anonymous 4'], otherProf: [], student: ['secret4'], agent: ['secret4'] },
    ],
    [
      'messages without the office’s notes',
      'select body as seen from support_messages',
      {
        student: ['Bonjour'],
        parent: ['Bonjour'],
        classmate: [],
        agent: ['Bonjour', 'À surveiller'],
      },
    ],
    [
      'notices of the user alone',
      'select title as seen from notifications',
      { student: ['Nouveau devoir'], parent: [] },
    ],
    ['penalties', 'select reason_key as seen from teacher_penalties', { prof: ['late'], otherProf: [], student: [] }],
  ])('%s', async (_what, sql, expected) => {
    // The name of the person is compared along with the rows, so that a failure tells whose view
    // was wrong.
    for (const [who, rows] of Object.entries(expected)) {
      // The outer select sorts any of the queries by its `seen` column. Collation "C" compares
      // bytes: "100" comes before "60", and "Bonjour" before "À surveiller", whatever the locale
      // of the database. New expected lists must follow that order.
      const seen = await school.ask(who as Person, `select seen from (${sql}) s order by seen collate "C"`);
      // A refusal arrives as text instead of an array. It is compared as it is, so the difference
      // shows the error rather than a failing `map`.
      expect([who, Array.isArray(seen) ? seen.map((row) => row.seen) : seen]).toEqual([who, rows]);
    }
  });

  it('opens the invoices of a session to take over no longer than that can be done', async () => {
    // Each call overwrites payer, asked payer and status together. A later call with the values of
    // the set-up is therefore enough to restore a session.
    const offer = (session: string, payer: string | null, next: string | null, status: string) =>
      school.db.full((tx) =>
        tx.query(
          'update sessions set payer_student_id = $2, pending_payer_student_id = $3, status = $4 where id = $1',
          [session, payer, next, status],
        ),
      );
    // The stranger's own payment of 90 counts too, so 1 means that nothing of the offered session
    // is visible.
    const seen = async () => ((await school.ask('stranger', 'select id from payments')) as unknown[]).length;
    const { stranger, classmate } = PEOPLE;
    const latest = id('session', 4);
    await offer(latest, null, stranger, 'active');
    // The own payment plus 60 and 61. The late one of 62 stays hidden from the person who is
    // asked, as it does from the classmate above.
    expect(await seen()).toBe(3);
    await offer(latest, null, stranger, 'ended');
    // The request is still stored; ending the session alone takes the two invoices out of sight.
    expect(await seen()).toBe(1);
    await offer(latest, null, classmate, 'active');
    // Now the stranger is asked for the older session, which has been renewed. This must not open
    // the invoices of its successor, even while the older one counts as active.
    await offer(RENEWED, null, stranger, 'active');
    expect(await seen()).toBe(1);
    await offer(RENEWED, classmate, null, 'ended');
  });

  it('shows to who was asked to take a payment over, and never answered, nothing of it once the session is over or renewed', async () => {
    // Both counts come from one statement, so they describe the same moment. The doubled brackets
    // are needed because the list of sessions is a single array parameter.
    const seen = async () =>
      school.ask(
        'stranger',
        `select (select count(*)::int from sessions where id = any ($1)) as sessions,
           (select count(*)::int from subscriptions where session_id = any ($1)) as cards`,
        [[RENEWED, id('session', 4)]],
      );
    const write = (sql: string, ...values: string[]) => school.db.full((tx) => tx.query(sql, values));
    // One card on each of the two sessions, one active and one ended, so a count of 2 shows that
    // both sessions have opened.
    await write(
      `insert into subscriptions (session_id, student_id, plan_type, status) values ($1, $3, '4weeks', 'active'), ($2, $3, '4weeks', 'ended')`,
      RENEWED,
      id('session', 4),
      PEOPLE.student,
    );
    const asked = 'update sessions set pending_payer_student_id = $2 where id = $1';
    await write(asked, id('session', 4), PEOPLE.stranger);
    // Being asked for the later session also shows the one it renews, with the cards of both.
    expect(await seen()).toEqual([{ sessions: 2, cards: 2 }]);
    await write(`update sessions set status = 'ended' where id = $1`, id('session', 4));
    expect(await seen()).toEqual([{ sessions: 0, cards: 0 }]);
    // The request has to leave the later session before the older one gets it. Otherwise the next
    // expectation could not tell which of the two requests had an effect.
    await write(
      `update sessions set status = 'active', pending_payer_student_id = null where id = $1`,
      id('session', 4),
    );
    await write(
      `update sessions set status = 'active', pending_payer_student_id = $2 where id = $1`,
      RENEWED,
      PEOPLE.stranger,
    );
    // The older session is active and the question open, but a renewal exists, so nothing is
    // shown.
    expect(await seen()).toEqual([{ sessions: 0, cards: 0 }]);
    await write(`update sessions set status = 'ended', pending_payer_student_id = null where id = $1`, RENEWED);
    // `write` takes strings only, so the array is passed as a PostgreSQL array literal in braces.
    await write('delete from subscriptions where session_id = any ($1)', `{${RENEWED},${id('session', 4)}}`);
  });

  it('says to whoever owes an invoice, or is asked to take it over, which session it is for and whose card pays there, and none of its lessons', async () => {
    const known = async () =>
      ((await school.ask('stranger', 'select id from sessions')) as { id: string }[]).map((row) => row.id).sort();
    const write = (sql: string, ...values: string[]) => school.db.full((tx) => tx.query(sql, values));
    const lessons = async () => ((await school.ask('stranger', 'select id from courses')) as unknown[]).length;
    const cards = async () => ((await school.ask('stranger', 'select id from subscriptions')) as unknown[]).length;
    // Taken before any change, so the later expectations add to what the stranger knows already
    // and do not depend on the exact sessions and lessons of the fixture.
    const [before, own] = [await known(), await lessons()];
    await write(
      `insert into subscriptions (session_id, student_id, plan_type, status) values ($1, $2, '4weeks', 'active')`,
      RENEWED,
      PEOPLE.classmate,
    );
    // Still the stranger's own card alone: the classmate's new one belongs to a session with which
    // the stranger has no link yet.
    expect(await cards()).toBe(1);
    await write(
      `insert into payments (student_id, session_id, amount, status) values ($1, $2, 70, 'late')`,
      PEOPLE.stranger,
      PAIR,
    );
    // Owing an invoice is enough to learn which session it is for, without being a member of it.
    expect(await known()).toEqual([...before, PAIR].sort());
    await write('update sessions set pending_payer_student_id = $1 where id = $2', PEOPLE.stranger, id('session', 4));
    expect(await known()).toEqual([...before, PAIR, RENEWED, id('session', 4)].sort());
    // The lessons have not grown. The second card is the classmate's on the renewed session, which
    // became visible through the request for its successor.
    expect([await lessons(), await cards()]).toEqual([own, 2]);
    // Who has paid knows what for, and not how others pay there since.
    await write('update sessions set pending_payer_student_id = null where id = $1', id('session', 4));
    // The same invoice now belongs to the renewed session and is paid. The session stays known,
    // while the card used there disappears, so the count returns to 1.
    await write(`update payments set session_id = $1, status = 'paid' where amount = 70`, RENEWED);
    expect([await known(), await cards()]).toEqual([[...before, RENEWED].sort(), 1]);
    // No other payment has the amount of 70, so this finds the row without an id.
    await write('delete from payments where amount = 70');
    await write('delete from subscriptions where session_id = $1', RENEWED);
    await write('update sessions set pending_payer_student_id = null where id = $1', id('session', 4));
  });

  it('gives nothing without a token', async () => {
    // The statement itself is refused. An empty result would not satisfy this test, since it would
    // also fit a table that happens to have no rows.
    await expect(school.db.as(null, (tx) => tx.query('select id from books'))).rejects.toMatchObject({ code: '42501' });
  });
});

describe('writes', () => {
  // These statements are shared by the table of cases and by the two tests after it. A case varies
  // only the parameters, so an accepted and a refused one differ in the people or values and not
  // in the SQL.
  const message = `insert into public.support_messages (thread_id, author_id, author_role, body, is_internal) values ($1, $2, $3, 'x', $4)`;
  const subscribe = `insert into public.subscriptions (session_id, student_id, plan_type, status) values ($1, $2, 'monthly', $3)`;
  const log = `insert into public.audit_log (actor_id, actor_role, action_type, entity_type) values ($1, 'teacher', $2, 'session')`;
  const rate = `insert into public.course_ratings (course_id, student_id, teacher_id, punctuality, pedagogy, patience, connection)
    values ($1, $2, $3, 5, 5, 5, 5)`;
  const track = `insert into public.daily_tracking (course_id, student_id, created_by) values ($1, $2, $3)`;
  const miss = `insert into public.course_student_absences (course_id, student_id, status, declared_by)
    values ($1, $2, 'absent_unjustified', $3)`;
  const askOff = `insert into public.teacher_absence_requests (teacher_id, kind, absence_date, reason, course_id)
    values ($1, 'course', '2026-03-12', 'Voyage', $2)`;
  // The bucket and the owner's id are both part of the path, so a case can change one and keep the
  // other. A page sent by the parent passes for homework, but the same person's file from the
  // support bucket does not.
  const file = (bucket: string, who: Person) =>
    `https://x.test/storage/v1/object/public/${bucket}/${PEOPLE[who]}/a.jpg`;
  const pages = 'update public.book_homework_submissions set attachment_urls = array[$2] where id = $1 returning id';
  // The cast is needed because `jsonb_build_array` accepts values of any type, which leaves
  // PostgreSQL unable to work out the type of a bare parameter.
  const correct = `insert into public.document_corrections (kind, source_id, student_id, teacher_id, original_urls)
    values ('homework', $1, $2, $3, jsonb_build_array($4::text)) returning id`;
  // The set-up already holds a hand-in of the student for this homework, so those cases take the
  // update branch. The statement has to be allowed both as an insert and as an update.
  const handIn = `insert into public.book_homework_submissions (homework_id, student_id, content) values ($1, $2, 'x')
    on conflict (homework_id, student_id) do update set content = excluded.content returning id`;
  const giveTo = `update public.book_homeworks set title = 'y', student_id = $2 where id = $1 returning id`;
  // Homework and submission may both be null, which is how a paper written in class is returned.
  // With them, the student has to be the one who handed in: the same paper is refused for a
  // classmate.
  const sendBack = `insert into public.corrected_exams (student_id, teacher_id, homework_id, submission_id)
    values ($1, $2, $3, $4) returning id`;
  const makeUp = `insert into public.rattrapage_requests (original_course_id, student_id) values ($1, $2)`;
  const report = `insert into public.course_reports (course_id, student_id, type) values ($1, $2, 'teacher_late')`;
  // Writing again puts the status back to pending and clears the review. The classmate's rejected
  // text may go through this; the student's approved one is refused.
  const thank = `insert into public.student_testimonials (user_id, author_name, quote, gender, status, reviewed_at) values ($1, 'x', 'y', 'male', 'pending', null)
    on conflict (user_id) do update set quote = excluded.quote, status = excluded.status, reviewed_at = null returning id`;

  // 1: one row written; 0: no such row for this person; else the code of the refusal.
  it.each<[string, Person, string, unknown[], 0 | 1 | string]>([
    [
      'the own reading mark',
      'student',
      `update public.daily_tracking set is_read = true where student_id = $1 returning id`,
      [PEOPLE.student],
      1,
    ],
    [
      'a classmate’s',
      'student',
      `update public.daily_tracking set is_read = true where student_id = $1 returning id`,
      [PEOPLE.classmate],
      0,
    ],
    [
      'the content of a tracking by the student',
      'student',
      `update public.daily_tracking set data = '{}' where student_id = $1`,
      [PEOPLE.student],
      '42501',
    ],
    [
      'a tracking for another teacher’s lesson',
      'prof',
      `insert into public.daily_tracking (course_id, created_by) values ($1, $2)`,
      [LESSONS.strange, PEOPLE.prof],
      '42501',
    ],
    ['a tracking of somebody else’s student', 'prof', track, [LESSONS.done, PEOPLE.stranger, PEOPLE.prof], '42501'],
    ['an absence of somebody else’s student', 'prof', miss, [LESSONS.done, PEOPLE.stranger, PEOPLE.prof], '42501'],
    ['an absence of an own student', 'prof', miss, [LESSONS.done, PEOPLE.classmate, PEOPLE.prof], 1],
    ['a day off', 'prof', askOff, [PEOPLE.prof, null], 1],
    ['an own lesson off', 'prof', askOff, [PEOPLE.prof, LESSONS.next], 1],
    ['a colleague’s lesson off', 'prof', askOff, [PEOPLE.prof, LESSONS.strange], '42501'],
    [
      'the note of an own lesson',
      'prof',
      `update public.courses set note = 'x' where id = $1 returning id`,
      [LESSONS.next],
      1,
    ],
    [
      'a lesson of another teacher’s student',
      'prof',
      `update public.courses set note = 'x' where id = $1 returning id`,
      [LESSONS.strange],
      0,
    ],
    [
      'the teacher reopening the confirmation',
      'prof',
      `update public.courses set validation_unlocked_until = now() where id = $1`,
      [LESSONS.next],
      '42501',
    ],
    ['a payment by the teacher', 'prof', `update public.payments set status = 'paid' returning id`, [], 0],
    ['a payment by the student', 'student', `update public.payments set status = 'paid' returning id`, [], 0],
    ['an evaluation, deleted by who wrote it', 'prof', 'delete from public.student_evaluations returning id', [], 1],
    ['the same by the present teacher', 'otherProf', 'delete from public.student_evaluations returning id', [], 0],
    ['a hand-in', 'student', handIn, [HOMEWORK, PEOPLE.student], 1],
    ['a hand-in by the parent', 'parent', handIn, [HOMEWORK, PEOPLE.student], 1],
    ['a hand-in for a child that is not linked', 'parent', handIn, [HOMEWORK, PEOPLE.classmate], '42501'],
    [
      'a review written by the student',
      'student',
      `update public.book_homework_submissions set reviewer_note = 'x' where id = $1`,
      [HAND_IN],
      '42501',
    ],
    [
      'a reception written by the student',
      'student',
      `update public.book_homework_submissions set reception_status = 'complete' where id = $1`,
      [HAND_IN],
      '42501',
    ],
    [
      'a classmate’s pages',
      'classmate',
      `update public.book_homework_submissions set attachment_urls = '{x}' where id = $1 returning id`,
      [HAND_IN],
      0,
    ],
    ['a page that the mother has sent', 'student', pages, [HAND_IN, file('homework-submissions', 'parent')], 1],
    ['her letter to the office', 'student', pages, [HAND_IN, file('support-attachments', 'parent')], '42501'],
    ['a page of another site', 'student', pages, [HAND_IN, 'https://x.test/a.pdf'], '42501'],
    [
      'a list of 100,001 letters',
      'student',
      pages,
      [HAND_IN, file('homework-submissions', 'student').padEnd(1e5, 'x')],
      '22001',
    ],
    [
      'a correction of a page that was replaced',
      'prof',
      correct,
      [HAND_IN, PEOPLE.student, PEOPLE.prof, file('homework-submissions', 'parent')],
      1,
    ],
    [
      'a correction that names a stranger’s file',
      'prof',
      correct,
      [HAND_IN, PEOPLE.student, PEOPLE.prof, file('homework-submissions', 'stranger')],
      '42501',
    ],
    [
      'a correction by the student',
      'student',
      `insert into public.document_corrections (kind, source_id, student_id, teacher_id) values ('homework', $1, $2, $3)`,
      [HAND_IN, PEOPLE.student, PEOPLE.prof],
      '42501',
    ],
    [
      'a mark given to oneself while handing in',
      'student',
      `insert into public.book_homework_submissions (homework_id, student_id, score) values ($1, $2, 20)`,
      [HOMEWORK, PEOPLE.student],
      '42501',
    ],
    [
      'the review by the teacher',
      'prof',
      `update public.book_homework_submissions set reviewer_note = 'x', score = 15 where id = $1 returning id`,
      [HAND_IN],
      1,
    ],
    [
      'the review by another teacher',
      'otherProf',
      `update public.book_homework_submissions set reviewer_note = 'x' where id = $1 returning id`,
      [HAND_IN],
      0,
    ],
    [
      'a review in a colleague’s name',
      'prof',
      `update public.book_homework_submissions set reviewer_note = 'x', reviewed_by = $2 where id = $1 returning id`,
      [HAND_IN, PEOPLE.otherProf],
      '42501',
    ],
    [
      'a mark of 20.5',
      'prof',
      `update public.book_homework_submissions set score = 20.5 where id = $1`,
      [HAND_IN],
      '23514',
    ],
    ['a corrected paper for its student', 'prof', sendBack, [PEOPLE.student, PEOPLE.prof, HOMEWORK, HAND_IN], 1],
    ['one held in class', 'prof', sendBack, [PEOPLE.classmate, PEOPLE.prof, null, null], 1],
    ['the same paper for a classmate', 'prof', sendBack, [PEOPLE.classmate, PEOPLE.prof, HOMEWORK, HAND_IN], '42501'],
    ['one by the student', 'student', sendBack, [PEOPLE.student, PEOPLE.prof, HOMEWORK, HAND_IN], '42501'],
    [
      'homework for somebody else’s student',
      'prof',
      `insert into public.book_homeworks (title, created_by, teacher_id, student_id) values ('x', $1, $1, $2)`,
      [PEOPLE.prof, PEOPLE.stranger],
      '42501',
    ],
    ['the own homework, sent again', 'prof', giveTo, [HOMEWORK, PEOPLE.classmate], 1],
    ['the same to somebody else’s student', 'prof', giveTo, [HOMEWORK, PEOPLE.stranger], '42501'],
    ['homework that the teacher gave', 'student', giveTo, [HOMEWORK, PEOPLE.student], 0],
    ['an own message', 'student', message, [THREAD, PEOPLE.student, 'student', false], 1],
    ['a message as the office', 'student', message, [THREAD, PEOPLE.student, 'admin', false], '42501'],
    ['an internal note', 'student', message, [THREAD, PEOPLE.student, 'student', true], '42501'],
    [
      'a closed conversation',
      'student',
      `update public.support_threads set status = 'closed' where id = $1`,
      [THREAD],
      '42501',
    ],
    [
      'a conversation that goes on',
      'student',
      `update public.support_threads set status = 'in_progress' where id = $1 returning id`,
      [THREAD],
      1,
    ],
    [
      'a message marked as answered by the office',
      'student',
      `update public.support_threads set last_message_by = 'bureau' where id = $1`,
      [THREAD],
      '42501',
    ],
    [
      'a conversation that the office needn’t read',
      'student',
      `insert into public.support_threads (student_id, subject, last_message_by, unread_for_student) values ($1, 'x', 'student', true)`,
      [PEOPLE.student],
      '42501',
    ],
    ['an approved testimonial', 'student', thank, [PEOPLE.student], '42501'],
    ['a rejected testimonial, written again', 'classmate', thank, [PEOPLE.classmate], 1],
    ['a subscription', 'student', subscribe, [PAIR, PEOPLE.student, 'pending_payment'], 1],
    ['one by who owes for it alone', 'classmate', subscribe, [PAIR, PEOPLE.classmate, 'pending_payment'], '42501'],
    [
      'one by who paid until the renewal',
      'classmate',
      subscribe,
      [RENEWED, PEOPLE.classmate, 'pending_payment'],
      '42501',
    ],
    ['a subscription inserted as active', 'student', subscribe, [PAIR, PEOPLE.student, 'active'], '42501'],
    [
      'a pending request withdrawn',
      'parent',
      `update public.rattrapage_requests set status = 'cancelled' where id = $1 returning id`,
      [id('other', 5)],
      1,
    ],
    [
      'an accepted request withdrawn',
      'student',
      `update public.rattrapage_requests set status = 'cancelled' where id = $1 returning id`,
      [id('other', 6)],
      0,
    ],
    [
      'a request accepted by oneself',
      'student',
      `insert into public.rattrapage_requests (original_course_id, student_id, status) values ($1, $2, 'accepted')`,
      [LESSONS.done, PEOPLE.student],
      '42501',
    ],
    ['a make-up in a pair', 'parent', makeUp, [LESSONS.next, PEOPLE.student], 1],
    ['one by who doesn’t pay for the pair', 'classmate', makeUp, [LESSONS.next, PEOPLE.classmate], '42501'],
    ['a report in a pair', 'student', report, [LESSONS.done, PEOPLE.student], 1],
    ['one by who doesn’t pay for the pair', 'classmate', report, [LESSONS.done, PEOPLE.classmate], '42501'],
    ['a change of a lesson in the log', 'prof', log, [PEOPLE.prof, 'course_update'], 1],
    ['a renewal in the log, by the teacher', 'prof', log, [PEOPLE.prof, 'session_renewed'], '42501'],
    ['a rating by who joined later', 'classmate', rate, [LESSONS.done, PEOPLE.classmate, PEOPLE.prof], '42501'],
    ['a rating that the office has cancelled', 'student', rate, [LESSONS.done, PEOPLE.student, PEOPLE.prof], '42501'],
    ['one more in the parent’s name', 'parent', rate, [LESSONS.done, PEOPLE.parent, PEOPLE.prof], '42501'],
    [
      'the own phone number',
      'student',
      `update public.profiles set phone = '1' where id = $1 returning id`,
      [PEOPLE.student],
      1,
    ],
    ['the own role', 'student', `update public.profiles set role = 'admin' where id = $1`, [PEOPLE.student], '42501'],
    [
      'a phone number of 201 characters',
      'student',
      `update public.profiles set phone = repeat('1', 201) where id = $1`,
      [PEOPLE.student],
      '22001',
    ],
    [
      'a child’s phone number',
      'parent',
      `update public.profiles set phone = '1' where id = $1 returning id`,
      [PEOPLE.student],
      1,
    ],
    [
      'a child’s recovery codes',
      'parent',
      `update public.profiles set recovery_codes = '{x}' where id = $1`,
      [PEOPLE.student],
      '42501',
    ],
    [
      'a classmate’s phone number',
      'student',
      `update public.profiles set phone = '1' where id = $1 returning id`,
      [PEOPLE.classmate],
      0,
    ],
    [
      'anything by the office',
      'agent',
      `update public.profiles set role = 'parent' where id = $1 returning id`,
      [PEOPLE.stranger],
      1,
    ],
  ])('%s (%s)', async (_what, who, sql, params, expected) => {
    // Each case is undone: the next one finds the school as it was.
    const claims = { sub: PEOPLE[who], role: 'authenticated' as const, aal: 'aal1' as const, session_id: '', exp: 0 };
    // Stays undefined until the statement has succeeded. The catch below uses this to tell a
    // refusal from the deliberate undo.
    let outcome: unknown;
    await school.db
      .as(claims, async (tx) => {
        // Without `returning` the number of rows would be lost. `returning 1` names no column, so
        // it asks for no right to read one and cannot cause a refusal of its own.
        const rows = await tx.query(/returning/.test(sql) ? sql : `${sql} returning 1`, params);
        outcome = rows.length;
        // Thrown after the count is stored, so that the transaction is rolled back even when the
        // write was accepted.
        throw new Error('undo');
      })
      .catch((error: Error & { code?: string }) => (outcome ??= error.code));
    // `??=` keeps a count of 0, which `||=` would replace with the missing code of the undo error.
    // A 0 thus means that no row was found, and a code such as 42501, 23514 or 22001 that
    // PostgreSQL refused the statement.
    expect(outcome).toBe(expected);
  });

  it('takes ratings from those who learn in a lesson, and records of them, not of who pays for it or is asked to', async () => {
    const { prof, stranger } = PEOPLE;
    const pay = 'update sessions set payer_student_id = $2, pending_payer_student_id = $3 where id = $1';
    // The stranger is first the payer and then the one who is asked to pay. Neither role makes a
    // learner of that person, so the same three writes must fail in both rounds.
    for (const payers of [
      [stranger, null],
      [null, stranger],
    ]) {
      await school.db.full((tx) => tx.query(pay, [PAIR, ...payers]));
      // `ask` does not throw on a refusal but returns its text, hence the search for the code in
      // it. Had a write been accepted, the result would be an array without that code.
      expect(await school.ask('stranger', rate, [LESSONS.done, stranger, prof])).toContain('42501');
      expect(await school.ask('prof', miss, [LESSONS.done, stranger, prof])).toContain('42501');
      expect(await school.ask('prof', track, [LESSONS.late, stranger, prof])).toContain('42501');
    }
    // Both columns go back to null, so that the stranger has no further link to the pair in the
    // tests that follow.
    await school.db.full((tx) => tx.query(pay, [PAIR, null, null]));
  });

  // An insert without `returning` gives an empty array when it is accepted, which is why success
  // is written as `[]` here.
  it.each([
    ['present', []],
    ['absent_justified', '42501'],
  ])('takes the rating of a classmate who was %s: %j', async (status, outcome) => {
    const { classmate, prof } = PEOPLE;
    const note = `insert into course_student_absences (course_id, student_id, status) values ($1, $2, $3)`;
    // The classmate's rating of this lesson is refused in the cases above, where no attendance is
    // noted. The row written here is the only difference, so it decides the outcome.
    await school.db.full((tx) => tx.query(note, [LESSONS.done, classmate, status]));
    const rated = await school.ask('classmate', rate, [LESSONS.done, classmate, prof]);
    // The answer is kept and compared only after the clean-up, so a failed expectation leaves no
    // attendance or rating behind.
    await school.db.full((tx) => tx.query('delete from course_student_absences where course_id = $1', [LESSONS.done]));
    // Deletes by lesson, so the student's rating from the set-up goes as well. Tests after this
    // one cannot count on it.
    await school.db.full((tx) => tx.query('delete from course_ratings where course_id = $1', [LESSONS.done]));
    expect(rated).toEqual(typeof outcome === 'string' ? expect.stringContaining(outcome) : outcome);
  });
});

it('leaves what was written of a student alone to that student when another takes the place, be it days later', async () => {
  const { student, stranger, prof } = PEOPLE;
  const [session, first, second] = [id('session', 70), id('lesson', 70), id('lesson', 71)];
  const write = (sql: string, values: unknown[]) => school.db.full((tx) => tx.query(sql, values));
  // A separate session with ids of its own, because replacing the student in the pair would change
  // what the other tests expect there.
  await write('insert into sessions (id, student_id, teacher_id) values ($1, $2, $3)', [session, student, prof]);
  await write(
    `insert into courses (id, session_id, course_date, status) values ($1, $3, '2026-03-02', 'done'), ($2, $3, '2026-03-03', 'done')`,
    [first, second, session],
  );
  // The first lesson has a class record alone. The second has an empty class record and one in the
  // student's name, so both ways of writing are tried when the place changes hands.
  await write(
    `insert into daily_tracking (course_id, student_id, created_by, data) values
      ($1, null, $4, '{"of": "the first"}'), ($2, null, $4, '{}'), ($2, $3, $4, '{"of": "the second"}')`,
    [first, second, student, prof],
  );
  // The place is emptied first and given to the stranger in a second step. This is the case of
  // days in between: at the second update the session no longer holds the former student's id.
  for (const next of [null, stranger]) {
    const replace = 'update public.sessions set student_id = $2 where id = $1 returning 1 as replaced';
    expect(await school.ask('agent', replace, [session, next])).toEqual([{ replaced: 1 }]);
  }
  // The record with `{}` has no `of` and would only add a row of null where it is visible, so it
  // is left out.
  const read = `select data->>'of' as of from daily_tracking where course_id = any ($1) and data <> '{}' order by 1`;
  // The class record names nobody, yet it still reaches the former student, and the newcomer gets
  // none of the two.
  expect(await school.ask('student', read, [[first, second]])).toEqual([{ of: 'the first' }, { of: 'the second' }]);
  expect(await school.ask('stranger', read, [[first, second]])).toEqual([]);
  // The teacher's lists and pay name who was there, too.
  const named = `select jsonb_path_query_array(rpc_teacher_courses_bundle('2026-03-01', '2026-03-04'), '$.earlier_students.student_ids[*]') as lists,
    jsonb_path_query_array(rpc_salary_month_inputs(2026, 3, auth.uid()), '$.courses[*] ? (@.session_id == $session).student_id', $1) as pay`;
  // One entry for each of the two lessons, both with the former student, although the session now
  // names the stranger. The object passed as `$1` supplies the variable `$session` of the JSON
  // path, which limits the pay to this session.
  expect(await school.ask('prof', named, [{ session }])).toEqual([
    { lists: [student, student], pay: [student, student] },
  ]);
  // Who wasn't there isn't asked to rate them.
  const unrated = 'select student_id from avis_annules where course_id = any ($1)';
  // This test writes nothing into the table itself, so the two rows come from the replacement: one
  // for each lesson that was done before the stranger arrived.
  expect(await school.ask('agent', unrated, [[first, second]])).toEqual([
    { student_id: stranger },
    { student_id: stranger },
  ]);
  // Only the records are removed. The session and its two lessons remain, now with the stranger as
  // their student.
  await write('delete from daily_tracking where course_id = any ($1)', [[first, second]]);
});

it('shows a teacher who gave only some lessons of a session what was written there up to the last of them', async () => {
  const write = (sql: string, ...values: unknown[]) => school.db.full((tx) => tx.query(sql, values));
  const { student, prof, otherProf } = PEOPLE;
  const session = id('session', 73);
  await write('insert into sessions (id, student_id, teacher_id) values ($1, $2, $3)', session, student, prof);
  // Five lessons on consecutive days, numbered from 0. A null leaves the lesson without a teacher
  // of its own, and days 1 and 3 belong to the colleague.
  for (const [day, teacher] of [null, otherProf, null, otherProf, null].entries()) {
    // The lesson and its record are written in one statement, so the id made by the first insert
    // goes straight to the second. The day is stored in the record and identifies it when it is
    // read back.
    await write(
      `with held as (insert into courses (session_id, course_date, teacher_id) values ($1, $2, $3) returning id)
       insert into daily_tracking (course_id, created_by, data) select id, $4, $5 from held`,
      session,
      `2026-03-0${day + 1}`,
      teacher,
      prof,
      { day },
    );
  }
  const read = `select array_agg(data ->> 'day' order by data ->> 'day') as days from daily_tracking join courses c on c.id = course_id where session_id = $1`;
  // The colleague's last lesson is day 3. Everything up to it is visible, including days 0 and 2
  // given by someone else, and day 4 is not. The teacher of the session sees all five.
  expect(await school.ask('otherProf', read, [session])).toEqual([{ days: ['0', '1', '2', '3'] }]);
  expect(await school.ask('prof', read, [session])).toEqual([{ days: ['0', '1', '2', '3', '4'] }]);
  // The records have to go first, because this delete finds them through the lessons that the next
  // one removes.
  await write('delete from daily_tracking where course_id in (select id from courses where session_id = $1)', session);
  await write('delete from courses where session_id = $1', session);
  await write('delete from sessions where id = $1', session);
});

it('names in the teacher’s lists who was in a lesson and has left its group since', async () => {
  const write = (sql: string, ...values: string[]) => school.db.full((tx) => tx.query(sql, values));
  const [lesson, { student, stranger }] = [id('lesson', 72), PEOPLE];
  await write(
    `insert into courses (id, session_id, course_date, status) values ($1, $2, '2026-03-04', 'done')`,
    lesson,
    PAIR,
  );
  // The stranger is no member of the pair, so this presence is the only trace of having been in
  // the lesson.
  for (const member of [stranger, student]) {
    await write(
      `insert into course_student_absences (course_id, student_id, status) values ($1, $2, 'present')`,
      lesson,
      member,
    );
  }
  const named = `select rpc_teacher_courses_bundle('2026-03-04', '2026-03-05') -> 'earlier_students' -> 0 -> 'student_ids' as names`;
  // Presence was written for the stranger first and the list still begins with the student, so its
  // order is not that of the inserts. The classmate belongs to the pair but has no presence here
  // and is not named.
  expect(await school.ask('prof', named)).toEqual([{ names: [student, stranger] }]);
  // Nor was it the absence of who is left, when the other had announced one.
  await write(`update courses set status = 'absent_unjustified', absence_kind = 'student' where id = $1`, lesson);
  expect(await school.ask('prof', named)).toEqual([{ names: [student, stranger] }]);
  // The lesson was added to the pair, whose lessons are shared with other tests, so it is removed
  // together with its attendance.
  await write('delete from course_student_absences where course_id = $1', lesson);
  await write('delete from courses where id = $1', lesson);
});

it('lets a suspended account see its own profile, and nothing else', async () => {
  const suspend = (status: string) =>
    school.db.full((tx) =>
      tx.query('update profiles set status = $1 where id = any($2)', [
        status,
        [PEOPLE.agent, PEOPLE.prof, PEOPLE.student],
      ]),
    );
  // The tables are read from the catalogue, so one that is added later is covered without a change
  // here. The kind `r` limits the list to ordinary tables.
  const tables = await school.db.full((tx) =>
    tx.query<{ name: string }>(
      `select relname as name from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r'`,
    ),
  );
  // One select per table, joined into a single statement. If a person were refused even one table,
  // the whole query would return an error text and the test would fail.
  const counts = tables
    .map(({ name }) => `select '${name}' as name, count(*)::int from public.${name}`)
    .join(' union all ');
  await suspend('suspended');
  for (const who of ['agent', 'prof', 'student'] as const) {
    const seen = await school.ask(who, `select * from (${counts}) c where count > 0`);
    // Only tables with at least one visible row are returned, and the single profile must be the
    // only one left, for the agent as well.
    expect([who, seen]).toEqual([who, [{ name: 'profiles', count: 1 }]]);
    // The update is not refused; it finds no payment that this person may change.
    expect(await school.ask(who, `update public.payments set status = 'paid' returning id`)).toEqual([]);
    // The agent and the teacher use the function for teachers, the student the one for students.
    // The dates run from minus infinity to infinity, so an empty list cannot be due to the period.
    const lessons = `select jsonb_array_length(rpc_${who === 'student' ? who : 'teacher'}_courses_bundle('-infinity', 'infinity') -> 'courses') as n`;
    expect(await school.ask(who, lessons)).toEqual([{ n: 0 }]);
  }
  // The tests below act as these people again, so they need their rights back.
  await suspend('active');
});

it('lets a teacher act for a child of theirs, without a say in the lessons of the colleague who teaches it', async () => {
  const { prof, otherProf, stranger } = PEOPLE;
  // The stranger is taught by `otherProf`. With this link `prof` is a parent of that student
  // without being the teacher, so a right that appears here can come from the link alone.
  await school.db.full((tx) => tx.query('insert into parent_children values ($1, $2)', [prof, stranger]));
  // The child's payment is visible through the link. The same teacher sees no payments at all in
  // the read cases.
  expect(await school.ask('prof', 'select amount::int from payments')).toEqual([{ amount: 90 }]);
  // Asking for a stop is a parent's right. It is withdrawn at once, so the colleague's session
  // goes on as before.
  expect(await school.ask('prof', 'select request_session_stop($1)', [STRANGE])).toHaveLength(1);
  await school.ask('prof', 'select cancel_session_stop_request($1)', [STRANGE]);
  const absent = `insert into public.rattrapage_requests (original_course_id, student_id, mode, status) values ($1, $2, 'no_makeup', $3)`;
  // A parent may announce that no make-up is wanted, but not accept the request too: only the
  // status differs between the two inserts.
  expect(await school.ask('prof', absent, [LESSONS.strange, stranger, 'accepted'])).toContain('42501');
  expect(await school.ask('prof', absent, [LESSONS.strange, stranger, 'pending'])).toEqual([]);
  const lesson = [LESSONS.strange];
  expect(await school.ask('prof', `update public.courses set note = 'x' where id = $1 returning id`, lesson)).toEqual(
    [],
  );
  // Both statements get the same two parameters, the lesson and the teacher, so the student's id
  // is written into the text of the second.
  for (const sql of [
    `insert into public.daily_tracking (course_id, student_id, created_by) values ($1, null, $2)`,
    `insert into public.course_student_absences (course_id, student_id, status, declared_by) values ($1, '${stranger}', 'present', $2)`,
  ]) {
    expect(await school.ask('prof', sql, [...lesson, prof])).toContain('42501');
    // The same SQL succeeds for the teacher of the lesson, which shows that the refusal before it
    // concerns the person and not a faulty statement.
    expect(await school.ask('otherProf', sql, [...lesson, otherProf])).toEqual([]);
  }
  // Without this the teacher would remain the stranger's parent in the tests below, which set up
  // links of their own.
  await school.db.full((tx) => tx.query('delete from parent_children where parent_id = $1', [prof]));
});

it('keeps the recovery codes of an account with a second factor from who has the password alone', async () => {
  const { student } = PEOPLE;
  // Gives the updated rows, or the error code when refused, so one expectation can hold both.
  // `aal1` stands for a login with the password alone, `aal2` for one with the second factor. The
  // change is put into the SQL as text, so it has to be a constant of this test.
  const write = (aal: 'aal1' | 'aal2', change: string) =>
    school.db
      .as({ sub: student, role: 'authenticated', aal, session_id: '', exp: 0 }, (tx) =>
        tx.query(`update public.profiles set ${change} where id = $1 returning recovery_codes as codes`, [student]),
      )
      .catch(({ code }: { code: string }) => code);
  const own = `recovery_codes = '{own}'`;
  // What is written to `recovery_codes` reads back as null from the profile, because the trigger
  // of that name does not leave it in the column.
  const moved = [{ codes: null }];
  expect(await write('aal1', own)).toEqual(moved); // while the factor is set up
  // The factor refers to the user by id, so the user is written first. It counts as verified, and
  // from here on the password alone no longer suffices to set the codes.
  await school.db.full(async (tx) => {
    await tx.query(`insert into auth.users (id, email) values ($1, 'student@x.test')`, [student]);
    await tx.query(`insert into auth.mfa_factors (user_id, status, secret) values ($1, 'verified', 'x')`, [student]);
  });
  expect([await write('aal1', own), await write('aal2', own)]).toEqual(['PT401', moved]);

  // What another program has stored there stays, whatever else changes.
  const trigger = (verb: string) => school.db.engine.exec(`alter table profiles ${verb} trigger recovery_codes`);
  // With the trigger off, the value really stays in the column, as it would if a program had
  // stored it there directly.
  await trigger('disable');
  await write('aal2', `recovery_codes = '{theirs}'`);
  await trigger('enable');
  // Only the phone number changes. The password is enough for that, and the codes already in the
  // column are neither moved nor cleared.
  expect(await write('aal1', `phone = '2'`)).toEqual([{ codes: ['theirs'] }]);
});

it('gives a teacher whose child learns here a parent’s rights over the child’s work, and no colleague’s', async () => {
  const { prof, otherProf, student, classmate } = PEOPLE;
  const write = (sql: string, values: unknown[]) => school.db.full((tx) => tx.query(sql, values));
  // Each of the two teachers becomes the parent of one student in the pair, which `prof` teaches.
  // `otherProf` is thus a parent there, and `prof` is both parent and teacher.
  await write('insert into parent_children values ($1, $2), ($3, $4)', [otherProf, classmate, prof, student]);
  await write('insert into correction_drafts (kind, source_id) values ($1, $2)', ['homework', HAND_IN]);
  const records = `select data->>'of' as seen from daily_tracking where course_id = any ($1) order by 1`;
  // Exactly what the classmate would see of these two lessons. The records "alone" and "student"
  // stay hidden, so being a teacher elsewhere adds nothing.
  expect(await school.ask('otherProf', records, [[LESSONS.done, LESSONS.late]])).toEqual([
    { seen: 'class' },
    { seen: 'classmate' },
  ]);
  const drafts = 'update public.correction_drafts set updated_at = now() returning 1 as changed';
  const changed = [{ changed: 1 }];
  // The draft belongs to homework that `prof` gave. The update finds no row for the other teacher
  // and one for its author.
  expect([await school.ask('otherProf', drafts), await school.ask('prof', drafts)]).toEqual([[], changed]);

  // Who also teaches the own child is a parent still where a colleague does.
  const [homework, handIn, lesson] = [id('other', 60), id('other', 61), id('lesson', 60)];
  // The colleague gives the homework, the lesson and the record, all for the child of `prof`.
  // PostgreSQL runs the insert in `given` even though nothing reads from it.
  await write(
    `with given as (insert into book_homeworks (id, title, created_by, teacher_id, student_id) values ($1, 'Dictée', $4, $4, $5)),
       held as (insert into courses (id, session_id, course_date, teacher_id) values ($2, $3, '2026-03-02T17:00Z', $4) returning id)
     insert into daily_tracking (course_id, student_id, created_by) select id, $5, $4 from held`,
    [homework, lesson, PAIR, otherProf, student],
  );
  const hand = `insert into public.book_homework_submissions (id, homework_id, student_id, content) values ($1, $2, $3, 'x')`;
  // `prof` hands in for the child as a parent, since this homework is the colleague's. The row
  // stays and is used by the cases that follow.
  expect(await school.ask('prof', hand, [handIn, homework, student])).toEqual([]);
  const refused = expect.stringContaining('42501');
  // The same person acts in two roles. On the colleague's homework and lesson `prof` may change
  // the content and the reading mark, but neither the score nor the record; on the own homework
  // and lesson, both the score and the content, and the record.
  for (const [table, column, value, change, expected] of [
    ['book_homework_submissions', 'id', handIn, `content = 'y'`, changed],
    ['book_homework_submissions', 'id', handIn, 'score = 20', refused],
    ['book_homework_submissions', 'id', HAND_IN, 'score = 12', changed],
    ['book_homework_submissions', 'id', HAND_IN, `content = 'y'`, changed],
    ['daily_tracking', 'course_id', lesson, 'is_read = true', changed],
    ['daily_tracking', 'course_id', lesson, `data = '{}'`, refused],
    ['daily_tracking', 'course_id', LESSONS.late, `data = '{}'`, changed],
  ] as const) {
    // Table, column and change come from the fixed list above, since names cannot be parameters.
    // `returning 1` shows a change without reading any column.
    const sql = `update public.${table} set ${change} where ${column} = $1 returning 1 as changed`;
    expect([table, change, await school.ask('prof', sql, [value])]).toEqual([table, change, expected]);
  }
});

it('names the table of every column inside a subquery: else a renamed one would mean the row’s own, in silence', async () => {
  // Joins the conditions of each rule into one text; `concat_ws` skips a missing one. System
  // columns have numbers below 1 and are left out of the list.
  const { rows: rules } = await school.db.engine.query<{ name: string; text: string; columns: string[] }>(
    `select name, concat_ws(' and ', rows, becomes) as text,
       array(select attname::text from pg_attribute where attrelid = name::regclass and attnum > 0) as columns
     from access.rights`,
  );
  // Literals are removed first, so that their words and brackets don't count. The pattern then
  // takes words that have no dot before them and no dot or bracket after them: `c.id` and `count(`
  // are passed over, a bare `course_id` is kept. It is reported if the table of the rule has a
  // column of that name.
  const bare = rules.flatMap(({ name, text, columns }) =>
    subqueries(text.replace(/'[^']*'/g, ''))
      .flatMap((subquery) => subquery.match(/(?<![\w.])[a-z_]+(?![\w.(])/g) ?? [])
      .filter((word) => columns.includes(word))
      .map((column) => `${name}: ${column}`),
  );
  // A nested subquery is also part of the one around it, so a name may be found twice. The set
  // reports it once.
  expect([...new Set(bare)]).toEqual([]);
});

/** What stands in the outer brackets of "(select … from a table …)". */
function subqueries(text: string): string[] {
  // Every opening is matched, including one inside another, so inner subqueries are returned in
  // their own right too.
  return [...text.matchAll(/\(select\b/g)]
    .map(({ index }) => {
      // Counts the depth from the opening bracket to the one that closes it. In "(select f(x) from
      // t)" it goes 1, 2, 1, 0 and stops at the last bracket. The text must have balanced
      // brackets, because the loop ends only at depth 0.
      let open = 0;
      let end = index;
      do open += text[end] === '(' ? 1 : text[end] === ')' ? -1 : 0;
      while (open > 0 && (end += 1));
      // `end` stands on the closing bracket, which is not included. A subquery without a table,
      // such as one that merely calls a function, is dropped by the filter that follows.
      return text.slice(index, end);
    })
    .filter((subquery) => / from \w/.test(subquery));
}

it('lets a new account make its own profile, as a student', async () => {
  const sub = id('person', 99);
  // This account is not among the people of the fixture, so the claims are built by hand and `as`
  // is used in place of `ask`.
  const claims = { sub, role: 'authenticated' as const, aal: 'aal1' as const, session_id: '', exp: 0 };
  const make = (who: string, role: string) =>
    school.db.as(claims, (tx) =>
      tx.query('insert into public.profiles (id, first_name, role) values ($1, $2, $3) returning id', [who, 'N', role]),
    );
  // Both refusals come before the accepted insert. Once the profile exists, a second one with the
  // same id could fail for that reason instead of for its role.
  await expect(make(sub, 'admin')).rejects.toMatchObject({ code: '42501' });
  // The role is allowed here, so the refusal is due to the id, which is not that of the account.
  await expect(make(id('person', 98), 'student')).rejects.toMatchObject({ code: '42501' });
  expect(await make(sub, 'student')).toEqual([{ id: sub }]);
});
