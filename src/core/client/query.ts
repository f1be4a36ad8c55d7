import type { Selected } from './database-parts';
import { backendFailure, type Failure, type FailureCode, failureOf } from './failure';

/** What a service learns from one query of the backend. */
export type QueryResult<T = unknown> = { success: true; data: T } | Failure;

/** What a service answers that only had to do something. `Own` are reasons of its own to refuse. */
export type Result<Own extends string = never> = { success: true } | Failure<FailureCode | Own>;

export function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Settles like the value, or fails after the limit. The work itself goes on. */
export function withTimeout<T>(value: PromiseLike<T> | T, ms: number, words = `no answer in ${ms} ms`): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new DOMException(words, 'TimeoutError')), ms);
    void Promise.resolve(value)
      .then(resolve, reject)
      .finally(() => clearTimeout(timer));
  });
}

interface Reply<T> {
  data: T;
  error: { message: string; code?: string } | null;
  status: number;
}

export type Query<T> = PromiseLike<Reply<T>> & Selected<T>;

/** Waits for a query of the backend client and never fails itself. */
export async function safeQuery<T>(query: Query<T>, timeoutMs = 15_000): Promise<QueryResult<T>> {
  try {
    const { data, error, status } = await withTimeout(query, timeoutMs);
    return error ? backendFailure({ error, status }) : { success: true, data };
  } catch (failure) {
    return failureOf(failure);
  }
}

export function withoutKeys<T extends object>(object: T, keys: readonly string[]): Partial<T> {
  return Object.fromEntries(Object.entries(object).filter(([key]) => !keys.includes(key))) as Partial<T>;
}

/** A random identifier, also where the page is not served securely and the platform's generator is missing. */
export function newUuid(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return [hex.slice(0, 8), hex.slice(8, 12), hex.slice(12, 16), hex.slice(16, 20), hex.slice(20)].join('-');
}
