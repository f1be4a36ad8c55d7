/*
 * Runs one reading programme's record through familyLines and readingLines and compares captions,
 * values and order. The two share their lines on exams and differ in how they write pages.
 */
import { expect, it } from 'vitest';
import { readingLines } from '../history/reading-lines';
import { familyLines } from './family-lines';

/**
 * Mixes what must show with what must vanish: an empty pair of pages, an empty list, a revision
 * that is filled in but unticked, and ids. `sections` has no homework, which is enough to leave
 * out `consigne_ar`.
 */
const LECTURE = {
  program: 'medine',
  level: '-1',
  appreciation: 'good',
  sections: { study: true, revision: false, exam_done: true },
  study: {
    text: [
      { from: '9', to: '11' },
      { from: '14', to: '' },
      { from: '', to: '' },
    ],
    rules: [],
  },
  revision: { text: [{ from: '1', to: '2' }] },
  exam_done: {
    level: '2',
    result: 'reussi',
    next_text_book_id: 'b1',
    next_text_book_title: 'Tome 3',
  },
  exam_next: { level: '3', book_id: 'b2' },
  consigne_ar: 'راجع الدرس',
  extra_doc_ids: ['b3'],
};

it('gives a family no ids and nothing that the teacher has unticked again', () => {
  expect(familyLines(LECTURE, undefined, 'fr')).toEqual([
    ['Appréciation', 'Bien'],
    ['Programme', 'Programme de Médine'],
    ['Niveau', 'Tamhidi B'],
    ['Pages étudiées', 'Texte: de 9 à 11 · 14'],
    ['Examen effectué', 'Niveau 2 — Réussi'],
    ['Manuel attribué (texte)', 'Tome 3'],
  ]);
});

it('gives a teacher the same in the words of the programme', () => {
  expect(readingLines(LECTURE, 'fr').map(({ libelle, valeur }) => `${libelle} : ${valeur}`)).toEqual([
    'Programme : Programme de Médine',
    'Niveau : Tamhidi B',
    'Étude du jour — livre de texte (pages) : 9 → 11 · 14 → ?',
    'Examen effectué : Niveau 2 — Réussi',
    'Manuel attribué (texte) : Tome 3',
  ]);
  // Without `sections` the exam still shows. The title "Tome 3" is still in the data, but with
  // "a_revoir" it gives no line.
  const revu = { program: 'autre', exam_done: { ...LECTURE.exam_done, result: 'a_revoir' } };
  expect(readingLines(revu, 'fr').map(({ valeur }) => valeur)).toEqual(['Autre programme', 'Niveau 2 — À revoir']);
  // Parts of an unexpected shape, null or a plain text, are passed over without an error, and the
  // remark is trimmed.
  expect(readingLines({ program: 'autre', exam_done: null, study: 'x', comments: ' Bravo ' }, 'fr')).toMatchObject([
    { valeur: 'Autre programme' },
    { valeur: 'Bravo' },
  ]);
});
