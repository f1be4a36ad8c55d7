import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { openTestPage } from '../../../testing/test-page';

const calls: string[] = [];
let tokens = 0;

/** The native side of a phone with push messages. */
function nativeSide() {
  const listeners: Record<string, (event: object) => void> = {};
  const methods = ['checkPermissions', 'register', 'unregister', 'removeAllListeners'];
  return {
    isNativePlatform: () => true,
    PluginHeaders: [
      {
        name: 'PushNotifications',
        methods: [...methods.map((name) => ({ name, rtype: 'promise' })), { name: 'addListener' }],
      },
    ],
    async nativePromise(_plugin: string, method: string) {
      if (method !== 'checkPermissions') calls.push(method);
      if (method === 'register') listeners.registration?.({ value: `token-${(tokens += 1)}` });
      return { receive: 'granted' };
    },
    nativeCallback(_plugin: string, _method: string, { eventName }: { eventName: string }, hear: () => void) {
      listeners[eventName] = hear;
      return 'listener';
    },
  };
}

let device: Awaited<ReturnType<typeof openTestPage>>;
beforeAll(async () => {
  vi.stubEnv('MODE', 'production');
  vi.stubEnv('VITE_PUSH_ENABLED', 'true');
  device = await openTestPage();
  const Capacitor = nativeSide();
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('Capacitor', Capacitor);
  Object.assign(window, { Capacitor });
});
afterAll(() => device.backend.close());

it('gives the push token back when its user left without network', async () => {
  const { pontNatif } = await import('../../phone/pont-natif');
  const { retirerAppareil } = await import('./device-alerts');
  const { rendreJeton, retenirJeton } = await import('./push-token');
  const signIn = async () => {
    await device.signIn('adulte@nuvrel.test');
    const token = (await pontNatif.jetonNotifications())!;
    retenirJeton(token);
    return token;
  };

  expect(await signIn()).toBe('token-1');
  await retirerAppareil();
  await rendreJeton();
  expect(await signIn()).toBe('token-1'); // the backend knew: the phone keeps its token

  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  await retirerAppareil();
  device.reconnect();
  await rendreJeton();
  expect(calls).toEqual(['register', 'unregister', 'removeAllListeners']);
  expect(await signIn()).toBe('token-2');
});
