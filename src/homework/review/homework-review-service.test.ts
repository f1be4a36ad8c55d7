/*
 * Runs the review service against a test backend and checks what is stored and which notices the
 * student gets. The page and its backend are opened once for all tests, so several of them put
 * back what they changed; before each one the teacher signs in again and the received list is read
 * afresh. Tests act through the service, then look at the rows by direct SQL, which still works
 * while a REST route is made to fail. Faults are set on the page by method or route, to show that
 * a lost answer or a refused request neither doubles nor loses a mark.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { homeworkId } from '../../../backend/demo/homework';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { Review } from './homework-review-service';
import type { ReceivedHomework } from './received-homework';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Only the type is imported statically. The module itself is loaded once the test page is open,
 * because a static import would run it before there is a page.
 */
let reviews: typeof import('./homework-review-service');

beforeAll(async () => {
  page = await openTestPage();
  reviews = await import('./homework-review-service');
});
afterAll(() => page.backend.close());

/**
 * Goes straight to the database, past the service; the values fill $1, $2 and so on in order.
 */
const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));
const MARIAM = person('mariam');
/**
 * A snapshot from before the test. What a test writes later doesn't show here until the list is
 * fetched again, and some tests use just that to act as a device with old data.
 */
let recus: ReceivedHomework[];
beforeEach(async () => {
  await page.signIn('prof2@nuvrel.test');
  recus = await reviews.fetchTeacherReceivedHomeworks(MARIAM);
});
/**
 * The work as the teacher last loaded it, by the name of its homework in the demo data.
 */
const recu = (devoir: string) => recus.find((remise) => remise.homeworkId === homeworkId(devoir))!;
/**
 * The row as it is stored now, with its column names, unlike the snapshot above.
 */
const remise = async (devoir: string) =>
  (
    await sql<Record<string, unknown>>(
      'select * from book_homework_submissions where homework_id = $1',
      homeworkId(devoir),
    )
  )[0]!;
/**
 * Polls, because the notice may arrive after the service has answered. Only the newest notice for
 * that homework is compared, and only in the fields given.
 */
const dernierAvis = (devoir: string, attendu: object) =>
  vi.waitFor(async () => {
    const [avis] = await sql(
      'select title, body, severity from notifications where link = $1 order by created_at desc limit 1',
      `/my-homework?focus=${homeworkId(devoir)}`,
    );
    expect(avis).toMatchObject(attendu);
  });
/** By somebody who has seen the latest correction. */
const corriger = async (devoir: string, review: Partial<Review>) => {
  // The pages come from the snapshot but the time of the last correction from the stored row, so
  // by default a correction counts as up to date unless pages were added. A test overrides either
  // one to play a device that has missed something.
  const { submissionId, studentId, attachmentUrls: pages } = recu(devoir);
  const { reviewed_at: vue } = await remise(devoir);
  const seenReviewedAt = vue ? new Date(vue as string).toISOString() : null;
  return reviews.teacherReviewSubmission({
    submissionId,
    studentId,
    teacherId: MARIAM,
    note: '',
    seenReviewedAt,
    pages,
    ...review,
  });
};

it('lists all that was handed in, the latest first, of 1,100 pieces of homework', async () => {
  expect(recus[0]).toMatchObject({ homeworkId: homeworkId('envoyé'), studentName: 'Adam Benali', kind: 'devoir' });
  // The service asks for hand-ins in slices of homework ids, so this shows that none is lost or
  // doubled between slices. The old date sorts the added ones behind the demo work, which leaves
  // the first entry as it was.
  await sql(
    `with devoirs as (insert into book_homeworks (title, created_by, teacher_id, student_id)
       select 'Fiche', $1, $1, $2 from generate_series(1, 1100) returning id, student_id)
     insert into book_homework_submissions (homework_id, student_id, submitted_at)
     select id, student_id, '2020-01-01T10:00Z' from devoirs`,
    MARIAM,
    person('adam'),
  );
  const tous = await reviews.fetchTeacherReceivedHomeworks(MARIAM);
  expect(tous).toHaveLength(recus.length + 1100);
  expect(tous[0]).toEqual(recus[0]);
  // Taking away the hand-ins is enough: the list is built from them, so homework without one
  // doesn't appear.
  await sql(`delete from book_homework_submissions where submitted_at = '2020-01-01T10:00Z'`);
  // A failed read has to reject, since an empty list would look as if nobody had handed in
  // anything.
  await page.breakDown('GET /rest/v1/book_homework_submissions');
  await expect(reviews.fetchTeacherReceivedHomeworks(MARIAM)).rejects.toThrow();
});

