/*
 * Runs the absence, prayer-change and request-list services against the backend of a test page,
 * then checks three things: what they answer, which rows are stored, and what the office is told.
 * Setup opens the page once for the whole run; before each test both request tables and the sent
 * messages are emptied and the teacher signs in again. Tests imitate lost connections through the
 * page and decisions of the office through plain SQL, so the services meet the states that a real
 * phone would.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Only the type is taken here. The module itself is loaded in beforeAll once openTestPage has
 * finished, so nothing in it runs before the page exists; a normal import at the top would run
 * first.
 */
let absences: typeof import('../absences/teacher-absence-service');
let prayers: typeof import('../prayer-times/prayer-change-requests');
let list: typeof import('./teacher-requests');

beforeAll(async () => {
  page = await openTestPage();
  absences = await import('../absences/teacher-absence-service');
  prayers = await import('../prayer-times/prayer-change-requests');
  list = await import('./teacher-requests');
});
afterAll(() => page.backend.close());

const ahmad = person('ahmad');
const sql = <T>(text: string, ...values: unknown[]) => page.backend.db.full((tx) => tx.query<T>(text, values));
/**
 * Gives the summary of each notice sent since the last reset. The tests poll it because a notice
 * may arrive after the service has already answered.
 */
const told = () =>
  page.backend.sent.filter(({ kind }) => kind === 'notice').map(({ data }) => (data as { summary?: string }).summary);
/**
 * Sees pending rows only, so an empty result can also mean that a request was decided, not
 * deleted.
 */
const stored = () =>
  sql<{ kind: string; reason: string }>(`select kind, reason from teacher_absence_requests where status = 'pending'`);

beforeEach(async () => {
  await sql('delete from teacher_absence_requests');
  await sql('delete from prayer_change_requests');
  // Setting the length to 0 empties the very array that the backend holds and that told reads.
  page.backend.sent.length = 0;
  await page.signIn('prof@nuvrel.test');
});

/**
 * A function, so that each call gets a fresh id: two calls stand for two phones asking for the
 * same thing. The far date keeps the request clear of the past-date refusal, and the spaces around
 * the reason show that it is stored trimmed.
 */
const leave = () => ({
  id: crypto.randomUUID(),
  teacherId: ahmad,
  kind: 'full_day' as const,
  absenceDate: '2999-10-25',
  courseId: null,
  courseLabel: null,
  reason: ' Mariage ',
});

it('stores one request for all tries of a form, as it was last filled in, and tells the office', async () => {
  const asked = leave();
  // The first try ends in no_answer. The second sends the same id with another kind, and the
  // single row left must carry the later content: course, not full_day.
  page.cutAfter('POST', 'teacher_absence_requests');
  expect(await absences.createTeacherAbsenceRequest(asked)).toMatchObject({ success: false, code: 'no_answer' });
  page.reconnect();
  const course = { kind: 'course' as const, courseId: lessonId('tajwid-groupe', '0/1'), courseLabel: '19:00 — Tajwîd' };
  expect(await absences.createTeacherAbsenceRequest({ ...asked, ...course })).toEqual({ success: true, id: asked.id });
  expect(await stored()).toEqual([{ kind: 'course', reason: 'Mariage' }]);
  await expect
    .poll(told)
    .toEqual(["Demande d'absence — Cours précis le vendredi 25 octobre — 19:00 — Tajwîd · Motif : « Mariage »"]);
});

// The reason ' ab ' has four characters but only two once trimmed, so the length has to be judged
// after trimming.
it.each([
  ['a reason of two letters', { reason: ' ab ' }, /^reason_required/],
  ['a day that is over', { absenceDate: '2026-01-01' }, /^past_date/],
])('stores nothing for %s', async (_case, change, error) => {
  const refused = await absences.createTeacherAbsenceRequest({ ...leave(), ...change });
  expect(refused).toMatchObject({ success: false, error: expect.stringMatching(error) });
  expect(await stored()).toEqual([]);
});

it('asks for the same absence once, whichever phone it comes from', async () => {
  const lesson = (name: string) => ({
    ...leave(),
    kind: 'course' as const,
    courseId: lessonId('tajwid-groupe', name),
  });
  // Each round asks twice under different ids, so the duplicate is recognised by teacher, day and
  // lesson. The whole day, lesson 0/1 and lesson 0/2 count as three separate requests on the same
  // date.
  for (const ask of [leave, () => lesson('0/1'), () => lesson('0/2')]) {
    expect(await absences.createTeacherAbsenceRequest(ask())).toMatchObject({ success: true });
    expect(await absences.createTeacherAbsenceRequest(ask())).toMatchObject({ code: 'duplicate' });
  }
  // A rejected request no longer blocks: the same whole day can be asked for again.
  await sql(`update teacher_absence_requests set status = 'rejected'`);
  expect(await absences.createTeacherAbsenceRequest(leave())).toMatchObject({ success: true });
});

