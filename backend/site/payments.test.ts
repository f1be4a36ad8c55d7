/*
 * Drives the payment routes and pages end to end on a demo backend whose clock stands still. `ask`
 * starts a checkout in the name of a demo account, `see` and `pay` then open and submit its page
 * by URL, and `sql` prepares or reads the rows behind it. The tests share one backend, and some
 * build on what earlier ones left, such as the subscriptions of `coran-sarah` and `arabe-ilyes`,
 * so their order matters.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../demo/demo';
import { sessionId } from '../demo/lessons';
import { person } from '../demo/people';
import { createBackend, type Backend } from '../server/backend';
import { PASSWORD, signedIn } from '../server/testing';

/**
 * Due dates and billing days in the tests are chosen around this day: 12 March is still to come,
 * and the 5th of the month is already past.
 */
const NOW = Date.parse('2026-03-10T12:00:00Z');

let backend: Backend;
beforeAll(async () => {
  backend = await createBackend({ clock: () => NOW, settings: { demoPassword: PASSWORD }, demo: true });
});
afterAll(() => backend.close());

/**
 * Reaches the tables directly, past the routes and their checks on who asks.
 */
const sql = <T>(text: string, values: unknown[] = []) => backend.db.full((tx) => tx.query<T>(text, values));

/** Asks the site in the name of a demo account. */
async function ask(who: string, path: string, body: object): Promise<{ status: number; url?: string; error?: string }> {
  // Each call signs in anew and sends that session's token. The JSON answer is spread beside the
  // HTTP status, so a test can match both in one object.
  const { data } = await (await signedIn(backend, `${who}@nuvrel.test`)).auth.getSession();
  const response = await backend.handle(
    new Request(`http://nuvrel.test/api/${path}`, {
      method: 'POST',
      headers: { authorization: `Bearer ${data.session!.access_token}` },
      body: JSON.stringify(body),
    }),
  );
  return { status: response.status, ...(await response.json()) };
}

/**
 * No authorization header is sent: a checkout page opens for whoever has its URL.
 */
async function see(url: string): Promise<string> {
  return (await backend.handle(new Request(url))).text();
}

/** Sends the form of a payment page as it stands there, with the day chosen. */
async function pay(url: string, day = ''): Promise<number> {
  // The hidden `promised` value is read from the page right before sending, so this helper agrees
  // to whatever the page says now. A page without the field sends an empty one. Tests about a page
  // that has gone stale must read the value earlier and build the form themselves.
  const form = new FormData();
  form.set('promised', /name="promised" value="(\w*)"/.exec(await see(url))?.[1] ?? '');
  form.set('day', day);
  return (await backend.handle(new Request(url, { method: 'POST', body: form }))).status;
}

/**
 * Takes the earliest due invoice when several match. Without a match the non-null assertion hides
 * an undefined row and reading `id` throws, so a wrong status fails here and not later.
 */
async function invoiceOf(student: string, plan: Parameters<typeof sessionId>[0], status: string): Promise<string> {
  const [row] = await sql<{ id: string }>(
    'select id from payments where student_id = $1 and session_id = $2 and status = $3 order by due_date',
    [student, sessionId(plan), status],
  );
  return row!.id;
}

const invoice = (id: string) => sql('select status, method, paid_date::text as day from payments where id = $1', [id]);
/**
 * Lists active subscriptions only; those in `pending_payment` or `past_due` don't appear. The next
 * charge is turned into a Paris calendar day and then into text, so the comparison doesn't depend
 * on the time zone of the machine.
 */
const running = (plan: Parameters<typeof sessionId>[0]) =>
  sql(
    `select student_id as student, plan_type as plan, billing_day as day, plan_price::float as price,
       (next_billing_at at time zone 'Europe/Paris')::date::text as next
     from subscriptions where session_id = $1 and status = 'active'`,
    [sessionId(plan)],
  );
/**
 * Collects the amounts from everything the backend has sent, skipping messages without a charge.
 * The list grows from test to test, so compare with a length taken beforehand or look at the last
 * entry.
 */
const charged = () =>
  backend.sent.flatMap(({ data }) => (data as { charged?: { amount: number } }).charged?.amount ?? []);

