/*
 * Pins down which state a lesson's card shows, and above all which condition wins when several
 * hold.
 */
import { expect, it } from 'vitest';
import { etatCarteCours } from './week';

/**
 * A plain lesson, which each row overrides in part. `awaitsAnswer` is left out and so counts as
 * no.
 */
const cours = {
  status: 'scheduled' as const,
  absenceKind: null,
  isCompensatoryFor: null,
  rescheduledFromDate: null,
  rescheduleKind: null,
};

// Rows with two fields test the order: an awaited answer comes before all else, and
// "end_of_session" keeps a lesson with a `rescheduledFromDate` from reading as "reported".
it.each<[string, Partial<Parameters<typeof etatCarteCours>[0]>, string]>([
  ['an ordinary lesson', {}, 'scheduled'],
  ['an unjustified absence is paid', { status: 'absent_unjustified' }, 'done'],
  [
    'one that was announced, and the office has yet to answer',
    { status: 'absent_unjustified', awaitsAnswer: true },
    'waiting',
  ],
  ['one that fell out for another', { status: 'absent_unjustified', absenceKind: 'classmate' }, 'done'],
  ['excused from one that the others had', { status: 'absent_justified', absenceKind: 'alone' }, 'done'],
  ['a lesson in place of another', { isCompensatoryFor: 'x', rescheduleKind: 'week' }, 'reported'],
  ['one added at the end', { rescheduledFromDate: 'x', rescheduleKind: 'end_of_session' }, 'scheduled'],
  ['one in place of another that is to be moved again', { isCompensatoryFor: 'x', awaitsAnswer: true }, 'waiting'],
  ['done wins over moved', { status: 'done', isCompensatoryFor: 'x' }, 'done'],
  ['a technical problem', { status: 'platform_issue' }, 'reported'],
])('%s', (_cas, autres, attendu) => {
  expect(etatCarteCours({ ...cours, ...autres })).toBe(attendu);
});
