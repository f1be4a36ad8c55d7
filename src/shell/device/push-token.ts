import { forget, keep, readKept } from '../../core/device-storage';
import { surTelephone } from '../../phone/phone';
import { PUSH_WORKER, WEB_PUSH_KEY } from '../../settings';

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

/**
 * While nobody is signed in: whoever comes next isn't told what was meant for the last user, who may have left without
 * network, or whose session was ended elsewhere.
 */
export async function rendreAppareil(): Promise<void> {
  // What fails without network is tried again when there is one.
  await Promise.allSettled([surTelephone() && rendreTelephone(), WEB_PUSH_KEY && rendreNavigateur()]);
}

async function rendreTelephone(): Promise<void> {
  const { pontNatif } = await import('../../phone/pont-natif');
  await pontNatif.effacerNotifications();
  if (!jetonRetenu()) return;
  await pontNatif.rendreJeton();
  oublierJeton();
}

async function rendreNavigateur(): Promise<void> {
  const facteur = await navigator.serviceWorker?.getRegistration(PUSH_WORKER);
  for (const notification of (await facteur?.getNotifications()) ?? []) notification.close();
  await (await facteur?.pushManager.getSubscription())?.unsubscribe();
}
