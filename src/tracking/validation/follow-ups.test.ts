/*
 * Runs what follows from a confirmed lesson against the demo backend: reading it from a record,
 * giving it, repeating what failed and resuming what an ended app has left. All tests share one
 * page and one database, so rows and kept follow-ups outlive the test that made them. Each test
 * that plans level 3 exams therefore deletes the teacher's exams and sets the lesson's status
 * itself. The module under test is imported once the page is open.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { demoId } from '../../../backend/demo/rows';
import { openTestPage } from '../../../testing/test-page';
import type { Course } from '../../core/lessons/course';
import type { Membre } from './validation-rules';

/**
 * Has just the fields that the follow-ups read. The cast hides the rest, so code that starts to
 * read another field gets undefined here without a type error.
 */
const COURS = { id: lessonId('arabe-omar', '0/0'), date: '2027-01-01T10:00:00Z', subject: 'Langue arabe' } as Course;
const eleve = (nom: 'omar' | 'rayan'): Membre => ({ id: person(nom), firstName: nom, lastName: '' });

let page: Awaited<ReturnType<typeof openTestPage>>;
let suites: typeof import('./follow-ups');
beforeAll(async () => {
  page = await openTestPage();
  suites = await import('./follow-ups');
});
afterAll(() => page.backend.close());

/**
 * Asks the database directly, so that what is checked doesn't pass through the client code under
 * test.
 */
const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));

// Each row gives a name, a record and the number of follow-ups for one student. Details count only
// while their box in `sections` is ticked. In the passed exam without books both book ids are
// undefined, and they have to be dropped for the count to stay 0.
it.each<[string, Record<string, unknown>, number]>([
  ['a structured record', { v: 2, kind: 'arabe' }, 0],
  ['an exam that was unticked again', { sections: {}, exam_next: { level: '2' } }, 0],
  ['an exam for the next lesson', { sections: { exam_next: true }, exam_next: { level: '2' } }, 1],
  ['a failed exam', { sections: { exam_done: true }, exam_done: { result: 'a_revoir', next_text_book_id: 'x' } }, 0],
  ['a passed one without books', { sections: { exam_done: true }, exam_done: { result: 'reussi' } }, 0],
  [
    'a passed one with books',
    { sections: { exam_done: true }, exam_done: { result: 'reussi', next_rules_book_id: 'x' } },
    1,
  ],
])('%s', (_cas, data, nombre) => {
  expect(suites.suitesDuSuivi(data, [eleve('omar')])).toHaveLength(nombre);
  // Without a student present nothing follows, whatever the record asks for.
  expect(suites.suitesDuSuivi(data, [])).toEqual([]);
});

it('plans an exam for the next lesson and gives the books; what failed can be repeated, nothing comes twice', async () => {
  const prof = await page.signIn('prof@nuvrel.test');
  const livre = demoId('regles-2');
  const data = {
    sections: { exam_next: true, exam_done: true },
    exam_next: { level: '2' },
    exam_done: { result: 'reussi', next_rules_book_id: livre },
  };
  // Four follow-ups, in this order: Omar's exam, his books, Rayan's exam, his books.
  const demandees = suites.suitesDuSuivi(data, [eleve('omar'), eleve('rayan')]);
  // The fault hits one POST to `book_homeworks`. Omar's exam is the first to be sent, so it alone
  // fails and the three after it go through.
  const refus = JSON.stringify({ match: 'POST /rest/v1/book_homeworks', times: 1, status: 403 });
  await page.backend.handle(new Request('http://127.0.0.1/local/faults', { method: 'PUT', body: refus }));

  const manquees = await suites.donnerLesSuites(COURS, prof, demandees);
  expect(manquees).toMatchObject([{ eleve: { firstName: 'omar' }, examen: { level: '2' } }]);
  // Hands in only what failed. The exam keeps the id that `suitesDuSuivi` gave it, the same for
  // both tries.
  expect(await suites.donnerLesSuites(COURS, prof, manquees)).toEqual([]);

  const examens = await sql(
    `select student_id, course_id from book_homeworks where exam_level = '2' and student_id = any($1) and created_by = $2`,
    [person('omar'), person('rayan')],
    prof,
  );
  // Lesson '0/1' comes after '0/0' in the session. Rayan's exam goes there too, since the next
  // lesson is looked up from the lesson and not from the student.
  const prochain = lessonId('arabe-omar', '0/1');
  expect(examens).toEqual(
    expect.arrayContaining([
      { student_id: person('omar'), course_id: prochain },
      { student_id: person('rayan'), course_id: prochain },
    ]),
  );
  // `arrayContaining` lets further rows pass; the length shows that the repeated try left no
  // second exam for Omar.
  expect(examens).toHaveLength(2);
  // The second try held no books, so he is told of them once.
  const avis = await sql(`select from notifications where title = 'Nouveaux manuels' and user_id = $1`, person('omar'));
  expect(avis).toHaveLength(1);
});

