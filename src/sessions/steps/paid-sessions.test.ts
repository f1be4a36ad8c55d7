/*
 * Checks that a session can be acted on in the space of its learner and in that of its payer,
 * while a mere group member is turned away. The file has one test page with its demo backend and
 * one sign-in, the parent's. The first two tests read through loadSessionSteps; the last sends
 * requests straight to the endpoints. Nothing is reset between tests, so what one writes is there
 * for the next.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';

const OF_THE_SON = sessionId('arabe-ilyes');
const OF_THE_GROUP = sessionId('tajwid-groupe');

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * Works on the tables of the test page directly, past the services under test. It reads `page`
 * when called, so it can be used only after the page is open.
 */
const sql = <T>(text: string, ...values: unknown[]) => page.backend.db.full((tx) => tx.query<T>(text, values));

/** A father pays his son's own lessons; in the group he is a member like others. */
beforeAll(async () => {
  page = await openTestPage();
  await page.signIn('parent.eleve@nuvrel.test');
  await sql(
    `update sessions set payer_student_id = $2, pending_payer_student_id = null, payment_status = 'paid' where id = $1`,
    OF_THE_SON,
    DEMO.parentEleve,
  );
});
afterAll(() => page.backend.close());

it('offers a session in the space of who learns and in that of who pays, in the learner’s name', async () => {
  const { loadSessionSteps } = await import('./session-steps-data');
  // Both people are passed each time and only the space changes, so a difference between the rows
  // comes from the space alone.
  const rows = async (space: string) => {
    const { lignes } = await loadSessionSteps(space, [DEMO.parentEleve, person('ilyes')]);
    return lignes.map(({ s, own }) => [s.id, s.asker, s.learners, own.length > 0]);
  };
  // The son's space holds this one row and names no learners, since he is the learner himself.
  expect(await rows(person('ilyes'))).toEqual([[OF_THE_SON, person('ilyes'), undefined, true]]);
  const own = await rows(DEMO.parentEleve);
  expect(own).toContainEqual([OF_THE_SON, person('ilyes'), ['Ilyes Amrani'], true]);
  // As a group member who doesn't pay, the parent has lessons there but no asker: null is what
  // turns the hub's choices off.
  expect(own).toContainEqual([OF_THE_GROUP, null, undefined, true]);
});

it('knows what was reported in the name of who pays for a pair', async () => {
  const { loadSessionSteps } = await import('./session-steps-data');
  const lesson = lessonId('arabe-ilyes', '0/-1');
  await sql(
    `insert into course_reports (course_id, student_id, type) values ($1, $2, 'teacher_late')`,
    lesson,
    DEMO.parentEleve,
  );
  // The report was filed under the parent's id, yet it has to show in the son's space, or he would
  // be offered the same report again.
  const { signales } = await loadSessionSteps(person('ilyes'), [DEMO.parentEleve, person('ilyes')]);
  expect(signales[lesson]).toEqual(['teacher_late']);
});

/**
 * The words in the bodies are keys that `ask` replaces with real values; one without a value, such
 * as 'teacher_late', is sent as it stands. The order counts: 'no stop' withdraws what 'a stop'
 * asked for, before a pause is requested.
 */
const asks = {
  'a report': ['/rest/v1/course_reports', { course_id: 'lesson', student_id: 'student', type: 'teacher_late' }],
  'a make-up': ['/rest/v1/rattrapage_requests', { original_course_id: 'lesson', student_id: 'student' }],
  'an absence': ['/api/student/declare-absence', { courseId: 'lesson' }],
  'other times': [
    '/api/sessions/slot-change/create',
    { sessionId: 'session', studentId: 'student', requestedSlots: 'slots' },
  ],
  'a stop': ['/rest/v1/rpc/request_session_stop', { p_session_id: 'session' }],
  'no stop': ['/rest/v1/rpc/cancel_session_stop_request', { p_session_id: 'session' }],
  'a pause': ['/api/session-pause/create', { sessionId: 'session' }],
} as const;

it.each(Object.entries(asks))(
  'takes %s from who pays alone, and not from a member of a group',
  async (_what, [path, body]) => {
    const { jetonAcces } = await import('../../core/client/access-token');
    const ask = async (plan: 'arabe-ilyes' | 'tajwid-groupe', student: string) => {
      const session = sessionId(plan);
      const [row] = await sql<{ slots: object[] }>('select weekly_slots as slots from sessions where id = $1', session);
      const slots = row!.slots.map((slot) => ({ ...slot, duration_min: 30 }));
      const values: Record<string, unknown> = { session, student, slots, lesson: lessonId(plan, '0/1') };
      const { status } = await fetch(path, {
        method: 'POST',
        headers: { authorization: `Bearer ${await jetonAcces()}`, 'content-type': 'application/json' },
        body: JSON.stringify(
          Object.fromEntries(Object.entries(body).map(([key, name]) => [key, values[name] ?? name])),
        ),
      });
      // Gives true for success and otherwise the status itself, so a failed comparison shows the
      // code: 201 becomes true, 403 stays 403.
      return status < 300 || status;
    };
    expect([await ask('arabe-ilyes', person('ilyes')), await ask('tajwid-groupe', DEMO.parentEleve)]).toEqual([
      true,
      403,
    ]);
  },
);
