/*
 * Pins the two helpers that sum up a student's exams: the means, which leave out null marks but
 * keep zeros, and the grouping by month.
 */
import { expect, it } from 'vitest';
import { moyennes, parMois } from './averages';

const notes = (...paires: [ecrit: number | null, oral: number | null][]) =>
  paires.map(([writtenScore, oralScore]) => ({ writtenScore, oralScore }));

// Written 10 and 16 with oral 20 make 46 over three marks; the mean of the two means would be
// 16.5.
it.each([
  ['the marks are pooled', notes([10, 20], [16, null]), { ecrit: 13, oral: 20, generale: 46 / 3 }],
  ['a zero is a mark', notes([0, null], [null, null]), { ecrit: 0, oral: null, generale: 0 }],
  ['nothing marked yet', notes([null, null]), { ecrit: null, oral: null, generale: null }],
])('averages: %s', (_cas, evaluations, attendu) => {
  expect(moyennes(evaluations)).toEqual(attendu);
});

// The tests run in New York, where midnight UTC is the day before.
it('groups exams by the month of their day', () => {
  const jours = ['2026-12-31', '2026-12-01', '2026-11-30'].map((examDate) => ({ examDate }));
  expect(parMois(jours).map(([mois, duMois]) => [mois, duMois.length])).toEqual([
    ['2026-12', 2],
    ['2026-11', 1],
  ]);
});
