/*
 * Runs the site's routes against a demo backend, from password links and notices to payments and
 * moved lessons. The site is called as a function with the claims of a chosen user, so a request
 * passes through routes, rights and SQL without a network. One backend serves all tests in the
 * order written: what one test stores is there for the next. They also share `now`, the clock of
 * backend and site, which a test that moves it sets back to `START`. Outgoing mails, pushes and
 * notices collect in `backend.sent`, where the tests look them up.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { FERMETURE_COURS_APRES_MIN, OUVERTURE_COURS_AVANT_MIN } from '../../src/core/lessons/lesson-window';
import { DEMO } from '../demo/demo';
import { sessionId } from '../demo/lessons';
import { createBackend, type Backend } from '../server/backend';
import type { Context } from '../server/context';
import { clientOf } from '../server/testing';
import { site } from './site';

const MINUTE = 60_000;
/**
 * A Tuesday, 17:02 in Paris. The dates written out further down depend on it: a change of slots
 * made now moves lessons from 4 March, 16:02Z, on.
 */
const START = Date.parse('2026-03-03T16:02:00Z');
/**
 * In the demo data `eleve` and `soeur` are the children of `parent`, `soeur` learns with `prof2`,
 * and `adulte` has no children.
 */
const { eleve, soeur, parent, adulte, parentEleve, prof, prof2, agent, admin } = DEMO;

let backend: Backend;
let context: Context;
/**
 * Read through the `clock` closure, so a plain assignment moves the time for backend and site
 * together.
 */
let now = START;

beforeAll(async () => {
  const clock = () => now;
  const settings = { secret: 'secret', demoPassword: 'nuvrel-demo' };
  backend = await createBackend({ origin: 'http://nuvrel.test', clock, settings, demo: true });
  // Puts what the site sends into the backend's own list, so there is a single outbox to look at.
  const send: Context['send'] = (thing) => void backend.sent.push({ at: '', ...thing });
  context = { db: backend.db, clock, settings, send, origin: 'http://nuvrel.test' };
});
afterAll(() => backend.close());

/** Asks the site as this user, who has signed in. */
async function ask(sub: string | null, path: string, body: unknown = {}) {
  const [method, rest] = path.split(' ') as [string, string];
  const url = new URL(`http://nuvrel.test/api/${rest}`);
  // A Request with method GET throws if it is given a body, hence the null.
  const request = new Request(url, { method, body: method === 'GET' ? null : JSON.stringify(body) });
  // Stands for a token that has already been checked. Without `sub` the call comes from a visitor
  // who isn't signed in.
  const caller = sub ? { sub, role: 'authenticated' as const, aal: 'aal1' as const, session_id: '', exp: 0 } : null;
  const response = await site(request, url, caller, context);
  const text = await response.text();
  // Anything but a JSON object, such as the calendar, stays text.
  return { status: response.status, body: text.startsWith('{') ? JSON.parse(text) : text };
}

/**
 * Goes straight to the database, past the routes, to prepare a case or to see what a request left
 * behind.
 */
const rows = (sql: string, values: unknown[]) => backend.db.full((tx) => tx.query(sql, values));
/**
 * Finds notices by title, so a test needs a title that nothing before it has used, or must compare
 * the count before and after.
 */
const inbox = (user: string, title: string) =>
  rows(`select body, link, metadata, scope, status from notifications where user_id = $1 and title = $2`, [
    user,
    title,
  ]);

