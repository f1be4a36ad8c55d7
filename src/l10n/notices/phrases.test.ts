/*
 * Pins down, row by row, what the two translators of stored French wording return for a given
 * language: titles go through phrase replacement, while instructions must match as a whole. A
 * further test ties the stored French exam label to the label that the exam module writes itself.
 */
import { expect, it } from 'vitest';
import { libelleExamen } from '../exams';
import { traduireConsigne, traduireLibelle } from './phrases';

it.each([
  ['Niveau 3 — Première moitié', 'en', 'Level 3 — first half'],
  ['Examen de fin de niveau 4', 'en', 'End-of-level exam 4'],
  ['Test d’évaluation', 'es', 'Prueba de nivel inicial'],
  ['examen', 'ru', 'Экзамен'],
  ['Devoirs', 'ru', 'Devoirs'],
  ['Tome 2 — Page 14', 'ar', 'المجلد 2 — صفحة 14'],
  ['Exercice 3. (page 12)', 'en', 'Exercise 3 (Page 12)'],
  ['Examen — Tamhidi A', 'ar', 'امتحان — تمهيدي أ'],
  ['Examen — Tamhidi B', 'ru', 'Экзамен — Тамхиди Ба'],
  ['Lecture du Coran', 'es', 'Lecture du Corán'],
  ['  Examen  ', 'fr', 'Examen'],
  ['  ', 'en', ''],
  [null, 'en', ''],
])('label "%s" in %s', (texte, lang, attendu) => {
  // "Devoirs" stays French because only whole words are replaced, and the full stop in "Exercice
  // 3. (page 12)" goes because it stands before a bracket.
  expect(traduireLibelle(texte, lang)).toBe(attendu);
});

it.each(['en', 'ar', 'ru', 'es'])(
  'an exam label that the app stored reads as the app itself writes it in %s',
  (lang) => {
    // The input is always the French form, and both sides use the same exam, so a wording changed
    // on one side only fails here.
    expect(traduireLibelle(libelleExamen(-1, 'level_exam', 'fr'), lang)).toBe(libelleExamen(-1, 'level_exam', lang));
  },
);

it.each([
  [
    'Préparez « Manuel du niveau 2 » pour votre prochain cours. Le document est dans vos manuels.',
    'es',
    'Prepara «Manual del nivel 2» para tu próxima clase. El documento está en tus manuales.',
  ],
  ['Préparez cet examen pour votre prochain cours. ', 'en', 'Prepare this exam for your next lesson.'],
  [
    'Préparez cet examen pour votre prochain cours. Courage !',
    'en',
    'Préparez cet examen pour votre prochain cours. Courage !',
  ],
])('instruction "%s" in %s', (texte, lang, attendu) => {
  expect(traduireConsigne(texte, lang)).toBe(attendu);
});
