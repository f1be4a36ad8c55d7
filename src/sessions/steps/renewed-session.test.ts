/*
 * Follows a session and its renewal as one chain, and checks that a request is accepted on the
 * later of the two only. The setup builds the renewal and a make-up lesson in the database; the
 * tests then call the services for other times, pauses and stops, and read the result back. The
 * tests depend on their order: the second leaves a stop request waiting on the renewed session,
 * which the third approves.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { sessionId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';
import { parisDayOfWeek } from '../../core/time/paris';
import { normalizeWeeklySlots } from '../slots/weekly-slots';

const AVANT = sessionId('coran-sarah');
/**
 * The ids are made here so that the inserts and the expectations can name the same rows.
 */
const RENOUVELEE = crypto.randomUUID();
const RATTRAPAGE = crypto.randomUUID();
/**
 * The first full hour at least 72 hours from now: at 10:20 on a Monday it is 11:00 UTC-aligned on
 * Thursday. A whole hour also has no fractions of a second to lose, so the stored date can be
 * compared exactly later on.
 */
const CONVENU = new Date(Math.ceil(Date.now() / 3_600_000 + 72) * 3_600_000);

let page: Awaited<ReturnType<typeof openTestPage>>;
let eleve: string;
const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));

/** Renewed this morning and paid, with the same weekly times. */
beforeAll(async () => {
  page = await openTestPage();
  eleve = await page.signIn('adulte@nuvrel.test');
  // The renewal begins the day after the earlier session ends and lasts 28 days, both ends
  // included.
  await sql(
    `insert into sessions (id, ref, student_id, teacher_id, parent_session_id, subject, mode, weekly_slots, days_per_week,
       course_duration_min, payment_status, start_date, end_date)
     select $2, 'NVR-9', student_id, teacher_id, id, subject, mode, weekly_slots, days_per_week, course_duration_min, 'paid',
       end_date + 1, end_date + 28 from sessions where id = $1`,
    AVANT,
    RENOUVELEE,
  );
  // Each lesson still to come is copied 28 days on. This runs before the make-up lesson is added,
  // so the renewed session gets no copy of that one.
  await sql(
    `insert into courses (session_id, course_date, duration_min)
     select $2, course_date + interval '28 days', duration_min from courses
     where session_id = $1 and status = 'scheduled' and course_date > now()`,
    AVANT,
    RENOUVELEE,
  );
  await sql('update sessions set renewed_at = now() where id = $1', AVANT);
  // A lesson that was missed is made up at a time that was agreed.
  await sql(
    `with missed as (select id from courses where session_id = $1 and status <> 'scheduled' order by course_date limit 1),
       added as (insert into courses (id, session_id, course_date, duration_min) values ($2, $1, $3, 30))
     insert into rattrapage_requests (original_course_id, student_id, new_course_id, requested_date, status, mode)
     select id, $4, $2, $3, 'accepted', 'reschedule' from missed`,
    AVANT,
    RATTRAPAGE,
    CONVENU,
    eleve,
  );
});
afterAll(() => page.backend.close());

