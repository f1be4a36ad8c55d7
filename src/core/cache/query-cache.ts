import { pageHidden } from '../client/app-resume';
import { servedFromDeviceSince, silence } from '../offline/offline-status';
import { hashOf } from '../text/text-hash';
import {
  AGE_GARDE,
  clesCopiees,
  ecrireCopie,
  effacerCopie,
  garderCopiesDe,
  lireCopie,
  type Valeur,
} from './device-copies';
import { ALL_TABLES_PREFIXES, TABLE_CACHE_PREFIXES } from './table-families';

const MINUTE = 60_000;
/** Families of heavy lists that several screens ask for. */
const FAMILLES_LENTES = ['students:', 'sessions:', 'teachers:', 'reports:'];
const DUREE_LENTES = 90_000;
/** A stored value is served at once up to this age, and renewed behind it after some seconds. */
const AGE_SERVI = 30 * MINUTE;
const AGE_RENOUVELE = 8_000;
/** An older one serves only when the load fails or lets the user wait so long. */
const PATIENCE = 2_500;
const CHARGEMENT_BLOQUE = 18_000;
const LIMITE = 25_000;
const LIMITE_FOND = 15_000;
const REPRISES = [10_000, 30_000, 90_000];
const ANNONCE_GROUPEE = 400;

interface Chargement {
  debut: number;
  promesse: Promise<unknown>;
  /** Somebody has been given an older value meanwhile: a different answer must be announced. */
  annoncer: boolean;
  resultat?: { value: unknown; at: number; jusqua: number };
}

const chargements = new Map<string, Chargement>();
const valeurs = new Map<string, Valeur>();
/** Tells whether a new answer differs from the last one. */
const empreintes = new Map<string, string>();
/** Loads that failed without a stored value. */
const reprises = new Map<string, { essais: number; minuteur?: ReturnType<typeof setTimeout> }>();

const fenetre = typeof window === 'undefined' ? null : window;
const annoncer = (evenement: string, detail: object) => fenetre?.dispatchEvent(new CustomEvent(evenement, { detail }));

// --- Stored values

function valeurDe(cle: string): Valeur | undefined {
  if (!valeurs.has(cle)) {
    const copie = lireCopie(cle);
    if (copie) {
      valeurs.set(cle, copie);
      empreintes.set(cle, empreinte(JSON.stringify(copie.value)));
    }
  }
  const valeur = valeurs.get(cle);
  return valeur && Date.now() - valeur.storedAt <= AGE_GARDE ? valeur : undefined;
}

function oublier(cle: string): void {
  chargements.delete(cle);
  valeurs.delete(cle);
  effacerCopie(cle);
}

/** The latest stored value among the keys that suit. */
export function valeurStockee<T>(convient: (cle: string) => boolean): T | undefined {
  return [...new Set([...valeurs.keys(), ...clesCopiees()])]
    .filter(convient)
    .flatMap((cle) => valeurDe(cle) ?? [])
    .sort((a, b) => b.storedAt - a.storedAt)[0]?.value as T | undefined;
}

/** Keeps what a screen shows under a key of its own, for its next opening: `valeurStockee` has it at once. */
export function garderValeur(cle: string, value: object): void {
  ranger(cle, value, Date.now(), false);
}

// --- Loads

const empreinte = (texte: string) => `${texte.length}:${hashOf(texte)}`;

function ranger(cle: string, value: unknown, storedAt: number, annoncerDifference: boolean): void {
  const precedente = empreintes.get(cle);
  let texte: string | undefined;
  try {
    texte = JSON.stringify(value);
  } catch {
    // a value without a text is never the same as another, and stays in memory
  }
  const nouvelle = texte === undefined ? String(Math.random()) : empreinte(texte);
  empreintes.set(cle, nouvelle);

  if (Array.isArray(value) && value.length === 0) {
    valeurs.delete(cle);
    effacerCopie(cle);
  } else {
    valeurs.set(cle, { value, storedAt });
    if (texte !== undefined) ecrireCopie(cle, texte, storedAt);
  }

  const reprise = reprises.get(cle);
  if (reprise) {
    clearTimeout(reprise.minuteur);
    reprises.delete(cle);
    annoncer('data-refreshed', { key: cle, reason: 'recovered' });
  } else if (annoncerDifference && nouvelle !== precedente) {
    annoncer('data-refreshed', { key: cle, reason: 'background' });
  }
}