it.each([
  ['done', 1],
  ['scheduled', 0],
])('what the phone has interrupted goes on at the next opening, if the lesson is %s', async (status, examens) => {
  const prof = await page.signIn('prof@nuvrel.test');
  // Otherwise the exam of the 'done' round would be counted in the 'scheduled' one, which expects
  // none.
  await sql('delete from book_homeworks where created_by = $1', prof);
  await sql('update courses set status = $2 where id = $1', COURS.id, status);
  const data = { sections: { exam_next: true }, exam_next: { level: '3' } };
  suites.garderLesSuites(COURS, suites.suitesDuSuivi(data, [eleve('omar')]));
  // The first call gives what was kept, or drops it if the lesson isn't done. Both ways the empty
  // list makes `garderLesSuites` forget it, so the second call must add nothing.
  await suites.reprendreLesSuites(prof);
  await suites.reprendreLesSuites(prof);
  expect(await sql(`select from book_homeworks where exam_level = '3' and created_by = $1`, prof)).toHaveLength(
    examens,
  );
});

it('what can never be done keeps nothing else from being done', async () => {
  const prof = await page.signIn('prof@nuvrel.test');
  await sql('delete from book_homeworks where created_by = $1', prof);
  const data = { sections: { exam_next: true }, exam_next: { level: '3' } };
  const etrangere = { id: person('lina'), firstName: 'lina', lastName: '' };
  // Lessons 0 and 2 ask for an exam that fails, lesson 1 for Omar's. Read in the order they were
  // kept, his has a failure before it and another after it, and must be planned all the same.
  const lecons = [0, 1, 2].map((rang) => ({ ...COURS, id: lessonId('arabe-omar', `0/${rang}`) }) as Course);
  await sql(
    `update courses set status = 'done' where id = any($1)`,
    lecons.map(({ id }) => id),
  );
  for (const [rang, lecon] of lecons.entries()) {
    suites.garderLesSuites(lecon, suites.suitesDuSuivi(data, [rang === 1 ? eleve('omar') : etrangere]));
  }
  await suites.reprendreLesSuites(prof);
  expect(await sql('select student_id from book_homeworks where created_by = $1', prof)).toEqual([
    { student_id: person('omar') },
  ]);
  // What failed stays kept for the next opening, and would come up again in the tests below.
  for (const lecon of lecons) suites.oublierLesSuites(lecon);
});

it('nothing follows from a confirmation that was refused, for another phone was faster', async () => {
  const prof = await page.signIn('prof@nuvrel.test');
  await sql('delete from book_homeworks where created_by = $1', prof);
  // Stored as 'done' while the teacher's copy below still says 'scheduled', and no try has sent a
  // status: `confirmerCours` refuses before it keeps any follow-up.
  await sql(`update courses set status = 'done' where id = $1`, COURS.id);
  const { confirmerCours } = await import('./confirm-lesson');
  const data = { sections: { exam_next: true }, exam_next: { level: '3' } };
  const confirmation = { statut: 'done' as const, note: null, templateId: null, suivis: [] };
  const issue = await confirmerCours(
    { ...COURS, status: 'scheduled' },
    { id: prof, role: 'teacher' },
    { ...confirmation, suites: suites.suitesDuSuivi(data, [eleve('omar')]) },
    { statut: false, suivis: [] },
  );
  expect(issue).toMatchObject({ success: false });
  // As the lesson is 'done', a follow-up kept by mistake would be given here and show up in the
  // table.
  await suites.reprendreLesSuites(prof);
  expect(await sql('select from book_homeworks where created_by = $1', prof)).toEqual([]);
});

it('what was seen to before the phone ended the app is not done again', async () => {
  const prof = await page.signIn('prof@nuvrel.test');
  await sql(`update courses set status = 'done' where id = $1`, COURS.id);
  const data = { sections: { exam_next: true }, exam_next: { level: '3' } };
  // Before each follow-up the list is kept again from that one on, and nothing clears it at the
  // end. After Omar and Rayan it still holds Rayan's, as if the app had ended during his exam.
  await suites.donnerLesSuites(COURS, prof, suites.suitesDuSuivi(data, [eleve('omar'), eleve('rayan')]));
  await sql('delete from book_homeworks where created_by = $1', prof); // what comes now was made again
  await suites.reprendreLesSuites(prof);
  const refaits = await sql('select student_id from book_homeworks where created_by = $1', prof);
  expect(refaits).toEqual([{ student_id: person('rayan') }]);
});

it('the next lesson may be the first one of the session that renews this one, and the exam then be for a colleague', async () => {
  const prof = await page.signIn('prof@nuvrel.test');
  // Opens a session for another teacher that names Omar's as its parent, and moves the lessons to
  // come into it. The next lesson is then found only by going from a session to the one that
  // renews it.
  await sql(
    `with suite as (
       insert into sessions (parent_session_id, student_id, teacher_id)
       select id, student_id, $2 from sessions where id = $1 returning id, parent_session_id
     )
     update courses set session_id = suite.id, status = 'scheduled' from suite
     where session_id = parent_session_id and course_date > now()`,
    sessionId('arabe-omar'),
    person('mariam'),
  );
  const data = { sections: { exam_next: true }, exam_next: { level: '4' } };
  expect(await suites.donnerLesSuites(COURS, prof, suites.suitesDuSuivi(data, [eleve('omar')]))).toEqual([]);
  // The exam is made by `prof` but belongs to the teacher of the lesson it is planned for, who is
  // handed on as `receiverId`.
  expect(await sql(`select course_id, teacher_id from book_homeworks where exam_level = '4'`)).toEqual([
    { course_id: lessonId('arabe-omar', '0/1'), teacher_id: person('mariam') },
  ]);
});
