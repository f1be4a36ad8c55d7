/*
 * Runs the service for moved and missed lessons against a test backend with demo data, and checks
 * its answers, the rows that are stored and the notices that are sent. All tests share one
 * database and build on each other: the lesson that one of them moves stays moved, and later ones
 * count on that, so their order matters. Where a test needs a lesson again afterwards, it puts it
 * back itself. Lost answers and failing calls are played by replacing fetch or by breaking a part
 * of the backend.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { DemandeDeRattrapage } from './make-up-service';

const SESSION = sessionId('arabe-binome');
const COURS = lessonId('arabe-binome', '0/1');
/**
 * The lesson that was added for one that the teacher missed, lesson 1/1 of the same session; other
 * rules hold for moving it.
 */
const AJOUTE = lessonId('arabe-binome', 'rattrapage');
const JOUR = 24 * 3_600_000;

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Loaded only after the page is open. The import of its type at the top is erased and runs
 * nothing.
 */
let service: typeof import('./make-up-service');

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./make-up-service');
  // Today may be any day of the week: the teacher gives lessons on each, at any hour.
  await sql('update teachers set prayer_times = null');
  // The join without a condition gives each teacher seven rows, one for each day from 0 to 6.
  await sql(`insert into teacher_availability (teacher_id, day_of_week, start_hour, end_hour)
    select id, dow, 0, 24 from teachers, generate_series(0, 6) dow`);
});
afterAll(() => page.backend.close());

const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));
/**
 * Finds the requests through the lesson they are about, the oldest first: the tests take the
 * latest one with at(-1).
 */
const demandes = () =>
  sql<{ id: string; mode: string; status: string; new_course_id: string | null }>(
    `select r.id, mode, r.status, new_course_id from rattrapage_requests r join courses c on c.id = original_course_id
     where session_id = $1 order by r.created_at`,
    SESSION,
  );
const coursDe = async (id: string) => (await sql('select status, absence_kind from courses where id = $1', id))[0];
/**
 * The list grows from test to test, so a test either empties it first, compares its length or
 * looks at its last entry.
 */
const avisAuBureau = () => page.backend.sent.filter(({ kind }) => kind === 'notice').map(({ data }) => data);

/** About noon, on the day of the week on which the demo has no lesson of Mariam. */
function libre(semaines = 0): string {
  // Five days ahead is well past the 24 hours of notice. Whole weeks are added to that: libre(1)
  // is 12 days ahead, libre(8) is 61, and libre(-3) is 16 days ago, which serves as the start of a
  // range.
  const date = new Date(Date.now() + (5 + 7 * semaines) * JOUR);
  date.setUTCHours(11, 0, 0, 0);
  return date.toISOString();
}
/**
 * Each call makes a new id, which becomes the id of the stored request. To try the same request
 * again, a test must reuse the object.
 */
const demande = (champs: Partial<DemandeDeRattrapage> = {}): DemandeDeRattrapage => ({
  id: crypto.randomUUID(),
  sessionId: SESSION,
  originalCourseId: COURS,
  studentId: person('adam'),
  absentId: person('adam'),
  requestedDate: libre(),
  requestedDurationMin: 60,
  mode: 'reschedule',
  ...champs,
});

/** The backend does its work, but the answers to these calls are lost. */
function perdreLesReponses(adresse: string): void {
  const reseau = globalThis.fetch;
  vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
    // The real call has to finish before the error is thrown: the backend has then stored its
    // work, and only the caller doesn't know. Calls other than POST are still answered.
    const reponse = await reseau(...appel);
    if (String(appel[0]).includes(adresse) && appel[1]?.method === 'POST') throw new TypeError('Failed to fetch');
    return reponse;
  });
}

// Before each test, as some of them sign in as a teacher or a parent on the way.
beforeEach(async () => {
  await page.signIn('eleve@nuvrel.test');
});

const debutDe = async (id: string) =>
  (await sql<{ course_date: Date }>('select course_date from courses where id = $1', id))[0]!.course_date;
/** As if the lesson had never been moved. */
async function defaire(acceptee: { id: string; new_course_id: string | null }, cours: string): Promise<void> {
  // The request holds the id of the new lesson, so it goes before that lesson does. The old lesson
  // also loses its own teacher, which one of the tests sets.
  await sql('delete from rattrapage_requests where id = $1', acceptee.id);
  await sql('delete from courses where id = $1', acceptee.new_course_id);
  await sql(`update courses set status = 'scheduled', absence_kind = null, teacher_id = null where id = $1`, cours);
}
/** Mariam gives a lesson to somebody else. */
const pris = async (cours = lessonId('coran-sarah', '1/1')) => (await debutDe(cours)).toISOString();