function avecLimite<T>(load: () => Promise<T>, limite: number, message: string): Promise<T> {
  return new Promise<T>((resolve, reject) => {
    const minuteur = setTimeout(() => reject(new Error(message)), limite);
    void (async () => load())()
      .then(resolve, reject)
      .finally(() => clearTimeout(minuteur));
  });
}

function charger<T>(cle: string, load: () => Promise<T>, duree: number): Chargement {
  const lent = setTimeout(() => console.warn('[dedupe] chargement lent :', cle), 12_000);
  const chargement = lancer(cle, load, { duree, limite: LIMITE, message: `[dedupe timeout ${LIMITE}ms] ${cle}` });
  const finir = () => {
    clearTimeout(lent);
    const temps = Date.now() - chargement.debut;
    if (temps > 5_000) console.info(`[dedupe] ${cle} : ${temps} ms`);
  };
  chargement.promesse.then(finir, finir);
  return chargement;
}

function chargerEnFond<T>(cle: string, load: () => Promise<T>): void {
  if (chargementActif(cle)) return;
  const message = `[dedupe-bg timeout ${LIMITE_FOND}ms] ${cle}`;
  lancer(cle, load, { duree: 1_000, limite: LIMITE_FOND, message }).annoncer = true;
}

function lancer<T>(
  cle: string,
  load: () => Promise<T>,
  { duree, limite, message }: { duree: number; limite: number; message: string },
): Chargement {
  const debut = Date.now();
  // A write, another user or a newer load may overtake this one: it then answers those who wait for it, no more.
  const estActuel = () => chargements.get(cle) === chargement;
  const promesse = avecLimite(load, limite, message).then(
    (value) => {
      if (!estActuel()) return value;
      const at = Date.now();
      if (servedFromDeviceSince(debut)) {
        // Whoever asks next gets an answer of the backend, if there is one by then.
        chargements.delete(cle);
        ranger(cle, value, Math.min(at - AGE_SERVI, valeurs.get(cle)?.storedAt ?? at), chargement.annoncer);
      } else {
        chargement.resultat = { value, at, jusqua: at + duree };
        ranger(cle, value, at, chargement.annoncer);
      }
      return value;
    },
    (erreur: unknown) => {
      if (estActuel()) {
        chargements.delete(cle);
        const stockee = valeurDe(cle);
        if (stockee) {
          const age = Math.round((Date.now() - stockee.storedAt) / 1000);
          console.warn(`[dedupe] ${cle} : échec, valeur d'il y a ${age} s`, erreur);
        } else {
          console.error(`[dedupe] ${cle} : échec sans valeur gardée`, erreur);
          programmerReprise(cle, load);
        }
      }
      throw erreur;
    },
  );
  promesse.catch(() => {}); // a load in the background has nobody to tell
  const chargement: Chargement = { debut, promesse, annoncer: false };
  chargements.set(cle, chargement);
  return chargement;
}

function programmerReprise<T>(cle: string, load: () => Promise<T>): void {
  const reprise = reprises.get(cle);
  clearTimeout(reprise?.minuteur);
  const essais = reprise?.essais ?? 0;
  const attente = REPRISES[essais];
  if (attente === undefined) {
    reprises.set(cle, { essais });
    return;
  }
  const minuteur = setTimeout(() => {
    if (pageHidden() || globalThis.navigator?.onLine === false) programmerReprise(cle, load);
    else chargerEnFond(cle, load);
  }, attente);
  reprises.set(cle, { essais: essais + 1, minuteur });
  if (!reprise) annoncer('data-load-failed', { key: cle });
}

function chargementActif(cle: string): Chargement | undefined {
  const chargement = chargements.get(cle);
  if (chargement?.resultat && Date.now() >= chargement.resultat.jusqua) {
    chargements.delete(cle);
    return undefined;
  }
  return chargement;
}

/**
 * One read shared by everybody who asks for its key: a running load, a recent answer, or the stored value.
 * Rejects when there is neither an answer nor a stored value; `secours` may offer what else would do.
 */
