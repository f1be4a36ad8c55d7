import { estPanneReseau, PasEnvoye } from '../client/network-failure';
import { storedUserId, subscribeSignIn } from '../client/stored-sign-in';
import { announceMutation } from './mutation-event';
import { isBrowserOffline, setOfflineStatus } from './offline-status';
import { isIdbSupported } from './offline-store';
import {
  getOutbox,
  loadOutbox,
  passBaseOn,
  removeOutboxItem,
  saveOutboxItem,
  subscribeOutbox,
  waitingWrites,
} from './outbox';
import { canBeRepeated, mustFollow, type OutboxItem } from './outbox-item';
import { replayItem, type ReplayResult } from './replay-item';
import { addHistoryEntry, dropTableResponses } from './response-cache';
import { isLog } from './rest-target';
import { withWebLock } from './web-lock';

const EVERY = 45_000;
const AFTER_CONNECTION = 1_500;
const AFTER_START = 2_000;
const TOLD_AFTER = 24 * 3_600_000;
const ANSWER_LOST = 'réponse perdue : peut-être déjà enregistré';

/**
 * Detail of the window event "offline-sync", raised after a run that sent or lost something. Who shows `unsaved` to the
 * user calls `preventDefault`; until then the next runs name the same items again.
 */
export interface OfflineSyncDetail {
  synced: number;
  failed: number;
  conflicts: number;
  reason: string;
  /** What could not be saved, item by item, for the user to hear of; or not yet, for a day: that is still "pending". */
  unsaved: OutboxItem[];
}

type Problem = Extract<ReplayResult, { state: 'failed' | 'conflict' }>;

/** What else waits for a connection. */
const others = new Set<() => Promise<unknown>>();

/** Does this after each run, while it may change something: `work` itself knows what is left. */
export function sendAfterWrites(work: () => Promise<unknown>): void {
  others.add(work);
}

let running: Promise<void> | null = null;
let again = false;

/** Sends what waits. Calls during a run share it, and one further run follows. */
export function flushOutbox(reason = 'manual'): Promise<void> {
  if (running) {
    again = true;
    return running;
  }
  running = runUntilDone(reason);
  return running;
}

async function runUntilDone(reason: string): Promise<void> {
  try {
    await Promise.resolve(); // `running` is set before the first run can end
    await withWebLock('outbox', () => sendWaiting(reason));
    while (again) {
      again = false;
      await withWebLock('outbox', () => sendWaiting('chained'));
    }
    for (const send of others) void send();
  } catch (failure) {
    console.error('[offline] envoi des écritures en attente :', failure);
  } finally {
    running = null;
  }
}

async function sendWaiting(reason: string): Promise<void> {
  if (!isIdbSupported() || isBrowserOffline()) return;
  const userId = storedUserId();
  if (!userId) return void (await loadOutbox());

  const sent: OutboxItem[] = [];
  const tried = new Set<string>();
  for (;;) {
    const item = isBrowserOffline() ? null : nextOf(await waitingWrites(userId), tried);
    if (!item) break;
    tried.add(item.id);
    setOfflineStatus({ syncing: true, lastError: null });
    const unanswered = { ...item, attempts: item.attempts + 1 };
    try {
      const result = await sendOnce(item);
      if (result.state === 'failed' && isLog(item)) {
        await removeOutboxItem(item.id);
      } else if (result.state === 'synced') {
        await addHistoryEntry(item, result.note);
        await removeOutboxItem(item.id);
        sent.push(item);
      } else if (result.state === 'later') {
        await saveOutboxItem({ ...unanswered, lastError: result.error });
      } else {
        await giveUp(item, result);
      }
    } catch (failure) {
      if (storedUserId() !== userId) {
        setOfflineStatus({ lastError: 'session expirée : reconnectez-vous' });
        break;
      }
      if (estPanneReseau(failure)) {
        await saveOutboxItem(unanswered);
        setOfflineStatus({ lastError: "connexion interrompue pendant l'envoi" });
        break;
      }
      await giveUp(item, {
        state: 'failed',
        error: (failure instanceof Error && failure.message) || 'erreur inconnue',
      });
    }
  }
  setOfflineStatus({
    syncing: false,
    ...(sent.length > 0 && { lastSyncAt: Date.now(), lastSyncCount: sent.length }),
  });
  // Also what an earlier run, ended by the phone, had no time to tell.
  const unsaved = (await loadOutbox()).filter(
    (item) => !item.told && !isLog(item) && (item.status !== 'pending' || isOverdue(item)),
  );
  if (announce(reason, sent, unsaved)) await saveOutboxItem(...unsaved.map((item) => ({ ...item, told: true })));
}

/** The next one that need not follow another. Those that got no answer before go last: they hold up nobody else. */
function nextOf(waiting: OutboxItem[], tried: Set<string>): OutboxItem | undefined {
  const isFree = (item: OutboxItem) =>
    !waiting.some((earlier) => earlier.createdAt < item.createdAt && mustFollow(item, earlier));
  const left = waiting.filter((item) => !tried.has(item.id));
  return left.sort((a, b) => a.attempts - b.attempts).find(isFree);
}

