/*
 * Runs the homework service against one test backend that all cases share, from giving work
 * through handing it in to reading it back. Cases act through the service as a signed-in teacher
 * or student, then compare what it returns with what `sql` finds in the database. Rows stay
 * changed from one case to the next, so a hand-in case reads the stored pages first where it
 * builds on them. Many cases disturb the requests on purpose: they fail, lose their answer, or
 * meet another write on the way. The last ones check the time at which an exam is shown once its
 * lesson has moved or its session was renewed.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { homeworkId } from '../../../backend/demo/homework';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { isCorrected } from './answers';
import { parseHomeworkAttachments } from './homework';
import type { HandIn, NewBookHomework } from './homework-service';

let page: Awaited<ReturnType<typeof openTestPage>>;
let homework: typeof import('./homework-service');

// The page is opened before the service is loaded. That is why the service appears above as a type
// import alone, which loads nothing at run time; a plain import would run the module before
// `openTestPage`.
beforeAll(async () => {
  page = await openTestPage();
  homework = await import('./homework-service');
});
afterAll(() => page.backend.close());

const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));
/**
 * A notice is found by its link, which carries the id of the homework, so notices about other work
 * don't disturb the counts.
 */
const avisDe = (lien: string) => sql('select user_id, title, body from notifications where link = $1', lien);

// Stored files are untyped JSON. Anything but a list gives no files, an entry without a non-empty
// address is dropped, and a name is trimmed, with "Fichier" in place of a blank one.
it.each([
  ['no list', { url: 'a' }, []],
  ['no address', [{ name: 'a' }, { url: '' }, null, 'a'], []],
  ['a blank name', [{ url: 'a', name: ' ' }], [{ url: 'a', name: 'Fichier' }]],
  ['a name', [{ url: 'a', name: ' Fiche ' }], [{ url: 'a', name: 'Fiche' }]],
])('reads stored files: %s', (_cas, stocke, attendu) => {
  expect(parseHomeworkAttachments(stocke)).toEqual(attendu);
});

describe('homework given by a teacher', () => {
  const fiche = (nombre: number) => Array.from({ length: nombre }, (_, i) => ({ url: `f${i}`, name: `${i}` }));
  // The id is drawn once per call of `donner`, not per try: calling `essayer` twice sends the same
  // homework again, as a form does whose first answer got lost.
  const donner = (plus: Partial<NewBookHomework>) => {
    const id = crypto.randomUUID();
    const [createdBy, studentId] = [person('mariam'), person('adam')];
    const envoi = { id, title: 'Fiche 12', createdBy, teacherId: createdBy, studentId, ...plus };
    return { id, essayer: () => homework.createBookHomework(envoi) };
  };
  beforeEach(async () => {
    await page.signIn('prof2@nuvrel.test');
  });

  // The body grows with what is given: both page numbers make "pages 3 à 5", the first alone "page
  // 3", and no files leave out the part after the dash. Two files take the plural, one does not.
  it.each<[Partial<NewBookHomework>, string, string]>([
    [
      { pageFrom: 3, pageTo: 5, attachments: fiche(2) },
      'Nouveau devoir',
      'Fiche 12 (pages 3 à 5) — 2 fichiers de votre professeur',
    ],
    [{ pageFrom: 3, attachments: fiche(1) }, 'Nouveau devoir', 'Fiche 12 (page 3) — 1 fichier de votre professeur'],
    [{ kind: 'examen' }, 'Nouvel examen', 'Fiche 12'],
  ])('tells the student: %o', async (plus, title, body) => {
    const { id, essayer } = donner(plus);
    expect(await essayer()).toEqual({ success: true });
    const lien = `${plus.kind ? '/my-exams' : '/my-homework'}?focus=${id}`;
    // The notice is awaited by polling, since it need not be there yet when `essayer` resolves.
    await vi.waitFor(async () => expect(await avisDe(lien)).toEqual([{ user_id: person('adam'), title, body }]));
    // A limit of 1 is enough, because the sends come latest first and this one was just made.
    const [envoi] = await homework.fetchEnvoisProfesseur(person('mariam'), 1);
    expect(envoi).toMatchObject({ id, kind: plus.kind ?? 'devoir', attachments: plus.attachments ?? [], rendu: false });
  });

  // A request that fails must leave no row, while one that arrives but whose answer is lost must
  // count as a success. The second try carries the same id, so it must add neither a second
  // homework nor a second notice.
  it('is there once after a try whose answer got lost, and not at all without network', async () => {
    const { id, essayer } = donner({});
    await page.breakDown('POST /rest/v1/book_homeworks');
    expect(await essayer()).toMatchObject({ success: false });
    expect(await sql('select id from book_homeworks where id = $1', id)).toEqual([]);
    await page.signIn('prof2@nuvrel.test');
    await page.loseAnswers('POST /rest/v1/book_homeworks');
    expect([await essayer(), await essayer()]).toEqual([{ success: true }, { success: true }]);
    await vi.waitFor(async () => expect(await avisDe(`/my-homework?focus=${id}`)).toHaveLength(1));
  });
});

