/*
 * Runs the boards service against a test backend, through the same calls that the screens make.
 * The tests share one board id, and the rows under it are cleared before each of them. Direct SQL
 * plays the part of another device or of odd data, while the results are mostly read back through
 * the service. Lost answers and broken requests are staged by the page, to show that a repeated
 * save or send does its work once.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { mergedSince } from '../../core/offline/since-filled-in';
import { boardText, courseBoardTitle } from './course-board';

const MARIAM = person('mariam');
/**
 * Fixed, so that a second save meets the row of the first and the clean-up finds what a test has
 * left.
 */
const ID = '00000000-0000-4000-8000-000000000117';
const mot = (ar: string, fr = '', note = '') => ({ ar, fr, note });

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./course-boards-service');
// The service is imported only once the page is open, since it brings the backend client with it.
// The `typeof import` above is a type and loads nothing.
beforeAll(async () => {
  page = await openTestPage();
  service = await import('./course-boards-service');
});
afterAll(() => page.backend.close());

const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));
const avis = () => sql<{ body: string }>('select body from notifications where link = $1', `/my-boards?focus=${ID}`);
const tableau = async () => (await service.fetchTeacherBoards(MARIAM)).find(({ id }) => id === ID);
/**
 * Without `was` all five fields are written. An author makes it an insert, no author an update of
 * the row that is there. The default holds a blank row, `mot(' ')`, so two of its three entries
 * are kept, and the title of one space is stored as null.
 */
const enregistrer = (entries = [mot('سوق', 'marché'), mot(' '), mot('', '', 'à revoir')], authorId?: string) =>
  service.saveCourseBoard({
    id: ID,
    authorId,
    studentId: person('adam'),
    courseDate: '2024-03-05',
    title: ' ',
    entries,
    notes: '',
  });
/**
 * These entries stand for what the screen shows. They count only when the board has no row yet.
 */
const envoyer = (entries = [mot('سوق', 'marché'), mot('', '', 'à revoir')]) =>
  service.sendCourseBoard({ id: ID, studentId: person('adam'), entries });

beforeEach(async () => {
  await page.signIn('prof2@nuvrel.test');
  await sql('delete from course_boards where id = $1', ID);
  await sql('delete from notifications where link = $1', `/my-boards?focus=${ID}`);
});

it('keeps a new board once, without its blank rows, though the answer is lost', async () => {
  await page.loseAnswers('POST /rest/v1/course_boards');
  expect(await enregistrer(undefined, MARIAM)).toEqual({ success: true });
  await page.signIn('prof2@nuvrel.test');
  expect(await enregistrer(undefined, MARIAM)).toEqual({ success: true });
  expect(await tableau()).toMatchObject({
    studentName: 'Adam Benali',
    courseDate: '2024-03-05',
    title: null,
    entries: [mot('سوق', 'marché'), mot('', '', 'à revoir')],
    sentAt: null,
  });
  // With the row gone and no author given, the save is an update that matches nothing, which has
  // to be reported as a failure.
  await sql('delete from course_boards where id = $1', ID);
  expect(await enregistrer()).toMatchObject({ success: false, error: 'Enregistrement impossible.' });
});

it('writes only what was changed, and nothing over what another device has changed', async () => {
  await enregistrer(undefined, MARIAM);
  const was = boardText((await tableau())!);
  // Another device adds notes after the form was filled in. The first save changes the entries
  // alone, so both changes last. The second also has notes of its own: '' has become 'téléphone'
  // here and 'tablette' there, so nothing is written and the stored board comes back as `now`.
  await sql(`update course_boards set notes = 'tablette' where id = $1`, ID);
  const mots = { ...was, id: ID, was, entries: [mot('خبز')] };
  expect(await service.saveCourseBoard(mots)).toEqual({ success: true });
  expect(await tableau()).toMatchObject({ notes: 'tablette', entries: [mot('خبز')] });
  const autre = { ...mots, notes: 'téléphone' };
  expect(await service.saveCourseBoard(autre)).toMatchObject({ code: 'changed', now: { notes: 'tablette' } });
  expect(await tableau()).toMatchObject({ notes: 'tablette' });
  expect(mergedSince(was, boardText(autre), boardText((await tableau())!))).toMatchObject({
    merged: { notes: 'téléphone', entries: [mot('خبز')] },
    clash: true,
  });
});

