import { paymentStatusesWhere } from '../../src/core/sessions/payment-states';
import { jourParis } from '../../src/core/time/paris';
import type { Payment } from '../../src/payments/invoices/student-payments';
import type { Queryable } from '../server/database';
import type { Charge } from './checkout';
import { refuse, text, type Visit } from './route';

/** An instalment that somebody owes. */
export interface Invoice {
  id: string;
  student: string;
  session: string | null;
  ref: string | null;
  amount: number;
  currency: string;
  status: Payment['status'];
  due: Date | null;
}

const INVOICE = `select p.id, p.student_id as student, p.session_id as session, s.ref, p.amount::float as amount,
    coalesce(nullif(p.currency, ''), 'EUR') as currency, p.status,
    p.due_date::timestamptz as due
  from payments p left join sessions s on s.id = p.session_id`;

const PAYABLE = paymentStatusesWhere(({ owedTo }) => owedTo);

/** The page of a payment can stay open while the same is paid, or given up, elsewhere: then nothing is taken. */
function due(invoice: Invoice | undefined): Invoice {
  if (!invoice) return refuse();
  if (invoice.status === 'paid') return refuse(409, 'Ce paiement est déjà réglé.');
  return PAYABLE.includes(invoice.status) && invoice.amount > 0
    ? invoice
    : refuse(409, "Ce paiement n'est plus attendu.");
}

export async function dueInvoice(tx: Queryable, id: string): Promise<Invoice> {
  return due((await tx.query<Invoice>(`${INVOICE} where p.id = $1`, [id]))[0]);
}

/** The invoice that the request names, of the person or a child. */
export async function askedInvoice({ tx, person, body }: Visit): Promise<Invoice> {
  const [invoice] = await tx.query<Invoice>(
    `${INVOICE} where p.id::text = $1 and p.student_id in (select site.people($2))`,
    [text(body.paymentId), person.id],
  );
  return due(invoice);
}

/**
 * What a session and its renewals say of their payment, each time when an invoice, a subscription or the payer has changed:
 * what the payer has to pay by hand by now, else that a card will take it, or that all is paid. Others may owe a share of
 * their own, and a part may be agreed for later.
 */
export async function writePaymentStatus(tx: Queryable, session: string | null, now: Date): Promise<void> {
  await tx.query(
    `update sessions s set payment_status = coalesce((
       select owed from (
         select case when p.status not in ('pending', 'scheduled') then p.status when exists (
             select from site.live_subscriptions($1) a where a.student_id = p.student_id and a.status in ('active', 'trialing'))
           then 'scheduled' else 'pending' end as owed
         from payments p where p.session_id = s.id and p.student_id = coalesce(s.payer_student_id, s.student_id) and amount > 0
           and (p.status in ('late', 'failed', 'debt')
             or p.status in ('pending', 'scheduled') and coalesce(due_date <= $2, true))) due
       order by array_position(array['debt', 'failed', 'late', 'pending', 'scheduled'], owed) limit 1), 'paid')
     where id in (select id from access.session_chain($1))`,
    [session, jourParis(now)],
  );
}

/** The invoice is paid, and its session with it when its payer owes nothing else by hand. */
export async function settle(
  tx: Queryable,
  { id, session, student, amount, currency }: Invoice,
  method: string,
  now: Date,
) {
  await tx.query(`update payments set status = 'paid', method = $2, paid_date = $3 where id = $1`, [
    id,
    method,
    jourParis(now),
  ]);
  // A refused charge that was paid by hand isn't tried again: the card goes on with the next one.
  await tx.query(
    `update subscriptions a set status = 'active' where student_id = $2 and status = 'past_due'
       and array[a.id] = array(select id from site.live_subscriptions($1))
       and not exists (select from payments p where p.student_id = $2 and p.status = 'failed'
         and p.session_id in (select id from access.session_chain($1)))`,
    [session, student],
  );
  await writePaymentStatus(tx, session, now);
  await tx.query(
    `update sessions set status = 'active'
     where id = $1 and status = 'pending_payment' and payment_status in ('paid', 'scheduled')`,
    [session],
  );
  return { student, amount, currency } satisfies Charge;
}

/** What a session still costs a student, the oldest first in line. */
export async function oldestUnpaid(tx: Queryable, session: string, student: string): Promise<Invoice | null> {
  const [first] = await tx.query<Invoice>(
    `${INVOICE} where p.session_id = $1 and p.student_id = $2 and p.status = any($3) and p.amount > 0
     order by p.due_date nulls last, p.created_at limit 1`,
    [session, student, PAYABLE],
  );
  return first ?? null;
}
