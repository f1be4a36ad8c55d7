/*
 * Exercises the absence and make-up routes over one demo backend that all the tests share.
 * Requests go through ask as a signed-in account, while rows prepares and inspects the tables
 * directly with full rights. Changes stay in the database from test to test, so each test that
 * spends a lesson picks one that is still planned, and notifications are cleared before they are
 * counted.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { DEMO } from '../demo/demo';
import { lessonId, sessionId } from '../demo/lessons';
import { person } from '../demo/people';
import { createBackend, type Backend } from '../server/backend';
import { PASSWORD, signedIn } from '../server/testing';

const NOW = Date.parse('2026-03-10T10:00:00Z'); // a Tuesday
/**
 * Two lessons of one session, so that the second can show what the first has used up of the quota.
 */
const [NEXT_WEEK, LATER] = ['0/1', '0/2'].map((name) => lessonId('coran-youssef', name));

let backend: Backend;
beforeAll(async () => {
  // The demo accounts get the password that signedIn uses, and the fixed clock keeps "already
  // begun" the same on each run.
  backend = await createBackend({ clock: () => NOW, settings: { demoPassword: PASSWORD }, demo: true });
});
afterAll(() => backend.close());

/**
 * The type parameter is only a promise about the row's shape; nothing checks it at run time.
 */
const rows = <T>(sql: string, ...values: unknown[]) => backend.db.full((tx) => tx.query<T>(sql, values));

const GROUP = 'tajwid-groupe';

/**
 * Signs in anew for each call, then sends the request itself with the bearer token, so that the
 * bare status can be read. The body of the answer is dropped.
 */
