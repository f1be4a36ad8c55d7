/*
 * Runs one request to reopen a lesson through its whole life against a test backend: refused,
 * accepted while notices can't be sent, delivered later, then made anew after a reopening has run
 * out. The steps build on each other, since the marked row, the waiting notice and the device's
 * record carry over. After each step the database and the device are read again and compared.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { lessonId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';
import type { AuthUser } from '../../core/auth/auth-user';
import type { Course } from '../../core/lessons/course';

/**
 * In December Paris is one hour ahead of UTC, so 18:05Z has to reach the office as 19:05.
 */
const COURS = {
  id: lessonId('coran-adam', 'matin'),
  date: '2026-12-13T18:05:00Z',
  studentName: 'Adam Benali',
  subject: 'Coran',
} as Course;

let page: Awaited<ReturnType<typeof openTestPage>>;
beforeAll(async () => {
  page = await openTestPage();
});
afterAll(() => page.backend.close());

const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));

it('marks the lesson, and tells the office of it once, also when the site is down just then', async () => {
  const { attendReouverture, requestValidationUnlock } = await import('./unlock-request');
  const etat = async () => {
    // Equal notices fold into one entry and `pour` counts them: one sent twice would show as
    // `pour: 2`, one with other words as a second entry.
    const taches = await sql<{ title: string; body: string; link: string }>(
      'select distinct title, body, link, count(*)::int as pour from notifications where task_key = $1 group by 1, 2, 3',
      `unlock_request:${COURS.id}`,
    );
    const [cours] = await sql<{ par: string }>(
      'select unlock_requested_by as par from courses where id = $1',
      COURS.id,
    );
    return { taches, par: cours!.par, gardee: attendReouverture(COURS) };
  };
  const demander = async () => {
    const id = await page.signIn('prof@nuvrel.test');
    return { id, firstName: 'Ahmad', lastName: 'Mansour', gender: 'male' } as AuthUser;
  };

  let prof = await demander();
  // Only the first PATCH is refused, so the same request can pass further down.
  const refus = JSON.stringify({ match: 'PATCH /rest/v1/courses', times: 1, status: 403 });
  await page.backend.handle(new Request('http://127.0.0.1/local/faults', { method: 'PUT', body: refus }));
  expect(await requestValidationUnlock(COURS, prof)).toMatchObject({ success: false });
  // A refused mark leaves no trace: the device's record is written only after the success,
  // otherwise the teacher could not ask again.
  expect(await etat()).toEqual({ taches: [], par: null, gardee: false });

  prof = await demander();
  await page.breakDown('notify/create');
  expect(await requestValidationUnlock(COURS, prof)).toEqual({ success: true });
  // The request counts as made although its notice hasn't arrived: the row is marked and the
  // device remembers it.
  expect(await etat()).toEqual({ taches: [], par: prof.id, gardee: true });

  await demander(); // the site is up again
  const { flushOutbox } = await import('../../core/offline/replay');
  // Each try flushes again, for up to ten seconds, until the notice is stored.
  await vi.waitFor(async () => {
    await flushOutbox('test');
    expect((await etat()).taches).toHaveLength(1);
  }, 10_000);
  expect(await etat()).toEqual({
    taches: [
      {
        title: 'Demande de déverrouillage — Ahmad Mansour',
        body: expect.stringMatching(/^Cours du 13 déc\..* 19:05 \(heure de Paris\) avec Adam Benali — Coran\./),
        link: `/fr/unvalidated-courses?q=Ahmad%20Mansour&focus=${COURS.id}`,
        pour: 1,
      },
    ],
    par: prof.id,
    gardee: true,
  });

  // The office has reopened it, and that time is over, too.
  const [rouvert] = await sql<{ until: Date }>(
    `update courses set validation_unlocked_until = unlock_requested_at + interval '1 second' where id = $1
     returning validation_unlocked_until as until`,
    COURS.id,
  );
  const ferme = { ...COURS, validationUnlockedUntil: rouvert!.until.toISOString() };
  const demande = { ...ferme, unlockRequestedAt: new Date(+rouvert!.until - 1_000).toISOString() };
  // The request was made a second before the reopening ended, so it is an answered one; the
  // device's record no longer counts once a reopening is known.
  expect(attendReouverture(demande)).toBe(false);
  // An hour past the end, the new mark is later than the reopening. Only `Date` is faked, so real
  // timers go on running while the request is awaited.
  vi.useFakeTimers({ toFake: ['Date'], now: +rouvert!.until + 3_600_000 });
  expect(await requestValidationUnlock(demande, prof)).toEqual({ success: true });
  vi.useRealTimers();
  const [marque] = await sql<{ le: Date }>('select unlock_requested_at as le from courses where id = $1', COURS.id);
  // The old mark was not later than the reopening's end, so the update could replace it, and the
  // request waits for an answer again.
  expect(attendReouverture({ ...ferme, unlockRequestedAt: marque!.le.toISOString() })).toBe(true);
});
