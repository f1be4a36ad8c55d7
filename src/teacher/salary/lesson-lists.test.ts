/*
 * Checks, for one lesson at a time, the state it is given and the list it lands in, both while the
 * month is live and once it is settled. Each row changes a default lesson only where its case
 * needs it.
 */
import { expect, it } from 'vitest';
import { lessonLists, stateOfLesson } from './lesson-lists';
import type { SalaryDetailCourse } from './salary-engine';

/**
 * By default a scheduled, uncounted lesson on the day before NOW, so a row that changes nothing is
 * a past lesson awaiting confirmation.
 */
const lesson = (changes: Partial<SalaryDetailCourse>): SalaryDetailCourse => ({
  id: '',
  date: '2026-11-03T17:00:00Z',
  studentName: '',
  subject: '',
  durationMin: 60,
  status: 'scheduled',
  absenceKind: null,
  counted: false,
  hasTracking: false,
  payrollExcluded: false,
  confirmationLocked: false,
  ...changes,
});
const NOW = Date.parse('2026-11-04T12:00:00Z');

// The columns after the changes are the expected state, the list in a live month and the list in a
// settled one. An empty string means that the lesson is in no list.
it.each<[string, Partial<SalaryDetailCourse>, ReturnType<typeof stateOfLesson>, string, string]>([
  ['paid', { status: 'done', counted: true }, 'counted', 'counted', 'counted'],
  ['without its record', { status: 'done' }, 'noRecord', 'toConfirm', 'notCounted'],
  [
    'left out, though missed without a word',
    { status: 'absent_unjustified', payrollExcluded: true },
    'excluded',
    'notCounted',
    'notCounted',
  ],
  ['left out, though postponed', { status: 'reported', payrollExcluded: true }, 'excluded', 'notCounted', 'notCounted'],
  ['past, to be confirmed', {}, 'scheduled', 'toConfirm', 'notCounted'],
  ['past, locked', { confirmationLocked: true }, 'locked', 'toConfirm', 'notCounted'],
  ['to come', { date: '2026-11-05T17:00:00Z' }, 'scheduled', 'toCome', 'notCounted'],
  ['postponed', { status: 'reported' }, 'reported', '', ''],
  [
    'missed by the teacher',
    { status: 'absent_justified', absenceKind: 'teacher' },
    'teacherAbsent',
    'notCounted',
    'notCounted',
  ],
  ['missed with a reason', { status: 'absent_justified' }, 'studentAbsent', 'notCounted', 'notCounted'],
  ['of a new kind', { status: 'filmed' as never }, null, 'notCounted', 'notCounted'],
])('a lesson %s', (_case, changes, state, whileLive, onceSettled) => {
  const one = lesson(changes);
  // Joins the names of all lists that hold the lesson, so one that landed in two lists would give
  // two names and fail the comparison.
  const listOf = (live: boolean) =>
    Object.entries(lessonLists([one], live, NOW))
      .filter(([, list]) => list.length > 0)
      .map(([name]) => name)
      .join();
  expect([stateOfLesson(one), listOf(true), listOf(false)]).toEqual([state, whileLive, onceSettled]);
});
