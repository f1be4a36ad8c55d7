import type { RealtimeChannel } from '@supabase/supabase-js';
import { backendClient } from '../backend-client';
import { TABLE_CACHE_PREFIXES } from '../cache/table-families';
import { pageHidden } from '../client/app-resume';
import { storedSignIn, subscribeSignIn } from '../client/stored-sign-in';
import { elapsedSince } from '../time/true-time';

/** One channel of the change feed for all screens; a table that no channel has yet leads to the next one. */
export type RealtimeState = 'idle' | 'pending' | 'subscribed' | 'error';

const REGROUPEMENT = 400;
const NOUVELLES_TABLES = 100;
const REPOS = 1500;
const ESSAIS = 5;
const CONTROLE = 45_000;
const RETOUR = 30_000;
/** What the screens of a start have read so shortly before is not read again. */
const FRAIS = 3_000;

type Minuteur = ReturnType<typeof setTimeout>;

interface Entree {
  /** Since when screens watch the table. */
  depuis: number;
  listeners: Map<number, () => unknown>;
  notifyTimer?: Minuteur;
}

const registre = new Map<string, Entree>();
let nextSubscriptionId = 1;
/** The channel that listens to the database, and the tables of which it has missed nothing so far. */
let channel: RealtimeChannel | null = null;
let suivies = new Set<string>();
/** The next one, until it listens too. */
let releve: RealtimeChannel | null = null;
let state: RealtimeState = 'idle';
/** Names the channels, and tells late reports of replaced ones from those of the present one. */
let generation = 0;
let retryCount = 0;
let lastRebuildAt = 0;
/** The page was hidden when a rebuild was due: a screen that opened there hears nothing until it is made up for. */
let rebuildSkipped = false;
let cooldownTimer: Minuteur | undefined;
let rebuildTimer: Minuteur | undefined;
let lastVisibleAt = 0;

export function getRealtimeState(): RealtimeState {
  return state;
}

/** The families of the shared cache that these tables feed. */
export function cacheKeysForTables(tables: readonly string[]): string[] {
  return [...new Set(tables.flatMap((table) => TABLE_CACHE_PREFIXES[table] ?? []))];
}

/** Calls back when a row of one of the tables has changed; gives the release function. */
export function subscribeRealtimeTables(tables: string | readonly string[], listener: () => unknown): () => void {
  attachRealtimeAuthListener();
  attachVisibilityRebuild();
  attachRealtimeHealthTimer();
  const id = nextSubscriptionId;
  nextSubscriptionId += 1;
  const noms = typeof tables === 'string' ? [tables] : tables;
  const nouvelles = noms.some((table) => !registre.has(table));
  for (const table of noms) {
    const entree = registre.get(table) ?? { depuis: Date.now(), listeners: new Map() };
    entree.listeners.set(id, listener);
    registre.set(table, entree);
  }
  if (nouvelles) planRealtimeRebuild();
  return () => {
    for (const table of noms) registre.get(table)?.listeners.delete(id);
  };
}

/** Several tables registered together cause one rebuild. */
function planRealtimeRebuild(): void {
  clearTimeout(rebuildTimer);
  rebuildTimer = setTimeout(() => void rebuildRealtimeChannel(), NOUVELLES_TABLES);
}

async function refreshRealtimeAuth(): Promise<void> {
  if (!storedSignIn()) return;
  await backendClient.realtime.setAuth().catch(() => {}); // without a new token the present one stays
}

async function rebuildRealtimeChannel(): Promise<void> {
  const attente = REPOS - elapsedSince(lastRebuildAt);
  if (attente > 0) {
    if (cooldownTimer) return;
    const delai = attente + 20;
    cooldownTimer = setTimeout(() => void rebuildRealtimeChannel(), delai);
    console.info(`[rtmgr] rebuild reprogrammé dans ${delai}ms (cooldown)`);
    return;
  }
  clearTimeout(cooldownTimer);
  cooldownTimer = undefined;
  lastRebuildAt = Date.now();
  rebuildSkipped = pageHidden();
  if (rebuildSkipped) {
    console.info('[rtmgr] skip rebuild — onglet caché');
    return;
  }
  await refreshRealtimeAuth();

  // Each change is checked for each table of each phone: those that no screen watches any more are left out.
  for (const [table, { listeners }] of registre) if (listeners.size === 0) registre.delete(table);
  if (releve) {
    generation += 1; // the closing of the replaced channel is no error
    retirer(releve);
    releve = null;
  }
  if (registre.size === 0) return;
  state = 'pending';
  generation += 1;
  const sienne = generation;
  const nouveau = backendClient.channel(`rtmgr-global-${sienne}`);
  const tables = [...registre.keys()];
  for (const table of tables) {
    nouveau.on('postgres_changes', { event: '*', schema: 'public', table }, ({ eventType }) => {
      console.info('[rtmgr]', table, eventType);
      signaler(table);
    });
  }
  // "SUBSCRIBED" says that the channel stands. Whether it listens to the database, this says, up to seconds later.
  nouveau.on('system', {}, ({ status, message }: { status?: string; message?: string }) => {
    if (status === 'ok') prendreLeRelais(nouveau, tables);
    else if (sienne === generation) suivreCanal('CHANNEL_ERROR', new Error(message));
  });
  releve = nouveau;
  nouveau.subscribe((statut, erreur) => {
    if (nouveau === channel && statut !== 'SUBSCRIBED') suivies.clear();
    if (sienne === generation) suivreCanal(statut, erreur);
  });
}

