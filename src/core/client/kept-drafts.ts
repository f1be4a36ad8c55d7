import { forget, keepAtAnyRate, keptKeys, readKeptRecord } from '../device-storage';
import { isJsonObject, jsonObject } from './json-object';
import { storedUserId } from './stored-sign-in';

/**
 * What somebody has begun and not sent: it stays on the device until it is sent or given up, like a write that waits.
 * Each stands under its writer's id, whom alone it is shown to, also after another sign-in.
 */
const PREFIX = 'nuvrel:draft:';
/** Where the device has no room, it lives as long as the app. */
const unsaved = new Map<string, unknown>();

export const draftKey = (name: string, userId = storedUserId()) => `${PREFIX}${userId ?? ''}:${name}`;

/** An earlier version of the app may have kept it: it then lacks what its form has more today. */
export function readDraft<T extends object>(key: string): Partial<T> | null {
  return jsonObject(unsaved.get(key) ?? readKeptRecord(key)) as Partial<T> | null;
}

/** What was kept of a record, filled up from a whole one, in its parts, too. */
export function filledUp<T extends object>(whole: T, kept: Partial<T> | null): T {
  const parts = Object.entries(whole).flatMap(([name, part]: [string, unknown]) => {
    const keptPart: unknown = kept?.[name as keyof T];
    return isJsonObject(part) && isJsonObject(keptPart) ? [[name, filledUp(part, keptPart)]] : [];
  });
  return { ...whole, ...kept, ...Object.fromEntries(parts) };
}

/** False where the device has no room for it. */
export function keepDraft(key: string, value: object): boolean {
  const kept = keepAtAnyRate(key, value);
  if (kept) unsaved.delete(key);
  else unsaved.set(key, value);
  return kept;
}

export function forgetDraft(key: string): void {
  unsaved.delete(key);
  forget(key);
}

/** The keys of the present user's drafts whose name begins so. */
export function draftKeys(name: string): string[] {
  const begin = draftKey(name);
  return [...new Set([...unsaved.keys(), ...keptKeys(begin)])].filter((key) => key.startsWith(begin));
}
