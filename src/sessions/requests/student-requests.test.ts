/*
 * Tests the request service against a demo backend: rows are written straight into the tables,
 * read back through the service and then cancelled through it. The tests share one database and
 * one signed-in user, and they depend on their order. Rows left by the first cases give the later
 * ones something to cancel in each family. A test that signs in as somebody else has to sign the
 * student in again before it ends.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { lessonId, sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { demoId } from '../../../backend/demo/rows';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
/**
 * A type-only import, which loads nothing. The module itself is loaded in `beforeAll`, once the
 * test page is open.
 */
let service: typeof import('./student-requests');
let adam: string;

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./student-requests');
  adam = await page.signIn('eleve@nuvrel.test');
});
afterAll(() => page.backend.close());

/** What the site, the office or an older version of the app has written. */
async function write(table: string, row: Record<string, unknown>): Promise<void> {
  // Only the columns that the row names are inserted, so the others take the table's defaults.
  // Selecting all the columns of the populated record would set them to null instead, and a case
  // that gives no status would not start with the default one.
  const columns = ['student_id', ...Object.keys(row)].join();
  await page.backend.db.full((tx) =>
    tx.query(`insert into ${table} (${columns}) select ${columns} from json_populate_record(null::${table}, $1)`, [
      JSON.stringify({ student_id: adam, ...row }),
    ]),
  );
}
/** Adam's requests, read in New York. */
const read = () => service.fetchStudentRequests(adam, { langue: 'fr', tz: 'America/New_York' });

const session = { session_id: sessionId('coran-adam') };
const abonnement = { subscription_id: demoId('abonnement d’Adam') };
const lesson = { original_course_id: lessonId('coran-adam', '0/-1') };
const decided = '2026-03-03T09:00Z';

// The reason is the case.
it.each<[string, Record<string, unknown>, string, string[], string, boolean]>([
  [
    'rattrapage_requests',
    { ...lesson, mode: 'no_makeup', status: 'refused', handled_at: decided },
    'Absence sans rattrapage',
    [expect.stringMatching(/^Cours concerné : \d\d\/\d\d \d\d:\d\d$/)],
    'rejected',
    false,
  ],
  [
    'rattrapage_requests',
    { ...lesson, requested_date: '2026-03-30T16:00Z' },
    "Report d'un cours",
    [expect.stringContaining('Cours'), 'Nouvelle date demandée : 30/03 12:00'],
    'pending',
    true,
  ],
  [
    'subscription_change_requests',
    { ...abonnement, request_type: 'frequency_change', request_data: { new_plan_type: 'monthly', billing_day: 5 } },
    'Changement de fréquence',
    ['Nouvelle fréquence : mensuelle'],
    'pending',
    true,
  ],
  [
    'subscription_change_requests',
    { ...abonnement, request_type: 'billing_date_change', request_data: { billing_day: 5 }, status: 'ACCEPTED' },
    'Changement de date de prélèvement',
    ['Nouveau jour souhaité : le 5 de chaque mois'],
    'approved',
    false,
  ],
  [
    'session_pause_requests',
    // Midnight in Paris: the evening before in New York.
    { ...session, status: 'resume_pending', effective_at: '2026-03-09T23:00Z', expires_at: '2026-06-07T22:00Z' },
    'Demande de reprise',
    ['Pause du 10/03/2026 au 08/06/2026 (heure de France)'],
    'pending',
    false,
  ],
  [
    'session_pause_requests',
    { ...session, status: 'resumed', validated_at: decided },
    'Demande de pause de session',
    [],
    'approved',
    false,
  ],
  ['session_stop_requests', { ...session, kind: 'resume' }, 'Réactivation du renouvellement', [], 'pending', true],
  [
    'session_stop_requests',
    { ...session, kind: null, status: 'canceled' },
    'Arrêt de la session',
    [],
    'cancelled',
    false,
  ],
  [
    'session_slot_change_requests',
    {
      ...session,
      kind: 'frequency_change',
      requested_days_per_week: 2,
      current_slots: [{ dow: 1, hour: 3, minute: 30, duration_min: 60 }],
      requested_slots: 'x',
    },
    'Nombre de cours par semaine : ? → 2',
    // For some weeks New York's clocks have changed and those of Paris haven't, or the other way round.
    [expect.stringMatching(/^Créneaux actuels : Dimanche\u00a0.*21:30/)],
    'pending',
    true,
  ],
])('reads %s %o', async (table, row, title, detail, status, cancellable) => {
  // The row's own JSON serves as its reason, which makes it recognisable among the demo's requests
  // and the rows of earlier cases.
  const reason = JSON.stringify(row);
  await write(table, { ...row, reason });
  const found = (await read()).find((request) => request.reason === reason);
  // `toMatchObject` compares arrays at full length, so an empty `detail` demands that there is
  // none. The expected times depend on the zone: 16:00Z on 30 March is 12:00 in New York. The
  // pause is told in French time instead: 23:00Z on 9 March is midnight on 10 March in Paris, and
  // 22:00Z on 7 June is midnight on 8 June, in summer time.
  expect(found).toMatchObject({ title, detail, status, cancellable });
  // A subscription change is written without a session id, so no session reference is expected for
  // it.
  const hasSession = table !== 'subscription_change_requests';
  expect(found).toMatchObject(hasSession ? { sessionRef: 'NVR-1102', subject: 'Coran' } : { sessionRef: null });
});

