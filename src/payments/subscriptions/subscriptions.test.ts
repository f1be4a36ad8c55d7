/*
 * Runs the subscription services against a test backend and its database: making and paying a
 * plan, asking for another rhythm of charges, and telling which charge still follows when a
 * session stops. The tests share one device, opened once, and what a test leaves in the database
 * is there for the next. Each signs in before it calls a service, and arranges the rest by SQL.
 * Where a test changes users, the order of the sign-ins matters, as the calls after one are made
 * in that user's name.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestPage } from '../../../testing/test-page';

let device: Awaited<ReturnType<typeof openTestPage>>;
let subscriptions: typeof import('./subscriptions-service');
let pendingChargeOnStop: typeof import('./session-payer-service').pendingChargeOnStop;
let askSite: typeof import('../../core/client/ask-site').askSite;

// The modules under test are imported only once the page is open. A static import would load them
// before this hook runs, so the file's top takes only their types.
beforeAll(async () => {
  device = await openTestPage();
  subscriptions = await import('./subscriptions-service');
  ({ pendingChargeOnStop } = await import('./session-payer-service'));
  ({ askSite } = await import('../../core/client/ask-site'));
});
afterAll(() => device.backend.close());

const sql = (text: string, values: unknown[] = []) => device.backend.db.full((tx) => tx.query(text, values));
/**
 * Filters the backend's list anew at each call, so that it can be polled.
 */
const told = () => device.backend.sent.filter(({ kind }) => kind === 'notice').map(({ data }) => data);

async function sessionOf(ref: string): Promise<string> {
  const [session] = await sql('select id from sessions where ref = $1', [ref]);
  return session!.id as string;
}

/** As if the user went to the page and paid. */
async function pay(url: string): Promise<void> {
  // The request goes straight to the backend's handler, without a network.
  const { status } = await device.backend.handle(new Request(url, { method: 'POST' }));
  expect(status).toBe(303);
}

it('makes one plan for a session, active once paid, and none on the strength of debts that could not be read', async () => {
  const studentId = await device.signIn('adulte@nuvrel.test');
  const sessionId = await sessionOf('NVR-1096');
  const id = crypto.randomUUID();
  const plan = { id, sessionId, chain: [sessionId], studentId, planType: 'monthly', planPrice: 96 } as const;
  // With the payments unreadable, the plan must be refused: a failed read may not count as "no
  // debt".
  await device.breakDown('/rest/v1/payments');
  expect(await subscriptions.createSubscriptionRequest(plan)).toMatchObject({ success: false });
  await device.signIn('adulte@nuvrel.test');
  // The debt names no session, so the refusal goes by the student, not by the session being
  // subscribed.
  await sql(`insert into payments (student_id, amount, status) values ($1, 10, 'debt')`, [studentId]);
  expect(await subscriptions.createSubscriptionRequest(plan)).toMatchObject({
    error: expect.stringMatching(/^Une dette/),
  });
  // With the debt settled, the null below shows that neither refused attempt left a subscription
  // behind.
  await sql(`update payments set status = 'paid' where status = 'debt'`);
  expect(await subscriptions.fetchSubscriptionForSession(plan.sessionId, studentId)).toBeNull();

  const made = await subscriptions.createSubscriptionRequest({ ...plan, billingDay: 5 });
  expect(made).toEqual({ success: true, id });
  expect(await subscriptions.createSubscriptionRequest({ ...plan, billingDay: 5 })).toEqual(made); // a lost answer
  // A new id is a second plan, not a repeat, and is refused even while the first still waits for
  // its payment.
  expect(await subscriptions.createSubscriptionRequest({ ...plan, id: crypto.randomUUID() })).toMatchObject({
    error: 'Un abonnement est déjà en cours pour cette session.',
  });
  expect(await subscriptions.fetchSubscriptionForSession(plan.sessionId, studentId)).toMatchObject({
    id,
    status: 'pending_payment',
    planCurrency: 'EUR',
    billingDay: 5,
  });

  // The checkout only gives an address; the plan turns active once that is paid.
  const checkout = await askSite('POST', '/api/stripe/subscription/checkout', { subscriptionId: id, locale: 'fr' });
  await pay(String(checkout.answer.url));
  expect(await subscriptions.fetchSubscriptionForSession(plan.sessionId, studentId)).toMatchObject({
    status: 'active',
  });
});

