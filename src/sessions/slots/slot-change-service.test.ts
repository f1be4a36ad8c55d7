/*
 * Runs the slot-change service against a test page whose backend has a real database, and checks
 * both what the service answers and which rows are left behind. The tests share that database and
 * build on each other: the second one creates the approved request that the fourth withdraws, and
 * the third leaves the session on another day, which the fifth puts back first. They therefore
 * have to run in the order in which they are written. Two of them replace the global fetch, to
 * lose an answer or to let something happen while the request is under way.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { sessionId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';
import { parisDayOfWeek } from '../../core/time/paris';
import type { DemandeDeCreneaux } from './slot-change-service';
import { type WeeklySlot, normalizeWeeklySlots, toDbSlots } from './weekly-slots';

const SESSION = sessionId('coran-sarah');
/** On Sundays, the teacher is free at noon. But the demo may have put lessons there if it is Sunday. */
const samedi = parisDayOfWeek(new Date()) === 0;
/**
 * From 12:45 to 13:15 on the Paris clock. Later tests derive their own slots from this one by
 * spreading it and changing the day, the hour or the length.
 */
const MIDI: WeeklySlot = { dow: samedi ? 6 : 0, hour: 12, minute: 45, durationMin: 30 };
/**
 * The date of MIDI's weekday in the next week. Postgres starts a week on Monday, so 12 days after
 * it is the Saturday of the following week and 13 days after it the Sunday. It is an SQL
 * expression, to be pasted into a query and not bound as a parameter.
 */
const SEMAINE_PROCHAINE = `(date_trunc('week', now()) + interval '${samedi ? 12 : 13} days')::date`;

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Types alone are taken from the service at the top of the file; its code is loaded in beforeAll,
 * after the test page has been opened.
 */
let service: typeof import('./slot-change-service');
let askSite: typeof import('../../core/client/ask-site').askSite;

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./slot-change-service');
  ({ askSite } = await import('../../core/client/ask-site'));
});
afterAll(() => page.backend.close());

/**
 * Binds the session as the one parameter, so a statement run through it has to use $1 for the
 * session and nothing else. Queries that need other values go to the database directly. The row
 * type is the caller's word and is not checked.
 */
const lire = <T>(sql: string) => page.backend.db.full((tx) => tx.query<T>(sql, [SESSION]));
/**
 * Fills in a request the way the form would, from what the database holds at this moment. A test
 * that wants an outdated request calls this first and changes the session afterwards.
 */
async function demande(requestedSlots: WeeklySlot[]): Promise<DemandeDeCreneaux> {
  const [session] = await lire<{ student_id: string; weekly_slots: unknown }>('select * from sessions where id = $1');
  const currentSlots = normalizeWeeklySlots(session!.weekly_slots);
  const cours = await lire<{ course_date: Date }>('select course_date from courses where session_id = $1');
  const lessonDates = cours.map(({ course_date }) => course_date.toISOString());
  const qui = { sessionId: SESSION, studentId: session!.student_id };
  return { ...qui, kind: 'frequency_change', currentSlots, lessonDates, requestedSlots };
}
const demandes = () =>
  lire<{ id: string; status: string }>('select id, status from session_slot_change_requests where session_id = $1');
/**
 * Just the data of the notices, in the order in which they were sent.
 */
const avisAuBureau = () => page.backend.sent.filter(({ kind }) => kind === 'notice').map(({ data }) => data);

it('refuses a time that the teacher gives to somebody else, and stores nothing', async () => {
  await page.signIn('adulte@nuvrel.test');
  const [cours] = await page.backend.db.full((tx) =>
    tx.query<{ weekly_slots: unknown }>('select weekly_slots from sessions where id = $1', [sessionId('coran-lina')]),
  );
  // The slots of another session are asked for as they stand, so the clash comes from the demo
  // data and not from times written here.
  const prise = normalizeWeeklySlots(cours!.weekly_slots);
  const resultat = await service.createSlotChangeRequest(await demande(prise));
  expect(resultat).toMatchObject({
    success: false,
    error: expect.stringContaining('chevauche un autre cours'),
  });
  // An empty choice is refused before the service looks anything up or asks the site.
  expect(await service.createSlotChangeRequest(await demande([]))).toMatchObject({ success: false });
  expect(await demandes()).toEqual([]);
});