describe('a hand-in', () => {
  const [A, B, C] = ['a', 'b', 'c'].map(
    (nom) => `https://x.test/storage/v1/object/public/homework-submissions/${person('adam')}/${nom}.jpg`,
  ) as [string, string, string];
  // Moves each hand-in one minute on from the one before. The service takes two hand-ins with the
  // same instant for tries of one form and would then drop the stored pages, so separate hand-ins
  // need separate instants.
  let minute = 0;
  // Hands in as one form would. Without `before`, the form counts as having begun empty, so the
  // stored pages of an earlier form are kept behind the new ones. `remise` is spread last and can
  // replace any default, even the homework itself.
  const rendre = (devoir: string, pages: string[], remise: Partial<HandIn> = {}) => {
    const homeworkRendu = { id: homeworkId(devoir), title: devoir, teacherId: person('mariam'), courseId: null };
    // Yesterday: after the teacher's answers in the demo, which lie some days back.
    const at = new Date(Date.now() - 86_400_000 + (minute += 1) * 60_000).toISOString();
    return homework.submitHomework({ homework: homeworkRendu, studentId: person('adam'), pages, at, ...remise });
  };
  // Reads the stored row directly instead of through the service, so it also works in cases where
  // the service's own requests are made to fail.
  const remiseDe = async (devoir: string) =>
    (
      await sql<{ content: string | null; attachment_urls: string[]; reviewer_note: string | null }>(
        'select content, attachment_url, attachment_urls, reviewer_note from book_homework_submissions where homework_id = $1',
        homeworkId(devoir),
      )
    )[0];
  const avisDuProf = (devoir: string) => avisDe(`/homework?focus=${homeworkId(devoir)}`);
  beforeEach(async () => {
    await page.signIn('eleve@nuvrel.test');
  });

  it('takes the place of the one before, leaves its correction and tells the teacher', async () => {
    const { attachment_urls: avant } = (await remiseDe('corrigé'))!;
    // The old pages were in the form when it began and are gone from it now, so they count as
    // removed by the student: just A and B remain. The teacher's note stays because the update
    // doesn't name that column.
    expect(await rendre('corrigé', [A, B], { before: avant })).toEqual({ success: true });
    expect(await remiseDe('corrigé')).toEqual({
      content: null,
      attachment_url: A,
      attachment_urls: [A, B],
      reviewer_note: expect.stringContaining('Très soigné'),
    });
    const avis = { user_id: person('mariam'), title: '📚 واجب جديد مُستلم', body: 'corrigé' };
    await vi.waitFor(async () => expect(await avisDuProf('corrigé')).toEqual([avis]));
  });

  it('loses no page that came from another phone, and keeps the text', async () => {
    const { attachment_urls: avant } = (await remiseDe('incomplet'))!;
    await sql(`update book_homework_submissions set content = 'Voilà' where homework_id = $1`, homeworkId('incomplet'));
    await rendre('incomplet', [...avant, A], { before: avant });
    // The second form began with the same pages as the first but knows nothing of A. The stored
    // pages less `before` leave A, which goes behind B; the pages in `before` are dropped, as this
    // form no longer has them. The text stays because a hand-in never writes `content`.
    await rendre('incomplet', [B], { before: avant });
    expect(await remiseDe('incomplet')).toMatchObject({ content: 'Voilà', attachment_urls: [B, A] });
  });

  // The phone's time lies before the teacher's reception. Stored as it is, the hand-in would look
  // older than the request for more pages, and "incomplete" would go on standing against pages
  // that answer it. So the stored time must come out later than the reception.
  it('is asked about anew after "some are missing", though the phone’s clock is an hour behind', async () => {
    const { attachment_urls: avant } = (await remiseDe('incomplet'))!;
    const derniere = async () => {
      const siens = await homework.fetchStudentHomeworks(person('adam'));
      return siens.find(({ id }) => id === homeworkId('incomplet'))!.mySubmission!;
    };
    await sql(
      `update book_homework_submissions set reception_status = 'incomplete', reception_at = now() where homework_id = $1`,
      homeworkId('incomplet'),
    );
    expect((await derniere()).receptionStatus).toBe('incomplete');
    const at = new Date(Date.now() - 3_600_000).toISOString();
    const essayer = () => rendre('incomplet', [...avant, C], { before: avant, at });
    await page.loseAnswers('PATCH /rest/v1/book_homework_submissions', 1);
    // Both tries share `at`. The first loses its answer and still succeeds, because the service
    // looks for a row with its own time and first page. The second must not add C again.
    expect([await essayer(), await essayer()]).toEqual([{ success: true }, { success: true }]);
    expect(await derniere()).toMatchObject({ receptionStatus: null, attachmentUrls: [...avant, C] });
  });

  it('waits for a correction of its own when it comes after one, though the phone’s clock is an hour behind', async () => {
    await sql('update book_homework_submissions set reviewed_at = now() where homework_id = $1', homeworkId('corrigé'));
    const corrige = async () => {
      const siens = await homework.fetchStudentHomeworks(person('adam'));
      return isCorrected(siens.find(({ id }) => id === homeworkId('corrigé'))!.mySubmission!, 'devoir');
    };
    expect(await corrige()).toBe(true);
    // The review is about an hour newer than `at`, yet the work must count as uncorrected
    // afterwards: the time of the review is taken into account when the hand-in gets its own.
    await rendre('corrigé', [C], { at: new Date(Date.now() - 3_600_000).toISOString() });
    expect(await corrige()).toBe(false);
  });

  it.each([
    ['a correction', `reviewed_at = now(), reviewer_note = 'Bien'`],
    ['"some are missing"', `reception_at = now(), reception_status = 'incomplete'`],
  ])('is newer than %s that arrives while it is on its way', async (_cas, reponse) => {
    // Both times start empty, so the service reads a row without an answer and its update asks for
    // exactly that state.
    await sql(
      'update book_homework_submissions set reviewed_at = null, reception_at = null where homework_id = $1',
      homeworkId('envoyé'),
    );
    const reseau = globalThis.fetch;
    let repondu = false;
    // Slips the teacher's answer in between the service's read and its write. The update then
    // matches no row, comes back as "changed", and `submitHomework` reads and sends once more.
    // `repondu` limits this to the first PATCH; an answer before the second one too would use up
    // the single repeat.
    vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
      if (appel[1]?.method === 'PATCH' && !repondu) {
        repondu = true;
        await sql(`update book_homework_submissions set ${reponse} where homework_id = $1`, homeworkId('envoyé'));
      }
      return reseau(...appel);
    });
    expect(await rendre('envoyé', [C])).toEqual({ success: true });
    page.reconnect();
    // `greatest` passes over nulls in Postgres, so one query serves both cases, although each sets
    // just one of the two times.
    const [remise] = await sql<{ pages: string[]; nouvelles: boolean }>(
      `select attachment_urls as pages, submitted_at > greatest(reviewed_at, reception_at) as nouvelles
       from book_homework_submissions where homework_id = $1`,
      homeworkId('envoyé'),
    );
    expect(remise).toEqual({ pages: expect.arrayContaining([C]), nouvelles: true });
  });

  // A returned paper lives in `corrected_exams`, not on the hand-in, so its `sent_at` has to be
  // weighed apart from the review and the reception.
  it('is newer than the paper of its exam that went back, though the phone’s clock is an hour behind', async () => {
    const [copie] = await sql<{ sent_at: Date }>(
      'update corrected_exams set sent_at = now() where homework_id = $1 returning sent_at',
      homeworkId('examen corrigé'),
    );
    await rendre('examen corrigé', [C], { at: new Date(Date.now() - 3_600_000).toISOString() });
    const siens = await homework.fetchStudentHomeworks(person('adam'));
    const { submittedAt } = siens.find(({ id }) => id === homeworkId('examen corrigé'))!.mySubmission!;
    expect(Date.parse(submittedAt)).toBeGreaterThan(copie!.sent_at.getTime());
  });

  it('loses no page of two phones that had first tried before the teacher asked for more', async () => {
    const { attachment_urls: avant } = (await remiseDe('incomplet'))!;
    await sql(
      `update book_homework_submissions set reception_status = 'incomplete', reception_at = now() where homework_id = $1`,
      homeworkId('incomplet'),
    );
    const hier = Date.now() - 86_400_000;
    // Both instants lie a day before the reception and 1 ms apart. Each has to be moved past it
    // without landing on the same time: the second form would otherwise pass for another try of
    // the first, and the page of the first would be lost.
    for (const [i, une] of [`${A}3`, `${B}3`].entries()) {
      const at = new Date(hier + i).toISOString();
      expect(await rendre('incomplet', [...avant, une], { before: avant, at })).toEqual({ success: true });
    }
    expect((await remiseDe('incomplet'))!.attachment_urls.toSorted()).toEqual([...avant, `${A}3`, `${B}3`].toSorted());
  });

  // Without the stored row the service can't tell which pages came from elsewhere, so it gives up
  // before it writes.
  it('replaces nothing when the one before can’t be read', async () => {
    const avant = await remiseDe('envoyé');
    await page.breakDown('GET /rest/v1/book_homework_submissions');
    expect(await rendre('envoyé', [A])).toMatchObject({ success: false });
    expect(await remiseDe('envoyé')).toEqual(avant);
  });

  it('is there once after tries whose answers got lost, as the last one has it, with one notice', async () => {
    const at = new Date().toISOString();
    page.cutAfter('POST', 'submissions');
    // The try reports a failure although its row was stored. The next try has the same `at`, so
    // the stored A counts as its own earlier version and not as a page from another phone: B and C
    // replace A and B.
    expect(await rendre('à faire', [A, B], { at })).toMatchObject({ success: false });
    page.reconnect();
    expect(await remiseDe('à faire')).toMatchObject({ attachment_urls: [A, B] });
    await page.loseAnswers('PATCH /rest/v1/book_homework_submissions');
    expect(await rendre('à faire', [B, C], { at })).toEqual({ success: true });
    expect(await remiseDe('à faire')).toMatchObject({ attachment_urls: [B, C] });
    await vi.waitFor(async () => expect(await avisDuProf('à faire')).toHaveLength(1));
  });

  it.each([
    [1, true],
    [2, false],
  ])('of %i files to a backend that keeps one: %s', async (nombre, success) => {
    const reseau = globalThis.fetch;
    // Plays a backend without the `attachment_urls` column by refusing each request whose body
    // names it. One file is then written again through `attachment_url` alone; two are refused, as
    // B would be lost without a word.
    vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) =>
      /"attachment_urls"/.test(String(appel[1]?.body))
        ? Response.json({ code: 'PGRST204', message: "Could not find the 'attachment_urls' column" }, { status: 400 })
        : reseau(...appel),
    );
    expect(await rendre('examen à passer', [A, B].slice(0, nombre))).toMatchObject({ success });
    page.reconnect();
    const [remise] = (await homework.fetchStudentHomeworks(person('adam'))).filter(
      ({ id }) => id === homeworkId('examen à passer'),
    );
    // In the second case, A is still the page stored by the first one: the refused hand-in has
    // changed nothing. The cases therefore depend on their order.
    expect(remise!.mySubmission?.attachmentUrls).toEqual([A]);
  });

  it('of the own accord tells the teacher once, who finds it', async () => {
    const [id, studentId, teacherId] = [crypto.randomUUID(), person('adam'), person('ahmad')];
    const cours = { courseId: lessonId('coran-adam', '0/-1'), courseAt: new Date().toISOString() };
    const propre = { id, studentId, teacherId, subject: 'Coran', title: 'Devoir — Coran', ...cours };
    expect(await homework.createStudentHomework(propre)).toEqual({ success: true });
    // The empty name is never used, since `homework` replaces the default. Beginning the work
    // sends no notice; the single one comes from this hand-in.
    expect(await rendre('', [A], { homework: propre })).toEqual({ success: true });
    const avis = { user_id: teacherId, title: '📚 واجب جديد مُستلم', body: 'Devoir — Coran' };
    await vi.waitFor(async () => expect(await avisDe(`/homework?focus=${id}`)).toEqual([avis]));
  });

  it('loses no page when two phones hand in at the same moment', async () => {
    const [id, studentId] = [crypto.randomUUID(), person('adam')];
    await sql(
      `insert into book_homeworks (id, title, created_by, student_id) values ($1, 'Fiche', $2, $2)`,
      id,
      studentId,
    );
    const fiche = { id, title: 'Fiche', teacherId: null, courseId: null };
    const pages = async () => {
      const [remise] = await sql<{ urls: string[] }>(
        'select attachment_urls as urls from book_homework_submissions where homework_id = $1',
        id,
      );
      return remise!.urls.toSorted();
    };
    // With no row yet, both may insert, and the loser comes back as "duplicate"; in the second
    // round both may update the same version, and the loser comes back as "changed". Either way it
    // reads again and puts the winner's page behind its own. The order depends on who wins, so the
    // pages are compared sorted.
    const ensemble = (...deux: string[]) => Promise.all(deux.map((une) => rendre('', [une], { homework: fiche })));
    expect(await ensemble(A, B)).toEqual([{ success: true }, { success: true }]);
    expect(await pages()).toEqual([A, B].toSorted());
    expect(await ensemble(C, `${C}2`)).toEqual([{ success: true }, { success: true }]);
    expect(await pages()).toEqual([A, B, C, `${C}2`].toSorted());
  });
});

