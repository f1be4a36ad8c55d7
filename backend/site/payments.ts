/*
 * Lets people pay invoices by card, PayPal or transfer, start subscriptions, take over a session's
 * payments and change a card. A route checks that the person may do this, then `beginPayment`
 * stores the kind with a few ids and the plan. Each kind has a `page` that says what will happen
 * and a `paid` that does it. Amounts aren't stored with the checkout: both steps read them again
 * from the database, so a change in between shows up. The names given to `checkoutRoutes` must
 * match those passed to `beginPayment`.
 */
import { ecrireMontant } from '../../src/l10n/money';
import { paypalFeeBreakdown } from '../../src/payments/checkout/paypal-fee';
import type { Queryable } from '../server/database';
import { beginPayment, checkoutRoutes, type PaymentKind } from './checkout';
import { jourFr } from './french-times';
import { askedInvoice, dueInvoice, type Invoice, oldestUnpaid, settle } from './invoices';
import { refuse, text, type Routes } from './route';
import {
  activate,
  ALREADY_SUBSCRIBED,
  IN_DEBT,
  NOTHING_TO_CHARGE,
  payerOf,
  planWords,
  priceFor,
  readPlan,
  subscribable,
  subscribe,
  type Plan,
} from './subscriptions';

/**
 * An invoice without a session reference adds no line.
 */
const subjectOf = ({ ref }: Invoice) => (ref ? [`Session ${ref}`] : []);

/**
 * Pays one invoice and, where possible, starts a subscription for the charges after it.
 * `subscribable` gives either the terms of that subscription or a string saying why none follows;
 * the string goes on the page, and the invoice can still be paid.
 */
const card: PaymentKind<{ payment: string; plan: Plan }> = {
  async page(tx, { payment, plan }) {
    const invoice = await dueInvoice(tx, payment);
    const amount = ecrireMontant(invoice.amount, invoice.currency);
    const follows = await subscribable(tx, invoice);
    const title = 'Paiement par carte';
    if (typeof follows === 'string') return { title, amount, lines: [...subjectOf(invoice), follows] };
    const later = `Puis ${ecrireMontant(follows.price, follows.currency)} ${planWords(plan)}, sur la même carte.`;
    return {
      title,
      amount,
      lines: [...subjectOf(invoice), later],
      asksDay: plan.type === 'monthly',
    };
  },
  async paid(tx, { payment, plan, by }, now, day) {
    const invoice = await dueInvoice(tx, payment);
    // Asked before `settle`, so the answer rests on the same unpaid invoice that `page` has
    // described.
    const follows = await subscribable(tx, invoice);
    const charge = await settle(tx, invoice, 'stripe', now);
    if (typeof follows === 'string') return charge;
    // The day comes from the submitted form, not from the stored plan, which was read without one.
    const chosen = readPlan({ planType: plan.type, billingDay: day });
    // The invoice is already settled in `tx` at this point, so `refuse` has to throw and the
    // transaction has to roll back for it to stay unpaid.
    if (chosen.type === 'monthly' && chosen.day === null) refuse(400, 'Choisissez le jour du prélèvement.');
    // The last argument says whether a first charge was taken today: true here, false when a
    // session is only handed over.
    await subscribe(tx, { session: invoice.session!, student: invoice.student, plan: chosen, by }, now, true);
    return charge;
  },
};

/**
 * Falls back to 7.5 percent when the settings or their rate are missing; a rate of 0 is kept. At
 * 7.5, an invoice of 72 gives a fee of 5.40 and a total of 77.40.
 */
async function feeOn(tx: Queryable, amount: number) {
  const [settings] = await tx.query<{ pct: number }>('select paypal_fee_pct::float as pct from payment_settings');
  return paypalFeeBreakdown(amount, settings?.pct ?? 7.5);
}

const paypal: PaymentKind<{ payment: string }> = {
  async page(tx, { payment }) {
    const invoice = await dueInvoice(tx, payment);
    const { base, fee, total } = await feeOn(tx, invoice.amount);
    const write = (amount: number) => ecrireMontant(amount, invoice.currency);
    return {
      title: 'Paiement avec PayPal',
      amount: write(total),
      lines: [...subjectOf(invoice), `${write(base)} + frais PayPal : ${write(fee)}`],
    };
  },
  async paid(tx, { payment }, now) {
    const invoice = await dueInvoice(tx, payment);
    const charge = await settle(tx, invoice, 'paypal', now);
    // The invoice is settled for its own amount, while the charge that is reported includes the
    // fee: 96.75 for an invoice of 90.
    return { ...charge, amount: (await feeOn(tx, invoice.amount)).total };
  },
};

