/*
 * Follows one parent through a pause request, its withdrawal and a stop request for the same
 * course. The order matters: while the pause is pending the stop is turned down, so the pause has
 * to be taken back before the stop can be asked for.
 */
import { expect, it } from 'vitest';
import { phones, signIn, toldOffice, troubleOnce } from './phone';

const phone = phones();

it('asks once for a pause or for a stop, never for both, and takes each back where all requests are', async () => {
  const page = await phone();
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const choices = async () => {
    await button('Faire une démarche').click();
    await button(/Coran · NVR-1102/).click();
    await button('Demander un arrêt ou une pause').click();
  };
  await signIn(page, 'parent');
  await button('Adam Benali').click();
  await choices();
  await button('Pause (temporaire)').click();
  await button('Motif (facultatif)').click();
  await page.getByLabel('Motif (facultatif)').fill('Voyage');
  // The first attempt fails for want of a connection, and the same button is pressed again later
  // without filling anything in, so the dialog and its choices must outlast the failure.
  await page.context().setOffline(true);
  await button('Confirmer la demande').click();
  await page.getByText('Pas de connexion internet.').waitFor();
  await page.context().setOffline(false);
  await troubleOnce(page, 'POST', '/session-pause/create');
  // Two quick clicks must count as a single request.
  await button('Confirmer la demande').dblclick();
  await page.getByText('Pause temporaire en attente bureau').waitFor();
  await button('Arrêt (définitif)').click();
  await page.getByText('Vous avez déjà une demande de pause en attente').waitFor();
  await button('Fermer').click();

  const takeBack = async (family: string) => {
    await page.getByRole('link', { name: 'Toutes mes demandes' }).click();
    await button(family).click();
    await page.getByRole('tab', { name: 'En attente' }).click();
    await button('Annuler ma demande').click();
    await page.getByText('Demande annulée.').waitFor();
    await page.getByRole('tab', { name: 'En attente (0)' }).click();
    await page.getByText('Aucune demande dans cette vue.').waitFor();
    await button('Fermer').click();
    await button('Retour').click();
  };
  await takeBack('Pause et reprise');

  await choices();
  await button('Arrêt (définitif)').click();
  await troubleOnce(page, 'POST', '/rpc/request_session_stop');
  await button('Confirmer la demande').dblclick();
  await page.getByText('Arrêt définitif en attente bureau').waitFor();
  // Messages of other kinds, or without a kind, are dropped. Exactly one entry may be left: the
  // double click on the stop adds no second, and the withdrawn pause leaves none.
  const told = async () => (await toldOffice()).flatMap(({ kind }) => (/pause|stop/.test(kind ?? '') ? [kind] : []));
  await expect.poll(told).toEqual(['session_stop']);
});
