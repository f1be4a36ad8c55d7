import { makeParisDate, parisDateParts } from '../../src/core/time/paris';
import type { Queryable } from '../server/database';
import { beginPayment, payCheckout, showCheckout } from './checkout';
import { writeNotices } from './notices';
import { notBuilt, refuse, text, type Routes } from './route';

interface Plan {
  type: string;
  /** Of a monthly plan. */
  day: number | null;
}

function nextCharge({ type, day }: Plan, now: Date): Date {
  const today = parisDateParts(now);
  if (type !== 'monthly') return makeParisDate(today.year, today.month, today.day + 28, 9, 0);
  const billed = day ?? Math.min(today.day, 28);
  return makeParisDate(today.year, today.month + (billed > today.day ? 0 : 1), billed, 9, 0);
}

/** The page of a payment can stay open while the same is paid, or given up, elsewhere: then nothing is taken. */
const noLongerDue = () => refuse(409, "Ce paiement n'est plus attendu.");

async function activate(tx: Queryable, { subscription }: { subscription: string }, now: Date): Promise<void> {
  const [plan] = await tx.query<Plan>(
    `select plan_type as type, billing_day as day from subscriptions where id = $1 and status = 'pending_payment'`,
    [subscription],
  );
  if (!plan) return noLongerDue();
  await tx.query(
    `update subscriptions set status = 'active', activated_at = $2, next_billing_at = $3,
       stripe_subscription_id = 'sub_' || id, stripe_customer_id = 'cus_' || student_id
     where id = $1`,
    [subscription, now, nextCharge(plan, now)],
  );
}

interface Handover {
  session: string;
  student: string;
  plan: Plan;
}

/** Who can begin to pay this session, of a person's people: the payer to come, else the present one. */
const payable = (tx: Queryable, session: string, person: string) =>
  tx.query<{ session: string; student: string; subscribed: boolean }>(
    `select s.id as session, student, exists (select from subscriptions
       where session_id = s.id and student_id = student and status = 'active') as subscribed
     from sessions s, unnest(array[pending_payer_student_id, coalesce(payer_student_id, s.student_id)]) student
     where s.id = $1 and s.status = 'active' and student in (select site.people($2)) limit 1`,
    [session, person],
  );

/** The student pays the session from now on; whoever paid it before no longer does. */
async function takeOver(tx: Queryable, { session, student, plan }: Handover, now: Date): Promise<void> {
  const [due] = await payable(tx, session, student);
  if (due?.student !== student || due.subscribed) noLongerDue();
  await tx.query(
    `update subscriptions set status = 'cancelled', cancelled_at = $2
     where session_id = $1 and status in ('pending_request', 'pending_payment', 'active')`,
    [session, now],
  );
  const [subscription] = await tx.query<{ id: string }>(
    `insert into subscriptions (session_id, student_id, plan_type, billing_day, plan_price, plan_currency, status)
     select id, $2, $3, $4, price, coalesce(currency, 'EUR'), 'pending_payment' from sessions where id = $1 returning id`,
    [session, student, plan.type, plan.day],
  );
  await activate(tx, { subscription: subscription!.id }, now);
  const [paid] = await tx.query<{ ref: string }>(
    `update sessions set payer_student_id = $2, pending_payer_student_id = null where id = $1 returning ref`,
    [session, student],
  );
  await writeNotices(tx, [student], {
    category: 'general',
    title: 'Vous êtes désormais responsable de la session',
    body: `Votre abonnement est actif : les prochains prélèvements de la session ${paid!.ref} seront effectués sur votre compte.`,
    link: '/my-payments',
  });
}

function readPlan({ planType, billingDay }: Record<string, unknown>): Plan {
  if (planType === '4weeks') return { type: planType, day: null };
  const day = billingDay ?? null;
  const inMonth = day === null || (Number.isInteger(day) && Number(day) >= 1 && Number(day) <= 28);
  return planType === 'monthly' && inMonth
    ? { type: planType, day: day as number | null }
    : refuse(400, 'Demande invalide');
}

export const paymentRoutes: Routes = {
  'POST stripe/checkout': notBuilt,
  'POST paypal/checkout': notBuilt,
  'POST wise/instructions': notBuilt,
  'POST stripe/portal': notBuilt,
  'GET receipt/*': notBuilt,

  'POST stripe/subscription/checkout': async (visit) => {
    const [own] = await visit.tx.query<{ subscription: string; status: string }>(
      `select id as subscription, status from subscriptions where id = $1 and student_id in (select site.people($2))`,
      [text(visit.body.subscriptionId), visit.person.id],
    );
    if (!own) return refuse();
    if (own.status !== 'pending_payment') refuse(409, "Cet abonnement n'attend pas de paiement.");
    return beginPayment(visit, 'subscription', { subscription: own.subscription });
  },

  'POST sessions/payer/subscribe-checkout': async (visit) => {
    const plan = readPlan(visit.body);
    const [own] = await payable(visit.tx, text(visit.body.sessionId), visit.person.id);
    if (!own) return refuse();
    const { subscribed, ...handover } = own;
    if (subscribed) refuse(409, 'Un abonnement est déjà en cours pour cette session.');
    return beginPayment(visit, 'payer', { ...handover, plan });
  },

  'GET checkout/*': showCheckout,
  'POST checkout/*': payCheckout({ subscription: activate, payer: takeOver }),
};
