/*
 * Wraps a fetch function: a call is reduced to its address, merged headers, text body and user,
 * then goes straight on or is handed to `read` or `write` as one object. These reach the network
 * through the `send` they are given.
 */
import { userIdOfToken } from '../client/access-token';
import type { Fetch } from '../client/timed-request';
import { MARQUE_ENTIERE, MARQUE_IMMEDIATE } from '../client/write-now';
import { read } from './offline-reads';
import { noteSilence } from './offline-status';
import { isIdbSupported } from './offline-store';
import { write } from './offline-writes';
import { isRead, parseRestTarget, passesThrough } from './rest-target';

/**
 * Lets the app go on without network: reads are answered from the device's copies, writes are kept and sent later.
 * Only a signed-in user's tables and functions; everything else passes.
 */
export function withOfflineLayer(next: Fetch): Fetch {
  return (input, init = {}) => {
    const request = input instanceof Request ? input : null;
    const address = request?.url ?? String(input);
    const headers = new Headers(request?.headers);
    // Headers in `init` win over those of the same name in a Request; its others stay.
    new Headers(init.headers).forEach((value, name) => headers.set(name, value));
    const [immediate, whole] = [headers.has(MARQUE_IMMEDIATE), headers.has(MARQUE_ENTIERE)];
    // Dropped before any branch, so that requests which merely pass leave without them too.
    for (const mark of [MARQUE_IMMEDIATE, MARQUE_ENTIERE]) headers.delete(mark);

    const target = parseRestTarget(address);
    const userId = userIdOfToken(headers.get('authorization'));
    const body = init.body ?? null;
    const isText = body === null || typeof body === 'string';
    const pass = () => next(input, { ...init, headers });
    if (!target || !userId || !isText || !isIdbSupported()) return pass();

    const method = (init.method ?? request?.method ?? 'GET').toUpperCase();
    const reading = isRead(target, method);
    if (!reading && passesThrough(target)) return pass();

    // `change` is spread last: a write can replace body, signal and headers, and `to` the address.
    const send = (change?: RequestInit, to?: string) =>
      noteSilence(() => next(to ?? input, { ...init, headers, ...change }));
    // Gets no copy, yet still counts towards the silence that other reads measure.
    if (reading && immediate) return send();
    const signal = init.signal ?? null;
    const asked = { target, method, headers, body, userId, immediate, whole, signal, send };
    return reading ? read(asked) : write(asked);
  };
}
