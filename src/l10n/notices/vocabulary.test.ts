/*
 * Checks the shared vocabulary of notices: dates and hours inside running text, subjects, the word
 * for a session, and the sentences about who pays. Many rows guard what must stay as it is, since
 * these functions work on free text and return what they don't recognise.
 */
import { expect, it } from 'vitest';
import { MOT_SESSION, traduireMatiere, traduireMotsDate, traduirePhrasesResponsable } from './vocabulary';

// In 'le 1er cours, les mardis' no month follows "1er" and a letter follows "mardi", so only the
// hour changes. '15/20' and '13/14' look like dates but would need months 20 and 14.
it.each([
  ['mardi 3 mars à 14h30 (heure de Paris)', 'es', 'martes 3 de marzo a las 14:30 (hora de París)'],
  ['mardi 3 mars à 14h30 (heure de Paris)', 'ar', 'الثلاثاء 3 مارس الساعة 14:30 (بتوقيت باريس)'],
  ['mardi 3 mars à 14h30 (heure locale)', 'ru', '3 марта (вторник) в 14:30 (по местному времени)'],
  ['Samedi 1er août à 9:05', 'en', 'Saturday 1 August at 9:05'],
  ['le 1er cours, les mardis, à 14h30', 'en', 'le 1er cours, les mardis, à 14:30'],
  ['le 06/01 à 9h05, puis le 2027-02-01', 'en', 'le 6 January at 9:05, puis le 1 February 2027'],
  ['15/20, pages 13/14', 'ru', '15/20, pages 13/14'],
  ['mardi 3 mars', 'fr', 'mardi 3 mars'],
  ['mardi 3 mars', 'de', 'mardi 3 mars'],
])('date words of "%s" in %s', (texte, lang, attendu) => {
  expect(traduireMotsDate(texte, lang)).toBe(attendu);
});

it('names a subject inside a sentence, and the session of one', () => {
  expect(traduireMatiere(' TAJWÎD ', 'ru')).toBe('таджвид');
  expect(traduireMatiere(' Hadith ', 'en')).toBe(' Hadith ');
  // A word that is also the name of a built-in object property must not be taken for a subject.
  expect(traduireMatiere('constructor', 'en')).toBe('constructor');
  expect(MOT_SESSION.es('coran')).toBe('sesión de Corán');
  expect(MOT_SESSION.es('Hadith')).toBe('sesión Hadith');
  expect(MOT_SESSION.ar(' ')).toBe('جلستك');
});

it('tells the new payer who pays until then', () => {
  const phrase = (qui: string, forme: string) =>
    `Tant que vous n'avez pas souscrit votre abonnement, ${qui} reste officiellement responsable du ${forme} et continue d'être prélevé pour l'abonnement. Le changement de responsable ne sera effectif qu'une fois votre abonnement souscrit.`;
  expect(traduirePhrasesResponsable(phrase("l'ancien responsable", 'binôme'), 'en')).toContain(
    'Until you subscribe, the previous payer remains the official payer for the pair and',
  );
  expect(traduirePhrasesResponsable(phrase('Nadia Benali', 'groupe'), 'es')).toContain(
    'Nadia Benali sigue siendo oficialmente el responsable del grupo y',
  );
  // "club" is none of the alternatives that the rule allows, so the whole sentence stays French.
  expect(traduirePhrasesResponsable(phrase('Nadia', 'club'), 'es')).toBe(phrase('Nadia', 'club'));
});