it('holds a shared session for paid when its payer owes nothing more by now, whatever share another family owes', async () => {
  const session = sessionId('tajwid-groupe');
  await sql(`update sessions set payment_status = 'late' where id = $1`, [session]);
  const owe = async (student: string) => {
    const text = `insert into payments (student_id, session_id, amount, status) values ($1, $2, 60, 'late') returning id`;
    return (await sql<{ id: string }>(text, [student, session]))[0]!.id;
  };
  // The first payment leaves the session late, because the second family still owes its share. The
  // second payment turns it to paid, although the third student's 60 stays open.
  const shares = [
    ['parent.eleve', await owe(DEMO.parentEleve), 'late'],
    ['adulte', await owe(DEMO.adulte), 'paid'],
  ] as const;
  await owe(person('omar'));
  // Due a month after the fixed day, so this instalment must not keep the session late.
  const later = `update payments set status = 'pending', due_date = '2026-04-10' where id = $1`;
  await sql(later, [await owe(DEMO.adulte)]);
  for (const [who, paymentId, status] of shares) {
    expect(await pay((await ask(who, 'paypal/checkout', { paymentId })).url!)).toBe(303);
    expect(await sql('select payment_status as status from sessions where id = $1', [session])).toEqual([{ status }]);
  }
});

it('takes an invoice once, though several pages were opened to pay it', async () => {
  const paymentId = await invoiceOf(DEMO.soeur, 'coran-lina', 'pending');
  const before = charged().length;
  // Both pages are opened while the invoice is still pending, so that each of them could be used
  // to pay it.
  const card = await ask('parent', 'stripe/checkout', { paymentId, planType: 'monthly' });
  const paypal = await ask('parent', 'paypal/checkout', { paymentId });
  expect(await see(card.url!)).toContain('72.00 EUR');
  // PayPal adds its fee of 7.5 percent: 72 + 5.40 = 77.40.
  expect(await see(paypal.url!)).toContain('77.40 EUR');
  expect(await pay(card.url!)).toBe(400); // a monthly charge needs its day
  // The refusal for the missing day must also undo the settlement, which `card.paid` makes before
  // it looks at the day.
  expect(await invoice(paymentId)).toMatchObject([{ status: 'pending' }]);

  // The calls run one after the other. The first one pays, the second finds the used card page
  // gone, and the third finds the PayPal page still there but its invoice settled.
  expect([await pay(card.url!, '5'), await pay(card.url!, '5'), await pay(paypal.url!)]).toEqual([303, 404, 409]);
  expect(await invoice(paymentId)).toEqual([{ status: 'paid', method: 'stripe', day: '2026-03-10' }]);
  // One charge of 72 and no more, in spite of three attempts.
  expect(charged().slice(before)).toEqual([72]);
  // The 5th of March is past on the 10th, so the next monthly charge falls on 5 April.
  expect(await running('coran-lina')).toEqual([
    { student: DEMO.soeur, plan: 'monthly', day: 5, price: 72, next: '2026-04-05' },
  ]);
  expect(await ask('parent', 'paypal/checkout', { paymentId, locale: 'fr' })).toMatchObject({
    status: 409,
    error: 'Ce paiement est déjà réglé.',
  });
});

it('pays a debt by card without a subscription while another debt is left, and by transfer', async () => {
  const karim = person('karim');
  const paymentId = await invoiceOf(karim, 'coran-karim', 'failed');
  // An account that has nothing to do with this student can't even begin a payment.
  expect(await ask('eleve', 'stripe/checkout', { paymentId })).toMatchObject({ status: 403 });
  const { url } = await ask('dette', 'stripe/checkout', { paymentId, planType: 'monthly' });
  expect(await see(url!)).toMatch(/96\.00 EUR[^]*une dette reste à régler/);
  // No day is sent, and still this isn't refused as above, although the plan is monthly: with a
  // debt left no subscription follows, so `card.paid` returns before it asks for one.
  expect(await pay(url!)).toBe(303);
  expect(await running('coran-karim')).toEqual([]);

  const debt = await invoiceOf(karim, 'arabe-karim', 'debt');
  // Only the status comes back. The transfer page is reached through the redirect below, not
  // through a URL in this answer.
  expect(await ask('dette', 'wise/instructions', { paymentId: debt })).toEqual({ status: 200 });
  expect(await invoice(debt)).toMatchObject([{ status: 'debt', method: 'wise' }]); // the other parent sees it
  const page = await backend.handle(new Request(`http://nuvrel.test/fr/wise-instructions/${debt}`));
  // The location may be relative, so it is resolved before `see` can request it.
  const address = new URL(page.headers.get('location')!, 'http://nuvrel.test').href;
  expect(await see(address)).toMatch(/128\.00 EUR[^]*IBAN/);
  // Submitting the transfer page stands for the money's arrival; until then the invoice stays a
  // debt.
  expect(await pay(address)).toBe(303);
  expect(await invoice(debt)).toMatchObject([{ status: 'paid', method: 'wise' }]);
});