it('sets a new password once for each link, and only in time', async () => {
  const mails = () => backend.sent.filter(({ kind }) => kind === 'email');
  // Asks with capitals in the address, which must still find the account, and takes the token from
  // the latest mail.
  const link = async () => {
    await ask(null, 'POST auth/forgot-password', { email: 'ADULTE@nuvrel.test' });
    return new URL((mails().at(-1)!.data as { link: string }).link).searchParams.get('reset');
  };
  const reset = async (token: unknown, password: string) =>
    (await ask(null, 'POST auth/reset-password', { token, password })).body;
  // Gives undefined when the password is refused, so both outcomes can be compared in one list.
  const signIn = async (password: string) => {
    const { data } = await clientOf(backend).auth.signInWithPassword({ email: 'adulte@nuvrel.test', password });
    return data.user?.id;
  };

  // An unknown address gets the same 200 but no mail, so the answer doesn't reveal who has an
  // account.
  expect((await ask(null, 'POST auth/forgot-password', { email: 'nobody@nuvrel.test' })).status).toBe(200);
  expect(mails()).toEqual([]);

  // A sign-in from before the change. At the end it can no longer be refreshed: a new password
  // closes what was open.
  const open = clientOf(backend);
  await open.auth.signInWithPassword({ email: 'adulte@nuvrel.test', password: 'nuvrel-demo' });
  const token = await link();
  expect(await link()).toBe(token); // the same request again
  // A minute later the same request makes a different link, so two are open at once.
  now += MINUTE;
  const other = await link();
  // A password that is too weak doesn't use up the link, which still works right after.
  expect(await reset(token, 'short')).toEqual({ ok: false, error: 'weak' });
  const done = { ok: true, email: 'adulte@nuvrel.test' };
  expect(await reset(token, 'new-password')).toEqual(done);
  expect(await reset(token, 'new-password')).toEqual(done); // a browser repeats a cut request by itself
  // The repeat is accepted for the same password only; with another one the link counts as used.
  expect(await reset(token, 'third-password')).toEqual({ ok: false, error: 'invalid' });
  // This link was never used, yet the password change has ended it as well.
  expect(await reset(other, 'third-password')).toEqual({ ok: false, error: 'invalid' });
  expect([await signIn('nuvrel-demo'), await signIn('new-password')]).toEqual([undefined, adulte]);
  expect((await open.auth.refreshSession()).error?.status).toBe(400);

  now += MINUTE;
  const late = await link();
  // Sixty minutes after the request, the link has run out.
  now += 60 * MINUTE;
  expect(await reset(late, 'third-password')).toEqual({ ok: false, error: 'expired' });
  now = START;
});

it('opens the classroom to its people, for as long as the app shows them the way there', async () => {
  const [lesson] = (await rows('select course_date as at from courses where id = $1', [DEMO.coursDuSoir])) as [
    { at: Date },
  ];
  const begins = lesson.at.getTime();
  // The margins come from the app's own constants, so the test follows when they change. The
  // lesson itself lasts 60 minutes.
  const opens = begins - OUVERTURE_COURS_AVANT_MIN * MINUTE;
  const closes = begins + (60 + FERMETURE_COURS_APRES_MIN) * MINUTE;
  // Sets the clock for a single request and puts it back as soon as the answer is there.
  const enter = async (who: string, courseId: string, at: number) => {
    now = at;
    const { body } = await ask(who, 'POST didazoz/rejoindre', { courseId });
    now = START;
    // Whoever is let in gets a link; its protocol is enough to show that there is one.
    return body.error ?? new URL(body.url).protocol;
  };
  // Both edges belong to the open time: at `opens` and at `closes` people get in, a millisecond
  // outside they don't. 'no-lesson' must get an answer of its own and not fail as a malformed id.
  for (const [who, courseId, at, answer] of [
    [eleve, DEMO.coursDuSoir, opens - 1, 'hors_horaire'],
    [eleve, DEMO.coursDuSoir, opens, 'https:'],
    [soeur, DEMO.coursDuSoir, closes, 'https:'],
    [prof2, DEMO.coursDuSoir, closes + 1, 'hors_horaire'],
    [parent, DEMO.coursDuSoir, begins, 'https:'],
    [adulte, DEMO.coursDuSoir, begins, 'forbidden'],
    [prof, DEMO.coursDuSoir, begins, 'forbidden'],
    [eleve, 'no-lesson', begins, 'course_not_found'],
    [prof, 'essai-libre', begins, 'https:'],
    [eleve, 'essai-libre', begins, 'forbidden'],
  ] as const) {
    // Person and time stand on both sides only to show which case failed.
    expect([who, at - begins, await enter(who, courseId, at)]).toEqual([who, at - begins, answer]);
  }
  for (const [status, answer] of [
    ['cancelled', 'course_cancelled'],
    ['reported', 'cours_reporte'],
  ]) {
    // Nothing sets this status back, so the lesson stays 'reported' for the tests that follow.
    await rows('update courses set status = $2 where id = $1', [DEMO.coursDuSoir, status]);
    expect(await enter(eleve, DEMO.coursDuSoir, begins)).toBe(answer);
  }
});

