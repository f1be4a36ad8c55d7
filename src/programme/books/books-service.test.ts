/*
 * Runs the book service against a test backend: how a book's kind is told, what giving a test
 * creates, and how the lists are read. The calls go through the service as a signed-in user, while
 * the results of giving are counted with SQL straight in the database. The page and the service
 * module are set once in `beforeAll` and shared by all cases, so a case that breaks a route or
 * replaces `fetch` affects the same page that the others use.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { person, type Name } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
let books: typeof import('./books-service');

beforeAll(async () => {
  page = await openTestPage();
  // Imported here and not at the top, so that the module is first loaded once the test page is
  // open.
  books = await import('./books-service');
});
afterAll(() => page.backend.close());

/**
 * Reads and writes the tables without the REST routes, so the counts below still work while a case
 * has one of those routes failing.
 */
const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));

// A known kind wins over the category. Null, empty or undefined kinds fall back on the category,
// where "exam" matches inside a longer word and in capitals, and where two Arabic words count as
// well; with no category either, the book is a manual.
it.each([
  ['test', null, 'test'],
  ['manual', 'Examens', 'manual'],
  [null, 'Examens de niveau', 'test'],
  [null, 'EXAMEN', 'test'],
  ['', 'امتحان المستوى', 'test'],
  [null, 'اختبار', 'test'],
  [null, 'Langue arabe', 'manual'],
  [undefined, undefined, 'manual'],
])('kind %s with category %s: a %s', (kind, category, attendu) => {
  expect(books.bookKind({ kind, category })).toBe(attendu);
});

describe('a test given to a student', () => {
  let livre: string;
  // Each case gets a book of its own. The queries below filter by its id, so their counts start at
  // zero whatever earlier cases have left behind.
  beforeEach(async () => {
    await page.signIn('prof@nuvrel.test');
    [{ id: livre }] = (await sql<{ id: string }>(
      `insert into books (title, category, kind) values ('Test de lecture', 'Tajwîd', 'test') returning id`,
    )) as [{ id: string }];
  });

  const donner = (eleve: Name, options?: { openTestLoop: boolean }) =>
    books.assignBookToStudent(livre, person(eleve), person('ahmad'), options);
  const examens = () =>
    sql('select student_id, teacher_id, created_by, kind, subject from book_homeworks where book_id = $1', livre);
  // Notices have no book column in this query; they are found by their link, which has to match
  // the one that the service builds from `/my-exams` and the book id.
  const avis = () => sql('select user_id, title from notifications where link = $1', `/my-exams?focus=${livre}`);
  const dons = () => sql('select student_id from book_assignments where book_id = $1', livre);

  it('becomes one exam with one notice, however often it is given', async () => {
    expect(await donner('omar')).toEqual({ success: true });
    // Omar learns in a group: his copy reaches its teacher.
    const examen = { student_id: person('omar'), teacher_id: person('ahmad'), created_by: person('ahmad') };
    expect(await examens()).toEqual([{ ...examen, kind: 'examen', subject: 'Tajwîd' }]);
    // Marks the row as read so that the second gift can be seen to leave it alone: the upsert
    // ignores duplicates, and the last expectation finds the mark still true.
    await sql('update book_assignments set is_read = true where book_id = $1', livre);
    expect(await donner('omar')).toEqual({ success: true });
    expect(await examens()).toHaveLength(1);
    const annonce = { user_id: person('omar'), title: '📝 Nouveau test à faire' };
    // The notice is waited for, since the gift may be answered before it has been written.
    await vi.waitFor(async () => expect(await avis()).toEqual([annonce]));
    expect(await sql('select is_read from book_assignments where book_id = $1', livre)).toEqual([{ is_read: true }]);
  });

  it('also when every answer gets lost', async () => {
    // The prefix covers the writes to both `book_assignments` and `book_homeworks`. The rows
    // arrive but their answers don't, so success has to come from looking for the row afterwards
    // and not from the write itself.
    await page.loseAnswers('POST /rest/v1/book_');
    expect(await donner('rayan')).toEqual({ success: true });
    expect([await dons(), await examens()].map((lignes) => lignes.length)).toEqual([1, 1]);
    await vi.waitFor(async () => expect(await avis()).toHaveLength(1));
  });

  // These are the three reads that stand between the gift and the exam: the given book with its
  // kind, an exam that may exist already, and the student's sessions. Whichever fails, the gift is
  // already written and the exam is not, hence the counts 1, 0, 0.
  it.each(['GET /rest/v1/book_assignments', 'GET /rest/v1/book_homeworks', 'GET /rest/v1/sessions'])(
    'makes no exam while %s fails, and the next time it does',
    async (lecture) => {
      await page.breakDown(lecture);
      expect(await donner('adam')).toMatchObject({ success: false, code: 'unavailable' });
      expect([await dons(), await examens(), await avis()].map((lignes) => lignes.length)).toEqual([1, 0, 0]);
      await page.signIn('prof@nuvrel.test');
      // Giving the same book again is the way to repair it: the assignment stays one row, and the
      // exam and its notice are made now.
      await donner('adam');
      expect(await examens()).toHaveLength(1);
      await vi.waitFor(async () => expect(await avis()).toHaveLength(1));
    },
  );

  it('makes none when only the book was to be given, and gives none without network', async () => {
    await donner('adam', { openTestLoop: false });
    expect([await dons(), await examens()].map((lignes) => lignes.length)).toEqual([1, 0]);
    await page.breakDown('POST /rest/v1/book_assignments');
    expect(await donner('sarah')).toMatchObject({ success: false });
    // The one row is still Adam's from the first gift; Sarah's was refused.
    expect(await dons()).toHaveLength(1);
  });
});

