/** How Capacitor's command line packs the built app (see GOING-LIVE.md). */
export default {
  appId: 'com.nuvrel.app',
  appName: 'Nuvrel',
  webDir: 'dist',
  // The version as in vite.config.ts. An older web view gets this page; so would a newer one that can't load the app's.
  android: { minWebViewVersion: 111 },
  server: { errorPath: 'web-view.html' },
  // No `allowNavigation`: the staff site, the classroom and the package open in the phone's browser, where they
  // can't reach the phone's facilities, and the app stays as it was.
  plugins: {
    // The app itself shows messages that arrive while it is open.
    PushNotifications: { presentationOptions: [] },
    LocalNotifications: { smallIcon: 'ic_notice' },
    // The app is light on dark phones too, and so is what stands behind clock and battery. With the hint, of what
    // index.html says anyway, nothing moves at the start.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
  },
};
