/*
 * Plays two absences through the app's own dialogs, each on a phone of its own. The first goes
 * from a moved lesson to an absence without a replacement, and compares what the office was told
 * after each step. The second cuts the network before the form is opened, restores it, and then
 * moves the page's date past the lesson. Both depend on their order: the first request uses up the
 * quota that the second one needs to find empty.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { moveDate } from './move-date';
import { bar, phones, signIn, toldOffice, troubleOnce } from './phone';

const phone = phones();

it('moves a child’s lesson once though its answer is lost, then takes an absence that the quota leaves uncovered', async () => {
  const page = await phone({ timezoneId: 'America/Toronto' });
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Lina Benali' }).click();
  // A locator is looked up anew at each use, so after the move the same name finds the lesson that
  // is then last in the dialog.
  const cours = page
    .getByRole('dialog')
    .getByRole('button', { name: /Mariam Hassan/ })
    .last();
  // Goes from the home to the list of lessons and returns the last one's text, by which the move
  // is recognised later.
  const ouvrir = async () => {
    await page.getByRole('button', { name: 'Faire une démarche' }).click();
    await page.getByRole('button', { name: /Coran · NVR-1115/ }).click();
    await page.getByRole('button', { name: 'Déclarer une absence' }).click();
    return cours.innerText();
  };
  const fermee = () => page.getByRole('dialog').first().waitFor({ state: 'detached' });
  // Only notices that carry this test's reason count, whatever else the office has been told.
  const avis = async () =>
    (await toldOffice()).flatMap(({ details }) => (details?.includes('Fête de l’école') ? [details] : []));

  const deplace = await ouvrir();
  await cours.click();
  await page.getByText('0/1').waitFor();
  await page.getByRole('button', { name: 'Demander un rattrapage' }).click();
  await page.getByRole('button', { name: 'Semaine suivante' }).click();
  await page.getByRole('tabpanel').getByRole('button').first().click();
  await page.getByRole('button', { name: 'Motif (facultatif)' }).click();
  await page.getByLabel('Motif (facultatif)').fill('Fête de l’école');
  // Has to be in place before the request goes out. The double tap that follows adds a second
  // chance of sending it twice.
  await troubleOnce(page, 'POST', '/rest/v1/rattrapage_requests');
  await page.getByRole('button', { name: 'Envoyer la demande' }).dblclick();
  await page.getByText('Demande acceptée : le cours est déplacé.').waitFor();
  await fermee();
  // A list of exactly one notice is expected, though the first answer was lost and the button
  // tapped twice.
  await expect.poll(avis).toEqual([expect.stringMatching(/^Demande de rattrapage → .* \(motif : Fête de l’école\)$/)]);

  await ouvrir();
  // The list may still show the old time for a moment, hence the polling rather than a single
  // look.
  await expect.poll(() => cours.innerText()).not.toBe(deplace);
  await cours.click();
  await page.getByText('votre quota de rattrapage est dépassé').waitFor();
  await page.getByRole('button', { name: 'Déclarer une absence non rattrapable' }).dblclick();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Déclarer une absence non rattrapable' }).click();
  await page.getByText("L'absence a bien été enregistrée.").waitFor();
  await page.getByRole('button', { name: 'Fermer' }).last().click();
  await fermee();
  // Still one: a late duplicate of the request would show here, after the polling above had been
  // content with the first.
  expect(await avis()).toHaveLength(1);

  await bar(page).getByRole('button', { name: 'Notifications' }).click();
  const accepte = page.getByRole('listitem').filter({ hasText: 'Ton cours a été reprogrammé' });
  await accepte.getByText('Lina Benali').waitFor();
});

/** Whether the dialog that the next tap opens has a button where the finger is. */
const underFinger = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<boolean>((tell) => {
        // False when no button lies at the tapped point, so that a second tap there would set
        // nothing off.
        const look = ({ clientX, clientY }: MouseEvent) =>
          tell(document.elementFromPoint(clientX, clientY)!.closest('button') !== null);
        // The first callback runs before the frame that shows the change is painted, the second
        // one after it.
        const drawn = (then: () => void) => requestAnimationFrame(() => requestAnimationFrame(then));
        // Listening in the capture phase hears the tap even if a handler further down stops it.
        addEventListener('click', (tap) => drawn(() => look(tap)), { once: true, capture: true });
      }),
  );

it('opens an absence’s form once there is a network, and offers nothing more when the lesson has begun meanwhile', async () => {
  const page = await phone();
  await signIn(page, 'adulte');
  await page.getByRole('button', { name: 'Make a request' }).click();
  await page.context().setOffline(true);
  await page.emulateMedia({ reducedMotion: 'reduce' }); // what opens stands there at once
  // Not awaited here: the promise settles only after the tap, and the listener must be there
  // before it.
  const next = underFinger(page);
  await page.getByRole('button', { name: /Quran · NVR-1096/ }).click();
  expect(await next).toBe(false); // who taps again a little later asks for nothing
  await page.getByRole('button', { name: 'Declare an absence' }).click();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Mariam Hassan/ })
    .first()
    .click();
  // Its code isn't on the phone yet.
  await page.getByRole('dialog', { name: 'Quran' }).getByText('No internet connection. Everything will load').waitFor();
  await page.context().setOffline(false);
  const choice = page.getByRole('button', { name: /Add the lesson at the end/ });
  // Firefox and older Chromium take the file for missing until the page is loaded anew.
  const again = page.getByRole('dialog').getByRole('button', { name: 'Try again' });
  // Whichever comes first decides. Where only the button for another try appears, the test ends
  // with that tap and the part about the lesson's beginning isn't played.
  await choice.or(again).waitFor();
  if (await again.isVisible()) return again.click();
  await page.getByText('Your absence will be recorded').waitFor();
  // Ten days, 864,000,000 ms. The event after it tells the page what it would hear on coming back
  // to the front.
  await page.evaluate(moveDate, 10 * 24 * 3_600_000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.getByText('This lesson has already begun.').waitFor();
  // `count` doesn't wait, so it has to follow the sentence that shows the form has changed.
  expect(await choice.count()).toBe(0);
});
