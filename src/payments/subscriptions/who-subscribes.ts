import { payerOf } from '../../core/sessions/asker';
import { paymentState } from '../../core/sessions/payment-states';
import { enPause, estOuverte } from '../../core/sessions/session-states';
import type { MyPayments, PaidSession } from '../invoices/my-payments-data';

/** A session whose automatic charge waits for the student. */
export interface AwaitingPayerSession extends Pick<PaidSession, 'id' | 'ref' | 'subject'> {
  /** The student takes it over from another payer. */
  pending: boolean;
}

/**
 * Whether a subscription that the student begins now has something to charge: the latest session of a chain, which goes
 * on, isn't free and is the student's to pay. Beside another payer's, the same lessons would be charged twice.
 */
export function canSubscribe(session: PaidSession, studentId: string): boolean {
  const payeurs = [payerOf(session), session.pending_payer_student_id];
  return (
    estOuverte(session) &&
    !enPause(session) &&
    session.auto_renew !== false &&
    !session.stop_after_renewal &&
    !session.free_by_office &&
    payeurs.includes(studentId)
  );
}

/**
 * The sessions whose automatic charge the student can set up. What is taken over from another payer is always there; the
 * student's own only where no card pays anything yet, nothing has to be paid first and no debt is owed.
 */
export function sessionsAwaitingMySubscription({
  studentId,
  payments,
  chains,
  subscriptions,
}: Pick<MyPayments, 'studentId' | 'payments' | 'chains' | 'subscriptions'>): AwaitingPayerSession[] {
  const cartes = subscriptions.filter(({ status }) => status !== 'pending_payment');
  const paieParCarte = cartes.some((une) => une.studentId === studentId && une.stripeSubscriptionId !== null);
  const endette = payments.some(({ status }) => status === 'debt'); // the site refuses it, and says why
  const doit = ({ id }: PaidSession) =>
    payments.some(({ session_id, status }) => session_id === id && paymentState(status).unpaid);
  return chains.flatMap((chaine) => {
    const session = chaine.at(-1)!;
    const pending = session.pending_payer_student_id === studentId;
    const prelevee = paieParCarte || chaine.some(({ id }) => cartes.some(({ sessionId }) => sessionId === id));
    if (session.status !== 'active' || !canSubscribe(session, studentId)) return [];
    const sienne = !session.pending_payer_student_id && !prelevee && !endette && !doit(session);
    return pending || sienne ? [{ id: session.id, ref: session.ref, subject: session.subject, pending }] : [];
  });
}
