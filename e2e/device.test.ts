/*
 * Runs the app in a browser page against an imitated native side of a phone, and checks notices,
 * the key for going back and the files given to a viewer. nativeSide notes on the window what the
 * app asks of the phone, and shown and viewed read it back once enough has come. Its script must
 * be in place before the app starts, so the tests add it and load the page again before they sign
 * in. ask and notify write to the server from outside the page. Some tests do without the native
 * side and check the plain browser.
 */
import type { Page } from 'playwright-core';
import { expect, inject, it } from 'vitest';
import { threadId } from '../backend/demo/support';
import { totpCode } from '../backend/server/auth/totp';
import { FIREFOX } from './firefox';
import { bar, PASSWORD, phones, signIn } from './phone';

const phone = phones();

/**
 * The part of a scheduled notice that is read here; the app's own object has more, such as
 * isExactNotification.
 */
interface Notice {
  title: string;
  body: string;
  extra: { lien: string };
}

interface NativeWindow extends Window {
  /** What stands in the phone's list of notices. */
  shown: Notice[];
  /**
   * This and back exist only once the app has added its listener, so a test has to wait for that
   * before it calls them.
   */
  tap(lien: string): void;
  back(): void;
  /** How often the phone's home was shown in place of the app. */
  left: number;
  /** What the phone's viewer was given. */
  viewed: { name: string; bytes: string }[];
  /** No app on the phone opens any file. */
  withoutViewer?: boolean;
}

/** The native side of the phone. A notice that was tapped before the app listens waits for it. */
function nativeSide(tapped: string | null): void {
  // Playwright sends this function to the page as text, so it can use nothing from outside its own
  // body. It runs at each load, which also empties all the lists.
  const phone = window as unknown as NativeWindow;
  phone.shown = [];
  phone.left = 0;
  phone.viewed = [];
  // From path to content, kept as a string with one character for each byte.
  const files = new Map<string, string>();
  const methods = ['checkPermissions', 'requestPermissions', 'schedule', 'removeAllDeliveredNotifications'].map(
    (name) => ({ name, rtype: 'promise' }),
  );
  Object.assign(window, {
    androidBridge: {},
    Capacitor: {
      // Capacitor reads the headers below to learn what the native side can do: methods with the
      // type promise go to nativePromise, and the listeners, which have none, to nativeCallback.
      isNativePlatform: () => true,
      PluginHeaders: [
        { name: 'LocalNotifications', methods: [...methods, { name: 'addListener' }] },
        { name: 'App', methods: [{ name: 'minimizeApp', rtype: 'promise' }, { name: 'addListener' }] },
        {
          name: 'Filesystem',
          methods: ['writeFile', 'appendFile', 'rmdir'].map((name) => ({ name, rtype: 'promise' })),
        },
        { name: 'FileViewer', methods: [{ name: 'openDocumentFromLocalPath', rtype: 'promise' }] },
      ],
      async nativePromise(
        _plugin: string,
        method: string,
        { notifications = [], path = '', data = '' }: { notifications?: Notice[]; path?: string; data?: string } = {},
      ) {
        // The name of the method alone decides, whatever the plugin. What has no case of its own
        // gets the answer at the end, which grants the permissions.
        if (method === 'minimizeApp') phone.left += 1;
        // Another journey may give this student's work back meanwhile.
        const own = notifications.filter(({ extra }) => !extra.lien.startsWith('/my-homework'));
        if (method === 'schedule') phone.shown.push(...own);
        if (method === 'removeAllDeliveredNotifications') phone.shown = [];
        if (method === 'writeFile') files.set(path, atob(data));
        if (method === 'writeFile') return { uri: `file:///cache/${encodeURI(path)}` };
        // Each piece is decoded by itself, since padded base64 can't be joined: QQ== and Qg== give
        // A and B, but not AB when put together first.
        if (method === 'appendFile') files.set(path, files.get(path)! + atob(data));
        if (method === 'openDocumentFromLocalPath') {
          if (phone.withoutViewer) throw Object.assign(new Error('There is no app'), { code: 'OS-PLUG-FLVW-0010' });
          // Undoes the address that writeFile gave back, to find the file by the path under which
          // it was written.
          const kept = decodeURI(path.replace('file:///cache/', ''));
          // The name is the last part of the path, without its folders. Base64 brings the bytes to
          // the test unchanged.
          phone.viewed.push({ name: kept.split('/').pop()!, bytes: btoa(files.get(kept)!) });
        }
        // Both the check and the request of permissions read this; the other methods get it, too.
        return { display: 'granted' };
      },
      // The name of the event isn't looked at: if the app adds several listeners to a plugin, tap
      // or back reaches the last one.
      nativeCallback(plugin: string, _method: string, _options: unknown, hear: (event: object) => void) {
        if (plugin === 'App') {
          // Says that the web view has nothing to go back to, so the app has to decide by its own
          // state whether to take a step or leave.
          phone.back = () => hear({ canGoBack: false });
          return 'back';
        }
        phone.tap = (lien) => hear({ notification: { extra: { lien } } });
        // Called at the very moment the app begins to listen, as for a tap that has opened it.
        // With null nothing waits.
        if (tapped) phone.tap(tapped);
        return 'listener';
      },
    },
  });
}