// The last column is the number of notices written, or null for a refusal with 403. The third and
// fifth cases differ in the title alone: the same teacher may write to the same student under the
// one and not under the other. The third gives 2 for one recipient, because the mother is told
// too.
it.each([
  ['a student to the own teacher', eleve, { userIds: [prof] }, null],
  ['a parent to the child’s teacher', parent, { userIds: [prof2] }, null],
  [
    '✅ Corrigé et renvoyé : to the own student, and to the mother of one who can’t sign in',
    prof2,
    { userIds: [soeur] },
    2,
  ],
  ['✅ Corrigé et renvoyé : to another’s student', prof, { userIds: [soeur] }, null],
  ['a teacher in the office’s words', prof2, { userIds: [soeur] }, null],
  ['a student to somebody else beside the teacher', eleve, { userIds: [prof, adulte] }, null],
  ['a student to the office', eleve, { roles: ['admin', 'agent_female'] }, 2],
  ['a student to all teachers', eleve, { roles: ['teacher'] }, null],
  ['the office to everybody', agent, { userIds: [adulte, prof] }, 2],
])('lets %s write or not', async (title, who, to, count) => {
  const payload = { category: 'course', title, link: '/my-planning', scope: 'bureau' };
  const { status, body } = await ask(who, 'POST notify/create', { ...to, payload });
  expect([status, body.count ?? null]).toEqual(count ? [200, count] : [403, null]);
  // Each case has its own title, so this finds just the rows of this request. A refused one must
  // leave none.
  expect(await rows('select status from notifications where title = $1', [title])).toEqual(
    Array.from({ length: count ?? 0 }, () => ({ status: 'pending' })),
  );
});

it('lets families tell their teachers of a hand-in, and of nothing else: a notice has no sender', async () => {
  const tell = async (who: string, teacher: string, payload: object) =>
    (await ask(who, 'POST notify/create', { userIds: [teacher], payload })).status;
  const handedIn = { title: '📚 واجب جديد مُستلم', body: 'Leçon 3', link: '/homework?focus=1' };
  expect([await tell(eleve, prof, handedIn), await tell(parent, prof2, handedIn)]).toEqual([200, 200]);
  // Writer, teacher, text and link are as before; the title alone turns 200 into 403.
  expect(await tell(eleve, prof, { ...handedIn, title: 'Session annulée' })).toBe(403);
  // The right title doesn't help where the recipient is not a teacher of the writer.
  expect(await tell(adulte, eleve, handedIn)).toBe(403);
});

it('pushes each notice once to each phone, and never leads out of the app', async () => {
  const write = (title: string, link: string) =>
    ask(agent, 'POST notify/create', { userIds: [eleve], payload: { title, link } });
  // It begins with a slash like a path in the app, but two slashes make a browser go to another
  // host.
  expect((await write('Ailleurs', '//evil.test')).status).toBe(400);
  await rows(`insert into appareils_push (jeton, user_id) values ('phone', $1)`, [eleve]);
  await write('À pousser', '/my-books'); // leaves by itself
  const pushes = () =>
    backend.sent.filter(({ kind, data }) => kind === 'push' && (data as { title: string }).title === 'À pousser');
  // The notice went out when it was written, so dispatching again must find nothing left to send.
  await ask(eleve, 'POST notify/dispatch-push?sans_attente=1');
  // toMatchObject also compares the length of an array, so a second push would fail here.
  expect(pushes()).toMatchObject([{ to: eleve, data: { device: 'phone', link: '/my-books' } }]);
});

