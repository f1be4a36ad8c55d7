/*
 * Checks against a test backend which lessons older than the usual sixty days fetchPastLessons
 * still returns. The test inserts five courses, signs in as a teacher, reads, then cuts the page
 * and reads again. The page is shared through the variable below, so openTestPage must have
 * resolved before sql or the test uses it.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { trueNow } from '../../core/time/true-time';
import { nombreAConfirmer } from './validation-lists';

let page: Awaited<ReturnType<typeof openTestPage>>;
beforeAll(async () => {
  page = await openTestPage();
});
afterAll(() => page.backend.close());

const sql = (texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query(texte, valeurs));

it('a lesson that the office has reopened is there for who gave it, however old it is', async () => {
  const { fetchPastLessons } = await import('./past-lessons');
  // In order: three that must come back, one given to another teacher, and one whose reopening has
  // ended.
  const [sien, groupe, remplace, dUnAutre, ferme] = ['seul', 'groupe', 'remplacé', 'autre', 'fermé'].map((nom) =>
    lessonId('ancien', nom),
  );
  // Entries without a teacher key get a null teacher_id. An until of minus one hour puts the end
  // of the reopening in the past.
  await sql(
    `insert into courses (id, session_id, teacher_id, course_date, duration_min, validation_unlocked_until)
     select id::uuid, session::uuid, teacher::uuid, now() - interval '100 days', 60, now() + until::interval
     from jsonb_to_recordset($1) as l (id text, session text, teacher text, until text)`,
    JSON.stringify([
      { id: sien, session: sessionId('coran-adam'), until: '2 days' },
      { id: groupe, session: sessionId('tajwid-groupe'), until: '2 days' },
      { id: remplace, session: sessionId('coran-sarah'), teacher: person('ahmad'), until: '2 days' },
      { id: dUnAutre, session: sessionId('coran-adam'), teacher: person('mariam'), until: '2 days' },
      { id: ferme, session: sessionId('coran-rayan'), until: '-1 hour' },
    ]),
  );
  const prof = await page.signIn('prof@nuvrel.test');
  // Keeps what is older than 90 days: the rows above, at 100, pass, and recent demo lessons don't
  // disturb the count.
  const lire = async () =>
    (await fetchPastLessons(prof)).filter(({ date }) => Date.parse(date) < trueNow() - 90 * 86_400_000);
  const anciens = await lire();
  expect(anciens.map(({ id }) => id).sort()).toEqual([sien, groupe, remplace].sort());
  expect(nombreAConfirmer(anciens, trueNow())).toBe(3);
  expect(anciens.find(({ id }) => id === groupe)?.allStudentNames).toHaveLength(4);
  // From here on the read has to give the same lessons as before the cut.
  page.cut();
  expect(await lire()).toEqual(anciens);
});
