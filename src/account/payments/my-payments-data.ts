import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { fuseauAppareil } from '../../core/time/display-timezone';
import { fetchNextRenewalDates } from '../../sessions/states/renewal-dates';
import { chainesDe } from '../../sessions/states/session-chains';
import { fetchStudentPayments, type Payment } from '../../sessions/states/student-payments';
import {
  fetchStudentChangeRequests,
  fetchStudentSubscriptions,
  type Subscription,
} from '../../sessions/subscriptions/subscriptions-service';
import { renewalDatesFromLessons, renewalsOf, type Renewals } from '../subscription/charge-dates';

/** All that one may see: who pays for somebody else takes no part in the session, and row access knows them all. */
const sessionsVues = () =>
  lignesOuEchec(
    backendClient.from('sessions').select(
      `id, ref, subject, status, is_paused, auto_renew, renouvellement_manuel, parent_session_id, renewed_at, created_at,
        price, currency, free_by_office, student_id, payer_student_id, pending_payer_student_id`,
    ),
  );
export type PaidSession = Awaited<ReturnType<typeof sessionsVues>>[number];

/** What there is to know of how a student's lessons get paid. */
export interface MyPayments {
  studentId: string;
  /** The student's own, the newest first. */
  payments: Payment[];
  /** The sessions that one may see, each with its renewals. */
  chains: readonly (readonly PaidSession[])[];
  /** Those that run or were begun for these sessions, by whomever. */
  subscriptions: Subscription[];
  /** The subscriptions whose change of rhythm waits for the office. */
  changing: ReadonlySet<string>;
  renewals: Renewals;
  /** When this was read, and in which time zone. */
  now: Date;
  zone: string;
}

const AUCUN: Renewals = { dates: {}, none: [] };
/** They renew no more, and nobody has to ask. */
const FINIES = ['ended', 'cancelled', 'completed'];

/** Rejects when anything that is owed could not be read. `connus`: the renewals read last, which serve then. */
export async function loadMyPayments(studentId: string, connus = AUCUN): Promise<MyPayments> {
  const [payments, sessions, subscriptions, demandes] = await Promise.all([
    fetchStudentPayments(studentId),
    sessionsVues(),
    fetchStudentSubscriptions(),
    fetchStudentChangeRequests(studentId),
  ]);
  const chains = chainesDe(sessions);
  const prelevees = chains.filter((chaine) =>
    subscriptions.some((une) => une.studentId === studentId && chaine.some(({ id }) => id === une.sessionId)),
  );
  const attend = demandes.filter(
    ({ status, requestType }) => status === 'pending' && requestType === 'frequency_change',
  );
  return {
    studentId,
    payments,
    chains,
    subscriptions,
    changing: new Set(attend.map(({ subscriptionId }) => subscriptionId)),
    renewals: await loadRenewalDates(prelevees.flat(), connus).catch(() => connus),
    now: new Date(),
    zone: fuseauAppareil(),
  };
}

/** When sessions renew. */
async function loadRenewalDates(sessions: readonly PaidSession[], connus: Renewals): Promise<Renewals> {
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
