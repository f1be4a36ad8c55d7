/*
 * Pins down how a lesson's status, note and absence kind lead to a reason for its move, and which
 * lessons count as effective.
 */
import { expect, it } from 'vitest';
import { coursEffectifs, rescheduleReasonOf } from './moved-lessons';

// A bracketed tag counts at the start of a note, even after spaces, but not in the middle, as the
// last row shows. A justified absence with no kind falls to the student unless the note names the
// teacher's absence. The kind is read under both spellings, `absence_kind` and `absenceKind`.
it.each<[Parameters<typeof rescheduleReasonOf>[0], string]>([
  [{ note: '  [Professeur absent] malade', status: 'reported' }, 'absence_teacher'],
  [{ note: '[Erreur du bureau]', status: 'platform_issue' }, 'bureau_error'],
  [{ status: 'absent_justified', absence_kind: 'student' }, 'absence_student'],
  [{ status: 'absent_justified' }, 'absence_student'],
  [{ status: 'absent_justified', note: 'Absence professeur (grippe)' }, 'absence_teacher'],
  [{ status: 'absent_justified', absence_kind: 'teacher' }, 'absence_teacher'],
  [{ status: 'reported', absenceKind: 'teacher' }, 'absence_teacher'],
  [{ status: 'reported' }, 'exceptional'],
  [{ status: 'reported', note: 'Absence professeur (grippe)' }, 'absence_teacher'],
  [{ status: 'done', note: 'Cours [Professeur absent]' }, 'moved'],
])('the reason of %j is %s', (cours, attendu) => {
  expect(rescheduleReasonOf(cours)).toBe(attendu);
});

it('counts the lessons that took place or will', () => {
  const cours = [
    { id: 'prévu', status: 'scheduled' as const, rescheduledToDate: null, cancelledCounted: false },
    { id: 'annulé', status: 'cancelled' as const, rescheduledToDate: null, cancelledCounted: false },
    { id: 'annulé et compté', status: 'cancelled' as const, rescheduledToDate: null, cancelledCounted: true },
    { id: 'déplacé', status: 'done' as const, rescheduledToDate: '2026-03-01T10:00:00Z', cancelledCounted: false },
  ];
  // A cancelled lesson stays when it is marked as counted; a moved one goes, even with status
  // `done`.
  expect(coursEffectifs(cours).map(({ id }) => id)).toEqual(['prévu', 'annulé et compté']);
});
