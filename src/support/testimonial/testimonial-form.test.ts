/*
 * Checks which reason holds a testimonial back, at the edges: 19 characters within blanks are too
 * few, 20 are enough, and no reason at all reads as undefined.
 */
import { expect, it } from 'vitest';
import { probleme } from './testimonial-form';

it.each([
  ['without a name', ' ', 'x'.repeat(20), true, 'required'],
  ['without a text', 'Adam', '  ', true, 'required'],
  ['with 19 characters and blanks around them', 'Adam', ` ${'x'.repeat(19)} `, true, 'minQuote'],
  ['without consent', 'Adam', 'x'.repeat(20), false, 'consentRequired'],
  ['with all of it', 'Adam', 'x'.repeat(20), true, undefined],
])('a testimonial %s', (_cas, authorName, quote, consent, texte) => {
  expect(probleme({ authorName, quote, consent })?.texte).toBe(texte);
});