describe('the books', () => {
  it('of a student, the latest first, with the own mark', async () => {
    const eleve = await page.signIn('eleve@nuvrel.test');
    const siens = await books.fetchStudentBooks(eleve);
    const regles = siens.find(({ title }) => title.endsWith('les règles'))!;
    expect(regles).toMatchObject({ kind: 'manual', level: 'niveau_2', isRead: false, readAt: null });
    expect(await books.markBookAsRead(regles.assignmentId, true)).toMatchObject({ success: true });
    // Read again through the service, which also shows that marking has dropped any cached list
    // that would still say unread.
    const relue = (await books.fetchStudentBooks(eleve)).find(({ id }) => id === regles.id);
    expect(relue).toMatchObject({ isRead: true, readAt: expect.any(String) });
    await page.breakDown('GET /rest/v1/book_assignments');
    // A failed read has to reject; an empty list would look like a student without books.
    await expect(books.fetchStudentBooks(eleve)).rejects.toThrow('unavailable');
  });

  it('of the catalogue, also from a backend that knows less of them', async () => {
    await page.signIn('prof2@nuvrel.test');
    const entier = await books.fetchAllBooks();
    const examen = entier.find(({ title }) => title === 'Niveau 2 — Première moitié');
    expect(examen).toMatchObject({ kind: 'test', level: 'niveau_2', assignedStudentIds: [person('adam')] });

    // Kept before the stub replaces it, so that requests that don't concern the column still reach
    // the test backend.
    const reseau = globalThis.fetch;
    // Any request whose address contains "level" gets the error of a missing column. That hits the
    // first select of the catalogue, which names the newer columns, and lets the second one
    // through, which leaves them out.
    vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) =>
      /level/.test(String(appel[0]))
        ? Response.json({ code: '42703', message: 'column books.level does not exist' }, { status: 400 })
        : reseau(...appel),
    );
    await page.signIn('prof2@nuvrel.test');
    const ancien = (await books.fetchAllBooks()).find(({ id }) => id === examen!.id);
    // The fields that were not asked for become null and the kind is told by the category alone,
    // but the student count stays 1 because assignments are read by a separate query.
    expect(ancien).toMatchObject({ kind: 'manual', level: null, pageCount: null, assignedCount: 1 });
    page.reconnect();
  });
});
