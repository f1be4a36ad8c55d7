/*
 * Runs the loaders of payments and settings and the openers of payment pages against a demo
 * backend. A test signs in as a demo user, changes rows by SQL or makes chosen requests fail, then
 * looks at what the loaders return. All tests share one backend, so a row that one of them writes
 * is still there for the next.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { sessionId } from '../../../backend/demo/lessons';
import { openTestPage } from '../../../testing/test-page';

let device: Awaited<ReturnType<typeof openTestPage>>;
/**
 * These are types only and load nothing; the modules themselves come in beforeAll.
 */
let payments: typeof import('./my-payments-data');
let settings: typeof import('../checkout/payment-settings');
let pages: typeof import('../checkout/payment-pages');

// The modules are imported after the test page is open, so nothing that they do on loading runs
// before it. Starting the backend gets a minute.
beforeAll(async () => {
  device = await openTestPage();
  payments = await import('./my-payments-data');
  settings = await import('../checkout/payment-settings');
  pages = await import('../checkout/payment-pages');
}, 60_000);
afterAll(() => device.backend.close());

const sql = (text: string, values: unknown[] = []) => device.backend.db.full((tx) => tx.query(text, values));

it('knows the sessions that somebody pays for others, and the last renewals when none can be read', async () => {
  const student = await device.signIn('parent.eleve@nuvrel.test');
  const session = sessionId('arabe-ilyes');
  await sql(`insert into payments (student_id, session_id, amount, status) values ($1, $2, 72, 'pending')`, [
    student,
    session,
  ]);
  const read = await payments.loadMyPayments(student);
  expect(read.sessions.get(session)).toMatchObject({ ref: 'NVR-1113' });
  expect(read.awaiting.map(({ ref }) => ref)).toEqual(['NVR-1118']); // what is owed is paid first
  expect(read.renewals.dates[sessionId('coran-youssef')]).toMatch(/^\d{4}-\d\d-\d\d$/);

  // Both ways to the dates fail: the function that gives them and the lessons that stand in for
  // it. The load still succeeds and returns the renewals that were handed in.
  await device.breakDown('rpc_next_renewal_dates|/rest/v1/courses');
  expect((await payments.loadMyPayments(student, read.renewals)).renewals).toEqual(read.renewals);
  await device.signIn('parent.eleve@nuvrel.test');
  // Subscriptions have no such substitute, so one failed read rejects the whole load.
  await device.breakDown('GET /rest/v1/subscriptions');
  await expect(payments.loadMyPayments(student)).rejects.toThrow();
});

it('expects no renewal, and so no charge, of a session that has ended', async () => {
  // An ended session is not asked about. It gets a null date by itself, which must put it under
  // "none" and not leave it out.
  await sql(`update sessions set status = 'ended' where id = $1`, [sessionId('coran-ines')]);
  const { renewals } = await payments.loadMyPayments(await device.signIn('abonnee@nuvrel.test'));
  expect(renewals.none).toContain(sessionId('coran-ines'));
});

it('takes the usual fee, and no transfers, where the settings could not be read', async () => {
  await device.signIn('eleve@nuvrel.test');
  await device.breakDown('_settings');
  expect(await settings.loadPaymentSettings()).toEqual({ paypalFeePct: 7.5, updatedAt: null });
  expect(await settings.loadWiseSettings()).toMatchObject({ isEnabled: false, defaultCurrency: 'EUR' });
  await device.signIn('eleve@nuvrel.test');
  await sql('update payment_settings set paypal_fee_pct = 10');
  // The fee has just been changed in the table, so this must give the new 10 and not the usual
  // 7.5.
  expect(await settings.loadPaymentSettings(true)).toMatchObject({ paypalFeePct: 10 });
  expect(await settings.loadWiseSettings()).toMatchObject({ isEnabled: true, referencePrefix: 'NVR' });
});

it('says why a payment page doesn’t open, in the site’s words or its own', async () => {
  await device.signIn('parent@nuvrel.test');
  // The row must exist in the demo data, since its id is used unchecked below.
  const [paid] = await sql(`select id from payments where student_id = $1 and status = 'paid'`, [DEMO.eleve]);
  const invoice = { paymentId: paid!.id as string, locale: 'fr' } as const;
  expect(await pages.invoicePage('paypal', invoice)).toMatchObject({ error: 'Ce paiement est déjà réglé.' });
  const [due] = await sql(`select id from payments where student_id = $1 and status = 'pending'`, [DEMO.soeur]);
  const wise = await pages.invoicePage('wise', { paymentId: due!.id as string, locale: 'ar' });
  // The transfer page is one of the site's own, with the language and the invoice's id in its
  // path.
  expect(wise).toMatchObject({ success: true, url: expect.stringMatching(`/ar/wise-instructions/${due!.id}$`) });
  const begun = await sql(`select id from subscriptions where status = 'pending_payment'`);
  await device.signIn('abonnee@nuvrel.test');
  // Here the refusal is expected in French, as the locale asks.
  expect(await pages.cardPage(begun[0]!.id as string, 'fr')).toMatchObject({
    error: "Mise à jour de carte indisponible pour le moment (aucune carte n'est encore enregistrée)",
  });
});
