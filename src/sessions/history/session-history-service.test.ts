/*
 * Runs the history service against a test backend with demo accounts, and checks the detail lines
 * as a plain function. The setup adds one entry that is not a renewal, so that the log holds
 * something only the office may read. The tests share that backend and depend on their order: the
 * reading cases need the entries that the deletion test then removes.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { openTestPage } from '../../../testing/test-page';
import { historyDetailLines, type HistoryDetails } from './history-details';

let device: Awaited<ReturnType<typeof openTestPage>>;
/**
 * A type-only import, which loads nothing; the module itself is loaded in beforeAll, once the test
 * page is open.
 */
let history: typeof import('./session-history-service');

beforeAll(async () => {
  device = await openTestPage();
  history = await import('./session-history-service');
  await device.backend.db.full((tx) =>
    tx.query(
      `insert into audit_log (actor_role, action_type, entity_type, entity_id)
       values ('admin', 'session_details_update', 'session', $1)`,
      [DEMO.session],
    ),
  );
});
afterAll(() => device.backend.close());

const renewed = 'session_auto_renewed_pending_payment';

// Each case signs in with an account and asks for an audience. The second is the telling one: a
// student asking for "admin" still gets only the renewals, so the limit doesn't rest on the
// argument. The office case also fixes the order, newest first.
it.each([
  ['a student the renewals', 'eleve', 'student', [renewed]],
  ['a student nothing more, whatever is asked for', 'eleve', 'admin', [renewed]],
  ['a parent those of the child', 'parent', 'student', [renewed]],
  ['nobody those of others', 'adulte', 'student', []],
  ['the office everything', 'admin', 'admin', ['session_details_update', renewed]],
] as const)('shows %s', async (_cas, account, audience, actions) => {
  await device.signIn(`${account}@nuvrel.test`);
  const entries = await history.fetchSessionAuditLog(DEMO.session, { audience });
  expect(entries.map(({ actionType }) => actionType)).toEqual(actions);
});

it('deletes entries for administrators alone', async () => {
  await device.signIn('admin@nuvrel.test');
  // The ids are read as administrator, so the refusal that follows concerns real entries and not
  // an empty list, which would succeed at once.
  const ids = (await history.fetchSessionAuditLog(DEMO.session)).map(({ id }) => id);
  await device.signIn('agent@nuvrel.test');
  expect(await history.deleteAuditLogEntries(ids)).toMatchObject({ success: false });
  await device.signIn('admin@nuvrel.test');
  // Two are the entry added in beforeAll and the demo renewal. The count also shows that the
  // refused attempt before it removed nothing.
  expect(await history.deleteAuditLogEntries(ids)).toEqual({ success: true, deleted: 2 });
  expect(await history.fetchSessionAuditLog(DEMO.session)).toEqual([]);
});

// Covers the edges: a price of 0 is still printed, the old status may come from previous_status,
// an empty list of lessons has its own line, day 0 is Sunday, and null details with an action that
// has no builder give no lines.
it.each<[string, HistoryDetails | null, string[]]>([
  [
    renewed,
    { parent_ref: 'NVR-1', new_start: '2026-03-01', new_end: '2026-03-29', price: 0 },
    ['Précédente : NVR-1', 'Nouvelle période : 01 mars 2026 → 29 mars 2026', 'Prix : 0 €'],
  ],
  [
    'course_update',
    { previous_status: 'scheduled', changes: { status: 'done' } },
    ['🔄 Statut : Programmé → Effectué'],
  ],
  [
    'course_update',
    { before: { duration_min: 60 }, after: { status: 'done', duration_min: 45 } },
    ['⏱ Durée : 60 min → 45 min', '✓ Statut : Effectué'],
  ],
  ['session_paused_by_bureau', { courses: [] }, ['Aucun cours à venir concerné']],
  [
    'session_slot_shifted',
    { from: { dow: 0, hour: 9, minute: 5 }, to: { dow: 6, hour: 18, minute: 0 } },
    ['Dim 09:05 → Sam 18:00'],
  ],
  ['session_renewed', null, []],
])('tells what %s changed', (action, details, lines) => {
  expect(historyDetailLines(action, details)).toEqual(lines);
});
