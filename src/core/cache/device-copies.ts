/** What the shared cache keeps on the device, so that the next start shows something at once. */
import { version } from '../../../package.json';
import { COPIES, forget, forgetCopies, keep, keptKeys, readKept } from '../device-storage';
import { parseJson } from '../offline/pending-changes';

export interface StoredValue<T = unknown> {
  value: T;
  storedAt: number;
}

export const MAX_AGE = 14 * 86_400_000;

const OWNER = '__dedupe_owner';
const VALUE = `${COPIES}:`;
const TIME = `${COPIES}-time:`;
const LARGEST_COPY = 500_000;
/** Local storage also holds the session, which must always find room. */
const ALL_COPIES = 2_000_000;

/** The size of each copy, the oldest first. */
const sizes = new Map<string, number>();
/** Something has changed since: until they are written again, they wait for the next start. */
const outdated = new Set<string>();
let owner: string | null | undefined;

const timeOf = (key: string) => Number(readKept(TIME + key));

const found = keptKeys(VALUE).map((name) => {
  const key = name.slice(VALUE.length);
  // The values themselves are read when somebody asks for them.
  return { key, size: readKept(name)?.length ?? 0, storedAt: timeOf(key) };
});
for (const { key, size, storedAt } of found.sort((a, b) => a.storedAt - b.storedAt)) {
  if (Date.now() - storedAt <= MAX_AGE) sizes.set(key, size);
  else dropCopy(key);
}

/** Another tab may have changed the user: its copies are not ours, nor ours its. */
const areOurs = () => readKept(OWNER) === owner;

export function copiedKeys(): Iterable<string> {
  return sizes.keys();
}

export function readCopy(key: string): StoredValue | undefined {
  if (!sizes.has(key) || outdated.has(key) || !areOurs()) return undefined;
  const value = parseJson(readKept(VALUE + key));
  return value === undefined ? undefined : { value, storedAt: timeOf(key) };
}

/**
 * A change has made a copy old. The phone may end the app before the new value is there: the next start then has the old
 * one, for want of an answer.
 */
export function outdateCopy(key: string, age: number): void {
  if (!sizes.has(key) || outdated.has(key) || !areOurs()) return;
  outdated.add(key);
  keep(TIME + key, Date.now() - age);
}

export function dropCopy(key: string): void {
  outdated.delete(key);
  sizes.delete(key);
  forget(VALUE + key);
  forget(TIME + key);
}

/** Keeps a value, given as JSON text; the oldest ones make room. */
export function writeCopy(key: string, text: string, storedAt: number): void {
  if (text.length > LARGEST_COPY || !areOurs()) return;
  outdated.delete(key);
  sizes.delete(key);
  sizes.set(key, text.length);
  let total = [...sizes.values()].reduce((sum, size) => sum + size, 0);
  for (const [oldest, size] of sizes) {
    if (total <= ALL_COPIES) break;
    dropCopy(oldest);
    total -= size;
  }
  if (keep(VALUE + key, text)) keep(TIME + key, storedAt); // without room the value stays in memory
}

/** Drops the copies of anybody else, and those of another version of the app: its records may have other fields. */
export function keepCopiesOf(userId: string | null): void {
  owner = userId && `${userId} ${version}`;
  if (areOurs()) return;
  forgetCopies();
  sizes.clear();
  outdated.clear();
  if (owner) keep(OWNER, owner);
  else forget(OWNER);
}
