/*
 * Checks the pure planning behind the paid quota: which lessons count, which planned ones go when
 * there are too many, and which dates fill a gap. `cours` builds the lessons and `dates` reduces
 * the results to UTC minutes, so that the expectations stay short. The present moment is passed in
 * as a fixed value, so the outcome doesn't depend on the day the tests run.
 */
import { describe, expect, it } from 'vitest';
import { coursQuiComptent, coursEnTrop, coursManquants, type CoursDeSession } from './quota-plan';

let rang = 0;
/** "2026-03-21T17:00Z", with a status when it isn't a planned lesson. */
function cours(debut: string, plus: Partial<CoursDeSession> = {}): CoursDeSession {
  const course_date = new Date(debut).toISOString();
  return { id: `c${rang++}`, course_date, duration_min: 60, status: 'scheduled', original_date: null, ...plus };
}
/**
 * Null stays null here, so a missing rhythm can be told from an empty list of dates.
 */
const dates = (liste: { course_date: string }[] | null) => liste?.map((c) => c.course_date.slice(0, 16)) ?? null;

it('a moved lesson counts once, a cancelled one never', () => {
  const deplace = cours('2026-03-02T10:00Z', { status: 'reported' });
  // The same moment is written with "+00:00" here and with ".000Z" in the moved lesson, so the two
  // match only when compared as instants, not as text.
  const remplacant = cours('2026-03-05T10:00Z', { original_date: '2026-03-02T10:00:00+00:00' });
  const annule = cours('2026-03-09T10:00Z', { status: 'cancelled' });
  expect(coursQuiComptent([deplace, remplacant, annule])).toEqual([remplacant]);
});

it('the latest planned lessons go first when there are too many, never one that has begun', () => {
  const maintenant = Date.parse('2026-03-03T10:00Z');
  const liste = [
    cours('2026-03-02T10:00Z'),
    cours('2026-03-03T11:00Z'),
    cours('2026-03-10T10:00Z'),
    cours('2026-03-17T10:00Z', { status: 'done' }),
  ];
  expect(dates(coursEnTrop(liste, 1, maintenant))).toEqual(['2026-03-10T10:00']);
  // Five are asked for but two can go: the lesson of 2 March has begun and that of 17 March is
  // done.
  expect(dates(coursEnTrop(liste, 5, maintenant))).toEqual(['2026-03-10T10:00', '2026-03-03T11:00']);
});

describe('missing lessons follow the weekly Paris times', () => {
  const maintenant = Date.parse('2026-01-01T00:00Z');
  const manquants = (liste: CoursDeSession[], nombre: number) => dates(coursManquants(liste, nombre, null, maintenant));

  // Inputs and results are in UTC. 22 March 01:30Z is 02:30 in Paris, a time that 29 March skips,
  // so the expected 01:30Z is 03:30 there.
  it.each([
    // Paris goes to summer time on Sunday 29 March 2026 and back on Sunday 25 October.
    ['18:00 stays 18:00 in spring', ['2026-03-21T17:00Z'], 2, ['2026-03-28T17:00', '2026-04-04T16:00']],
    ['and in autumn', ['2026-10-17T16:00Z'], 2, ['2026-10-24T16:00', '2026-10-31T17:00']],
    ['an hour left out is an hour later', ['2026-03-22T01:30Z'], 1, ['2026-03-29T01:30']],
    ['00:30 is already the next day in Paris', ['2026-03-20T23:30Z'], 2, ['2026-03-27T23:30', '2026-04-03T22:30']],
    [
      'the more frequent time of a day comes first',
      ['2026-01-05T17:00Z', '2026-01-12T09:00Z', '2026-01-19T09:00Z'],
      1,
      ['2026-01-26T09:00'],
    ],
    [
      'several days a week in turn',
      ['2026-01-05T09:00Z', '2026-01-07T09:00Z'],
      3,
      ['2026-01-12T09:00', '2026-01-14T09:00', '2026-01-19T09:00'],
    ],
  ])('%s', (_cas, prevus, nombre, attendus) => {
    const liste = prevus.map((debut) => cours(debut));
    expect(manquants(liste, nombre)).toEqual(attendus);
  });

  it('they begin after the last lesson held or planned, whatever was cancelled later', () => {
    const liste = [
      cours('2026-01-05T09:00Z'),
      cours('2026-01-14T09:00Z', { status: 'done' }),
      cours('2026-02-02T09:00Z', { status: 'cancelled' }),
    ];
    // The rhythm is Monday 10:00 in Paris, from the one planned lesson. Counting starts after the
    // lesson done on Wednesday 14 January, which gives Monday 19; the cancelled one in February
    // doesn't push it back.
    expect(manquants(liste, 1)).toEqual(['2026-01-19T09:00']);
  });

  it('without a planned lesson there is no rhythm to follow', () => {
    expect(manquants([cours('2026-01-05T09:00Z', { status: 'done' })], 1)).toBeNull();
  });
});
