/*
 * Follows an exam from the student's hand-in to the teacher's mark and back, against one test
 * backend opened for the whole run. The database is first set so that the lesson or its session
 * belongs to the teacher, the student hands in, and the assignment is set again before the teacher
 * answers. Each sign-in changes who makes the calls after it, so the steps cannot be reordered.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
beforeAll(async () => {
  page = await openTestPage();
});
afterAll(() => page.backend.close());

/**
 * Values bind in order to $1, $2 and so on.
 */
const sql = <T>(text: string, ...values: unknown[]) => page.backend.db.full((tx) => tx.query<T>(text, values));
const [ADAM, YAHYA, AHMAD] = [person('adam'), person('yahya'), person('ahmad')];
const LESSON = lessonId('coran-adam', '0/-1');
const lessonBy = (teacher: string | null) => sql('update courses set teacher_id = $1 where id = $2', teacher, LESSON);
/**
 * The lesson's own teacher is cleared first, so that the session's teacher is the one left to
 * count. This also undoes what the first case wrote to the same lesson, as both cases share the
 * database.
 */
const sessionBy = async (teacher: string) => {
  await lessonBy(null);
  await sql(
    'update sessions set teacher_id = $1 where id = (select session_id from courses where id = $2)',
    teacher,
    LESSON,
  );
};

it.each([
  ['replaced a colleague in one lesson', () => lessonBy(YAHYA), () => lessonBy(YAHYA)],
  ['has given the session to a colleague since', () => sessionBy(YAHYA), () => sessionBy(AHMAD)],
])('a teacher who %s returns the exam handed in there, with its mark', async (title, before, since) => {
  // Imported inside the test, these modules load after beforeAll has opened the page; static
  // imports would be evaluated before it.
  const { createStudentHomework, submitHomework } = await import('../records/homework-service');
  const { fetchStudentCorrectedExams } = await import('../records/corrected-exams');
  const { fetchStudentEvaluations } = await import('../../programme/grades/evaluations-service');
  const { teacherReviewSubmission } = await import('./homework-review-service');
  const { fetchExamsToSend, sendCorrectedExam } = await import('../papers/corrected-exams-service');
  const { askSite } = await import('../../core/client/ask-site');
  const done = { success: true };

  await before();
  await page.signIn('eleve@nuvrel.test');
  const at = new Date().toISOString();
  // The fresh id and the case's title tell this homework from the other case's, which has the same
  // student, lesson and mark.
  const homework = { id: crypto.randomUUID(), title, teacherId: YAHYA, courseId: LESSON };
  const exam = { ...homework, studentId: ADAM, subject: 'Coran', courseAt: at, kind: 'examen' } as const;
  expect(await createStudentHomework(exam)).toEqual(done);
  expect(await submitHomework({ homework, studentId: ADAM, pages: [], at })).toEqual(done);
  // In the second case the session now belongs to AHMAD, while the homework still names YAHYA as
  // its teacher.
  await since();

  await page.signIn('prof.nuit@nuvrel.test');
  // If the exam is not listed, `received` is undefined in spite of the assertion, and the next
  // expectation fails.
  const received = (await fetchExamsToSend(YAHYA)).find(({ homeworkId }) => homeworkId === homework.id)!;
  expect(received).toMatchObject({ studentName: 'Adam Benali' });
  const review = { ...received, teacherId: YAHYA, note: '', score: 17, seenReviewedAt: null, pages: [] };
  expect(await teacherReviewSubmission(review)).toMatchObject(done);
  // The teacher must be allowed to upload for this student, although the exam below goes back
  // without photos.
  expect(await askSite('POST', '/api/corrections/upload', { studentId: ADAM })).toMatchObject({ ok: true });
  const id = crypto.randomUUID();
  const teacher = { id: YAHYA, name: 'Yahya' };
  expect(await sendCorrectedExam({ ...received, id, at, teacher, photoUrls: [], teacherNote: null })).toEqual(done);

  await page.signIn('eleve@nuvrel.test');
  expect(await fetchStudentCorrectedExams(ADAM)).toContainEqual(expect.objectContaining({ id, title }));
  expect(await fetchStudentEvaluations(ADAM)).toContainEqual(
    expect.objectContaining({ comment: `Test : ${title}`, writtenScore: 17, teacherName: 'Yahya Saleh' }),
  );
  // The notifications may be written after the calls have resolved, so the query is repeated until
  // both links, the exam's and the homework's, give two rows.
  await vi.waitFor(async () => {
    const told = `select link from notifications where user_id = $1 and link = any($2)`;
    const links = [`/my-exams?focus=${id}`, `/my-homework?focus=${homework.id}`];
    expect(await sql(told, ADAM, links)).toHaveLength(2);
  });
});