function retirer(ancien: RealtimeChannel): void {
  void backendClient.removeChannel(ancien).catch(() => {});
}

/** The channel listens. Only now the one before it may go, and what nobody has heard of meanwhile is read again. */
function prendreLeRelais(nouveau: RealtimeChannel, tables: string[]): void {
  if (nouveau !== releve && nouveau !== channel) return;
  const ancien = channel;
  const lues = ancien ? Infinity : Date.now() - FRAIS;
  const manquees = tables.filter((table) => !suivies.has(table) && (registre.get(table)?.depuis ?? 0) < lues);
  channel = nouveau;
  if (ancien && ancien !== nouveau) retirer(ancien);
  if (releve === nouveau) releve = null;
  suivies = new Set(tables);
  if (!releve) state = 'subscribed';
  retryCount = 0;
  manquees.forEach(signaler);
}

function suivreCanal(statut: string, erreur?: Error): void {
  if (statut === 'SUBSCRIBED') {
    console.info(`[rtmgr] ✅ SUBSCRIBED rtmgr-global (${registre.size} tables)`);
    return;
  }
  if (statut !== 'CHANNEL_ERROR' && statut !== 'CLOSED') return;
  state = 'error';
  console.warn(`[rtmgr] ⚠️ ${statut} rtmgr-global (retry #${retryCount + 1}/${ESSAIS})`, erreur);
  if (pageHidden()) {
    console.info('[rtmgr] retry annulé — onglet caché');
  } else if (retryCount < ESSAIS) {
    setTimeout(() => void rebuildRealtimeChannel(), 500 * 2 ** retryCount);
    retryCount += 1;
  } else {
    console.error("[rtmgr] ❌ max retry atteint — channel realtime désactivé jusqu'au prochain focus");
  }
}

/** A burst of changes of one table calls its listeners once. */
function signaler(table: string): void {
  const entree = registre.get(table);
  if (!entree || entree.listeners.size === 0) return;
  clearTimeout(entree.notifyTimer);
  entree.notifyTimer = setTimeout(() => {
    for (const listener of entree.listeners.values()) void (async () => listener())().catch(() => {});
  }, REGROUPEMENT);
}

// --- Three watchers, once a page

declare global {
  interface Window {
    __rtmgrAuthAttached?: boolean;
    __rtmgrVisibilityAttached?: boolean;
    __rtmgrHealthTimer?: ReturnType<typeof setInterval>;
  }
}

function attachRealtimeAuthListener(): void {
  if (window.__rtmgrAuthAttached) return;
  window.__rtmgrAuthAttached = true;
  subscribeSignIn(() => void refreshRealtimeAuth());
}

function attachVisibilityRebuild(): void {
  if (window.__rtmgrVisibilityAttached) return;
  window.__rtmgrVisibilityAttached = true;
  document.addEventListener('visibilitychange', () => void auRetour());
}

async function auRetour(): Promise<void> {
  if (pageHidden() || (elapsedSince(lastVisibleAt) < RETOUR && !rebuildSkipped)) return;
  lastVisibleAt = Date.now();
  await refreshRealtimeAuth();
  if (registre.size > 0 && (state !== 'subscribed' || rebuildSkipped)) {
    console.info('[rtmgr] onglet visible — rebuild channel (était déconnecté)');
    retryCount = 0;
    void rebuildRealtimeChannel();
  }
  window.dispatchEvent(new CustomEvent('app-resumed'));
}

/** While the feed is down, screens read again at the 1st, 2nd, 4th, 8th … beat: it may never come through here. */
function attachRealtimeHealthTimer(): void {
  let attendait = false;
  let battements = 0;
  window.__rtmgrHealthTimer ??= setInterval(() => {
    if (state === 'subscribed') battements = 0;
    if (pageHidden() || registre.size === 0 || state === 'subscribed') return;
    battements += 1;
    if ((battements & (battements - 1)) === 0) window.dispatchEvent(new Event('app-heartbeat'));
    // A channel that is being set up gets until the next beat.
    attendait = state === 'pending' && !attendait;
    if (attendait) return;
    console.info('[rtmgr] canal non abonné — reconstruction automatique');
    retryCount = 0;
    void rebuildRealtimeChannel();
  }, CONTROLE);
}
