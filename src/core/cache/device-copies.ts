/** What the shared cache keeps on the device, so that the next start shows something at once. */
import { COPIES_PREFIX as PREFIX, forget, keep, keptKeys, readKept, readKeptRecord } from '../client/device-storage';

export interface StoredValue<T = unknown> {
  value: T;
  storedAt: number;
}

export const MAX_AGE = 14 * 86_400_000;

const OWNER = '__dedupe_owner';
const LARGEST_COPY = 500_000;
/** Local storage also holds the session, which must always find room. */
const ALL_COPIES = 2_000_000;

/** The size of each copy, the oldest first. */
const sizes = new Map<string, number>();
/** Something has changed since: until they are written again, they wait for the next start. */
const outdated = new Set<string>();
let owner: string | null | undefined;

const found = keptKeys(PREFIX).map((key) => {
  const text = readKept(key) ?? '';
  // The values themselves are read when somebody asks for them.
  return { key, size: text.length, storedAt: Number(/"storedAt":(\d+)\}$/.exec(text)?.[1] ?? 0) };
});
for (const { key, size, storedAt } of found.sort((a, b) => a.storedAt - b.storedAt)) {
  if (Date.now() - storedAt > MAX_AGE) forget(key);
  else sizes.set(key.slice(PREFIX.length), size);
}

/** Another tab may have changed the user: its copies are not ours, nor ours its. */
const areOurs = () => readKept(OWNER) === owner;

export function copiedKeys(): Iterable<string> {
  return sizes.keys();
}

export function readCopy(key: string): StoredValue | undefined {
  if (!sizes.has(key) || outdated.has(key) || !areOurs()) return undefined;
  const read = readKeptRecord(PREFIX + key) as StoredValue | null;
  return read && 'value' in read && typeof read.storedAt === 'number' ? read : undefined;
}

/**
 * A change has made a copy old. The phone may end the app before the new value is there: the next start then has the old
 * one, for want of an answer.
 */
export function outdateCopy(key: string, age: number): void {
  if (!sizes.has(key) || outdated.has(key) || !areOurs()) return;
  outdated.add(key);
  const copy = readKept(PREFIX + key);
  if (copy) keep(PREFIX + key, copy.replace(/\d+\}$/, `${Date.now() - age}}`));
}

export function dropCopy(key: string): void {
  outdated.delete(key);
  sizes.delete(key);
  forget(PREFIX + key);
}

/** Keeps a value, given as JSON text; the oldest ones make room. */
export function writeCopy(key: string, text: string, storedAt: number): void {
  const copy = `{"value":${text},"storedAt":${storedAt}}`;
  if (copy.length > LARGEST_COPY || !areOurs()) return;
  outdated.delete(key);
  sizes.delete(key);
  sizes.set(key, copy.length);
  let total = [...sizes.values()].reduce((sum, size) => sum + size, 0);
  for (const [oldest, size] of sizes) {
    if (total <= ALL_COPIES) break;
    dropCopy(oldest);
    total -= size;
  }
  keep(PREFIX + key, copy); // without room the value stays in memory
}

/** Drops the copies of anybody else. */
export function keepCopiesOf(userId: string | null): void {
  owner = userId;
  if (areOurs()) return;
  for (const key of keptKeys(PREFIX)) forget(key);
  sizes.clear();
  outdated.clear();
  if (userId) keep(OWNER, userId);
  else forget(OWNER);
}