it('moves to other weekly times once, with the lessons that are left of the earlier session', async () => {
  const { loadSessionSteps } = await import('./session-steps-data');
  const { createSlotChangeRequest } = await import('../slots/slot-change-service');
  // The chain holds both ids, so the pair has to come back as a single row that bears the id of
  // the renewal.
  const lignes = (await loadSessionSteps(eleve, [eleve])).lignes.filter(({ s }) => s.chain.includes(AVANT));
  expect(lignes).toMatchObject([{ s: { id: RENOUVELEE, chain: [AVANT, RENOUVELEE], state: 'active' } }]);
  const { s } = lignes[0]!;
  const currentSlots = normalizeWeeklySlots(s.weeklySlots);
  // One is kept, which the demo puts at 18 h whatever the hour: the student's own renewal doesn't stand in its way.
  const garde = currentSlots.find(({ hour, minute }) => hour === 18 && minute === 0)!;
  // Days count from Sunday as 0, as in the extract(dow) below: on a Sunday this picks Saturday
  // (6), on other days Sunday (0), so it is never today.
  const dow = parisDayOfWeek(new Date()) === 0 ? 6 : 0; // at noon the teacher may only be taken today
  const requestedSlots = [garde, { dow, hour: 12, minute: 45, durationMin: 30 }];
  // Scheduled minutes for each session of the chain. Taken before and after the change, they show
  // that lessons move without time being lost or shifted from one session to the other.
  const minutes = () =>
    sql(
      `select session_id, sum(duration_min)::int as minutes from courses where session_id = any($1) and status = 'scheduled'
       group by session_id order by min(course_date)`,
      s.chain,
    );
  const avant = await minutes();
  const { lessonDates } = s;
  const demande = { studentId: eleve, kind: 'frequency_change' as const, currentSlots, requestedSlots, lessonDates };
  // The refusal comes first, while nothing has changed yet: the same request fails on the earlier
  // session and succeeds on the renewed one.
  expect(await createSlotChangeRequest({ ...demande, sessionId: AVANT })).toMatchObject({ success: false });
  expect(await createSlotChangeRequest({ ...demande, sessionId: s.id })).toMatchObject({ success: true });
  expect(await minutes()).toEqual(avant);
  // Looks for scheduled lessons that still fall on a day that was not requested. The next 24 hours
  // are left out, and so is the make-up lesson, whose time was agreed separately.
  const ailleurs = await sql(
    `select session_id from courses where session_id = any($1) and status = 'scheduled' and id <> $3
       and course_date > now() + interval '1 day' and extract(dow from course_date at time zone 'Europe/Paris') <> all($2)`,
    s.chain,
    requestedSlots.map(({ dow }) => dow),
    RATTRAPAGE,
  );
  expect(ailleurs).toEqual([]);
  expect(await sql('select course_date from courses where id = $1', RATTRAPAGE)).toEqual([{ course_date: CONVENU }]);
  const horaires = await sql<{ n: number }>(
    'select jsonb_array_length(weekly_slots) as n from sessions where id = any($1)',
    s.chain,
  );
  // The request named the renewed session only, yet both sessions of the chain now have the two
  // new weekly times.
  expect(horaires).toEqual([{ n: 2 }, { n: 2 }]);
});

it('is paused or stopped once, and what was asked before the renewal is withdrawn where it was asked', async () => {
  const { fetchPauseOrStop } = await import('../pauses/pause-or-stop-service');
  const pauses = await import('../pauses/pause-service');
  const arrets = await import('../stops/session-stop-service');
  const chaine = [AVANT, RENOUVELEE];

  expect(await pauses.requestPause({ sessionId: AVANT })).toMatchObject({ success: false });
  const pause = await pauses.requestPause({ sessionId: RENOUVELEE });
  expect(await fetchPauseOrStop(chaine)).toMatchObject({ pause: { status: 'pending' }, stopPending: null });
  // The pause is withdrawn before the stops are tried, so that no waiting pause plays a part in
  // their results.
  await pauses.cancelPauseRequest((pause as { id: string }).id);

  expect(await arrets.requestSessionStop(AVANT)).toMatchObject({ success: false });
  // Written straight to the tables, because the service has just refused a stop for a session that
  // is already renewed.
  await sql('update sessions set stop_requested_at = now() where id = $1', AVANT); // before it was renewed
  await sql('insert into session_stop_requests (session_id, student_id) values ($1, $2)', AVANT, eleve);
  // stopPending gives the id of the session that holds the request, not just a yes: withdrawing
  // needs that id, here the earlier one.
  expect(await fetchPauseOrStop(chaine)).toMatchObject({ stopPending: AVANT, pauseBlocked: 'arret_en_attente' });
  // One waiting stop blocks another anywhere in the chain; the same call succeeds once the earlier
  // request is withdrawn.
  expect(await arrets.requestSessionStop(RENOUVELEE)).toMatchObject({ success: false });
  expect(await arrets.cancelSessionStopRequest(AVANT)).toEqual({ success: true });
  expect(await arrets.requestSessionStop(RENOUVELEE)).toEqual({ success: true });
  expect(await fetchPauseOrStop(chaine)).toMatchObject({ stopPending: RENOUVELEE });
});

it('can be taken up again although the stop waits for one more renewal', async () => {
  const { fetchPauseOrStop } = await import('../pauses/pause-or-stop-service');
  const { requestSessionResume, requestSessionStop } = await import('../stops/session-stop-service');
  // Takes the request that the previous test left waiting and puts the session in the state of an
  // accepted stop that lets one more renewal pass.
  await sql(`update session_stop_requests set status = 'approved' where session_id = $1`, RENOUVELEE);
  await sql('update sessions set stop_requested_at = null, stop_after_renewal = true where id = $1', RENOUVELEE);
  expect(await fetchPauseOrStop([AVANT, RENOUVELEE])).toMatchObject({
    autoRenew: false,
    stopAfterRenewal: true,
    pauseBlocked: 'arret_accepte',
  });
  // An accepted stop can't be asked for again, but it can still be taken back.
  expect(await requestSessionStop(RENOUVELEE)).toMatchObject({ success: false });
  expect(await requestSessionResume(RENOUVELEE)).toEqual({ success: true });
});
