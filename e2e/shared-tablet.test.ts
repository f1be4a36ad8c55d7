/*
 * Plays out days on which homework is photographed without a network and sent later, on a device
 * that several people share. photograph fills a form with pages and leave closes it offline, which
 * turns it into a draft that the button named by GO_ON reopens. The first test passes one tablet
 * between two pupils while a mother adds a page from her own phone; the second follows a mother's
 * children, one of whom is cut off for good. Counts of that button show whose drafts are visible
 * at each point.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

const phone = phones();

const GO_ON = 'Pages pas encore envoyées : continuer';

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** Takes so many photos in the form that is opening. */
async function photograph(page: Page, count: number): Promise<void> {
  // With a count of 2, the first shot brings up (1), the loop presses for the next photo once, and
  // (2) is pressed at the end. With 1, the loop doesn't run. Waiting for each number makes sure
  // that a page is in before the next one is asked for.
  const camera = page.getByRole('dialog', { name: 'Photographier votre devoir' });
  await camera.getByRole('button', { name: 'Prendre la photo' }).click();
  for (let taken = 1; taken < count; taken += 1) {
    await camera.getByRole('button', { name: `Ajouter au devoir (${taken})` }).waitFor();
    await camera.getByRole('button', { name: 'Photo suivante' }).click();
  }
  await camera.getByRole('button', { name: `Ajouter au devoir (${count})` }).click();
}

/** Closes a form without network. */
async function leave(page: Page): Promise<void> {
  await tap(page, 'Fermer');
  // This notice is what confirms that the pages are kept; it has to be gone before anything
  // beneath it can be tapped.
  const told = page.getByRole('alertdialog', { name: 'Pages gardées, pas encore envoyées' });
  await told.getByRole('button', { name: 'Fermer' }).click();
  await told.waitFor({ state: 'detached' });
}

it('keeps what two children photograph by day on one tablet, until each sends it in the evening', async () => {
  const page = await phone();
  const homework = () => bar(page).getByText('Devoirs').click();
  const adams = page.getByRole('listitem').filter({ hasText: 'Leçon 4 : lire et recopier' });
  const goOn = page.getByRole('button', { name: GO_ON });

  await signIn(page, 'eleve');
  await homework();
  await adams.waitFor();
  // The list of homework must be on screen before this, as the form is opened from it without a
  // network.
  await page.context().setOffline(true);
  await adams.getByRole('button', { name: 'Rendre ce devoir' }).click();
  await photograph(page, 2);
  await page.getByRole('dialog').getByText('Adam Benali').waitFor();
  await leave(page);
  await tap(page, 'Prendre une photo du devoir');
  await photograph(page, 1);
  const sheet = page.getByRole('dialog', { name: 'Envoyer un devoir' });
  await sheet.getByText('Langue arabe').click();
  await sheet.getByRole('button', { name: 'Titre (facultatif)' }).click();
  await sheet.getByLabel('Titre (facultatif)').fill('Les couleurs');
  await sheet.getByRole('button', { name: 'Envoyer le devoir' }).click();
  await sheet.getByText('Pas de connexion internet.').waitFor();
  await leave(page);
  // One draft is the set homework with two pages, the other the free photo titled "Les couleurs".
  expect(await goOn.count()).toBe(2);

  // Signed out now, nobody could get in until the evening.
  await tap(page, 'Se déconnecter');
  const question = page.getByRole('alertdialog', { name: 'Se déconnecter maintenant ?' });
  await question.getByText('personne ne pourra se connecter').waitFor();
  await question.getByRole('button', { name: 'Retour' }).click();

  // There is a network for a moment.
  await page.context().setOffline(false);
  await tap(page, 'Se déconnecter');
  await signIn(page, 'dette');
  await homework();
  await page.getByRole('button', { name: 'Prendre une photo du devoir' }).waitFor();
  // The two drafts are still on the tablet but belong to the other pupil, so this one must not see
  // them. The wait above makes sure that the page is drawn, since count() doesn't wait.
  expect(await goOn.count()).toBe(0);
  await page.context().setOffline(true);
  await tap(page, 'Prendre une photo du devoir');
  const camera = page.getByRole('dialog', { name: 'Photographier votre devoir' });
  await camera.getByRole('button', { name: 'Prendre la photo' }).click();
  // The page is taken but never added: the button is only waited for. It must survive the reload
  // all the same.
  await camera.getByRole('button', { name: 'Ajouter au devoir (1)' }).waitFor();

  // The evening, after the tablet has ended the app, its camera still open.
  await page.context().setOffline(false);
  await page.reload();
  await homework();
  // A click fails when several buttons match, so this also shows that the interrupted camera left
  // exactly one draft.
  await goOn.click();
  // The sheet names the pupil whose pages these are, which matters on a shared device.
  await sheet.getByText('Karim Haddad').waitFor();
  await sheet.getByText('Langue arabe').click();
  await sheet.getByRole('button', { name: 'Envoyer le devoir' }).click();
  await page.getByText('Devoir envoyé à ton professeur ✅ (1 fichier)').waitFor();
  expect(await goOn.count()).toBe(0);
  await tap(page, 'Se déconnecter');

  // His mother has handed in another page of the same homework meanwhile.
  const mother = await phone();
  // A second phone, so the tablet's drafts are neither seen nor touched from here.
  await signIn(mother, 'parent');
  await mother.getByRole('button', { name: 'Adam Benali' }).click();
  await bar(mother).getByText('Devoirs').click();
  await mother
    .getByRole('listitem')
    .filter({ hasText: 'Leçon 4 : lire et recopier' })
    .getByRole('button', { name: 'Rendre ce devoir' })
    .click();
  await photograph(mother, 1);
  await tap(mother, 'Envoyer le devoir');
  await mother.getByText('Devoir envoyé à ton professeur ✅ (1 fichier)').waitFor();

  await signIn(page, 'eleve');
  await homework();
  await adams.getByRole('button', { name: GO_ON }).click();
  // Adam's two pages join the one his mother has sent: 2 + 1 makes a page 3, and the message below
  // counts three files.
  await page.getByRole('dialog').getByRole('button', { name: 'Page 3', exact: true }).waitFor();
  await tap(page, 'Envoyer le devoir');
  await page.getByText('Devoir envoyé à ton professeur ✅ (3 fichiers)').waitFor();
  await goOn.click();
  // The title has lasted through a sign-out, another pupil's session and a reload.
  expect(await sheet.getByLabel('Titre (facultatif)').inputValue()).toBe('Les couleurs');
  await tap(page, 'Envoyer le devoir');
  await page.getByText('Devoir envoyé à ton professeur ✅ (1 fichier)').waitFor();
  expect(await goOn.count()).toBe(0);
  // One entry per title: the pages sent by mother and son end up in the same homework, not in two.
  for (const title of ['Leçon 4 : lire et recopier', 'Les couleurs']) {
    expect(await page.getByRole('listitem').filter({ hasText: title }).count(), title).toBe(1);
  }
});

