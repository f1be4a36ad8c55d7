/*
 * Puts the Capacitor plugins behind the interfaces of `phone.ts`, so that the rest of the app
 * needs to know none of them. A facility whose plugin is absent from the package is null, and
 * callers skip it. The objects keep no state of their own: permissions and listeners live in the
 * plugins.
 */
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { LocalNotifications } from '@capacitor/local-notifications';
import { PushNotifications } from '@capacitor/push-notifications';
import { PUSH_ENABLED } from '../settings';
import type { MessagesPush, NotificationsLocales, Telephone, ToucheRetour, Visionneuse } from './phone';

export function telephoneNatif(): Telephone {
  return {
    notifications: Capacitor.isPluginAvailable('LocalNotifications') ? notifications : null,
    push: PUSH_ENABLED && Capacitor.isPluginAvailable('PushNotifications') ? push : null,
    retour: Capacitor.isPluginAvailable('App') ? retour : null,
    visionneuse: Capacitor.isPluginAvailable('FileViewer') ? visionneuse : null,
  };
}

const retour: ToucheRetour = {
  // When `revenir` finds no step to take, the app is minimized, not closed, so its page stays as
  // it was.
  surTouche: (revenir) => void App.addListener('backButton', () => revenir() || void App.minimizeApp()),
};

const visionneuse: Visionneuse = {
  // Loaded at the first file only, since loading that module already clears the folder of files
  // opened earlier.
  ouvrir: async (fichier) => (await import('./native-files')).voir(fichier),
};

const notifications: NotificationsLocales = {
  async autorisees() {
    // The user is asked only if the permission isn't there yet; the same goes for push messages
    // below.
    if ((await LocalNotifications.checkPermissions()).display === 'granted') return true;
    return (await LocalNotifications.requestPermissions()).display === 'granted';
  },
  async programmer(notification) {
    await LocalNotifications.schedule({ notifications: [{ ...notification, isExactNotification: false }] });
  },
  surAppui(entendre) {
    void LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) =>
      entendre(notification.extra),
    );
  },
  effacer: () => LocalNotifications.removeAllDeliveredNotifications(),
};

const push: MessagesPush = {
  async autorises() {
    if ((await PushNotifications.checkPermissions()).receive === 'granted') return true;
    return (await PushNotifications.requestPermissions()).receive === 'granted';
  },
  enregistrer: () => PushNotifications.register(),
  async annuler() {
    await PushNotifications.unregister();
    // This drops the listeners for tokens, errors, messages and taps as well, so whoever registers
    // again must first add them anew.
    await PushNotifications.removeAllListeners();
  },
  surJeton: (entendre) => void PushNotifications.addListener('registration', ({ value }) => entendre(value)),
  surErreur: (entendre) => void PushNotifications.addListener('registrationError', entendre),
  surMessage: (entendre) => void PushNotifications.addListener('pushNotificationReceived', entendre),
  surAppui: (entendre) =>
    void PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      entendre(notification.data),
    ),
};
