/*
 * Sends corrections through the real sending code to a test backend with a database, and checks
 * what stands there afterwards. Requests are made to fail, to lose their answers or to meet
 * another device's change halfway, and the same work is then sent again. Further tests read and
 * keep drafts, marks on the device and file labels. One test page serves the whole run, so rows
 * written by one test are still there for the next; counts are therefore mostly compared with
 * those taken just before.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { homeworkId } from '../../../backend/demo/homework';
import { person } from '../../../backend/demo/people';
import { demoId } from '../../../backend/demo/rows';
import { openTestPage } from '../../../testing/test-page';
import { WORK, workStore } from '../../core/offline/work-store';
import { startFormat } from '../marks/tools';
import { fileLabel } from './file-label';
import type { CorrectionSendRequest } from './send-correction';

// Only a web view has the canvas on which pages are drawn.
const buildAnnotatedPdf = vi.fn(async () => new Blob(['%PDF-1.7'], { type: 'application/pdf' }));
// Vitest lifts this call above the imports, but its factory reads a constant of this module. That
// works because send-correction is loaded later, in beforeAll; a static import of it would run the
// factory before the constant exists.
vi.mock('./annotated-pdf', () => ({ buildAnnotatedPdf }));

/**
 * Filled in beforeAll and shared by all tests. The two service variables have type imports alone
 * up here, which load nothing.
 */
let page: Awaited<ReturnType<typeof openTestPage>>;
let sending: typeof import('./send-correction');
let service: typeof import('./corrections-service');

beforeAll(async () => {
  page = await openTestPage();
  sending = await import('./send-correction');
  service = await import('./corrections-service');
});
afterAll(() => page.backend.close());
// Each test starts as the same teacher, whoever the one before had signed in. Tests about other
// people sign in again themselves.
beforeEach(async () => {
  await page.signIn('prof2@nuvrel.test');
});

/**
 * Goes to the backend's database without the app's client, so a test can look at rows or play
 * another device. The values fill $1, $2 and so on in order.
 */
const sql = <T>(text: string, ...values: unknown[]) => page.backend.db.full((tx) => tx.query<T>(text, values));
const copy = (name: string) => demoId(`remise ${name}`);

/**
 * The base of the other requests, which are spread from it and never change it. Its null
 * `seenAnswerAt` says that no answer was seen; opened() puts the hand-in's present one there.
 */
const homework: CorrectionSendRequest = {
  kind: 'homework',
  sourceId: copy('envoyé'),
  studentId: person('adam'),
  teacher: { id: person('mariam'), name: 'Mariam Hassan' },
  title: 'Leçon 3',
  originalUrls: ['https://nuvrel.test/a.jpg'],
  pages: [{ index: 0, src: '', width: 800, height: 600, sourceUrl: 'a.jpg', sourcePage: 1, sourceLabel: 'a.jpg' }],
  annotations: { 0: [] },
  rotations: {},
  seenAnswerAt: null,
  studentLink: '/my-homework',
};
const exam: CorrectionSendRequest = {
  ...homework,
  kind: 'exam',
  sourceId: copy('examen envoyé'),
  studentLink: '/my-exams',
  exam: { homeworkId: homeworkId('examen envoyé'), subject: 'Langue arabe' },
};

/** The same for a teacher who has just opened the work. */
async function opened(request: CorrectionSendRequest): Promise<CorrectionSendRequest> {
  // As text, the time keeps the microseconds that Postgres stores; a JavaScript Date would cut
  // them to milliseconds.
  const [handIn] = await sql<{ url: string; seen: string | null }>(
    'select attachment_url as url, reviewed_at::text as seen from book_homework_submissions where id = $1',
    request.sourceId,
  );
  return { ...request, originalUrls: [handIn!.url], seenAnswerAt: handIn!.seen };
}

/** What stands there for a hand-in: corrections, corrected exams, notices that lead to one of them. */
async function traces(sourceId: string) {
  // The casts to int give plain numbers to compare, whatever the driver makes of a bigint. `->>`
  // yields text, so the id is cast to text for the notices.
  const [row] = await sql(
    `select (select count(*)::int from document_corrections where source_id = $1) as corrections,
       (select count(*)::int from corrected_exams where submission_id = $1) as exams,
       (select count(*)::int from notifications where metadata->>'source_id' = $1::text) as told`,
    sourceId,
  );
  return row;
}

