import { expect, it } from 'vitest';
import { formatDossierNo } from './file-number';

it.each([
  [42, 'D-00042'],
  ['17', 'D-00017'],
  [7.9, 'D-00007'],
  [123456, 'D-123456'],
  [0, null],
  [-3, null],
  [null, null],
  ['x', null],
  [Infinity, null],
])('writes the file number %s as %s', (value, text) => {
  expect(formatDossierNo(value)).toBe(text);
});