/** The notices shown so far, once there are so many. The network keeps returning: the app then asks what is new. */
async function shown(page: Page, count: number): Promise<Notice[]> {
  // Runs in the page at each poll, so the event is sent again every 200 ms until enough notices
  // are there. With a count of 0 it is sent once and the wait ends at once.
  const enough = (wanted: number) => {
    window.dispatchEvent(new Event('online'));
    return (window as unknown as NativeWindow).shown.length >= wanted;
  };
  await page.waitForFunction(enough, count, { polling: 200 });
  return page.evaluate(() => (window as unknown as NativeWindow).shown);
}

/** Asks the site something in somebody's name. */
async function ask(account: string, path: string, body: (id: string) => object): Promise<void> {
  const post = async (to: string, sent: object, headers = {}) => {
    const json = { 'content-type': 'application/json', ...headers };
    // Sent by the test itself and not by the page, so it gets through while the page is offline.
    const response = await fetch(inject('address') + to, {
      method: 'POST',
      headers: json,
      body: JSON.stringify(sent),
    });
    return (await response.json()) as { access_token: string; user: { id: string } };
  };
  const login = { email: `${account}@nuvrel.test`, password: PASSWORD };
  // The sign-in comes first because it gives both the token and the user's id. The body is a
  // function for that reason: the id isn't known earlier.
  const { access_token, user } = await post('/auth/v1/token?grant_type=password', login);
  await post(path, body(user.id), { authorization: `Bearer ${access_token}` });
}

/** Writes notices to somebody, as the site does. */
async function notify(account: string, ...titles: string[]): Promise<void> {
  // One after the other, so that the notices are written in the order of their titles. The account
  // writes to itself, as the id is its own.
  for (const title of titles) {
    const payload = { category: 'homework', title, body: 'Page 12', link: '/my-planning' };
    await ask(account, '/api/notify/create', (id) => ({ userIds: [id], payload }));
  }
}

it('tells the phone once of what is new, and follows a tap', async () => {
  const page = await phone();
  // An init script takes effect from the next load on, hence the reload.
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await signIn(page, 'adulte');
  await bar(page).getByText('Schedule').waitFor(); // the language of the account is there
  // The key shows that the app has noted the notices it found. One written before that could pass
  // for an old one.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith('appli_alertes_vues_')));
  expect(await shown(page, 0)).toEqual([]); // what was there before is no news

  await notify('adulte', 'Nouveau devoir');
  await shown(page, 1);
  await page.context().setOffline(true); // four arrive while the phone is away
  await notify('adulte', 'Un', 'Deux', 'Trois', 'Quatre');
  await page.context().setOffline(false);
  // One notice for the first message and a single one for the four that came together; its link
  // leads to the list and not to one of them.
  expect(await shown(page, 2)).toMatchObject([
    // Exact alarms need a permission that new phones ask for in their settings, in place of showing the notice.
    { title: 'New homework', body: 'Page 12', extra: { lien: '/my-planning' }, isExactNotification: false },
    { title: 'Nuvrel', body: '4 updates on your account', extra: { lien: '/my-notifications' } },
  ]);

  await page.evaluate(() => (window as unknown as NativeWindow).tap('/my-notifications'));
  await page.getByRole('heading', { name: 'Notifications' }).waitFor();

  // Tapped while the app was closed.
  const opened = await page.context().newPage();
  await page.close();
  // The same context keeps the session, so this page is signed in from the start. The link begins
  // with /fr, yet the screen is expected in the account's English.
  await opened.addInitScript(nativeSide, '/fr/my-planning');
  await opened.goto('/');
  await opened.getByRole('button', { name: 'Next week' }).waitFor();
  expect(await bar(opened).locator('[aria-current]').textContent()).toContain('Schedule');
});

it('leads a father who studies to his own talk with the office, whichever child’s space is open', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await signIn(page, 'parent.eleve');
  await page.getByRole('button', { name: 'Ilyes Amrani' }).click();
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith('appli_alertes_vues_')));
  const answer = { threadId: threadId('youssef'), body: 'C’est fait.' };
  await ask('admin', '/api/support/reply', () => answer);
  // Waits for two notices and picks the one of the talk by its title, so their order doesn't
  // matter.
  const talk = (await shown(page, 2)).find(({ title }) => title === 'Nouveau message du support')!;
  await page.evaluate((lien) => (window as unknown as NativeWindow).tap(lien), talk.extra.lien);
  await page.getByRole('main').getByText('Demande de support').first().waitFor();
});

