/*
 * Pays through the app and its checkout pages by card, PayPal and transfer, including payments
 * that are interrupted, refused or begun twice. Each test signs in with an account of its own,
 * opens the payment list, picks a row by its words, goes through the checkout and waits for the
 * app to name what was paid. Some answers are held back or replaced by errors on the way, to see
 * what the app offers next.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { phones, signIn, troubleOnce } from './phone';

const phone = phones();

const history = (page: Page) => page.getByRole('heading', { name: 'Historique des paiements' }).waitFor();
const open = async (page: Page) => {
  await page.getByRole('link', { name: 'Mes paiements' }).click();
  await history(page);
};
/** The app begins again where the payment was, and says what is paid. */
const back = (page: Page, invoice: RegExp) => page.getByRole('main').getByText(invoice).waitFor();
/**
 * Each word narrows the rows further, so an item must contain all of them: "Lecture" and "Payé"
 * together match only rows with both. Without words, every item of the tab matches.
 */
const row = (page: Page, ...words: string[]) =>
  words.reduce((rows, word) => rows.filter({ hasText: word }), page.getByRole('tabpanel').getByRole('listitem'));
/**
 * A click needs exactly one match, so the words must single out one row that can be paid; two such
 * rows make it fail rather than pay the first.
 */
const pay = (page: Page, ...words: string[]) =>
  row(page, ...words)
    .getByRole('button', { name: 'Payer' })
    .click();

/** On the page of the payment. */
async function atCheckout(page: Page, amount: string): Promise<string> {
  // The button carries the amount, so waiting for it checks the price as well as the arrival. The
  // address is returned for a caller that wants to come back to this payment later.
  await page.getByRole('button', { name: `Payer ${amount}` }).waitFor();
  return page.url();
}

interface Charge {
  amount: number;
}
async function charges(page: Page): Promise<number[]> {
  const sent = (await (await page.request.get('/local/sent')).json()) as { data: { charged?: Charge } }[];
  // Entries without a charge turn into an empty list and vanish: one charge of 128 among two other
  // messages gives just 128.
  return sent.flatMap(({ data }) => data.charged?.amount ?? []);
}

it('pays a debt once: after a lost answer, a page that was left, and a second one', async () => {
  const page = await phone();
  await signIn(page, 'dette');
  await open(page);
  await troubleOnce(page, 'POST', '/api/paypal/checkout');
  await pay(page, 'Dette');
  // The fee is 7.5% of 128.00, which is 9.60, and makes 137.60 in total. The card payment further
  // down is for 128.00, so the amount tells which way was used.
  await page.getByText('Montant : 128.00 EUR + frais PayPal (7.5%) : 9.60 EUR = 137.60 EUR').waitFor();
  await page.getByRole('button', { name: /^PayPal/ }).click();
  await page.getByText('Pas de connexion internet.').waitFor();
  await page.getByRole('button', { name: /^PayPal/ }).click();
  const left = await atCheckout(page, '137.60 EUR');
  await page.getByRole('link', { name: 'Revenir à l’application' }).click();

  await history(page);
  await pay(page, 'Dette');
  await page.getByRole('button', { name: /^Carte bancaire/ }).click();
  await page.getByRole('radio', { name: /^Tous les mois/ }).check();
  await page.getByRole('button', { name: 'Continuer vers le paiement sécurisé' }).click();
  await atCheckout(page, '128.00 EUR');
  await page.getByLabel('Jour du prélèvement').selectOption('12');
  await page.getByRole('button', { name: 'Payer' }).click();
  await back(page, /^Langue arabe · .*\s: Payé ✓$/);
  expect(await row(page, 'Dette').count()).toBe(0);
  await page.getByText('puis le 12 de chaque mois').waitFor();

  // The PayPal checkout that was left is opened again by its old address, after the card has paid
  // the same debt.
  await page.goto(left);
  await page.getByText('Ce paiement est déjà réglé.').waitFor();
  // Both amounts are looked for, so a second charge by either way would make the list longer than
  // one.
  expect((await charges(page)).filter((amount) => amount === 128 || amount === 137.6)).toEqual([128]);
});

