/*
 * Runs the placement service against a test backend with demo accounts and checks what it returns
 * as well as the rows that are stored. Network cuts, broken routes and lost answers are brought
 * about on purpose, since most of the service's care goes into them. The tests share one backend
 * and do change its rows, so the order in which they stand matters: a student who has handed in
 * stays so for those below.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { choixEnCreneau } from '../../sessions/slots/chosen-times';
import { semaineAffichee } from '../../sessions/slots/shown-week';
import { toDbSlots, type WeeklySlot } from '../../sessions/slots/weekly-slots';
import type { SlotReclaimOffer } from './placement-service';

/**
 * Only types are named here; the modules themselves are loaded in beforeAll, once the page they
 * run in is open.
 */
let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./placement-service');
let upload: typeof import('../../core/files/upload');

beforeAll(async () => {
  page = await openTestPage();
  service = await import('./placement-service');
  upload = await import('../../core/files/upload');
});
afterAll(() => page.backend.close());

/**
 * Reads the stored row past the service, to prove what was kept and not just what was answered.
 * The first name has to be unique among the requests, as only the first row is taken.
 */
const inscription = async (prenom: string) => {
  const [ligne] = await page.backend.db.full((tx) =>
    tx.query<Record<string, unknown>>('select * from registration_requests where first_name = $1', [prenom]),
  );
  return ligne!;
};

// Three cases: a test of one's own, a child's test found from the parent's account, and none. Just
// the named fields are compared.
it.each([
  ['nouvelle', { found: true, state: 'todo', paid: true, slotReleasedAt: null }],
  ['parent.eleve', { found: true, state: 'todo', paid: false, slotReleasedAt: expect.any(String) }], // of the son
  ['parent', { found: false }],
])('says which test is asked of %s', async (compte, test) => {
  await page.signIn(`${compte}@nuvrel.test`);
  expect(await service.fetchPlacementTest(null)).toMatchObject(test);
});

it('knows the test again without network', async () => {
  await page.signIn('nouvelle@nuvrel.test');
  const test = await service.fetchPlacementTest(null);
  page.cut();
  // Repeated until it holds, because the service doesn't wait for its copy of the answer to be
  // written: right after the first call that copy may not be there yet.
  await vi.waitFor(async () => expect(await service.fetchPlacementTest(null)).toEqual(test));
  page.reconnect();
});

// An error has to come out as an error. Taken for "not found", it would hide the form from a
// student who still owes the test.
it('never takes a test that could not be read for none', async () => {
  await page.signIn('nouvelle@nuvrel.test');
  await page.breakDown('inscription');
  await expect(service.fetchPlacementTest(null)).rejects.toThrow();
  await expect(service.fetchReclaimOffer(null)).rejects.toThrow();
});

it('hands the pages in once, in their order, though the answer gets lost', async () => {
  await page.signIn('nouvelle@nuvrel.test');
  const pages = ['1', '2'].map((nom) => new File([nom], `${nom}.jpg`, { type: 'image/jpeg' }));
  const envoi = await upload.uploadHomeworkFiles(pages);
  const adresses = envoi.success ? envoi.files.map(({ url }) => url) : [];
  // The site acts but its answer doesn't arrive, so the service asks a second time and must still
  // report one success. The message of a single blank is trimmed and ends up as null.
  await page.loseAnswers('POST /api/inscription');
  expect(await service.sendPlacementTest(null, adresses, ' ')).toEqual({ success: true });
  expect(await inscription('Hafsa')).toMatchObject({ test_state: 'sent', test_files: adresses, test_message: null });
  // Another phone still shows the form: as many pages, but others.
  page.reconnect();
  await page.signIn('nouvelle@nuvrel.test');
  // The number of pages is the same, so a comparison by count alone would call this a success. Its
  // contents differ from those sent without an answer, so the refusal holds and the first pages
  // stay.
  expect(await service.sendPlacementTest(null, adresses.toReversed(), 'encore')).toMatchObject({ success: false });
  expect(await inscription('Hafsa')).toMatchObject({ test_files: adresses });
});

it('books lesson times again once the test is sent, and none that somebody else has', async () => {
  await page.signIn('parent.eleve@nuvrel.test');
  // Wednesday at 09:00 for an hour. In the offer below it is both the student's former time and
  // one that is booked by now, which makes it the case for "slot_taken".
  const mercredi: WeeklySlot = { dow: 3, hour: 9, minute: 0, durationMin: 60 };
  expect(await service.reclaimSlots(null, [mercredi])).toMatchObject({ success: false, error: 'test_first' });

  await page.signIn('nouveau@nuvrel.test');
  const offre = await service.fetchReclaimOffer(null);
  expect(offre).toMatchObject({
    expectedSlots: 1,
    durationMin: 60,
    previousSlots: [mercredi],
    teacherName: 'Mariam Hassan',
    booked: expect.arrayContaining([expect.objectContaining({ dayOfWeek: 3, startTime: '09:00' })]),
  });
  expect(await service.reclaimSlots(null, [mercredi])).toMatchObject({ success: false, error: 'slot_taken' });
  // The cast is needed because the check above doesn't narrow the type, which still allows "none".
  // The first choice of the first day shown serves as a free time.
  const [jour] = semaineAffichee({ ...(offre as SlotReclaimOffer), selected: [], maxSelections: 1 });
  const libre = choixEnCreneau(jour!.horaires[0]!.choix);
  await page.loseAnswers('POST /api/inscription');
  expect(await service.reclaimSlots(null, [libre])).toEqual({ success: true });
  expect((await inscription('Idris')).weekly_slots).toEqual(toDbSlots([libre]));
  // After the booking there is no released time left to offer.
  expect(await service.fetchReclaimOffer(null)).toBe('none');

  // Another phone has the dialog open still: its choice isn't the one that was booked.
  await page.signIn('nouveau@nuvrel.test');
  // Five minutes later is another choice, never sent before. Though the test does show a booking,
  // it must not be passed off as this one.
  expect(await service.reclaimSlots(null, [{ ...libre, minute: libre.minute + 5 }])).toMatchObject({ success: false });
});

it('speaks of the child whose space is open, never of the other one', async () => {
  await page.signIn('parent@nuvrel.test');
  const enfants = [person('adam'), person('lina')] as const;
  await page.backend.db.full((tx) =>
    tx.query(
      `insert into registration_requests (first_name, student_id, teacher_id, test_state)
       select first_name, id, $2, 'todo' from profiles where id = any($1)`,
      [enfants, person('ahmad')],
    ),
  );
  const envoi = await upload.uploadHomeworkFiles([new File(['1'], '1.jpg', { type: 'image/jpeg' })]);
  const adresses = envoi.success ? envoi.files.map(({ url }) => url) : [];
  expect(await service.sendPlacementTest(enfants[1], adresses, '')).toEqual({ success: true });
  expect(await service.fetchPlacementTest(enfants[0])).toMatchObject({ studentId: enfants[0], state: 'todo' });
  expect(await service.fetchPlacementTest(enfants[1])).toMatchObject({ studentId: enfants[1], state: 'sent' });
});
