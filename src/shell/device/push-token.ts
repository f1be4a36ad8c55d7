import { backendClient } from '../../core/backend-client';
import { forget, keep, readKept } from '../../core/client/device-storage';
import { ecritureImmediate } from '../../core/client/write-now';

const CLE = 'appli_jeton_push';

export function retenirJetonPush(jeton: string): void {
  // Where there is no room, only the withdrawal at sign-out is lost, and the next user takes the token over.
  keep(CLE, jeton);
}

/** At the sign-out: this phone gets no more messages for this user. Without an answer, the token stays to be given back. */
export async function retirerAppareil(): Promise<void> {
  const jeton = readKept(CLE);
  if (!jeton) return;
  const { error } = await ecritureImmediate(backendClient.rpc('retirer_appareil_push', { p_jeton: jeton }));
  if (!error) forget(CLE);
}

/** While nobody is signed in: the backend may still send the messages of a user who left without network. */
export async function rendreJetonPush(): Promise<void> {
  if (!readKept(CLE)) return;
  try {
    const { pontNatif } = await import('../../phone/pont-natif');
    await pontNatif.rendreJeton();
    forget(CLE);
  } catch {
    // The phone needs a network for it: asked again when there is one.
  }
}