it('takes a notice in the office’s words from the office alone, and nothing from a suspended account', async () => {
  const write = async (who: string, metadata: object) =>
    (await ask(who, 'POST notify/create', { userIds: [prof], payload: { title: 'Planning modifié', metadata } }))
      .status;
  const cancelled = { tn: 1, kind: 'courses_cancelled', actor: { role: 'admin', name: 'Bilal' } };
  // The same metadata from two writers: it is refused to the student though it names an admin as
  // `actor`, so what a payload says about its author gives no rights.
  expect([await write(eleve, cancelled), await write(agent, cancelled)]).toEqual([403, 200]);
  // The limit on size holds for the office too.
  expect(await write(agent, { long: 'x'.repeat(100_000) })).toBe(413);
  const suspend = (status: string) => rows('update profiles set status = $2 where id = $1', [agent, status]);
  await suspend('suspended');
  // The claims of the caller are the same as before, so the refusal has to come from the status in
  // `profiles`.
  expect(await write(agent, { ...cancelled, items: [] })).toBe(403);
  expect((await ask(agent, 'POST didazoz/rejoindre', { courseId: DEMO.coursDuSoir })).body.error).toBe('forbidden');
  // Later tests write as this agent again.
  await suspend('active');
});

it('tells who was there of a whole-class tracking, on the word of the lesson’s teacher', async () => {
  const trackingId = '00000000-0000-4000-8000-000000000001';
  await rows(
    `insert into daily_tracking (id, course_id, student_id, data, created_by) values ($1, $2, null, '{}', $3)`,
    [trackingId, DEMO.coursDuSoir, prof2],
  );
  // Only `soeur` gets a row. `eleve` has none and is told all the same, so a missing row doesn't
  // count as an absence.
  await rows(`insert into course_student_absences (course_id, student_id, status) values ($1, $2, 'present')`, [
    DEMO.coursDuSoir,
    soeur,
  ]);
  expect((await ask(prof, 'POST notify/new-tracking', { trackingId })).status).toBe(403);
  // Three are told: both students and the parent, who gets a single notice.
  expect((await ask(prof2, 'POST notify/new-tracking', { trackingId })).body).toEqual({ ok: true, count: 3 });
  // The parent's link goes through the dashboard and names the child; %2F is the encoded slash of
  // the page behind it.
  for (const [reader, link] of [
    [eleve, '/my-tracking'],
    [soeur, '/my-tracking'],
    [parent, `/parent-dashboard?enfant=${soeur}&vers=%2Fmy-tracking`],
  ] as const) {
    expect(await inbox(reader, '📖 Nouveau suivi de cours — Langue arabe')).toMatchObject([
      { body: 'Mariam Hassan a renseigné le suivi du cours du mardi 3 mars.', link },
    ]);
  }
});

it('takes requests to the office from the student or the parent, and from no stranger', async () => {
  const request = { kind: 'support', studentId: eleve, details: 'Bonjour', skipEmail: true };
  const told = () => backend.sent.filter(({ to }) => to === 'bureau').map(({ kind }) => kind);
  expect((await ask(parentEleve, 'POST notify/bureau-new-request', request)).status).toBe(403);
  // A refused request must send nothing. This also shows that the list is empty before the next
  // step fills it.
  expect(told()).toEqual([]);
  await ask(parent, 'POST notify/bureau-new-request', request);
  // One entry and no mail, as `skipEmail` is set.
  expect(told()).toEqual(['notice']);

  const reply = { threadId: DEMO.discussion, messagePreview: 'Merci beaucoup' };
  expect((await ask(adulte, 'POST notify/support-reply', reply)).status).toBe(403);
  await ask(agent, 'POST notify/support-reply', reply);
  // Looks for one match among others, since the student may have more messages under this title.
  expect(await inbox(eleve, 'Message du bureau')).toContainEqual(expect.objectContaining({ body: 'Merci beaucoup' }));
  await ask(eleve, 'POST notify/support-reply', reply);
  // The student's answer reaches the admin and not the agent, although the agent wrote last.
  expect(await inbox(admin, 'Réponse de Adam Benali — Problème de connexion')).toHaveLength(1);
  expect(await inbox(agent, 'Réponse de Adam Benali — Problème de connexion')).toHaveLength(0);
});