it('counts what nobody has looked at', async () => {
  const nouvelles = recus.filter(({ readAt, reviewedAt }) => !readAt && !reviewedAt);
  // Keeps the comparison below from passing on 0 equals 0.
  expect(nouvelles.length).toBeGreaterThan(0);
  const { countUnseenHomeworks } = await import('./unseen-homeworks');
  expect(await countUnseenHomeworks(MARIAM)).toBe(nouvelles.length);
  await page.breakDown('GET /rest/v1/book_homework_submissions');
  await expect(countUnseenHomeworks(MARIAM)).rejects.toThrow();
});

it('keeps the first reading’s time until the reception is confirmed', async () => {
  const { submissionId, studentId, attachmentUrls: pages } = recu('envoyé');
  await reviews.markHomeworkSubmissionRead(recu('envoyé'), MARIAM);
  const { read_at } = await remise('envoyé');
  // The snapshot still says unread, so this is a real second call. The update only matches rows
  // without a reading time, so it changes nothing and still succeeds.
  expect(await reviews.markHomeworkSubmissionRead(recu('envoyé'), MARIAM)).toMatchObject({ success: true });
  expect(await remise('envoyé')).toMatchObject({ read_at, read_by: MARIAM });
  const reception = { submissionId, studentId, teacherId: MARIAM, status: 'incomplete', pages } as const;
  expect(await reviews.confirmHomeworkReception(reception)).toEqual({ success: true });
  const confirmee = await remise('envoyé');
  expect(confirmee).toMatchObject({ reception_status: 'incomplete', reception_by: MARIAM });
  // Confirming the reception writes its own time as the reading time, too, in place of the first
  // one.
  expect(confirmee.read_at).not.toEqual(read_at);
  await dernierAvis('envoyé', { title: 'Fichiers incomplets', severity: 'warning' });
});

it('counts a work as new when the pages come that were asked for, until it is opened again', async () => {
  const { countUnseenHomeworks } = await import('./unseen-homeworks');
  const avant = await countUnseenHomeworks(MARIAM);
  // Replaces the snapshot, so later lookups in this test see the new row.
  const relire = async () => {
    recus = await reviews.fetchTeacherReceivedHomeworks(MARIAM);
    return recu('incomplet');
  };
  expect(recu('incomplet')).toMatchObject({ readAt: expect.any(String), receptionStatus: 'incomplete' });
  // By a phone whose clock is an hour ahead.
  await sql(
    `update book_homework_submissions set submitted_at = now() + interval '1 hour' where id = $1`,
    recu('incomplet').submissionId,
  );
  // The later hand-in time makes the earlier reading and reception count no longer.
  expect(await relire()).toMatchObject({ readAt: null, receptionStatus: null });
  expect(await countUnseenHomeworks(MARIAM)).toBe(avant + 1);
  await reviews.markHomeworkSubmissionRead(recu('incomplet'), MARIAM);
  // A reading is not dated before its hand-in. With pages stamped 11:00 by the fast phone and
  // opened at 10:00, 11:00 is stored; otherwise the work would count as new again straight away.
  expect((await relire()).readAt).toBe(recu('incomplet').submittedAt);
  expect(await countUnseenHomeworks(MARIAM)).toBe(avant);
  // Lets the stored reception count again; the test about another device needs this work to be
  // marked incomplete.
  await sql(
    `update book_homework_submissions set submitted_at = reception_at where id = $1`,
    recu('incomplet').submissionId,
  );
});

// Each row holds a name, what the teacher sends and the newest notice afterwards. The blank remark
// must come first: it sends no notice, so the earlier one about the reception is still the newest.
// A mark of 0 is a mark and gets told, and of 200 letters the notice takes 120, not counting the
// mark in front.
it.each<[string, Partial<Review>, object]>([
  ['nothing to say', { note: ' ' }, { title: 'Devoir bien reçu' }],
  [
    'a mark of 0',
    { score: 0 },
    { title: 'Devoir corrigé par ton professeur', body: 'Note : 0/20. Ton travail a été corrigé.' },
  ],
  ['a long remark', { note: 'é'.repeat(200), score: 12.5 }, { body: `Note : 12.5/20. ${'é'.repeat(120)}` }],
  [
    'a file',
    { reviewerAttachmentUrl: `https://x.test/storage/v1/object/public/corrections/${MARIAM}/f.pdf` },
    { body: 'Ton travail a été corrigé.' },
  ],
])('corrects homework with %s', async (_cas, review, avis) => {
  expect(await corriger('reçu', review)).toMatchObject({ success: true, told: review.note !== ' ' });
  // Plain homework leaves no evaluation behind. The database gives the mark back as text, so 12.5
  // is compared as '12.5'.
  expect(await remise('reçu')).toMatchObject({
    reviewed_by: MARIAM,
    evaluation_id: null,
    ...(review.score && { score: String(review.score) }),
  });
  await dernierAvis('reçu', avis);
});

