/*
 * Checks that each word of a query must occur somewhere in the fields, whatever the accents, case,
 * order or kind of digits, and that empty fields never match a word.
 */
import { expect, it } from 'vitest';
import { matchesSearch } from './search-match';

it.each<[string, string | null, (string | null)[], boolean]>([
  ['accents and case', 'eleve  AHM', ['Ahmed', 'Élève'], true],
  ['pieces of words in any order', 'ed ah', ['Ahmed'], true],
  ['Arabic digits', 'جدول ٢', ['جدول 2'], true],
  ['one word is missing', 'ahmed sara', ['Ahmed', 'Élève'], false],
  ['an empty query', '  ', [], true],
  ['nothing to search in', 'x', ['', null], false],
])('%s', (_case, query, fields, expected) => {
  expect(matchesSearch(query, fields)).toBe(expected);
});
