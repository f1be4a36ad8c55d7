import { useSyncExternalStore } from 'react';

/** Below the width at which the bar of sections moves under the header. */
const TELEPHONE = '(width < 64rem)';

function suivre(changer: () => void): () => void {
  const largeur = matchMedia(TELEPHONE);
  largeur.addEventListener('change', changer);
  return () => largeur.removeEventListener('change', changer);
}

export function useTelephone(): boolean {
  return useSyncExternalStore(suivre, () => matchMedia(TELEPHONE).matches);
}
