import { backendClient } from '../../core/backend-client';
import { jetonAcces } from '../../core/client/access-token';
import { refusal } from '../../core/client/failure';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { askForPage, type SitePage } from '../../core/client/site-page';
import { payerOf } from '../../core/sessions/asker';
import { chaineDe } from '../../core/sessions/session-chains';
import { trueNow } from '../../core/time/true-time';
import { auCentime } from '../../l10n/money';
import { invoiceAction, isPutOff } from '../invoices/invoice-action';
import { loadMyPayments } from '../invoices/my-payments-data';
import type { PlanType } from './subscriptions-service';

/** Asks the site for the page of the card processor on which the user becomes the session's subscribed payer. */
export async function startPayerSubscriptionCheckout(
  sessionId: string,
  locale: string,
  planType: PlanType = '4weeks',
  billingDay?: number | null,
): Promise<SitePage> {
  if (!(await jetonAcces())) return refusal(enFrancais('Authentification expirée', 'signed_out'));
  return askForPage('/api/sessions/payer/subscribe-checkout', { sessionId, locale, planType, billingDay });
}

export interface PendingStopCharge {
  amount: number;
  currency: string;
  /** Unpaid instalments of sessions that have begun. */
  count: number;
  /** The subscription's next charge. */
  chargeAt: string | null;
}

/**
 * What the payer's card still takes by itself for a session and all that it renews when it stops; null when nothing is: the
 * rest has to be paid by hand. Rejects when it could not be read.
 */
export async function pendingChargeOnStop(sessionId: string): Promise<PendingStopCharge | null> {
  const [session] = await lignesOuEchec(
    backendClient.from('sessions').select('student_id, payer_student_id').eq('id', sessionId),
  );
  const payeur = session && payerOf(session);
  if (!payeur) return null;
  const connu = await loadMyPayments(payeur);
  const arretee = chaineDe(connu.chains, sessionId).map((une) => ({ ...une, auto_renew: false }));
  const preleves = connu.payments.flatMap((facture) => {
    const sienne = !isPutOff(facture, connu.now) && arretee.some(({ id }) => id === facture.session_id);
    const suite = sienne ? invoiceAction(facture, { ...connu, chains: [arretee] }) : null;
    return suite?.by === 'charge' ? [{ ...facture, date: suite.date }] : [];
  });
  const commencees = await parTranches(
    preleves.map(({ session_id }) => session_id),
    (une) =>
      lignesOuEchec(
        backendClient
          .from('courses')
          .select('session_id')
          .in('session_id', une)
          .lte('course_date', new Date(trueNow()).toISOString())
          .limit(1),
      ),
    1,
  );
  const dus = preleves.filter(({ session_id }) => commencees.some((commencee) => commencee.session_id === session_id));
  if (dus.length === 0) return null;
  return {
    amount: auCentime(dus.reduce((somme, { amount }) => somme + amount, 0)),
    currency: dus[0]!.currency || 'EUR',
    count: dus.length,
    chargeAt: dus.every(({ date }) => date === dus[0]!.date) ? dus[0]!.date : null,
  };
}