// The last value is the number of corrected exams expected afterwards, not the increase. The third
// case expects 2 because the first has already left one for the same hand-in, so the order of the
// cases counts.
it.each([
  ['POST /rest/v1/document_corrections', exam, 1],
  ['PATCH /rest/v1/book_homework_submissions', homework, 0],
  ['POST /rest/v1/corrected_exams', { ...exam, note: 'Bien' }, 2],
])('is sent once though the answers to %s get lost', async (lost, request, exams) => {
  const before = (await traces(request.sourceId)) as { corrections: number; told: number };
  await page.loseAnswers(lost);
  const sent = await sending.sendCorrection(await opened(request));
  expect(sent).toMatchObject({ success: true, correction: { pageCount: 1, note: request.note ?? null } });
  // The notice may arrive after sendCorrection has returned, hence the waiting. A request repeated
  // with a second effect would show here as 2 more instead of 1.
  await vi.waitFor(async () =>
    expect(await traces(request.sourceId)).toEqual({
      corrections: before.corrections + 1,
      exams,
      told: before.told + 1,
    }),
  );
  const [review] = await sql('select * from book_homework_submissions where id = $1', request.sourceId);
  expect(review).toMatchObject({ reviewed_by: person('mariam'), reviewer_note: request.note ?? null });
});

it('tells the student only when all is written; the next try goes on where this one stopped, also after the app’s end', async () => {
  const { marksKeptFor } = await import('./kept-marks');
  const { freehand, placedText } = await import('../marks/new-marks');
  const hand = { color: '#dc2626', strokeScale: 0.003, format: startFormat(true), diacriticGlyph: '', narrow: true };
  const marks = [freehand('pen', [[10, 10]], hand), placedText('check', [20, 20], hand)];
  const request = await opened({ ...exam, note: 'À revoir', annotations: { 0: marks } });
  const before = (await traces(exam.sourceId)) as Record<string, number>;
  // Forgets the calls of earlier tests; otherwise the count further down would include them.
  buildAnnotatedPdf.mockClear();
  await page.breakDown('POST /rest/v1/corrected_exams');
  expect(await sending.sendCorrection(request)).toMatchObject({ success: false });
  // Corrections are left out here and counted at the end, over both tries together.
  expect(await traces(exam.sourceId)).toMatchObject({ exams: before.exams, told: before.told });

  await page.signIn('prof2@nuvrel.test'); // the service works again
  const device = marksKeptFor('mariam');
  // The marks go through the device's storage and back, as they would after a restart. The second
  // try thus gets equal marks in new objects, and must still be known as the same work.
  await device.keep(exam.pages[0]!, { marks, rotation: 0 });
  const kept = (await device.read(['a.jpg']))(exam.pages[0]!)!;
  const resumed = { ...request, annotations: { 0: kept.marks }, rotations: { 0: kept.rotation } };
  expect(await sending.sendCorrection(resumed)).toMatchObject({ success: true });
  // One drawing for two tries: the second one uses the PDF that the first has made.
  expect(buildAnnotatedPdf).toHaveBeenCalledTimes(1);
  const after = { corrections: before.corrections! + 1, exams: before.exams! + 1, told: before.told! + 1 };
  await vi.waitFor(async () => expect(await traces(exam.sourceId)).toEqual(after));
  // Another device still has the work open. Its teacher is told first, and may then send another copy.
  const elsewhere = await sending.sendCorrection({ ...request, note: 'Bien' });
  // This request still carries the answer time read before the first try, while the hand-in has
  // been answered since. The refusal brings the present time as `now`; sent back as
  // `seenAnswerAt`, it lets the copy through.
  expect(elsewhere).toMatchObject({ success: false, code: 'changed', now: expect.any(String) });
  expect(await traces(exam.sourceId)).toEqual(after);
  const seenAnswerAt = 'now' in elsewhere ? elsewhere.now : null;
  expect(await sending.sendCorrection({ ...request, note: 'Bien', seenAnswerAt })).toMatchObject({ success: true });
  expect(await traces(exam.sourceId)).toMatchObject({ exams: after.exams + 1 });
});

