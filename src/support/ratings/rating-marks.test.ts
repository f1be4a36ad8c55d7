/*
 * Pins the rounding of a rating's mark and of the mean of several marks, with exact comparison.
 */
import { expect, it } from 'vitest';
import { moyenneAvis, noteAvis } from './rating-marks';

// 4, 4, 5 and 4 make 170 tenths; a quarter is 42.5, which goes up to 4.3.
it.each([
  [[4, 4, 5, 4], 4.3],
  [[5, 5, 5, 5], 5],
  [[1, 1, 1, 2], 1.3],
  [[3, 3, 4, 3], 3.3],
  [[5, 4, 5, 5], 4.8],
])('the mark of %j is %d', ([punctuality, pedagogy, patience, connection], note) => {
  expect(
    noteAvis({ punctuality: punctuality!, pedagogy: pedagogy!, patience: patience!, connection: connection! }),
  ).toBe(note);
});

// 1.1 and 1.2 make 23 tenths, so 11.5 and then 1.2.
it.each([
  [[], null],
  [[4.3, 4.8], 4.6],
  [[4.3, 4.4], 4.4],
  [[1.1, 1.2], 1.2],
  [[4.3, 4.3, 4.4], 4.3],
])('the mean of %j is %s', (notes, moyenne) => {
  expect(moyenneAvis(notes)).toBe(moyenne);
});
