import 'fake-indexeddb/auto';
import { vi } from 'vitest';
import { openTestDevice, type TestDevice } from './test-device';

interface TestPage extends TestDevice {
  /** The backend answers the calls that match with a failure, until the next sign-in; the device has no copies. */
  breakDown: (match: string) => Promise<unknown>;
  /** It does as these calls ask, but their answers get lost: so many times, or until the next sign-in. */
  loseAnswers: (match: string, times?: number) => Promise<unknown>;
  /** From now on there is no network, until `reconnect`. */
  cut: () => void;
  /** It does as the next such call asks; then the network is gone, and nobody can look, until `reconnect`. */
  cutAfter: (method: string, path?: string) => void;
}

const gone = () => Promise.reject(new TypeError('Failed to fetch'));

/** The same with a visible page, whose shared cache each sign-in empties. */
export async function openTestPage(): Promise<TestPage> {
  const device = await openTestDevice();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal(
    'document',
    Object.assign(new EventTarget(), { visibilityState: 'visible', documentElement: { lang: 'fr' } }),
  );
  vi.stubGlobal('navigator', { onLine: true });
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const { clearOfflineDataCache } = await import('../src/core/offline/response-cache');
  const { setDedupeOwner } = await import('../src/core/cache/owner');
  const faults = (method: string, body?: object) =>
    device.backend.handle(new Request('http://127.0.0.1/local/faults', { method, body: JSON.stringify(body) }));
  return {
    ...device,
    breakDown: async (match) => {
      await clearOfflineDataCache();
      return faults('PUT', { match, times: 1000, status: 500 });
    },
    loseAnswers: (match, times = 1000) => faults('PUT', { match, times, drop: 'after' }),
    cut: () => {
      vi.stubGlobal('navigator', { onLine: false });
      vi.stubGlobal('fetch', gone);
    },
    reconnect: () => {
      vi.stubGlobal('navigator', { onLine: true });
      device.reconnect();
    },
    cutAfter: (method, path = '') => {
      const network = globalThis.fetch;
      vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
        const answer = await network(...call);
        if (call[1]?.method !== method || !String(call[0]).includes(path)) return answer;
        vi.stubGlobal('fetch', gone);
        return gone();
      });
    },
    signIn: async (email) => {
      await faults('DELETE');
      const id = await device.signIn(email);
      setDedupeOwner(null);
      setDedupeOwner(id);
      return id;
    },
  };
}
