/*
 * Pins the edges of the reporting window by passing a fixed `now` to both functions, so the
 * results don't depend on the clock. The table covers one lesson's state at chosen instants, and
 * the last test covers filtering and order over a list.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { courseReportState, reportableCourses } from './course-report-window';

/**
 * With 60 minutes this lesson ends at 11:00, opens for reports at 10:15 and closes at 11:00 the
 * next day.
 */
const COURS = '2026-12-13T10:00:00Z';

it.each<[string, string, number | null, Course['status'], string]>([
  ['before its first quarter of an hour', '2026-12-13T10:14:59Z', 60, 'scheduled', 'too_early'],
  ['from then on, while it still runs', '2026-12-13T10:15:00Z', 60, 'scheduled', 'open'],
  ['until a day after its end', '2026-12-14T10:59:59Z', 60, 'done', 'open'],
  ['no longer at that instant', '2026-12-14T11:00:00Z', 60, 'done', 'closed'],
  ['a shorter lesson closes sooner', '2026-12-14T10:45:00Z', 45, 'done', 'closed'],
  ['without a length it is an hour', '2026-12-14T10:59:59Z', 0, 'done', 'open'],
  ['cancelled', '2026-12-13T12:00:00Z', 60, 'cancelled', 'superseded'],
  ['moved', '2026-12-13T12:00:00Z', null, 'reported', 'superseded'],
])('a lesson %s', (_cas, maintenant, duree, statut, attendu) => {
  expect(courseReportState(COURS, duree, new Date(maintenant), statut)).toBe(attendu);
});

it('offers the lessons that can be reported, the latest first', () => {
  const cours = ['2026-12-12T12:00:00Z', COURS, '2026-12-13T11:50:00Z', '2026-12-12T08:00:00Z', 'illisible'].map(
    (date) => ({ date, durationMin: 60, status: 'done' as const }),
  );
  // The 11:50 lesson opens only at 12:05, the 08:00 one closed at 09:00 today, and the unreadable
  // date has no window.
  expect(reportableCourses(cours, new Date('2026-12-13T12:00:00Z')).map(({ date }) => date)).toEqual([
    COURS,
    '2026-12-12T12:00:00Z',
  ]);
});
