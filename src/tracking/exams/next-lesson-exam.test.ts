/*
 * Runs the planning of exams and the giving of books against a demo backend, then reads the rows
 * and notices that result. One page and one backend serve the whole run, with the same teacher
 * signed in again before each test. Rows stay between tests unless something else removes them, so
 * requests get fresh ids and start times. Small helpers build a request, fetch its planned row and
 * wait for the last notice. Some tests break a request or lose its answer to see what is still
 * planned.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { demoId } from '../../../backend/demo/rows';
import { openTestPage } from '../../../testing/test-page';
import type { NextCourseExam } from './next-lesson-exam';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * The `import type` above leaves nothing at run time; the functions themselves come from the
 * import in `beforeAll`, once the page is open.
 */
let exams: typeof import('./next-lesson-exam');

beforeAll(async () => {
  page = await openTestPage();
  exams = await import('./next-lesson-exam');
});
afterAll(() => page.backend.close());
beforeEach(async () => {
  await page.signIn('prof2@nuvrel.test');
});

/**
 * Values go in through `$1`, `$2`, not into the text. `T` is taken on trust: nothing checks that
 * the rows have that shape.
 */
const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));
const [LINA, MARIAM] = [person('lina'), person('mariam')];
/**
 * Oldest first, so `at(-1)` is the latest. Links that don't begin with `/fr/`, such as a parent's
 * dashboard link, are left out and need a query of their own.
 */
const avisDe = (qui: string) =>
  sql<{ title: string; body: string; link: string }>(
    `select title, body, link from notifications where user_id = $1 and link like '/fr/%' order by created_at`,
    qui,
  );
/**
 * Tries again until the latest notice fits, as it may arrive after the call has returned.
 * `attendu` need name only the fields that matter.
 */
const dernierAvis = (qui: string, attendu: object) =>
  vi.waitFor(async () => expect((await avisDe(qui)).at(-1)).toMatchObject(attendu));

/**
 * Each call makes a new id, so a second try of the same exam must pass the same object again.
 * `plus` is spread last and wins over the defaults.
 */
const examen = (plus: Partial<NextCourseExam> = {}): NextCourseExam => ({
  id: crypto.randomUUID(),
  studentId: LINA,
  teacherId: MARIAM,
  courseId: lessonId('arabe-binome', '1/0'),
  courseAt: new Date().toISOString(),
  since: new Date().toISOString(),
  subject: 'Langue arabe',
  level: '2',
  ...plus,
});
/**
 * Undefined when no row has this id, which is how the tests see that nothing was planned.
 */
const prevu = async ({ id }: NextCourseExam) =>
  (
    await sql('select title, instructions, book_id, exam_level, exam_part, kind from book_homeworks where id = $1', id)
  )[0];

it('plans an exam with the paper of its level, which lies among the student’s books', async () => {
  // The session's last lesson was reopened, and nobody knows the next one yet.
  const voulu = examen({ courseAt: new Date(Date.now() - 9 * 86_400_000).toISOString() });
  // Asked for first to learn which paper to expect; the planning below then asks for the same
  // level itself.
  const sujet = await exams.assignExamForLevel(LINA, 2);
  expect(await exams.scheduleNextCourseExam(voulu)).toEqual({ success: true, assignedBookTitle: sujet!.title });
  expect(await prevu(voulu)).toMatchObject({
    title: 'Examen — Niveau 2',
    instructions: `Préparez « ${sujet!.title} » pour votre prochain cours. Le document est dans vos manuels.`,
    book_id: sujet!.id,
    exam_level: '2',
    kind: 'examen',
  });
  // The paper was asked for twice, here and by the planning, yet a single assignment is expected.
  const dons = await sql(
    'select assigned_by from book_assignments where book_id = $1 and student_id = $2',
    sujet!.id,
    LINA,
  );
  expect(dons).toEqual([{ assigned_by: MARIAM }]);
  await dernierAvis(LINA, {
    title: 'Examen prévu au prochain cours',
    body: expect.stringContaining('examen de niveau (Niveau 2). Rendez-vous'),
    link: `/fr/my-exams?focus=${sujet!.id}`,
  });
  // She can't sign in: her mother hears of it too.
  const vers = encodeURIComponent(`/my-exams?focus=${sujet!.id}`);
  // The inner address is encoded so that its own `?` and `=` stay within the one parameter `vers`.
  const aSaMere = await sql(
    'select title from notifications where user_id = $1 and link = $2',
    person('nadia'),
    `/parent-dashboard?enfant=${LINA}&vers=${vers}`,
  );
  expect(aSaMere).toEqual([{ title: 'Examen prévu au prochain cours' }]);
});

