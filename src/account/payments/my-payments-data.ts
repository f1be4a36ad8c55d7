import { backendClient } from '../../core/backend-client';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { fetchStudentSessions, type SessionRow } from '../../core/sessions/sessions-service';
import { fetchNextRenewalDates } from '../../sessions/states/renewal-dates';
import { fetchStudentPayments, type Payment } from '../../sessions/states/student-payments';
import {
  type AwaitingPayerSession,
  fetchSessionsAwaitingMySubscription,
} from '../../sessions/subscriptions/session-payer-service';
import {
  fetchStudentChangeRequests,
  fetchStudentSubscriptions,
  type Subscription,
} from '../../sessions/subscriptions/subscriptions-service';
import { renewalDatesFromLessons, renewalsOf, type Renewals } from '../subscription/charge-dates';

export type PaidSession = Pick<SessionRow, 'id' | 'ref' | 'subject' | 'status' | 'parent_session_id'> & {
  renewed_at?: unknown;
};

export interface MyPayments {
  /** The newest first. */
  payments: Payment[];
  sessions: ReadonlyMap<string, PaidSession>;
  /** Active, and begun ones. */
  subscriptions: Subscription[];
  /** The subscriptions whose change of rhythm waits for the office. */
  changing: ReadonlySet<string>;
  /** Sessions whose automatic charge the student can set up. */
  awaiting: AwaitingPayerSession[];
  renewals: Renewals;
}

const AUCUN: Renewals = { dates: {}, none: [] };
const OUVERTS = ['active', 'pending_payment', 'pending_request'];

/** Rejects when anything that is owed could not be read. `connus`: the renewals read last, which serve then. */
export async function loadMyPayments(studentId: string, connus = AUCUN): Promise<MyPayments> {
  const [payments, siennes, toutes, demandes, awaiting] = await Promise.all([
    fetchStudentPayments(studentId),
    fetchStudentSessions(studentId),
    fetchStudentSubscriptions(studentId),
    fetchStudentChangeRequests(studentId),
    fetchSessionsAwaitingMySubscription(studentId),
  ]);
  const subscriptions = toutes.filter(({ status }) => OUVERTS.includes(status));
  const chargees = subscriptions.map(({ sessionId }) => sessionId);
  const vues = new Set(siennes.map(({ id }) => id));
  const [payees, renewals] = await Promise.all([
    // Who pays for somebody else takes no part in the session.
    parTranches(
      [...payments.map(({ session_id }) => session_id), ...chargees].filter((id) => id !== null && !vues.has(id)),
      (ids) =>
        lignesOuEchec<PaidSession>(
          backendClient
            .from('sessions')
            .select('id, ref, subject, status, parent_session_id, renewed_at')
            .in('id', ids),
        ),
    ),
    loadRenewalDates(chargees, siennes, connus).catch(() => connus),
  ]);
  const sessions = new Map([...payees, ...siennes].map((session) => [session.id, session]));
  const attend = demandes.filter(
    ({ status, requestType }) => status === 'pending' && requestType === 'frequency_change',
  );
  return {
    payments,
    sessions,
    subscriptions,
    changing: new Set(attend.map(({ subscriptionId }) => subscriptionId)),
    awaiting,
    renewals,
  };
}

/** When these sessions renew. `toutes`: all sessions of the student. */
async function loadRenewalDates(
  ids: readonly string[],
  toutes: readonly PaidSession[],
  connus: Renewals,
): Promise<Renewals> {
  if (ids.length === 0) return AUCUN;
  try {
    return renewalsOf(await fetchNextRenewalDates(ids), toutes);
  } catch {
    const cours = await lignesOuEchec<{ session_id: string; course_date: string }>(
      backendClient.from('courses').select('session_id, course_date').in('session_id', ids).eq('status', 'scheduled'),
    );
    return { dates: renewalDatesFromLessons(cours, new Date()), none: connus.none };
  }
}
