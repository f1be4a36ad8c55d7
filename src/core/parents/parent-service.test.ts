/*
 * Tests what a parent sees and asks for, against a test page with its own backend. The page is
 * opened once and shared, so each test signs in the account it needs, and the tests that break or
 * cut the connection come after a good answer to compare with or test the failure itself. The
 * children are read from the site, from the tables and from the copy on the device; the figures
 * are also computed alone, from rows made up on the spot.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { openTestPage } from '../../../testing/test-page';
import type { Row } from '../client/database';

let device: Awaited<ReturnType<typeof openTestPage>>;
let parents: typeof import('./parent-service');

beforeAll(async () => {
  device = await openTestPage();
  // Imported only after the page is open, so that the service and what it loads find the page's
  // surroundings.
  parents = await import('./parent-service');
});
afterAll(() => device.backend.close());

describe("a parent's children", () => {
  it('have the same figures from the site and from the tables', async () => {
    const parent = await device.signIn('parent@nuvrel.test');
    // The score is not among the copied columns: the added evaluations must not shift the mean.
    await device.backend.db.full((tx) =>
      tx.query(
        `insert into student_evaluations (student_id, teacher_id, program_id, exam_date)
         select student_id, teacher_id, program_id, exam_date from student_evaluations where student_id = $1`,
        [DEMO.eleve],
      ),
    );
    const duSite = await parents.fetchMyChildren(parent);
    // Lina is the second of a pair, too.
    expect(duSite.map((enfant) => [enfant.firstName, enfant.averageGrade, enfant.activeSessions])).toEqual([
      ['Adam', 15.5, 2],
      ['Lina', 14, 2],
    ]);
    await device.signIn('parent@nuvrel.test');
    // With the site's own addresses down, the same call has to work the figures out from the
    // tables.
    await device.breakDown('/api/');
    expect(await parents.fetchMyChildren(parent)).toEqual(duSite);
  });

  it('are known without network, also when an update of the app has dropped the shared copies', async () => {
    const parent = await device.signIn('parent@nuvrel.test');
    const known = await parents.fetchMyChildren(parent);
    const { invalidateDedupe } = await import('../cache/query-cache');
    const { getCachedAnswer } = await import('../offline/response-cache');
    // The copy on the device may be written after the answer is given, so the test waits for it
    // before it cuts the network.
    await vi.waitFor(async () => expect(await getCachedAnswer('/api/parent/my-children', parent)).toEqual(known));
    device.cut();
    invalidateDedupe('students:*');
    expect(await parents.fetchMyChildren(parent)).toEqual(known);
    device.reconnect();
  });

  it('could not be read is another answer than none', async () => {
    const eleve = await device.signIn('eleve@nuvrel.test');
    expect(await parents.fetchMyChildren(eleve)).toEqual([]);
    const parent = await device.signIn('parent@nuvrel.test');
    // This pattern takes down the tables along with the site. An empty list would now tell a
    // parent that there are no children, so the call has to reject.
    await device.breakDown('.');
    await expect(parents.fetchMyChildren(parent)).rejects.toThrow('unavailable');
  });

  // The rate is the lessons done out of those done or missed: 8 of 8 + 1 + 1 is 80, and the 3
  // cancelled ones stay out. 2 of 3 is rounded to 66.7. Where only scheduled lessons exist there
  // is nothing to divide by, and the rate is 0.
  it.each([
    ['8 of 10', { done: 8, absent_justified: 1, absent_unjustified: 1, cancelled: 3 }, 80],
    ['2 of 3', { done: 2, absent_justified: 1 }, 66.7],
    ['none held yet', { scheduled: 2 }, 0],
  ])('attendance: %s', (_cas, nombres, attendu) => {
    const cours = Object.entries(nombres).flatMap(([status, n]) =>
      Array(n).fill({ status, absence_kind: 'student', note: null, course_date: '2026-12-01T10:00Z' }),
    );
    const bilan = parents.bilanEnfant({ sessions: [], cours, paiements: [], evaluations: [] });
    expect(bilan.attendanceRate).toBe(attendu);
  });

  it('counts what is open or late on the Paris day, and leaves empty marks out of the mean', () => {
    const paiement = (status: Row<'payments'>['status'], due_date: string | null) => ({ status, due_date });
    const bilan = parents.bilanEnfant(
      {
        sessions: [],
        cours: [],
        paiements: [
          paiement('scheduled', '2025-12-12'),
          paiement('scheduled', '2025-12-13'),
          paiement('scheduled', '2025-12-14'),
          paiement('suspended', '2025-12-12'),
          paiement('failed', null),
          paiement('debt', '2025-01-01'),
          paiement('partially_refunded', '2025-01-01'),
        ],
        evaluations: [{ score: 15 }, { score: '16.5' }, { score: null }, { score: 'absent' }],
      },
      new Date('2025-12-12T23:30Z'),
    );
    // The marks 15 and '16.5' give 15.75, rounded to 15.8; null and 'absent' must not count as
    // zeros.
    expect(bilan).toMatchObject({ unpaidPayments: 3, averageGrade: 15.8, lastCourseDate: null });
    expect(parents.normalizePaymentStatus('pending', '2025-12-12', '2025-12-13')).toBe('late');
    expect(parents.normalizePaymentStatus('pending', '2025-12-13', '2025-12-13')).toBe('pending');
  });

  it('are asked of the office in a request, with a task for the side of the child', async () => {
    const parent = await device.signIn('parent@nuvrel.test');
    const envoi = {
      id: crypto.randomUUID(),
      firstName: ' Ines ',
      lastName: 'Benali',
      gender: 'female',
      birthDate: '',
      note: ' ',
    };
    expect(await parents.createParentAddRequest(envoi)).toMatchObject({ success: true });
    const [demande] = await parents.fetchParentAddRequests(parent);
    expect(demande).toMatchObject({ firstName: 'Ines', birthDate: null, note: null, status: 'pending' });
    // The task for the office may come after the parent's answer, so it is waited for.
    await vi.waitFor(async () => {
      const taches = await device.backend.db.full((tx) =>
        tx.query('select body, scope, link from notifications where user_id = $1 order by created_at desc', [
          DEMO.agent,
        ]),
      );
      expect(taches[0]).toEqual({
        body: 'Ines  Benali',
        scope: 'agents_female',
        link: `/parent-management?focus=${demande!.id}`,
      });
    });
  });

  it('are asked for once, though the network goes with the answer and the parent tries again', async () => {
    await device.signIn('parent@nuvrel.test');
    // The id is made once and goes with both tries; it ties the second to the first.
    const envoi = { id: crypto.randomUUID(), firstName: 'Nour', lastName: 'Benali', gender: 'male' };
    const reseau = globalThis.fetch;
    let coupe = false;
    vi.stubGlobal('fetch', async (...appel: Parameters<typeof fetch>) => {
      // The first request really reaches the backend and only its answer is lost. Every later one
      // fails unsent until the network returns.
      if (!coupe) await reseau(...appel);
      coupe = true;
      throw new TypeError('Failed to fetch');
    });
    expect(await parents.createParentAddRequest(envoi)).toMatchObject({ success: false });
    device.reconnect();
    expect(await parents.createParentAddRequest(envoi)).toMatchObject({ success: true });
    const compte = (texte: string) => device.backend.db.full(async (tx) => (await tx.query(texte, ['Nour'])).length);
    // Neither the request nor its task may exist twice, although the parent was told of a failure
    // and sent it again.
    await vi.waitFor(async () =>
      expect(await compte(`select from notifications where body like $1 || ' %' and scope is not null`)).toBe(1),
    );
    expect(await compte('select from parent_add_requests where first_name = $1')).toBe(1);
  });
});
