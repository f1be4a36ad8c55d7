import { expect, it } from 'vitest';
import { LANGUES_APPLI } from '../langue';
import { chargerDictionnaire, texteDuSite } from './dictionary';
import { fr } from './dictionary-fr';

it.each(LANGUES_APPLI)('has every text in %s, with its number and its marks', async (langue) => {
  await chargerDictionnaire(langue);
  for (const [cle, francais] of Object.entries(fr)) {
    const texte = texteDuSite(cle, langue);
    expect(texte, cle).not.toBe(cle);
    for (const marque of ['{n}', '✓', '—', '\n']) expect(texte.includes(marque), cle).toBe(francais.includes(marque));
  }
});

it('falls back to French, then to the key', async () => {
  await chargerDictionnaire('es');
  expect(texteDuSite('stu.pay.statusPaid', 'es')).toBe('Pagado ✓');
  expect(texteDuSite('tch.val.statusDone', 'es')).toBe('Effectué');
  expect(texteDuSite('stu.nowhere', 'es')).toBe('stu.nowhere');
});
