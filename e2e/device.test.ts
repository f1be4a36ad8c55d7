import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { bar, PASSWORD, phones, signIn } from './phone';

const phone = phones();

interface Notice {
  title: string;
  body: string;
  extra: { lien: string };
}

interface NativeWindow extends Window {
  /** What stands in the phone's list of notices. */
  shown: Notice[];
  tap(lien: string): void;
  back(): void;
  /** How often the phone's home was shown in place of the app. */
  left: number;
}

/** The native side of the phone. A notice that was tapped before the app listens waits for it. */
function nativeSide(tapped: string | null): void {
  const phone = window as unknown as NativeWindow;
  phone.shown = [];
  phone.left = 0;
  const methods = ['checkPermissions', 'requestPermissions', 'schedule'].map((name) => ({ name, rtype: 'promise' }));
  Object.assign(window, {
    androidBridge: {},
    Capacitor: {
      isNativePlatform: () => true,
      PluginHeaders: [
        { name: 'LocalNotifications', methods: [...methods, { name: 'addListener' }] },
        { name: 'App', methods: [{ name: 'minimizeApp', rtype: 'promise' }, { name: 'addListener' }] },
      ],
      async nativePromise(_plugin: string, method: string, options: { notifications: Notice[] }) {
        if (method === 'minimizeApp') phone.left += 1;
        if (method === 'schedule') phone.shown.push(...options.notifications);
        return { display: 'granted' };
      },
      nativeCallback(plugin: string, _method: string, _options: unknown, hear: (event: object) => void) {
        if (plugin === 'App') {
          phone.back = () => hear({ canGoBack: false });
          return 'back';
        }
        phone.tap = (lien) => hear({ notification: { extra: { lien } } });
        if (tapped) phone.tap(tapped);
        return 'listener';
      },
    },
  });
}

/** The notices shown so far, once there are so many. The network keeps returning: the app then asks what is new. */
async function shown(page: Page, count: number): Promise<Notice[]> {
  const enough = (wanted: number) => {
    window.dispatchEvent(new Event('online'));
    return (window as unknown as NativeWindow).shown.length >= wanted;
  };
  await page.waitForFunction(enough, count, { polling: 200 });
  return page.evaluate(() => (window as unknown as NativeWindow).shown);
}

/** Writes notices to somebody, as the site does. */
async function notify(account: string, ...titles: string[]): Promise<void> {
  const post = async (path: string, body: object, headers = {}) => {
    const json = { 'content-type': 'application/json', ...headers };
    const response = await fetch(inject('address') + path, {
      method: 'POST',
      headers: json,
      body: JSON.stringify(body),
    });
    return (await response.json()) as { access_token: string; user: { id: string } };
  };
  const login = { email: `${account}@nuvrel.test`, password: PASSWORD };
  const { access_token, user } = await post('/auth/v1/token?grant_type=password', login);
  for (const title of titles) {
    const payload = { category: 'homework', title, body: 'Page 12', link: '/my-planning' };
    await post('/api/notify/create', { userIds: [user.id], payload }, { authorization: `Bearer ${access_token}` });
  }
}

it('tells the phone once of what is new, and follows a tap', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await signIn(page, 'adulte');
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith('appli_alertes_vues_')));
  expect(await shown(page, 0)).toEqual([]); // what was there before is no news

  await notify('adulte', 'Nouveau devoir');
  await shown(page, 1);
  await page.context().setOffline(true); // four arrive while the phone is away
  await notify('adulte', 'Un', 'Deux', 'Trois', 'Quatre');
  await page.context().setOffline(false);
  expect(await shown(page, 2)).toMatchObject([
    { title: 'New homework', body: 'Page 12', extra: { lien: '/my-planning' } },
    { title: 'Nuvrel', body: '4 updates on your account', extra: { lien: '/my-notifications' } },
  ]);

  await page.evaluate(() => (window as unknown as NativeWindow).tap('/my-notifications'));
  await page.getByRole('heading', { name: 'Notifications' }).waitFor();

  // Tapped while the app was closed.
  const opened = await page.context().newPage();
  await page.close();
  await opened.addInitScript(nativeSide, '/fr/my-planning');
  await opened.goto('/');
  await opened.getByRole('button', { name: 'Next week' }).waitFor();
  expect(await bar(opened).locator('[aria-current]').textContent()).toContain('Schedule');
});

it('goes one step back with the phone’s key, and leaves only from the home and the sign-in, as it was', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  const back = () => page.evaluate(() => (window as unknown as NativeWindow).back());
  const left = () => page.evaluate(() => (window as unknown as NativeWindow).left);
  await page.locator('input[type=email]').fill('eleve@nuvrel.test');
  await back();
  await expect.poll(left).toBe(1);
  expect(await page.locator('input[type=email]').inputValue()).toBe('eleve@nuvrel.test');

  await signIn(page, 'eleve');
  await page.getByRole('link', { name: 'Mes sessions' }).click();
  await page.getByRole('button', { name: 'Détail' }).first().click();
  const sheet = page.getByRole('dialog');
  await sheet.waitFor();
  await back();
  await sheet.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Retour', exact: true }).waitFor();
  await back();
  await page.getByRole('link', { name: 'Mes sessions' }).waitFor();
  expect(await left()).toBe(1);
  await back();
  await expect.poll(left).toBe(2);
});
