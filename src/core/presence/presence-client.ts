/*
 * Tells the backend which page a signed-in person has open, and reads who is online. One heartbeat
 * at most runs at a time: starting another, or signing out, ends it through `stopRunning`. Timers
 * and events lead to `beat`, which holds back when offline, busy or paused after a failure; the
 * closing of the page sends a request of its own.
 */
import { STAFF_SITE_URL } from '../../settings';
import { backendClient } from '../backend-client';
import { jetonAcces } from '../client/access-token';
import { onAppResume } from '../client/app-resume';
import { newUuid, wait } from '../client/query';
import { keep, readKept } from '../device-storage';
import { trueNow } from '../time/true-time';
import {
  deviceKind,
  peopleOnline,
  PRESENCE_ONLINE_WINDOW_MS,
  presencePath,
  type PresenceEntry,
  type PresenceRow,
} from './presence';

const OFFLINE_MARK_MS = 3_000;

/**
 * Ends the running heartbeat; null when none runs, which is also how `presenceTouch` knows.
 */
let stopRunning: (() => void) | null = null;

/** Part of signing out: never fails and never holds it up for long. */
export async function markPresenceOffline(): Promise<void> {
  // First, so that no new beat starts after the mark and shows the person online again.
  stopRunning?.();
  if (typeof navigator !== 'undefined' && navigator.onLine === false) return;
  // The failure is caught here and not at the race: it may come after the wait is over, when
  // nobody listens any more.
  const marked = Promise.resolve(backendClient.rpc('rpc_presence_offline')).catch(() => {});
  await Promise.race([marked, wait(OFFLINE_MARK_MS)]);
}

// --- No screen calls these yet

export const PRESENCE_HEARTBEAT_MS = 60_000;
const FIRST_BEAT_MS = 1_500;
const MIN_GAP_MS = 5_000;
const PAUSE_AFTER_FAILURE_MS = 180_000;
const TAB_KEY = 'nuvrel_presence_tab';

/**
 * Lets the very first beat through, forced or not.
 */
let lastBeatAt = -Infinity;
let beating = false;
let pausedUntil = 0;

/**
 * Session storage gives each tab its own id and keeps it over a reload. Where nothing can be
 * stored a fixed id is used, as a new one at each call would look like a new tab each time.
 */
export function getPresenceTabId(): string {
  const known = readKept(TAB_KEY, 'sessionStorage');
  if (known) return known;
  const made = newUuid();
  return keep(TAB_KEY, made, 'sessionStorage') ? made : 'no-storage';
}

async function beat(forced: boolean): Promise<void> {
  const now = Date.now();
  // These hold for forced beats too; `forced` lifts only the minimum gap below.
  if (!navigator.onLine || beating || now < pausedUntil) return;
  if (!forced && now - lastBeatAt < MIN_GAP_MS) return;
  lastBeatAt = now;
  beating = true;
  try {
    const { error } = await backendClient.rpc('rpc_presence_heartbeat', {
      p_tab_id: getPresenceTabId(),
      p_path: presencePath(location.pathname),
      p_device: navigator.userAgent ? deviceKind(navigator.userAgent) : 'unknown',
    });
    // A refused call comes back as a value; thrown, it leads to the same pause as a lost
    // connection.
    if (error) throw error;
  } catch {
    // Counted from the failure: if the beat at 0 s fails soon after, those at 60, 120 and 180 s
    // are skipped.
    pausedUntil = Date.now() + PAUSE_AFTER_FAILURE_MS;
  } finally {
    beating = false;
  }
}

/** Shows the teachers and the office as online while the page is open; gives the function that ends it. */
export function startPresenceHeartbeat(userId: string, role: string): () => void {
  if (typeof window === 'undefined' || role === 'student' || role === 'parent') return () => {};
  stopRunning?.();

  // Kept at hand: a page that is going away has no time to ask for it.
  let jeton: string | null = null;
  // Each beat renews the token for `leave` as well, without waiting for it.
  const force = () => {
    void jetonAcces().then((actuel) => (jeton = actuel));
    void beat(true);
  };
  // `keepalive` lets the request outlive the page. The tab id tells which of the person's tabs has
  // closed.
  const leave = () => {
    void fetch(`${STAFF_SITE_URL}/api/presence/leave`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(jeton && { Authorization: `Bearer ${jeton}` }) },
      body: JSON.stringify({ userId, tabId: getPresenceTabId() }),
      keepalive: true,
    }).catch(() => {});
  };

  const first = setTimeout(force, FIRST_BEAT_MS);
  const every = setInterval(force, PRESENCE_HEARTBEAT_MS);
  const releaseResume = onAppResume(() => void beat(false));
  window.addEventListener('online', force);
  window.addEventListener('pagehide', leave);

  const stop = () => {
    clearTimeout(first);
    clearInterval(every);
    releaseResume();
    window.removeEventListener('online', force);
    window.removeEventListener('pagehide', leave);
    // A stop function called late, after another heartbeat has started, must not clear the newer
    // one's.
    if (stopRunning === stop) stopRunning = null;
  };
  stopRunning = stop;
  return stop;
}

/**
 * Sends a beat between two regular ones, but not within five seconds of the last, and none without
 * a running heartbeat.
 */
export function presenceTouch(): void {
  if (stopRunning) void beat(false);
}

export async function fetchPresence(): Promise<PresenceEntry[]> {
  // One moment for both the query and the sorting out: the query narrows by last sign of life,
  // `peopleOnline` then drops those who left.
  const now = trueNow();
  const { data } = await backendClient
    .from('user_presence')
    .select('user_id,role,path,started_at,last_seen_at,left_at,profiles(first_name,last_name)')
    .gte('last_seen_at', new Date(now - PRESENCE_ONLINE_WINDOW_MS).toISOString())
    .limit(2000);
  return peopleOnline((data ?? []) as PresenceRow[], now);
}