it('overwrites nothing that another device has said meanwhile', async () => {
  const { submissionId, studentId, attachmentUrls: pages } = recu('incomplet');
  const vue = { submissionId, studentId, teacherId: MARIAM, pages };
  await corriger('incomplet', { note: 'Revoir le tableau', score: 9 });
  const change = { success: false, code: 'changed' };
  // A device that has seen no correction. The stored time is neither the one it knows nor that of
  // an unanswered try, so its mark of 15 is refused.
  expect(await corriger('incomplet', { score: 15, seenReviewedAt: null })).toMatchObject(change);
  expect(await remise('incomplet')).toMatchObject({ reviewer_note: 'Revoir le tableau', score: '9' });
  expect(await reviews.confirmHomeworkReception({ ...vue, status: 'complete' })).toMatchObject(change);
  // The same answer as the stored one counts as an earlier try that had arrived, so it succeeds;
  // only a different one is a conflict.
  expect(await reviews.confirmHomeworkReception({ ...vue, status: 'incomplete' })).toEqual({ success: true });
});

it('says nothing of pages that the teacher hasn’t seen', async () => {
  const { submissionId, studentId, attachmentUrls: vues } = recu('de Sarah');
  const page2 = 'https://x.test/storage/v1/object/public/homework-submissions/2.jpg';
  // Replaces the pages behind the teacher's back; the snapshot still holds the old ones.
  await sql('update book_homework_submissions set attachment_urls = array[$2] where id = $1', submissionId, page2);
  // The refusal carries the present pages, so that the caller can show them.
  const plus = { success: false, code: 'changed', now: [page2] };
  const reception = { submissionId, studentId, teacherId: MARIAM, status: 'complete', pages: vues } as const;
  expect(await reviews.confirmHomeworkReception(reception)).toEqual(expect.objectContaining(plus));
  expect(await corriger('de Sarah', { note: 'Bien' })).toEqual(expect.objectContaining(plus));
  // Neither refused call has written anything, not even that the work was read.
  expect(await remise('de Sarah')).toMatchObject({ reception_status: null, reviewed_at: null, read_at: null });
  expect(await reviews.confirmHomeworkReception({ ...reception, pages: [page2] })).toEqual({ success: true });
});

it('tells the student once, though the answer to the first try got lost for good', async () => {
  const avis = () =>
    sql('select id from notifications where link = $1', `/my-homework?focus=${homeworkId('de Sarah')}`);
  // Stays null in all tries, because the teacher never saw that the first one was stored.
  const correction = { note: 'Belle récitation', score: 18, seenReviewedAt: null };
  const avant = await avis();
  page.cutAfter('PATCH');
  expect(await corriger('de Sarah', correction)).toMatchObject({ success: false });
  page.reconnect();
  // The service remembers the time of the unanswered try. That makes the stored correction
  // recognisable as its own, and the same words reuse the same time, so no second notice is made.
  expect(await corriger('de Sarah', correction)).toMatchObject({ success: true });
  await vi.waitFor(async () => expect(await avis()).toHaveLength(avant.length + 1));
  // Success has cleared the remembered tries, so a null time no longer fits the stored correction.
  expect(await corriger('de Sarah', { ...correction, note: 'Très belle récitation' })).toMatchObject({
    success: false,
  });
});

