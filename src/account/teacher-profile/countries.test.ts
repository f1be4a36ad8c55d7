/*
 * Checks that the lookup matches codes exactly: lower case, unknown, empty and null codes all give
 * undefined.
 */
import { expect, it } from 'vitest';
import { getCountry } from './countries';

it('finds a country by its code as it is written in the table', () => {
  expect(getCountry('EG')).toEqual({ code: 'EG', name: 'Egypte', timezone: 'Africa/Cairo', flag: 'EG' });
  expect([getCountry('eg'), getCountry('ZZ'), getCountry(''), getCountry(null)]).toEqual(Array(4).fill(undefined));
});
