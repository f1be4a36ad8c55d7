/*
 * Runs the report service against a test backend and then looks into its tables and sent notices,
 * since a result alone does not show what was stored or told. The tests share one database and run
 * in order, so some first delete the reports that earlier ones left. Network faults are played by
 * replacing `fetch`. Two further cases cover the refusals of `rateCourse` and whose page a
 * parent's report appears on.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

const FINI = lessonId('arabe-binome', '2/0');
const A_VENIR = lessonId('arabe-binome', '0/0');
const ANCIEN = lessonId('coran-adam', '0/-1');
const ANNULE = lessonId('arabe-binome', '1/-2');

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./course-report-service');
let studentId: string;

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./course-report-service');
  studentId = await page.signIn('eleve@nuvrel.test');
});
afterAll(() => page.backend.close());

/**
 * A fresh id plays another phone; using one again plays a further try of the same report.
 */
const id = () => crypto.randomUUID();
/**
 * Reads the table directly, past the service; the order by type keeps comparisons steady.
 */
const lire = (courseId: string) =>
  page.backend.db.full((tx) =>
    tx.query(`select type, late_minutes, comment, status from course_reports where course_id = $1 order by type`, [
      courseId,
    ]),
  );
const avisAuBureau = () =>
  page.backend.sent.filter(({ kind }) => kind === 'notice').map(({ data }) => (data as { details: string }).details);

// The last id belongs to no lesson: the service then has no date to go by and answers as for a
// closed window.
it.each([
  ['to come', A_VENIR, 'Trop tôt'],
  ['of last week', ANCIEN, 'Le délai de signalement'],
  ['cancelled', ANNULE, 'annulé ou reporté'],
  ['deleted', '00000000-0000-4000-8000-000000000000', 'Le délai de signalement'],
])('refuses a lesson %s, and stores nothing', async (_cas, courseId, mots) => {
  const resultat = await service.createCourseReport({ id: id(), courseId, studentId, type: 'teacher_absent' });
  expect(resultat).toMatchObject({ success: false, error: expect.stringContaining(mots) });
  expect(await lire(courseId)).toEqual([]);
});

it('tells the office once of each report, also when the answer was lost, and not again of a dismissed one', async () => {
  const retard = { id: id(), courseId: FINI, studentId, type: 'teacher_late' } as const;
  // Taken before the stub is set, which would otherwise call itself.
  const reseau = globalThis.fetch;
  vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
    const reponse = await reseau(...appel);
    // Thrown after the real request was answered, so the row is stored while the service sees a
    // network error. Other requests get through.
    if (appel[1]?.method === 'POST' && String(appel[0]).includes('course_reports'))
      throw new TypeError('Failed to fetch');
    return reponse;
  });
  const comment = 'a'.repeat(100);
  expect(await service.createCourseReport({ ...retard, lateMinutes: 20, comment })).toMatchObject({ success: true });
  page.reconnect();
  // The notice carries the first 80 characters of the comment; the row keeps all 100.
  const avis = [`Retard professeur (20 min) – ${'a'.repeat(80)}`];
  // The notice may arrive after the result, hence the wait. Comparing the whole list also shows
  // that it was sent once.
  await vi.waitFor(() => expect(avisAuBureau()).toEqual(avis));

  // Another phone of the family says less of it; this one corrects itself.
  expect(await service.createCourseReport({ ...retard, id: id(), lateMinutes: 5 })).toMatchObject({
    code: 'duplicate',
  });
  expect(await lire(FINI)).toEqual([{ type: 'teacher_late', late_minutes: 20, comment, status: 'pending' }]);
  // The same id as the first try, so the row is updated. The comment is left out this time and
  // becomes null: a correction replaces both fields.
  expect(await service.createCourseReport({ ...retard, lateMinutes: 30 })).toMatchObject({ success: true });
  expect(await lire(FINI)).toEqual([{ type: 'teacher_late', late_minutes: 30, comment: null, status: 'pending' }]);
  await service.createCourseReport({ ...retard, id: id(), type: 'teacher_absent' });
  avis.push('Absence professeur');
  // Two notices in all: the correction to 30 minutes added none.
  await vi.waitFor(() => expect(avisAuBureau()).toEqual(avis));

  await page.backend.db.full((tx) => tx.query(`update course_reports set status = 'dismissed'`));
  // A dismissed report still holds its place for this lesson and reason.
  expect(await service.createCourseReport({ ...retard, id: id() })).toMatchObject({ code: 'duplicate' });
});

