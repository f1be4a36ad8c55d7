import { useSyncExternalStore } from 'react';

/** A hook that says whether the screen is so wide, also after it was turned. */
function largeur(question: string): () => boolean {
  const suivre = (changer: () => void) => {
    const ecran = matchMedia(question);
    ecran.addEventListener('change', changer);
    return () => ecran.removeEventListener('change', changer);
  };
  return function useLargeur() {
    return useSyncExternalStore(suivre, () => matchMedia(question).matches);
  };
}

/** Below the width at which the bar of sections moves under the header, and tables have room. */
export const useTelephone = largeur('(width < 64rem)');

/** From here on dialogs are panels, and a week has room side by side. */
export const useEcranLarge = largeur('(width >= 40rem)');
