/*
 * Runs the service for corrected exams against the demo backend: papers are sent and sent again,
 * the connection is cut on the way, and SQL changes the tables behind the service to set up each
 * case. The expectations then go through the service's own lists, and now and then through the
 * tables. One test page and its backend serve all the tests, so counts are compared with a value
 * read at the start of the same test.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { homeworkId } from '../../../backend/demo/homework';
import { lessonId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { ExamToSend } from './corrected-exams-service';
import type { NewCorrectedExam } from './new-corrected-exam';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * `typeof import` is erased with the types and loads nothing; the modules are loaded in
 * `beforeAll`, once the test page is open.
 */
let exams: typeof import('./corrected-exams-service');
let fetchPaperStudents: typeof import('./paper-students').fetchPaperStudents;
let markedBy: typeof import('./paper-students').markedBy;

beforeAll(async () => {
  page = await openTestPage();
  exams = await import('./corrected-exams-service');
  ({ fetchPaperStudents, markedBy } = await import('./paper-students'));
});
afterAll(() => page.backend.close());
beforeEach(async () => {
  // Some tests sign in as another teacher, so each one has to start by going back to this account.
  await page.signIn('prof2@nuvrel.test');
});

const MARIAM = person('mariam');
const aEnvoyer = () => exams.fetchExamsToSend(MARIAM);
/**
 * Builds the paper that a form would send for an exam. `change` is spread last and can replace any
 * field, so passing the same `id` again repeats an earlier try.
 */
const copie = (id: string, examen: ExamToSend, change: Partial<NewCorrectedExam> = {}): NewCorrectedExam => ({
  ...examen,
  id,
  teacher: { id: MARIAM, name: 'Mariam Hassan' },
  photoUrls: ['p1', 'p2'],
  examDate: '',
  teacherNote: null,
  at: new Date().toISOString(),
  ...change,
});

it('lists no exam as still to send while the hand-ins can’t be read', async () => {
  await page.breakDown('GET /rest/v1/book_homework_submissions');
  await expect(aEnvoyer()).rejects.toThrow();
});

it('takes an exam off the list once its paper went back, and tells the student once, though an answer was lost', async () => {
  const { countUnseenHomeworks } = await import('../review/unseen-homeworks');
  const liste = await aEnvoyer();
  const nouveaux = await countUnseenHomeworks(MARIAM);
  expect(liste.map((examen) => examen.homeworkId)).toEqual([homeworkId('examen envoyé'), homeworkId('examen noté')]);
  expect(liste[1]).toMatchObject({ studentName: 'Sarah Collins', score: 18 });

  // Both tries share this id and time, as two tries of one form do. With another id, the second
  // would be answered as the one from `mobile` is below.
  const [id, at] = [crypto.randomUUID(), new Date().toISOString()];
  page.cutAfter('POST');
  expect(await exams.sendCorrectedExam(copie(id, liste[0]!, { at }))).toMatchObject({ success: false });
  page.reconnect();
  // The second try has one page more. The paper is still unread, so it is the same one that ends
  // up with three pages: `derniere` has the first id and all three.
  const trois = { photoUrls: ['p1', 'p2', 'p3'] };
  expect(await exams.sendCorrectedExam(copie(id, liste[0]!, { at, ...trois }))).toEqual({ success: true });
  expect(await aEnvoyer()).toEqual([liste[1]]);
  expect(await countUnseenHomeworks(MARIAM)).toBe(nouveaux - 1);
  // The phone still shows it among those to send.
  const mobile = copie(crypto.randomUUID(), liste[0]!);
  // `mobile` has an id of its own and the exam as it was listed before the paper went back. The
  // service finds the paper `id`, which is not in `known`, and returns before it writes anything.
  expect(await exams.sendCorrectedExam(mobile)).toMatchObject({ code: 'changed', now: [id] });
  const [derniere] = await exams.fetchTeacherSentExams(MARIAM);
  expect(derniere).toMatchObject({ id, studentName: 'Adam Benali', ...trois, viewedAt: null });
  // Polled, as the notice may be written after the send has answered. It has to name three pages,
  // the count of the second try, and be the only one with this link.
  await vi.waitFor(async () => {
    const avis = await page.backend.db.full((tx) =>
      tx.query('select body from notifications where link = $1', [`/my-exams?focus=${id}`]),
    );
    expect(avis).toEqual([{ body: 'Langue arabe — 3 pages à consulter.' }]);
  });
});

