import { jourParis, makeParisDate, parisDateParts } from '../../src/core/time/paris';
import type { Queryable } from '../server/database';
import { writePaymentStatus } from './invoices';
import { writeNotices } from './notices';
import { refuse } from './route';

export interface Plan {
  type: '4weeks' | 'monthly';
  /** Of a monthly plan. */
  day: number | null;
}

export function readPlan({ planType, billingDay }: Record<string, unknown>): Plan {
  if (planType === '4weeks') return { type: planType, day: null };
  const day = Number(billingDay) || null;
  const inMonth = day === null || (Number.isInteger(day) && day >= 1 && day <= 28);
  return planType === 'monthly' && inMonth ? { type: planType, day } : refuse(400, 'Demande invalide');
}

/** "toutes les 4 semaines", "le 5 de chaque mois" */
export function planWords({ type, day }: Plan): string {
  if (type === '4weeks') return 'toutes les 4 semaines, à chaque renouvellement de la session';
  return day ? `le ${day} de chaque mois` : 'chaque mois, le jour choisi ici';
}

/** A charge at each renewal of the session, or on a day of the month: the next one if this month's is taken today. */
async function nextCharge(tx: Queryable, { type, day }: Plan, session: string, now: Date, charged: boolean) {
  const today = parisDateParts(now);
  if (type === 'monthly') {
    const billed = day ?? Math.min(today.day, 28);
    return makeParisDate(today.year, today.month + (billed > today.day && !charged ? 0 : 1), billed, 9, 0);
  }
  return (await renewalOf(tx, session)) ?? makeParisDate(today.year, today.month, today.day + 28, 9, 0);
}

/** When a session renews, at the hour of charges. */
async function renewalOf(tx: Queryable, session: string): Promise<Date | null> {
  const [renewal] = await tx.query<{ day: string | null }>(
    'select next_renewal_date::text as day from rpc_next_renewal_dates(array[$1::uuid])',
    [session],
  );
  const [year, month, date] = (renewal?.day ?? '').split('-').map(Number);
  return year && month && date ? makeParisDate(year, month, date, 9, 0) : null;
}

/**
 * Of the session "s": what it costs a student each time. Where the office has set no price, as much as the newest invoice,
 * if there can be the student's.
 */
export const priceFor = (
  student: string,
) => `coalesce(s.price, (select p.amount from payments p where p.session_id = s.id
  order by p.student_id = ${student} desc, p.created_at desc limit 1), 0)::float`;

/**
 * Lessons have moved, and maybe the renewal with them: a card that charges then does so on the new day, and the invoice that
 * is planned for it is due on that day.
 */
export async function followRenewal(tx: Queryable, session: string, now: Date): Promise<void> {
  const [plan] = await tx.query<{ id: string; latest: string; next: Date }>(
    `select a.id, a.next_billing_at as next, (select id from access.session_chain($1) order by place desc limit 1) as latest
     from site.live_subscriptions($1) a where plan_type = '4weeks' and next_billing_at > $2`,
    [session, now],
  );
  const next = plan && (await renewalOf(tx, plan.latest));
  if (!next) return;
  await tx.query(`update payments set due_date = $3 where session_id = $1 and status = 'scheduled' and due_date = $2`, [
    plan.latest,
    jourParis(plan.next),
    jourParis(next),
  ]);
  await tx.query('update subscriptions set next_billing_at = $2 where id = $1', [plan.id, next]);
}

export const ALREADY_SUBSCRIBED = 'Un abonnement est déjà en cours pour cette session.';
export const IN_DEBT = "Une dette reste à régler : aucun prélèvement automatique n'est possible.";
export const NOTHING_TO_CHARGE = "Aucun prélèvement automatique n'est possible pour cette session.";

interface Price {
  price: number;
  currency: string;
}

/** What a session costs each time, for who can begin to pay it by card; else why that doesn't follow, if there is more to say. */
export async function subscribable(
  tx: Queryable,
  { id, session, student }: { id: string; session: string | null; student: string },
): Promise<Price | string> {
  const [found] = await tx.query<Price & { live: boolean; debt: boolean }>(
    `select ${priceFor('$2')} as price, coalesce(s.currency, 'EUR') as currency,
       exists (select from site.live_subscriptions(s.id) a where a.status <> 'pending_payment') as live,
       exists (select from payments where student_id = $2 and status = 'debt' and id <> $3) as debt
     from sessions s where s.id = $1 and not access.renewed(s.id) and site.can_subscribe($2, s.id)`,
    [session, student, id],
  );
  if (!found) return '';
  if (found.debt) return 'Aucun prélèvement automatique ne suit : une dette reste à régler.';
  if (found.live) return 'Aucun autre prélèvement automatique ne suit : la session a déjà un abonnement.';
  return found;
}

