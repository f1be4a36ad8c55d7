import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person, type Name } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
let history: typeof import('./tracking-history-service');

beforeAll(async () => {
  page = await openTestPage();
  history = await import('./tracking-history-service');
});
afterAll(() => page.backend.close());
beforeEach(async () => {
  await page.signIn('prof@nuvrel.test');
});

const sql = (texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query(texte, valeurs));

it('what was read stays when a lesson is added and the records can’t be read', async () => {
  const id = await page.signIn('eleve@nuvrel.test');
  const known = await history.fetchStudentTrackings(id);
  expect(known.length).toBeGreaterThan(0);
  await sql(
    "insert into courses (session_id, course_date, duration_min, status) select session_id, now() + interval '50 days', 60, 'scheduled' from courses where id = $1",
    known[0]!.courseId,
  );
  await page.loseAnswers('GET /rest/v1/daily_tracking');
  expect(await history.fetchStudentTrackings(id)).toEqual(known);
  page.cut();
  expect(await history.fetchStudentTrackings(id)).toEqual(known);
  page.reconnect();
});

it("a student's list has the own records and the class's, never a classmate's, and fails when it can't be read", async () => {
  await sql('truncate daily_tracking cascade');
  for (const eleve of ['omar', 'sarah', null] as const) {
    await sql(
      `insert into daily_tracking (course_id, student_id, data, created_by) values ($1, $2, '{}', $3)`,
      lessonId('tajwid-groupe', '0/0'),
      eleve && person(eleve),
      person('ahmad'),
    );
  }
  const id = await page.signIn('adulte@nuvrel.test');
  const { lignes } = await history.loadTrackingList(id);
  expect(lignes.map(({ suivi, cours }) => [suivi.studentId, cours?.subject])).toEqual(
    expect.arrayContaining([
      [id, 'Tajwîd'],
      [null, 'Tajwîd'],
    ]),
  );
  expect(lignes).toHaveLength(2);
  const { markTrackingRead } = await import('./tracking-service');
  expect(await markTrackingRead(lignes[0]!.suivi.id)).toMatchObject({ success: true });
  await page.breakDown('GET /rest/v1/daily_tracking');
  await expect(history.fetchStudentTrackings(person('sarah'))).rejects.toThrow();
});

it('who joins a student in the lessons has no part in what was written before, for their teacher either', async () => {
  await sql('truncate daily_tracking cascade');
  await sql(
    `insert into daily_tracking (course_id, data, created_by) values ($1, '{}', $2)`,
    lessonId('arabe-omar', '0/-1'),
    person('ahmad'),
  );
  await sql('insert into session_students values ($1, $2)', sessionId('arabe-omar'), person('youssef'));
  const lus = async (...noms: Name[]) =>
    (await Promise.all(noms.map((nom) => history.fetchStudentTrackings(person(nom))))).map(({ length }) => length);
  expect(await lus('omar', 'youssef')).toEqual([1, 0]);
  await page.signIn('parent.eleve@nuvrel.test');
  expect(await lus('youssef')).toEqual([0]);
  // Nor if a new student pays for both.
  const idris = await page.signIn('nouveau@nuvrel.test');
  await sql('insert into session_students values ($1, $2)', sessionId('arabe-omar'), idris);
  await sql('update sessions set payer_student_id = $2 where id = $1', sessionId('arabe-omar'), idris);
  expect(await lus('idris')).toEqual([0]);
  // Nor once the first student has left.
  await page.signIn('parent.eleve@nuvrel.test');
  await sql('update sessions set student_id = $2 where id = $1', sessionId('arabe-omar'), person('youssef'));
  expect(await lus('youssef')).toEqual([0]);
  await page.signIn('admin@nuvrel.test');
  expect(await lus('omar', 'youssef')).toEqual([1, 0]);
});

it('who leaves a group keeps what was written of the lessons there, for a new teacher too', async () => {
  await sql(
    `insert into daily_tracking (course_id, student_id, data, created_by) values ($1, $2, '{}', $3)`,
    lessonId('tajwid-groupe', '0/-1'),
    person('youssef'),
    person('ahmad'),
  );
  const id = await page.signIn('parent.eleve@nuvrel.test');
  const lus = async () => (await history.loadTrackingList(id)).lignes.map(({ cours }) => cours?.subject);
  expect(await lus()).toEqual(['Tajwîd']);
  await sql('delete from session_students where student_id = $1', id);
  expect(await lus()).toEqual(['Tajwîd']);

  await sql('update sessions set teacher_id = $2 where student_id = $1', id, person('yahya'));
  await page.signIn('prof.nuit@nuvrel.test');
  expect((await history.fetchStudentTrackings(id)).map(({ studentId }) => studentId)).toContain(id);
});
