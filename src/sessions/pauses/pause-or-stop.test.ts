/*
 * Runs the pause and stop services against a test backend with a real database, and checks the
 * rows and notices left behind as well as the answers. The tests share one page and one demo
 * session, so they depend on the reset before each of them and can't run side by side. Where the
 * office would act, a test writes its decision into the tables by SQL. Lost and repeated calls are
 * played by wrapping fetch.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { openTestPage } from '../../../testing/test-page';
import { unpaidRenewalText } from '../stops/unpaid-renewal';
import { conflictText } from './pause-stop-conflicts';

const SESSION = DEMO.session;
const SLOTS = [{ dow: 1, hour: 18, minute: 0, duration_min: 60 }];

/**
 * The two services are loaded once the page is open, so only their types can be named up here.
 */
let page: Awaited<ReturnType<typeof openTestPage>>;
let pauses: typeof import('./pause-service');
let stops: typeof import('../stops/session-stop-service');

beforeAll(async () => {
  page = await openTestPage();
  // Awaited after openTestPage: whatever these modules read while loading finds the test page
  // already in place.
  [pauses, stops] = await Promise.all([import('./pause-service'), import('../stops/session-stop-service')]);
});
afterAll(() => page.backend.close());

/**
 * Hands over the session's id as $1 with every statement, so each text has to use $1. A query
 * about something else goes to the database directly, as the one on notifications does.
 */
const sql = <T>(text: string) => page.backend.db.full((tx) => tx.query<T>(text, [SESSION]));
const pauseStates = () => sql('select status, reason, student_id from session_pause_requests where session_id = $1');
const stopStates = () => sql('select kind, status, student_id from session_stop_requests where session_id = $1');
/**
 * Reads the notices out of all that the backend has sent, in the order of sending.
 */
const told = () => page.backend.sent.filter(({ kind }) => kind === 'notice').map(({ data }) => data);

/** The work is done, but the answer to this call is lost, or the web view sends the call a second time. */
function trouble(path: string, kind: 'lost' | 'twice'): void {
  // Taken at the time of the call: a second trouble wraps the first one instead of replacing it.
  const network = globalThis.fetch;
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    // The call goes through before anything is spoilt, so the backend has done its work even when
    // the caller sees an error.
    const answer = await network(...call);
    if (!String(call[0]).includes(path)) return answer;
    // A TypeError is what fetch itself throws when the network fails, so the client can't tell
    // this from a real loss.
    if (kind === 'lost') throw new TypeError('Failed to fetch');
    // The caller gets the answer to the second sending; the first answer is dropped.
    return network(...call);
  });
}

/** A mother decides for her son. */
beforeEach(async () => {
  // Comes before signing in: an earlier test may have cut the line or wrapped fetch, and none of
  // them undoes it at its end.
  page.reconnect();
  await sql('delete from session_pause_requests where session_id = $1');
  await sql('delete from session_stop_requests where session_id = $1');
  // Puts back the columns that tests change on the session. payer_student_id is not among them:
  // the test that sets it clears it itself.
  await sql(`update sessions set stop_requested_at = null, auto_renew = true, payment_status = 'paid' where id = $1`);
  // Emptied in place, so that whoever holds this array goes on filling the one that told() reads.
  page.backend.sent.length = 0;
  await page.signIn('parent@nuvrel.test');
});

it('pauses a session once, though the answer is lost, and takes it back', async () => {
  trouble('session-pause', 'lost');
  // With the answer lost, success comes from looking up the pending row. The reason is compared
  // trimmed: " Voyage " finds the stored "Voyage".
  const asked = await pauses.requestPause({ sessionId: SESSION, reason: ' Voyage ' });
  expect(asked).toEqual({ success: true, id: expect.any(String) });
  expect(await pauses.requestPause({ sessionId: SESSION, reason: 'Voyage' })).toEqual(asked);
  // Another reason than the pending one is not taken for the same request, so here the failure
  // stands.
  expect(await pauses.requestPause({ sessionId: SESSION, reason: 'Fièvre' })).toMatchObject({ success: false });
  expect(await pauseStates()).toEqual([{ status: 'pending', reason: 'Voyage', student_id: DEMO.eleve }]);

  expect(await stops.requestSessionStop(SESSION)).toMatchObject({ success: false });
  expect(await stopStates()).toEqual([]);

  const { id } = asked as { id: string };
  // Its path contains "session-pause" too, so this answer is also lost, and the row in state
  // cancelled proves the success.
  expect(await pauses.cancelPauseRequest(id)).toMatchObject({ success: true });
  page.reconnect();
  expect(await pauses.cancelPauseRequest(id)).toMatchObject({ success: true });
  expect(await pauseStates()).toMatchObject([{ status: 'cancelled' }]);
  expect(told()).toEqual([]);
});

it('takes a running pause up again until its last day', async () => {
  const { id } = (await pauses.requestPause({ sessionId: SESSION })) as { id: string };
  expect(await pauses.requestResume(id, SLOTS)).toMatchObject({ success: false });
  // An end of now() is already past when the next request arrives, which puts the pause just
  // beyond its last instant.
  await sql(`update session_pause_requests set status = 'active', expires_at = now() where session_id = $1`);
  expect(await pauses.cancelPauseRequest(id)).toMatchObject({
    success: false,
    error: "Cette demande n'est plus annulable.",
  });
  expect(await pauses.requestResume(id, SLOTS)).toMatchObject({ error: expect.stringContaining('Le délai de 3 mois') });
  await sql(`update session_pause_requests set expires_at = now() + interval '1 day' where session_id = $1`);
  trouble('student-action', 'lost');
  // Found again although the answer is lost: the row is in resume_pending and holds the same
  // weekly times as were asked for.
  expect(await pauses.requestResume(id, SLOTS)).toMatchObject({ success: true });
  expect(await pauses.fetchStudentPauseRequests([SESSION])).toMatchObject([
    { id, status: 'resume_pending', resumeSlots: SLOTS, cancelledCoursesCount: 0 },
  ]);
});