it('takes the first charge of a subscription at once, for the oldest unpaid invoice of its session', async () => {
  const paymentId = await invoiceOf(person('ines'), 'lecture-ines', 'pending');
  const [{ id: subscriptionId } = { id: '' }] = await sql<{ id: string }>(
    `select id from subscriptions where session_id = $1`,
    [sessionId('lecture-ines')],
  );
  expect(await ask('dette', 'stripe/subscription/checkout', { subscriptionId })).toMatchObject({ status: 403 });
  // The device's own word for the price counts nowhere, also where the office has set none.
  await sql('update subscriptions set plan_price = 1 where id = $1', [subscriptionId]);
  // With the session's price gone and the subscription's own set to 1, neither of these can be the
  // source of the 72 expected below.
  await sql('update sessions set price = null where id = $1', [sessionId('lecture-ines')]);
  const { url } = await ask('abonnee', 'stripe/subscription/checkout', { subscriptionId });
  // Both amounts are checked: what follows later and what is taken now.
  expect(await see(url!)).toMatch(/Puis 72\.00 EUR[^]*Payer 72\.00 EUR/);
  expect(await pay(url!)).toBe(303);
  expect(await invoice(paymentId)).toMatchObject([{ status: 'paid', method: 'stripe' }]);
  // The price of 1 written above has been replaced by 72 when the subscription became active.
  expect(await running('lecture-ines')).toMatchObject([{ plan: '4weeks', price: 72 }]);
  expect(charged().at(-1)).toBe(72);
});

it('takes nothing else than the open page has said', async () => {
  const paymentId = await invoiceOf(person('ines'), 'sira-ines', 'late');
  const { url } = await ask('abonnee', 'paypal/checkout', { paymentId });
  // Read before the amount changes. The `pay` helper would load the page again and so agree to the
  // new amount.
  const promised = /name="promised" value="(\w*)"/.exec(await see(url!))![1]!;
  await sql('update payments set amount = 90 where id = $1', [paymentId]);
  const before = charged().length;
  const form = new FormData();
  form.set('promised', promised);
  expect((await backend.handle(new Request(url!, { method: 'POST', body: form }))).status).toBe(409);
  // A fresh look at the same page shows the new total, 90 + 6.75 = 96.75; the refused form has not
  // used the page up.
  expect(await see(url!)).toContain('Payer 96.75 EUR');
  expect(charged()).toHaveLength(before);
});

it('begins no second subscription beside that of a session which is renewed, and lets it go on after a refused charge', async () => {
  const ines = person('ines');
  // A renewal is a session of its own that points to the one before through `parent_session_id`;
  // the running subscription still hangs on the earlier one.
  const [{ id: renewal } = { id: '' }] = await sql<{ id: string }>(
    `insert into sessions (student_id, parent_session_id, price) values ($1, $2, 96) returning id`,
    [ines, sessionId('coran-ines')],
  );
  const [{ id: paymentId } = { id: '' }] = await sql<{ id: string }>(
    `insert into payments (student_id, session_id, amount, status) values ($1, $2, 96, 'failed') returning id`,
    [ines, renewal],
  );
  const [{ id: subscriptionId } = { id: '' }] = await sql<{ id: string }>(
    `insert into subscriptions (student_id, session_id, plan_type, status) values ($1, $2, '4weeks', 'pending_payment') returning id`,
    [ines, renewal],
  );
  // Past due still counts as a subscription in progress, so the one waiting on the renewal is
  // refused.
  await sql(`update subscriptions set status = 'past_due' where session_id = $1`, [sessionId('coran-ines')]);
  expect(await ask('abonnee', 'stripe/subscription/checkout', { subscriptionId })).toMatchObject({
    status: 409,
    error: 'Un abonnement est déjà en cours pour cette session.',
  });
  // Takes the waiting subscription away, so that the empty result further down proves that the
  // card payment made none.
  await sql('delete from subscriptions where id = $1', [subscriptionId]);
  const { url } = await ask('abonnee', 'stripe/checkout', { paymentId });
  expect(await see(url!)).toContain('la session a déjà un abonnement');
  expect(await pay(url!)).toBe(303);
  expect(await sql('select id from subscriptions where session_id = $1', [renewal])).toEqual([]);
  // The subscription was past due before, so one active row shows that paying the failed invoice
  // on the renewal set it going again.
  expect(await running('coran-ines')).toHaveLength(1);
});

