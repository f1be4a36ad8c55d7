/*
 * Pins the written forms of lesson counts, French ordinals and amounts of money, with rows chosen
 * where a rule changes.
 */
import { expect, it } from 'vitest';
import { compterAr, compterRu, ordinalFr } from './counts';
import { ecrireMontant, ecrireMontantCourt } from './money';

// Russian goes by the last digit except after 11, so 21 takes the form of 1; 103 takes the form of
// 3 in both languages.
it.each([
  [0, '0 уроков', '0 حصة'],
  [1, '1 урок', 'حصة واحدة'],
  [2, '2 урока', 'حصتان'],
  [5, '5 уроков', '5 حصص'],
  [11, '11 уроков', '11 حصة'],
  [21, '21 урок', '21 حصة'],
  [103, '103 урока', '103 حصص'],
])('%i lessons in Russian and in Arabic', (nombre, russe, arabe) => {
  expect(compterRu(nombre, 'урок', 'урока', 'уроков')).toBe(russe);
  expect(compterAr(nombre, 'حصة واحدة', 'حصتان', 'حصص', 'حصة')).toBe(arabe);
});

it('counts in French from the first on', () => {
  expect([ordinalFr(1), ordinalFr(1, true), ordinalFr(2), ordinalFr(21)]).toEqual(['1er', '1re', '2e', '21e']);
});

// No currency and an empty one both give EUR.
it.each([
  [45, undefined, '45.00 EUR', '45 EUR'],
  [45.5, '', '45.50 EUR', '45.5 EUR'],
  [0.1 + 0.2, 'USD', '0.30 USD', '0.3 USD'],
  [1000 / 3, 'EGP', '333.33 EGP', '333.33 EGP'],
  [-50, 'EGP', '-50.00 EGP', '-50 EGP'],
])('the amount %d %s', (montant, devise, entier, court) => {
  expect(ecrireMontant(montant, devise)).toBe(entier);
  // The short form joins amount and currency with a no-break space.
  expect(ecrireMontantCourt(montant, devise)).toBe(court.replace(' ', '\u00a0'));
});
