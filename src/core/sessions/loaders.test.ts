/*
 * Checks the loaders of lessons, sessions and children against a demo backend running in the same
 * process. The recurring method is to read once normally, make some routes fail, and read again:
 * the second result shows whether another path or the cache answered. Tests share one device and
 * its data; connecter empties the shared cache at each sign-in, and faults are lifted after each
 * test. The services are imported in beforeAll, once the browser globals exist.
 */
import 'fake-indexeddb/auto';
import { afterAll, afterEach, beforeAll, describe, expect, it, vi } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import type { Course } from '../lessons/course';
import { openTestDevice } from '../testing/test-device';

const SEMAINE = 7 * 86_400_000;
const dans = (semaines: number) => new Date(Date.now() + semaines * SEMAINE).toISOString();

let device: Awaited<ReturnType<typeof openTestDevice>>;
let lessons: typeof import('../lessons/courses-service');
let sessions: typeof import('./sessions-service');
let parents: typeof import('../parents/parent-service');
let setDedupeOwner: (typeof import('../cache/query-cache'))['setDedupeOwner'];

beforeAll(async () => {
  device = await openTestDevice();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }));
  vi.stubGlobal('navigator', { onLine: true });
  for (const niveau of ['info', 'warn', 'error'] as const) vi.spyOn(console, niveau).mockImplementation(() => {});
  lessons = await import('../lessons/courses-service');
  sessions = await import('./sessions-service');
  parents = await import('../parents/parent-service');
  ({ setDedupeOwner } = await import('../cache/query-cache'));
}, 60_000);
// A fault holds for up to 1,000 calls, so without this it would spill into the next test.
afterEach(() => local('DELETE'));
afterAll(() => device.backend.close());

const local = (method: string, body?: object) =>
  device.backend.handle(new Request('http://127.0.0.1/local/faults', { method, body: JSON.stringify(body) }));
/** The backend answers these calls with a failure from now on. */
const enPanne = (match: string) => local('PUT', { match, times: 1000, status: 500 });

async function connecter(email: string): Promise<string> {
  const id = await device.signIn(email);
  // Going through null matters when the same account signs in twice, as one test does to force a
  // fresh read.
  setDedupeOwner(null); // what the test before has read is gone
  setDedupeOwner(id);
  return id;
}

/** Only table reads say when a slot becomes free. */
const sansLiberation = (cours: Course[]) => cours.map((c) => ({ ...c, slotFreesOn: null, slotFreesReason: null }));

