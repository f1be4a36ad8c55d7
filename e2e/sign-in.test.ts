/*
 * Covers the way into the app: refusals and outages, an ended session, the choice of language, the
 * first drawing, texts that fail to load and a new password by e-mail. Trouble is staged by
 * intercepting requests or cutting the network, and time is moved by hand where waiting would be
 * slow. The tests share one backend but each has a page of its own, so an intercepted route
 * affects that page alone.
 */
import { expect, inject, it, vi } from 'vitest';
import { moveDate } from './move-date';
import { PASSWORD, phones, signIn } from './phone';

const phone = phones();

it('refuses a wrong password, and says when the service is busy or down and when there is no network', async () => {
  const page = await phone();
  await page.context().setOffline(true); // what comes after the sign-in can't be loaded ahead
  await page.getByLabel('E-mail').fill('eleve@nuvrel.test');
  await page.getByLabel('Mot de passe', { exact: true }).fill('faux');
  await page.getByRole('button', { name: 'Afficher le mot de passe' }).click();
  // A password field has no textbox role, so this lookup succeeds only once the text is shown in
  // clear.
  expect(await page.getByRole('textbox', { name: 'Mot de passe' }).inputValue()).toBe('faux');
  await page.context().setOffline(false);
  await page.getByRole('button', { name: 'Se connecter' }).click();
  await page.getByText('E-mail ou mot de passe incorrect.').waitFor();
  // A refusal must not cost the user the address already typed.
  expect(await page.getByLabel('E-mail').inputValue()).toBe('eleve@nuvrel.test');

  await page.route(/auth\/v1\/token/, (route) => route.fulfill({ status: 429, body: '{"code":429}' }));
  await page.getByRole('button', { name: 'Se connecter' }).click();
  await page.getByText('Trop de connexions depuis ce réseau').waitFor();

  // The route added last is asked first, so this answer replaces the 429 without removing it.
  await page.route(/auth\/v1\/token/, (route) => route.fulfill({ status: 503, body: 'Service Unavailable' }));
  await page.getByRole('button', { name: 'Se connecter' }).click();
  await page.getByText('Le service est en panne pour le moment.').waitFor();

  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Se connecter' }).click();
  await page.getByText('Pas de connexion internet. Vérifiez le réseau puis réessayez.').waitFor();

  await page.context().setOffline(false);
  // Takes away both staged answers at once; with one left, the right password would still be
  // refused.
  await page.unrouteAll();
  await page.getByRole('textbox', { name: 'Mot de passe' }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Se connecter' }).click();
  await page.getByRole('banner').waitFor();
});

it('says that the session has ended to who comes back to the app, and not to who signs out', async () => {
  const page = await phone();
  await signIn(page, 'eleve');
  const refused = { status: 400, json: { error_code: 'refresh_token_not_found' } };
  // The refusal has to be in place before the page is woken, as the app then tries to renew its
  // session.
  await page.route(/auth\/v1\/token/, (route) => route.fulfill(refused));
  // The clock moves by 2 × 3,600,000 ms, two hours, so that the session is due for renewal when
  // the page becomes visible again.
  await page.evaluate(moveDate, 2 * 3_600_000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  const told = page.getByText('Session expirée, reconnecte-toi.');
  await told.waitFor();
  await page.unrouteAll();
  await signIn(page, 'eleve');
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.getByRole('button', { name: 'Se connecter' }).waitFor();
  // Signing out by choice leads to the same form, but without the sentence about an expired
  // session.
  expect(await told.count()).toBe(0);
});

it('speaks the language that is chosen', async () => {
  // The browser asks for German, so Arabic can only come from the choice made below.
  const page = await phone({ locale: 'de-DE' });
  await page.getByRole('combobox', { name: 'Langue' }).selectOption('ar');
  await page.getByRole('button', { name: 'تسجيل الدخول' }).waitFor();
  expect(await page.locator('html').getAttribute('dir')).toBe('rtl');
});

it('draws the form or the app at once, with nothing before it', async () => {
  const page = await phone();
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000); // how long the code takes to load is another matter
  // Reloads and gives back the markup that the observer below noted first, not what the page shows
  // by now.
  const firstDraw = async () => {
    await page.reload();
    await page.locator('#racine > *').first().waitFor();
    return page.evaluate(() => (window as Window & { first?: string }).first ?? '');
  };
  // An init script runs before the page's own scripts at each load, so no drawing can come before
  // the observer.
  await page.addInitScript(() => {
    const watch = new MutationObserver(() => {
      const drawn = document.getElementById('racine')?.innerHTML;
      if (!drawn) return;
      // Stopping at the first content keeps later drawings from overwriting it.
      watch.disconnect();
      Object.assign(window, { first: drawn });
    });
    // The whole document is watched because the root element doesn't exist yet at this point.
    watch.observe(document, { childList: true, subtree: true });
  });
  expect(await firstDraw()).toContain('type="password"');
  await signIn(page, 'eleve');
  expect(await firstDraw()).toContain('<header');
});

it('asks for its texts until they come', async () => {
  const page = await phone();
  let lost = 0;
  // Requests 1 and 2 are aborted (1 < 3, 2 < 3), and the third goes through, which gives the 3
  // expected at the end.
  await page.route(/textes-fr/, (route) => ((lost += 1) < 3 ? route.abort() : route.continue()));
  await page.clock.install();
  await page.reload();
  // Each failed check runs the block again and moves the page's clock on by three seconds, so the
  // app's pauses between attempts pass quickly. The limit of a minute is real time.
  await vi.waitFor(async () => {
    await page.clock.fastForward(3_000);
    expect(await page.getByRole('button', { name: 'Se connecter' }).count()).toBe(1);
  }, 60_000);
  // Once the texts have come, the app must stop asking.
  expect(lost).toBe(3);
});

it('leads to a new password with the link of the e-mail', async () => {
  const page = await phone();
  await page.getByRole('button', { name: 'Mot de passe oublié ?' }).click();
  // Enter in the field of the link takes the link; folded away again, it holds up nothing.
  const pasteHere = page.getByText("J'ai reçu le lien : le coller ici");
  await pasteHere.click();
  await page.getByLabel('Lien reçu par e-mail').fill('abc');
  await page.keyboard.press('Enter');
  await page.getByText("Ce lien n'est pas reconnu.").waitFor();
  // The wrong link is still in the field; folding it away must not stop the form for the e-mail
  // from being sent.
  await pasteHere.click();

  // Spaces and a capital are typed on purpose; the mail is looked up below under the tidied
  // address.
  await page.getByRole('textbox', { name: 'E-mail', exact: true }).fill(' Adulte@nuvrel.test ');
  await page.getByRole('button', { name: 'Envoyer' }).click();
  await page.getByText('✅ Email envoyé').waitFor();

  const sent = (await (await fetch(`${inject('address')}/local/sent`)).json()) as { to: string; data: unknown }[];
  // The backend is shared by the journeys, so the mail is picked by its address and not by its
  // place in the list.
  const mail = sent.find((thing) => thing.to === 'adulte@nuvrel.test');
  // Turning the data into text finds the link wherever it sits in the mail. If there is none, an
  // empty field is filled in and the steps after it fail.
  const link = /https?:[^"\s]*reset=[\w-]+/.exec(JSON.stringify(mail?.data))?.[0];
  await page.getByLabel('Lien reçu par e-mail').fill(link ?? '');
  await page.getByRole('button', { name: 'Continuer' }).click();

  await page.getByLabel('Nouveau mot de passe').fill('nuvrel-demo');
  // One letter short, so the two entries differ and nothing may be saved yet.
  await page.getByLabel('Confirmez le mot de passe').fill('nuvrel-dem');
  await page.getByRole('button', { name: 'Enregistrer' }).click();
  await page.getByText('Les deux mots de passe ne sont pas identiques.').waitFor();
  await page.getByLabel('Confirmez le mot de passe').fill('nuvrel-demo');
  await page.getByRole('button', { name: 'Enregistrer' }).click();
  await page.getByText('✅ Mot de passe enregistré.').waitFor();
  expect(await page.getByLabel('E-mail').inputValue()).toBe('adulte@nuvrel.test');
  // signIn is given no password, so the one set above has to be the one it types; other journeys
  // with this account depend on that too.
  await signIn(page, 'adulte');
});
