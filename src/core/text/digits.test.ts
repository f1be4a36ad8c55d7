import { expect, it } from 'vitest';
import { chiffresLatins, chiffresSeuls, decimalSeul } from './digits';

it('keeps what a number field may hold', () => {
  expect(chiffresLatins('٠١٢٣٤٥٦٧٨٩ الجزء ٣٠')).toBe('0123456789 الجزء 30');
  expect(chiffresSeuls(' ١٦ م')).toBe('16');
});

it.each([
  ['14,5', '14.5'],
  ['١٤٫٥', '14.5'],
  ['14.', '14.'], // half typed
  ['1.4.5', '1.45'],
  ['16', '16'],
  ['abc', ''],
])('reads %j as %j', (typed, kept) => {
  expect(decimalSeul(typed)).toBe(kept);
});