function isOverdue({ attempts, createdAt }: OutboxItem): boolean {
  return attempts > 0 && Date.now() - Date.parse(createdAt) > TOLD_AFTER;
}

/**
 * Sends an item. One that must not be sent twice is first marked as failed, and stays so when the answer is lost, even
 * if the app ends meanwhile: the user then decides.
 */
async function sendOnce(item: OutboxItem): Promise<ReplayResult> {
  if (canBeRepeated(item)) return replayItem(item);
  const lost: ReplayResult = { state: 'failed', error: ANSWER_LOST };
  await saveOutboxItem(unsavedItem(item, lost));
  try {
    const result = await replayItem(item);
    if (result.state !== 'later') return result;
    if (result.mayBeSaved) return lost;
    await saveOutboxItem(item);
    return result;
  } catch (failure) {
    if (estPanneReseau(failure) && !(failure instanceof PasEnvoye)) return lost;
    await saveOutboxItem(item);
    throw failure;
  }
}

async function giveUp(item: OutboxItem, result: Problem): Promise<void> {
  const unsaved = unsavedItem(item, result);
  await saveOutboxItem(unsaved);
  await passBaseOn(unsaved);
}

function unsavedItem(item: OutboxItem, result: Problem): OutboxItem {
  const attempts = item.attempts + 1;
  if (result.state === 'failed') return { ...item, status: 'failed', told: false, attempts, lastError: result.error };
  const { conflicts, reason: conflictReason } = result;
  const fields = conflicts.map((conflict) => conflict.field);
  const body = JSON.stringify(Object.fromEntries(conflicts.map(({ field, mine }) => [field, mine])));
  const outcome = { status: 'conflict', told: false, attempts, lastError: null } as const;
  return { ...item, ...outcome, conflicts, conflictReason, fields, body };
}

/** True when somebody tells the user what could not be saved: early in the start of the app nobody is there yet. */
function announce(reason: string, sent: OutboxItem[], unsaved: OutboxItem[]): boolean {
  if (sent.length + unsaved.length === 0) return false;
  const count = (status: OutboxItem['status']) => unsaved.filter((item) => item.status === status).length;
  const detail = { synced: sent.length, failed: count('failed'), conflicts: count('conflict'), reason, unsaved };
  const heard = !window.dispatchEvent(new CustomEvent<OfflineSyncDetail>('offline-sync', { detail, cancelable: true }));
  // What was refused has been on the screens since it was written: they read again without it.
  const changed = [...sent, ...unsaved.filter(({ status }) => status !== 'pending')].map(({ table }) => table);
  for (const table of new Set(sent.length > 0 ? [...changed, '*'] : changed)) announceMutation({ table });
  if (sent.length > 0) window.dispatchEvent(new Event('app-resumed'));
  return heard;
}

let started = false;

/** From now on, whatever waits is sent as soon as there is a connection. */
export function bootOfflineSync(): void {
  if (started || typeof window === 'undefined') return;
  started = true;
  setOfflineStatus({ supported: isIdbSupported(), online: !isBrowserOffline() });
  void navigator.storage?.persist?.(); // asks the web view not to clear the outbox when the phone is full

  const soon = (reason: string, delay = AFTER_CONNECTION) => setTimeout(() => void flushOutbox(reason), delay);
  window.addEventListener('online', () => {
    setOfflineStatus({ online: true });
    soon('online');
  });
  window.addEventListener('offline', () => setOfflineStatus({ online: false }));
  window.addEventListener('app-resumed', () => void flushOutbox('resumed'));
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') void flushOutbox('visible');
  });
  subscribeSignIn(() => void loadOutbox().then(() => soon('session')));
  let known = new Set<string>();
  subscribeOutbox(() => {
    const items = getOutbox();
    const isNew = ({ id, status }: OutboxItem) => status === 'pending' && !known.has(id);
    if (items.some(isNew) && !isBrowserOffline()) soon('queued'); // only one answer was lost, not the network
    known = new Set(items.map(({ id }) => id));
  });
  setInterval(() => void flushOutbox('interval'), EVERY);
  void loadOutbox().then(() => soon('boot', AFTER_START));
}

// --- No screen calls these yet

async function itemOf(id: string): Promise<OutboxItem | undefined> {
  return (await loadOutbox()).find((item) => item.id === id);
}

export async function retryItem(id: string): Promise<void> {
  const item = await itemOf(id);
  if (!item) return;
  await saveOutboxItem({ ...item, status: 'pending', lastError: null });
  void flushOutbox('retry');
}

/** Settles a conflict: the backend's values stay, or the user's own ones replace them. */
export async function resolveConflict(id: string, choice: 'server' | 'mine'): Promise<void> {
  if (choice === 'server') return discardItem(id);
  const item = await itemOf(id);
  if (!item) return;
  const settled = { conflicts: null, conflictReason: null, lastError: null };
  await saveOutboxItem({ ...item, ...settled, status: 'pending', force: true });
  void flushOutbox('conflict-resolved');
}

export async function discardItem(id: string): Promise<void> {
  const item = await itemOf(id);
  if (!item) return;
  await removeOutboxItem(id);
  await dropTableResponses(item.table);
}