it('stops a session and tells the office once, though the request arrives twice, and takes it back', async () => {
  trouble('request_session_stop', 'twice');
  expect(await stops.requestSessionStop(SESSION, 'Déménagement', DEMO.eleve)).toEqual({ success: true });
  expect(await stopStates()).toEqual([{ kind: 'stop', status: 'pending', student_id: DEMO.eleve }]);
  const notice = { kind: 'session_stop', studentId: DEMO.eleve, focusId: SESSION, details: 'Déménagement' };
  // The notice may come after the answer, hence the waiting. The list must hold exactly one, so a
  // notice for each of the two sendings would not pass.
  await vi.waitFor(() => expect(told()).toEqual([expect.objectContaining(notice)]));
  expect(await pauses.requestPause({ sessionId: SESSION })).toMatchObject({
    success: false,
    error: conflictText('arret_en_attente'),
  });

  trouble('cancel_session_stop_request', 'twice');
  expect(await stops.cancelSessionStopRequest(SESSION)).toEqual({ success: true });
  expect(await sql('select stop_requested_at from sessions where id = $1')).toEqual([{ stop_requested_at: null }]);
  expect(await pauseStates()).toEqual([]);
});

it('tells who has asked for a stop when somebody else takes it back', async () => {
  // This table is not emptied between tests. The first expectation below, of no news, holds as
  // long as no earlier test takes back somebody else's stop.
  const news = () =>
    page.backend.db.full((tx) =>
      tx.query('select user_id, body, link from notifications where title = $1', [
        "Votre demande d'arrêt a été annulée",
      ]),
    );
  await stops.requestSessionStop(SESSION);
  await stops.cancelSessionStopRequest(SESSION);
  expect(await news()).toEqual([]);
  await stops.requestSessionStop(SESSION);
  // The student now takes back what the parent asked for, so the parent is told; before, both
  // steps were the parent's own and nobody was.
  await page.signIn('eleve@nuvrel.test');
  await stops.cancelSessionStopRequest(SESSION);
  expect(await news()).toEqual([
    {
      user_id: DEMO.parent,
      body: "Adam Benali a annulé votre demande d'arrêt de la session NVR-1102 : elle continue à se renouveler.",
      link: `/parent-dashboard?enfant=${DEMO.eleve}&vers=/my-rattrapages`,
    },
  ]);
});

it('neither asks for a stop without network nor keeps it for later', async () => {
  page.cut();
  expect(await stops.requestSessionStop(SESSION)).toMatchObject({ success: false, code: 'no_answer' });
});

it('tells the office of a stop also for who pays without being family', async () => {
  const id = await page.signIn('adulte@nuvrel.test');
  // The id is written into the text because sql() passes no parameter but the session.
  await sql(`update sessions set payer_student_id = '${id}' where id = $1`);
  expect(await stops.requestSessionStop(SESSION)).toEqual({ success: true });
  // Cleared before the rows are checked, so that a failure there doesn't leave a foreign payer to
  // the next tests.
  await sql('update sessions set payer_student_id = null where id = $1');
  expect(await stopStates()).toMatchObject([{ student_id: id }]);
  await vi.waitFor(() => expect(told()).toMatchObject([{ kind: 'session_stop', studentId: id }]));
});

it('lets a session renew again after an accepted stop', async () => {
  expect(await stops.requestSessionResume(SESSION)).toMatchObject({ success: false });
  await stops.requestSessionStop(SESSION);
  // Plays the office's approval, which takes both statements: the request is approved, and the
  // session no longer renews. With the renewal still on, a pause would not be blocked.
  await sql(`update session_stop_requests set status = 'approved' where session_id = $1`);
  await sql('update sessions set stop_requested_at = null, auto_renew = false where id = $1');
  expect(await stops.cancelSessionStopRequest(SESSION)).toMatchObject({
    success: false,
    error: "Cette demande n'est plus annulable.",
  });
  expect(await pauses.requestPause({ sessionId: SESSION })).toMatchObject({ error: conflictText('arret_accepte') });
  expect(await stops.requestSessionResume(SESSION)).toEqual({ success: true });
  expect(await stops.cancelSessionResumeRequest(SESSION)).toEqual({ success: true });
  expect(await stopStates()).toMatchObject([{ status: 'approved' }, { kind: 'resume', status: 'cancelled' }]);
});

it('refuses both while the renewed session is not paid, and to whoever has nothing to say there', async () => {
  await sql(`update sessions set payment_status = 'late' where id = $1`);
  // The refusal of a stop follows the language of the page; that of a pause comes in French all
  // the same.
  document.documentElement.lang = 'ar';
  expect(await stops.requestSessionStop(SESSION)).toMatchObject({ success: false, error: unpaidRenewalText('ar') });
  expect(await pauses.requestPause({ sessionId: SESSION })).toMatchObject({
    success: false,
    error: unpaidRenewalText('fr'),
  });
  // Paid again, so that the refusals below can only be due to who is asking.
  await sql(`update sessions set payment_status = 'paid' where id = $1`);
  await page.signIn('adulte@nuvrel.test');
  expect(await stops.requestSessionStop(SESSION)).toMatchObject({ success: false });
  expect(await pauses.requestPause({ sessionId: SESSION })).toMatchObject({ success: false });
  expect([await stopStates(), await pauseStates(), told()]).toEqual([[], [], []]);
});
