import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { pageHidden } from '../core/client/app-resume';
import type { TableName } from '../core/client/database';
import { suivreTables } from '../core/realtime/follow-tables';

/** How often a screen that is left open reads its data again. */
export const PERIODE_DONNEES = 180_000;

interface Lu<T> {
  /** The last data read; null until there are any, and again when `deps` change. */
  donnees: T | null;
  /** The latest load failed: what is shown may be old. */
  erreur: boolean;
}

export interface EtatDonnees<T> extends Lu<T> {
  /** The promise is kept once the answer is shown, or the load has failed. */
  recharger: () => Promise<void>;
  /** Shows a change before it is saved; the next load has it from the backend. After a refusal, show what was before. */
  anticiper: (donnees: T) => void;
}

type Dependance = string | number | boolean | null | undefined;

const RIEN_LU = { donnees: null, erreur: false };

/**
 * Keeps the data of a screen fresh: reads at once, every three minutes, when the user or the network comes back, and
 * when one of the tables has changed, here or elsewhere. A failed load keeps the last data.
 *
 *   const etat = useDonnees(() => fetchPauses(eleveId), [eleveId], ['session_pause_requests', 'pauses:*']);
 *
 * `tables` may also name families of the shared cache ("books:*") that no table's writes drop. Without it, the screen
 * reads again after every write.
 */
export function useDonnees<T>(
  charger: () => Promise<T>,
  deps: readonly Dependance[],
  tables: readonly (TableName | `${string}:${string}`)[] = [],
): EtatDonnees<T> {
  const cle = JSON.stringify(deps);
  const noms = tables.join(',');
  const [etat, setEtat] = useState<Lu<T> & { cle: string }>({ cle, ...RIEN_LU });
  const lire = useEffectEvent(charger);
  const lecture = useRef<(ReturnType<typeof suivreDonnees<T>> & { cle: string }) | null>(null);

  useEffect(() => {
    const suivies = noms.split(',').filter(Boolean);
    const ici = suivreDonnees(
      suivies,
      () => lire(),
      (lu: Lu<T>) => setEtat({ cle, ...lu }),
    );
    lecture.current = { ...ici, cle };
    return ici.fermer;
  }, [cle, noms]);

  const recharger = useCallback(async () => lecture.current?.recharger(), []);
  const anticiper = useCallback(
    (lues: T) => {
      if (lecture.current?.cle === cle) lecture.current.anticiper(lues);
    },
    [cle],
  );
  const { donnees, erreur } = etat.cle === cle ? etat : RIEN_LU;
  return { donnees, erreur, recharger, anticiper };
}

/** The life of the hook for one set of `deps`: whatever comes after its end is dropped. */
export function suivreDonnees<T>(
  tables: readonly string[],
  charger: () => Promise<T>,
  montrer: (lu: Lu<T>) => void,
): Pick<EtatDonnees<T>, 'recharger' | 'anticiper'> & { fermer: () => void } {
  let demarre = 0;
  /** The load whose answer is shown: an older one that ends later changes nothing. */
  let montre = 0;
  let donnees: T | null = null;

  const finir = (numero: number, erreur: boolean, lues: T | null) => {
    if (numero < montre) return;
    if (!erreur) montre = numero; // after a failure, the answer of an older load is still news
    donnees = lues;
    montrer({ donnees, erreur });
  };
  let minuteur: ReturnType<typeof setTimeout> | undefined;
  /** Counted from the last read, whatever asked for it. */
  const prevoir = () => {
    clearTimeout(minuteur);
    if (montre < Infinity) minuteur = setTimeout(() => (pageHidden() ? prevoir() : void recharger()), PERIODE_DONNEES);
  };
  const recharger = () => {
    prevoir();
    const numero = (demarre += 1);
    return (async () => charger())().then(
      (lues) => finir(numero, false, lues),
      () => finir(numero, true, donnees),
    );
  };
  /** What is being read now knows nothing of the change: it counts as older. */
  const anticiper = (lues: T) => finir((demarre += 1), false, lues);

  const estFamille = (nom: string) => nom.includes(':');
  const ecran = { reload: recharger, invalidateKeys: tables.filter(estFamille) };
  const arreter = suivreTables(
    tables.filter((nom) => !estFamille(nom)),
    () => ecran,
  );
  void recharger();
  return {
    recharger,
    anticiper,
    fermer: () => {
      montre = Infinity;
      clearTimeout(minuteur);
      arreter();
    },
  };
}