it('goes on with a subscription that was begun, pays a refused charge by hand, and asks for another rhythm', async () => {
  const page = await phone();
  await signIn(page, 'abonnee');
  await open(page);
  await pay(page, 'Lecture');
  await page.getByRole('button', { name: 'Continuer vers le paiement' }).click();
  await atCheckout(page, '72.00 EUR');
  const owed = '**/rest/v1/payments?*';
  // The failure is put in place while the checkout is still open, so it meets the app when it
  // returns and reads the payments again.
  await page.route(owed, (route) => route.fulfill({ status: 503 }));
  await page.getByRole('button', { name: 'Payer' }).click();
  const again = page.getByRole('button', { name: 'Réessayer' });
  await again.waitFor();
  expect(await page.getByRole('button', { name: 'Payer' }).count()).toBe(0); // nobody knows what is owed
  await page.unroute(owed);
  await again.click();
  await back(page, /^Lecture · .*\s: Payé ✓$/);
  await row(page, 'Lecture', 'Payé').getByRole('link', { name: 'Reçu PDF' }).waitFor();

  // The number is taken before the refused charge is paid, because the check afterwards is for one
  // more active subscription than there was.
  const running = await page.getByText('✓ Actif').count();
  await pay(page, 'Langue arabe', 'Refusé');
  await page.getByRole('button', { name: /^PayPal/ }).click();
  await atCheckout(page, '137.60 EUR');
  await page.getByRole('button', { name: 'Payer' }).click();
  await back(page, /^Langue arabe · .*\s: Payé ✓$/);
  expect(await row(page, 'Langue arabe', 'Refusé').count()).toBe(0);
  expect(await page.getByText('✓ Actif').count()).toBe(running + 1); // the card goes on

  // A phone shows the page in its browser, and the app stays: here the navigation is answered with nothing.
  await page.route('**/api/checkout/*', (route) => route.fulfill({ status: 204 }));
  const settings = page.locator('details', { hasText: 'Passer en mensuel' }).first();
  await settings.locator('summary').click();
  const card = settings.getByRole('button', { name: 'Mettre à jour ma carte' });
  await card.click();
  await settings.getByRole('button', { name: 'Ouverture…' }).waitFor();
  // While the button reads "Ouverture…" its usual name matches nothing. The event stands for the
  // return to the app, after which the button must have its old name and be usable again.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await card.waitFor();

  await settings.getByRole('button', { name: 'Passer en mensuel' }).click();
  await page.getByRole('radio', { name: '28', exact: true }).check();
  await page.getByRole('button', { name: 'Valider — mensuel (le 28)' }).click();
  await page.getByRole('alertdialog').getByText('Demande envoyée au bureau.').waitFor();
  await page.getByRole('button', { name: 'Fermer' }).click();
  await page.getByRole('button', { name: 'Passer en mensuel Demande envoyée' }).waitFor();
});

it('pays by transfer who has no card, also after a subscription was begun and left', async () => {
  const page = await phone();
  await signIn(page, 'adulte');
  // Used twice: the first time the renewal leads to a subscription, the second time the one begun
  // and left is there already, and another way to pay has to be offered.
  const payRenewal = () => row(page, 'Quran', 'Pending').getByRole('button', { name: 'Pay' }).click();
  await page.getByRole('link', { name: 'My payments' }).click();
  await payRenewal();
  await page.getByRole('button', { name: 'Continue to payment' }).click();
  await atCheckout(page, '96.00 EUR');
  await page.getByRole('link', { name: 'Revenir à l’application' }).click();

  await payRenewal();
  await page.getByRole('button', { name: 'Choose how to pay' }).click();
  await page.getByRole('button', { name: /^Bank transfer/ }).click();
  await page.getByText('IBAN : BE00').waitFor();
  await page.getByRole('button', { name: 'Le virement est arrivé' }).click();
  // Counting from zero, this waits for a second paid row. Only then is the pending count read, as
  // that check doesn't wait by itself.
  await row(page, 'Quran', 'Paid').nth(1).waitFor();
  expect(await row(page, 'Quran', 'Pending').count()).toBe(0);
});

it('says who takes a session over from its payer, and what comes with it, before anything is paid', async () => {
  const page = await phone();
  await signIn(page, 'parent.eleve');
  await page.getByRole('button', { name: 'Mon espace' }).click();
  await open(page);
  await page.getByText('Relais de responsable').waitFor();
  await pay(page, '18.00 EUR');
  const dialog = page.getByRole('dialog');
  // Called at three points: when the dialog opens, after another way to pay is chosen, and when it
  // is opened again from the other button. The row pressed says 18.00 EUR, yet the 72.00 EUR that
  // comes with the session must be listed each time.
  const told = async () => {
    await dialog.getByText('Souscrivez pour devenir responsable de la session').waitFor();
    await dialog.getByRole('listitem').filter({ hasText: '72.00 EUR' }).waitFor();
  };
  await told();
  await dialog.getByRole('button', { name: 'Choisir le mode de paiement' }).click();
  await dialog.getByRole('button', { name: /^Carte bancaire/ }).click();
  await told();
  await dialog.getByRole('button', { name: 'Fermer' }).click();
  await page.getByRole('button', { name: 'Souscrire · Langue arabe' }).click();
  await told();
});

