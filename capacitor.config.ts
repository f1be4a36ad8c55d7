/** How Capacitor's command line packs the built app (see README). */
export default {
  appId: 'com.nuvrel.app',
  appName: 'Nuvrel',
  webDir: 'dist',
  // The app itself shows messages that arrive while it is open.
  plugins: { PushNotifications: { presentationOptions: [] } },
};
