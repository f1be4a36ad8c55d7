/*
 * Checks the wording and the rules around level exams: labels, the parts on offer, the state on a
 * given day, the student's notice and download addresses. It also checks which subject names count
 * as Quran.
 */
import { expect, it } from 'vitest';
import { etatExamen, libelleExamen, messageExamenPrevu, partiesProposees, urlTelechargement } from './exams';
import { estMatiereCoran } from './quran';

it.each<[number | null, string | null, string, string]>([
  [3, 'first_half', 'en', 'Level 3 — First half'],
  [-2, null, 'ar', 'تمهيدي أ — امتحان المستوى'],
  [-1, 'level_exam', 'ru', 'Тамхиди Ба — Экзамен уровня'],
  [-1, 'first_half', 'fr', 'Tamhidi Ba — Première moitié'],
  [5, 'full', 'fr', 'Niveau 5'],
  [4, null, 'de', 'Niveau 4'],
  [0, null, 'es', 'Nivel 0'],
  [null, 'level_exam', 'fr', ''],
])('label of %s %s in %s', (niveau, partie, lang, attendu) => {
  // Level 0 is a real level, while null gives no label. A preparatory level without a part gets
  // the level exam, but a named half is kept; an unknown part such as 'full' is left out.
  expect(libelleExamen(niveau, partie, lang)).toBe(attendu);
});

it('a preparatory level has one exam, any other two halves', () => {
  expect([null, -1, 0].map(partiesProposees)).toEqual([[], ['level_exam'], ['first_half', 'second_half']]);
});

it.each([
  ['tomorrow in Paris', 'a_faire', '2026-12-14T10:00:00Z', '2026-12-13T22:59:00Z', 'programme'],
  ['from midnight in Paris on', 'a_faire', '2026-12-14T22:30:00Z', '2026-12-13T23:00:00Z', 'a_passer'],
  ['last week', 'a_faire', '2026-12-01T10:00:00Z', '2026-12-13T10:00:00Z', 'a_passer'],
  ['no readable date', 'a_faire', 'pas une date', '2026-12-13T10:00:00Z', 'a_passer'],
  ['a copy counts more than the date', 'rendu', '2026-12-20T10:00:00Z', '2026-12-13T10:00:00Z', 'copie_envoyee'],
] as const)('%s', (_cas, etape, courseAt, maintenant, attendu) => {
  // Paris is an hour ahead of UTC in December: 22:59Z is still the 13th there, 23:00Z already the
  // 14th, the day of the lesson.
  expect(etatExamen({ etape, courseAt, maintenant: new Date(maintenant) })).toBe(attendu);
});

it('the notice names the exam only when it has a name', () => {
  expect(messageExamenPrevu('Niveau 2', 'de').corps).toContain('examen de niveau (Niveau 2). Rendez-vous');
  // With an empty label the brackets go too, and the full stop follows the opening directly.
  expect(messageExamenPrevu('', 'en').corps).toContain('level exam. Go to');
});

it('a download keeps the query of a signed address', () => {
  expect(urlTelechargement('/sujet.pdf', 'Examen — 3')).toBe('/sujet.pdf?download=Examen%20%E2%80%94%203');
  // The address already has a query, so the name is joined with `&`; a second `?` would become
  // part of the token.
  expect(urlTelechargement('/sujet.pdf?token=x', 'a')).toBe('/sujet.pdf?token=x&download=a');
});

it.each([
  ['Tajwîd', true],
  ['TAJWID & lecture', true],
  ['القرآن الكريم', true],
  ['Coran', true],
  ['Langue arabe', false],
  [null, false],
])('%s is a Quran subject: %s', (matiere, attendu) => {
  expect(estMatiereCoran(matiere)).toBe(attendu);
});