it('leaves no notice of one user to the next', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await signIn(page, 'dette');
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.startsWith('appli_alertes_vues_')));
  await notify('dette', 'Devoir corrigé');
  // A notice has to be there first, or the empty list at the end would show nothing.
  await shown(page, 1);
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.locator('input[type=email]').waitFor();
  await expect.poll(() => page.evaluate(() => (window as unknown as NativeWindow).shown)).toEqual([]);
});

it('goes one step back with the phone’s key, and leaves only from the home and the sign-in, as it was', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await page.waitForFunction(() => 'back' in window); // the app listens to the key
  const back = () => page.evaluate(() => (window as unknown as NativeWindow).back());
  const left = () => page.evaluate(() => (window as unknown as NativeWindow).left);
  await page.locator('input[type=email]').fill('eleve@nuvrel.test');
  await back();
  await expect.poll(left).toBe(1);
  // Leaving the app must not load it anew: what was typed is still there.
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
  // Two steps back have closed the sheet and led home without leaving, so the number is still that
  // of the sign-in. The third raises it to 2.
  expect(await left()).toBe(1);
  await back();
  await expect.poll(left).toBe(2);
});

it('does the same with the Back of a browser, also after the page was loaded anew', async () => {
  const page = await phone();
  // Puts a page before the app into the browser's history; the last step back has to arrive there.
  await page.goto('/local/sent');
  await page.goto('/');
  await signIn(page, 'eleve');
  await page.reload();
  await page.getByRole('link', { name: 'Mes sessions' }).click();
  await page.getByRole('button', { name: 'Détail' }).first().click();
  await page.getByRole('dialog').waitFor();
  await page.goBack();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Retour', exact: true }).waitFor();
  await page.goBack();
  await page.getByRole('link', { name: 'Mes sessions' }).waitFor();
  await page.goBack();
  await expect.poll(() => page.evaluate(() => location.pathname)).toBe('/local/sent');
});

/** The last file that the phone's viewer was given, once there are so many. */
async function viewed(page: Page, count: number): Promise<{ name: string; bytes: Buffer }> {
  const all = () => page.evaluate(() => (window as unknown as NativeWindow).viewed);
  // The count is of all files since the page was loaded, so callers go up by one each time. One
  // file too many fails as well.
  await expect.poll(async () => (await all()).length).toBe(count);
  const { name, bytes } = (await all()).at(-1)!;
  return { name, bytes: Buffer.from(bytes, 'base64') };
}

it('opens every file in the phone’s viewer, whole and by its name, and stays where it was', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await signIn(page, 'eleve');
  // Leads to the screen by an event of the app. A new load would run nativeSide again and empty
  // the list that viewed counts.
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-files' })));
  await page.getByRole('button', { name: 'Ouvrir : À retenir.txt' }).click();
  const text = await viewed(page, 1);
  expect([text.name, text.bytes.toString()]).toEqual([
    'À retenir.txt',
    'Le madd se prolonge de deux temps.\nالمد حركتان',
  ]);
  await page.getByRole('button', { name: 'Télécharger : Fiche de vocabulaire.pdf' }).click();
  const sheet = await viewed(page, 2);
  expect([sheet.name, sheet.bytes.toString('latin1', 0, 5)]).toEqual(['Fiche de vocabulaire.pdf', '%PDF-']);

  // The picture that can't be opened isn't added to the list, so the next file after the second is
  // the third.
  await page.evaluate(() => Object.assign(window, { withoutViewer: true }));
  await page.getByRole('button', { name: 'Ouvrir : Tableau du cours.png' }).click();
  await page.getByText("Aucune application de ce téléphone n'ouvre ce genre de fichier.").waitFor();
  await page.evaluate(() => Object.assign(window, { withoutViewer: false }));

  // A link to a stored file, longer than what goes to the phone at once.
  const paper = Buffer.from(Array.from({ length: 2_500_000 }, (_, i) => i % 251));
  // The bytes count from 0 to 250 and begin again. As 251 is prime, a piece of a round size that
  // is lost, doubled or misplaced shifts the pattern, and the comparison of the whole file below
  // notices it.
  await page.route('**/book-files/**', (route) => route.fulfill({ body: paper, contentType: 'application/pdf' }));
  await page.evaluate(() => dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-books' })));
  await page.getByRole('link', { name: 'Télécharger' }).first().click();
  const test = await viewed(page, 3);
  expect(test.name).toMatch(/^\S.*\.pdf$/);
  expect(test.bytes.equals(paper)).toBe(true);
  // The link was to go to the viewer, without a second tab.
  expect(page.context().pages()).toHaveLength(1);
  await page.getByRole('heading', { name: 'Mes manuels et tests' }).waitFor();

  // One that was read is on the device already: the phone still has to know what it is.
  await page.unroute('**/book-files/**');
  const book = page.getByRole('dialog');
  // The first round reads the book and closes it; the second opens it again and leaves it open,
  // for the download inside the reader.
  for (const again of [false, true]) {
    await page
      .getByRole('button', { name: /^Lire / })
      .first()
      .click();
    await book.locator('canvas').first().waitFor();
    if (!again) await page.keyboard.press('Escape');
  }
  await book.getByRole('link', { name: 'Télécharger' }).click();
  expect((await viewed(page, 4)).name).toMatch(/^\S.*\.pdf$/);
});

