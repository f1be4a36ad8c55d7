import { backendClient } from '../../core/backend-client';
import { withTimeout } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { payerOf } from '../../core/sessions/asker';
import {
  attendPaiement,
  etatAbonnement,
  isRenewalUnpaid,
  type SessionStatus,
} from '../../core/sessions/session-states';
import { trueNow } from '../../core/time/true-time';
import { fetchStudentPauseRequests, openPauseOf, type PauseRequest } from './pause-service';
import { pauseBlockedByStop, stopBlockedByPause, type PauseStopConflict } from './pause-stop-conflicts';

/** Where a session stands on the way to a pause, or to its end. */
export interface PauseOrStop {
  /** Of the session. */
  id: string;
  status: SessionStatus;
  unpaid: boolean;
  payer: string | null;
  autoRenew: boolean;
  /** The open request, which may have been made for a session that this one renews. */
  pause: PauseRequest | null;
  /** Its last day is over: only the office can take the session up again. */
  pauseExpired: boolean;
  /** The stop waits for one more renewal. */
  stopAfterRenewal: boolean;
  /** The sessions for which a stop, or a request to renew again, waits: it is withdrawn with their ids. */
  stopPending: string | null;
  resumePending: string | null;
  /** Why neither can be asked for beside the other. */
  pauseBlocked: PauseStopConflict | null;
  stopBlocked: PauseStopConflict | null;
}

/** `chain`: the session and those that it renews, the latest last. Rejects when a part could not be read. */
export async function fetchPauseOrStop(chain: readonly string[]): Promise<PauseOrStop> {
  const [sessions, pauses, arrets] = await Promise.all([
    lignesOuEchec(
      backendClient
        .from('sessions')
        .select(
          `id, status, is_paused, payment_status, auto_renew, stop_after_renewal, stop_requested_at, student_id,
            payer_student_id`,
        )
        .in('id', [...chain]),
    ),
    fetchStudentPauseRequests(chain),
    lignesOuEchec(
      backendClient
        .from('session_stop_requests')
        .select('session_id, kind, status')
        .in('session_id', [...chain])
        .order('requested_at', { ascending: false })
        .limit(10),
    ),
  ]);
  const session = sessions.find(({ id }) => id === chain.at(-1));
  if (!session) throw new Error('fetchPauseOrStop: no session');
  const pause = openPauseOf(pauses);
  const stopAfterRenewal = session.auto_renew !== false && session.stop_after_renewal === true;
  const autoRenew = session.auto_renew !== false && !stopAfterRenewal;
  return {
    id: session.id,
    status: etatAbonnement(session) === 'paused' ? 'paused' : session.status,
    unpaid: attendPaiement(session) || isRenewalUnpaid(session.payment_status),
    payer: payerOf(session),
    autoRenew,
    pause,
    pauseExpired: !!pause?.expiresAt && Date.parse(pause.expiresAt) <= trueNow(),
    stopAfterRenewal,
    stopPending: sessions.find(({ stop_requested_at }) => stop_requested_at !== null)?.id ?? null,
    resumePending: arrets.find(({ kind, status }) => kind === 'resume' && status === 'pending')?.session_id ?? null,
    pauseBlocked: pauseBlockedByStop({
      dernierArret: arrets.find(({ kind }) => kind !== 'resume')?.status,
      renouvellementActif: session.auto_renew,
      apresRenouvellement: session.stop_after_renewal,
    }),
    stopBlocked: stopBlockedByPause(pause?.status),
  };
}

/** On a line slower than this, a request goes without a look at what others have asked for: the backend refuses too. */
const LOOK_MS = 5_000;

/** What is true as a request is sent; else what is shown. */
export function pauseOrStopNow(chain: readonly string[], shown: PauseOrStop): Promise<PauseOrStop> {
  return withTimeout(fetchPauseOrStop(chain), LOOK_MS).catch(() => shown);
}
