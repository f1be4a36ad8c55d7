import { pageHidden } from '../client/app-resume';
import { withTimeout } from '../client/query';
import { servedFromDeviceSince, silence } from '../offline/offline-status';
import { hashOf } from '../text/text-hash';
import { elapsedSince } from '../time/true-time';
import {
  copiedKeys,
  dropCopy,
  keepCopiesOf,
  MAX_AGE as KEPT_AGE,
  outdateCopy,
  readCopy,
  writeCopy,
  type StoredValue,
} from './device-copies';
import { endAllRetries, endRetries, isFailing, retryLater } from './load-retries';
import { followOwner } from './owner';
import { ALL_TABLES_PREFIXES, TABLE_CACHE_PREFIXES } from './table-families';

const MINUTE = 60_000;
/** Families of heavy lists that several screens ask for. */
const HEAVY_FAMILIES = ['students:', 'sessions:', 'teachers:', 'reports:'];
const HEAVY_TTL = 90_000;
/** A stored value is served at once up to this age, and renewed behind it after some seconds. */
const SERVED_AGE = 30 * MINUTE;
const RENEWED_AGE = 8_000;
/** An older one serves only when the load fails or lets the user wait so long. */
const PATIENCE = 2_500;
const STALLED_LOAD = 18_000;
const TIME_LIMIT = 25_000;
const TIME_LIMIT_BEHIND = 15_000;
const ANNOUNCED_TOGETHER = 400;

interface Load {
  startedAt: number;
  answer: Promise<unknown>;
  /** Somebody has been given an older value meanwhile: a different answer must be announced. */
  tellDifference: boolean;
  result?: { value: unknown; at: number; until: number };
}

const loads = new Map<string, Load>();
const values = new Map<string, StoredValue>();
/** Tells whether a new answer differs from the last one. */
const fingerprints = new Map<string, string>();

const page = typeof window === 'undefined' ? null : window;
const announce = (type: string, detail: object) => page?.dispatchEvent(new CustomEvent(type, { detail }));

// --- Stored values

function valueOf(key: string): StoredValue | undefined {
  if (!values.has(key)) {
    const copy = readCopy(key);
    if (copy) {
      values.set(key, copy);
      fingerprints.set(key, fingerprint(JSON.stringify(copy.value)));
    }
  }
  const stored = values.get(key);
  return stored && Date.now() - stored.storedAt <= KEPT_AGE ? stored : undefined;
}

function drop(key: string): void {
  loads.delete(key);
  values.delete(key);
  outdateCopy(key, SERVED_AGE);
}

/** The latest stored value among the keys that suit. */
export function storedValue<T>(suits: (key: string) => boolean): T | undefined {
  return [...new Set([...values.keys(), ...copiedKeys()])]
    .filter(suits)
    .flatMap((key) => valueOf(key) ?? [])
    .sort((a, b) => b.storedAt - a.storedAt)[0]?.value as T | undefined;
}

/** Keeps what a screen shows under a key of its own, for its next opening: `storedValue` has it at once. */
export function keepValue(key: string, value: object): void {
  store(key, value, Date.now(), false);
}

// --- Loads

const fingerprint = (text: string) => `${text.length}:${hashOf(text)}`;

function store(key: string, value: unknown, storedAt: number, tellDifference: boolean): void {
  const before = fingerprints.get(key);
  let text: string | undefined;
  try {
    text = JSON.stringify(value);
  } catch {
    // a value without a text is never the same as another, and stays in memory
  }
  const now = text === undefined ? String(Math.random()) : fingerprint(text);
  fingerprints.set(key, now);

  if (Array.isArray(value) && value.length === 0) {
    values.delete(key);
    dropCopy(key);
  } else {
    values.set(key, { value, storedAt });
    if (text !== undefined) writeCopy(key, text, storedAt);
  }

  if (isFailing(key)) {
    endRetries(key);
    announce('data-refreshed', { key, reason: 'recovered' });
  } else if (tellDifference && now !== before) {
    announce('data-refreshed', { key, reason: 'background' });
  }
}

function startLoad<T>(key: string, load: () => Promise<T>, ttl: number): Load {
  const slow = setTimeout(() => console.warn('[dedupe] chargement lent :', key), 12_000);
  const started = run(key, load, { ttl, limit: TIME_LIMIT, message: `[dedupe timeout ${TIME_LIMIT}ms] ${key}` });
  const end = () => {
    clearTimeout(slow);
    const took = Date.now() - started.startedAt;
    if (took > 5_000) console.info(`[dedupe] ${key} : ${took} ms`);
  };
  started.answer.then(end, end);
  return started;
}

function loadBehind<T>(key: string, load: () => Promise<T>): void {
  if (currentLoad(key)) return;
  const message = `[dedupe-bg timeout ${TIME_LIMIT_BEHIND}ms] ${key}`;
  run(key, load, { ttl: 1_000, limit: TIME_LIMIT_BEHIND, message }).tellDifference = true;
}

function run<T>(
  key: string,
  load: () => Promise<T>,
  { ttl, limit, message }: { ttl: number; limit: number; message: string },
): Load {
  const startedAt = Date.now();
  // A write, another user or a newer load may overtake this one: it then answers those who wait for it, no more.
  const isCurrent = () => loads.get(key) === started;
  const answer = withTimeout((async () => load())(), limit, message).then(
    (value) => {
      if (!isCurrent()) return value;
      const at = Date.now();
      if (servedFromDeviceSince(startedAt)) {
        // Whoever asks next gets an answer of the backend, if there is one by then.
        loads.delete(key);
        store(key, value, Math.min(at - SERVED_AGE, values.get(key)?.storedAt ?? at), started.tellDifference);
      } else {
        started.result = { value, at, until: at + ttl };
        store(key, value, at, started.tellDifference);
      }
      return value;
    },
    (error: unknown) => {
      if (isCurrent()) {
        loads.delete(key);
        failed(key, load, error);
      }
      throw error;
    },
  );
  answer.catch(() => {}); // a load in the background has nobody to tell
  const started: Load = { startedAt, answer, tellDifference: false };
  loads.set(key, started);
  return started;
}