it('lists an exam again whose student has sent more pages since, also while the paper was being photographed', async () => {
  const { countUnseenHomeworks } = await import('../review/unseen-homeworks');
  // Adds a page to the hand-in without the service and sets its time one second ahead of now.
  // `random()` gives each added page an address of its own.
  const ajouterPage = () =>
    page.backend.db.full((tx) =>
      tx.query(
        `update book_homework_submissions set submitted_at = now() + interval '1 second',
           attachment_urls = attachment_urls || (attachment_url || '?' || random()) where homework_id = $1`,
        [homeworkId('examen envoyé')],
      ),
    );
  const nouveaux = await countUnseenHomeworks(MARIAM);
  const sien = async () => (await aEnvoyer()).find((examen) => examen.homeworkId === homeworkId('examen envoyé'));
  await ajouterPage();
  const deuxPages = await sien();
  expect(deuxPages?.studentPhotoUrls).toHaveLength(2);
  // This page comes after `deuxPages` was read, so the paper sent next answers two pages out of
  // three. The exam stays on the list and the count is one above `nouveaux`, until a paper for
  // `troisPages` brings it back.
  await ajouterPage();
  expect(await exams.sendCorrectedExam(copie(crypto.randomUUID(), deuxPages!))).toEqual({ success: true });
  const troisPages = await sien();
  expect(await countUnseenHomeworks(MARIAM)).toBe(nouveaux + 1);
  expect(await exams.sendCorrectedExam(copie(crypto.randomUUID(), troisPages!))).toEqual({ success: true });
  expect(await sien()).toBeUndefined();
  expect(await countUnseenHomeworks(MARIAM)).toBe(nouveaux);
});

it.each(['handed in', 'held in class'])(
  'sends an exam %s once more, with pages added after the student has read it',
  async (which) => {
    const sql = (text: string, ...values: unknown[]) =>
      page.backend.db.full((tx) => tx.query<{ id: string }>(text, values));
    const [lina, subject] = [person('lina'), `Dictée ${which}`];
    const [{ id: homeworkId }] = (await sql(
      `insert into book_homeworks (title, created_by, teacher_id, student_id, kind, subject, course_at)
     values ('Examen', $1, $1, $2, 'examen', $3, now() - interval '1 day') returning id`,
      MARIAM,
      lina,
      subject,
    )) as [{ id: string }];
    if (which === 'handed in') {
      await sql('insert into book_homework_submissions (homework_id, student_id) values ($1, $2)', homeworkId, lina);
    }
    // Used when the list has no such exam, as for one held in class. With `submissionId` null, the
    // service looks neither for other papers of the hand-in nor for the hand-in itself.
    const enClasse = { homeworkId, submissionId: null, subject, title: null } as unknown as ExamToSend;
    const examen = (await aEnvoyer()).find((un) => un.homeworkId === homeworkId) ?? enClasse;
    const papier = copie(crypto.randomUUID(), examen, { studentId: lina });
    const lu = () => sql('update corrected_exams set viewed_at = now() where homework_id = $1', homeworkId);
    // Sends `papier` under the same id each time and returns the number of photos of each stored
    // paper of this exam. The plain `sort()` compares as text, which is enough for single digits.
    const pagesApres = async (photoUrls: string[]) => {
      expect(await exams.sendCorrectedExam({ ...papier, photoUrls })).toEqual({ success: true });
      const toutes = await exams.fetchTeacherSentExams(MARIAM);
      return toutes
        .filter((une) => une.homeworkId === homeworkId)
        .map((une) => une.photoUrls.length)
        .sort();
    };
    expect(await pagesApres(papier.photoUrls)).toEqual([2]);
    // From here on the stored paper has been read. The same two photos add nothing, so one paper
    // remains; a third photo can't join it and goes as another paper, which gives 2 and 3. The
    // last call repeats that and must not leave a third paper.
    await lu();
    expect(await pagesApres(papier.photoUrls)).toEqual([2]);
    expect(await pagesApres(['p1', 'p2', 'p3'])).toEqual([2, 3]);
    expect(await pagesApres(['p1', 'p2', 'p3']), 'its answer was lost').toEqual([2, 3]);
  },
);

