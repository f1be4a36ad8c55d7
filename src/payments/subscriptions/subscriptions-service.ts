import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { type Failure, refusal } from '../../core/client/failure';
import { lignesOuEchec } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { readNow, rowsNow, writeNow } from '../../core/client/write-now';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { withdrawRequest } from '../../core/sessions/withdraw-request';

/** Charged at each renewal of the session, or each month on a fixed day. */
export type PlanType = '4weeks' | 'monthly';

/** The automatic card charge of one session for one paying student. */
export interface Subscription {
  id: string;
  sessionId: string;
  studentId: string;
  planType: PlanType;
  planLabel: string | null;
  planPrice: number | null;
  planCurrency: string;
  status: Row<'subscriptions'>['status'];
  stripeSubscriptionId: string | null;
  stripeCustomerId: string | null;
  requestedAt: string | null;
  reviewedAt: string | null;
  reviewedBy: string | null;
  reviewNote: string | null;
  activatedAt: string | null;
  cancellationRequestedAt: string | null;
  cancelledAt: string | null;
  cancellationNote: string | null;
  nextBillingAt: string | null;
  /** Its scheduled end. */
  cancelAt: string | null;
  billingDay: number | null;
  createdAt: string;
  updatedAt: string;
}

const SUBSCRIPTION_COLUMNS = `id, sessionId:session_id, studentId:student_id, planType:plan_type, planLabel:plan_label,
  planPrice:plan_price, planCurrency:plan_currency, status, stripeSubscriptionId:stripe_subscription_id,
  stripeCustomerId:stripe_customer_id, requestedAt:requested_at, reviewedAt:reviewed_at, reviewedBy:reviewed_by,
  reviewNote:review_note, activatedAt:activated_at, cancellationRequestedAt:cancellation_requested_at,
  cancelledAt:cancelled_at, cancellationNote:cancellation_note, nextBillingAt:next_billing_at, cancelAt:cancel_at,
  billingDay:billing_day, createdAt:created_at, updatedAt:updated_at`;

/** A student's request to change a subscription. */
export interface SubscriptionChangeRequest {
  id: string;
  subscriptionId: string;
  studentId: string;
  requestType: 'frequency_change' | 'billing_date_change' | 'cancellation';
  status: string;
  requestData: unknown;
  reason: string | null;
  reviewedAt: string | null;
  reviewedBy: string | null;
  reviewNote: string | null;
  createdAt: string;
}

const CHANGE_COLUMNS = `id, subscriptionId:subscription_id, studentId:student_id, requestType:request_type, status,
  requestData:request_data, reason, reviewedAt:reviewed_at, reviewedBy:reviewed_by, reviewNote:review_note,
  createdAt:created_at`;

// --- Reading

/** They charge, or will: a session and its renewals have one at a time. */
const EN_COURS: readonly Subscription['status'][] = [
  'pending_request',
  'pending_payment',
  'active',
  'trialing',
  'past_due',
];

const subscriptions = () =>
  backendClient.from('subscriptions').select(SUBSCRIPTION_COLUMNS).order('created_at', { ascending: false });

/**
 * Those that run or were begun, the newest first: one's own, a child's, and in the sessions of both those of others.
 * Rejects when they could not be read.
 */
export function fetchStudentSubscriptions(): Promise<Subscription[]> {
  return lignesOuEchec(subscriptions().in('status', EN_COURS));
}

/** The student's newest one for a session, or null. Rejects without an answer. */
export async function fetchSubscriptionForSession(sessionId: string, studentId: string): Promise<Subscription | null> {
  const [derniere] = await rowsNow(subscriptions().eq('student_id', studentId).eq('session_id', sessionId).limit(1));
  return derniere ?? null;
}

