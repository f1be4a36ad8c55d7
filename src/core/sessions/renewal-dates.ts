import { backendClient } from '../backend-client';
import { lignesOuEchec } from '../client/read-rows';

/** The day on which each session renews next, null for one that doesn't. Rejects when they could not be read. */
export async function fetchNextRenewalDates(
  sessionIds: readonly string[],
): Promise<{ session_id: string; next_renewal_date: string | null }[]> {
  const lues = await lignesOuEchec(backendClient.rpc('rpc_next_renewal_dates', { p_session_ids: sessionIds }));
  return lues.flatMap(({ session_id, next_renewal_date }) => (session_id ? [{ session_id, next_renewal_date }] : []));
}
