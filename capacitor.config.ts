/** How Capacitor's command line packs the built app (see README). */
export default {
  appId: 'com.nuvrel.app',
  appName: 'Nuvrel',
  webDir: 'dist',
  // No `server.allowNavigation`: the staff site, the classroom and the package open in the phone's browser, where they
  // can't reach the phone's facilities, and the app stays as it was.
  // The app itself shows messages that arrive while it is open.
  plugins: { PushNotifications: { presentationOptions: [] } },
};
