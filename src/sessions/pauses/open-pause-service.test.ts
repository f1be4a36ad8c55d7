import { expect, it } from 'vitest';
import { laPlusFrequente } from './open-pause-service';

it.each([
  [[60, 45, 45], 45],
  [[60, 45, 45, 60], 60],
  [[], null],
])('of %j the most frequent is %s', (durees, attendu) => {
  expect(laPlusFrequente(durees)).toBe(attendu);
});
