/*
 * Walks through the frame around the pages: which shell each kind of account gets, how the bar,
 * links and back button move within it, and what it keeps when the child, the network or the
 * session changes. Each test opens its own phone and signs in, so none builds on another. Where a
 * link would come from outside the page, the tests dispatch the event "appli:aller" with the path
 * as its detail.
 */
import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

const phone = phones();
/**
 * Finds the heading of a week by its shape, since the dates depend on the day of the run: "1er
 * juin – 7 juin" fits, and so does "24 mars – 30 mars".
 */
const WEEK = { name: /^\d+(er)? \S+ – \d+/ };

// Each row gives the account, the word for the role in the banner, the sections of the bar in
// order, and a text that proves the content has come. An empty list means that the bar isn't
// looked for at all.
it.each([
  ['eleve', 'Élève', ['Accueil', 'Planning', 'Devoirs', 'Notifications', 'Support'], 'Mes sessions'],
  ['parent', 'Parent', ['Accueil', 'Planning', 'Devoirs', 'Notifications', 'Support'], 'Choisissez un enfant.'],
  ['parent.eleve', 'Parent', ['Accueil', 'Planning', 'Devoirs', 'Notifications', 'Support'], 'Mon espace'],
  ['prof', 'أستاذ', ['الرئيسية', 'الجدول', 'الواجبات', 'الإشعارات', 'الدعم'], 'قاعة تجريبية — في أي وقت'],
  ['agent', 'Secrétariat', [], "Ouvrir l'espace du bureau"],
])('%s finds a shell of their own', async (account, role, sections, content) => {
  const page = await phone();
  await signIn(page, account);
  await page.getByText(content).waitFor();
  expect(await page.getByRole('banner').textContent()).toContain(role);
  const buttons = sections.length > 0 ? await bar(page).getByRole('button').allTextContents() : [];
  // Cuts off a count in brackets, so "Notifications (3)" compares as "Notifications".
  expect(buttons.map((text) => text.replace(/ \(.*/, ''))).toEqual(sections);
  expect(await page.locator('html').getAttribute('dir')).toBe(account === 'prof' ? 'rtl' : 'ltr');
});

it('leads from a section to pages and back, and out again', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await bar(page).getByRole('button', { name: 'Planning' }).click();
  await page.getByRole('heading', WEEK).waitFor();
  const today = await page.getByText("Aujourd'hui").boundingBox();
  // A missing box gives undefined, which fails the comparison too, so today has to be drawn and
  // not just present.
  expect(today?.y).toBeLessThan(784); // above the bar of sections, also at the end of the week

  await page.getByRole('button', { name: 'Mon profil' }).click();
  await page.getByRole('heading', { name: 'Mon profil' }).waitFor();
  // A page opened from the profile button counts as part of the first section, although the way
  // there began in the planning.
  expect(await bar(page).locator('[aria-current]').textContent()).toContain('Accueil');
  await page.getByRole('button', { name: 'Retour' }).click();
  // Back returns to the section that was left, not to the one marked in the bar.
  await page.getByRole('heading', WEEK).waitFor();

  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.getByRole('button', { name: 'Se connecter' }).waitFor();
});

it('opens the web site with a network only, and marks the notification that led there', async () => {
  const page = await phone({ reducedMotion: 'reduce' });
  await signIn(page, 'eleve');
  await bar(page).getByRole('button', { name: 'Notifications' }).click();
  const notice = page
    .getByRole('listitem')
    .filter({ hasText: '3 mots notés' })
    .getByRole('button', { name: 'Le tableau de votre cours est disponible' });
  // The notice must be loaded before the network goes, since it is needed again afterwards.
  await notice.waitFor();
  await page.context().setOffline(true);
  await page.evaluate(() => {
    // Two links at once give two alerts, one after the other, which the double click below needs.
    for (const detail of ['/fr/my-boards', '/fr/']) window.dispatchEvent(new CustomEvent('appli:aller', { detail }));
  });
  const alert = page.getByRole('alertdialog', { name: 'Pas de connexion internet.' });
  await alert.getByRole('button', { name: 'Fermer' }).dblclick(); // closes the first of the two
  // The second click of the pair must not have closed this alert, or there would be nothing left
  // to press.
  await alert.getByRole('button', { name: 'Fermer' }).click();
  await alert.waitFor({ state: 'detached' });
  await page.context().setOffline(false);

  await notice.click();
  await page.waitForURL(/\/fr\/my-boards/);
  await bar(page).getByRole('button', { name: 'Notifications' }).click();
  // count() doesn't wait, so the list has to be there first; otherwise the zero below could come
  // from an empty page.
  await page.getByRole('button', { name: 'Tout marquer comme lu' }).waitFor();
  expect(await notice.count()).toBe(0);
});

