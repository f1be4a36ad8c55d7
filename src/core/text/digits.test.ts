/*
 * Checks how typed numbers are read: Arabic digits, decimal marks, and text that is no number and
 * must stay recognisable as such.
 */
import { expect, it } from 'vitest';
import { chiffresLatins, chiffresSeuls, decimalTape, entierTape } from './digits';

it('keeps what a number field may hold', () => {
  expect(chiffresLatins('٠١٢٣٤٥٦٧٨٩ الجزء ٣٠')).toBe('0123456789 الجزء 30');
  expect(chiffresSeuls(' ١٦ م')).toBe('16');
});

it.each([
  ['14,5', '14.5'],
  ['١٤٫٥', '14.5'],
  ['14.', '14.'], // half typed
  ['16', '16'],
  [' ', ''],
  ['12,5/20', '12.5/20'],
  ['-1', '-1'],
  ['12,5 sur 20', '12.5 sur 20'],
])('a mark or an amount typed as %j reads %j', (typed, kept) => {
  expect(decimalTape(typed)).toBe(kept);
});

it.each([
  ['7.5', '7'],
  ['٧٫٥٢', '7'],
  ['120', '120'],
  ['7.', '7'],
])('a whole number typed key by key: %s is %s', (touches, attendu) => {
  let champ: ReturnType<typeof entierTape> = { entier: '', fini: null };
  // Both results go into the next key: after "7." the field shows "7" again, and only `fini` tells
  // that the following 5 must be dropped.
  for (const touche of touches) champ = entierTape(champ.entier + touche, champ.fini);
  expect(champ.entier).toBe(attendu);
  // Emptying the field forgets the point, so a new number can begin.
  expect(entierTape('', champ.fini)).toEqual({ entier: '', fini: null });
});
