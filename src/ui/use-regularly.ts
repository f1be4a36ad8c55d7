import { useEffect } from 'react';
import { pageHidden } from '../core/client/app-resume';

/**
 * Does something at once, every `periodeMs` while somebody looks, and at each of these events of the window, for as long
 * as the screen stands. Another `action` starts anew: keep it in `useCallback`.
 */
export function useRegulierement(action: () => unknown, periodeMs: number, ...evenements: string[]): void {
  const noms = evenements.join(' ');
  useEffect(() => {
    const agir = () => void action();
    agir();
    const minuteur = setInterval(() => pageHidden() || agir(), periodeMs);
    const ecoutes = noms.split(' ');
    for (const nom of ecoutes) window.addEventListener(nom, agir);
    return () => {
      clearInterval(minuteur);
      for (const nom of ecoutes) window.removeEventListener(nom, agir);
    };
  }, [action, periodeMs, noms]);
}
