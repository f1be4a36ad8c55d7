/*
 * Wraps the browser's push interface: what it supports, what the user permitted, and whether this
 * browser is subscribed. Enabling asks for permission, registers the worker, subscribes and then
 * stores the subscription for the user; disabling goes back over the last two steps. Both report
 * failures as a result and not as an exception.
 */
import { backendClient } from '../../core/backend-client';
import { refusal } from '../../core/client/failure';
import { safeQuery, type Result } from '../../core/client/query';
import { PUSH_WORKER, WEB_PUSH_KEY } from '../../settings';

export function isPushSupported(): boolean {
  return 'serviceWorker' in navigator && 'PushManager' in window && 'Notification' in window;
}

export function pushPermission(): NotificationPermission | 'unsupported' {
  // Support comes first because reading `Notification` where the browser lacks it would throw.
  return isPushSupported() ? Notification.permission : 'unsupported';
}

async function subscription(): Promise<PushSubscription | null> {
  const worker = isPushSupported() && (await navigator.serviceWorker.getRegistration(PUSH_WORKER));
  // Null covers three cases: no support, no registered worker, and a worker without a
  // subscription.
  return worker ? worker.pushManager.getSubscription() : null;
}

export function isPushSubscribed(): Promise<boolean> {
  return subscription().then(Boolean, () => false);
}

/** Has this browser told of the user's notices, also while the app is closed. */
export async function enablePush(userId: string): Promise<Result> {
  if (!isPushSupported()) return refusal('Les notifications ne sont pas supportées par ce navigateur');
  if (!WEB_PUSH_KEY) return refusal("Clé VAPID manquante. Demande à l'admin de configurer VITE_WEB_PUSH_KEY.");
  // Closing the prompt without an answer leaves 'default', which is turned down here just like
  // 'denied'.
  if ((await Notification.requestPermission()) !== 'granted') return refusal('');
  try {
    await navigator.serviceWorker.register(PUSH_WORKER);
    // Subscribing needs an active worker, and registration can resolve while it is still
    // installing.
    const worker = await navigator.serviceWorker.ready;
    const made = await worker.pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: WEB_PUSH_KEY });
    // `toJSON` gives the keys as text, ready to be stored; the subscription object itself hands
    // them out as binary buffers.
    const { endpoint, keys } = made.toJSON();
    const kept = await safeQuery(
      backendClient.from('push_subscriptions').upsert({ endpoint: endpoint!, user_id: userId, keys }),
    );
    if (!kept.success) await made.unsubscribe(); // nobody would send it anything
    return kept;
  } catch (failure) {
    return refusal(failure instanceof Error ? failure.message : '');
  }
}

export async function disablePush(): Promise<Result> {
  try {
    // With no subscription there is nothing to undo, and the call succeeds.
    const made = await subscription();
    if (made) {
      await safeQuery(backendClient.from('push_subscriptions').delete().eq('endpoint', made.endpoint));
      await made.unsubscribe();
    }
    return { success: true };
  } catch (failure) {
    return refusal((failure instanceof Error && failure.message) || 'Erreur désabonnement');
  }
}

export function isIosDevice(): boolean {
  return /iphone|ipad|ipod/i.test(navigator.userAgent);
}

/** Opened from the home screen: only then an iPhone takes messages. */
export function isStandaloneDisplay(): boolean {
  // `standalone` is Safari's own property, absent from TypeScript's `Navigator`, hence the cast.
  const { standalone } = navigator as { standalone?: boolean };
  return matchMedia('(display-mode: standalone)').matches || standalone === true;
}
