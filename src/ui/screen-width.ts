import { useSyncExternalStore } from 'react';

/** A hook that says whether the screen is so wide, also after it was turned. */
function largeur(question: string): () => boolean {
  let ecran: MediaQueryList | undefined; // asked at each drawing: to make one takes longer than to read it
  const suivi = () => (ecran ??= matchMedia(question));
  const suivre = (changer: () => void) => {
    suivi().addEventListener('change', changer);
    return () => suivi().removeEventListener('change', changer);
  };
  return function useLargeur() {
    return useSyncExternalStore(suivre, () => suivi().matches);
  };
}

/** Below the width at which the bar of sections moves under the header, and tables have room. */
export const useTelephone = largeur('(width < 64rem)');

/** From here on dialogs are panels, and a week has room side by side. */
export const useEcranLarge = largeur('(width >= 40rem)');
