import { expect, it } from 'vitest';
import { ajouterJours, debutSemaine } from './week';

// The device stands in New York (see vitest.config.ts), whose clocks change on 8 March and 1 November 2026.
it.each([
  ['a Saturday starts its own week', '2026-12-12T09:00', '2026-12-12T00:00'],
  ['a Friday is its last day', '2026-12-18T23:59', '2026-12-12T00:00'],
  ['a Sunday', '2026-12-13T00:00', '2026-12-12T00:00'],
  ['over a change of clocks', '2026-03-10T12:00', '2026-03-07T00:00'],
])('%s', (_cas, jour, samedi) => {
  expect(debutSemaine(new Date(jour))).toEqual(new Date(samedi));
});

it('moves by calendar days, whatever their length', () => {
  expect(ajouterJours(new Date('2026-03-07T00:00'), 7)).toEqual(new Date('2026-03-14T00:00'));
});
