import { payerOf } from '../../core/sessions/asker';
import { paymentState } from '../../core/sessions/payment-states';
import { chaineDe, sessionDe } from '../../core/sessions/session-chains';
import { isRenewalUnpaid } from '../../core/sessions/session-states';
import { jourParis } from '../../core/time/paris';
import { type ChargeDate, dayOfCharge, nextCharge, openToCharge } from '../subscriptions/charge-dates';
import type { Subscription } from '../subscriptions/subscriptions-service';
import { canSubscribe } from '../subscriptions/who-subscribes';
import type { MyPayments, PaidSession } from './my-payments-data';
import type { Payment } from './student-payments';

/** How an invoice gets paid. */
export type InvoiceAction =
  /** It is paid. */
  | { by: 'receipt' }
  /** A card subscription takes it by itself, on a day that isn't always known. */
  | { by: 'charge'; date: ChargeDate | null }
  /** Agreed with the office, outside the app. */
  | { by: 'cash' | 'bank_transfer' }
  /** With a card subscription of its session, new or begun already, which takes it first. Who wants none pays alone. */
  | { by: 'subscribing' }
  /** Alone: by card, PayPal or transfer. */
  | { by: 'itself' }
  | null;

type Connu = Omit<MyPayments, 'studentId' | 'changing' | 'handedOver'>;

/**
 * The one rule, of which the first case that fits holds: the list, the invoice on top, "pay" and its dialogs ask it.
 * A session and its renewals have one subscription at a time, whoever of its people it is that pays: nobody is charged
 * twice for the same lessons, and whatever no card will take can be paid by hand.
 */
export function invoiceAction(facture: Payment, connu: Connu): InvoiceAction {
  const { id, status, method, session_id, student_id } = facture;
  const { owedTo } = paymentState(status);
  if (status === 'paid') return { by: 'receipt' };
  if (!owedTo) return null;

  const abonnements = subscriptionsOf(facture, connu);
  if (owedTo === 'card') {
    const prelevement = abonnements
      .filter((un) => un.studentId === student_id && (un.status === 'active' || un.status === 'trialing'))
      .map((un) => nextCharge(un, connu))
      // A suspended session goes on once it is paid: by hand what it owes by now, and no more than that.
      .find(({ kind }) => kind !== 'over' && (kind !== 'suspended' || isPutOff(facture, connu.now)));
    if (prelevement) return { by: 'charge', date: takes(facture, prelevement.date, connu) ? prelevement.date : null };
  }
  if (method === 'cash' || method === 'bank_transfer') return { by: method };

  // Who owes a debt can't subscribe. A subscription's first charge is the oldest invoice of its session.
  const dues = connu.payments.filter((autre) => autre.session_id === session_id && paymentState(autre.status).owedTo);
  const premiere = status !== 'debt' && id === plusAncienne(dues)?.id && beginsSubscription(facture, connu);
  const commencee = abonnements.every((un) => un.studentId === student_id && un.sessionId === session_id);
  // Who renews by hand pays with PayPal or by transfer, and may have no card.
  const parCarte = abonnements.length > 0 || !sessionDe(connu.chains, session_id)?.renouvellement_manuel;
  return { by: premiere && commencee && parCarte ? 'subscribing' : 'itself' };
}

/**
 * Whether the card that pays this invoice goes on with its session from then on: also in the place of a subscription that
 * was begun and left, since no card pays that.
 */
export function beginsSubscription(facture: Payment, connu: Connu): boolean {
  const { id, session_id, student_id } = facture;
  const derniere = chaineDe(connu.chains, session_id).at(-1);
  return (
    derniere?.id === session_id &&
    canSubscribe(derniere, student_id) &&
    subscriptionsOf(facture, connu).every((un) => un.status === 'pending_payment') &&
    !connu.payments.some((autre) => autre.status === 'debt' && autre.id !== id)
  );
}

/** Of its session and all renewals, by whomever. */
function subscriptionsOf({ session_id }: Payment, { chains, subscriptions }: Connu): Subscription[] {
  const chaine = chaineDe(chains, session_id);
  return subscriptions.filter(
    ({ sessionId }) => sessionId === session_id || chaine.some((session) => session.id === sessionId),
  );
}

