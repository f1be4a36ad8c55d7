/*
 * Builds the demo rows for the billing of Karim and Inès: payments, subscriptions and one pending
 * change request. Two local helpers turn short argument lists into full rows, and the tables at
 * the end call them. Dates are day offsets resolved through the given `times`, and ids are derived
 * from readable texts. A row can therefore point to another one by repeating its text, without any
 * lookup.
 */
import type { Row } from '../server/database';
import { sessionId, type PlanName } from './lessons';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** Invoices in every state and with every method, and every kind of card subscription. */
export function invoiceRows(times: Times): Rows {
  // The id comes from the plan and the due offset alone, so two invoices of one plan must not
  // share a due day. Only the three statuses in the list get a paid date, one day after the due
  // date: due -330 and 'paid' gives day -329, while 'waived' gives null. The row is created ten
  // days before it is due.
  const invoice = (student: Name, plan: PlanName, due: number, amount: number, status: string, method?: string) => ({
    id: demoId(`facture ${plan} ${due}`),
    student_id: person(student),
    session_id: sessionId(plan),
    amount,
    currency: 'EUR',
    status,
    due_date: times.day(due),
    paid_date: ['paid', 'refunded', 'partially_refunded'].includes(status) ? times.day(due + 1) : null,
    method: method ?? null,
    created_at: times.at(due - 10, 8),
  });
  // Spreading `data` after the defaults and before the ids lets a caller change the status or
  // dates, but not the plan or student the row belongs to.
  const subscription = (plan: PlanName, price: number, data: Row): Row => {
    // An absent status counts as active, and so does 'past_due', which keeps its Stripe ids. With
    // 'pending_payment' the Stripe ids and both billing dates become null.
    const active = data.status !== 'pending_payment';
    return {
      plan_type: '4weeks',
      plan_label: data.plan_type === 'monthly' ? 'Abonnement mensuel' : 'Abonnement 4 semaines',
      plan_price: price,
      plan_currency: 'EUR',
      status: 'active',
      stripe_subscription_id: active ? `sub_${plan}` : null,
      stripe_customer_id: active ? 'cus_ines' : null,
      activated_at: active ? times.at(-15, 9) : null,
      next_billing_at: active ? times.at(13, 9) : null,
      created_at: times.at(-15, 9),
      ...data,
      id: demoId(`abonnement ${plan}`),
      session_id: sessionId(plan),
      student_id: person('ines'),
    };
  };
  // The change request finds its subscription by repeating the text 'abonnement arabe-ines', so
  // renaming that plan means changing it here too.
  return {
    payments: [
      invoice('karim', 'arabe-karim', -330, 128, 'paid', 'cash'),
      invoice('karim', 'arabe-karim', -302, 128, 'paid', 'bank_transfer'),
      invoice('karim', 'arabe-karim', -274, 128, 'refunded', 'stripe'),
      invoice('karim', 'arabe-karim', -246, 128, 'partially_refunded', 'paypal'),
      invoice('karim', 'arabe-karim', -218, 128, 'waived'),
      invoice('karim', 'arabe-karim', -190, 128, 'cancelled'),
      invoice('karim', 'arabe-karim', -162, 128, 'paid', 'paypal'),
      invoice('karim', 'arabe-karim', -134, 128, 'debt'),
      invoice('karim', 'coran-karim', -106, 96, 'paid', 'wise'),
      invoice('karim', 'coran-karim', -78, 96, 'paid', 'stripe'),
      invoice('karim', 'coran-karim', -50, 96, 'suspended'),
      invoice('karim', 'arabe-karim', -22, 128, 'late'),
      invoice('karim', 'coran-karim', -14, 96, 'failed', 'stripe'),
      invoice('karim', 'arabe-karim', 6, 128, 'pending', 'bank_transfer'),
      invoice('karim', 'coran-karim', 8, 96, 'pending', 'cash'),
      invoice('karim', 'coran-karim', 14, 45.5, 'pending'),
      invoice('karim', 'coran-karim', 36, 96, 'scheduled'),

      invoice('ines', 'coran-ines', -15, 96, 'paid', 'stripe'),
      invoice('ines', 'coran-ines', 13, 96, 'scheduled'),
      invoice('ines', 'arabe-ines', -43, 128, 'paid', 'stripe'),
      invoice('ines', 'arabe-ines', -3, 128, 'failed', 'stripe'),
      invoice('ines', 'sira-ines', -9, 45.5, 'late'),
      invoice('ines', 'lecture-ines', 3, 72, 'pending'),
    ],
    subscriptions: [
      subscription('coran-ines', 96, {}),
      subscription('arabe-ines', 128, {
        plan_type: 'monthly',
        billing_day: 12,
        next_billing_at: null,
        status: 'past_due',
      }),
      subscription('tajwid-ines', 60, { cancel_at: times.at(10, 0) }),
      subscription('sira-ines', 45.5, {}),
      subscription('lecture-ines', 72, { status: 'pending_payment' }),
    ],
    subscription_change_requests: [
      {
        id: demoId('changement d’Inès'),
        subscription_id: demoId('abonnement arabe-ines'),
        student_id: person('ines'),
        request_type: 'frequency_change',
        status: 'pending',
        request_data: { new_plan_type: '4weeks', billing_day: null },
        created_at: times.at(-1, 20),
      },
    ],
  };
}
