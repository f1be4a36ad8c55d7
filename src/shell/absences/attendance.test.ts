/*
 * Checks which lessons absencesDe picks and in what order, and that estRattrape accepts only a
 * done lesson at the very instant of the new date.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { absencesDe, estRattrape } from './attendance';

/**
 * Gives the lessons consecutive days from 1 December, so the last status is the newest; the date
 * stays valid for up to nine.
 */
const cours = (...statuts: Course['status'][]) =>
  statuts.map((status, i) => ({ status, date: `2026-12-0${i + 1}T10:00:00Z` }));

it('lists technical problems with the absences, newest first', () => {
  const liste = absencesDe(cours('absent_justified', 'done', 'platform_issue'));
  expect(liste.map((c) => c.status)).toEqual(['platform_issue', 'absent_justified']);
});

it.each([
  ['2026-12-02T10:00:00+00:00', true],
  ['2026-12-03T10:00:00Z', false], // missed again
  ['2026-12-09T10:00:00Z', false], // to come
  [null, false],
])('a lesson moved to %s is made up: %s', (rescheduledToDate, attendu) => {
  const lecons = cours('absent_justified', 'done', 'absent_unjustified');
  expect(estRattrape({ rescheduledToDate }, lecons)).toBe(attendu);
});
