/*
 * Checks, against a fixed present, which lessons may be rated and in what order they are offered.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { canBeRated, coursANoter } from './rating-window';

/**
 * Exactly seven days after the lesson of 3 March at 12:00:00, whose deadline is thus this very
 * instant and already too late; one second later still passes.
 */
const MAINTENANT = Date.parse('2026-03-10T12:00:00Z');

it.each<[string, Course['status'], string, string[], boolean, boolean?]>([
  ['a second before the end of the week', 'done', '2026-03-03T12:00:01Z', [], true],
  ['a week after it began', 'done', '2026-03-03T12:00:00Z', [], false],
  ['once rated', 'done', '2026-03-09T12:00:00Z', ['c'], false],
  ['when it was missed', 'absent_justified', '2026-03-09T12:00:00Z', [], false],
  ['when it was held without the student', 'done', '2026-03-09T12:00:00Z', [], false, false],
])('a lesson can be rated: %s', (_cas, status, date, notes, attendu, attended = true) => {
  expect(canBeRated({ id: 'c', status, date, attended }, new Set(notes), MAINTENANT)).toBe(attendu);
});

// Days left are rounded up: 4.5 days ago leaves 2.5, so 3 and not urgent, while 5 days ago leaves
// 2 and is.
it('puts the lessons first that have to be rated soon', () => {
  const cours = [
    ['la veille', '2026-03-09T18:00:00Z'],
    ['il y a 4 jours et demi', '2026-03-06T00:00:00Z'],
    ['il y a 5 jours', '2026-03-05T12:00:00Z'],
    ['il y a 6 jours et 23 h', '2026-03-03T13:00:00Z'],
    ['il y a 5 jours aussi', '2026-03-05T12:00:00Z'],
    ['noté', '2026-03-09T12:00:00Z'],
  ].map(([id, date]) => ({ id: id!, date: date!, status: 'done' as const, attended: true }));
  const restent = coursANoter(cours, new Set(['noté']), MAINTENANT);
  // `Object.values` relies on `joursRestants` being set before `urgent`. The two lessons with 2
  // days left keep their given order, as the sort is stable.
  expect(restent.map(({ cours: { id }, ...reste }) => [id, ...Object.values(reste)])).toEqual([
    ['il y a 6 jours et 23 h', 1, true],
    ['il y a 5 jours', 2, true],
    ['il y a 5 jours aussi', 2, true],
    ['il y a 4 jours et demi', 3, false],
    ['la veille', 7, false],
  ]);
});