it('keeps apart what a parent pays for two children, also while an answer is under way', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  const child = (name: string) => page.getByRole('button', { name });
  const checkout = '**/api/stripe/subscription/checkout';
  await child('Adam Benali').click();
  await open(page);
  await pay(page, 'Langue arabe');
  // Only the checkout request fails, and only once. The subscription has been begun by then, which
  // is why the other rhythm is locked afterwards.
  await page.route(checkout, (route) => route.fulfill({ status: 502 }), { times: 1 });
  await page.getByRole('radio', { name: /^Mensuel/ }).check();
  await page.getByRole('button', { name: 'Continuer vers le paiement' }).click();
  await page.getByText('Changement soumis à validation du bureau.').waitFor(); // it is begun, in this rhythm
  expect(await page.getByRole('radio', { name: /^4 semaines/ }).isDisabled()).toBe(true);
  await page.getByRole('button', { name: 'Annuler' }).click();
  for (const name of ['Lina Benali', 'Adam Benali']) await child(name).click(); // it is read anew

  // The route has to be in place before the click that sends the request, or it would pass unheld.
  const late = await hold(page, '**/api/paypal/checkout');
  await pay(page, 'Langue arabe');
  await page.getByRole('button', { name: 'Choisir le mode de paiement' }).click();
  await page.getByRole('button', { name: /^PayPal/ }).click();
  await late.asked;
  await page.getByRole('button', { name: 'Fermer' }).click();
  await child('Lina Benali').click();
  await row(page, 'Coran', '72.00 EUR').waitFor();
  // The answer for the first child is let through only when the second child's row is on the
  // screen. The next step pays from that row, so the late answer must not carry the page off to
  // the first child's checkout.
  await late.release();
  await pay(page, 'Coran');
  const begunElsewhere = /rest\/v1\/subscriptions/;
  // Only the creation is answered with a conflict; reading the subscriptions goes on as usual. The
  // dialog must then explain it and still offer a single payment.
  await page.route(begunElsewhere, (route) =>
    route.request().method() === 'POST' ? route.fulfill({ status: 409, json: { code: '23505' } }) : route.continue(),
  );
  await page.getByRole('button', { name: 'Continuer vers le paiement' }).click();
  await page.getByText('Un abonnement est déjà en cours pour cette session.').waitFor();
  await page.getByRole('button', { name: /^PayPal/ }).waitFor(); // it can be paid all the same
  await page.unroute(begunElsewhere);
  await page.getByRole('button', { name: 'Fermer' }).click();

  await pay(page, 'Coran');
  await page.getByText('le montant 72 EUR sera prélevé automatiquement toutes les 4 semaines').waitFor();
  await page.getByRole('button', { name: 'Continuer vers le paiement' }).click();
  await atCheckout(page, '72.00 EUR');
  await page.getByRole('button', { name: 'Payer' }).click();

  await back(page, /^Coran · .*\s: Payé ✓$/);
  // The first child's subscription was begun as monthly before the failed checkout, so the monthly
  // plan appears once this is paid, and only with that child.
  await child('Adam Benali').click();
  await pay(page, 'Langue arabe');
  await page.getByRole('button', { name: 'Continuer vers le paiement' }).click();
  await atCheckout(page, '128.00 EUR');
  await page.getByRole('button', { name: 'Payer' }).click();
  await row(page, 'Langue arabe', 'Payé').first().waitFor();
  const plans = page.getByText(/^Abonnement (mensuel|4 semaines)$/);
  // The order counts as well as the names. Polling gives the list time to catch up after a payment
  // or a change of child.
  await expect.poll(() => plans.allTextContents()).toEqual(['Abonnement mensuel', 'Abonnement 4 semaines']);
  await child('Lina Benali').click();
  await row(page, 'Coran', 'Payé').waitFor();
  await expect.poll(() => plans.allTextContents()).toEqual(['Abonnement 4 semaines']);
});

/** Holds one request back until it is released. */
async function hold(page: Page, address: string) {
  let release = () => {};
  // The function given to a promise runs at once, so release and hear are already the real
  // resolvers when they are used or returned, no longer the empty functions they start as.
  const gate = new Promise<void>((resolve) => {
    release = resolve;
  });
  let hear = () => {};
  const asked = new Promise<void>((resolve) => {
    hear = resolve;
  });
  await page.route(
    address,
    async (route) => {
      // The caller learns that the request has come before the wait begins; the other way round, a
      // caller that awaits it before releasing would wait for ever.
      hear();
      await gate;
      await route.continue();
    },
    { times: 1 },
  );
  return { asked, release };
}