/** A work of five photos in the correction tool, and the way to choose from its menu. */
async function openWork(page: Page) {
  // Signs in, too, so the native side has to be in place before this is called.
  await signIn(page, 'prof');
  await bar(page).getByText('الواجبات').click();
  await page.getByRole('main').getByRole('searchbox').fill('omar');
  await page.getByRole('main').getByText('Omar').first().click();
  await page.getByRole('main').getByRole('button', { name: 'Cinq lettres' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'فتح العمل' }).click();
  const tool = page.getByRole('dialog', { name: /Cinq lettres/ });
  await tool.getByRole('region', { name: 'صفحة 1 من 5' }).getByRole('img').waitFor();
  // Opens the menu for each choice, so the menu has to be closed when it begins.
  const choose = async (name: string) => {
    await tool.getByRole('button', { name: 'المزيد' }).click();
    await tool.getByRole('button', { name }).click();
  };
  return { tool, choose };
}

it('shows a teacher the original of the page in view, and the marked work as a PDF', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  const { tool, choose } = await openWork(page);
  await choose('الملفات الأصلية');
  const first = await viewed(page, 1);
  // The name has to match exactly, or longer names that contain it would be found as well.
  await tool.getByRole('button', { name: 'صفحة 2', exact: true }).click();
  await choose('الملفات الأصلية');
  const second = await viewed(page, 2);
  expect([first.name, second.name]).toEqual([expect.stringMatching(/\.png$/), expect.stringMatching(/\.png$/)]);
  // Different bytes show that the file follows the page in view: otherwise the first photo would
  // come twice.
  expect(first.bytes.equals(second.bytes)).toBe(false);
  await choose('النسخة المصحّحة (PDF)');
  const marked = await viewed(page, 3);
  expect([marked.name, marked.bytes.toString('latin1', 0, 5)]).toEqual([expect.stringMatching(/\.pdf$/), '%PDF-']);
});

it('saves all originals of a work in a browser, which would open one tab', async ({ skip }) => {
  skip(!!FIREFOX, 'its driver hears of no saved file');
  const page = await phone();
  const { choose } = await openWork(page);
  // Counts different names, so a file that is saved twice doesn't stand for two.
  const saved = new Set<string>();
  // Listens before the tap, since the first download may begin at once.
  page.on('download', (file) => saved.add(file.suggestedFilename()));
  await choose('الملفات الأصلية');
  await expect.poll(() => saved.size).toBe(5);
  expect(page.context().pages()).toHaveLength(1);
});

it('gives the recovery codes as a file', async () => {
  const page = await phone();
  await page.addInitScript(nativeSide, null);
  await page.reload();
  await signIn(page, 'nouveau');
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await tap('Mon profil');
  await page.getByRole('tab', { name: 'Sécurité' }).click();
  await tap('Activer');
  const secret = await page.getByRole('dialog').locator('code').textContent();
  // The code is worked out here from the secret on the screen, with the server's own function. It
  // depends on the present time, so it is made just before it is typed.
  await page.getByLabel('Étape 2/2').fill(totpCode(secret!, Date.now()));
  await tap('Vérifier & activer');
  const listed = page.getByRole('alertdialog').getByRole('listitem');
  // Counted from zero, this is the eighth code. Reading all texts doesn't wait, so a list that is
  // still growing would give too few.
  await listed.nth(7).waitFor();
  const codes = await listed.allTextContents();
  await tap('Télécharger .txt');
  const { name, bytes } = await viewed(page, 1);
  expect(name).toBe('nuvrel-recovery-codes-nouveau@nuvrel.test.txt');
  // Each code must be a whole line of the file; other lines may stand beside them.
  expect(bytes.toString().split('\n')).toEqual(expect.arrayContaining(codes));
});
