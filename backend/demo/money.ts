/*
 * Supplies the demo payments of the families, one subscription and the settings for PayPal and
 * Wise. `payment` builds each row from a due offset, and `paid` adds the columns of a settled one.
 * Plans are named by their key, so that each payment lands on the session of the same name.
 */
import type { Row } from '../server/database';
import { sessionId, type PlanName } from './lessons';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/**
 * Amounts and dates are typed in by hand to fit the lesson plans and the subscription: Adam's
 * payment scheduled for day 13 falls on the day his subscription bills next.
 */
export function paymentRows(times: Times): Rows {
  // The id does not contain the student, so plan and due day must be unique together even when two
  // people pay for one session, as with 'arabe-ilyes'. `data` may replace the currency, but none
  // of the columns after it.
  const payment = (student: Name, plan: PlanName, due: number, amount: number, data: Row) => ({
    currency: 'EUR',
    ...data,
    id: demoId(`paiement ${plan} ${due}`),
    student_id: person(student),
    session_id: sessionId(plan),
    amount,
    due_date: times.day(due),
    created_at: times.at(due - 10, 8),
  });
  // Takes the day of payment separately from the due day, so a payment can be late: 'arabe-binome'
  // was due on day -14 and paid on day -13. Rows built without it have no `paid_date` at all.
  const paid = (days: number, method: string) => ({ status: 'paid', paid_date: times.day(days), method });
  // The student of a payment is the one who pays, not always the one who learns: Youssef has a row
  // on the session of Ilyes.
  return {
    payments: [
      payment('adam', 'coran-adam-1', -43, 96, paid(-43, 'stripe')),
      payment('adam', 'coran-adam', -15, 96, paid(-15, 'stripe')),
      payment('adam', 'coran-adam', 13, 96, { status: 'scheduled' }),
      payment('adam', 'arabe-binome', -14, 128, paid(-13, 'paypal')),
      payment('adam', 'arabe-binome', 0, 128, { status: 'pending' }),
      payment('lina', 'coran-lina', 2, 72, { status: 'pending' }),
      payment('sarah', 'coran-sarah', -14, 96, paid(-14, 'wise')),
      payment('sarah', 'coran-sarah', 5, 96, { status: 'pending' }),
      payment('sarah', 'tajwid-groupe', -28, 60, paid(-27, 'bank_transfer')),
      payment('youssef', 'arabe-youssef', -40, 96, paid(-40, 'cash')),
      payment('youssef', 'arabe-youssef', -9, 96, { status: 'suspended' }),
      payment('youssef', 'coran-youssef', -14, 72, paid(-14, 'stripe')),
      payment('ilyes', 'arabe-ilyes', -6, 72, { status: 'late' }),
      // His father is asked to pay for him from now on, and pays the books already.
      payment('ilyes', 'arabe-ilyes', 22, 72, { status: 'scheduled' }),
      payment('youssef', 'arabe-ilyes', 4, 18, { status: 'pending' }),
      payment('rayan', 'coran-rayan', -20, 80, { status: 'refunded', method: 'stripe' }),
    ],
    subscriptions: [
      {
        id: demoId('abonnement d’Adam'),
        session_id: sessionId('coran-adam'),
        student_id: person('adam'),
        plan_type: '4weeks',
        plan_label: 'Abonnement 4 semaines',
        plan_price: 96,
        plan_currency: 'EUR',
        status: 'active',
        stripe_subscription_id: 'sub_demo',
        requested_at: times.at(-44, 9),
        activated_at: times.at(-43, 9),
        next_billing_at: times.at(13, 9),
        created_at: times.at(-44, 9),
      },
    ],
    payment_settings: [{ id: 1, paypal_fee_pct: 7.5 }],
    wise_settings: [
      {
        id: 1,
        is_enabled: true,
        iban: 'BE00 0000 0000 0000',
        bic: 'EXEMPLEXXX',
        beneficiary_name: 'Nuvrel',
        default_currency: 'EUR',
        reference_prefix: 'NVR',
        payment_delay_days: 7,
        amount_tolerance_pct: 0,
      },
    ],
  };
}