it('sums up a parent’s own children', async () => {
  const { body } = await ask(parent, 'POST parent/my-children');
  expect(body.children.map((child: { id: string }) => child.id)).toEqual([eleve, soeur]);
  // These figures come from the demo data, so rows that an earlier test adds for this child can
  // change them.
  expect(body.children[0]).toMatchObject({
    firstName: 'Adam',
    relationship: 'mère',
    isPrimary: true,
    activeSessions: 2,
    unpaidPayments: 1,
    averageGrade: 15.5,
  });
  // No children means an empty list, not a refusal.
  expect((await ask(adulte, 'POST parent/my-children')).body).toEqual({ ok: true, children: [] });
});

it('warns once of two lessons missed in a row', async () => {
  const warnings = () => inbox(adulte, '📩 Deux absences consécutives — Coran');
  // There may be such warnings already, so the test compares counts and doesn't expect exactly
  // one.
  const before = (await warnings()).length;
  // Turns the finished lessons of the session into absences, which gives the two in a row.
  await rows(
    `update courses set status = 'absent_unjustified' where session_id = (select session_id from courses where id = $1)
       and status = 'done'`,
    [DEMO.coursEnDirect],
  );
  expect((await ask(eleve, 'POST attendance/absences-consecutives')).status).toBe(403);
  // Asked twice on purpose: the second call must see that the warning has been given.
  await ask(prof2, 'POST attendance/absences-consecutives');
  await ask(prof2, 'POST attendance/absences-consecutives');
  expect((await warnings()).length - before).toBe(1);

  // Of a lesson with others, only those who missed it.
  await rows(
    `with missed as (update courses set status = 'absent_unjustified', absence_kind = 'student'
       where session_id = $1 and course_date < now() returning id, session_id)
     insert into course_student_absences (course_id, student_id, status)
     select id, student_id, case student_id when $2 then 'absent_unjustified' else 'present' end
     from missed join site.members using (session_id)
     on conflict (course_id, student_id) do update set status = excluded.status`,
    [sessionId('tajwid-groupe'), adulte],
  );
  // The lessons themselves now read as missed for the whole group. The rows per student tell the
  // members apart, and they show everyone but `adulte` as present.
  await ask(prof, 'POST attendance/absences-consecutives');
  const warned = await rows(`select user_id from notifications where title = $1`, [
    '📩 Deux absences consécutives — Tajwîd',
  ]);
  expect(warned).toEqual([{ user_id: adulte }]);
});

it('ranks teachers, and tells it to them alone', async () => {
  // The test before turned finished lessons of this session into absences; this sets one to done.
  await rows(`update courses set status = 'done' where id = $1`, [DEMO.coursEnDirect]);
  expect((await ask(prof2, 'GET teacher/my-rank')).body).toMatchObject({
    ok: true,
    classe: true,
    rang: 1,
    total: 1,
    genre: 'female',
  });
  expect((await ask(eleve, 'GET teacher/my-rank')).status).toBe(403);

  // A salary month begins on the 26th: the first of the next month doesn't start from zero.
  await rows(
    `insert into courses (session_id, course_date, duration_min, status)
      select session_id, day::timestamptz, 45, 'done' from courses, unnest(array['2026-10-25', '2026-10-27']) day
      where id = $1`,
    [DEMO.coursEnDirect],
  );
  now = Date.parse('2026-11-01T12:00Z');
  // Of the two lessons of 45 minutes only that of 27 October counts: 45 / 60 = 0.75 hours, given
  // as 0.8. With that of the 25th it would be 1.5.
  expect((await ask(prof2, 'GET teacher/my-rank')).body.heures).toBe(0.8);
  now = START;
});

it('lets administrators search and delete notices', async () => {
  const search = 'admin/notifications?search=fichiers%20incomplets&role=student&dateFrom=2026-02-01&dateTo=2026-03-03';
  // Writing to everybody is open to the agent, but searching and deleting are for administrators.
  expect((await ask(agent, `GET ${search}`)).status).toBe(403);
  const { body } = await ask(admin, `GET ${search}`);
  expect(body.items).toMatchObject([{ userId: eleve, userName: 'Adam Benali', title: 'Fichiers incomplets' }]);
  const ids = [body.items[0].id];
  expect((await ask(prof, 'DELETE admin/notifications', { ids })).status).toBe(403);
  expect((await ask(admin, 'DELETE admin/notifications', { ids })).body).toEqual({ ok: true, deleted: 1 });
  // Searches again, so the notice is seen to be gone and not merely counted as deleted.
  expect((await ask(admin, `GET ${search}`)).body.items).toEqual([]);
});

