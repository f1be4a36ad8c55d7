import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { isRenewalUnpaid } from '../stops/unpaid-renewal';
import { fetchStudentPauseRequests, PAUSE_OPEN_STATUSES, type PauseRequest } from './pause-service';
import { pauseBlockedByStop, stopBlockedByPause, type PauseStopConflict } from './pause-stop-conflicts';

/** Where a session stands on the way to a pause, or to its end. */
export interface PauseOrStop {
  /** Of the session. */
  status: string;
  unpaid: boolean;
  autoRenew: boolean;
  /** The open request. */
  pause: PauseRequest | null;
  /** Its last day is over: only the office can take the session up again. */
  pauseExpired: boolean;
  stopPending: boolean;
  /** A request to let the session renew again waits. */
  resumePending: boolean;
  /** Why neither can be asked for beside the other. */
  pauseBlocked: PauseStopConflict | null;
  stopBlocked: PauseStopConflict | null;
}

/** Rejects when a part could not be read: nothing is offered then. */
export async function fetchPauseOrStop(studentId: string, sessionId: string): Promise<PauseOrStop> {
  const [[session], pauses, arrets] = await Promise.all([
    lignesOuEchec<{
      status: string;
      payment_status: string | null;
      auto_renew: boolean | null;
      stop_requested_at: string | null;
    }>(
      backendClient
        .from('sessions')
        .select('status, payment_status, auto_renew, stop_requested_at')
        .eq('id', sessionId),
    ),
    fetchStudentPauseRequests(studentId, sessionId),
    lignesOuEchec<{ kind: string | null; status: string }>(
      backendClient
        .from('session_stop_requests')
        .select('kind, status')
        .eq('session_id', sessionId)
        .order('requested_at', { ascending: false })
        .limit(10),
    ),
  ]);
  if (!session) throw new Error('fetchPauseOrStop: no session');
  const pause = pauses.find(({ status }) => PAUSE_OPEN_STATUSES.includes(status)) ?? null;
  return {
    status: session.status,
    unpaid: isRenewalUnpaid(session.payment_status),
    autoRenew: session.auto_renew !== false,
    pause,
    pauseExpired: !!pause?.expiresAt && Date.parse(pause.expiresAt) <= Date.now(),
    stopPending: session.stop_requested_at !== null,
    resumePending: arrets.some(({ kind, status }) => kind === 'resume' && status === 'pending'),
    pauseBlocked: pauseBlockedByStop({
      dernierArret: arrets.find(({ kind }) => kind !== 'resume')?.status,
      renouvellementActif: session.auto_renew,
    }),
    stopBlocked: stopBlockedByPause(pause?.status),
  };
}