// The third value is the day that gets stored: 31 is lowered to 28, 0 becomes null, and a charge
// every four weeks keeps no day, so 5 becomes null too.
it.each([
  ['monthly', 31, 28, 'Mensuel à date fixe'],
  ['monthly', 0, null, 'Mensuel à date fixe'],
  ['4weeks', 5, null, 'Toutes les 4 semaines'],
] as const)('asks for a charge %s, on day %s', async (newPlanType, billingDay, jour, dit) => {
  const studentId = await device.signIn('eleve@nuvrel.test');
  const [{ id: subscriptionId } = { id: '' }] = await subscriptions.fetchStudentSubscriptions();
  const id = crypto.randomUUID();
  await subscriptions.requestFrequencyChange({ id, subscriptionId, studentId, newPlanType, billingDay });
  const [request] = await subscriptions.fetchStudentChangeRequests(studentId);
  expect(request).toMatchObject({
    id,
    status: 'pending',
    requestData: { new_plan_type: newPlanType, billing_day: jour },
  });
  // Polled, because the notice need not be out yet when the request resolves.
  await expect
    .poll(told)
    .toContainEqual(expect.objectContaining({ focusId: id, details: `Changement de fréquence → ${dit}` }));
  // Cancelling takes the request off the list, of which the next row of the table reads only the
  // first entry.
  expect(await subscriptions.cancelStudentChangeRequest(id)).toEqual({ success: true });
  expect(await subscriptions.fetchStudentChangeRequests(studentId)).not.toContainEqual(expect.objectContaining({ id }));
});

it('promises of a stopping session only what its payer’s own card will take', async () => {
  const father = await device.signIn('parent.eleve@nuvrel.test');
  const session = await sessionOf('NVR-1113');
  await sql('update sessions set payer_student_id = $2, pending_payer_student_id = null, price = 18 where id = $1', [
    session,
    father,
  ]);
  // This late 72 stays to the end, yet the charge expected below is one of 18: arrears are no part
  // of it.
  await sql(`insert into payments (student_id, session_id, amount, status) values ($1, $2, 72, 'late')`, [
    father,
    session,
  ]);
  expect(await pendingChargeOnStop(session)).toBeNull(); // he has no card
  const card = (student: string, day: string) =>
    sql(
      `insert into subscriptions (session_id, student_id, plan_type, status, next_billing_at)
       values ($1, $2, '4weeks', 'active', $3::timestamptz)`,
      [session, student, day],
    );
  await card(await device.signIn('eleve@nuvrel.test'), '2100-03-05T09:00Z');
  await device.signIn('parent.eleve@nuvrel.test');
  expect(await pendingChargeOnStop(session)).toBeNull(); // another's
  await sql('delete from subscriptions where session_id = $1', [session]);
  await card(father, '2020-03-05T09:00Z');
  expect(await pendingChargeOnStop(session)).toBeNull(); // its last charge is over
  await sql(`update subscriptions set next_billing_at = '2100-03-05T09:00Z' where session_id = $1`, [session]);
  const charge = { amount: 18, currency: 'EUR', count: 1, chargeAt: expect.stringMatching(/^2100-03-05/) };
  expect(await pendingChargeOnStop(session)).toEqual(charge);
  // Leaves the late row alone. The cast has Postgres add a whole number of days to the date.
  const putOff = (days: number) =>
    sql(
      `update payments set status = 'scheduled', due_date = current_date + $3::int
       where session_id = $1 and student_id = $2 and status <> 'late'`,
      [session, father, days],
    );
  // A payment scheduled three days ahead silences the promise; one due three days ago no longer
  // does.
  await putOff(3);
  expect(await pendingChargeOnStop(session)).toBeNull();
  await putOff(-3);
  expect(await pendingChargeOnStop(session)).toEqual(charge);
  // The renewal has no subscription of its own: the card is found on the session it continues.
  const [renewal] = await sql(
    `insert into sessions (student_id, payer_student_id, parent_session_id)
     select student_id, payer_student_id, id from sessions where id = $1 returning id`,
    [session],
  );
  expect(await pendingChargeOnStop(renewal!.id as string)).toEqual(charge);
});
