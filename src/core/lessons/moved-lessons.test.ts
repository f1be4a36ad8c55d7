import { expect, it } from 'vitest';
import { rescheduleReasonOf } from './moved-lessons';

it.each([
  [{ note: '  [Professeur absent] malade', status: 'reported' }, 'absence_teacher'],
  [{ note: '[Erreur du bureau]', status: 'platform_issue' }, 'bureau_error'],
  [{ status: 'absent_justified', absence_kind: 'student' }, 'absence_student'],
  [{ status: 'absent_justified' }, 'absence_teacher'],
  [{ status: 'reported', absenceKind: 'teacher' }, 'absence_teacher'],
  [{ status: 'reported' }, 'exceptional'],
  [{ status: 'reported', note: 'Absence professeur (grippe)' }, 'absence_teacher'],
  [{ status: 'done', note: 'Cours [Professeur absent]' }, 'moved'],
])('the reason of %j is %s', (cours, attendu) => {
  expect(rescheduleReasonOf(cours)).toBe(attendu);
});
