/** What a service learns from one query of the backend. */
export type QueryResult<T = unknown> = { success: true; data: T } | { success: false; error: string };

/** What a service answers that only had to do something. */
export type Result = { success: true } | { success: false; error: string };

const TEXTE_DELAI = 'Délai dépassé. Réessayez ou rechargez la page.';

export function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Settles like the value, or fails after the limit. The work itself goes on. */
export function withTimeout<T>(value: PromiseLike<T> | T, ms: number, label: string): Promise<T> {
  return new Promise((resolve, reject) => {
    setTimeout(() => reject(new Error(`[timeout ${ms}ms] ${label}`)), ms);
    Promise.resolve(value).then(resolve, reject);
  });
}

/** Waits for a query of the backend client and never fails itself. */
export async function safeQuery<T>(
  query: PromiseLike<{ data: T; error: { message: string } | null }>,
  { label, timeoutMs = 15_000 }: { label: string; timeoutMs?: number },
): Promise<QueryResult<T>> {
  try {
    const { data, error } = await withTimeout(query, timeoutMs, label);
    return error ? { success: false, error: error.message } : { success: true, data };
  } catch (failure) {
    console.warn(`[${label}] timeout/error:`, failure instanceof Error ? failure.message : failure);
    return { success: false, error: TEXTE_DELAI };
  }
}

/** True when the backend's table is older than the query: the same call is then repeated without the column. */
export function isMissingColumnError(error: { code?: string; message?: string } | null | undefined): boolean {
  if (!error) return false;
  if (error.code === '42703' || error.code === 'PGRST204') return true;
  return /column.*does not exist|could not find the '?[a-z_]+'? column/i.test(error.message ?? '');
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