it('refuses a time that was taken just now, or after the session, and stores nothing', async () => {
  // Gives true when the request went through, so that a text match on it fails.
  const refus = async (champs: Partial<DemandeDeRattrapage>) => {
    const resultat = await service.requestRattrapage(demande(champs));
    return resultat.success || resultat.error;
  };
  expect(await refus({ requestedDate: await pris() })).toMatch(/ \(heure de Paris\) est déjà réservé/);
  // 61 days ahead lies beyond the end of the session.
  expect(await refus({ requestedDate: libre(8) })).toMatch(/^Ce report tombe après la fin de votre session/);
  // This lesson starts too soon to be moved; the last test declares an absence for the same one.
  expect(await refus({ originalCourseId: lessonId('arabe-binome', '0/0') })).toMatch(/la règle des 24 heures/);
  expect(await refus({ originalCourseId: crypto.randomUUID() })).toBe('Cours introuvable');
  expect(await demandes()).toEqual([]);
  expect(avisAuBureau()).toEqual([]);
});

it('looks at the planning of who gives the lesson, when that isn’t the session’s teacher', async () => {
  // From here on the lesson has a teacher of its own, and the free times must be looked up for him
  // instead of the session's teacher.
  await sql('update courses set teacher_id = $2 where id = $1', COURS, person('ahmad'));
  // Mariam is taken at both times, Ahmad isn't; but Lina, who learns here too, is in one of her own lessons.
  const surLina = await service.requestRattrapage(
    demande({ requestedDate: await pris(lessonId('coran-lina', '0/1')) }),
  );
  expect(surLina).toMatchObject({ error: expect.stringMatching(/est déjà réservé/) });
  const voulue = demande({ requestedDate: await pris() });
  expect(await service.requestRattrapage(voulue)).toEqual({ success: true, accepted: true });
  const [acceptee] = await demandes();
  expect(acceptee).toMatchObject({ status: 'accepted' });

  await defaire(acceptee!, COURS);
  // Emptied in place, because the next test expects exactly one notice to the office.
  page.backend.sent.length = 0;
});

it('moves a lesson once, though every answer is lost, and tells the office once', async () => {
  const voulue = demande({ reason: 'Examen' });
  // Matches any address that contains this word. The service is still expected to report success,
  // so it can't rely on the answer to its POST.
  perdreLesReponses('rattrapage');
  expect(await service.requestRattrapage(voulue)).toEqual({ success: true, accepted: true });
  page.reconnect();
  const [acceptee, ...autres] = await demandes();
  expect(acceptee).toMatchObject({ id: voulue.id, mode: 'reschedule', status: 'accepted' });
  expect(autres).toEqual([]);
  // The list must hold this one notice and no more, though the service got no answer. The time
  // ends in :00 because the request is for a full hour in UTC and Paris is whole hours away from
  // it.
  expect(avisAuBureau()).toEqual([
    expect.objectContaining({
      kind: 'rattrapage',
      focusId: voulue.id,
      details: expect.stringMatching(/^Demande de rattrapage → \d\d .*:00 \(motif : Examen\)$/),
    }),
  ]);
  // The old lesson is kept as a justified absence of the student, and the new one stands beside it
  // as a lesson of its own. It stays that way for the tests below.
  expect(await coursDe(COURS)).toEqual({ status: 'absent_justified', absence_kind: 'student' });
  expect(await coursDe(acceptee!.new_course_id!)).toEqual({ status: 'scheduled', absence_kind: null });
});

it('makes up for a lesson once, whichever phone asks', async () => {
  const [autre, nombre] = [demande({ requestedDate: libre(1) }), (await demandes()).length];
  // The test before has moved this lesson, so it is no longer scheduled and is refused before its
  // quota or the new time matter.
  expect(await service.requestRattrapage(autre)).toMatchObject({ error: "Ce cours n'est plus prévu." });
  const { backendClient } = await import('../../core/backend-client');
  // Goes round the service and writes to the table directly. 42501 is the PostgreSQL code for a
  // missing privilege: the database itself must refuse, not only the checks in the app.
  const directe = backendClient.from('rattrapage_requests').insert({
    original_course_id: COURS,
    student_id: autre.studentId,
    requested_date: autre.requestedDate,
  });
  expect((await directe).error).toMatchObject({ code: '42501' });
  const originalCourseId = lessonId('arabe-binome', '1/0');
  // This lesson is still planned, but the start that the caller saw isn't the one it has now. The
  // request must not go through on an outdated view.
  const deplace = { ...autre, originalCourseId, originalCourseDate: '2026-01-01T10:00:00Z' };
  expect(await service.requestRattrapage(deplace)).toMatchObject({ code: 'changed' });
  expect(await demandes()).toHaveLength(nombre);
});

