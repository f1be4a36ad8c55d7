import { backendClient } from '../../core/backend-client';
import { jetonAcces } from '../../core/client/access-token';
import { refusal } from '../../core/client/failure';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { askForPage, type SitePage } from '../../core/client/site-page';
import { auCentime } from '../../l10n/money';
import type { PlanType } from './subscriptions-service';

/** A session whose automatic charge waits for this student. */
export interface AwaitingPayerSession {
  id: string;
  ref: string | null;
  /** As stored. */
  subject: string | null;
  /** The student takes it over from another payer. */
  pending: boolean;
}

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** None for a student who pays by card already. Rejects when they could not be read. */
export async function fetchSessionsAwaitingMySubscription(studentId: string): Promise<AwaitingPayerSession[]> {
  if (!UUID.test(studentId)) return []; // it becomes part of a filter's text
  const [cartes, sessions, impayes] = await Promise.all([
    lignesOuEchec(
      backendClient
        .from('subscriptions')
        .select('id')
        .eq('student_id', studentId)
        .eq('status', 'active')
        .not('stripe_subscription_id', 'is', null)
        .limit(1),
    ),
    lignesOuEchec(
      backendClient
        .from('sessions')
        .select('id, ref, subject, pending_payer_student_id, is_paused')
        .eq('status', 'active')
        .or(
          `pending_payer_student_id.eq.${studentId},payer_student_id.eq.${studentId},and(payer_student_id.is.null,student_id.eq.${studentId})`,
        ),
    ),
    lignesOuEchec(
      backendClient.from('payments').select('session_id').eq('student_id', studentId).in('status', ['pending', 'late']),
    ),
  ]);
  if (cartes.length > 0) return [];
  return sessions
    .filter((session) => session.is_paused !== true && !impayes.some(({ session_id }) => session_id === session.id))
    .map(({ id, ref, subject, pending_payer_student_id }) => ({
      id,
      ref,
      subject,
      pending: pending_payer_student_id === studentId,
    }));
}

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

/** What is still charged when a session stops; null when nothing is. Rejects when it could not be read. */
export async function pendingChargeOnStop(sessionId: string, studentId: string): Promise<PendingStopCharge | null> {
  const suites = await lignesOuEchec(backendClient.from('sessions').select('id').eq('parent_session_id', sessionId));
  const impayes = await lignesOuEchec(
    backendClient
      .from('payments')
      .select('amount, currency, session_id')
      .eq('student_id', studentId)
      .in('session_id', [sessionId, ...suites.map(({ id }) => id)])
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
      .eq('session_id', sessionId)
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
