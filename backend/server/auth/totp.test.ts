/*
 * Checks codes against known values, and how late one is still taken.
 */
import { expect, it } from 'vitest';
import { isTotpCode, totpCode } from './totp';

const SECRET = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ'; // "12345678901234567890", the key of RFC 6238

it.each([
  [59, '287082'],
  [1_111_111_109, '081804'],
  [20_000_000_000, '353130'],
])('gives the code of the standard at %i s', (seconds, code) => {
  expect(totpCode(SECRET, seconds * 1000)).toBe(code);
});

// The code belongs to step 1: 89 s falls in step 2, a neighbour, 119 s in step 3.
it.each([
  ['at once', 0, true],
  ['a step late', 30, true],
  ['two steps late', 60, false],
])('takes a code %s: %s', (_when, later, taken) => {
  expect(isTotpCode(SECRET, '287082', (59 + later) * 1000)).toBe(taken);
});
