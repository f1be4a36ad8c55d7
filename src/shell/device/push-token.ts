import { backendClient } from '../../core/backend-client';
import { forget, keep, readKept } from '../../core/client/device-storage';
import { safeQuery } from '../../core/client/query';
import { ecritureImmediate } from '../../core/client/write-now';

const CLE = 'appli_jeton_push';

export function retenirJetonPush(jeton: string): void {
  // Where there is no room, only the withdrawal at sign-out is lost, and the next user takes the token over.
  keep(CLE, jeton);
}

/** Before the sign-out: this phone gets no more messages for this user. Never fails. */
export async function retirerAppareil(): Promise<void> {
  const jeton = readKept(CLE);
  if (!jeton) return;
  const appel = ecritureImmediate(backendClient.rpc('retirer_appareil_push', { p_jeton: jeton }));
  await safeQuery(appel, { label: 'retirer_appareil_push' });
  forget(CLE);
}
