import { backendClient } from '../../core/backend-client';
import { safeQuery } from '../../core/client/query';
import { ecritureImmediate } from '../../core/client/write-now';

const CLE = 'appli_jeton_push';

export function retenirJetonPush(jeton: string): void {
  try {
    localStorage.setItem(CLE, jeton);
  } catch {
    // The backend knows the device; only the withdrawal at sign-out is lost, and the next user takes the token over.
  }
}

/** Before the sign-out: this phone gets no more messages for this user. Never fails. */
export async function retirerAppareil(): Promise<void> {
  try {
    const jeton = localStorage.getItem(CLE);
    if (!jeton) return;
    const appel = ecritureImmediate(backendClient.rpc('retirer_appareil_push', { p_jeton: jeton }));
    await safeQuery(appel, { label: 'retirer_appareil_push' });
    localStorage.removeItem(CLE);
  } catch {
    // Storage is unusable: there is nothing to withdraw.
  }
}
