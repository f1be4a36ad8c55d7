import { type Query, type QueryResult, safeQuery } from './query';
import { lignesOuEchec, type RowsRequest } from './read-rows';

/** What tells the offline layer how to treat a call. It is taken off before anything is sent. */
export const MARQUE_IMMEDIATE = 'x-ecriture-immediate';
export const MARQUE_ENTIERE = 'x-ecriture-entiere';

/** Of the backend, not sent yet. */
export interface Call {
  setHeader(name: string, value: string): unknown;
}

/** Marks a write as `writeNow` does, for who wants the bare answer. */
export function ecritureImmediate<T extends Call>(appel: T): T {
  appel.setHeader(MARQUE_IMMEDIATE, '1');
  return appel;
}

/** Marks a read as `readNow` and `rowsNow` do, for who wants the bare answer. */
export const lectureImmediate = ecritureImmediate;

/**
 * Marks a change of one row that may wait, and then happens whole or not at all: its filters are asked anew when it is
 * sent. Other changes are merged field by field with what somebody else has written meanwhile.
 */
export function ecritureEntiere<T extends Call>(appel: T): T {
  appel.setHeader(MARQUE_ENTIERE, '1');
  return appel;
}

/**
 * `safeQuery` for a write that must be true now or not at all: a lesson's status, a request with a deadline, a payment.
 * Without network it fails, where other writes are kept on the device and sent later.
 *
 *   await writeNow(backendClient.from('courses').update({ status }).eq('id', id));
 */
export function writeNow<T>(write: Call & Query<T>, timeoutMs?: number): Promise<QueryResult<T>> {
  return safeQuery<T>(ecritureImmediate(write), timeoutMs);
}

/**
 * `safeQuery` for a read on which such a write depends: what the device has kept of an earlier answer won't do. Without
 * network it fails.
 */
export const readNow = writeNow;

/** `lignesOuEchec` for such a read. */
export function rowsNow<T>(read: Call & RowsRequest<T>): Promise<T[]> {
  return lignesOuEchec<T>(lectureImmediate(read));
}
