/*
 * Runs the request service against a test backend and checks both its answers and the rows that it
 * leaves. The cases cover refusals, marks that can't be read, and a repeated send after lost
 * answers. They share one backend and its data, so a row written by one test is there for the
 * next.
 */
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import type { NewAttestationRequest } from './attestations-service';

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./attestations-service');

// The service is loaded only once the test page is open; at the top of the file just its types are
// imported.
beforeAll(async () => {
  page = await openTestPage();
  service = await import('./attestations-service');
});
afterAll(() => page.backend.close());
beforeEach(async () => {
  await page.signIn('parent@nuvrel.test');
});

const sql = <T>(texte: string, ...valeurs: unknown[]) => page.backend.db.full((tx) => tx.query<T>(texte, valeurs));
/**
 * A request that is valid in itself, with a new id at each call. Its message is a lone blank,
 * which the service stores as null.
 */
const demande = (plus: Partial<NewAttestationRequest>): NewAttestationRequest => ({
  id: crypto.randomUUID(),
  studentId: person('adam'),
  studentName: 'Adam Benali',
  type: 'etudes',
  language: 'en',
  motif: 'Collège',
  message: ' ',
  ...plus,
});

// The second case needs a student who has acquired a level and already has a level request
// waiting, since the service looks at the levels before it answers "already_pending".
it.each<[string, Partial<NewAttestationRequest>, string]>([
  ['without a reason', { motif: ' \n' }, 'motif_required'],
  ['a second one of a type while the first waits', { type: 'niveau' }, 'already_pending'],
  ['of a level while none is acquired', { type: 'niveau', studentId: person('lina') }, 'niveau_non_acquis'],
])('refuses a certificate %s', async (_cas, plus, error) => {
  const refusee = demande(plus);
  expect(await service.createAttestationRequest(refusee)).toMatchObject({ success: false, code: error });
  // A select without columns still gives one empty object for each matching row, so an empty list
  // means that nothing was written.
  expect(await sql('select from attestation_requests where id = $1', refusee.id)).toEqual([]);
});

it('refuses no level, and asks for none, on marks that it could not read', async () => {
  // The waiting level request has to go first, or the last check would find it and couldn't tell
  // whether a new one was written.
  await sql(`delete from attestation_requests where type = 'niveau' and status = 'pending'`);
  await page.breakDown('GET /rest/v1/student_evaluations');
  const resultat = await service.createAttestationRequest(demande({ type: 'niveau' }));
  expect(resultat).toMatchObject({ success: false, code: 'unavailable' });
  expect(await sql(`select from attestation_requests where type = 'niveau' and status = 'pending'`)).toEqual([]);
});

it('asks once and tells the office once, also when the answers get lost', async () => {
  // Longer than the 200 characters that the notice quotes: the row must keep all 300, the notice
  // only the first 200.
  const motif = 'a'.repeat(300);
  const envoi = demande({ motif: ` ${motif} `, message: ' Pour le 3 mars ' });
  await page.loseAnswers('/rest/v1/attestation_requests');
  expect(await service.createAttestationRequest(envoi)).toMatchObject({ success: false });
  await page.signIn('parent@nuvrel.test');
  // The same object, hence the same id: the second try must succeed and still leave a single row.
  expect(await service.createAttestationRequest(envoi)).toMatchObject({ success: true });

  const faites = await sql(
    `select id, motif, message from attestation_requests where type = 'etudes' and status = 'pending'`,
  );
  expect(faites).toEqual([{ id: envoi.id, motif, message: 'Pour le 3 mars' }]);
  const avis = () =>
    sql('select title, body from notifications where task_key = $1', `attestation_request:${envoi.id}`);
  // The notice may arrive after the service has answered, so this waits for it. Comparing the
  // whole list also catches a second notice.
  await vi.waitFor(async () =>
    expect(await avis()).toEqual([
      {
        title: "📜 Demande d'attestation — Adam Benali",
        body: `Attestation d'études (document en anglais) · Motif : « ${'a'.repeat(200)} » · Précisions : « Pour le 3 mars ». À générer depuis la fiche de l'élève, onglet Attestations.`,
      },
    ]),
  );
});