it('begins no subscription that has nothing to charge, or beside a debt, also on a page that was open before', async () => {
  const sarah = person('sarah');
  const session = sessionId('coran-sarah');
  const [{ id: subscriptionId } = { id: '' }] = await sql<{ id: string }>(
    `insert into subscriptions (student_id, session_id, plan_type, plan_currency, status)
     values ($1, $2, '4weeks', 'USD', 'pending_payment') returning id`,
    [sarah, session],
  );
  const begin = (locale: string) => ask('adulte', 'stripe/subscription/checkout', { subscriptionId, locale });
  // Opened while everything is in order; the same URL is tried again after each change below.
  const { url } = await begin('fr');
  // Without automatic renewal, and with no invoice open, there would be nothing to charge.
  await sql('update sessions set auto_renew = false where id = $1', [session]);
  expect(await pay(url!)).toBe(409);
  expect(await begin('ar')).toMatchObject({ status: 409 }); // the same words would get the first answer
  const sessionToPay = { sessionId: session, planType: '4weeks' };
  expect(await ask('adulte', 'sessions/payer/subscribe-checkout', sessionToPay)).toMatchObject({ status: 409 });
  await sql('update sessions set auto_renew = true where id = $1', [session]);
  // This debt has no session: a debt counts against the student as a whole, not only for the
  // lessons it came from.
  await sql(`insert into payments (student_id, amount, status) values ($1, 60, 'debt')`, [sarah]);
  expect(await pay(url!)).toBe(409);
  await sql(`delete from payments where student_id = $1 and status = 'debt'`, [sarah]);
  // The refusals have not used the page up, so it works once the obstacles are gone.
  expect(await pay(url!)).toBe(303);
  // The subscription was inserted in USD; becoming active gives it the session's currency.
  expect(await sql('select plan_currency as currency from subscriptions where id = $1', [subscriptionId])).toEqual([
    { currency: 'EUR' },
  ]);
});

it('lets a subscription that was begun and left neither take the next invoice in silence nor stand in the way of another', async () => {
  const session = sessionId('coran-sarah');
  // Sets the subscription of the test before back to the state of one begun and never paid.
  await sql(`update subscriptions set status = 'pending_payment' where session_id = $1`, [session]);
  const [begun] = await sql<{ id: string }>('select id from subscriptions where session_id = $1', [session]);
  // Two instalments of the same amount, so the due date alone tells them apart.
  const invoices = await sql<{ id: string }>(
    `insert into payments (student_id, session_id, amount, status, due_date)
     values ($1, $2, 96, 'pending', '2026-03-12'), ($1, $2, 96, 'scheduled', '2026-04-09') returning id`,
    [person('sarah'), session],
  );
  // The locale differs from those used before, as a repeated request would get its first answer
  // again.
  const left = await ask('adulte', 'stripe/subscription/checkout', { subscriptionId: begun!.id, locale: 'es' });
  const form = new FormData();
  // Keeps what the page promised for the invoice of 12 March, before that one is paid elsewhere.
  form.set('promised', /name="promised" value="(\w*)"/.exec(await see(left.url!))![1]!);
  expect(await pay((await ask('adulte', 'paypal/checkout', { paymentId: invoices[0]!.id })).url!)).toBe(303);
  // The page would now take the instalment of 9 April, also 96. The form is refused since the date
  // in the text has changed, not the amount.
  expect((await backend.handle(new Request(left.url!, { method: 'POST', body: form }))).status).toBe(409);

  // The waiting subscription must not stop a new one from following this card payment.
  const { url } = await ask('adulte', 'stripe/checkout', { paymentId: invoices[1]!.id, planType: '4weeks' });
  expect(await see(url!)).toContain('Puis 96.00 EUR toutes les 4 semaines');
  expect(await pay(url!)).toBe(303);
  expect(await running('coran-sarah')).toHaveLength(1);
  // The abandoned page can't start a second subscription beside the one that now runs.
  expect(await pay(left.url!)).toBe(409);
});