it('sends the paper of an exam held in class, and none for another teacher’s student', async () => {
  const examen = { homeworkId: null, submissionId: null, subject: null, title: null } as unknown as ExamToSend;
  const renvoyer = (studentId: string) =>
    exams.sendCorrectedExam(copie(crypto.randomUUID(), examen, { studentId, photoUrls: ['p1'] }));
  expect(await renvoyer(person('lina'))).toEqual({ success: true });
  // `sendCorrectedExam` does not check whose student it is; the refusal comes back through
  // `writeAndTell`.
  expect(await renvoyer(person('omar'))).toMatchObject({ success: false });
});

it('sends papers also to students whose session has ended since', async () => {
  await page.backend.db.full((tx) =>
    tx.query(`update sessions set status = 'ended' where student_id = $1`, [person('ilyes')]),
  );
  const ilyes = expect.objectContaining({ id: person('ilyes'), markedBy: null });
  expect(await fetchPaperStudents(MARIAM)).toContainEqual(ilyes);
  // The list was read just before, and now has to come without network and with the clock 20 hours
  // ahead. Only `Date` is faked, so timers that awaited work relies on keep running.
  page.cut();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 20 * 3_600_000 }); // the next morning
  expect(await fetchPaperStudents(MARIAM)).toContainEqual(ilyes);
  vi.useRealTimers();
  page.reconnect();
});

it('sends the paper of a lesson that the teacher gave in a colleague’s place, for the colleague’s exam', async () => {
  const [adam, yahya, ahmad] = [person('adam'), person('yahya'), person('ahmad')];
  const [prevu] = await page.backend.db.full((tx) =>
    tx.query<{ id: string }>(
      `insert into book_homeworks (title, created_by, teacher_id, student_id, kind, subject, course_id, course_at, created_at)
       select 'Contrôle', $1, $1, $2, 'examen', 'Coran', id, course_date, course_date - interval '1 day'
       from courses where id = $3 returning id`,
      [ahmad, adam, lessonId('coran-adam', '0/-1')],
    ),
  );
  const nommables = async () => (await exams.fetchExamsToName(adam, yahya)).map(({ id }) => id);
  const papier = copie(crypto.randomUUID(), { homeworkId: prevu!.id, subject: 'Coran' } as unknown as ExamToSend, {
    studentId: adam,
    teacher: { id: yahya, name: 'Yahya Saleh' },
  });
  await page.signIn('prof.nuit@nuvrel.test');
  expect(await fetchPaperStudents(yahya)).not.toContainEqual(expect.objectContaining({ id: adam }));
  expect(await exams.sendCorrectedExam(papier)).toMatchObject({ success: false });
  // Passing the lesson to Yahya is the one change between the refusal above and the paper that
  // gets through below.
  await page.backend.db.full((tx) =>
    tx.query('update courses set teacher_id = $1 where id = $2', [yahya, lessonId('coran-adam', '0/-1')]),
  );
  expect(await fetchPaperStudents(yahya)).toContainEqual(
    expect.objectContaining({ id: adam, subjects: ['Coran'], markedBy: 'colleague' }),
  );
  expect(await nommables()).toEqual([prevu!.id]);
  page.cutAfter('POST', '/rest/v1/corrected_exams');
  expect(await exams.sendCorrectedExam(papier)).toMatchObject({ success: false });
  page.reconnect();
  // The try whose answer was lost has stored the paper, still unread. This one has the same id, so
  // the note goes onto that paper: `trouvees` below holds a single one, with `Bien`.
  expect(await exams.sendCorrectedExam({ ...papier, teacherNote: 'Bien' })).toEqual({ success: true });
  expect(await nommables()).toEqual([]);

  // Who planned it finds the paper, and gives its mark. Photos that the student sends, too, wait for an answer of their own.
  await page.backend.db.full((tx) =>
    tx.query('insert into book_homework_submissions (homework_id, student_id) values ($1, $2)', [prevu!.id, adam]),
  );
  await page.signIn('prof@nuvrel.test');
  // The paper's own `teacher_id` is Yahya's; Ahmad gets it because the exam it belongs to has his.
  const trouvees = (await exams.fetchTeacherSentExams(ahmad)).filter(({ homeworkId: id }) => id === prevu!.id);
  expect(trouvees).toMatchObject([{ id: papier.id, teacherName: 'Yahya Saleh', teacherNote: 'Bien' }]);
  // The paper from class was sent without a `submissionId`, so it is not found among the papers of
  // this hand-in, and the send below is not answered with `changed`.
  const [photos] = (await exams.fetchExamsToSend(ahmad)).filter(({ homeworkId: id }) => id === prevu!.id);
  const teacher = { id: ahmad, name: 'Ahmad Mansour' };
  expect(await exams.sendCorrectedExam(copie(crypto.randomUUID(), photos!, { teacher }))).toEqual({ success: true });
});