it('shows no homework as open whose hand-ins can’t be read', async () => {
  const eleve = await page.signIn('eleve@nuvrel.test');
  const siens = await homework.fetchStudentHomeworks(eleve);
  const aFaire = siens.find(({ id }) => id === homeworkId('à faire'));
  expect(aFaire).toMatchObject({
    bookTitle: 'Programme Nuvrel — Niveau 2, livre principal',
    pageFrom: 24,
    courseId: null,
  });
  await page.breakDown('GET /rest/v1/book_homework_submissions');
  await expect(homework.fetchStudentHomeworks(eleve)).rejects.toThrow('unavailable');
});

// The lesson is looked for up to 120 days either side of the time stored with the exam, so a move
// of 100 days is still found. The stored time itself is left alone here; the new one is worked out
// on reading.
it.each(['100 days', '-1 day'])('an exam that is still to be taken moves with its lesson: by %s', async (ecart) => {
  const eleve = await page.signIn('eleve@nuvrel.test');
  const { fetchStudentWork } = await import('./student-work');
  const [deplacee] = await sql<{ course_date: Date }>(
    `update courses set course_date = course_date + $2::interval where id = $1 returning course_date`,
    lessonId('arabe-binome', '1/0'),
    ecart,
  );
  const { homeworks: devoirs } = await fetchStudentWork(eleve);
  const prevu = devoirs.find(({ id }) => id === homeworkId('examen prévu'));
  expect(new Date(prevu!.courseAt!)).toEqual(deplacee!.course_date);
});

