/** Tells the offline layer that a call is for the backend alone. It is taken off before anything is sent. */
export const MARQUE_IMMEDIATE = 'x-ecriture-immediate';

/**
 * Marks a write that must be true now or not at all: a lesson's status, a request with a deadline, a payment.
 * Without network it fails, where other writes are kept on the device and sent later.
 *
 *   await safeQuery(ecritureImmediate(backendClient.from('courses').update({ status }).eq('id', id)));
 */
export function ecritureImmediate<T extends { setHeader(name: string, value: string): unknown }>(appel: T): T {
  appel.setHeader(MARQUE_IMMEDIATE, '1');
  return appel;
}

/**
 * Marks a read on which such a write depends: what the device has kept of an earlier answer won't do. Without network
 * it fails.
 */
export const lectureImmediate = ecritureImmediate;
