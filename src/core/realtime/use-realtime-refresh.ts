import { useEffect, useEffectEvent } from 'react';
import { onAppResume, pageHidden } from '../client/app-resume';
import { invalidateDedupe } from '../cache/query-cache';
import { isBrowserOffline } from '../offline/offline-status';
import { cacheKeysForTables, getRealtimeState, subscribeRealtimeTables } from './realtime-manager';

interface Ecran {
  reload: () => unknown;
  /** Further keys, or beginnings of keys, of the shared cache that the screen shows. */
  invalidateKeys: readonly string[];
}

/** Reloads a screen in place when a table that it watches has changed. */
export function useRealtimeRefresh(
  tables: string | readonly string[],
  reload: () => unknown,
  options?: { invalidateKeys?: readonly string[] },
): void {
  const noms = typeof tables === 'string' ? tables : tables.join(',');
  const ecran = useEffectEvent((): Ecran => ({ reload, invalidateKeys: options?.invalidateKeys ?? [] }));
  useEffect(() => suivreTables(noms.split(','), () => ecran()), [noms]);
}

const APRES_CHANGEMENT = 1500;
const APRES_ANNONCE = 250;
const ENTRE_RETOURS = 3000;

/** The life of the hook; `ecran` gives what the screen wants at the moment. Gives the function that ends it. */
export function suivreTables(tables: readonly string[], ecran: () => Ecran): () => void {
  const prefixes = cacheKeysForTables(tables);
  const suivis = [...prefixes, ...ecran().invalidateKeys].map((cle) => cle.replace(/\*$/, ''));
  let changement: ReturnType<typeof setTimeout> | undefined;
  let annonce: ReturnType<typeof setTimeout> | undefined;
  let relecture: ReturnType<typeof setTimeout> | undefined;
  let dernierRetour = 0;

  const recharger = () => void (async () => ecran().reload())().catch(() => {});
  const relire = () => {
    // Without network, what is stored is all there is.
    const perimees = isBrowserOffline() ? [] : [...prefixes, ...ecran().invalidateKeys];
    for (const cle of perimees) invalidateDedupe(cle.endsWith('*') ? cle : `${cle}*`);
    // After the other screens have dropped theirs too: they all share the new load.
    clearTimeout(relecture);
    relecture = setTimeout(recharger, 0);
  };
  const surChangement = () => {
    if (pageHidden()) return;
    clearTimeout(changement);
    changement = setTimeout(() => {
      if (!pageHidden()) relire();
    }, APRES_CHANGEMENT);
  };
  const surAnnonce = (evenement: Event) => {
    const cle = (evenement as CustomEvent<{ key?: string } | null>).detail?.key;
    const nousConcerne = !cle || suivis.length === 0 || suivis.some((debut) => cle.startsWith(debut));
    if (pageHidden() || !nousConcerne) return;
    clearTimeout(annonce);
    annonce = setTimeout(recharger, APRES_ANNONCE);
  };
  /** Changes may have been missed while the feed was down. */
  const siDeconnecte = () => {
    if (getRealtimeState() !== 'subscribed') surChangement();
  };

  const liberer = [
    subscribeRealtimeTables(tables, surChangement),
    ecouter('data-refreshed', surAnnonce),
    ecouter('app-resumed', siDeconnecte),
    ecouter('app-heartbeat', siDeconnecte),
    ecouter('online', surChangement),
    onAppResume(() => {
      if (pageHidden() || Date.now() - dernierRetour < ENTRE_RETOURS) return;
      dernierRetour = Date.now();
      relire();
    }),
  ];
  return () => {
    for (const minuteur of [changement, annonce, relecture]) clearTimeout(minuteur);
    for (const fin of liberer) fin();
  };
}

function ecouter(type: string, entendre: (evenement: Event) => void): () => void {
  window.addEventListener(type, entendre);
  return () => window.removeEventListener(type, entendre);
}
