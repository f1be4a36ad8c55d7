import { backendClient } from '../../core/backend-client';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { payerOf } from '../../core/sessions/asker';
import { paymentState } from '../../core/sessions/payment-states';
import { fetchNextRenewalDates } from '../../core/sessions/renewal-dates';
import { chaineDe, chainesDe } from '../../core/sessions/session-chains';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { renewalDatesFromLessons, renewalsOf, type Renewals } from '../subscriptions/charge-dates';
import {
  fetchStudentChangeRequests,
  fetchStudentSubscriptions,
  type Subscription,
} from '../subscriptions/subscriptions-service';
import { withoutZeroDue } from './invoices';
import { fetchStudentPayments, type Payment } from './student-payments';

/**
 * All that one may see: who pays for somebody else takes no part in the session, and row access knows them all. Whoever has
 * no part in its renewal can't see that: for them the session ends here.
 */
async function sessionsVues() {
  const sessions = await lignesOuEchec(
    backendClient
      .from('sessions')
      .select(
        `id, ref, subject, status, payment_status, is_paused, auto_renew, stop_after_renewal, renouvellement_manuel, parent_session_id,
        renewed_at, created_at, price, currency, free_by_office, student_id, payer_student_id, pending_payer_student_id,
        session_pause_requests!session_id(effective_at)`,
      )
      .eq('session_pause_requests.status', 'approved'),
  );
  const renouvelees = new Set(sessions.map(({ parent_session_id }) => parent_session_id));
  return sessions.map(({ session_pause_requests: [pause], ...une }) => ({
    ...une,
    auto_renew: une.renewed_at && !renouvelees.has(une.id) ? false : une.auto_renew,
    /** The first day of an accepted pause, in Paris. */
    paused_from: pause?.effective_at ? jourParis(new Date(pause.effective_at)) : null,
  }));
}
export type PaidSession = Awaited<ReturnType<typeof sessionsVues>>[number];

/** What there is to know of how a student's lessons get paid. */
export interface MyPayments {
  studentId: string;
  /** The student's own, the newest first. */
  payments: Payment[];
  /** What comes with the sessions that the student is asked to take over: what a card was to take from their payers. */
  handedOver: Payment[];
  /** The sessions that one may see, each with its renewals. */
  chains: readonly (readonly PaidSession[])[];
  /** Those that run or were begun for these sessions, by whomever. */
  subscriptions: Subscription[];
  /** The subscriptions whose change of rhythm waits for the office. */
  changing: ReadonlySet<string>;
  renewals: Renewals;
  /** When this was read. */
  now: Date;
}

/** Rejects when anything that is owed could not be read. `connus`: the renewals read last, which serve then. */
export async function loadMyPayments(studentId: string, connus: Renewals = {}): Promise<MyPayments> {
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
  const [handedOver, renewals] = await Promise.all([
    loadHandedOver(studentId, chains),
    loadRenewalDates(prelevees.map((chaine) => chaine.at(-1)!.id)).catch(() => connus),
  ]);
  return {
    studentId,
    payments: payments.map(withoutZeroDue),
    handedOver,
    chains,
    subscriptions,
    changing: new Set(attend.map(({ subscriptionId }) => subscriptionId)),
    renewals,
    now: new Date(trueNow()),
  };
}

/** The site hands over the same, when the student's subscription begins. */
async function loadHandedOver(studentId: string, chains: MyPayments['chains']): Promise<Payment[]> {
  const reprises = chains.filter((chaine) => chaine.at(-1)!.pending_payer_student_id === studentId);
  const factures = await parTranches(
    reprises.flat().map(({ id }) => id),
    (ids) => lignesOuEchec(backendClient.from('payments').select('*').in('session_id', ids).order('due_date')),
  );
  return factures.map(withoutZeroDue).filter(({ session_id, student_id, status }) => {
    const payeur = payerOf(chaineDe(reprises, session_id).at(-1)!);
    return paymentState(status).owedTo === 'card' && student_id === payeur && payeur !== studentId;
  });
}

async function loadRenewalDates(ids: readonly string[]): Promise<Renewals> {
  if (ids.length === 0) return {};
  try {
    return renewalsOf(await fetchNextRenewalDates(ids));
  } catch {
    const cours = await lignesOuEchec(
      backendClient.from('courses').select('session_id, course_date').in('session_id', ids).eq('status', 'scheduled'),
    );
    return renewalDatesFromLessons(cours, new Date(trueNow()));
  }
}
