/*
 * Reads lessons from a demo backend and checks that the list is the same whether it came from one
 * remote call, from table reads or from the cache. Tests that read lessons sign in first, because
 * the service compares the signed-in user with the person asked for to choose its route. They then
 * change rows through `db.full` or make requests fail with `breakDown`. One device and one
 * database serve the whole run, and no test puts back the rows it changed.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { Course } from './course';

const SEMAINE = 7 * 86_400_000;
/**
 * Counts from the moment of the call, so two calls differ by the milliseconds between them.
 * Fractions work too: `dans(1 / 7)` is one day from now.
 */
const dans = (semaines: number) => new Date(Date.now() + semaines * SEMAINE).toISOString();

let device: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Filled by `beforeAll`. The `typeof import` types load nothing at runtime, so the services are
 * first imported once the page is open.
 */
let lessons: typeof import('./courses-service');
let sessions: typeof import('../sessions/sessions-service');
let invalidateDedupe: typeof import('../cache/query-cache').invalidateDedupe;

beforeAll(async () => {
  device = await openTestPage();
  lessons = await import('./courses-service');
  sessions = await import('../sessions/sessions-service');
  ({ invalidateDedupe } = await import('../cache/query-cache'));
});
afterAll(() => device.backend.close());

/** Only table reads say when a slot becomes free. */
const sansLiberation = (cours: Course[]) => cours.map((c) => ({ ...c, slotFreesOn: null, slotFreesReason: null }));