/** The newest first. Rejects when they could not be read. */
export function fetchStudentChangeRequests(studentId: string): Promise<SubscriptionChangeRequest[]> {
  return lignesOuEchec(
    backendClient
      .from('subscription_change_requests')
      .select(CHANGE_COLUMNS)
      .eq('student_id', studentId)
      .order('created_at', { ascending: false }),
  );
}

// --- Asking

type Creation = { success: true; id: string } | Failure;

const DETTE = enFrancais(
  "Une dette est enregistrée sur votre compte : le prélèvement automatique ne peut pas être activé tant qu'elle n'est pas réglée. Vous pouvez la régler à tout moment depuis « Mes paiements » (bouton Payer). Pour un échéancier, contactez l'Institut.",
  'in_debt',
);
const DEJA_EN_COURS = enFrancais('Un abonnement est déjà en cours pour cette session.', 'done');

interface NouvelAbonnement {
  /** The same for all tries to ask for the same. */
  id: string;
  sessionId: string;
  /** The session and all that it renews. */
  chain: readonly string[];
  studentId: string;
  planType: PlanType;
  planLabel?: string;
  planPrice: number;
  planCurrency?: string;
  /** 1 to 28, for a monthly plan. */
  billingDay?: number;
}

/** Makes a subscription that waits for the card: the site's checkout activates it. */
export async function createSubscriptionRequest(nouveau: NouvelAbonnement): Promise<Creation> {
  const { id, sessionId, chain, studentId, planType, planLabel, planPrice, planCurrency, billingDay } = nouveau;
  const [dettes, ouverts] = await Promise.all([
    readNow(backendClient.from('payments').select('id').eq('student_id', studentId).eq('status', 'debt').limit(1)),
    readNow(
      backendClient
        .from('subscriptions')
        .select('id')
        .in('session_id', chain)
        .neq('id', id)
        .in('status', EN_COURS)
        .limit(1),
    ),
  ]);
  if (!dettes.success) return dettes;
  if (!ouverts.success) return ouverts;
  if (dettes.data?.length) return refusal(DETTE);
  if (ouverts.data?.length) return refusal(DEJA_EN_COURS);

  const res = await writeNow(
    backendClient.from('subscriptions').insert({
      id,
      session_id: sessionId,
      student_id: studentId,
      plan_type: planType,
      plan_label: planLabel || null,
      plan_price: planPrice,
      plan_currency: planCurrency || 'EUR',
      billing_day: (planType === 'monthly' && billingDay) || null,
      status: 'pending_payment',
    }),
  );
  if (res.success) return { success: true, id };
  return res.code === 'duplicate' ? refusal(DEJA_EN_COURS) : res; // made since the look above
}

interface ChangementDeFrequence {
  /** The same for all tries to ask for the same. */
  id: string;
  subscriptionId: string;
  studentId: string;
  newPlanType: PlanType;
  billingDay?: number;
}

/** Asks the office to charge a subscription in the other rhythm. */
export async function requestFrequencyChange(changement: ChangementDeFrequence): Promise<Creation> {
  const { id, subscriptionId, studentId, newPlanType, billingDay } = changement;
  const mensuel = newPlanType === 'monthly';
  const jour = mensuel && billingDay ? Math.min(28, Math.max(1, billingDay)) : null;
  const avis = requestNotice({
    kind: 'change_request',
    studentId,
    focusId: id,
    details: `Changement de fréquence → ${mensuel ? 'Mensuel à date fixe' : 'Toutes les 4 semaines'}`,
  });
  const res = await writeAndTell({ table: 'subscription_change_requests', id }, avis, () =>
    writeNow(
      backendClient.from('subscription_change_requests').insert({
        id,
        subscription_id: subscriptionId,
        student_id: studentId,
        request_type: 'frequency_change',
        request_data: { new_plan_type: newPlanType, billing_day: jour },
      }),
    ),
  );
  return res.success ? { success: true, id } : res;
}

export function cancelStudentChangeRequest(requestId: string) {
  return withdrawRequest('subscription_change_requests', requestId);
}