it('has the homework and books of a mother’s children at hand by day, and says so when their pages can’t be sent any more', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  // This function runs inside the page, so it can't use anything from the test around it.
  const read = () => Object.keys(localStorage).filter((key) => key.startsWith('nuvrel:dedupe:read-ahead:')).length;
  // Both entries must be stored before the network goes, or the pages opened below would have
  // nothing to show.
  await expect.poll(() => page.evaluate(read)).toBe(2);

  await page.context().setOffline(true);
  await page.getByText('Autres pages').click();
  await page.getByRole('link', { name: 'Mes manuels et tests' }).click();
  await page
    .getByRole('button', { name: /^Lire / })
    .first()
    .waitFor();
  await bar(page).getByText('Devoirs').click();
  await page.getByRole('button', { name: 'Lina Benali' }).click();
  const linas = page.getByRole('listitem').filter({ hasText: 'Leçon 4 : lire et recopier' });
  await linas.getByRole('button', { name: 'Rendre ce devoir' }).click();
  await photograph(page, 1);
  await page.getByRole('dialog').getByText('Lina Benali').waitFor();
  await leave(page);
  const goOn = page.getByRole('button', { name: GO_ON });
  expect(await goOn.count()).toBe(1);
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  await page.getByRole('button', { name: 'Prendre une photo du devoir' }).waitFor();
  // Lina's draft stays under Lina, even though the same account is signed in.
  expect(await goOn.count()).toBe(0);
  await tap(page, 'Prendre une photo du devoir');
  await photograph(page, 1);
  await leave(page);

  // For an hour, the office has taken the children off her account.
  const list = '**/api/parent/my-children';
  // The answer is a success with an empty list, not an error, so the app has to take the children
  // as really gone.
  await page.route(list, (route) => route.fulfill({ json: { ok: true, children: [] } }));
  await page.context().setOffline(false);
  await page.reload();
  const cutOff = page.getByText(/Des pages photographiées pour .* attendent sur cet appareil/);
  // The second match is awaited because there must be one notice for each child with pages.
  await cutOff.nth(1).waitFor();
  // The pattern is tied to the start of the text, so a block that opens with Lina's notice isn't
  // taken.
  const adams = page
    .getByRole('main')
    .locator('div')
    .filter({ hasText: /^Des pages photographiées pour Adam/ });
  await adams.getByRole('button', { name: 'Retirer' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Supprimer' }).click();
  // Removing one child's pages must leave the other's alone.
  await expect.poll(() => cutOff.allTextContents()).toEqual([expect.stringContaining('Lina Benali')]);
  // The true list comes back with the next load, and Lina's pages can be sent as if nothing had
  // happened.
  await page.unroute(list);
  await page.reload();

  await page.getByRole('button', { name: 'Lina Benali' }).click();
  await bar(page).getByText('Devoirs').click();
  await goOn.click();
  await tap(page, 'Envoyer le devoir');
  await page.getByText('Devoir envoyé à ton professeur ✅ (1 fichier)').waitFor();
});
