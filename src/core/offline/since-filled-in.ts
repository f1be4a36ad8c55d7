import { type Failure, refusal } from '../client/failure';
import { mergeFields, sameValue } from './merge';
import type { Row } from './pending-changes';

/** Nothing was sent: somebody else has changed what the form was filled in for. */
export interface Overtaken<T> extends Failure<'changed'> {
  /** What is true now: `useEnvoi` hands it to the form, which goes on from there. */
  now: T;
}

export const overtaken = <T>(now: T): Overtaken<T> => ({ ...refusal('changed', 'changed'), now });

/**
 * Before a form is sent, though not before its own earlier try was looked for: whether what it was filled in for is still
 * so. Null when it is. `now` was read with `readNow`, or a copy on the device would be compared.
 *
 *   const autre = sinceFilledIn(demande.currentSlots, await lireCreneaux(sessionId));
 *   if (autre) return autre;
 */
export function sinceFilledIn<T>(filledInFor: NoInfer<T>, now: T, same = sameValue): Overtaken<T> | null {
  return same(filledInFor, now) ? null : overtaken(now);
}

/**
 * The same for a text that is written for long, field by field: what only one side has changed holds. Where both have
 * changed the same field, the writer chooses (`clash`); `merged` then has the writer's. `changes`: what is to be written.
 */
export function mergedSince<T extends object>(
  filledInFor: T,
  typed: T,
  now: T,
): { merged: T; changes: Partial<T>; clash: boolean } {
  const [was, mine, theirs] = [filledInFor, typed, now] as unknown as [Row, Row, Row];
  const changed = Object.fromEntries(Object.entries(mine).filter(([field, value]) => !sameValue(value, was[field])));
  const { apply, conflicts } = mergeFields(changed, theirs, was);
  return { merged: { ...now, ...changed }, changes: apply as Partial<T>, clash: conflicts.length > 0 };
}
