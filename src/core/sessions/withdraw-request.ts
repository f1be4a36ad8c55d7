/*
 * Withdraws a pending request by deleting its row or marking it cancelled, depending on the table,
 * and judges the outcome by the rows that come back. If none does, it reads the row again to tell
 * a request already withdrawn from one that can no longer be.
 */
import { backendClient } from '../backend-client';
import { refusal } from '../client/failure';
import type { Result } from '../client/query';
import { enFrancais } from '../client/refusals';
import { readNow, writeNow } from '../client/write-now';

export const PLUS_ANNULABLE = enFrancais("Cette demande n'est plus annulable.", 'too_late');

/** Takes back a request that the office has not decided. */
export async function withdrawRequest(
  table:
    | 'rattrapage_requests'
    | 'session_slot_change_requests'
    | 'subscription_change_requests'
    | 'teacher_absence_requests',
  id: string,
): Promise<Result> {
  const demandes = () => backendClient.from(table);
  // These leave no trace.
  const efface = table === 'subscription_change_requests' || table === 'teacher_absence_requests';
  const ecriture = efface ? demandes().delete() : demandes().update({ status: 'cancelled' });
  // The status is tested in the write itself, so a decision made meanwhile is not overwritten. The
  // selected ids show whether a row matched.
  const retrait = await writeNow(ecriture.eq('id', id).eq('status', 'pending').select('id'));
  if (!retrait.success) return retrait;
  if (retrait.data && retrait.data.length > 0) return { success: true };
  const lue = await readNow(demandes().select('status').eq('id', id));
  if (!lue.success) return lue;
  const status = lue.data?.[0]?.status;
  // Withdrawing twice succeeds: a deleted row has no status left, and an updated one reads
  // cancelled.
  const dejaRetiree = efface ? !status : status === 'cancelled';
  return dejaRetiree ? { success: true } : refusal(PLUS_ANNULABLE);
}