it('takes the price of a session once, though two pages were opened to pay it', async () => {
  const [session] = (await rows(`select id from sessions where ref = 'NVR-1096'`, [])) as [{ id: string }];
  const pages: string[] = [];
  // Both pages are opened, with different plans, before either is paid.
  for (const planType of ['4weeks', 'monthly']) {
    const { body } = await ask(adulte, 'POST sessions/payer/subscribe-checkout', { sessionId: session.id, planType });
    // `ask` puts /api/ in front of the path, so it is cut off here.
    pages.push(`POST ${new URL(body.url).pathname.slice('/api/'.length)}`);
  }
  const paid = [];
  // One after the other, so the first payment is complete when the second arrives. The page is
  // called without a signed-in user.
  for (const page of pages) paid.push((await ask(null, page)).status);
  expect(paid).toEqual([303, 409]);
  // The plan paid first stands, and the second page has left no subscription behind.
  expect(await rows('select status, plan_type from subscriptions where session_id = $1', [session.id])).toEqual([
    { status: 'active', plan_type: '4weeks' },
  ]);
});

it('keeps a lesson that has homework when fewer and longer ones take the place of all', async () => {
  // The latest lesson, because ids are handed to the new places in order of time: with fewer
  // places, the last one is left over.
  const [last] = (await rows(
    `select c.id, session_id as session from courses c join sessions s on s.id = session_id
     where ref = 'NVR-1102' and c.status = 'scheduled' order by course_date desc limit 1`,
    [],
  )) as [{ id: string; session: string }];
  await rows(`insert into book_homeworks (title, created_by, student_id, course_id) values ('Al-Mulk', $1, $2, $3)`, [
    prof,
    eleve,
    last.id,
  ]);
  const change = async (hour: number) => {
    // One Sunday slot of 240 minutes, the longest allowed, so that the same minutes fit into few
    // lessons.
    const requestedSlots = [{ dow: 0, hour, minute: 0, duration_min: 240 }];
    const form = { sessionId: last.session, studentId: eleve, kind: 'frequency_change', requestedSlots };
    return (await ask(parent, 'POST sessions/slot-change/create', form)).status;
  };
  expect([await change(3), await change(8)]).toEqual([409, 200]); // the teacher's hours begin at 8
  // The row is still there, cancelled and not deleted, so the homework keeps its lesson.
  expect(await rows('select status from courses where id = $1', [last.id])).toEqual([{ status: 'cancelled' }]);
});

it('puts no lesson on the day that the teacher has off, though the lessons move from its middle on', async () => {
  // The `returning` clause looks up the session on the side, which saves a second query.
  const [{ session: sessionId }] = (await rows(
    `insert into teacher_absence_requests (teacher_id, kind, absence_date, reason, status)
     select teacher_id, 'full_day', '2026-03-04', 'Voyage', 'approved' from sessions where ref = 'NVR-1096'
     returning (select id from sessions where ref = 'NVR-1096') as session`,
    [],
  )) as [{ session: string }];
  const requestedSlots = [{ dow: 3, hour: 20, minute: 30, duration_min: 60 }];
  const form = { sessionId, studentId: adulte, requestedSlots };
  expect((await ask(adulte, 'POST sessions/slot-change/create', form)).status).toBe(200);
  // Leaves out what lies within 24 hours of `START`, since the change doesn't touch it.
  const planned = `select min(course_date) as first from courses where session_id = $1 and status = 'scheduled'
    and course_date > '2026-03-04T16:02Z'`;
  // 4 March is a Wednesday, and 20:30 in Paris is 19:30Z, later than the limit of 16:02Z. By the
  // clock alone the lesson could go there; the day off rules it out, and the first place is a week
  // later.
  expect(await rows(planned, [sessionId])).toEqual([{ first: new Date('2026-03-11T19:30Z') }]);
});