/**
 * Makes a subscription run, at the price of its session, which is renewed by card from then on. `by`: who has paid.
 * `charged`: a first charge is taken today.
 */
export async function activate(tx: Queryable, id: string, by: string, now: Date, charged: boolean): Promise<void> {
  const [plan] = await tx.query<Plan & { session: string; student: string }>(
    `select plan_type as type, billing_day as day, session_id as session, student_id as student from subscriptions
     where id = $1 and status = 'pending_payment'`,
    [id],
  );
  if (!plan) return refuse(409, "Ce paiement n'est plus attendu.");
  await tx.query(
    `update subscriptions a set status = 'active', activated_at = $2, next_billing_at = $3,
       plan_price = ${priceFor('a.student_id')}, plan_currency = coalesce(s.currency, 'EUR'),
       stripe_subscription_id = 'sub_' || a.id, stripe_customer_id = 'cus_' || a.student_id
     from sessions s where a.id = $1 and s.id = a.session_id`,
    [id, now, await nextCharge(tx, plan, plan.session, now, charged)],
  );
  await tx.query(
    `update sessions set renouvellement_manuel = false
     where renouvellement_manuel and id in (select id from access.session_chain($1))`,
    [plan.session],
  );
  await takeOver(tx, { ...plan, by });
  await writePaymentStatus(tx, plan.session, now);
}

/** A subscription that runs from now on, in the place of the one that the session or its renewals had. */
export async function subscribe(
  tx: Queryable,
  { session, student, plan, by }: { session: string; student: string; plan: Plan; by: string },
  now: Date,
  charged: boolean,
) {
  await tx.query(
    `update subscriptions set status = 'cancelled', cancelled_at = $2
     where id in (select id from site.live_subscriptions($1))`,
    [session, now],
  );
  const [subscription] = await tx.query<{ id: string }>(
    `insert into subscriptions (session_id, student_id, plan_type, plan_label, billing_day, plan_price, plan_currency,
       status)
     select id, $2, $3, $4, $5, ${priceFor('$2')}, coalesce(currency, 'EUR'), 'pending_payment' from sessions s where id = $1
     returning id`,
    [session, student, plan.type, plan.type === '4weeks' ? 'Abonnement 4 semaines' : 'Abonnement mensuel', plan.day],
  );
  await activate(tx, subscription!.id, by, now, charged);
}

/**
 * Who can begin to pay this session without an invoice, if it is one of a person's people: the payer to come, else the
 * present one. `vain`: nothing would be charged.
 */
export const payerOf = (tx: Queryable, session: string, person: string) =>
  tx.query<
    Price & { session: string; ref: string; student: string; subscribed: boolean; debt: boolean; vain: boolean }
  >(
    `select s.id as session, s.ref, student, ${priceFor('student')} as price, coalesce(s.currency, 'EUR') as currency,
       s.pending_payer_student_id is null
         and exists (select from site.live_subscriptions(s.id) a where a.status <> 'pending_payment') as subscribed,
       exists (select from payments p where p.student_id = student and p.status = 'debt') as debt,
       s.status <> 'active' or access.renewed(s.id) or not site.can_subscribe(student, s.id) as vain
     from sessions s, coalesce(s.pending_payer_student_id, s.payer_student_id, s.student_id) student
     where s.id = $1 and student in (select site.people($2))`,
    [session, person],
  );

/**
 * Who was asked to pay the session does so from now on, however the subscription was begun: also what the former payer's card
 * was still to take. What is late stays with the former one. Only who has done so is told, not the other parent.
 */
async function takeOver(tx: Queryable, { session, student, by }: { session: string; student: string; by: string }) {
  const [taken] = await tx.query<{ ref: string }>(
    'select ref from sessions where id = $1 and pending_payer_student_id = $2',
    [session, student],
  );
  if (!taken) return;
  await tx.query(
    'update payments set student_id = $2 where id in (select access.handed_over(s) from sessions s where s.id = $1)',
    [session, student],
  );
  await tx.query('update sessions set payer_student_id = $2, pending_payer_student_id = null where id = $1', [
    session,
    student,
  ]);
  await writeNotices(tx, [by], {
    category: 'general',
    title: 'Vous êtes désormais responsable de la session',
    body: `Votre abonnement est actif : les prochains prélèvements de la session ${taken.ref} seront effectués sur votre compte.`,
    link: `/parent-dashboard?enfant=${student}&vers=/my-payments`,
  });
}
