/*
 * Checks how a device stops getting messages for a user who has left, on a phone and then in a
 * browser. The phone is an object in the shape of Capacitor's native bridge, which logs the calls
 * that change its registration and numbers its tokens. The tests share that log, the counter and
 * the stubbed globals, so their order matters.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { openTestPage } from '../../../testing/test-page';

const calls: string[] = [];
/**
 * Goes up with each registration: a repeated `token-1` proves that the phone didn't register
 * again.
 */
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
      // The token arrives by the listener, not by the promise. If none was added before
      // `register`, the event is lost, though the counter has moved on.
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
// The tests import the modules they check only in their bodies, after this setup has put the
// environment and the bridge in place.
beforeAll(async () => {
  vi.stubEnv('MODE', 'production');
  vi.stubEnv('VITE_PUSH_ENABLED', 'true');
  vi.stubEnv('VITE_WEB_PUSH_KEY', 'key');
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
  const { rendreAppareil, retenirJeton } = await import('./push-token');
  const signIn = async () => {
    await device.signIn('adulte@nuvrel.test');
    const token = (await pontNatif.jetonNotifications())!;
    retenirJeton(token);
    return token;
  };

  expect(await signIn()).toBe('token-1');
  await retirerAppareil();
  // The withdrawal succeeded and forgot the kept token, so this call returns before it would
  // unregister the phone.
  await rendreAppareil();
  expect(await signIn()).toBe('token-1'); // the backend knew: the phone keeps its token

  // Now the withdrawal gets an error and the token stays kept, which is what makes the later
  // `rendreAppareil` unregister.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  await retirerAppareil();
  device.reconnect();
  await rendreAppareil();
  expect(calls).toEqual(['register', 'unregister', 'removeAllListeners']);
  expect(await signIn()).toBe('token-2');
});

it('ends a browser’s messages for whoever was signed in, and closes those that it shows', async () => {
  const [close, unsubscribe] = [vi.fn(), vi.fn()];
  const getRegistration = async () => ({
    getNotifications: async () => [{ close }],
    pushManager: { getSubscription: async () => ({ unsubscribe }) },
  });
  vi.stubGlobal('navigator', { serviceWorker: { getRegistration } });
  const { rendreAppareil } = await import('./push-token');
  // This promise fulfils even when a part of the work fails, so only the call counts below can
  // show a failure.
  await rendreAppareil();
  expect([close, unsubscribe].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});
