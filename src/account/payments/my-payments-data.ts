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

export type PaidSession = Pick<SessionRow, 'id' | 'ref' | 'subject' | 'status'>;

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
/** They renew no more, and nobody has to ask. */
const FINIES = ['ended', 'cancelled', 'completed'];
const OUVERTS = ['active', 'pending_payment', 'pending_request'];

/** Rejects when anything that is owed could not be read. `connus`: the renewals read last, which serve then. */
export async function loadMyPayments(studentId: string, connus = AUCUN): Promise<MyPayments> {
  const lues = fetchStudentSessions(studentId);
  const [payments, siennes, toutes, demandes, awaiting, renewals] = await Promise.all([
    fetchStudentPayments(studentId),
    lues,
    fetchStudentSubscriptions(studentId),
    fetchStudentChangeRequests(studentId),
    fetchSessionsAwaitingMySubscription(studentId),
    lues.then((sessions) => loadRenewalDates(sessions, connus)).catch(() => connus),
  ]);
  const subscriptions = toutes.filter(({ status }) => OUVERTS.includes(status));
  const sessions = new Map<string, PaidSession>(siennes.map((session) => [session.id, session]));
  // Who pays for somebody else takes no part in the session.
  const nommees = [...payments.map(({ session_id }) => session_id), ...subscriptions.map(({ sessionId }) => sessionId)];
  const payees = await parTranches(
    nommees.filter((id) => id !== null && !sessions.has(id)),
    (ids) =>
      lignesOuEchec<PaidSession>(backendClient.from('sessions').select('id, ref, subject, status').in('id', ids)),
  );
  for (const session of payees) sessions.set(session.id, session);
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

/** When a student's sessions renew. */
async function loadRenewalDates(sessions: readonly SessionRow[], connus: Renewals): Promise<Renewals> {
  const finies = sessions.filter(({ status }) => FINIES.includes(status));
  const ids = sessions.filter((session) => !finies.includes(session)).map(({ id }) => id);
  const sansSuite = finies.map(({ id }) => ({ session_id: id, next_renewal_date: null }));
  try {
    const lues = ids.length > 0 ? await fetchNextRenewalDates(ids) : [];
    return renewalsOf([...lues, ...sansSuite], sessions);
  } catch {
    const cours = await lignesOuEchec(
      backendClient.from('courses').select('session_id, course_date').in('session_id', ids).eq('status', 'scheduled'),
    );
    return { dates: renewalDatesFromLessons(cours, new Date()), none: connus.none };
  }
}