it('goes on with a report whose first try got no answer at all', async () => {
  // Without this, the absence stored by the test before would make the report a duplicate.
  await page.backend.db.full((tx) => tx.query('delete from course_reports where course_id = $1', [FINI]));
  const absent = { id: id(), courseId: FINI, studentId, type: 'teacher_absent' } as const;
  const deja = avisAuBureau().length;
  const reseau = globalThis.fetch;
  let coupe = false;
  vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
    if (coupe) throw new TypeError('Failed to fetch');
    const reponse = await reseau(...appel);
    // Set once the POST has been answered: the row exists, but from here on each request fails, so
    // the service cannot look whether it does.
    coupe = appel[1]?.method === 'POST' && String(appel[0]).includes('course_reports');
    if (coupe) throw new TypeError('Failed to fetch');
    return reponse;
  });
  expect(await service.createCourseReport(absent)).toMatchObject({ success: false });
  page.reconnect();
  // The row is stored, yet the office has not been told; the next try has to make up for that.
  expect(avisAuBureau()).toHaveLength(deja);
  // Finds its own id in the table and takes the path of a correction, which sends the notice
  // without adding a row.
  expect(await service.createCourseReport(absent)).toMatchObject({ success: true });
  await vi.waitFor(() => expect(avisAuBureau()).toHaveLength(deja + 1));
  expect(await lire(FINI)).toHaveLength(1);
});

it.each([
  ['that has not been given', 'scheduled', 1, 'lesson_not_done'],
  ['after a week', 'done', 7, 'rating_over'],
  ['a second time', 'done', 6, 'duplicate'],
])('rates no lesson %s, and says why in a code', async (_cas, status, jours, code) => {
  const { rateCourse } = await import('../ratings/course-rating-service');
  // Moves the lesson to the wanted age and status, and returns the teacher that the rating has to
  // name. At 7 days the time is over; at 6 a first rating still passes.
  const [cours] = await page.backend.db.full((tx) =>
    tx.query<{ teacher_id: string }>(
      `update courses c set status = $2, course_date = now() - $3 * interval '1 day' from sessions s
       where c.id = $1 and s.id = session_id returning s.teacher_id`,
      [ANCIEN, status, jours],
    ),
  );
  const notes = { punctuality: 5, pedagogy: 5, patience: 5, connection: 5 };
  const noter = () => rateCourse({ ...notes, id: id(), courseId: ANCIEN, studentId, teacherId: cours!.teacher_id });
  // The first rating must succeed, or the second could be refused for another reason.
  if (code === 'duplicate') expect(await noter()).toMatchObject({ success: true });
  expect(await noter()).toMatchObject({ success: false, code });
});

it('a report by the parent who pays for a pair stands on the page of each child in it, and on no other', async () => {
  await page.backend.db.full((tx) => tx.query('delete from course_reports'));
  const parent = await page.signIn('parent@nuvrel.test');
  const sql = `update sessions set payer_student_id = $1 where id = (select session_id from courses where id = $2)`;
  // Makes the signed-in parent the payer of the session, so the report is in the parent's name and
  // not in a child's.
  await page.backend.db.full((tx) => tx.query(sql, [parent, FINI]));
  const retard = { id: id(), courseId: FINI, studentId: parent, type: 'teacher_late' } as const;
  expect(await service.createCourseReport(retard)).toMatchObject({ success: true });
  const vus = [];
  for (const eleve of ['adam', 'lina', 'ilyes'] as const) {
    // The parent's reports are fetched for each child, then kept only if the lesson's session is
    // among that child's. The third child is not in it and gets an empty list.
    vus.push((await service.fetchStudentTeacherReports(person(eleve))).map((vu) => vu.subject));
  }
  expect(vus).toEqual([['Langue arabe'], ['Langue arabe'], []]);
});