describe('lessons in a range', () => {
  // `personne` builds the last two arguments of the fetch, student then teacher, with null for the
  // one not asked for.
  it.each([
    ['a student', 'eleve@nuvrel.test', (id: string) => [id, null] as const],
    ['a teacher', 'prof@nuvrel.test', (id: string) => [null, id] as const],
  ])('are the same for %s by one call and by table reads', async (_cas, email, personne) => {
    const id = await device.signIn(email);
    // Hands one lesson of the next two weeks to this teacher although its session belongs to a
    // colleague. The two weeks lie inside the four that are read below, so the lesson must turn up
    // there.
    const [remplacement] = await device.backend.db.full((tx) =>
      tx.query<{ id: string }>(
        `update courses set teacher_id = $1 where id = (select c.id from courses c join sessions s on s.id = session_id
           where s.teacher_id <> $1 and course_date between now() and now() + interval '2 weeks' limit 1) returning id`,
        [person('ahmad')],
      ),
    );
    // The signed-in user asks for their own lessons, so `lireCours` takes the bundle call. This
    // read has to come before the breakdown: afterwards `loadCoursesBundle` gives null and the
    // same request falls through to the tables.
    const parAppel = await lessons.fetchCoursesInRange(dans(-4), dans(4), ...personne(id));
    await device.breakDown('rpc/');
    const parTables = await lessons.fetchCoursesInRange(dans(-4), dans(4), ...personne(id));
    // Two empty lists would be equal as well, so the comparison needs a filled one.
    expect(parAppel.length).toBeGreaterThan(5);
    expect(sansLiberation(parTables)).toEqual(parAppel);
    // A teacher may read the students' lessons with others, too: they are not the teacher's.
    if (!email.startsWith('prof')) return;
    // Without a bundle, a teacher's lessons come from two queries: own sessions where the lesson
    // names no teacher, and lessons that name this teacher. The replacement can only come from the
    // second, as its session is a colleague's.
    expect(new Set(parTables.map((cours) => cours.teacherId))).toEqual(new Set([id]));
    expect(parTables.map((cours) => cours.id)).toContain(remplacement!.id);
  });

  it('say of a lesson with others whether this student was there', async () => {
    await device.signIn('parent@nuvrel.test');
    const lina = person('lina');
    const [cours] = await device.backend.db.full((tx) =>
      tx.query<{ id: string }>(
        `select id from courses where session_id = $1 and status = 'done' order by course_date desc limit 1`,
        [sessionId('arabe-binome')],
      ),
    );
    // An upsert, so the test works whether or not a mark for this student and lesson exists
    // already.
    await device.backend.db.full((tx) =>
      tx.query(
        `insert into course_student_absences (course_id, student_id, status) values ($1, $2, 'absent_unjustified')
         on conflict (course_id, student_id) do update set status = excluded.status`,
        [cours!.id, lina],
      ),
    );
    const statut = async (eleve: string) =>
      (await lessons.fetchCoursesInRange(dans(-4), dans(4), eleve)).find(({ id }) => id === cours!.id)?.status;
    // The lesson's own status is still `done`. The mark replaces it for the one student it names,
    // and the other member keeps the shared status.
    expect([await statut(lina), await statut(DEMO.eleve)]).toEqual(['absent_unjustified', 'done']);
  });

  it("give a parent the child's lessons, with moves and members", async () => {
    const eleve = await device.signIn('eleve@nuvrel.test');
    const siens = await lessons.getCoursesInRange(dans(-1), dans(1), eleve);
    await device.signIn('parent@nuvrel.test');
    const vus = await lessons.getCoursesInRange(dans(-1), dans(1), DEMO.eleve);
    // The student's own read goes through the bundle and the parent's through the tables, so this
    // compares both routes again, now through the cached entry point.
    expect(sansLiberation(vus)).toEqual(siens);
    const limites = [Date.parse(dans(-1)), Date.parse(dans(1))] as const;
    // Whole planning weeks are loaded, then cut to the range asked for. Lessons from the surplus
    // days must not leak out.
    expect(vus.filter(({ date }) => Date.parse(date) < limites[0] || Date.parse(date) > limites[1])).toEqual([]);
    expect(vus.find(({ id }) => id === DEMO.coursDuSoir)?.allStudentNames).toEqual(['Adam Benali', 'Lina Benali']);
    expect(vus.some((c) => c.rescheduleKind === 'week' && c.rescheduleReason === 'absence_student')).toBe(true);
  });

  it('are none for a student without sessions', async () => {
    await device.signIn('admin@nuvrel.test');
    expect(await lessons.getCoursesInRange(dans(-1), dans(1), DEMO.parent)).toEqual([]);
  });

  // A parent's read takes the table route, which needs these side tables. A failure in one must
  // reject the whole read, or a list lacking members or names would pass for a complete one. The
  // rejection also depends on no stored list holding this range, since a stored one would be given
  // instead.
  it.each(['session_students', 'profiles', 'session_pause_requests'])(
    'are not half there when %s can not be read for a moment',
    async (table) => {
      await device.signIn('parent@nuvrel.test');
      await device.breakDown(`GET /rest/v1/${table}`);
      await expect(lessons.getCoursesInRange(dans(-1), dans(1), DEMO.eleve)).rejects.toThrow();
    },
  );

  it('of next week are there without an answer, once this week has been read', async () => {
    const eleve = await device.signIn('eleve@nuvrel.test');
    // The Saturday, midnight in Paris, that begins the current planning week. `semaine(n)` runs
    // from n weeks later to the last millisecond before the following week, so `lundi` holds a
    // Saturday and `dimanche` a Friday.
    const debut = lessons.semainesPlanning({ debut: new Date(), fin: new Date() }).debut.getTime();
    const semaine = (n: number) =>
      [debut + n * SEMAINE, debut + (n + 1) * SEMAINE - 1].map((t) => new Date(t).toISOString());
    const [lundi = '', dimanche = ''] = semaine(1);
    // Read past the shared cache, so that this does not itself store the week that the test
    // expects to find there.
    const attendus = await lessons.fetchCoursesInRange(lundi, dimanche, eleve);
    // Asking for this week stores the next one too. If the week began on Saturday 6 December, the
    // stored range is 6 to 19 December and holds 13 to 19 December.
    await lessons.getCoursesInRange(semaine(0)[0]!, semaine(0)[1]!, eleve);
    await device.breakDown('/rest/v1/');
    expect(attendus.length).toBeGreaterThan(0);
    expect(await lessons.getCoursesInRange(lundi, dimanche, eleve)).toEqual(attendus);
    // Five weeks ahead lies beyond what was stored, so the failure comes through instead of a
    // shortened list.
    await expect(lessons.getCoursesInRange(lundi, dans(5), eleve)).rejects.toThrow('unavailable');
  });

  it('are read once for a teacher whose blocks ask for parts of a range', async () => {
    const prof = await device.signIn('prof@nuvrel.test');
    // Set after the sign-in, so its requests are not counted.
    const appels = vi.spyOn(device.backend, 'handle');
    // The wide range comes first: `plageDuProf` notes its weeks, finds the one-day range inside
    // them and gives both the same cache key. One request then serves the two, and each caller
    // gets its own cut.
    const [semaine, jour] = await Promise.all([
      lessons.getCoursesInRange(dans(-1), dans(1), null, prof),
      lessons.getCoursesInRange(dans(0), dans(1 / 7), null, prof),
    ]);
    expect(appels).toHaveBeenCalledTimes(1);
    expect(semaine).toEqual(expect.arrayContaining(jour));
    expect(jour.length).toBeLessThan(semaine.length);
  });

  it('are read again by a teacher once a change of them was heard of', async () => {
    const prof = await device.signIn('prof@nuvrel.test');
    const statut = async () =>
      (await lessons.getCoursesInRange(dans(-1), dans(1), null, prof)).find(({ id }) => id === DEMO.coursImminent)
        ?.status;
    expect(await statut()).toBe('scheduled');
    await device.backend.db.full((tx) =>
      tx.query("update courses set status = 'cancelled' where id = $1", [DEMO.coursImminent]),
    );
    // The row was changed behind the cache's back. `plageDuProf` still picks the weeks noted a
    // moment ago, hence the same key, so the stored list has to be dropped for the new status to
    // show.
    invalidateDedupe('courses:*');
    expect(await statut()).toBe('cancelled');
  });

  // Columns are the range asked for, then the one expected. 23:00Z on 12 December is Saturday
  // 00:00 in Paris, so the week starts there and the end is 13 + 7 + 7 = 27 December, less a
  // millisecond. A minute earlier it is still Friday, and the start falls back to 6 December. In
  // the last row, midnight moves from 23:00Z to 22:00Z between start and end.
  it.each([
    [
      'a Saturday begins its week',
      '2025-12-12T23:00Z',
      '2025-12-12T23:00Z',
      '2025-12-12T23:00Z',
      '2025-12-26T22:59:59.999Z',
    ],
    [
      'a Friday evening ends it',
      '2025-12-12T22:59Z',
      '2025-12-12T22:59Z',
      '2025-12-05T23:00Z',
      '2025-12-19T22:59:59.999Z',
    ],
    ['over a clock change', '2025-03-28T12:00Z', '2025-03-30T12:00Z', '2025-03-21T23:00Z', '2025-04-11T21:59:59.999Z'],
  ])('are read by whole planning weeks: %s', (_cas, de, a, debut, fin) => {
    const semaines = lessons.semainesPlanning({ debut: new Date(de), fin: new Date(a) });
    expect(semaines).toEqual({ debut: new Date(debut), fin: new Date(fin) });
  });
});