/** The office sees a transfer on the centre's account: here, the page with the bank details says that it came. */
const transfer: PaymentKind<{ payment: string }> = {
  async page(tx, { payment }) {
    const invoice = await dueInvoice(tx, payment);
    const [bank] = await tx.query<Record<string, string | null>>(
      `select beneficiary_name as name, iban, bic, reference_prefix as prefix, payment_delay_days::text as days,
         instructions_note as note from wise_settings`,
    );
    // Without a settings row the page still works, with dashes for the bank details and 7 days to
    // pay. The reference joins the prefix, or NVR when that is missing or empty, to the first
    // eight characters of the invoice's id in capitals: 3f2a91bc… gives NVR-3F2A91BC.
    const { name, iban, bic, prefix, days, note } = bank ?? {};
    return {
      title: 'Paiement par virement',
      amount: ecrireMontant(invoice.amount, invoice.currency),
      lines: [
        ...subjectOf(invoice),
        `Bénéficiaire : ${name ?? '—'}`,
        `IBAN : ${iban ?? '—'}`,
        `BIC : ${bic ?? '—'}`,
        `Référence à indiquer : ${prefix || 'NVR'}-${invoice.id.slice(0, 8).toUpperCase()}`,
        `À faire sous ${days ?? 7} jours.`,
        ...(note ? [note] : []),
      ],
      button: 'Le virement est arrivé (essai)',
    };
  },
  paid: async (tx, { payment }, now) => settle(tx, await dueInvoice(tx, payment), 'wise', now),
};

/** Tells apart instalments of the same amount: one that is paid elsewhere isn't followed by the next in silence. */
const dueOn = ({ due }: Invoice) => (due ? `, à payer pour le ${jourFr(due)}` : '');

/** Takes the first charge at once: the session's oldest unpaid invoice. */
const subscription: PaymentKind<{ subscription: string }> = {
  async page(tx, data) {
    // `begun` refuses when the subscription may no longer start. `first` is null when no invoice
    // is open; then the page names no amount and only registers the card.
    const { first, plan, price, currency, ref } = await begun(tx, data.subscription);
    return {
      title: 'Abonnement par carte',
      amount: first && ecrireMontant(first.amount, first.currency),
      lines: [
        `Session ${ref}`,
        first
          ? `Aujourd’hui : ${ecrireMontant(first.amount, first.currency)}${dueOn(first)}.`
          : 'Aucun prélèvement aujourd’hui.',
        `Puis ${ecrireMontant(price, currency)} ${planWords(plan)}.`,
      ],
      button: first ? undefined : 'Enregistrer la carte',
    };
  },
  async paid(tx, data, now) {
    const { first } = await begun(tx, data.subscription);
    const charge = first && (await settle(tx, first, 'stripe', now));
    // Activation is told whether a charge was taken, as a subscription may also start without one.
    await activate(tx, data.subscription, data.by, now, first !== null);
    return charge;
  },
};

/** The subscription that waits for its first payment; none is begun in vain, or beside another for the same lessons. */
async function begun(tx: Queryable, id: string) {
  // Finds a row only while the subscription awaits payment, so an unknown id and one already
  // active get the same refusal. `second` leaves out the subscription itself, and `debt` looks at
  // all the student's payments, whatever their session. The price comes from `priceFor`, not from
  // the subscription's own `plan_price`.
  const [found] = await tx.query<{
    type: Plan['type'];
    day: number | null;
    session: string;
    student: string;
    ref: string;
    price: number;
    currency: string;
    second: boolean;
    debt: boolean;
    vain: boolean;
  }>(
    `select a.plan_type as type, a.billing_day as day, a.session_id as session, a.student_id as student, s.ref,
       ${priceFor('a.student_id')} as price, coalesce(s.currency, 'EUR') as currency,
       exists (select from site.live_subscriptions(a.session_id) other where other.id <> a.id) as second,
       exists (select from payments p where p.student_id = a.student_id and p.status = 'debt') as debt,
       not site.can_subscribe(a.student_id, a.session_id) as vain
     from subscriptions a join sessions s on s.id = a.session_id where a.id = $1 and a.status = 'pending_payment'`,
    [id],
  );
  if (!found) return refuse(409, "Ce paiement n'est plus attendu.");
  const { type, day, session, student, second, debt, vain, ...rest } = found;
  if (second) refuse(409, ALREADY_SUBSCRIBED);
  if (debt) refuse(409, IN_DEBT);
  if (vain) refuse(409, NOTHING_TO_CHARGE);
  // The flags used for the refusals are dropped; callers get the terms and the invoice to charge,
  // or null.
  return { ...rest, plan: { type, day }, first: await oldestUnpaid(tx, session, student) };
}

/** Makes the student the session's payer, from its next charge on. */
const payer: PaymentKind<{ session: string; student: string; plan: Plan }> = {
  async page(tx, { session, student, plan }) {
    // Checked again on each view, since the session may have changed since the checkout began. The
    // student must still be the one stored, because `payerOf` chooses whom it returns.
    const [due] = await payerOf(tx, session, student);
    if (due?.student !== student || due.subscribed || due.debt || due.vain)
      return refuse(409, "Ce paiement n'est plus attendu.");
    return {
      title: 'Devenir responsable de la session',
      amount: null,
      lines: [
        `Session ${due.ref}`,
        'Aucun prélèvement aujourd’hui.',
        `À partir de la prochaine échéance : ${ecrireMontant(due.price, due.currency)} ${planWords(plan)}.`,
      ],
      button: 'Enregistrer la carte et souscrire',
    };
  },
  async paid(tx, handover, now) {
    // Who has paid it until now is told the same.
    await tx.query('update sessions set pending_payer_student_id = $2 where id = $1', [
      handover.session,
      handover.student,
    ]);
    // Nothing is charged today, hence false, and no charge is reported back.
    await subscribe(tx, handover, now, false);
    return null;
  },
};