describe('the mark of an exam', () => {
  const DEVOIR = 'examen envoyé';
  // Found by the comment that the service builds from the homework's title. The mark is cast to a
  // number here, whereas on the hand-in it is compared as text.
  const evaluations = () =>
    sql<Record<string, unknown>>(
      `select id, program_id, program_label, level, written_score::float as note, comment, exam_part, is_level_exam
       from student_evaluations where comment like 'Test : Contrôle de conjugaison%'`,
    );
  // Runs after the outer setup, whose snapshot it needs for the id. It unties the hand-in and
  // deletes the evaluation, so each test starts with an exam that isn't marked.
  beforeEach(async () => {
    await sql(
      'update book_homework_submissions set evaluation_id = null, reviewed_at = null where id = $1',
      recu(DEVOIR).submissionId,
    );
    await sql(`delete from student_evaluations where comment like 'Test : Contrôle de conjugaison%'`);
  });

  it.each([
    ['answers come', ''],
    ['those of the evaluation get lost', 'POST /rest/v1/student_evaluations'],
    ['those of the hand-in get lost', 'PATCH /rest/v1/book_homework_submissions'],
  ])('counts among the evaluations once, however often it is given: %s', async (_cas, perdues) => {
    // The request gets through and only its answer is lost, so a repeat meets a row that is
    // already there. The first case sets no fault.
    if (perdues) await page.loseAnswers(perdues);
    expect(await corriger(DEVOIR, { score: 12, note: 'Revoir' })).toMatchObject({ success: true });
    expect(await corriger(DEVOIR, { score: 15 })).toMatchObject({ success: true });
    const [evaluation, ...autres] = await evaluations();
    // The evaluation takes the hand-in's id, so the second mark finds and changes it: 12 becomes
    // 15 in one row.
    expect(autres).toEqual([]);
    // No book and no exam programme are set, so it falls under 'other' with the homework's subject
    // as label.
    expect(evaluation).toMatchObject({
      program_id: 'other',
      program_label: 'Langue arabe',
      note: 15,
      is_level_exam: false,
    });
    expect(await remise(DEVOIR)).toMatchObject({ score: '15', evaluation_id: evaluation!.id });
    await dernierAvis(DEVOIR, { title: 'Examen corrigé par ton professeur' });
  });

  // Each row gives the level and part set on the homework, the mark, the evaluation expected and
  // whether saving it would move the student on. A level without a part counts as the full exam.
  // At 15.5 the exam isn't passed, at 16 it is; a passed first half or another level moves nobody.
  it.each([
    [
      'one that closes the present level',
      '2',
      'second_half',
      16,
      { level: 'niveau_2', exam_part: 'second_half' },
      true,
    ],
    ['one of the whole level', '2', null, 17, { level: 'niveau_2', exam_part: 'full' }, true],
    ['one that wasn’t passed', '2', 'second_half', 15.5, { level: 'niveau_2' }, false],
    ['that of its first half', '2', 'first_half', 18, { exam_part: 'first_half' }, false],
    ['one of another level', '-1', 'level_exam', 18, { level: 'tamhidi_b', exam_part: 'full' }, false],
  ])(
    'raises no level by itself, and says where it would: %s',
    async (_cas, level, part, score, attendue, aEnregistrer) => {
      const devoir = [homeworkId(DEVOIR), level, part];
      await sql(
        `update book_homeworks set exam_program = 'nuvrel', exam_level = $2, exam_part = $3 where id = $1`,
        ...devoir,
      );
      expect(await corriger(DEVOIR, { score })).toMatchObject({ success: true });
      const [evaluation] = await evaluations();
      expect(evaluation).toMatchObject({
        program_id: 'nuvrel',
        program_label: null,
        is_level_exam: false,
        ...attendue,
      });
      // Correcting leaves is_level_exam false in every case; this only tells the teacher which
      // evaluation is still to be saved as such.
      expect(await reviews.fetchMarkToSave(recu(DEVOIR), MARIAM)).toBe(aEnregistrer ? evaluation!.id : null);
      // Stands in for the teacher saving the mark, after which nothing is left to do.
      await sql('update student_evaluations set is_level_exam = true where id = $1', evaluation!.id);
      expect(await reviews.fetchMarkToSave(recu(DEVOIR), MARIAM), 'once it is saved there').toBeNull();
      // The student's level and the exam columns go back, as the next cases start from them.
      await sql('update profiles set program_level = 2 where id = $1', person('adam'));
      await sql(
        'update book_homeworks set exam_program = null, exam_level = null, exam_part = null where id = $1',
        devoir[0],
      );
    },
  );

  it('stays as it was changed since where only a remark is added, and follows the remark', async () => {
    expect(await corriger(DEVOIR, { score: 12 })).toMatchObject({ success: true });
    // Changed by SQL and not through the evaluations service, so the hand-in keeps its 12 and the
    // two marks differ on purpose.
    await sql(`update student_evaluations set written_score = 14 where id = $1`, (await evaluations())[0]!.id);
    expect(await corriger(DEVOIR, { note: 'Revoir' })).toMatchObject({ success: true });
    // Without a score the correction sends none to the evaluation, so 14 stays, but the comment is
    // built anew with the remark.
    expect(await evaluations()).toEqual([
      expect.objectContaining({ note: 14, comment: 'Test : Contrôle de conjugaison — Revoir' }),
    ]);
    expect(await remise(DEVOIR)).toMatchObject({ score: '12', reviewer_note: 'Revoir' });
  });

  it('is that of the evaluation on the hand-in, too, after it was changed or deleted there', async () => {
    const { deleteEvaluation, updateEvaluation } = await import('../../programme/grades/evaluations-service');
    expect(await corriger(DEVOIR, { score: 12 })).toMatchObject({ success: true });
    const [{ id }] = (await evaluations()) as [{ id: string }];
    // Unlike a change by SQL, one made through this service reaches the hand-in as well: 12
    // becomes 15 in both places.
    expect(await updateEvaluation(id, { writtenScore: 15 })).toMatchObject({ success: true });
    expect(await remise(DEVOIR)).toMatchObject({ score: '15' });
    // A change that brings no mark must not empty the one on the hand-in.
    expect(await updateEvaluation(id, { comment: 'Bravo' })).toMatchObject({ success: true });
    expect(await remise(DEVOIR)).toMatchObject({ score: '15' });
    expect(await deleteEvaluation(id)).toMatchObject({ success: true });
    expect(await remise(DEVOIR)).toMatchObject({ score: null });
  });

  it('finds the evaluation of a try that was cut in the middle', async () => {
    // The evaluation is written before the hand-in, so this cut leaves an evaluation that the
    // hand-in doesn't point to yet.
    await page.breakDown('PATCH /rest/v1/book_homework_submissions');
    expect(await corriger(DEVOIR, { score: 12 })).toMatchObject({ success: false });
    await page.signIn('prof2@nuvrel.test');
    // With no evaluation noted on the hand-in, the service looks for one under the hand-in's own
    // id, finds that of the first try and changes its 12 to 13.
    expect(await corriger(DEVOIR, { score: 13 })).toMatchObject({ success: true });
    expect(await evaluations()).toEqual([expect.objectContaining({ note: 13 })]);
  });

  // The service reads all three tables before its first write, so a failed read of any one stops
  // it with nothing stored.
  it.each(['book_homework_submissions', 'book_homeworks', 'student_evaluations'])(
    'is written nowhere while %s can’t be read',
    async (table) => {
      await page.breakDown(`GET /rest/v1/${table}`);
      expect(await corriger(DEVOIR, { score: 12 })).toMatchObject({ success: false });
      expect(await evaluations()).toEqual([]);
      expect(await remise(DEVOIR)).toMatchObject({ reviewed_at: null });
    },
  );

  it('is not saved on the hand-in alone when the evaluations refuse it', async () => {
    // Refuses a single request, the one that would create the evaluation.
    const refus = { match: 'POST /rest/v1/student_evaluations', times: 1, status: 403 };
    const url = 'http://127.0.0.1/local/faults';
    await page.backend.handle(new Request(url, { method: 'PUT', body: JSON.stringify(refus) }));
    expect(await corriger(DEVOIR, { score: 12 })).toMatchObject({ success: false, code: 'refused' });
    // The evaluation goes first and its refusal ends the correction, so the hand-in isn't marked
    // without it.
    expect(await remise(DEVOIR)).toMatchObject({ reviewed_at: null });
  });

  // A category matches a programme by its id or by one of its names, here once in French and once
  // in Arabic. An unknown one falls under 'other' and becomes the label itself; without a category
  // the homework's subject does. The part 'level_exam' is stored as 'full'.
  it.each([
    ['Programme Nuvrel', 'level_exam', { program_id: 'nuvrel', program_label: null, exam_part: 'full' }],
    ['برنامج المدينة', 'second_half', { program_id: 'medina', program_label: null, exam_part: 'second_half' }],
    ['Tests de l’été', null, { program_id: 'other', program_label: 'Tests de l’été', exam_part: null }],
    [null, null, { program_id: 'other', program_label: 'Langue arabe', exam_part: null }],
  ])('is one of the programme that the book’s category names: %s, part %s', async (categorie, partie, attendue) => {
    await sql(
      `with livre as (insert into books (title, category, level, kind) values ('Sujet', $2, 'niveau_5', 'test') returning id)
       update book_homeworks set book_id = livre.id, exam_part = $3 from livre where book_homeworks.id = $1`,
      homeworkId(DEVOIR),
      categorie,
      partie,
    );
    expect(await corriger(DEVOIR, { score: 12 })).toMatchObject({ success: true });
    // The homework names no exam programme here, so the level is the book's.
    expect(await evaluations()).toEqual([expect.objectContaining({ ...attendue, level: 'niveau_5' })]);
  });
});
