/*
 * Checks the names under which a phone stores files: cleaned, given an ending where none is known,
 * and cut.
 */
import { expect, it } from 'vitest';
import { nameForPhone } from './file-names';

// In the last row, 76 letters and the four characters of ".pdf" make 80.
it.each([
  ['Leçon 3.2 — القراءة.pdf', 'application/pdf', 'Leçon 3.2 — القراءة.pdf'],
  ['IMG_0012.JPG', 'image/jpg', 'IMG_0012.jpg'],
  ['Mon fichier', 'image/png', 'Mon fichier.png'],
  ['exercice 2.1', 'application/pdf; charset=binary', 'exercice 2.1.pdf'],
  ['film.mp4', 'video/mp4', 'film.mp4'],
  ['../../databases/x.pdf', 'application/pdf', '_.._databases_x.pdf'],
  ['..', 'text/plain', 'document.txt'],
  [`${'ق'.repeat(200)}.pdf`, 'application/pdf', `${'ق'.repeat(76)}.pdf`],
])('%s of type %s is kept as %s', (name, type, kept) => {
  expect(nameForPhone({ name, type })).toBe(kept);
});