async function ask(account: string, path: string, body: object): Promise<number> {
  const { data } = await (await signedIn(backend, `${account}@nuvrel.test`)).auth.getSession();
  const headers = { authorization: `Bearer ${data.session!.access_token}` };
  const request = new Request(`http://127.0.0.1/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) });
  return (await backend.handle(request)).status;
}

// The order counts. The two refusals with 403 leave the lesson planned, the parent's 200 spends
// it, and the student's later try therefore meets 409. The last line is 409 for another reason:
// that lesson is already running.
it('takes an absence from the student or a parent, as long as the lesson has not begun', async () => {
  const declare = (account: string, courseId: string) => ask(account, 'student/declare-absence', { courseId });
  expect(await declare('adulte', DEMO.coursImminent)).toBe(403);
  expect(await declare('prof', DEMO.coursImminent)).toBe(403);
  expect(await declare('parent', DEMO.coursImminent)).toBe(200);
  expect(await declare('eleve', DEMO.coursImminent)).toBe(409);
  expect(await declare('adulte', DEMO.coursEnDirect)).toBe(409);
});

// Each case gives the title that the absent student reads, the title that the others read, the
// status expected in the attendance, and the call that causes it. The null means no notice at all:
// who declares an absence isn't told of it.
it.each([
  [
    'moves a group’s lesson',
    '✅ Demande de report en fin de session acceptée',
    'Cours déplacé',
    'absent_justified',
    async (lesson: string) => {
      // The wanted date is a week after the lesson "0/3", because the route accepts a move to the
      // end only at exactly the end that it works out itself.
      const [request] = await rows<{ requestId: string }>(
        `insert into rattrapage_requests (original_course_id, student_id, requested_date, mode)
         select $1, $2, course_date + interval '7 days', 'end_of_session' from courses where id = $3
         returning id as "requestId"`,
        lesson,
        DEMO.adulte,
        lessonId(GROUP, '0/3'),
      );
      // The column is named "requestId", so the returned row can serve as the request's body.
      return ask('adulte', 'rattrapage/auto-accept', request!);
    },
  ],
  [
    'loses a group’s lesson',
    null,
    "Pas de cours : absence d'un autre élève",
    'absent_unjustified',
    (courseId: string) => ask('adulte', 'student/declare-absence', { courseId }),
  ],
])('who %s is absent alone; the others read what happened to it', async (_what, own, theirs, status, announce) => {
  // The query below joins notices by person alone, so older ones would add rows.
  await rows('delete from notifications');
  // A lesson of its own for each case, since a declared or moved one is no longer planned.
  const lesson = lessonId(GROUP, status === 'absent_justified' ? '0/1' : '0/0');
  expect(await announce(lesson)).toBe(200);
  // false sorts before true, so the absent student comes last. The left join keeps students
  // without a notice, with a null title.
  const read = await rows(
    `select student_id = $2 as away, a.status, n.title from course_student_absences a
     left join notifications n on n.user_id = a.student_id where course_id = $1 order by 1`,
    lesson,
    DEMO.adulte,
  );
  const other = { away: false, status: 'present', title: theirs };
  // Four rows for a group of four: three present, one away.
  expect(read).toEqual([other, other, other, { away: true, status, title: own }]);
});

describe('who is away, and who reads of it', () => {
  const [PAIR, PAYS] = ['arabe-binome', person('karim')];
  // One line for each notice, such as "Inès: Absence enregistrée (Lina)". The name in brackets is
  // the child whose id stands in the link, and is missing when the link names none. Teachers are
  // left out.
  const told = async () => {
    const read = await rows<{ line: string }>(
      `select p.first_name || ': ' || title || coalesce(' (' || c.first_name || ')', '') as line from notifications n
       join profiles p on p.id = n.user_id
       left join profiles c on link like '/parent-dashboard?enfant=' || c.id || '%' where p.role <> 'teacher' order by 1`,
    );
    return read.map(({ line }) => line);
  };
  // Reads the attendance, which is written only for lessons with more than one student. A lesson
  // for one alone therefore gives an empty list, even when its student is away.
  const away = async (lesson: string) => {
    const missed = await rows<{ name: string }>(
      `select first_name as name from course_student_absences join profiles p on p.id = student_id
       where course_id = $1 and course_student_absences.status <> 'present' order by 1`,
      lesson,
    );
    return missed.map(({ name }) => name);
  };
  const [LOST, ANOTHER] = ['Absence enregistrée', "Pas de cours : absence d'un autre élève"];

  beforeAll(async () => {
    // Gives both students of the pair a second parent, so that the cases can tell the parent who
    // declares from the one who only reads.
    await rows('insert into parent_children (parent_id, child_id) select $1, unnest($2::uuid[])', person('ines'), [
      person('adam'),
      person('lina'),
    ]);
    // Makes one person the payer of two sessions in which he doesn't learn.
    await rows(
      'update sessions set payer_student_id = $2 where id = any ($1)',
      [GROUP, 'coran-sarah'].map(sessionId),
      PAYS,
    );
  });

  // The columns after the title are the account, the plan, the lesson, the student named in the
  // request, who ends up absent, and the sorted notices. The lessons differ from case to case
  // because each call uses one up; the group's "0/0" and "0/1" went in the test above.
  it.each<[string, string, string, string, string | undefined, string[], string[]]>([
    [
      'a mother names one of two children: the father reads of both, she of none',
      'parent',
      PAIR,
      '1/0',
      person('lina'),
      ['Lina'],
      [`Adam: ${ANOTHER}`, `Inès: ${LOST} (Lina)`, `Inès: ${ANOTHER} (Adam)`, `Lina: ${LOST}`],
    ],
    [
      'or both',
      'parent',
      PAIR,
      '0/1',
      undefined,
      ['Adam', 'Lina'],
      [`Adam: ${LOST}`, `Inès: ${LOST} (Adam)`, `Inès: ${LOST} (Lina)`, `Lina: ${LOST}`],
    ],
    [
      'a child gives it up: both parents read of it',
      'eleve',
      PAIR,
      '2/1',
      undefined,
      ['Adam'],
      [
        `Inès: ${LOST} (Adam)`,
        `Inès: ${ANOTHER} (Lina)`,
        `Lina: ${ANOTHER}`,
        `Nadia: ${LOST} (Adam)`,
        `Nadia: ${ANOTHER} (Lina)`,
      ],
    ],
    ['who pays for somebody else’s own lesson', 'dette', 'coran-sarah', '1/0', undefined, [], [`Sarah: ${LOST}`]],
    [
      'who only pays names one of a group',
      'dette',
      GROUP,
      '0/2',
      person('rayan'),
      ['Rayan'],
      [`Omar: ${ANOTHER}`, `Rayan: ${LOST}`, `Sarah: ${ANOTHER}`, `Youssef: ${ANOTHER}`],
    ],
    [
      'or nobody',
      'dette',
      GROUP,
      '0/3',
      undefined,
      [],
      ['Omar', 'Rayan', 'Sarah', 'Youssef'].map((name) => `${name}: ${ANOTHER}`),
    ],
  ])('%s', async (_case, account, plan, name, studentId, absent, notices) => {
    await rows('delete from notifications');
    const courseId = lessonId(plan, name);
    // An undefined studentId disappears in JSON.stringify, so the route sees a request that names
    // nobody.
    expect(await ask(account, 'student/declare-absence', { courseId, studentId })).toBe(200);
    expect([await away(courseId), await told()]).toEqual([absent, notices]);
  });
});

// A subscription and its scheduled payment both stand at 18 March. The last lesson moves seven
// days on, so the session ends a week later and both dates must read 25 March.
it('a lesson that moves to the end of its session takes along the day on which a card pays the renewal', async () => {
  const [lesson, last] = ['0/0', '0/1'].map((name) => lessonId('coran-lina', name));
  // Pasted into several queries, so the lesson's id has to be the first value in each of them.
  const session = `(select session_id from courses where id = $1)`;
  await rows(
    `insert into subscriptions (session_id, student_id, plan_type, status, next_billing_at)
     values (${session}, $2, '4weeks', 'active', '2026-03-18T08:00Z')`,
    lesson,
    DEMO.soeur,
  );
  await rows(
    `insert into payments (session_id, student_id, amount, status, due_date) values (${session}, $2, 72, 'scheduled', '2026-03-18')`,
    lesson,
    DEMO.soeur,
  );
  // The request is for the last lesson of the session, and a week after it is the new end.
  const [request] = await rows<{ requestId: string }>(
    `insert into rattrapage_requests (original_course_id, student_id, requested_date, mode)
     select $1, $2, course_date + interval '7 days', 'end_of_session' from courses where id = $3 returning id as "requestId"`,
    lesson,
    DEMO.soeur,
    last,
  );
  expect(await ask('parent', 'rattrapage/auto-accept', request!)).toBe(200);
  expect(
    await rows(
      `select next_billing_at::date::text as charged, due_date::text as due from subscriptions a join payments p using (session_id)
       where a.session_id = ${session} and p.status = 'scheduled'`,
      lesson,
    ),
  ).toEqual([{ charged: '2026-03-25', due: '2026-03-25' }]);
});

describe('a make-up', () => {
  const accept = (account: string, requestId: string) => ask(account, 'rattrapage/auto-accept', { requestId });
  // The date is a piece of SQL that may refer to course_date of the lesson; it is worked out once,
  // at the insert, and doesn't follow later changes of the lesson. No status is given, so the
  // table's default applies.
  const request = async (at: string, minutes = 45, lesson = NEXT_WEEK) => {
    const [made] = await rows<{ id: string }>(
      `insert into rattrapage_requests (original_course_id, student_id, requested_date, requested_duration_min)
       select id, $2, ${at}, $3 from courses where id = $1 returning id`,
      lesson,
      DEMO.parentEleve,
      minutes,
    );
    return made!.id;
  };

  // Each case is wrong in one respect. Where no length is given, the 45 minutes of request apply.
  it.each<[string, string, number?]>([
    ['where the teacher is taken', `course_date - interval '1 hour'`],
    ['where the teacher prays', `course_date + interval '3 hours'`],
    ['where the teacher sleeps', `course_date + interval '14 hours'`],
    ['in the past', `now() - interval '3 days'`],
    ['after the end of the session', `course_date + interval '90 days'`],
    ['at no time', `'infinity'`],
    ['of a longer lesson', `course_date + interval '5 hours'`, 600],
    ['of no length', `course_date + interval '5 hours'`, -45],
  ])('waits for the office: %s', async (_case, change, minutes) => {
    const id = await request(change, minutes);
    expect(await accept('parent.eleve', id)).toBe(409);
    // Shows that the refusal left the request pending, and removes it so that the next case starts
    // without it.
    expect(await rows('delete from rattrapage_requests where id = $1 returning status', id)).toEqual([
      { status: 'pending' },
    ]);
  });

  it('is accepted at once for those who decide, until 24 hours before the lesson, and only within the quota', async () => {
    const id = await request(`course_date + interval '5 hours'`);
    // Moves the lesson itself, to test both sides of the deadline without touching the clock.
    const begins = (ahead: string) =>
      rows('update courses set course_date = now() + $2::interval where id = $1', NEXT_WEEK, ahead);
    // Another student is refused before any deadline is looked at, hence 403 and not 409.
    expect(await accept('adulte', id)).toBe(403);
    // One second short of a day is too late; exactly 24 hours, below, is still in time.
    await begins('23:59:59');
    expect(await accept('parent.eleve', id)).toBe(409);
    await begins('24:00');
    expect(await accept('parent.eleve', id)).toBe(200);
    // The same kind of request for the next lesson fails, because the accepted one has used up the
    // quota.
    expect(await accept('parent.eleve', await request(`course_date + interval '5 hours'`, 45, LATER))).toBe(409);
  });
});