it('tells of a paper that another phone has returned by photo meanwhile, and then sends all the same', async () => {
  const request = await opened({ ...exam, note: 'Relu' });
  const paper = `insert into corrected_exams (student_id, teacher_id, homework_id, submission_id, photo_urls)
    values ($1, $2, $3, $4, '["p"]')`;
  // Written after opened() has read the hand-in, so the request knows nothing of this paper. The
  // second send passes because it carries the time that the refusal told.
  await sql(paper, person('adam'), person('mariam'), exam.exam!.homeworkId, exam.sourceId);
  const told = await sending.sendCorrection(request);
  expect(told).toMatchObject({ success: false, code: 'changed' });
  const seenAnswerAt = 'now' in told ? told.now : null;
  expect(await sending.sendCorrection({ ...request, seenAnswerAt })).toMatchObject({ success: true });
});

it('takes no earlier try of its own for another device’s, though the remark was changed since', async () => {
  const request = await opened({ ...exam, note: 'Bine' });
  await page.breakDown('POST /rest/v1/corrected_exams');
  // This try breaks off at the corrected exam, after opened() has fixed `seenAnswerAt`. The next
  // one has the same time and another remark, and must not be answered with “changed”.
  expect(await sending.sendCorrection(request)).toMatchObject({ success: false });
  await page.signIn('prof2@nuvrel.test'); // the service works again
  expect(await sending.sendCorrection({ ...request, note: 'Bien' })).toMatchObject({ success: true });
});

it('has the time of the try that succeeded, when the first never got as far as writing', async () => {
  const request = await opened({ ...homework, note: 'Le soir, sans réseau' });
  await page.breakDown('POST /api/corrections/upload');
  expect(await sending.sendCorrection(request)).toMatchObject({ success: false });
  await page.signIn('prof2@nuvrel.test'); // the service works again
  // Taken between the two tries: a sending time kept from the first would be earlier and fail. If
  // the send itself fails, the value is false, which the comparison rejects as no number.
  const morning = Date.now();
  const sent = await sending.sendCorrection(request);
  expect(sent.success && Date.parse(sent.correction.sentAt!)).toBeGreaterThanOrEqual(morning);
});

it('leaves pages to be corrected that came while the marked ones were on their way', async () => {
  const request = await opened({ ...homework, note: 'Page 1' });
  const more = `update book_homework_submissions set attachment_urls = array[attachment_url, attachment_url || '?2'],
    submitted_at = now() where id = $1 returning submitted_at`;
  // The order matters: the work is opened, then pages arrive, then it is sent. The correction must
  // bear a time before the arrival, so the moment of sending won't do, or the new pages would seem
  // corrected.
  const [late] = await sql<{ submitted_at: Date }>(more, homework.sourceId);
  const sent = await sending.sendCorrection(request);
  expect(sent.success && Date.parse(sent.correction.correctedAt!)).toBeLessThan(late!.submitted_at.getTime());
});

it('is older than pages that come while it is being written, by a phone whose clock is an hour behind', async () => {
  const request = await opened({ ...homework, note: 'Page 2' });
  // Kept before the stub replaces it. Calling globalThis.fetch inside the stub would make it call
  // itself without end.
  const network = globalThis.fetch;
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    // Acts just before the correction's row is written, when the sending is already under way. The
    // pages are stamped an hour back, so a plain comparison with the present would take them for
    // older than the answer.
    if (call[1]?.method === 'POST' && String(call[0]).includes('document_corrections')) {
      page.reconnect();
      const more = `update book_homework_submissions set submitted_at = now() - interval '1 hour',
        attachment_urls = array[attachment_url, attachment_url || '?3'] where id = $1`;
      await sql(more, homework.sourceId);
    }
    return network(...call);
  });
  expect(await sending.sendCorrection(request)).toMatchObject({ success: true });
  const [open] = await sql(
    'select reviewed_at < submitted_at as waits from book_homework_submissions where id = $1',
    homework.sourceId,
  );
  // What counts is the order of the two stored times: the review has to be the earlier one, so
  // that the work is still waiting.
  expect(open).toEqual({ waits: true });
});

