import { forget, keepAtAnyRate, keptKeys, readKeptRecord } from './device-storage';
import { storedUserId } from './stored-sign-in';

/**
 * What somebody has begun and not sent: it stays on the device until it is sent or given up, like a write that waits.
 * Each stands under its writer's id, whom alone it is shown to, also after another sign-in.
 */
const PREFIX = 'nuvrel:draft:';
/** Where the device has no room, it lives as long as the app. */
const unsaved = new Map<string, unknown>();

export const draftKey = (name: string, userId = storedUserId()) => `${PREFIX}${userId ?? ''}:${name}`;

export function readDraft<T>(key: string): T | undefined {
  return (unsaved.get(key) ?? readKeptRecord(key) ?? undefined) as T | undefined;
}

export function keepDraft(key: string, value: object): void {
  if (keepAtAnyRate(key, value)) unsaved.delete(key);
  else unsaved.set(key, value);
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