describe('lessons in a range', () => {
  it.each([
    ['a student', 'eleve@nuvrel.test', (id: string) => [id, null] as const],
    ['a teacher', 'prof@nuvrel.test', (id: string) => [null, id] as const],
  ])('are the same for %s by one call and by table reads', async (_cas, email, personne) => {
    const id = await connecter(email);
    const parAppel = await lessons.fetchCoursesInRange(dans(-4), dans(4), ...personne(id));
    // With the calls failing, the next fetch has to fall back to table reads.
    await enPanne('rpc/');
    const parTables = await lessons.fetchCoursesInRange(dans(-4), dans(4), ...personne(id));
    // Two empty lists would be equal as well and prove nothing.
    expect(parAppel.length).toBeGreaterThan(5);
    // Only the table result is stripped, so the result of the call must itself carry null in both
    // slot fields.
    expect(sansLiberation(parTables)).toEqual(parAppel);
    // A teacher may read the students' lessons with others, too: they are not the teacher's.
    if (email.startsWith('prof')) expect(new Set(parTables.map((cours) => cours.teacherId))).toEqual(new Set([id]));
  });

  it("give a parent the child's lessons, with moves and members", async () => {
    const eleve = await connecter('eleve@nuvrel.test');
    const siens = await lessons.getCoursesInRangeOrThrow(dans(-1), dans(1), eleve);
    await connecter('parent@nuvrel.test');
    const vus = await lessons.getCoursesInRangeOrThrow(dans(-1), dans(1), DEMO.eleve);
    expect(sansLiberation(vus)).toEqual(siens);
    const limites = [Date.parse(dans(-1)), Date.parse(dans(1))] as const;
    expect(vus.filter(({ date }) => Date.parse(date) < limites[0] || Date.parse(date) > limites[1])).toEqual([]);
    expect(vus.find(({ id }) => id === DEMO.coursDuSoir)?.allStudentNames).toEqual(['Adam Benali', 'Lina Benali']);
    expect(vus.some((c) => c.rescheduleKind === 'week' && c.rescheduleReason === 'absence_student')).toBe(true);
  });

  it('are none for a student without sessions, and a failure when the sessions can not be read', async () => {
    await connecter('admin@nuvrel.test');
    // A parent's id, passed as that of a student, has no sessions: an empty list, not an error.
    expect(await lessons.getCoursesInRangeOrThrow(dans(-1), dans(1), DEMO.parent)).toEqual([]);
    await enPanne('GET /rest/v1/session_students');
    // The same failure reaches callers in two ways: the OrThrow variant rejects, the plain one
    // gives an empty list.
    await expect(lessons.getCoursesInRangeOrThrow(dans(-1), dans(1), DEMO.eleve)).rejects.toThrow(
      'fetchCoursesInRange',
    );
    expect(await lessons.getCoursesInRange(dans(-1), dans(1), DEMO.eleve)).toEqual([]);
  });

  it('of next week are there without an answer, once this week has been read', async () => {
    const eleve = await connecter('eleve@nuvrel.test');
    const debut = lessons.semainesPlanning({ debut: new Date(), fin: new Date() }).debut.getTime();
    const semaine = (n: number) =>
      [debut + n * SEMAINE, debut + (n + 1) * SEMAINE - 1].map((t) => new Date(t).toISOString());
    const [lundi = '', dimanche = ''] = semaine(1);
    // Taken while the tables can still be read, to compare with what the cache gives later.
    const attendus = await lessons.fetchCoursesInRange(lundi, dimanche, eleve);
    // Reads are widened to whole planning weeks plus the week after, so asking for this week
    // brings next week too.
    await lessons.getCoursesInRangeOrThrow(semaine(0)[0]!, semaine(0)[1]!, eleve);
    await enPanne('/rest/v1/');
    expect(attendus.length).toBeGreaterThan(0);
    expect(await lessons.getCoursesInRangeOrThrow(lundi, dimanche, eleve)).toEqual(attendus);
    // Five weeks ahead lies beyond what was read, so the backend is needed and its failure shows.
    await expect(lessons.getCoursesInRangeOrThrow(lundi, dans(5), eleve)).rejects.toThrow('fetchCoursesInRange');
  });

  it('are read once for a teacher whose blocks ask for parts of a range', async () => {
    const prof = await connecter('prof@nuvrel.test');
    // Counts the requests that reach the backend; it starts after the sign-in, whose own requests
    // must not count.
    const appels = vi.spyOn(device.backend, 'handle');
    // Asked at the same time, before either has an answer. The day lies inside the range of weeks,
    // so one request serves both.
    const [semaine, jour] = await Promise.all([
      lessons.getCoursesInRange(dans(-1), dans(1), null, prof),
      lessons.getCoursesInRange(dans(0), dans(1 / 7), null, prof),
    ]);
    expect(appels).toHaveBeenCalledTimes(1);
    expect(semaine).toEqual(expect.arrayContaining(jour));
    expect(jour.length).toBeLessThan(semaine.length);
  });

  // Columns: start and end asked for, then start and end read. In winter 23:00Z is midnight in
  // Paris, so 12 December 23:00Z is already Saturday the 13th, and one minute less belongs to the
  // week from the 6th. The end is that of the week after the one asked for: 13 December plus 14
  // days, less 1 ms. In the last row the start is at UTC+1 and the end at UTC+2, hence 23:00Z and
  // 21:59Z.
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

it("gives a student's sessions with renewal and teacher, also as a member of a group", async () => {
  const eleve = await connecter('eleve@nuvrel.test');
  const siennes = await sessions.fetchStudentSessions(eleve);
  expect(siennes.find(({ ref }) => ref === 'NVR-1041')).toMatchObject({
    renewed_child_id: DEMO.session,
    renewed_child_ref: 'NVR-1102',
    teacherName: 'Ahmad Mansour',
  });
  // Newest first. Sorting the strings gives time order because they share one format.
  const dates = siennes.map(({ created_at }) => created_at!);
  expect(dates).toEqual([...dates].sort().reverse());
  const membre = await connecter('parent.eleve@nuvrel.test');
  expect((await sessions.fetchStudentSessions(membre)).map(({ ref }) => ref)).toContain('NVR-1075');
});

it("lists a teacher's students with their weekly hours", async () => {
  const prof = await connecter('prof@nuvrel.test');
  const eleves = await sessions.fetchTeacherStudents(prof);
  expect(eleves.map(({ firstName, subjects, hoursPerWeek }) => [firstName, subjects.join(), hoursPerWeek])).toEqual([
    ['Adam', 'Coran', 2],
    ['Omar', 'Tajwîd', 1.5],
    ['Rayan', 'Coran,Tajwîd', 2.5],
    ['Sarah', 'Tajwîd', 1.5],
    ['Youssef', 'Tajwîd', 1.5],
  ]);
});

// Expects a device five hours behind UTC in December, where 17:00Z is 12:00. In the first row 8
// and 15 December are both Mondays at noon and merge into one; in the second, five different days
// are cut to four.
it.each([
  [
    'once for each weekly time',
    ['2025-12-08T17:00Z', '2025-12-11T17:00Z', '2025-12-15T17:00Z'],
    ['Lundi 12:00', 'Jeudi 12:00'],
  ],
  [
    'the first four',
    [8, 9, 10, 11, 12].map((jour) => `2025-12-${String(jour).padStart(2, '0')}T17:05Z`),
    ['Lundi 12:05', 'Mardi 12:05', 'Mercredi 12:05', 'Jeudi 12:05'],
  ],
])('names lesson times on the clock of the device: %s', (_cas, dates, attendu) => {
  const creneaux = sessions.creneauxDes(dates.map((course_date) => ({ course_date })));
  expect(creneaux.map(({ day, time }) => `${day} ${time}`)).toEqual(attendu);
});

describe("a parent's children", () => {
  it('have the same figures from the site and from the tables', async () => {
    const parent = await connecter('parent@nuvrel.test');
    const duSite = await parents.fetchMyChildrenOrThrow(parent);
    expect(duSite.map(({ firstName }) => firstName)).toEqual(['Adam', 'Lina']);
    // Signs in again to empty the cache; otherwise the first answer could be given back without a
    // read.
    await connecter('parent@nuvrel.test');
    await enPanne('/api/');
    expect(await parents.fetchMyChildrenOrThrow(parent)).toEqual(duSite);
  });

  it('could not be read is another answer than none', async () => {
    const eleve = await connecter('eleve@nuvrel.test');
    // An account without children: here the empty list is a true answer.
    expect(await parents.fetchMyChildrenOrThrow(eleve)).toEqual([]);
    const parent = await connecter('parent@nuvrel.test');
    await enPanne('.');
    await expect(parents.fetchMyChildrenOrThrow(parent)).rejects.toThrow('fetchMyChildren');
    expect(await parents.fetchMyChildren(parent)).toEqual([]);
    await expect(sessions.fetchStudentSessionsOrThrow(eleve)).rejects.toThrow('fetchStudentSessions');
    expect(await sessions.fetchStudentSessions(eleve)).toEqual([]);
  });

  // Held lessons over held plus missed ones, in percent to one decimal: 8 / (8 + 1 + 1) = 80, the
  // three cancelled left out, and 2 / 3 = 66.7. With none to count the rate is 0, not a division
  // by zero.
  it.each([
    ['8 of 10', { done: 8, absent_justified: 1, absent_unjustified: 1, cancelled: 3 }, 80],
    ['2 of 3', { done: 2, absent_justified: 1 }, 66.7],
    ['none held yet', { scheduled: 2 }, 0],
  ])('attendance: %s', (_cas, nombres, attendu) => {
    const cours = Object.entries(nombres).flatMap(([status, n]) => Array(n).fill({ status, course_date: dans(-1) }));
    const bilan = parents.bilanEnfant({ sessions: [], cours, paiements: [], evaluations: [] });
    expect(bilan.attendanceRate).toBe(attendu);
  });

  // The given moment is 00:30 on 13 December in Paris, so what was due on the 12th is past
  // although UTC still has the 12th. The mean is (15 + 16.5) / 2 = 15.75, rounded to 15.8; the
  // score given as text counts, null and 'absent' do not.
  it('counts what is open or late on the Paris day, and leaves empty marks out of the mean', () => {
    const paiement = (status: string, due_date: string | null) => ({ status, due_date });
    const bilan = parents.bilanEnfant(
      {
        sessions: [],
        cours: [],
        paiements: [
          paiement('scheduled', '2025-12-12'),
          paiement('scheduled', '2025-12-13'),
          paiement('failed', null),
          paiement('debt', '2025-01-01'),
          paiement('partially_refunded', '2025-01-01'),
        ],
        evaluations: [{ score: 15 }, { score: '16.5' }, { score: null }, { score: 'absent' }],
      },
      new Date('2025-12-12T23:30Z'),
    );
    expect(bilan).toMatchObject({ unpaidPayments: 3, averageGrade: 15.8, lastCourseDate: null });
    expect(parents.normalizePaymentStatus('pending', '2025-12-12', '2025-12-13')).toBe('late');
    expect(parents.normalizePaymentStatus('pending', '2025-12-13', '2025-12-13')).toBe('pending');
  });

  it('are asked of the office in a request, with a task for the side of the child', async () => {
    const parent = await connecter('parent@nuvrel.test');
    // Blanks around the first name must go, and an empty date or a note of blanks must come back
    // as null.
    const envoi = { firstName: ' Ines ', lastName: 'Benali', gender: 'female', birthDate: '', note: ' ' };
    expect(await parents.createParentAddRequest(envoi)).toEqual({ ok: true });
    const [demande] = await parents.fetchParentAddRequests(parent);
    expect(demande).toMatchObject({ firstName: 'Ines', birthDate: null, note: null, status: 'pending' });
    await vi.waitFor(async () => {
      const taches = await device.backend.db.full((tx) =>
        tx.query('select body, scope, link from notifications where user_id = $1 order by created_at desc', [
          DEMO.agent,
        ]),
      );
      expect(taches[0]).toEqual({
        body: 'Ines  Benali',
        scope: 'agents_female',
        link: `/parent-management?focus=${demande!.id}`,
      });
    });
  });
});

it('two sessions of a subject share a student, also one who only joined', async () => {
  await connecter('admin@nuvrel.test');
  const [eleve, adulte] = await Promise.all([DEMO.eleve, DEMO.adulte].map(sessions.fetchStudentSessions));
  const session = (liste: typeof eleve, ref: string) => liste!.find((s) => s.ref === ref)!.id;
  const [coran, ancienne] = [session(eleve, 'NVR-1102'), session(eleve, 'NVR-1041')];
  const deSarah = session(adulte, 'NVR-1096');
  expect(await lessons.sessionsShareStudent(coran, ancienne)).toBe(true);
  expect(await lessons.sessionsShareStudent(coran, session(eleve, 'NVR-1088'))).toBe(false); // another subject
  expect(await lessons.sessionsShareStudent(coran, deSarah)).toBe(false); // somebody else
  // Compared with itself the answer is false, although student and subject agree.
  expect(await lessons.sessionsShareStudent(coran, coran)).toBe(false);
  // Writes straight to the shared database and is not undone, so a test added after this one would
  // find the student in both sessions.
  await device.backend.db.full((tx) =>
    tx.query('insert into session_students (session_id, student_id) values ($1, $2)', [deSarah, DEMO.eleve]),
  );
  expect(await lessons.sessionsShareStudent(coran, deSarah)).toBe(true);
});
