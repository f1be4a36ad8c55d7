/*
 * Checks the site's texts against the French ones, then single lookups in Spanish. Each test loads
 * its language first, because texteDuSite is synchronous and knows only what has been read.
 */
import { expect, it } from 'vitest';
import { LANGUES_APPLI } from '../langue';
import { chargerDictionnaire, texteDuSite } from './dictionary';
import { fr } from './dictionary-fr';

it.each(LANGUES_APPLI.filter((langue) => langue !== 'fr'))(
  'has every text in %s, with its number and its marks',
  async (langue) => {
    await chargerDictionnaire(langue);
    for (const [cle, francais] of Object.entries(fr)) {
      const texte = texteDuSite(cle, langue);
      for (const marque of ['{n}', '✓', '—', '\n']) {
        // A missing text gives undefined, which is neither true nor false, so it fails here too.
        expect(texte?.includes(marque), cle).toBe(francais.includes(marque));
      }
    }
  },
);

it('gives French where a text has no Spanish, and nothing for a key that it lacks', async () => {
  await chargerDictionnaire('es');
  expect(texteDuSite('stu.pay.statusPaid', 'es')).toBe('Pagado ✓');
  expect(texteDuSite('tch.val.statusDone', 'es')).toBe('Effectué');
  expect(texteDuSite('stu.nowhere', 'es')).toBeUndefined();
  // A Map has no inherited keys, as a plain object would.
  expect(texteDuSite('constructor', 'es')).toBeUndefined();
});