// A level exam set once the lesson has begun belongs to the first later lesson of the same subject
// that is scheduled or done. Set 50 minutes after the start, it must therefore not stay with the
// lesson just held.
it.each([
  ['while the last lesson of a session was confirmed before its end', "course_date + interval '50 minutes'"],
  ['after it', 'now()'],
])('an exam that was set %s is for the first one of its renewal', async (_cas, setAt) => {
  const eleve = await page.signIn('eleve@nuvrel.test');
  const { fetchStudentWork } = await import('./student-work');
  // `exam_level` is what brings this rule in; without it the exam would keep to the time of its
  // own lesson. `setAt` is put into the text because it is an SQL expression, which a parameter
  // can't carry.
  await sql(
    `update book_homeworks set course_id = courses.id, course_at = course_date, created_at = ${setAt}, exam_level = '2'
     from courses where book_homeworks.id = $1 and courses.id = $2`,
    homeworkId('examen prévu'),
    lessonId('arabe-binome', '0/-1'),
  );
  const [suivante] = await sql<{ date: Date }>(
    `select min(course_date) as date from courses where session_id = $1 and status in ('scheduled', 'done')
       and course_date > (select created_at from book_homeworks where id = $2)`,
    sessionId('arabe-binome'),
    homeworkId('examen prévu'),
  );
  const { homeworks: devoirs } = await fetchStudentWork(eleve);
  expect(new Date(devoirs.find(({ id }) => id === homeworkId('examen prévu'))!.courseAt!)).toEqual(suivante!.date);
});
