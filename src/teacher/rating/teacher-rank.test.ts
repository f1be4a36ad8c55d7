/*
 * Checks how `mapRank` reads the site's answer. Each case changes a few fields of one full answer,
 * and only the fields that it names are compared.
 */
import { expect, it } from 'vitest';
import { mapRank } from './teacher-rank';

/**
 * Complete and ranked; the cases are spread over a copy, so none affects the next.
 */
const said = {
  ok: true,
  note: 4.62,
  avis: 37,
  classe: true,
  rang: 2,
  total: 14,
  genre: 'male',
  score: 87,
  heures: 32,
  assiduite: 27.46,
};

it.each([
  ['ranked', {}, { note: 4.62, avis: 37, rang: 2, femme: false, score: 87 }],
  ['not ranked this month', { classe: false, score: null }, { rang: null, score: null }],
  ['a place of 0', { rang: 0 }, { rang: null }],
  ['no reviews', { avis: 0, note: 0 }, { note: null, avis: 0 }],
  ['reviews without a mark', { note: null }, { note: null, avis: 0 }],
])('reads the answer of the site: %s', (_case, change, expected) => {
  expect(mapRank({ ...said, ...change })).toMatchObject(expected);
});