it('replaces no answer unasked that another device gives in the same second', async () => {
  const request = await opened({ ...homework, note: 'Premier' });
  const network = globalThis.fetch;
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    // The other answer lands between the app's last look and its own write. A check made
    // beforehand can't notice it; the condition has to hold in the write itself.
    if (call[1]?.method === 'PATCH') {
      page.reconnect();
      const other = `update book_homework_submissions set reviewed_at = now(), reviewer_note = 'Second' where id = $1`;
      await sql(other, homework.sourceId);
    }
    return network(...call);
  });
  expect(await sending.sendCorrection(request)).toMatchObject({ success: false, now: expect.any(String) });
  // The refusal alone would not prove enough: the other teacher's remark must also still be there.
  const [answer] = await sql('select reviewer_note from book_homework_submissions where id = $1', homework.sourceId);
  expect(answer).toEqual({ reviewer_note: 'Second' });
});

it('refuses a correction of a work that was handed in to another teacher', async () => {
  // Replaces the sign-in of beforeEach, so that the account and the teacher named in the request
  // are the same person, but not the one who was given the work.
  await page.signIn('prof@nuvrel.test');
  const teacher = { id: person('ahmad'), name: 'Ahmad' };
  expect(await sending.sendCorrection({ ...homework, teacher })).toMatchObject({ success: false, code: 'refused' });
});

it('keeps the time of the first opening', async () => {
  const [correction] = await service.fetchCorrections('homework', copy('corrigé'));
  // The teacher reads the correction, the student opens it. markCorrectionViewed drops its result,
  // so the time is read from the database.
  await page.signIn('eleve@nuvrel.test');
  const viewed = async () =>
    (await sql<{ viewed_at: Date }>('select viewed_at from document_corrections where id = $1', correction!.id))[0]!
      .viewed_at;
  await service.markCorrectionViewed(correction!.correctedUrl);
  const first = await viewed();
  await service.markCorrectionViewed(correction!.correctedUrl);
  // expect.anything() does not match null, so the first opening must really have been written. The
  // second call finds no row with an empty `viewed_at` and changes nothing.
  expect([first, await viewed()]).toEqual([expect.anything(), first]);
});

it('reads a draft of the old form, and keeps one', async () => {
  await page.signIn('prof@nuvrel.test');
  const source = copy('cinq photos');
  // The pages are handed over because marks of the old form need them to find their places. The
  // load after saving does without.
  const draft = await service.loadCorrectionDraft('homework', source, homework.pages);
  expect(draft).toMatchObject({
    annotations: { 0: [{ type: 'Rect' }, { type: 'Textbox', text: '✓' }] },
    rotations: { 1: 90 },
  });
  // Saved under the same kind and hand-in, this replaces the old draft: the turn of page 1 goes
  // from 90 to 180.
  await service.saveCorrectionDraft('homework', source, { annotations: {}, rotations: { 1: 180 } });
  expect(await service.loadCorrectionDraft('homework', source)).toMatchObject({ rotations: { 1: 180 } });
});

it('keeps marks on the device for the teacher who made them', async () => {
  const { marksKeptFor } = await import('./kept-marks');
  const [first] = homework.pages;
  // Both teachers look for the same page of the same file, so nothing but the name given to
  // marksKeptFor can keep their marks apart.
  const [mine, others] = [marksKeptFor('mariam'), marksKeptFor('ahmad')];
  const found = async (device: typeof mine) => (await device.read(['a.jpg']))(first!)?.rotation;
  expect(await mine.keep(first!, { marks: [], rotation: 90 })).toBe(true);
  expect([await found(mine), await found(others)]).toEqual([90, undefined]);
});

it('says so while the device has no room for marks, and keeps them once it has', async () => {
  const { keepUnsafe, marksKeptFor } = await import('./kept-marks');
  const [first] = homework.pages;
  // Makes each write to IndexedDB fail as on a full device, while reading still works. The real
  // method must be back before keepUnsafe can succeed.
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  const device = marksKeptFor('mariam');
  expect([await device.keep(first!, { marks: [], rotation: 180 }), await keepUnsafe()]).toEqual([false, false]);
  full.mockRestore();
  expect(await keepUnsafe()).toBe(true);
  // 180 differs from the 90 of the test before, so an older entry for this page can't pass for the
  // new one.
  expect((await device.read(['a.jpg']))(first!)?.rotation).toBe(180);
});

