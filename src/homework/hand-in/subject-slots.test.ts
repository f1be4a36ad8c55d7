/*
 * Pins down which lesson stands for a subject, and which teacher receives the work. Both tables
 * pass `MAINTENANT` as the clock, so the results do not depend on the day they run. The first
 * gives no sessions and looks at the choice of lesson alone; the second keeps to one subject and
 * varies who gave the lessons and who has the session now.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import { subjectSlots } from './subject-slots';

const MAINTENANT = Date.parse('2026-12-16T12:00:00Z');
/**
 * `date` holds the day and the hour: '09T10' becomes 2026-12-09T10:00:00Z.
 */
const cours = (id: string, date: string, status: Course['status'], plus = {}) => ({
  id,
  date: `2026-12-${date}:00:00Z`,
  status,
  sessionId: 's',
  subject: 'Coran',
  teacherId: 'ahmad',
  teacherName: 'Ahmad',
  byColleague: false,
  ...plus,
});

// Now is noon on the 16th, so '16T11' has begun and '17T10' has not. In the last case 'Coran ' is
// trimmed and the subjects are sorted by name, which puts b before a although its lesson is older.
it.each([
  ['held a week ago', [cours('a', '09T10', 'done')], ['a']],
  ['one begun today counts more', [cours('a', '09T10', 'done'), cours('b', '16T11', 'scheduled')], ['b']],
  ['in any order', [cours('b', '16T11', 'scheduled'), cours('a', '09T10', 'done')], ['b']],
  ['moved, past', [cours('a', '09T10', 'reported')], ['a']],
  ['moved, still ahead', [cours('a', '17T10', 'reported')], []],
  ['missed, cancelled or to come', [cours('a', '09T10', 'absent_unjustified'), cours('b', '17T10', 'scheduled')], []],
  [
    'without subject or teacher',
    [cours('a', '09T10', 'done', { subject: ' ' }), cours('b', '09T10', 'done', { teacherId: '' })],
    [],
  ],
  [
    'two subjects',
    [cours('a', '09T10', 'done', { subject: 'Tajwid' }), cours('b', '08T10', 'done', { subject: 'Coran ' })],
    ['b', 'a'],
  ],
])('work goes to the latest lesson of its subject: %s', (_cas, lecons, attendus) => {
  expect(subjectSlots(lecons, [], MAINTENANT).map(({ courseId }) => courseId)).toEqual(attendus);
});

/**
 * Ahmad is already the teacher in `cours`, so the flag is enough.
 */
const AHMAD = { byColleague: true };
const MARIAM = { byColleague: true, teacherId: 'mariam', teacherName: 'Mariam' };
const SIENNE = { ...MARIAM, byColleague: false }; // she is the session's teacher, the lesson names nobody
const session = (id: string, plus = {}) => ({
  id,
  teacher_id: 'mariam',
  teacherName: 'Mariam',
  status: 'active' as const,
  parent_session_id: null,
  end_date: '2026-12-31',
  ...plus,
});
/**
 * The end date lies before the 16th, so the next session of the chain decides.
 */
const FINIE = { status: 'ended', end_date: '2026-12-10' };
/**
 * Tied to 's' by its parent, so that both are followed as one chain.
 */
const SUITE = session('suite', { parent_session_id: 's' });
const DANS_LA_SUITE = { sessionId: 'suite' };

// Mariam's session by now: her lessons and Ahmad's, the oldest first.
it.each([
  ['its teacher', [SIENNE, SIENNE], [session('s')], 'mariam'],
  ['a colleague who stood in', [SIENNE, AHMAD], [session('s')], 'ahmad'],
  ['a colleague who stood in for weeks', [SIENNE, AHMAD, AHMAD, AHMAD], [session('s')], 'ahmad'],
  ['the former teacher, who stood in for today’s', [AHMAD, SIENNE, AHMAD], [session('s')], 'ahmad'],
  ['whoever has taken it over', [AHMAD, AHMAD], [session('s')], 'mariam'],
  ['whoever has taken it over after standing in', [AHMAD, MARIAM, AHMAD], [session('s')], 'mariam'],
  ['whoever has it back', [MARIAM, AHMAD, AHMAD], [session('s')], 'mariam'],
  [
    'whoever has taken it over during a pause',
    [AHMAD, { ...SIENNE, status: 'paused' }],
    [session('s', { status: 'paused', end_date: '2026-12-10' })],
    'mariam',
  ],
  ['whoever renews it', [{}, {}], [session('s', { ...FINIE, teacher_id: 'ahmad' }), SUITE], 'mariam'],
  ['its teacher until it is over', [{}, {}], [session('s', { teacher_id: 'ahmad' }), SUITE], 'ahmad'],
  [
    'a colleague who gave the first lesson of the renewal',
    [SIENNE, { ...AHMAD, ...DANS_LA_SUITE }],
    [session('s', FINIE), SUITE],
    'ahmad',
  ],
])('what is handed in goes to %s', (_cas, donnees, sessions, attendu) => {
  // The place in the table gives the day, '01T10' then '02T10', so the last lesson listed is the
  // latest and the one that counts.
  const lecons = donnees.map((plus, i) => cours(`${i}`, `0${i + 1}T10`, 'done', plus));
  // The array must match in length too: one subject gives exactly one slot.
  expect(subjectSlots(lecons, sessions, MAINTENANT)).toMatchObject([{ teacherId: attendu }]);
});