it('moves the session once, also when the answer was lost, and loses no minute', async () => {
  await page.signIn('adulte@nuvrel.test');
  // Leaves out the next 24 hours, because lessons that close keep their old time and would blur
  // the comparison.
  const restant = () =>
    lire<{ minutes: number; cours: number }>(
      `select sum(duration_min)::int as minutes, count(*)::int as cours from courses
       where session_id = $1 and status = 'scheduled' and course_date > now() + interval '1 day'`,
    );
  const [avant] = await restant();
  // The teacher is away on that day of next week: the others are free, and no lesson is put on that one.
  await lire(`insert into teacher_absence_requests (teacher_id, kind, absence_date, reason, status)
    select teacher_id, 'full_day', ${SEMAINE_PROCHAINE}, 'Voyage', 'approved' from sessions where id = $1`);
  const voulue = await demande([MIDI]);
  const reseau = globalThis.fetch;
  // The request reaches the site and is carried out; then its answer is thrown away. Other calls
  // pass unchanged, so the service can still look up afterwards whether its request was stored.
  vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
    const reponse = await reseau(...appel);
    if (String(appel[0]).includes('slot-change')) throw new TypeError('Failed to fetch');
    return reponse;
  });
  const premier = await service.createSlotChangeRequest(voulue);
  page.reconnect();
  // Postgres allows a select without columns: a lesson on the day of absence would come back as an
  // empty object, so an empty list proves that there is none.
  expect(
    await lire(
      `select from courses where session_id = $1 and status = 'scheduled' and course_date::date = ${SEMAINE_PROCHAINE}`,
    ),
  ).toEqual([]);
  const [enregistree] = await demandes();
  // The service does not wait for the notice, so it may arrive after the result. The list must
  // hold exactly one.
  await vi.waitFor(() => expect(avisAuBureau()).toMatchObject([{ focusId: enregistree!.id }]));
  expect(premier).toEqual({ success: true, id: enregistree!.id });
  // With `sansReponse` the service looks for a recent request for the same times before it sends,
  // finds the stored one and returns its id. The next line shows that no second row was made.
  expect(await service.createSlotChangeRequest(voulue, true)).toEqual(premier);
  expect(await demandes()).toEqual([{ id: enregistree!.id, status: 'approved' }]);

  const [apres] = await restant();
  // The minutes stay equal while the number of lessons follows the new length: 180 minutes left
  // would have to be 6 lessons of 30.
  expect(apres).toEqual({ minutes: avant!.minutes, cours: avant!.minutes / 30 });
  const [session] = await lire('select weekly_slots, course_duration_min, days_per_week from sessions where id = $1');
  expect(session).toEqual({
    weekly_slots: [{ dow: MIDI.dow, hour: 12, minute: 45, duration_min: 30 }],
    course_duration_min: 30,
    days_per_week: '1',
  });
});

it('changes nothing when another phone has moved the session since the form was filled in', async () => {
  await page.signIn('adulte@nuvrel.test');
  const voulue = await demande([{ ...MIDI, durationMin: 60 }]);
  // The day to which the other phone moves the session: a Tuesday, which MIDI never falls on.
  const ailleurs = { ...MIDI, dow: 2 };
  const avant = await demandes();
  const change = { success: false, code: 'changed', now: [ailleurs] };
  const reseau = globalThis.fetch;
  // The session is changed after the service has made its own check and before the site reads it.
  // The site's refusal then makes the service compare once more, and that gives `changed` with the
  // new times.
  vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
    if (String(appel[0]).includes('slot-change')) {
      await page.backend.db.full((tx) =>
        tx.query('update sessions set weekly_slots = $2::jsonb where id = $1', [SESSION, JSON.stringify([ailleurs])]),
      );
    }
    return reseau(...appel);
  });
  expect(await service.createSlotChangeRequest(voulue)).toMatchObject(change); // while it was on its way
  page.reconnect();
  // This time the first comparison already finds the difference, and the site is not asked.
  expect(await service.createSlotChangeRequest(voulue)).toMatchObject(change);
  const { currentSlots, requestedSlots, ...reste } = voulue;
  const corps = { ...reste, currentSlots: toDbSlots(currentSlots), requestedSlots: toDbSlots(requestedSlots) };
  // Sent past the service, to show that the site makes the same comparison by itself. The slots
  // are converted as the service does it.
  expect(await askSite('POST', '/api/sessions/slot-change/create', corps)).toMatchObject({ status: 409 });
  expect(await demandes()).toEqual(avant);
});

it('withdraws a request while it waits, and says when it is too late', async () => {
  await page.signIn('adulte@nuvrel.test');
  const id = (await demandes())[0]!.id;
  // The request was approved at once in an earlier test, so there is nothing left to withdraw.
  expect(await service.cancelSlotChangeRequest(id)).toMatchObject({
    success: false,
    error: "Cette demande n'est plus annulable.",
  });
  await lire(`update session_slot_change_requests set status = 'pending' where session_id = $1`);
  expect(await service.cancelSlotChangeRequest(id)).toEqual({ success: true });
  // Withdrawing twice succeeds as well, so a repeated tap or a retry gives no error.
  expect(await service.cancelSlotChangeRequest(id)).toEqual({ success: true });
});

it('lets a time stay at which the student is expected elsewhere once: only a new one has to be free', async () => {
  await page.signIn('adulte@nuvrel.test');
  await lire(`update sessions set weekly_slots = '${JSON.stringify(toDbSlots([MIDI]))}' where id = $1`);
  const [cours] = await lire<{ id: string; course_date: Date }>(
    `select id, course_date from courses where session_id = $1 and status = 'scheduled'
       and course_date > now() + interval '2 days' order by course_date`,
  );
  // With the lesson at 12:45, this one runs from 13:30 to 14:00, clear of the lesson itself; the
  // other starts at 12:55 and lies across it.
  const ailleurs = new Date(cours!.course_date.getTime() + 45 * 60_000);
  const surLeCours = new Date(cours!.course_date.getTime() + 10 * 60_000);
  await page.backend.db.full((tx) =>
    tx.query('insert into courses (session_id, course_date, duration_min) values ($1, $2, 30), ($1, $3, 30)', [
      sessionId('tajwid-groupe'),
      surLeCours,
      ailleurs,
    ]),
  );
  const nouveau = { ...MIDI, hour: 13, minute: 30 };
  // MIDI is kept although 12:55 clashes with it once. The refusal names 13:30–14:00, the slot that
  // is new.
  expect(await service.createSlotChangeRequest(await demande([MIDI, nouveau]))).toMatchObject({
    error: expect.stringContaining('13:30–14:00 chevauche'),
  });
  const libre = { ...MIDI, hour: 14, minute: 30 };
  expect(await service.createSlotChangeRequest(await demande([MIDI, libre]))).toMatchObject({ success: true });
  // The lesson under the clash has kept its date: a slot that stays does not move its lessons.
  expect(await lire(`select course_date from courses where session_id = $1 and id = '${cours!.id}'`)).toEqual([
    { course_date: cours!.course_date },
  ]);
});