it('takes a request back once, whatever phone or lost answer it comes from, but none that is decided', async () => {
  const asked = leave();
  await absences.createTeacherAbsenceRequest(asked);
  // The answer to the first delete is lost, yet the call reports success. The second call finds no
  // row left and must report success as well.
  await page.loseAnswers('DELETE /rest/v1/teacher_absence_requests', 1);
  expect(await absences.cancelTeacherAbsenceRequest(asked.id)).toEqual({ success: true });
  expect(await absences.cancelTeacherAbsenceRequest(asked.id)).toEqual({ success: true });
  expect(await stored()).toEqual([]);

  await absences.createTeacherAbsenceRequest(asked);
  await sql(`update teacher_absence_requests set status = 'approved'`);
  expect(await absences.cancelTeacherAbsenceRequest(asked.id)).toMatchObject({
    success: false,
    error: "Cette demande n'est plus annulable.",
  });
});

it('names the lessons that a whole day had when it was asked for', async () => {
  const day = '2030-10-25';
  // At two hours ahead of UTC, 22:30Z on the 24th is 00:30 on the 25th and 21:30Z is 23:30, so
  // both lessons belong to the local day although their UTC dates differ. The third lies on the
  // same day but is given to another teacher, and must stay out.
  const [early, late, colleague] = ['0/0', '0/1', '0/2'].map((name) => lessonId('tajwid-groupe', name));
  await sql(`update courses set course_date = '2030-10-24T22:30Z' where id = $1`, early);
  await sql(`update courses set course_date = '2030-10-25T21:30Z', status = 'done' where id = $1`, late);
  await sql(
    `update courses set course_date = '2030-10-25T17:00Z', teacher_id = $2 where id = $1`,
    colleague,
    person('mariam'),
  );
  const asked = { ...leave(), absenceDate: day };
  await absences.createTeacherAbsenceRequest(asked);
  const [request] = await absences.fetchMyAbsenceRequests(ahmad);
  expect(request!.lessons.map(({ id }) => id)).toEqual([early, late]);
  expect(request!.lessons[0]!.studentNames).toEqual(['Sarah Collins', 'Youssef Amrani', 'Rayan Cherif', 'Omar Diallo']);

  // Moves the moment of asking to after the early lesson, which then drops out; the late one is
  // still ahead and stays.
  await sql(`update teacher_absence_requests set created_at = '2030-10-25T08:00Z'`);
  expect((await absences.fetchMyAbsenceRequests(ahmad))[0]!.lessons.map(({ id }) => id)).toEqual([late]);
});

it('asks for one change of a prayer at a time, and lists what waits first', async () => {
  const change = {
    id: crypto.randomUUID(),
    teacherId: ahmad,
    prayer: 'asr' as const,
    currentTime: '15:15',
    currentDuration: 15,
    proposedTime: '15:30',
    proposedDuration: 30,
    reason: ' ',
  };
  await page.loseAnswers('POST /rest/v1/prayer_change_requests', 1);
  expect(await prayers.createPrayerChangeRequest(change)).toEqual({ success: true, id: change.id });
  // Repeating the same request under the same id succeeds. A new id for the same prayer is a
  // duplicate, and so is the same id with another proposed time: unlike an absence, a stored
  // prayer change is not overwritten by a later try.
  expect(await prayers.createPrayerChangeRequest(change)).toEqual({ success: true, id: change.id });
  const second = { ...change, id: crypto.randomUUID() };
  expect(await prayers.createPrayerChangeRequest(second)).toMatchObject({ code: 'duplicate' });
  expect(await prayers.createPrayerChangeRequest({ ...change, proposedTime: '15:00' })).toMatchObject({
    code: 'duplicate',
  });
  await expect.poll(told).toContain('Demande modif horaire prière (asr) → 15:30');

  // The absence is asked for after the prayer change and then rejected, so it is the newer of the
  // two. It still comes second, which shows that waiting outranks date.
  await absences.createTeacherAbsenceRequest(leave());
  await sql(`update teacher_absence_requests set status = 'rejected', reviewer_note = 'Non'`);
  const requests = await list.fetchTeacherRequests(ahmad);
  expect(requests.map(({ kind, status }) => [kind, status])).toEqual([
    ['prayer', 'pending'],
    ['full_day', 'rejected'],
  ]);
  expect(list.requestsUnder('decided', requests)).toMatchObject([{ officeNote: 'Non' }]);
  // With the connection cut, the list read earlier is given again unchanged. A backend that
  // answers with a failure is another matter: the whole read must then reject.
  page.cut();
  expect(await list.fetchTeacherRequests(ahmad)).toEqual(requests);
  page.reconnect();
  await page.breakDown('GET /rest/v1/prayer_change_requests');
  await expect(list.fetchTeacherRequests(ahmad)).rejects.toThrow();
});