it('shows a parent one child at a time', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Lina Benali' }).click();
  await page.getByRole('link', { name: 'Mes sessions' }).waitFor();

  // The parent's own page hands its choice to the shell.
  await page.getByRole('link', { name: 'Mes enfants' }).click();
  await page.getByRole('button', { name: /Adam Benali.*session/ }).click();
  // The pressed state in the shell shows that the choice made inside the page has arrived there.
  await page.getByRole('button', { name: 'Adam Benali', pressed: true }).waitFor();

  // Leaving that page by the bar doesn't bring an older choice back.
  await page.getByRole('button', { name: 'Lina Benali' }).click();
  await page.getByRole('link', { name: 'Mes enfants' }).click();
  await page.getByRole('heading', { name: 'Mes enfants' }).waitFor();
  await bar(page).getByRole('button', { name: 'Accueil' }).click();
  // Lina was chosen last, in the shell. Adam, chosen earlier on the page, must not return when
  // that page closes.
  await page.getByRole('button', { name: 'Lina Benali', pressed: true }).waitFor();

  // What was typed for one child waits there, and never stands under the other.
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('appli:aller', { detail: '/my-attestations' })));
  const motif = page.getByLabel('Motif de la demande');
  await motif.fill('École de Lina');
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  // The field is read only after the switch is complete, because inputValue() would also accept
  // the old child's form.
  await page.getByRole('button', { name: 'Adam Benali', pressed: true }).waitFor();
  expect(await motif.inputValue()).toBe('');
  await page.getByRole('button', { name: 'Lina Benali' }).click();
  await page.getByRole('button', { name: 'Lina Benali', pressed: true }).waitFor();
  expect(await motif.inputValue()).toBe('École de Lina');
});

it('slides a sheet in from below: the focus, which is there first, doesn’t scroll it away', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  await page.evaluate(() => {
    // Scroll events of an element don't bubble, so the listener has to capture. The page's title
    // serves as the flag, as the test can read it from outside.
    const note = ({ target }: Event) => target instanceof HTMLDialogElement && (document.title = 'scrolled');
    addEventListener('scroll', note, true);
  });
  // The three names open one sheet after another, and each opening is checked.
  for (const name of ['Faire une démarche', 'NVR-1088', 'Déclarer une absence']) {
    await page.getByRole('button', { name }).click(); // once it stands still
    expect(await page.title()).not.toBe('scrolled');
  }
});

it('asks the office for another child, and keeps what was typed when that fails', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('link', { name: 'Mes enfants' }).click();
  await page.getByRole('button', { name: "Demander l'ajout d'un étudiant" }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Prénom').fill('Yanis');
  await dialog.getByRole('button', { name: 'Ajouter' }).click();
  await dialog.getByText('Prénom, nom et genre sont obligatoires.').waitFor();
  // The keys go to whatever has the focus, so the text lands in "Nom" only if the app has moved it
  // there.
  await page.keyboard.type('Benali'); // the first field that the sentence speaks of has the focus
  await page.mouse.click(195, 20); // beside the dialog, which holds typed text and stays
  expect(await dialog.getByLabel('Nom', { exact: true }).inputValue()).toBe('Benali');
  // Escape closes the dialog where the click beside it didn't; what was typed is kept and returns
  // after the reload.
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
  await page.reload(); // the phone has ended the app
  await page.getByRole('link', { name: 'Mes enfants' }).click();
  await page.getByRole('button', { name: "Demander l'ajout d'un étudiant" }).click();
  expect(await dialog.getByLabel('Prénom').inputValue()).toBe('Yanis');
  await dialog.getByRole('radio', { name: 'Garçon / Homme' }).check();
  await page.context().setOffline(true);
  await dialog.getByRole('button', { name: 'Ajouter' }).click();
  await dialog.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
  await dialog.getByRole('button', { name: 'Ajouter' }).click();
  // The surname was never typed again, so it too has come through the reload and the failed
  // attempt.
  await page.getByText('Yanis Benali').waitFor();
  await page.getByText("Ta demande d'ajout a été envoyée au bureau ✅").waitFor();
});

it('asks before it signs out with unsent writes', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await page.context().setOffline(true);
  // Changing the language without a network leaves a write that can't be sent, which is what
  // brings up the question.
  await page.getByLabel('Langue').selectOption('es');
  const question = page.getByRole('alertdialog', { name: 'Se déconnecter maintenant ?' });
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await question.getByRole('button', { name: 'Retour' }).click();
  await question.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  // Confirming signs out although the network is still off; the write doesn't block it.
  await question.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.getByRole('button', { name: 'Se connecter' }).waitFor();
});

it('keeps a link that was tapped while signed out for the next shell', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.getByRole('button', { name: 'Se connecter' }).waitFor();
  // No shell is there to follow the link yet. It must wait through the sign-in, after which the
  // planning opens without a tap.
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('appli:aller', { detail: '/fr/my-planning' })));
  await signIn(page, 'eleve');
  await page.getByRole('heading', WEEK).waitFor();
});
