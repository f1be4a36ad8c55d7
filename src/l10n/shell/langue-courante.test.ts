/*
 * Checks how the interface language is first picked, written onto the page and switched later. No
 * browser is needed: document and localStorage are stubbed, and the languages shown are collected
 * in an array instead of being drawn.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Langue } from '../langue';
import { creerChoixLangue, langueInitiale, marquerPage, type LangueCourante } from './langue-courante';

// A device code is cut to two letters and put in lower case: 'AR-sa' gives 'ar'.
it.each([
  ['the last run', 'ru', 'en-GB', 'ru'],
  ['the device, in any case', null, 'AR-sa', 'ar'],
  ['a stored code that is none', 'de', 'es-MX', 'es'],
  ['a device language that the app lacks', null, 'de-AT', 'fr'],
  ['a device that says nothing', null, undefined, 'fr'],
])('starts in the language of %s', (_cas, stockee, appareil, attendue) => {
  expect(langueInitiale(stockee, appareil)).toBe(attendue);
});

describe('the page', () => {
  afterEach(() => vi.unstubAllGlobals());

  it('takes language and direction, and keeps the language for the next start', () => {
    const racine = { lang: 'fr', dir: '' };
    const stockage = new Map<string, string>();
    vi.stubGlobal('document', { documentElement: racine });
    vi.stubGlobal('localStorage', { setItem: (cle: string, valeur: string) => stockage.set(cle, valeur) });
    marquerPage('ar');
    expect(racine).toEqual({ lang: 'ar', dir: 'rtl' });
    expect(stockage.get('appli_langue')).toBe('ar');
    // Without any storage the page must still take its language and direction.
    vi.stubGlobal('localStorage', undefined);
    marquerPage('ru');
    expect(racine).toEqual({ lang: 'ru', dir: 'ltr' });
  });
});

describe('choosing a language', () => {
  function choix() {
    const montrees: LangueCourante[] = [];
    return { ...creerChoixLangue((courante) => montrees.push(courante)), montrees };
  }

  it('shows a language with its own texts, and the last choice only', async () => {
    const { choisir, montrees } = choix();
    // All three start before any texts arrive, so the counter stands at 3 and only 'en', which
    // holds 3, is shown.
    await Promise.all([choisir('ru'), choisir('es'), choisir('en')]);
    // The word 'Language' comes from the English table, which proves that code and texts belong
    // together.
    expect(montrees.map(({ langue, textes }) => [langue, textes.langue])).toEqual([['en', 'Language']]);
  });

  it.each([
    ['applies the language of the account', null, 'ar', ['fr', 'ar']],
    ['keeps the present one without a profile', null, null, ['fr']],
    ['keeps a choice made before the account answers', 'ru', 'en', ['fr', 'ru']],
  ] as const)('%s', async (_cas, choisie, duCompte, attendues) => {
    const { choisir, choisirSelonCompte, montrees } = choix();
    await choisir('fr');
    let repondre: (langue: Langue | null) => void = () => {};
    // This must start before the user's choice below: it notes the counter at 1, 'ru' raises it to
    // 2, and the account's 'en' is then dropped.
    const application = choisirSelonCompte(new Promise((resolve) => (repondre = resolve)));
    if (choisie) await choisir(choisie);
    repondre(duCompte);
    await application;
    expect(montrees.map(({ langue }) => langue)).toEqual(attendues);
  });
});