it('moves no lesson that a colleague gives, in a single place or in the session before', async () => {
  // The first two ids each serve for a session and for its lesson, the third for a lesson only.
  const [before, later, own] = ['before', 'later', 'own'].map(() => crypto.randomUUID()) as [string, string, string];
  await rows(
    `with past as (insert into sessions (id, student_id, teacher_id, weekly_slots) values ($1, $2, $3, '[]')),
       running as (insert into sessions (id, parent_session_id, student_id, teacher_id, subject) values ($4, $1, $2, $5, 'Sîra'))
     insert into courses (id, session_id, teacher_id, course_date, duration_min) values
       ($1, $1, null, '2026-03-20T08:00Z', 60), ($4, $4, $3, '2026-03-21T08:00Z', 60), ($6, $4, null, '2026-03-22T08:00Z', 60)`,
    [before, adulte, prof, later, prof2, own],
  );
  const form = {
    sessionId: later,
    studentId: adulte,
    requestedSlots: [{ dow: 2, hour: 8, minute: 0, duration_min: 60 }],
  };
  expect((await ask(adulte, 'POST sessions/slot-change/create', form)).status).toBe(200);
  const days = `select array(select course_date::date::text from courses where id = any($1) order by course_date) as days,
    (select weekly_slots from sessions where id = $2) as slots`;
  // The lesson of 22 March, a Sunday, is the one that moves. Its week has a Tuesday on the 17th,
  // but that lies before the 20th, when the session before ends, so it goes to the 24th. The
  // earlier session keeps its empty slots because another teacher gives it.
  expect(await rows(days, [[before, later, own], before])).toEqual([
    { days: ['2026-03-20', '2026-03-21', '2026-03-24'], slots: [] },
  ]);
});

it('puts no lesson back where one has fallen out for a reason, but where one was left over from other weekly times', async () => {
  const [session, missed, calledOff, leftOver, next] = [1, 2, 3, 4, 5].map(() => crypto.randomUUID());
  await rows(
    `with own as (insert into sessions (id, student_id, teacher_id) values ($1, $2, $3))
     insert into courses (id, session_id, course_date, status, note) values
       ($4, $1, '2026-03-10T12:00Z', 'absent_justified', null), ($5, $1, '2026-03-17T12:00Z', 'cancelled', 'Jour férié'),
       ($6, $1, '2026-03-24T12:00Z', 'cancelled', null), ($7, $1, '2026-03-09T08:00Z', 'scheduled', null)`,
    [session, adulte, prof2, missed, calledOff, leftOver, next],
  );
  // Tuesdays at 13:00 in Paris, which is 12:00Z on all three dates that have fallen out.
  const requestedSlots = [{ dow: 2, hour: 13, minute: 0, duration_min: 60 }];
  const form = { sessionId: session, studentId: adulte, requestedSlots };
  expect((await ask(adulte, 'POST sessions/slot-change/create', form)).status).toBe(200);
  // The search starts on Monday 9 March. The 10th is blocked by a justified absence and the 17th
  // by a cancellation with a note; the 24th was cancelled without one and is free.
  expect(await rows('select course_date as at from courses where id = $1', [next])).toEqual([
    { at: new Date('2026-03-24T12:00Z') },
  ]);
});

it('gives the calendar to whoever has its secret', async () => {
  await rows(`insert into calendar_tokens (user_id, token) values ($1, 'secret-of-lina')`, [soeur]);
  const { body } = await ask(null, 'GET calendar/secret-of-lina');
  // Calendar lines end in CRLF. `[^]*` runs across line breaks, where a dot would stop.
  expect(body).toMatch(/^BEGIN:VCALENDAR\r\n[^]*SUMMARY:Coran\r\n[^]*END:VCALENDAR\r\n$/);
  // With nobody signed in, the token in the path decides alone, and an unknown one finds nothing.
  expect((await ask(null, 'GET calendar/other')).status).toBe(404);
});