/** The card processor's own page for the card of a subscription; nothing that the app reads changes. */
const portal: PaymentKind<{ subscription: string }> = {
  async page(tx, { subscription: id }) {
    const [own] = await tx.query<{ ref: string; name: string }>(
      `select s.ref, concat_ws(' ', p.first_name, p.last_name) as name from subscriptions a
       join sessions s on s.id = a.session_id join profiles p on p.id = a.student_id where a.id = $1`,
      [id],
    );
    const lines = [
      `Session ${own?.ref}, ${own?.name}`,
      'Les prochains prélèvements seront faits sur la nouvelle carte.',
    ];
    return { title: 'Carte du prélèvement automatique', amount: null, lines, button: 'Enregistrer la nouvelle carte' };
  },
  // Submitting the page changes no row and reports no charge.
  paid: async () => null,
};

export const paymentRoutes: Routes = {
  'POST stripe/checkout': async (visit) => {
    const { id } = await askedInvoice(visit);
    // Four weeks is the default. A monthly plan has no day yet; the page asks for it.
    const plan = readPlan({ planType: visit.body.planType ?? '4weeks' });
    return beginPayment(visit, 'card', { payment: id, plan });
  },

  'POST paypal/checkout': async (visit) => beginPayment(visit, 'paypal', { payment: (await askedInvoice(visit)).id }),

  'POST wise/instructions': async (visit) => {
    const { id } = await askedInvoice(visit);
    const [settings] = await visit.tx.query<{ enabled: boolean }>('select is_enabled as enabled from wise_settings');
    if (!settings?.enabled) refuse(404, "Le virement n'est pas proposé pour le moment.");
    // The other parent sees that a transfer may be on its way.
    await visit.tx.query(`update payments set method = 'wise' where id = $1`, [id]);
    // The new page's URL is not returned. The app opens its own instructions page, which finds the
    // checkout through the invoice's id.
    await beginPayment(visit, 'transfer', { payment: id });
    return {};
  },

  // The page that the app opens after that: whoever has the invoice's id sees what to write on the transfer.
  'GET wise/instructions/*': {
    anybody: async ({ db, rest }) => {
      // Nobody is signed in here, so the lookup runs through `db.full`. The id is compared as
      // text, so a malformed one finds nothing instead of failing in a cast, and leads to `done`.
      const [begun] = await db.full((tx) =>
        tx.query<{ id: string }>(`select id from site.checkouts where kind = 'transfer' and data ->> 'payment' = $1`, [
          rest,
        ]),
      );
      return new Response(null, { status: 302, headers: { location: `/api/checkout/${begun?.id ?? 'done'}` } });
    },
  },

  'POST stripe/portal': async (visit) => {
    const asked = text(visit.body.subscriptionId);
    // A named subscription may be the person's own or that of anyone in `site.people`; with none
    // named, only the person's own count. Those with a card come first, then the newest, so a
    // subscription never paid doesn't hide one with a card.
    const [own] = await visit.tx.query<{ subscription: string; card: boolean }>(
      `select id as subscription, stripe_customer_id is not null or stripe_subscription_id is not null as card
       from subscriptions where student_id in (select site.people($1)) and case $2::text when '' then student_id = $1
         else id::text = $2 end
       order by card desc, created_at desc limit 1`,
      [visit.person.id, asked],
    );
    if (!own) return refuse();
    if (!own.card) refuse(409, "aucune carte n'est encore enregistrée");
    return beginPayment(visit, 'portal', { subscription: own.subscription });
  },

  'POST stripe/subscription/checkout': async (visit) => {
    const [own] = await visit.tx.query<{ subscription: string }>(
      `select id as subscription from subscriptions where id = $1 and student_id in (select site.people($2))`,
      [text(visit.body.subscriptionId), visit.person.id],
    );
    if (!own) return refuse();
    // Called only for its refusals, so that the app hears of them now and not when the page opens.
    await begun(visit.tx, own.subscription);
    return beginPayment(visit, 'subscription', { subscription: own.subscription });
  },

  'POST sessions/payer/subscribe-checkout': async (visit) => {
    const plan = readPlan(visit.body);
    const [own] = await payerOf(visit.tx, text(visit.body.sessionId), visit.person.id);
    if (!own) return refuse();
    // The student comes from `payerOf` and may be a child of the person asking: the parent signs
    // in, and the child becomes the payer.
    const { session, student, subscribed, debt, vain } = own;
    if (debt) refuse(409, IN_DEBT);
    if (vain) refuse(409, NOTHING_TO_CHARGE);
    if (subscribed) refuse(409, ALREADY_SUBSCRIBED);
    return beginPayment(visit, 'payer', { session, student, plan });
  },

  ...checkoutRoutes({ card, paypal, transfer, subscription, payer, portal }),
};
