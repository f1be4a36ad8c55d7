import { invalidateDedupe } from '../cache/query-cache';
import { onAppResume, pageHidden } from '../client/app-resume';
import { isBrowserOffline } from '../offline/offline-status';
import { elapsedSince } from '../time/true-time';
import { cacheKeysForTables, getRealtimeState, subscribeRealtimeTables } from './realtime-manager';
import { FEED_TABLES } from './realtime-tables';

interface Ecran {
  reload: () => unknown;
  /** Further keys, or beginnings of keys, of the shared cache that the screen shows. */
  invalidateKeys: readonly string[];
}

const APRES_CHANGEMENT = 1500;
const APRES_ANNONCE = 250;
/** With this device's own write come its cache families and its echo in the feed, within this time. */
const APRES_ECRITURE = 650;
const APRES_RETOUR = 50;
const ENTRE_RETOURS = 3000;

/** Reloads a screen in place when a table that it watches has changed; `ecran` gives what the screen wants at the moment. Gives the function that ends it. */
export function suivreTables(tables: readonly string[], ecran: () => Ecran): () => void {
  const prefixes = cacheKeysForTables(tables);
  const familles = ecran().invalidateKeys.map((cle) => cle.replace(/\*$/, ''));
  const toutSuivre = tables.length === 0 && familles.length === 0;
  let minuteur: ReturnType<typeof setTimeout> | undefined;
  let prevuA = Infinity;
  let perimer = false;
  let dernierRetour = -Infinity;

  /** News that come together cause one load, at the earliest of their moments. */
  const prevoir = (delai: number, changeAilleurs = false) => {
    if (pageHidden()) return; // the return to the app makes up for it
    perimer ||= changeAilleurs;
    if (Date.now() + delai >= prevuA) return;
    clearTimeout(minuteur);
    prevuA = Date.now() + delai;
    minuteur = setTimeout(relire, delai);
  };
  const relire = () => {
    prevuA = Infinity;
    if (pageHidden()) return;
    // Without network, what is stored is all there is.
    const perimees = perimer && !isBrowserOffline() ? [...prefixes, ...ecran().invalidateKeys] : [];
    perimer = false;
    for (const cle of perimees) invalidateDedupe(cle.endsWith('*') ? cle : `${cle}*`);
    // After the other screens have dropped theirs too: they all share the new load.
    minuteur = setTimeout(() => void (async () => ecran().reload())().catch(() => {}), 0);
  };

  const surChangement = () => prevoir(APRES_CHANGEMENT, true);
  const surEcriture = (evenement: Event) => {
    const table = (evenement as CustomEvent<{ table?: string } | null>).detail?.table;
    if (toutSuivre || !table || table === '*' || tables.includes(table)) prevoir(APRES_ECRITURE);
  };
  const surAnnonce = (evenement: Event) => {
    const { key, reason } = (evenement as CustomEvent<{ key?: string; reason?: string } | null>).detail ?? {};
    // A write of one table drops the families of others too: the table itself says whom it concerns.
    const suivis = reason === 'mutation' ? familles : [...prefixes, ...familles];
    if (!key || toutSuivre || suivis.some((debut) => key.startsWith(debut))) prevoir(APRES_ANNONCE);
  };
  /** Changes may have been missed while the feed was down. */
  const siDeconnecte = () => {
    if (getRealtimeState() !== 'subscribed') surChangement();
  };

  const liberer = [
    subscribeRealtimeTables(
      tables.filter((table) => FEED_TABLES.has(table)),
      surChangement,
    ),
    ecouter('data-mutated', surEcriture),
    ecouter('data-refreshed', surAnnonce),
    ecouter('app-resumed', siDeconnecte),
    ecouter('app-heartbeat', siDeconnecte),
    ecouter('online', surChangement),
    ecouter('focus', () => prevoir(APRES_RETOUR)),
    onAppResume(() => {
      if (elapsedSince(dernierRetour) < ENTRE_RETOURS) return;
      dernierRetour = Date.now();
      prevoir(APRES_RETOUR, true);
    }),
  ];
  return () => {
    clearTimeout(minuteur);
    for (const fin of liberer) fin();
  };
}

function ecouter(type: string, entendre: (evenement: Event) => void): () => void {
  window.addEventListener(type, entendre);
  return () => window.removeEventListener(type, entendre);
}