// Each row gives the case, the student's own `markedBy`, the teacher of the named exam or null,
// and the answer expected for Mariam. An exam of another teacher gives `colleague`, whatever the
// student has; in the other rows the student's value stands, also when it is null.
it.each<[string, 'me' | 'colleague' | null, string | null, 'me' | 'colleague' | null]>([
  ['an own student’s own exam', 'me', MARIAM, 'me'],
  ['an own student’s exam with a colleague, who teaches another subject', 'me', person('ahmad'), 'colleague'],
  ['a test that names no exam', 'me', null, 'me'],
  ['a colleague’s student, no exam named', 'colleague', null, 'colleague'],
  ['a session that has ended', null, MARIAM, null],
  ['a session that has ended, its exam passed on', null, person('ahmad'), 'colleague'],
])('tells who gives the mark of a paper from class: %s', (_, student, teacherId, expected) => {
  expect(markedBy({ markedBy: student }, teacherId ? { teacherId } : null, MARIAM)).toBe(expected);
});

it('lets who has renewed a session name the exam of its last lesson, which the student has missed', async () => {
  const [lina, yahya] = [person('lina'), person('yahya')];
  const sql = (text: string, ...values: unknown[]) =>
    page.backend.db.full((tx) => tx.query<{ id: string }>(text, values));
  // Creates a session with one lesson, `daysAgo` days of 86,400,000 ms back. `parent` is the
  // session that it renews, so that one has to be created first.
  const lesson = async (teacher: string, parent: string | null, daysAgo: number, status: string) => {
    const session = `insert into sessions (subject, student_id, teacher_id, parent_session_id) values ('Sîra', $1, $2, $3)`;
    const [{ id }] = (await sql(`${session} returning id`, lina, teacher, parent)) as [{ id: string }];
    const at = new Date(Date.now() - daysAgo * 86_400_000).toISOString();
    const [course] = await sql(
      'insert into courses (session_id, course_date, duration_min, status) values ($1, $2, 60, $3) returning id',
      id,
      at,
      status,
    );
    return { session: id, course: course!.id, at };
  };
  const last = await lesson(MARIAM, null, 2, 'scheduled');
  await lesson(yahya, last.session, 1, 'done');
  const [exam] = await sql(
    `insert into book_homeworks (title, created_by, teacher_id, student_id, kind, subject, course_id, course_at, created_at)
     values ('Contrôle', $1, $1, $2, 'examen', 'Sîra', $3, $4, now() - interval '5 days') returning id`,
    MARIAM,
    lina,
    last.course,
    last.at,
  );
  await sql(`update courses set status = 'absent_unjustified' where id = $1`, last.course);
  await page.signIn('prof.nuit@nuvrel.test');
  // The exam has Mariam's id as its teacher, so Yahya can get it only by `givenBy`, the second id
  // that `fetchExamsToName` compares.
  expect((await exams.fetchExamsToName(lina, yahya)).map(({ id }) => id)).toEqual([exam!.id]);
});
