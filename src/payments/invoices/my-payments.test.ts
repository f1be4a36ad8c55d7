/*
 * Runs the loading of a user's payments, the payment settings and the opening of payment pages
 * against a demo backend that is shared by all the tests here. `signIn` gives the id of the user
 * whose payments are then loaded, `sql` sets up or reads rows directly, and `breakDown` makes the
 * requests it names fail. Rows that one test changes stay changed for the next, so each test picks
 * its own accounts or sessions, and a new one must not count on untouched demo data.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../../../backend/demo/demo';
import { sessionId } from '../../../backend/demo/lessons';
import { person } from '../../../backend/demo/people';
import { openTestPage } from '../../../testing/test-page';
import { refusalCodeOf } from '../../core/client/refusals';
import { sessionsAwaitingMySubscription } from '../subscriptions/who-subscribes';

/**
 * The types come from `typeof import`, which loads nothing: the modules themselves may only be
 * loaded once the test page is open.
 */
let device: Awaited<ReturnType<typeof openTestPage>>;
let payments: typeof import('./my-payments-data');
let settings: typeof import('../checkout/payment-settings');
let pages: typeof import('../checkout/payment-pages');
let startPayerSubscriptionCheckout: typeof import('../subscriptions/session-payer-service').startPayerSubscriptionCheckout;

beforeAll(async () => {
  // This has to be finished before the imports below. Static imports of these modules would run
  // ahead of it.
  device = await openTestPage();
  payments = await import('./my-payments-data');
  settings = await import('../checkout/payment-settings');
  pages = await import('../checkout/payment-pages');
  ({ startPayerSubscriptionCheckout } = await import('../subscriptions/session-payer-service'));
});
afterAll(() => device.backend.close());

const sql = (text: string, values: unknown[] = []) => device.backend.db.full((tx) => tx.query(text, values));

/** As if the user went to the page and paid. */
async function pay(page: Awaited<ReturnType<typeof pages.subscriptionPage>>): Promise<number> {
  // A page that was refused has no address to post to. It gives 0, so an expected 303 fails
  // instead of the helper throwing.
  return page.success ? (await device.backend.handle(new Request(page.url, { method: 'POST' }))).status : 0;
}

it('hands a session over to the payer who subscribes: what that one’s card was still to take too, and what is late isn’t the session’s any more', async () => {
  const session = sessionId('arabe-ilyes');
  const ilyes = person('ilyes');
  // Ilyes starts out with a running card subscription and, from the next insert, with 50 that fell
  // due two days ago. Together with the 72 already scheduled, that is what his card was still to
  // take.
  await sql(
    `insert into subscriptions (session_id, student_id, plan_type, status, stripe_subscription_id)
     values ($1, $2, '4weeks', 'active', 'sub_ilyes')`,
    [session, ilyes],
  );
  await sql(
    `insert into payments (student_id, session_id, amount, status, due_date) values ($1, $2, 50, 'pending', now()::date - 2)`,
    [ilyes, session],
  );
  const youssef = await device.signIn('parent.eleve@nuvrel.test');
  // Loads afresh at each call, so the same question can be asked before and after the payment.
  const offered = async () =>
    sessionsAwaitingMySubscription(await payments.loadMyPayments(youssef)).map(({ ref, pending }) => [ref, pending]);
  expect(await offered()).toEqual(
    expect.arrayContaining([
      ['NVR-1113', true],
      ['NVR-1118', false],
    ]),
  );

  // Before anything is paid, Youssef can already see what he would take over, still under the
  // student id of Ilyes.
  const { handedOver } = await payments.loadMyPayments(youssef);
  expect(handedOver.map(({ student_id, amount, status }) => [student_id, amount, status])).toEqual([
    [ilyes, 50, 'pending'], // due two days ago
    [ilyes, 72, 'scheduled'],
  ]);

  // The 12 is the billing day of the monthly plan. It has to come back as `billingDay: 12` on the
  // active subscription below.
  const page = await startPayerSubscriptionCheckout(session, 'fr', 'monthly', 12);
  // Opening the page only notes Youssef as the pending payer. He becomes the payer, and the
  // pending column is emptied, when the payment goes through: a page that is left unpaid must not
  // change who pays.
  const payer = () => sql('select payer_student_id, pending_payer_student_id from sessions where id = $1', [session]);
  expect(await payer()).toEqual([{ payer_student_id: null, pending_payer_student_id: youssef }]);
  expect(await pay(page)).toBe(303);
  expect(await payer()).toEqual([{ payer_student_id: youssef, pending_payer_student_id: null }]);
  expect(await offered()).toEqual([]); // who pays by card is asked no more
  // The 72 and the 50 of Ilyes are now listed for Youssef, next to an 18.
  const { payments: owed, subscriptions } = await payments.loadMyPayments(youssef);
  expect(subscriptions.filter(({ sessionId: id }) => id === session)).toMatchObject([
    { studentId: youssef, status: 'active', billingDay: 12 },
  ]);
  expect(owed.filter(({ session_id }) => session_id === session).map(({ amount }) => amount)).toEqual([72, 50, 18]);
  // What stays with Ilyes is late, and the session's own status below reads `scheduled` all the
  // same: his late invoice no longer counts for it.
  expect(
    await sql(`select status from payments where session_id = $1 and student_id = $2 order by status`, [
      session,
      ilyes,
    ]),
  ).toEqual([{ status: 'late' }]);
  expect(await sql('select payment_status from sessions where id = $1', [session])).toEqual([
    { payment_status: 'scheduled' },
  ]);

  // Somebody else signs in and asks for the same session. The refusal has to come back as a result
  // with an `error`, not as an exception.
  await device.signIn('adulte@nuvrel.test');
  expect(await startPayerSubscriptionCheckout(session, 'fr')).toMatchObject({ error: 'Action non autorisée' });
});