it('hands a session over also when its payer to come subscribes to pay an invoice', async () => {
  const youssef = person('youssef');
  const values = [youssef, sessionId('arabe-ilyes')];
  await sql(`insert into payments (student_id, session_id, amount, status) values ($1, $2, 72, 'pending')`, values);
  const [{ id: subscriptionId } = { id: '' }] = await sql<{ id: string }>(
    `insert into subscriptions (student_id, session_id, plan_type, status) values ($1, $2, '4weeks', 'pending_payment') returning id`,
    values,
  );
  // This goes through the ordinary subscription route, not the one made for taking a session over.
  expect(await pay((await ask('parent.eleve', 'stripe/subscription/checkout', { subscriptionId })).url!)).toBe(303);
  expect(await running('arabe-ilyes')).toMatchObject([{ student: youssef }]);
  // The handover is complete only when the payer has changed and the pending one is cleared.
  expect(
    await sql('select payer_student_id as payer, pending_payer_student_id as next from sessions where id = $1', [
      sessionId('arabe-ilyes'),
    ]),
  ).toEqual([{ payer: youssef, next: null }]);
});

it('tells only the parent who has taken a session over that it is so', async () => {
  const session = sessionId('arabe-binome');
  await sql('update sessions set pending_payer_student_id = $2 where id = $1', [session, DEMO.soeur]);
  // Gives the child a second parent, who could be told by mistake.
  await sql(
    `insert into parent_children (parent_id, child_id) select $1, $2`, // Lina herself can't sign in
    [person('youssef'), DEMO.soeur],
  );
  const { url } = await ask('parent', 'sessions/payer/subscribe-checkout', { sessionId: session, planType: '4weeks' });
  expect(await pay(url!)).toBe(303);
  const title = 'Vous êtes désormais responsable de la session';
  // Only the parent who subscribed gets the message, and its link opens the payments of the child
  // concerned.
  expect(
    await sql(`select user_id, link from notifications where title = $1 and body like '%NVR-1088%'`, [title]),
  ).toEqual([{ user_id: DEMO.parent, link: `/parent-dashboard?enfant=${DEMO.soeur}&vers=/my-payments` }]);
});

it('lets take over a session also who pays it by card already, and renews it by card from then on', async () => {
  const youssef = person('youssef');
  const session = sessionId('arabe-ilyes');
  // Left by the handover test above; without it, this one would prove nothing about an existing
  // card.
  expect(await running('arabe-ilyes')).toMatchObject([{ student: youssef }]);
  // Puts the session back to waiting for its payer and to manual renewal, while the subscription
  // stays active.
  await sql(
    `update sessions set payer_student_id = null, pending_payer_student_id = $2, renouvellement_manuel = true where id = $1`,
    [session, youssef],
  );
  const { url } = await ask('parent.eleve', 'sessions/payer/subscribe-checkout', {
    sessionId: session,
    planType: 'monthly',
    billingDay: 7,
  });
  expect(await pay(url!)).toBe(303);
  // Still one active subscription, now on the 7th, and not a second one beside it.
  expect(await running('arabe-ilyes')).toMatchObject([{ student: youssef, day: 7 }]);
  expect(
    await sql('select payer_student_id as payer, renouvellement_manuel as manual from sessions where id = $1', [
      session,
    ]),
  ).toEqual([{ payer: youssef, manual: false }]);
});

it('opens the card of the subscription that is named, a child’s too, and of nobody else’s', async () => {
  const [{ id: subscriptionId } = { id: '' }] = await sql<{ id: string }>(
    `select id from subscriptions where student_id = $1 and status = 'active'`,
    [DEMO.eleve],
  );
  // The subscription belongs to the child, and the parent may open it by naming it.
  const { url } = await ask('parent', 'stripe/portal', { subscriptionId });
  expect(await see(url!)).toContain('Adam Benali');
  expect((await ask('adulte', 'stripe/portal', { subscriptionId })).status).toBe(403);
  expect((await ask('parent', 'stripe/portal', {})).status).toBe(403); // she has none herself
});

it('gives a receipt for what is paid', async () => {
  const receipt = async (id: string) => backend.handle(new Request(`http://nuvrel.test/api/receipt/${id}`));
  // Fetched without signing in. The payment made by card earlier in this file guarantees a paid
  // invoice here.
  const paid = await receipt(await invoiceOf(person('karim'), 'coran-karim', 'paid'));
  // The first five characters are the signature of a PDF, so an error page under the right content
  // type would still fail.
  expect([paid.headers.get('content-type'), (await paid.text()).slice(0, 5)]).toEqual(['application/pdf', '%PDF-']);
  expect((await receipt(await invoiceOf(person('karim'), 'coran-karim', 'scheduled'))).status).toBe(404);
});