function failed<T>(key: string, load: () => Promise<T>, error: unknown): void {
  const stored = valueOf(key);
  if (stored) {
    const age = Math.round((Date.now() - stored.storedAt) / 1000);
    console.warn(`[dedupe] ${key} : échec, valeur d'il y a ${age} s`, error);
    return;
  }
  console.error(`[dedupe] ${key} : échec sans valeur gardée`, error);
  const first = !isFailing(key);
  retryLater(key, () => loadBehind(key, load));
  if (first) announce('data-load-failed', { key });
}

/** The one that runs, or whose answer is still good. */
function currentLoad(key: string): Load | undefined {
  const load = loads.get(key);
  if (load?.result && Date.now() >= load.result.until) {
    loads.delete(key);
    return undefined;
  }
  return load;
}

/**
 * One read shared by everybody who asks for its key: a running load, a recent answer, or the stored value.
 * Rejects when there is neither an answer nor a stored value; `instead` may offer what else would do.
 */
export async function dedupeFetch<T>(
  key: string,
  load: () => Promise<T>,
  ttlMs = 1500,
  instead?: () => T | undefined,
): Promise<T> {
  const ttl = HEAVY_FAMILIES.some((family) => key.startsWith(family)) ? Math.max(ttlMs, HEAVY_TTL) : ttlMs;
  const stored = valueOf(key) as StoredValue<T> | undefined;
  const age = stored ? elapsedSince(stored.storedAt) : Infinity;
  if (stored && age <= SERVED_AGE && pageHidden()) return stored.value;

  let current = currentLoad(key);
  if (current?.result) {
    if (elapsedSince(current.result.at) < ttl) return current.result.value as T;
    current = undefined;
  } else if (current && elapsedSince(current.startedAt) >= STALLED_LOAD) {
    console.warn(`[dedupe] inflight stale ${elapsedSince(current.startedAt)}ms`, key);
    current = undefined;
  }
  if (!current) {
    loads.delete(key);
    if (stored && age < SERVED_AGE) {
      if (age > RENEWED_AGE) loadBehind(key, load);
      return stored.value;
    }
    current = startLoad(key, load, ttl);
  }
  return answerOf(current, () => (stored ? stored.value : instead?.()));
}

/** The answer of a load, or the older value when it fails or lets the user wait. */
function answerOf<T>(load: Load, older: () => T | undefined): Promise<T> {
  return new Promise<T>((resolve, reject) => {
    const serveOlder = () => {
      const value = older();
      if (value === undefined) return false;
      load.tellDifference = true;
      resolve(value);
      return true;
    };
    const { since, first } = silence();
    const waitingSince = first ? Math.min(since, load.startedAt) : load.startedAt;
    const timer = setTimeout(serveOlder, Math.max(0, waitingSince + PATIENCE - Date.now()));
    (load.answer as Promise<T>)
      .then(resolve, (error: unknown) => serveOlder() || reject(error))
      .finally(() => clearTimeout(timer));
  });
}

/** Drops a key, or with a final "*" every key that starts so. */
export function invalidateDedupe(key: string): void {
  if (!key.endsWith('*')) {
    drop(key);
    return;
  }
  const beginning = key.slice(0, -1);
  for (const known of new Set([...loads.keys(), ...values.keys(), ...copiedKeys()])) {
    if (known.startsWith(beginning)) drop(known);
  }
}

let owner: string | null | undefined;

/** The cache belongs to one user, also from one start to the next: anybody else's values are dropped. */
followOwner((userId) => {
  if (owner !== userId) {
    endAllRetries();
    for (const content of [loads, values, fingerprints]) content.clear();
  }
  owner = userId;
  keepCopiesOf(userId);
});

// --- What the window tells

declare global {
  interface Window {
    __dedupeMutationListener?: boolean;
    __dedupeRejectionGuard?: boolean;
  }
}

const changedFamilies = new Set<string>();
let announcement: ReturnType<typeof setTimeout> | undefined;

interface ChangedData {
  table?: string;
}

function afterChange({ table = '*' }: ChangedData): void {
  const families = table === '*' ? ALL_TABLES_PREFIXES : TABLE_CACHE_PREFIXES[table];
  if (!families) return;
  for (const family of families) {
    invalidateDedupe(`${family}*`);
    changedFamilies.add(family);
  }
  clearTimeout(announcement);
  announcement = setTimeout(() => {
    const keys = [...changedFamilies];
    changedFamilies.clear();
    for (const key of keys) announce('data-refreshed', { key, reason: 'mutation' });
  }, ANNOUNCED_TOGETHER);
}

if (page && !page.__dedupeMutationListener) {
  page.__dedupeMutationListener = true;
  page.addEventListener('data-mutated', (event) => {
    afterChange((event as CustomEvent<ChangedData | null>).detail ?? {});
  });
}

if (page && !page.__dedupeRejectionGuard) {
  page.__dedupeRejectionGuard = true;
  page.addEventListener('unhandledrejection', (event) => {
    const message = event.reason instanceof Error ? event.reason.message : '';
    if (!message.startsWith('[dedupe timeout')) return;
    console.warn('[dedupe] timeout silencieux :', message);
    event.preventDefault();
  });
}
