import type { Row } from '../client/database';
import { paymentState } from './payment-states';

export type SessionStatus = Row<'sessions'>['status'];

export type SessionState =
  | 'ended'
  | 'suspended'
  | 'awaiting_payment'
  | 'paused'
  /** The student's request for a final stop waits. */
  | 'stop_pending'
  /** It will not renew. */
  | 'stopping'
  | 'active';

/** What the state of a session rests on: columns of `sessions`, and its latest renewal. */
export interface EtatDeSession {
  status?: SessionStatus | null;
  payment_status?: Row<'sessions'>['payment_status'];
  is_paused?: unknown;
  auto_renew?: unknown;
  renewed_child_id?: string | null;
}

/** It renews no more, and nothing can be asked for it. */
export function estTerminee({ status }: Pick<EtatDeSession, 'status'>): boolean {
  return status === 'ended' || status === 'cancelled' || status === 'completed';
}

/** It runs, or will once it is paid. */
export function estOuverte({ status }: Pick<EtatDeSession, 'status'>): boolean {
  return status === 'active' || status === 'pending_payment';
}

export const enPause = (session: EtatDeSession) => session.is_paused === true || session.status === 'paused';

/** No pause and no stop can be asked for before the session is paid. */
export function isRenewalUnpaid(paymentStatus: EtatDeSession['payment_status']): boolean {
  return paymentState(paymentStatus).blocks === true;
}

/** It waits for its payment: until then it can be neither paused nor stopped. */
export function attendPaiement({ status, payment_status }: EtatDeSession): boolean {
  return status === 'pending_payment' || (status === 'active' && isRenewalUnpaid(payment_status));
}

/** The first state that applies. */
export function etatAbonnement(session: EtatDeSession, { stopPending = false } = {}): SessionState {
  if (estTerminee(session)) return 'ended';
  if (session.status === 'suspended') return 'suspended';
  if (session.status === 'pending_payment') return 'awaiting_payment';
  if (enPause(session)) return 'paused';
  if (stopPending) return 'stop_pending';
  return session.auto_renew === false ? 'stopping' : 'active';
}

export const SESSION_STEP_STATES: readonly SessionState[] = ['active', 'stop_pending', 'stopping', 'paused'];

/** Whether something can be asked for it on the home. Who can't pay a first session, or a suspended one, asks the office. */
export function aDesDemarches(session: EtatDeSession & { parent_session_id?: string | null }): boolean {
  const etat = etatAbonnement(session);
  return SESSION_STEP_STATES.includes(etat) || (etat === 'awaiting_payment' && Boolean(session.parent_session_id));
}

/** A renewed session stays current for as long as lessons of it are to come. */
export function abonnementEnCours(session: EtatDeSession, aDesCoursPrevus: boolean): boolean {
  return (estOuverte(session) || enPause(session)) && (!session.renewed_child_id || aDesCoursPrevus);
}