/**
 * Whether the charge of that day takes this very sum: the first in line, due by then, at the whole price of its session.
 * Who takes a part of it, or what the office has put off, and when, only the site knows.
 */
function takes(facture: Payment, date: ChargeDate | null, { chains, payments }: Connu): boolean {
  const aVenir = openToCharge(chaineDe(chains, facture.session_id), payments);
  const prix = sessionDe(chains, facture.session_id)?.price ?? facture.amount;
  const echue = !date || !facture.due_date || facture.due_date <= dayOfCharge(date);
  return echue && prix === facture.amount && facture.id === plusAncienne(aVenir)?.id;
}

/** The first in line, as the site charges them. */
function plusAncienne(factures: readonly Payment[]): Payment | undefined {
  const rang = ({ due_date, created_at }: Payment) => `${due_date ?? 'z'} ${created_at}`;
  return [...factures].sort((a, b) => rang(a).localeCompare(rang(b)))[0];
}

/** By the student, now: there is a button for it. */
export function isPaidHere(suite: InvoiceAction): boolean {
  return suite !== null && ['subscribing', 'itself'].includes(suite.by);
}

/** Of the invoices that can be paid here: debts, refused and late ones first, then by due date. */
export function firstToPay(connu: Connu, parmi: readonly Payment[] = connu.payments): Payment | undefined {
  const rang = ({ status, due_date }: Payment) =>
    `${paymentState(status).owedTo === 'hand' ? 0 : 1} ${due_date ?? 'z'}`;
  return parmi
    .filter((facture) => isPaidHere(invoiceAction(facture, connu)))
    .sort((a, b) => rang(a).localeCompare(rang(b)))[0];
}

/** The invoice that a link names by its own id, or by that of its session: then what has to be paid for it, else the newest. */
export function namedInvoice(id: string | null, connu: Connu): Payment | undefined {
  if (!id) return undefined;
  const deLaSession = connu.payments.filter(({ session_id }) => session_id === id);
  return connu.payments.find((facture) => facture.id === id) ?? firstToPay(connu, deLaSession) ?? deLaSession[0];
}

/** Whether an invoice is put off until a day to come. */
export function isPutOff({ status, due_date }: Payment, now: Date): boolean {
  return status === 'scheduled' && !(due_date && due_date <= jourParis(now));
}

/** Whether somebody has to pay something that no card will take, and that isn't put off. */
export function hasToPay(connu: Connu): boolean {
  return connu.payments.some((facture) => {
    const suite = invoiceAction(facture, connu);
    return !isPutOff(facture, connu.now) && suite !== null && suite.by !== 'receipt' && suite.by !== 'charge';
  });
}

/** The student's sessions that wait for a payment by somebody else for whom the user acts, too. */
export function owedElsewhere(
  { studentId, chains }: Pick<MyPayments, 'studentId' | 'chains'>,
  actingFor: readonly string[],
): PaidSession[] {
  return chains.flat().filter((session) => {
    const payer = payerOf(session) ?? '';
    const owed = session.student_id === studentId && isRenewalUnpaid(session.payment_status);
    return owed && payer !== studentId && actingFor.includes(payer);
  });
}

/** Whether nobody has settled yet how an invoice is paid. */
export function methodToChoose({ method }: Payment, suite: InvoiceAction): boolean {
  return (suite?.by === 'charge' || isPaidHere(suite)) && method !== 'cash' && method !== 'bank_transfer';
}

/** What a subscription charges each time: the session's price, else as much as its newest invoice; null without either. */
export function laterPrice(
  sessionId: string,
  { chains, payments }: Pick<Connu, 'chains' | 'payments'>,
): { price: number | null; currency: string } {
  const session = sessionDe(chains, sessionId);
  const derniere = payments.find(({ session_id }) => session_id === sessionId);
  return {
    price: session?.price ?? derniere?.amount ?? null,
    currency: session?.currency || derniere?.currency || 'EUR',
  };
}
