import { backendClient } from '../../core/backend-client';
import { jetonAcces } from '../../core/client/access-token';
import { refusal } from '../../core/client/failure';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { askForPage, type SitePage } from '../../core/client/site-page';
import { auCentime } from '../../l10n/money';
import type { PlanType } from './subscriptions-service';

/** Asks the site for the page of the card processor on which the user becomes the session's subscribed payer. */
export async function startPayerSubscriptionCheckout(
  sessionId: string,
  locale: string,
  planType: PlanType = '4weeks',
  billingDay?: number | null,
): Promise<SitePage> {
  if (!(await jetonAcces())) return refusal('Authentification expirée');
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
 * What its payer is still charged when a session stops; null when nothing is. `chain`: the session and all that it renews.
 * Rejects when it could not be read.
 */
export async function pendingChargeOnStop(chain: readonly string[]): Promise<PendingStopCharge | null> {
  const sessionId = chain.at(-1)!;
  const [[session], suites] = await Promise.all([
    lignesOuEchec(backendClient.from('sessions').select('student_id, payer_student_id').eq('id', sessionId)),
    lignesOuEchec(backendClient.from('sessions').select('id').eq('parent_session_id', sessionId)),
  ]);
  const payeur = session?.payer_student_id ?? session?.student_id;
  if (!payeur) return null;
  const impayes = await lignesOuEchec(
    backendClient
      .from('payments')
      .select('amount, currency, session_id')
      .eq('student_id', payeur)
      .in('session_id', [...chain, ...suites.map(({ id }) => id)])
      .in('status', ['pending', 'late']),
  );
  const commencees = await parTranches(
    impayes.map(({ session_id }) => session_id),
    (une) =>
      lignesOuEchec(
        backendClient
          .from('courses')
          .select('session_id')
          .in('session_id', une)
          .lte('course_date', new Date().toISOString())
          .limit(1),
      ),
    1,
  );
  const dus = impayes.filter(({ session_id }) => commencees.some((commencee) => commencee.session_id === session_id));
  if (dus.length === 0) return null;
  const [abonnement] = await lignesOuEchec(
    backendClient
      .from('subscriptions')
      .select('next_billing_at')
      .in('session_id', chain)
      .in('status', ['active', 'trialing', 'past_due'])
      .order('created_at', { ascending: false })
      .limit(1),
  );
  return {
    amount: auCentime(dus.reduce((somme, { amount }) => somme + Number(amount ?? 0), 0)),
    currency: dus[0]!.currency || 'EUR',
    count: dus.length,
    chargeAt: abonnement?.next_billing_at ?? null,
  };
}