it('knows which correction went back from this device, or that one did: a former app noted no more', async () => {
  const { marksKeptFor } = await import('./kept-marks');
  const device = marksKeptFor('yahya');
  await device.sent(['a.jpg', 'b.jpg'], 'first.pdf');
  const store = await workStore('nuvrel-corrections')();
  // Takes away the note of which correction went back last and leaves the rest, as a former app
  // would have it. For b.jpg any correction then counts as sent; for a.jpg, first.pdf does and
  // second.pdf does not; c.jpg was never sent.
  await store.delete(WORK, ['yahya', 'b.jpg', 'last']);
  const known = [
    ['a.jpg', 'first.pdf'],
    ['a.jpg', 'second.pdf'],
    ['b.jpg', 'first.pdf'],
    ['c.jpg', 'first.pdf'],
  ].map(([file, correction]) => device.hasSent([file!], correction!));
  expect(await Promise.all(known)).toEqual([true, false, true, false]);
});

it.each([
  ['marks', { 0: [{ type: 'Line' }] }, true],
  ['a remark alone', {}, false],
])('knows whether a correction had %s', async (note, annotations, marked) => {
  // The cast is needed because a type alone is no complete mark. It is enough here: hasMarks asks
  // whether the stored marks differ from an empty object, and reads none of them.
  const request = await opened({ ...homework, annotations: annotations as typeof homework.annotations, note });
  const sent = await sending.sendCorrection(request);
  expect(sent.success && (await service.hasMarks(sent.correction))).toBe(marked);
});

it('lets the marks of a sent work go after some months, unless it was opened again', async () => {
  const { marksKeptFor } = await import('./kept-marks');
  const device = marksKeptFor('mariam');
  const place = (sourceUrl: string) => ({ sourceUrl, sourcePage: 1 });
  const works = ['unsent', 'sent', 'reopened', 'recent'];
  for (const url of works) await device.keep(place(url), { marks: [], rotation: 90 });
  const day = 24 * 3_600_000;
  // Two works were sent 100 days ago and one 80 days ago, so the limit is tried from both sides.
  // Reading “reopened” afterwards saves it despite its 100 days, and “unsent” has no sending from
  // which to count. Of the four, just “sent” is gone.
  await device.sent(['sent', 'reopened'], null, Date.now() - 100 * day);
  await device.sent(['recent'], null, Date.now() - 80 * day);
  await device.read(['reopened']);
  await device.sent(['another'], null);
  const found = await device.read(works);
  expect(works.filter((url) => found(place(url)))).toEqual(['unsent', 'reopened', 'recent']);
});

it('keeps marks for which the device had no room, and says so until they are safe', async () => {
  const { marksKeptFor } = await import('./kept-marks');
  const [device, [first]] = [marksKeptFor('mariam'), homework.pages];
  const second = { ...first!, sourcePage: 2 };
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('no room', 'QuotaExceededError');
  });
  // False means not yet stored, not lost: the next line still reads the marks, while every write
  // fails.
  expect(await device.keep(first!, { marks: [], rotation: 90 })).toBe(false);
  expect((await device.read(['a.jpg']))(first!)?.rotation).toBe(90); // the tool was closed, and is opened again
  full.mockRestore();
  // Keeping another page succeeds, and the result is true only once the first page is stored too.
  expect(await device.keep(second, { marks: [], rotation: 0 })).toBe(true);
  // Drops the loaded modules, and with them whatever they hold in memory. The import that follows
  // starts afresh, so the turn of 90 can come from nowhere but the device's storage.
  vi.resetModules(); // the app has ended
  const next = (await import('./kept-marks')).marksKeptFor('mariam');
  expect((await next.read(['a.jpg']))(first!)?.rotation).toBe(90);
});

// The query is cut off and %20 decoded; a lone % is no valid escape, and the name stays as it is.
// Of 70 letters 56 remain, which makes 60 characters with “.pdf”. A name that is a bare UUID gives
// an empty label, and an address without a name gives “fichier”.
it.each([
  ['https://x.test/a/photo%201.jpg?token=1', 'photo 1.jpg'],
  ['https://x.test/a/100%.jpg', '100%.jpg'],
  [`https://x.test/${'a'.repeat(70)}.pdf`, `${'a'.repeat(56)}.pdf`],
  ['https://x.test/24eeb530-7b8f-8c4f-a578-e872dfce3277.pdf', ''],
  ['https://x.test/', 'fichier'],
])('calls the file at %s “%s”', (address, label) => expect(fileLabel(address)).toBe(label));
