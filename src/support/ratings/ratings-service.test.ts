/*
 * Runs the rating services against a test backend, signed in as one student. The tests share that
 * page, and the services are loaded in `beforeAll` once it is open; the `typeof import` types
 * above load nothing at run time.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';
import { coursANoter } from './rating-window';

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./course-rating-service');
let mesAvis: typeof import('./my-ratings-service').fetchMyRatings;
let studentId: string;

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./course-rating-service');
  mesAvis = (await import('./my-ratings-service')).fetchMyRatings;
  studentId = await page.signIn('abonnee@nuvrel.test');
});
afterAll(() => page.backend.close());

/**
 * Joins the two halves as a screen would: what was read, then what may still be rated.
 */
const aNoter = async () => {
  const { cours, notes } = await mesAvis(studentId);
  return coursANoter(cours, notes, Date.now()).map((un) => un.cours);
};

it('offers each lesson until it is rated, but for those that the office took back', async () => {
  const restent = await aNoter();
  const ids = restent.map(({ id }) => id);
  expect(ids).toContain(lessonId('lecture-ines', '0/-1'));
  expect(ids).not.toContain(lessonId('sira-ines', '0/-1'));

  // The last one is the least urgent, so once it is rated the remaining list must be the same
  // without its end.
  const { id: courseId, teacherId, ref } = restent.at(-1)!;
  expect(ref).toBe('NVR-1144');
  const avis = { courseId, teacherId, studentId, punctuality: 4, pedagogy: 4, patience: 5, connection: 4 };
  await page.loseAnswers('POST /rest/v1/course_ratings', 1);
  expect(await service.rateCourse({ ...avis, id: crypto.randomUUID(), comment: ' Bravo ' })).toMatchObject({
    success: true,
  });
  // From another phone.
  expect(await service.rateCourse({ ...avis, id: crypto.randomUUID() })).toMatchObject({ code: 'duplicate' });
  // Exactly one rating may remain for the lesson, with its comment trimmed: the second attempt,
  // under another id, must neither add a row nor replace the first.
  const { donnes } = await mesAvis(studentId);
  expect(donnes.filter((un) => un.courseId === courseId)).toMatchObject([{ comment: 'Bravo', cours: { ref } }]);
  expect((await aNoter()).map(({ id }) => id)).toEqual(ids.slice(0, -1));
});

// A partial result will not do: without the full picture, a lesson could be offered wrongly.
it.each(['course_ratings', 'avis_annules'])('fails when %s could not be read', async (table) => {
  await page.signIn('abonnee@nuvrel.test');
  await page.breakDown(`GET /rest/v1/${table}`);
  await expect(mesAvis(studentId)).rejects.toThrow();
});