it('counts the lesson’s absence, but not the move of one that was added for the teacher', async () => {
  // The one that is used is the lesson moved two tests above.
  expect(await service.getSessionQuotaInfo(SESSION)).toEqual({ used: 1, quota: 3, remaining: 2, allowed: true });
  const manque = await debutDe(lessonId('arabe-binome', '1/1'));
  const voulue = demande({ originalCourseId: AJOUTE });
  // The week of the missed lesson is compared before anything else, so this is the refusal that
  // shows, though the date is also far beyond the session.
  const ailleurs = await service.requestRattrapage({ ...voulue, requestedDate: libre(8) });
  expect(ailleurs).toMatchObject({ error: expect.stringContaining('la même semaine que le cours manqué') });
  // Four hours after the start of the missed lesson, to stay within its week.
  const requestedDate = new Date(manque.getTime() + 4 * 3_600_000).toISOString();
  expect(await service.requestRattrapage({ ...voulue, requestedDate })).toEqual({ success: true, accepted: true });
  expect((await demandes()).map(({ status }) => status)).toEqual(['accepted', 'accepted']);
  // There are two accepted requests now but still one absence, as the student didn't miss the
  // lesson that was added for the teacher.
  expect(await service.getSessionQuotaInfo(SESSION)).toMatchObject({ used: 1 });

  // It moved itself: one absence, the teacher's, made up for where it is now, whoever looks.
  const { getCoursesInRange } = await import('../../core/lessons/courses-service');
  // Gives the missed lesson and the added one in this order, whatever order the service returns
  // them in.
  const lire = async (...qui: (string | null)[]) => {
    const cours = await getCoursesInRange(libre(-3), libre(4), ...qui);
    return [lessonId('arabe-binome', '1/1'), AJOUTE].map((id) => cours.find((c) => c.id === id));
  };
  // The service writes the same instant with an offset instead of Z.
  const date = requestedDate.replace('.000Z', '+00:00');
  const attendu = [
    { status: 'reported', rescheduledToDate: date, rescheduledMode: null },
    { status: 'scheduled', date, rescheduledToDate: null, rescheduledMode: 'reschedule', rescheduleKind: 'week' },
  ];
  expect(await lire(person('adam'))).toMatchObject(attendu);
  // The sign-in is awaited while the arguments are built, so the lessons are already read as the
  // teacher.
  expect(await lire(null, await page.signIn('prof2@nuvrel.test'))).toMatchObject(attendu);
});