// The last column is the request that is made to fail, empty for none. The first two rows go by
// the level; the third has a `bookId`, so the catalogue's function is passed over and the
// assignment itself fails.
it.each<[string, Partial<NextCourseExam>, string]>([
  ['the catalogue has none', { level: '-1' }, ''],
  ['the function fails', { level: '-1' }, 'rpc_assign'],
  ['the chosen one can’t be given', { level: -1, bookId: demoId('regles-2') }, 'POST /rest/v1/book_assignments'],
])('plans an exam without a paper and tells the office when %s', async (_cas, plus, panne) => {
  if (panne) await page.breakDown(panne);
  const voulu = examen(plus);
  expect(await exams.scheduleNextCourseExam(voulu)).toEqual({ success: true, assignedBookTitle: null });
  expect(await prevu(voulu)).toMatchObject({
    title: 'Examen — Tamhidi B',
    instructions: 'Préparez cet examen pour votre prochain cours.',
    book_id: null,
  });
  // The level reads differently here and in the title: the notice goes through `libelleExamen` and
  // `messageExamenPrevu`, the title through `programLevelLabel`.
  await dernierAvis(LINA, { body: expect.stringContaining('(Tamhidi Ba — Examen du niveau)') });
  await dernierAvis(person('bilal'), { title: "Sujet d'examen manquant", link: '/fr/books' });
});

// Both tries share one id. The first stops at the paper, before any row is written. In the second
// the row is written and only its answer is lost, which must still count as success.
it('plans nothing without network, and once after an answer that got lost', async () => {
  const voulu = examen();
  await page.loseAnswers('rpc_assign');
  expect(await exams.scheduleNextCourseExam(voulu)).toMatchObject({ code: 'no_answer' });
  expect(await prevu(voulu)).toBeUndefined();
  await page.signIn('prof2@nuvrel.test');
  await page.loseAnswers('POST /rest/v1/book_homeworks');
  expect(await exams.scheduleNextCourseExam(voulu)).toMatchObject({ success: true });
  expect(await prevu(voulu)).toBeDefined();
});

// The first case has a valid level, so the refusal comes from the backend. The other two end
// before any request: an empty level is made NaN on purpose, since `Number('')` would be 0, a
// number like any other.
it.each([
  ['of a student of somebody else', person('omar'), 2],
  ['of no level', LINA, ''],
  ['of a free text', LINA, 'avancé'],
])('gives no paper %s', async (_cas, eleve, niveau) => {
  expect(await exams.assignExamForLevel(eleve, niveau)).toBeNull();
});

it('takes a test of no level where the level has none', async () => {
  // This book has no level, so it can stand in for level 11, while level 2 still gets its own
  // paper. The row isn't taken out again here.
  const [test] = await sql<{ id: string }>(
    `insert into books (title, kind) values ('Test général', 'test') returning id`,
  );
  expect(await exams.assignExamForLevel(LINA, 11)).toEqual({ id: test!.id, title: 'Test général', generic: true });
  expect(await exams.assignExamForLevel(LINA, 2)).toMatchObject({ generic: false });
});

it('plans once what the record and another phone ask for too, though each part by itself', async () => {
  // A start of just now leaves out the exams that earlier tests planned for the same lesson and
  // level.
  const since = new Date().toISOString();
  const [premiere, seconde] = (['first_half', 'second_half'] as const).map((examPart) =>
    examen({ since, examPart, bookId: demoId('regles-2') }),
  );
  const id = () => crypto.randomUUID();
  const demandes = [premiere!, seconde!, { ...premiere!, id: id() }, examen({ since }), examen({ since, level: '3' })];
  const prevus = [];
  // One after the other, since each request has to find the rows of those before it. All of them
  // report success, so only the row tells whether something was planned.
  for (const demande of demandes) {
    expect(await exams.scheduleNextCourseExam(demande)).toMatchObject({ success: true });
    prevus.push((await prevu(demande)) !== undefined);
  }
  // In order: the first half is new; the second half is another part; the first half again, under
  // a new id, is a repeat; an exam of the whole level finds the halves; level 3 has none yet.
  expect(prevus).toEqual([true, true, false, false, true]);
});

it('gives the next books, and names those that were given', async () => {
  const [livre, inconnu] = [demoId('regles-2'), crypto.randomUUID()];
  // The repeated, empty and null entries must drop out, which leaves one unknown book and one real
  // one. The unknown one comes first, to show that its failure doesn't stop the next.
  const bookIds = [inconnu, livre, livre, '', null];
  const donner = (ids: typeof bookIds) =>
    exams.assignNextCourseBooks({ studentId: LINA, teacherId: MARIAM, bookIds: ids });
  expect(await donner(bookIds)).toMatchObject({ assigned: 1, failed: [{ id: inconnu }] });
  const avis = await avisDe(LINA);
  expect(avis.at(-1)).toEqual({
    title: 'Nouveaux manuels',
    body: 'Votre professeur vous a attribué : Programme Nuvrel — Niveau 2, les règles.',
    link: `/fr/my-books?focus=${livre}`,
  });
  // Where no book could be given the student hears nothing, so the number of notices stays the
  // same.
  expect(await donner([inconnu])).toMatchObject({ assigned: 0 });
  expect(await avisDe(LINA)).toHaveLength(avis.length);
});