it('two sessions of a subject share a student, also one who only joined', async () => {
  await device.signIn('admin@nuvrel.test');
  const [eleve, adulte] = await Promise.all([DEMO.eleve, DEMO.adulte].map(sessions.fetchStudentSessions));
  const session = (liste: typeof eleve, ref: string) => liste!.find((s) => s.ref === ref)!.id;
  const [coran, ancienne] = [session(eleve, 'NVR-1102'), session(eleve, 'NVR-1041')];
  const deSarah = session(adulte, 'NVR-1096');
  expect(await lessons.sessionsShareStudent(coran, ancienne)).toBe(true);
  expect(await lessons.sessionsShareStudent(coran, session(eleve, 'NVR-1088'))).toBe(false); // another subject
  expect(await lessons.sessionsShareStudent(coran, deSarah)).toBe(false); // somebody else
  // The same id twice finds a single row, so there is no second session to compare and the answer
  // is false.
  expect(await lessons.sessionsShareStudent(coran, coran)).toBe(false);
  // The session keeps its main student; the other joins through `session_students` alone. That the
  // answer turns true also shows that the subjects matched, so the earlier false was about the
  // students.
  await device.backend.db.full((tx) =>
    tx.query('insert into session_students (session_id, student_id) values ($1, $2)', [deSarah, DEMO.eleve]),
  );
  expect(await lessons.sessionsShareStudent(coran, deSarah)).toBe(true);
});

it.each([
  ['parent.eleve', 'youssef', 'has left the group', 'delete from session_students where student_id = $1'],
  [
    'parent',
    'lina',
    'learns alone since the other one has left',
    `with pair as (delete from session_students where student_id = $1 returning session_id)
     update sessions set student_id = $1, mode = 'individuel' where id in (select session_id from pair)`,
  ],
] as const)('%s: the lessons of %s, who %s, stay what they were', async (compte, nom, _cas, changement) => {
  await device.signIn(`${compte}@nuvrel.test`);
  // Keeps lessons already held and the fields that must survive the change. `fetchCoursesInRange`
  // skips the shared cache, so the second call really reads again.
  const tenus = async () =>
    (await lessons.fetchCoursesInRange(dans(-8), dans(0), person(nom)))
      .filter(({ status }) => /done|absent/.test(status))
      .map(({ id, date, status, subject, teacherName }) => ({ id, date, status, subject, teacherName }));
  const avant = await tenus();
  // Makes sure that a personal absence mark is among the lessons compared, not just shared
  // statuses.
  expect(avant.map(({ status }) => status)).toContain('absent_justified');
  await device.backend.db.full((tx) => tx.query(changement, [person(nom)]));
  expect(await tenus()).toEqual(avant);
});
