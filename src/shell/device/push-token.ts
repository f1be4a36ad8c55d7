import { forget, keep, readKept } from '../../core/client/device-storage';

/** The push token under which the backend knows this phone as somebody's. */
const CLE = 'appli_jeton_push';

export function jetonRetenu(): string | null {
  return readKept(CLE);
}

export function retenirJeton(jeton: string): void {
  // Where there is no room, only the withdrawal at sign-out is lost, and the next user takes the token over.
  keep(CLE, jeton);
}

export function oublierJeton(): void {
  forget(CLE);
}

/** While nobody is signed in: the backend may still send the messages of a user who left without network. */
export async function rendreJeton(): Promise<void> {
  if (!jetonRetenu()) return;
  try {
    const { pontNatif } = await import('../../phone/pont-natif');
    await pontNatif.rendreJeton();
    oublierJeton();
  } catch {
    // The phone needs a network for it: asked again when there is one.
  }
}
