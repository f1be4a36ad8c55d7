import { useCallback, useEffect, useRef, useState } from 'react';
import { useRegulierement } from './use-regularly';

/** How often a screen that is left open reads its data again. */
export const PERIODE_DONNEES = 180_000;

export interface EtatDonnees<T> {
  /** The last data read; null until there are any, and again when `deps` change. */
  donnees: T | null;
  /** The latest load failed: what is shown may be old. */
  erreur: boolean;
  recharger: () => void;
}

type Dependance = string | number | boolean | null | undefined;

/**
 * Keeps the data of a screen fresh: reads at once, every three minutes, on focus, when the network returns and after
 * a write that touched what is cached. A failed load keeps the last data; the answer of an overtaken one is dropped.
 */
export function useDonnees<T>(charger: () => Promise<T>, deps: readonly Dependance[]): EtatDonnees<T> {
  const cle = JSON.stringify(deps);
  const [etat, setEtat] = useState<{ cle: string; donnees: T | null; erreur: boolean }>({
    cle,
    donnees: null,
    erreur: false,
  });
  const actuel = useRef({ cle, charger, demarre: 0, applique: 0 });
  useEffect(() => {
    actuel.current.cle = cle;
    actuel.current.charger = charger;
  });

  const recharger = useCallback(() => {
    const ici = actuel.current;
    const numero = (ici.demarre += 1);
    const appliquer = (suite: (donnees: T | null) => { donnees: T | null; erreur: boolean }) => {
      if (ici.cle !== cle || numero < ici.applique) return;
      ici.applique = numero;
      setEtat((avant) => ({ cle, ...suite(avant.cle === cle ? avant.donnees : null) }));
    };
    ici.charger().then(
      (donnees) => appliquer(() => ({ donnees, erreur: false })),
      () => appliquer((donnees) => ({ donnees, erreur: true })),
    );
  }, [cle]);

  useRegulierement(recharger, PERIODE_DONNEES, 'focus', 'online', 'data-refreshed');

  const present = etat.cle === cle ? etat : { donnees: null, erreur: false };
  return { donnees: present.donnees, erreur: present.erreur, recharger };
}
