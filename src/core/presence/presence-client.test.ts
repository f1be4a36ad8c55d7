/*
 * Runs the heartbeat against a test backend and follows one teacher's row from the first beat to
 * the closing of the page and the sign-out.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { openTestDevice } from '../../../testing/test-device';

let device: Awaited<ReturnType<typeof openTestDevice>>;

beforeAll(async () => {
  device = await openTestDevice();
});
afterAll(() => device.backend.close());

/**
 * `left_at` is read as yes or no, since its moment differs from run to run.
 */
const tabs = () =>
  device.backend.db.full((tx) =>
    tx.query('select user_id, path, device, left_at is not null as gone from user_presence'),
  );

it('shows a teacher as online, and as gone when the page closes; never a student', async () => {
  const { markPresenceOffline, startPresenceHeartbeat } = await import('./presence-client');
  await device.backend.db.full((tx) => tx.query('delete from user_presence'));
  const teacher = await device.signIn('prof@nuvrel.test');
  // A bare event target stands for the window, so that the test can send `pagehide` itself.
  const page = new EventTarget();
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }));
  vi.stubGlobal('navigator', { onLine: true, userAgent: 'Android Mobile' });
  vi.stubGlobal('location', { pathname: '/ar/my-students' });
  vi.stubGlobal('sessionStorage', localStorage);
  vi.stubGlobal('window', page);

  // Only the timers are faked; `Date` runs on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval'] });
  startPresenceHeartbeat(teacher, 'student');
  // Long enough for a first beat and a repeated one, had the student's role not ruled them out.
  vi.advanceTimersByTime(60_000);
  startPresenceHeartbeat(teacher, 'teacher');
  vi.advanceTimersByTime(1_500);
  vi.useRealTimers();
  const tab = { user_id: teacher, path: '/my-students', device: 'mobile' };
  await vi.waitFor(async () => expect(await tabs()).toEqual([{ ...tab, gone: false }]));

  // Put in place after the beat, so that the leave request is the only one counted.
  const requests = vi.fn(fetch);
  vi.stubGlobal('fetch', requests);
  page.dispatchEvent(new Event('pagehide'));
  await vi.waitFor(async () => expect(await tabs()).toEqual([{ ...tab, gone: true }]));
  expect(requests).toHaveBeenCalledExactlyOnceWith(
    'http://127.0.0.1:5180/api/presence/leave',
    expect.objectContaining({
      keepalive: true,
      headers: expect.objectContaining({ Authorization: expect.stringMatching(/^Bearer ./) }),
    }),
  );

  // Signing out also takes the `pagehide` listener away, so closing the page sends nothing more.
  await markPresenceOffline();
  requests.mockClear();
  page.dispatchEvent(new Event('pagehide'));
  expect(requests).not.toHaveBeenCalled();
});
