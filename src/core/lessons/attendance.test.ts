/*
 * Checks how lesson statuses turn into attendance figures, and how a lesson with several students
 * reads for one of them. The tables pass the student's own presence in as a map from lesson id to
 * presence, where a missing entry means that nothing was noted. The results go on through the
 * functions that name the reason and decide on attendance, so the rewritten lesson is tested as
 * its readers see it.
 */
import { expect, it } from 'vitest';
import { assiduiteDe, compteEnAssiduite, selonPresences } from './attendance';
import type { Course, LessonStatus } from './course';
import { rescheduleReasonOf } from './moved-lessons';

/**
 * Serves as the lessons' date and as the present moment, so a lesson that starts right now has to
 * count already.
 */
const COURS = '2025-12-13T10:00:00Z';
/**
 * The main student is ibrahim. Read as anas, a lesson without a noted presence therefore doesn't
 * count as attended.
 */
const PARTAGE = {
  id: 'c',
  status: 'scheduled',
  studentId: 'ibrahim',
  allStudentNames: ['Ibrahim', 'Anas'],
  isCompensatoryFor: null,
  rescheduleReason: null,
} as unknown as Course;

// Three held of four is 75, and two of three is 66.67, rounded to 67. Platform trouble, a planned
// lesson and the teacher's absence count on neither side, which leaves one of one, 100; with
// nothing to count the part is null, not 0.
it.each<[LessonStatus[], string | null, number, number, number | null]>([
  [['done', 'done', 'done', 'absent_justified'], 'student', 3, 1, 75],
  [['done', 'done', 'absent_unjustified'], null, 2, 1, 67],
  [['done', 'platform_issue', 'scheduled'], null, 1, 0, 100],
  [['done', 'absent_justified'], 'teacher', 1, 0, 100],
  [['platform_issue'], null, 0, 0, null],
])('attendance of %j, missed by the %s', (statuts, absenceKind, faits, absences, pourcent) => {
  const lecon = { absenceKind, note: 'Rattrapage (absence professeur)', date: COURS };
  // Without the check of the date, the first row would give three of five, 60 instead of 75.
  const aVenir = { ...lecon, status: 'absent_justified' as const, date: '2025-12-13T10:00:01Z' }; // moved already
  const cours = [...statuts.map((status) => ({ ...lecon, status })), aVenir];
  expect(assiduiteDe(cours, Date.parse(COURS))).toEqual({ faits, absences, pourcent });
});

/** As a student reads it: its status, why, whether it counts in the attendance, and whether it can be rated. */
it.each<[string, LessonStatus, string | null, string | null, unknown[]]>([
  ['held, was there', 'done', null, 'present', ['done', 'moved', true, true]],
  ['held, was excused', 'done', null, 'absent_justified', ['absent_justified', 'absence_student', true, false]],
  ['held, stayed away', 'done', null, 'absent_unjustified', ['absent_unjustified', 'absence_student', true, false]],
  ['held before the student joined', 'done', null, null, ['done', 'moved', true, false]],
  ['nobody came', 'absent_unjustified', null, null, ['absent_unjustified', 'absence_student', true, false]],
  [
    'announced, by the student',
    'absent_unjustified',
    'student',
    'absent_unjustified',
    ['absent_unjustified', 'absence_student', true, false],
  ],
  [
    'announced, by another',
    'absent_unjustified',
    'student',
    null,
    ['absent_unjustified', 'absence_classmate', false, false],
  ],
  [
    'moved by the student',
    'absent_justified',
    'student',
    'absent_justified',
    ['absent_justified', 'absence_student', true, false],
  ],
  ['moved by another', 'absent_justified', 'student', 'present', ['reported', 'absence_classmate', false, true]],
  ['missed by the teacher', 'absent_justified', 'teacher', null, ['absent_justified', 'absence_teacher', false, false]],
  ['put right by the office', 'absent_justified', null, 'present', ['reported', 'absence_classmate', false, true]],
])('a lesson with others: %s', (_cas, status, absenceKind, presence, attendu) => {
  const cours = { ...PARTAGE, status, absenceKind };
  const [lu] = selonPresences([cours], new Map(presence ? [['c', presence]] : []), 'anas');
  expect([lu!.status, rescheduleReasonOf(lu!), compteEnAssiduite(lu!), lu!.attended]).toEqual(attendu);
});

it('leaves the own absences to who learned alone, whoever joins later', () => {
  const cours = { ...PARTAGE, status: 'absent_unjustified' as const, absenceKind: 'student' };
  const remplace = { ...PARTAGE, id: 'd', isCompensatoryFor: 'c', rescheduleReason: 'absence_student' as const };
  // With nothing noted, the main student is taken to have been the one concerned, so the reason
  // stays the own absence even though two names are on the lesson now.
  const [manque, tenu] = selonPresences([cours, remplace], new Map(), 'ibrahim');
  expect([rescheduleReasonOf(manque!), tenu!.rescheduleReason]).toEqual(['absence_student', 'absence_student']);
});

it.each([
  ['the one who was away', 'absent_justified', 'absence_student'],
  ['another', 'present', 'absence_classmate'],
  ['another, of whom nothing is noted', null, 'absence_classmate'],
])('the lesson that replaces one with others, as %s reads it', (_qui, presence, motif) => {
  // The presence is looked up under c, the lesson being replaced, and not under d: who was away
  // then decides how the replacement reads.
  const remplace = { ...PARTAGE, id: 'd', isCompensatoryFor: 'c', rescheduleReason: 'absence_student' as const };
  const [lu] = selonPresences([remplace], new Map(presence ? [['c', presence]] : []), 'anas');
  expect(lu!.rescheduleReason).toBe(motif);
});