it('offers no charge to whoever paid a session until it was renewed for another payer', async () => {
  const sarah = await device.signIn('adulte@nuvrel.test');
  const offered = async () =>
    sessionsAwaitingMySubscription(await payments.loadMyPayments(sarah)).map(({ ref }) => ref);
  // Sarah is written in as the payer without a subscription, so the session is offered to her at
  // first.
  const session = sessionId('coran-lina');
  await sql('update sessions set payer_student_id = $2 where id = $1', [session, sarah]);
  expect(await offered()).toContain('NVR-1115');
  // A renewal takes two rows: the old session gets its `renewed_at`, and a new one points to it as
  // its parent. The new one belongs to another student and names no payer, so Sarah is asked no
  // more, though the old row still names her.
  await sql('update sessions set renewed_at = now() where id = $1', [session]);
  await sql('insert into sessions (student_id, parent_session_id) values ($1, $2)', [DEMO.soeur, session]);
  expect(await offered()).not.toContain('NVR-1115');
});

it('fails without the subscriptions, on which it depends what is paid how', async () => {
  const student = await device.signIn('abonnee@nuvrel.test');
  // Kept for the second load, which gets these dates as its fallback.
  const { renewals } = await payments.loadMyPayments(student);
  expect(renewals[sessionId('coran-ines')]).toMatch(/^\d{4}-\d\d-\d\d$/);
  // The bar joins two patterns, so the renewal dates and the lessons fail together. The load then
  // still succeeds and returns the dates handed in.
  await device.breakDown('rpc_next_renewal_dates|/rest/v1/courses');
  expect((await payments.loadMyPayments(student, renewals)).renewals).toEqual(renewals);
  await device.signIn('abonnee@nuvrel.test');
  // Without the subscriptions the whole load has to reject: an empty list would look like a user
  // who has none, and invoices that a card takes could be offered for payment again.
  await device.breakDown('GET /rest/v1/subscriptions');
  await expect(payments.loadMyPayments(student)).rejects.toThrow();
});

it('takes the usual fee, and no transfers, where the settings could not be read', async () => {
  await device.signIn('eleve@nuvrel.test');
  await device.breakDown('_settings');
  // A failed read gives 7.5 with `updatedAt: null`, so a caller gets a usable fee and no
  // exception.
  expect(await settings.loadPaymentSettings()).toEqual({ paypalFeePct: 7.5, updatedAt: null });
  expect(await settings.loadWiseSettings()).toMatchObject({ isEnabled: false, defaultCurrency: 'EUR' });
  await device.signIn('eleve@nuvrel.test');
  // 10 differs from the fallback of 7.5, so the next check can only pass if the stored fee was
  // really read.
  await sql('update payment_settings set paypal_fee_pct = 10');
  expect(await settings.loadPaymentSettings(true)).toMatchObject({ paypalFeePct: 10 });
  expect(await settings.loadWiseSettings()).toMatchObject({ isEnabled: true, referencePrefix: 'NVR' });
});

it('says why a payment page doesn’t open, in the site’s words or its own', async () => {
  await device.signIn('parent@nuvrel.test');
  const [paid] = await sql(`select id from payments where student_id = $1 and status = 'paid'`, [DEMO.eleve]);
  const invoice = { paymentId: paid!.id as string, locale: 'fr' } as const;
  // The exact sentence matters: `refusalCodeOf` finds the code `done` by it, so new wording on one
  // side alone breaks the pair.
  expect(await pages.invoicePage('paypal', invoice)).toMatchObject({ error: 'Ce paiement est déjà réglé.' });
  expect(refusalCodeOf('Ce paiement est déjà réglé.'), 'for other languages').toBe('done');
  const [due] = await sql(`select id from payments where student_id = $1 and status = 'pending'`, [DEMO.soeur]);
  const wise = await pages.invoicePage('wise', { paymentId: due!.id as string, locale: 'ar' });
  // `stringMatching` reads the string as a pattern. Its `$` demands that the address ends with the
  // invoice's id, and `/ar/` that the page is in the language asked for.
  expect(wise).toMatchObject({ success: true, url: expect.stringMatching(`/ar/wise-instructions/${due!.id}$`) });
  // At least one subscription must be waiting for its first payment here, as `begun[0]` is used
  // unchecked.
  const begun = await sql(`select id from subscriptions where status = 'pending_payment'`);
  await device.signIn('abonnee@nuvrel.test');
  expect(await pages.cardPage(begun[0]!.id as string, 'fr')).toMatchObject({
    error: "Mise à jour de carte indisponible pour le moment (aucune carte n'est encore enregistrée)",
  });
});