it('dates a resumption by the day on which it was asked for, and handled by nobody yet', async () => {
  // The pause was asked for on 27 February and validated on 28 February. Neither date may show
  // once its resumption is asked for on 30 March.
  const pause = {
    requested_at: '2026-02-27T10:00Z',
    created_at: '2026-02-27T10:00Z',
    validated_at: '2026-02-28T10:00Z',
  };
  // The time is spelled with `+00:00` because `createdAt` is compared with it below as text, not
  // as a moment.
  const reprise = { status: 'resume_pending', resume_requested_at: '2026-03-30T10:00:00+00:00', reason: 'reprise' };
  await write('session_pause_requests', { ...session, ...pause, ...reprise });
  const lue = (await read()).find(({ reason }) => reason === 'reprise');
  expect(lue).toMatchObject({ createdAt: reprise.resume_requested_at, decidedAt: null, status: 'pending' });
});

it('shows a parent in both children’s spaces what was asked for the lessons that they share', async () => {
  const shared = { session_id: sessionId('arabe-binome'), reason: 'shared' };
  await write('session_pause_requests', { ...shared, status: 'cancelled' });
  const parent = await page.signIn('parent@nuvrel.test');
  const [lina, lecteur] = [person('lina'), { langue: 'fr', tz: 'Europe/Paris' } as const];
  // Hides the outer `read`, which is bound to Adam and New York; here the student varies and three
  // people are passed along.
  const read = (student: string) => service.fetchStudentRequests(student, lecteur, [parent, adam, lina]);
  const [his, hers] = await Promise.all([read(adam), read(lina)]);
  expect(his.length).toBeGreaterThan(hers.length);
  // The row carries Adam's id only, yet Lina's list must have it too. The count of 1 also makes
  // sure that it is not listed twice for him.
  expect([his, hers].map((all) => all.filter(({ reason }) => reason === 'shared').length)).toEqual([1, 1]);
  expect(hers.filter(({ sessionRef }) => sessionRef === 'NVR-1102')).toEqual([]); // his alone
  // The tests that follow read and cancel as Adam again.
  await page.signIn('eleve@nuvrel.test');
});

it('takes back what waits, of every family', async () => {
  // This request gets approved after the list has been read, to try a cancellation that comes too
  // late.
  const subscriptionChange = { ...abonnement, request_type: 'cancellation', reason: 'decided meanwhile' };
  await write('subscription_change_requests', subscriptionChange);
  await write('session_stop_requests', session); // beside a waiting request to renew again
  await write('session_pause_requests', session);
  // Read before the update below, so the approved request is still marked as cancellable in this
  // list. The late case depends on that stale copy.
  const waiting = (await read()).filter(({ cancellable }) => cancellable);
  // Five is the number of keys in `RequestFamilyKey`. The lesson and slot requests come from the
  // cases at the top.
  expect(new Set(waiting.map(({ family }) => family)).size).toBe(5);
  await page.backend.db.full((tx) =>
    tx.query(`update subscription_change_requests set status = 'approved' where reason = 'decided meanwhile'`),
  );
  page.cut(); // nothing is taken back later: the office may decide first
  for (const request of waiting.filter(({ family }) => family !== 'session_stop')) {
    expect(await service.cancelStudentRequest(request), request.title).toMatchObject({ code: 'no_answer' });
  }
  page.reconnect();
  for (const request of waiting) {
    const late = request.reason === subscriptionChange.reason;
    const expected = late ? { success: false, error: "Cette demande n'est plus annulable." } : { success: true };
    expect(await service.cancelStudentRequest(request), request.title).toMatchObject(expected);
    // The second call must give the same answer as the first: taking back what is already taken
    // back succeeds again, while a decided request is refused again.
    expect(await service.cancelStudentRequest(request), request.title).toMatchObject(expected);
  }
  expect((await read()).filter(({ cancellable }) => cancellable)).toEqual([]);
});

it('fails when one family could not be read, and lists the newest first', async () => {
  // The sample date serves for its length only: 19 characters, which cuts each time to whole
  // seconds. Requests made within the same second may then stand in either order.
  const seconds = (await read()).map(({ createdAt }) => createdAt!.slice(0, '2027-01-07T10:02:01'.length));
  expect(seconds).toEqual([...seconds].sort().reverse());
  // With one table failing, the whole read must reject; a list that silently lacks a family would
  // look complete.
  await page.breakDown('session_stop_requests');
  await expect(read()).rejects.toThrow();
  await page.signIn('eleve@nuvrel.test');
});