export async function dedupeFetch<T>(
  key: string,
  load: () => Promise<T>,
  ttlMs = 1500,
  secours?: () => T | undefined,
): Promise<T> {
  const ttl = FAMILLES_LENTES.some((famille) => key.startsWith(famille)) ? Math.max(ttlMs, DUREE_LENTES) : ttlMs;
  const maintenant = Date.now();
  const stockee = valeurDe(key) as Valeur<T> | undefined;
  const age = stockee ? maintenant - stockee.storedAt : Infinity;
  if (stockee && age <= AGE_SERVI && pageHidden()) return stockee.value;

  let chargement = chargementActif(key);
  if (chargement?.resultat) {
    if (maintenant - chargement.resultat.at < ttl) return chargement.resultat.value as T;
    chargement = undefined;
  } else if (chargement && maintenant - chargement.debut >= CHARGEMENT_BLOQUE) {
    console.warn(`[dedupe] inflight stale ${maintenant - chargement.debut}ms`, key);
    chargement = undefined;
  }
  if (!chargement) {
    chargements.delete(key);
    if (stockee && age < AGE_SERVI) {
      if (age > AGE_RENOUVELE) chargerEnFond(key, load);
      return stockee.value;
    }
    chargement = charger(key, load, ttl);
  }
  return attendre(chargement, () => (stockee ? stockee.value : secours?.()));
}

/** The answer of a load, or the older value when it fails or lets the user wait. */
function attendre<T>(chargement: Chargement, ancienne: () => T | undefined): Promise<T> {
  return new Promise<T>((resolve, reject) => {
    const servirAncienne = () => {
      const value = ancienne();
      if (value === undefined) return false;
      chargement.annoncer = true;
      resolve(value);
      return true;
    };
    const { since, first } = silence();
    const debut = first ? Math.min(since, chargement.debut) : chargement.debut;
    const minuteur = setTimeout(servirAncienne, Math.max(0, debut + PATIENCE - Date.now()));
    (chargement.promesse as Promise<T>)
      .then(resolve, (erreur: unknown) => servirAncienne() || reject(erreur))
      .finally(() => clearTimeout(minuteur));
  });
}

/** Drops a key, or with a final "*" every key that starts so. */
export function invalidateDedupe(key: string): void {
  if (!key.endsWith('*')) {
    oublier(key);
    return;
  }
  const debut = key.slice(0, -1);
  for (const cle of new Set([...chargements.keys(), ...valeurs.keys(), ...clesCopiees()])) {
    if (cle.startsWith(debut)) oublier(cle);
  }
}

function vider(): void {
  for (const { minuteur } of reprises.values()) clearTimeout(minuteur);
  for (const contenu of [chargements, valeurs, empreintes, reprises]) contenu.clear();
}

let proprietaire: string | null | undefined;

/** The cache belongs to one user, also from one start to the next: anybody else's values are dropped. */
export function setDedupeOwner(userId: string | null): void {
  if (proprietaire !== userId) vider();
  proprietaire = userId;
  garderCopiesDe(userId);
}

// --- What the window tells

declare global {
  interface Window {
    __dedupeMutationListener?: boolean;
    __dedupeRejectionGuard?: boolean;
  }
}

const aAnnoncer = new Set<string>();
let annonce: ReturnType<typeof setTimeout> | undefined;

interface DonneesChangees {
  table?: string;
}

function apresChangement({ table = '*' }: DonneesChangees): void {
  const prefixes = table === '*' ? ALL_TABLES_PREFIXES : TABLE_CACHE_PREFIXES[table];
  if (!prefixes) return;
  for (const prefixe of prefixes) {
    invalidateDedupe(`${prefixe}*`);
    aAnnoncer.add(prefixe);
  }
  clearTimeout(annonce);
  annonce = setTimeout(() => {
    const prets = [...aAnnoncer];
    aAnnoncer.clear();
    for (const key of prets) annoncer('data-refreshed', { key, reason: 'mutation' });
  }, ANNONCE_GROUPEE);
}

if (fenetre && !fenetre.__dedupeMutationListener) {
  fenetre.__dedupeMutationListener = true;
  fenetre.addEventListener('data-mutated', (evenement) => {
    apresChangement((evenement as CustomEvent<DonneesChangees | null>).detail ?? {});
  });
}

if (fenetre && !fenetre.__dedupeRejectionGuard) {
  fenetre.__dedupeRejectionGuard = true;
  fenetre.addEventListener('unhandledrejection', (evenement) => {
    const message = evenement.reason instanceof Error ? evenement.reason.message : '';
    if (!message.startsWith('[dedupe timeout')) return;
    console.warn('[dedupe] timeout silencieux :', message);
    evenement.preventDefault();
  });
}