it('shows what can be read of an odd board, and all others', async () => {
  await enregistrer(undefined, MARIAM);
  // The null and the bare string are no objects and drop out. In the third, null becomes '' and
  // the number 3 becomes '3'.
  await sql(
    `update course_boards set entries = '[null, "mot", {"ar": null, "fr": "pain", "note": 3}]' where id = $1`,
    ID,
  );
  expect((await tableau())?.entries).toEqual([mot('', 'pain', '3')]);
});

it('keeps a draft that could not be sent, and tells nobody', async () => {
  await enregistrer(undefined, MARIAM);
  await page.breakDown('PATCH /rest/v1/course_boards');
  expect(await envoyer()).toMatchObject({ success: false });
  expect((await tableau())!.sentAt).toBeNull();
  expect(await avis()).toEqual([]);
});

it('sends a board once, though the answer is lost', async () => {
  // No row exists yet: two entries pass the check for emptiness, but the update finds nothing to
  // stamp. The empty list is refused before any write.
  expect(await envoyer()).toMatchObject({ error: 'Tableau introuvable.' });
  expect(await envoyer([])).toMatchObject({ error: 'Le tableau est vide : rien à envoyer.' });
  await enregistrer(undefined, MARIAM);

  await page.loseAnswers('PATCH /rest/v1/course_boards');
  expect(await envoyer()).toEqual({ success: true });
  await page.signIn('prof2@nuvrel.test');
  // The stored `sent_at` ends this second call early, so the one notice expected below remains the
  // only one.
  expect(await envoyer()).toEqual({ success: true });
  const { sentAt } = (await tableau())!;
  expect(sentAt).not.toBeNull();
  // A later save leaves `sent_at` alone, as it isn't among the columns that a form writes.
  await enregistrer([mot('خبز')]);
  expect(await tableau()).toMatchObject({ sentAt, entries: [mot('خبز')] });
  const body = "2 mots notés par votre professeur. Vous pouvez le consulter et l'imprimer.";
  // The notice may arrive after the send has returned, hence the wait.
  await vi.waitFor(async () => expect(await avis()).toEqual([{ body }]));
});

it('goes to the student and with the words that are stored, whatever the screen still shows', async () => {
  await enregistrer(undefined, MARIAM);
  await sql(`update course_boards set entries = '[]' where id = $1`, ID);
  expect(await envoyer()).toMatchObject({ error: 'Le tableau est vide : rien à envoyer.' });
  await enregistrer([mot('خبز')]);
  // This has to follow the save above, which writes adam as the student again. The screen's data
  // still names him, yet the notice must go to lina, with one word counted instead of two.
  await sql('update course_boards set student_id = $2 where id = $1', ID, person('lina'));
  expect(await envoyer()).toEqual({ success: true });
  const lus = () => sql('select user_id, body from notifications where link = $1', `/my-boards?focus=${ID}`);
  const body = "1 mot noté par votre professeur. Vous pouvez le consulter et l'imprimer.";
  await vi.waitFor(async () => expect(await lus()).toEqual([{ user_id: person('lina'), body }]));
});

it('is named after its title, else after the day of the lesson', () => {
  const titres = [
    { title: ' Au marché ', courseDate: '2024-03-05' },
    { title: ' ', courseDate: '2024-03-05' },
    { title: null, courseDate: null },
  ].map(courseBoardTitle);
  expect(titres).toEqual(['Au marché', 'Tableau du mardi 05 mars', 'Tableau du cours']);
});
