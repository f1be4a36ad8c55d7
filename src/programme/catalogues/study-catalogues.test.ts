/*
 * Checks the labels with their fallbacks, and the table of surahs by its total and four samples.
 */
import { expect, it } from 'vitest';
import { ADVANCED_SUBJECTS, advancedSubjectLabel, methodLabel } from './study-catalogues';
import { SURAHS } from './surahs';

// "constructor" is a name that every plain object inherits, so looking the label up without
// checking the method first would find a function.
it.each([
  ['reference', 'ar', 'مراجع'],
  ['', 'fr', 'Ouvrages de référence'],
  ['constructor', 'fr', 'Ouvrages de référence'],
  ['ancient', 'en', 'Classical method'],
])('the method "%s" in %s', (methode, lang, attendu) => {
  expect(methodLabel(methode, lang)).toBe(attendu);
});

it('names a science in French where its language is unknown', () => {
  const nahw = ADVANCED_SUBJECTS[0]!;
  expect([advancedSubjectLabel(nahw, 'es'), advancedSubjectLabel(nahw, 'de')]).toEqual([
    'An-Nahw (la gramática)',
    'An-Nahwou (la grammaire)',
  ]);
});

it('has the whole Quran', () => {
  // The sum catches a wrong verse count anywhere in the table, unless two errors cancel out.
  expect(SURAHS.reduce((somme, { verses }) => somme + verses, 0)).toBe(6236);
  // Surah n has to stand at index n - 1.
  expect([1, 9, 103, 114].map((n) => SURAHS[n - 1])).toEqual([
    { number: 1, name: 'الفاتحة', verses: 7 },
    { number: 9, name: 'التوبة', verses: 129 },
    { number: 103, name: 'العصر', verses: 3 },
    { number: 114, name: 'الناس', verses: 6 },
  ]);
});
