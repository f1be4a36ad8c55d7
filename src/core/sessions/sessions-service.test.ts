/*
 * Runs the session service against a demo backend that is opened once and shared by the tests.
 * They sign in as one account after another on the same device, and one of them moves a start date
 * in the database, so their order matters. The functions that only calculate, heuresParSemaine and
 * creneauxDes, are given made-up lessons instead.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { openTestPage } from '../../../testing/test-page';

let device: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Only a type, which is gone at run time: the module itself is loaded in beforeAll, once
 * openTestPage has finished.
 */
let sessions: typeof import('./sessions-service');

beforeAll(async () => {
  device = await openTestPage();
  sessions = await import('./sessions-service');
});
afterAll(() => device.backend.close());

it("gives a student's sessions with renewal and teacher, also as a member of a group", async () => {
  const eleve = await device.signIn('eleve@nuvrel.test');
  const siennes = await sessions.fetchStudentSessions(eleve);
  expect(siennes.find(({ ref }) => ref === 'NVR-1041')).toMatchObject({
    renewed_child_id: DEMO.session,
    renewed_child_ref: 'NVR-1102',
    teacherName: 'Ahmad Mansour',
  });
  const dates = siennes.map(({ created_at }) => created_at!);
  // The dates are compared as text, which gives the order in time as long as they share one
  // format.
  expect(dates).toEqual([...dates].sort().reverse());
  const membre = await device.signIn('parent.eleve@nuvrel.test');
  expect((await sessions.fetchStudentSessions(membre)).map(({ ref }) => ref)).toContain('NVR-1075');
});

it("lists a teacher's students with their weekly hours", async () => {
  const prof = await device.signIn('prof@nuvrel.test');
  const { students, hoursPerWeek: heures } = await sessions.fetchStudentsAndHours(prof);
  expect(heures).toBe(6.3); // the lesson of Tajwîd, which four of them share, counts once
  // The students' hours add up to 10.8. The shared lesson of 1.5 hours is in four of these
  // figures, and taking it away three times leaves the teacher's 6.3.
  expect(students.map(({ firstName, subjects, hoursPerWeek }) => [firstName, subjects.join(), hoursPerWeek])).toEqual([
    ['Adam', 'Coran', 2],
    ['Omar', 'Langue arabe,Tajwîd', 2.5],
    ['Rayan', 'Coran,Tajwîd', 2.5],
    ['Sarah', 'Tajwîd', 1.5],
    ['Youssef', 'Coran,Tajwîd', 2.3],
  ]);
  // Between two blocks of lessons, an ordinary week has as many.
  await device.backend.db.full((tx) =>
    tx.query(`update sessions set start_date = current_date + 3 where ref = 'NVR-1121'`),
  );
  // A session that starts in three days is not among the running ones, yet the teacher's hours and
  // those of Omar, second by name, must stay as they were.
  const between = await sessions.fetchStudentsAndHours(prof);
  expect([between.hoursPerWeek, between.students[1]?.hoursPerWeek]).toEqual([6.3, 2.5]);
});

it('adds short lessons up before the hours are rounded', async () => {
  const prof = await device.signIn('prof2@nuvrel.test'); // some last 45 minutes
  expect((await sessions.fetchStudentsAndHours(prof)).hoursPerWeek).toBe(6.5);
});

// 2.5 lessons of 60 minutes are 150 minutes, so 2.5 hours. In the last three cases no agreed
// figure can be used, and the two planned lessons, one in each week, give 1 hour.
it.each([
  ['two and three lessons in turn', {}, 2.5],
  ['a lesson every second week', { days_per_week: 0.5 }, 0.5],
  ['not agreed', { days_per_week: null }, 1],
  ['not running yet', { start_date: '2025-12-09' }, 1],
  ['waiting for its payment', { status: 'pending_payment' as const }, 1],
])('tells the hours of a week: %s', (_cas, plus, attendu) => {
  const session = { status: 'active' as const, start_date: '2025-12-01', end_date: '2025-12-31' };
  const rythme = { ...session, days_per_week: 2.5, course_duration_min: 60, ...plus };
  // It starts after the day that is passed in, so it must add nothing: counted too, it would make
  // 5 hours of the first case.
  const renouvellement = { ...rythme, start_date: '2026-01-01', end_date: null };
  const cours = ['2025-12-08T17:00Z', '2025-12-15T17:00Z'].map((course_date) => ({ course_date, duration_min: 60 }));
  expect(sessions.heuresParSemaine([rythme, renouvellement], cours, '2025-12-08')).toBe(attendu);
});

// In the last case the three regular lessons are all at 18:00 in Paris and so make one weekly
// time, though the device reads 12, 13 and 12 again.
it.each([
  ['once for each weekly time', ['2025-12-08T17:00Z', '2025-12-11T17:00Z', '2025-12-15T17:00Z'], ['1 12:0', '4 12:0']],
  [
    'the first four',
    [8, 9, 10, 11, 12].map((jour) => `2025-12-${String(jour).padStart(2, '0')}T17:05Z`),
    ['1 12:5', '2 12:5', '3 12:5', '4 12:5'],
  ],
  [
    'through the weeks in which the clocks change, without a make-up lesson',
    ['2026-03-02T17:00Z', '2026-03-09T17:00Z', '2026-03-30T16:00Z', ['2026-03-11T09:00Z', '2026-03-09T17:00Z']],
    ['1 12:0, 1 13:0 from 2026-03-09, 1 12:0 from 2026-03-30'],
  ],
])('names lesson times on the clock of the device: %s', (_cas, dates, attendu) => {
  const cours = dates
    .map((date) => [date].flat())
    .map(([course_date, original_date = null]) => ({
      course_date: course_date!,
      original_date,
    }));
  const lus = sessions
    .creneauxDes(cours)
    .map((heures) =>
      heures.map(({ dow, hour, minute, jour }, i) => `${dow} ${hour}:${minute}${i ? ` from ${jour}` : ''}`),
    );
  expect(lus.map((heures) => heures.join(', '))).toEqual(attendu);
});

it('could not be read is another answer than none', async () => {
  const adulte = await device.signIn('adulte@nuvrel.test');
  await device.breakDown('.');
  await expect(sessions.fetchStudentSessions(adulte)).rejects.toThrow('unavailable');
});
