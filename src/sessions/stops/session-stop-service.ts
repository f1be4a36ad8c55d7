import { backendClient } from '../../core/backend-client';
import type { FunctionName } from '../../core/client/database';
import { refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { storedUserId } from '../../core/client/stored-sign-in';
import { readNow, writeNow } from '../../core/client/write-now';
import { type ToldRow, writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { rowInSpite } from '../../core/offline/lost-answer';
import { isRenewalUnpaid } from '../../core/sessions/session-states';
import { unpaidRenewalText } from './unpaid-renewal';

/**
 * Calls the function that makes or withdraws the session's stop request, or the one that turns the renewal back on
 * ("resume"). `etat` is the request's state after it.
 */
async function demander(
  fonction: Extract<FunctionName, `${string}_session_${string}`>,
  args: { p_session_id: string; p_reason?: string | null },
  kind: 'stop' | 'resume',
  etat: 'pending' | 'cancelled',
): Promise<Result> {
  const res = await writeNow(backendClient.rpc(fonction, args));
  if (res.success) return { success: true };
  const faite = await rowInSpite(res, async () => {
    const { data } = await backendClient
      .from('session_stop_requests')
      .select('status')
      .eq('session_id', args.p_session_id)
      .eq('kind', kind)
      .order('requested_at', { ascending: false })
      .limit(1);
    return { data: data?.filter(({ status }) => status === etat) ?? null };
  });
  return faite ? { success: true } : res;
}

/** Asks the office, in a student's name, to end a session for good after its last lesson. */
export async function requestSessionStop(
  sessionId: string,
  reason?: string,
  studentId = storedUserId(),
): Promise<Result> {
  const lue = await readNow(backendClient.from('sessions').select('payment_status').eq('id', sessionId).maybeSingle());
  const session = lue.success ? lue.data : null; // unread, it refuses nothing: the backend looks too
  if (isRenewalUnpaid(session?.payment_status)) {
    return refusal(unpaidRenewalText(document.documentElement.lang));
  }

  const args = { p_session_id: sessionId, p_reason: reason || null };
  const avis = requestNotice({ kind: 'session_stop', studentId, focusId: sessionId, details: reason ?? '' });
  const demande: ToldRow = { table: 'session_stop_requests', session_id: sessionId, kind: 'stop', status: 'pending' };
  const resultat = await writeAndTell(demande, avis, () => demander('request_session_stop', args, 'stop', 'pending'));
  if (resultat.success) window.dispatchEvent(new Event('requests-changed'));
  return resultat;
}

export function cancelSessionStopRequest(sessionId: string): Promise<Result> {
  return demander('cancel_session_stop_request', { p_session_id: sessionId }, 'stop', 'cancelled');
}

/** After a validated stop: asks the office to let the session renew again. */
export function requestSessionResume(sessionId: string, reason?: string): Promise<Result> {
  const args = { p_session_id: sessionId, p_reason: reason || null };
  return demander('request_session_resume', args, 'resume', 'pending');
}

export function cancelSessionResumeRequest(sessionId: string): Promise<Result> {
  return demander('cancel_session_resume_request', { p_session_id: sessionId }, 'resume', 'cancelled');
}
