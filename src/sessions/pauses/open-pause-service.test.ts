import { afterAll, beforeAll, expect, it } from 'vitest';
import { sessionId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./open-pause-service');

beforeAll(async () => {
  page = await openTestPage();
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
  await page.backend.db.full((tx) =>
    tx.query(`update sessions set status = 'paused' where id = $1`, [sessionId('coran-youssef')]),
  );
  expect(await service.fetchOpenPause([sessionId('coran-youssef')])).toMatchObject({ byOffice: true });
  await page.breakDown('session_pause_requests');
  await expect(service.fetchOpenPause([sessionId('coran-youssef')])).rejects.toThrow();
});

it.each([
  [[60, 45, 45], 45],
  [[60, 45, 45, 60], 60],
  [[], null],
])('of %j the most frequent is %s', (durees, attendu) => {
  expect(service.laPlusFrequente(durees)).toBe(attendu);
});
