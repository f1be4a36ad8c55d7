/*
 * Tests the lookup of an open pause against a demo backend, and the two pure helpers with plain
 * values. The backend is opened once and shared, so the steps of the first test build on each
 * other and their order matters.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { sessionId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';
import type { PauseRequest } from './pause-service';

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./open-pause-service');

beforeAll(async () => {
  page = await openTestPage();
  // Imported only after the test page is open, so that the service and what it imports load with
  // that page in place.
  service = await import('./open-pause-service');
});
afterAll(() => page.backend.close());

it('finds the pause that a session is in, and how long its lessons were', async () => {
  await page.signIn('parent.eleve@nuvrel.test');
  expect(await service.fetchOpenPause([sessionId('arabe-youssef')])).toMatchObject({
    pause: { status: 'active', cancelledCoursesCount: 5 },
    durationMin: 60,
  });
  expect(await service.fetchOpenPause([sessionId('coran-youssef')])).toEqual({
    pause: null,
    byOffice: false,
    durationMin: null,
  });
  // The status is set without any pause request, which is what byOffice stands for.
  await page.backend.db.full((tx) =>
    tx.query(`update sessions set status = 'paused' where id = $1`, [sessionId('coran-youssef')]),
  );
  expect(await service.fetchOpenPause([sessionId('coran-youssef')])).toMatchObject({ byOffice: true });
  // This comes last because the reads above need the table.
  await page.breakDown('session_pause_requests');
  await expect(service.fetchOpenPause([sessionId('coran-youssef')])).rejects.toThrow();
});

it.each([
  [[60, 45, 45], 45],
  [[60, 45, 45, 60], 60],
  [[], null],
])('of %j the most frequent is %s', (durees, attendu) => {
  // In the tie of 60 and 45 the first one seen wins, since only a higher count replaces the
  // leader.
  expect(service.laPlusFrequente(durees)).toBe(attendu);
});

const NOW = Date.parse('2026-06-10T10:00Z');
// An end equal to NOW already counts as expired.
it.each([
  ['active', '2026-06-10T10:01Z', 'prof', null],
  ['active', null, 'prof', null],
  ['active', '2026-06-10T10:00Z', 'prof', 'expired'],
  ['active', null, '', 'noTeacher'],
  ['resume_pending', '2026-06-09T10:00Z', 'prof', 'sent'], // it was asked for in time
  ['approved', null, 'prof', 'approved'],
])(
  'in a pause that is %s until %s, with the teacher "%s", times can’t be chosen because: %s',
  (status, expiresAt, teacherId, raison) => {
    const pause = { status, expiresAt } as PauseRequest;
    expect(service.whyNotResumed({ pause, byOffice: false, durationMin: 60 }, teacherId, NOW)).toBe(raison);
  },
);
