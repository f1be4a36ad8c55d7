/*
 * Works out what a student still owes for a session by reading sessions, payments, courses and
 * subscriptions in that order. Each of the first reads narrows the next: session ids pick the
 * unpaid payments, whose own session ids pick the lessons that show what has begun. The
 * subscription is read only once something is found due.
 */
import { backendClient } from '../../core/backend-client';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { auCentime } from '../../l10n/money';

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
  const label = 'pendingChargeOnStop';
  const suites = await lignesOuEchec<{ id: string }>(
    backendClient.from('sessions').select('id').eq('parent_session_id', sessionId),
    label,
  );
  // The session's own id leads the list, so the filter is never empty even when no session names
  // it as parent.
  const impayes = await lignesOuEchec<{ amount: number | null; currency: string | null; session_id: string }>(
    backendClient
      .from('payments')
      .select('amount, currency, session_id')
      .eq('student_id', studentId)
      .in('session_id', [sessionId, ...suites.map(({ id }) => id)])
      .in('status', ['pending', 'late']),
    label,
  );
  // The 1 goes with `limit(1)`: each read asks about one session, and one past lesson is enough to
  // show that it has begun. Several ids in one read would get a row for only one of them.
  const commencees = await parTranches(
    impayes.map(({ session_id }) => session_id),
    ([id]) =>
      lignesOuEchec<{ session_id: string }>(
        backendClient
          .from('courses')
          .select('session_id')
          .eq('session_id', id)
          .lte('course_date', new Date().toISOString())
          .limit(1),
        label,
      ),
    1,
  );
  const dus = impayes.filter(({ session_id }) => commencees.some((commencee) => commencee.session_id === session_id));
  if (dus.length === 0) return null;
  const [abonnement] = await lignesOuEchec<{ next_billing_at: string | null }>(
    backendClient
      .from('subscriptions')
      .select('next_billing_at')
      .eq('session_id', sessionId)
      .in('status', ['active', 'trialing', 'past_due'])
      .order('created_at', { ascending: false })
      .limit(1),
    label,
  );
  // A null amount adds 0 to the sum but still counts as an instalment: 40 and null give an amount
  // of 40 and a count of 2.
  return {
    amount: auCentime(dus.reduce((somme, { amount }) => somme + Number(amount ?? 0), 0)),
    currency: dus[0]!.currency || 'EUR',
    count: dus.length,
    chargeAt: abonnement?.next_billing_at ?? null,
  };
}