it.each([
  ['gives no answer', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['is down', () => Promise.resolve(new Response(null, { status: 503 }))],
])(
  'goes on with a request whose first try got no answer, and has it accepted though the site %s',
  async (_cas, dit) => {
    const originalCourseId = lessonId('arabe-binome', '1/0');
    const voulue = demande({ originalCourseId, requestedDate: libre(1) });
    // Stores the request under the id that the service is about to send, as a first try does whose
    // answer was lost. The service has to carry on with this row instead of failing on it or
    // adding another.
    await sql(
      `insert into rattrapage_requests (id, original_course_id, student_id, requested_date, requested_duration_min, mode)
     values ($1, $2, $3, $4, 60, 'reschedule')`,
      voulue.id,
      originalCourseId,
      voulue.studentId,
      voulue.requestedDate,
    );
    const reseau = globalThis.fetch;
    vi.stubGlobal('fetch', (...appel: Parameters<typeof fetch>) => {
      if (!String(appel[0]).includes('auto-accept')) return reseau(...appel);
      // Restores the network within the first failing call, so the next try reaches the backend.
      // Only setTimeout is faked, which lets the test skip the pause before that try while all
      // else runs in real time.
      page.reconnect(); // for a moment only
      vi.useFakeTimers({ toFake: ['setTimeout'] });
      return dit();
    });
    // The request is stored, but nobody knows yet whether it was accepted, so the answer doesn't
    // claim it. The acceptance follows in the background.
    expect(await service.requestRattrapage(voulue)).toEqual({ success: true, accepted: false });
    await vi.advanceTimersByTimeAsync(3_000);
    // The checks below wait for the background work on the real clock, so the timers must be real
    // again.
    vi.useRealTimers();
    await vi.waitFor(() => expect(avisAuBureau().at(-1)).toMatchObject({ focusId: voulue.id }));
    const acceptee = { id: voulue.id, status: 'accepted' };
    await vi.waitFor(async () => expect((await demandes()).at(-1)).toMatchObject(acceptee), 5_000);
    // Puts the lesson back, as the second case asks for the same lesson and the same time.
    await defaire((await demandes()).at(-1)!, originalCourseId);
  },
);

it('leaves what the site can’t accept to the office, one request at a time', async () => {
  const originalCourseId = lessonId('arabe-binome', '2/1');
  await page.breakDown('auto-accept');
  const fin = demande({ originalCourseId, mode: 'end_of_session', requestedDate: libre(3) });
  expect(await service.requestRattrapage(fin)).toEqual({ success: true, accepted: false });
  // Refused for the request that still waits. Nothing is stored for it either: the last row below
  // is still the first request.
  const seconde = await service.requestRattrapage(demande({ originalCourseId }));
  expect(seconde).toMatchObject({ error: expect.stringContaining('déjà une demande de report en attente') });
  expect((await demandes()).at(-1)).toMatchObject({ id: fin.id, status: 'pending', mode: 'end_of_session' });

  const { fetchTeacherWeek } = await import('../slots/teacher-week-service');
  const attendu = new Date(fin.requestedDate);
  const [de, a] = [-JOUR, JOUR].map((ecart) => new Date(attendu.getTime() + ecart));
  // The planning asked for is that of a teacher who doesn't give this session. The time that was
  // asked for must still be taken in it, since the student can't be in two lessons at once.
  const { busy } = await fetchTeacherWeek(person('ahmad'), SESSION, de!, a!);
  expect(busy, 'the student may be taken then, whoever teaches').toContainEqual(
    expect.objectContaining({ start: attendu, durationMin: 60 }),
  );

  const { fetchCoursesInRange } = await import('../../core/lessons/courses-service');
  // Lists the lessons of a student that wait for an answer; the empty arrays drop the others.
  const quiAttendent = async (eleve: 'adam' | 'lina') =>
    (await fetchCoursesInRange(libre(-3), libre(4), person(eleve))).flatMap((c) => (c.awaitsAnswer ? c.id : []));
  expect(await quiAttendent('adam')).toEqual([originalCourseId]);
  await page.signIn('parent@nuvrel.test');
  expect(await quiAttendent('lina'), 'who learns with Adam waits, too').toEqual([originalCourseId]);
  const devient = (status: string) => sql('update courses set status = $2 where id = $1', originalCourseId, status);
  await devient('absent_unjustified');
  expect(await quiAttendent('lina'), 'its hour has passed without an answer').toEqual([originalCourseId]);
  await devient('scheduled');
  // Closes the request. The next test asks about the same lesson for the same student and would
  // otherwise be refused because one is waiting.
  await sql(`update rattrapage_requests set status = 'refused' where id = $1`, fin.id);
});

it('lets a request pass whose quota can’t be read, and says nothing of that quota', async () => {
  await page.breakDown('course_reports');
  // Asked for directly, the quota fails with an error. Within a request the same failure counts as
  // an unknown quota, which refuses nothing: only a quota that was read and is used up does.
  await expect(service.getSessionQuotaInfo(SESSION)).rejects.toThrow();
  const fin = { mode: 'end_of_session', requestedDate: libre(3) } as const;
  const voulue = demande({ ...fin, originalCourseId: lessonId('arabe-binome', '2/1') });
  expect(await service.requestRattrapage(voulue)).toMatchObject({ success: true });
});

it('declares an absence that stays counted, once, and tells the teacher alone', async () => {
  const courseId = lessonId('arabe-binome', '0/0');
  const courseDate = (await debutDe(courseId)).toISOString();
  const absence = { courseId, courseDate, studentId: person('adam'), reason: 'Fièvre' };
  // As with a move, a start that no longer fits is turned down, and the answer brings the present
  // one along.
  const deplace = await service.declareCountedAbsence({ ...absence, courseDate: '2026-01-01T10:00:00Z' });
  expect(deplace).toMatchObject({ code: 'changed', now: expect.any(String) });
  const avant = avisAuBureau().length;
  perdreLesReponses('declare-absence');
  expect(await service.declareCountedAbsence(absence)).toEqual({ success: true });
  page.reconnect();
  // The second declaration finds the absence already there and still reports success, but it must
  // not tell the teacher again: the query below expects a single row.
  expect(await service.declareCountedAbsence(absence)).toEqual({ success: true });
  expect(await coursDe(courseId)).toEqual({ status: 'absent_unjustified', absence_kind: 'student' });
  // Looks for the reason as well, so that other notices to this teacher don't count.
  const avis = await sql(
    `select metadata ->> 'comment' as comment from notifications
     where user_id = $1 and metadata ->> 'kind' = 'student_absent' and metadata ->> 'comment' = 'Fièvre'`,
    person('mariam'),
  );
  expect(avis).toHaveLength(1);
  // The office hears nothing of an absence that is only declared.
  expect(avisAuBureau()).toHaveLength(avant);
  const refusee = await service.declareCountedAbsence({ ...absence, courseId: lessonId('arabe-binome', '0/-1') });
  expect(refusee).toMatchObject({ success: false, error: "Ce cours n'est plus prévu." });
});
