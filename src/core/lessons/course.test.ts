import { describe, expect, it } from 'vitest';
import {
  type CourseBundle,
  type Course,
  type CourseRow,
  assiduiteDe,
  compteEnAssiduite,
  isCurrentParisMonthOrUnlocked,
  mapCourses,
  rescheduleReasonOf,
  selonPresences,
  validationWindowExpired,
} from './course';

const COURS = '2025-12-13T10:00:00Z';
const PARTAGE = {
  id: 'c',
  status: 'scheduled',
  studentId: 'ibrahim',
  allStudentNames: ['Ibrahim', 'Anas'],
  isCompensatoryFor: null,
  rescheduleReason: null,
} as unknown as Course;

it.each([
  ['open at the limit itself', '2025-12-13T17:00:00Z', null, 60, false],
  ['locked one second later', '2025-12-13T17:00:01Z', null, 60, true],
  ['no duration counts as an hour', '2025-12-13T17:00:01Z', null, 0, true],
  ['a short lesson closes earlier', '2025-12-13T16:45:01Z', null, 45, true],
  ['reopened by the office', '2025-12-13T20:00:00Z', '2025-12-14T00:00:00Z', 60, false],
  ['reopened until yesterday', '2025-12-13T20:00:00Z', '2025-12-12T00:00:00Z', 60, true],
  ['an unreadable reopening', '2025-12-13T20:00:00Z', 'demain', 60, true],
])('confirming a lesson: %s', (_cas, maintenant, rouvert, duree, attendu) => {
  expect(validationWindowExpired(COURS, rouvert, duree, Date.parse(maintenant))).toBe(attendu);
});

it('never closes a lesson without a readable date', () => {
  expect(validationWindowExpired('', null, 60)).toBe(false);
});

it.each([
  ['2025-11-30T23:30:00Z', null, true], // already December in Paris
  ['2025-11-30T22:30:00Z', null, false],
  ['2025-11-30T22:30:00Z', '2025-12-14T00:00:00Z', true],
])('the month of %s, reopened until %s', (date, rouvert, attendu) => {
  expect(isCurrentParisMonthOrUnlocked(date, rouvert, Date.parse(COURS))).toBe(attendu);
});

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

it.each([
  [['done', 'done', 'done', 'absent_justified'], 'student', 3, 1, 75],
  [['done', 'done', 'absent_unjustified'], null, 2, 1, 67],
  [['done', 'platform_issue', 'scheduled'], null, 1, 0, 100],
  [['done', 'absent_justified'], 'teacher', 1, 0, 100],
  [['platform_issue'], null, 0, 0, null],
])('attendance of %j, missed by the %s', (statuts, absenceKind, faits, absences, pourcent) => {
  const lecon = { absenceKind, note: 'Rattrapage (absence professeur)', date: COURS };
  const aVenir = { ...lecon, status: 'absent_justified', date: '2025-12-13T10:00:01Z' }; // moved already
  const cours = [...statuts.map((status) => ({ ...lecon, status })), aVenir];
  expect(assiduiteDe(cours, Date.parse(COURS))).toEqual({ faits, absences, pourcent });
});

/** As a student reads it: its status, why, whether it counts in the attendance, and whether it can be rated. */
it.each([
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
  const cours = { ...PARTAGE, status: 'absent_unjustified', absenceKind: 'student' };
  const remplace = { ...PARTAGE, id: 'd', isCompensatoryFor: 'c', rescheduleReason: 'absence_student' as const };
  const [manque, tenu] = selonPresences([cours, remplace], new Map(), 'ibrahim');
  expect([rescheduleReasonOf(manque!), tenu!.rescheduleReason]).toEqual(['absence_student', 'absence_student']);
});

it.each([
  ['the one who was away', 'absent_justified', 'absence_student'],
  ['another', 'present', 'absence_classmate'],
  ['another, of whom nothing is noted', null, 'absence_classmate'],
])('the lesson that replaces one with others, as %s reads it', (_qui, presence, motif) => {
  const remplace = { ...PARTAGE, id: 'd', isCompensatoryFor: 'c', rescheduleReason: 'absence_student' as const };
  const [lu] = selonPresences([remplace], new Map(presence ? [['c', presence]] : []), 'anas');
  expect(lu!.rescheduleReason).toBe(motif);
});

describe('lessons from rows', () => {
  const LUNDI = '2025-12-08T17:00:00+00:00';
  const JEUDI = '2025-12-11T17:00:00+00:00';
  const row = (id: string, course_date: string, plus: Partial<CourseRow> = {}): CourseRow => ({
    id,
    session_id: 's1',
    course_date,
    duration_min: 60,
    status: 'scheduled',
    note: null,
    ...plus,
  });
  const profil = (id: string, first_name: string | null, last_name: string | null) => ({
    id,
    first_name,
    last_name,
    gender: 'female',
  });
  const BUNDLE: Omit<CourseBundle, 'courses'> = {
    sessions: [
      {
        id: 's1',
        subject: 'Coran',
        student_id: 'lina',
        teacher_id: 'mariam',
        status: 'active',
        payment_status: 'paid',
        start_date: '2025-12-01',
      },
    ],
    profiles: [profil('lina', 'Lina', 'Benali'), profil('adam', 'Adam', null), profil('mariam', null, 'Haddad')],
    links: [],
    sessionCourses: [],
    rattrapages: [],
    origCourses: [],
    sessionStudents: [],
  };

  it.each([
    ['alone', [], ['Lina Benali']],
    ['a pair whose table names only the second', ['adam'], ['Lina Benali', 'Adam']],
    ['a pair whose table names both', ['adam', 'lina'], ['Lina Benali', 'Adam']],
    ['a member whom the user may not see', ['inconnu'], ['Lina Benali', '?']],
  ])('names the members, the main student first: %s', (_cas, membres, attendu) => {
    const sessionStudents = membres.map((student_id) => ({ session_id: 's1', student_id }));
    const [cours] = mapCourses([row('c1', LUNDI)], { ...BUNDLE, sessionStudents });
    expect(cours).toMatchObject({ allStudentNames: attendu, studentName: 'Lina Benali', teacherName: '? Haddad' });
  });

  it('names who was there where the session has another main student by now', () => {
    const earlierStudents = [{ course_id: 'c1', student_ids: ['adam'] }];
    const cours = mapCourses([row('c1', LUNDI), row('c2', JEUDI)], { ...BUNDLE, earlierStudents });
    expect(cours.map(({ studentId, allStudentNames }) => [studentId, allStudentNames])).toEqual([
      ['adam', ['Adam']],
      ['lina', ['Lina Benali']],
    ]);
  });

  const manque = { status: 'absent_justified', absence_kind: 'student' };
  const deplace = { original_date: LUNDI };
  const lie = { rescheduledFromDate: LUNDI, isCompensatoryFor: 'c1', rescheduleReason: 'absence_student' };
  const sans = { rescheduledFromDate: null, rescheduledToDate: null, isCompensatoryFor: null, rescheduleKind: null };

  it.each([
    ['moved within its week', manque, deplace, { rescheduledToDate: JEUDI }, { ...lie, rescheduleKind: 'week' }],
    [
      'moved to the end by its note',
      manque,
      { ...deplace, note: ' report en fin de session' },
      {},
      { ...lie, rescheduleKind: 'end_of_session' },
    ],
    [
      'added at the end',
      manque,
      { ...deplace, note: 'Cours ajouté automatiquement en fin de session' },
      {},
      { rescheduleKind: 'end_of_session' },
    ],
    ['the earlier lesson took place', { status: 'done' }, deplace, sans, sans],
    ['not moved, whatever its note says', manque, { note: 'Report en fin de session' }, sans, sans],
  ])('finds moves by date when the backend has no links: %s', (_cas, avant, apres, attenduAvant, attenduApres) => {
    const rows = [row('c1', LUNDI, avant), row('c2', JEUDI, apres)];
    const sessionCourses = [...rows, row('c3', LUNDI, { session_id: 's2' })];
    const [premier, second] = mapCourses(rows, { ...BUNDLE, links: null, sessionCourses });
    expect(premier).toMatchObject(attenduAvant);
    expect(second).toMatchObject(attenduApres);
  });

  it('takes moves from accepted make-ups', () => {
    const demande = { original_course_id: 'c1', new_course_id: 'c2', requested_date: JEUDI, mode: 'end_of_session' };
    const [premier, second] = mapCourses([row('c1', LUNDI), row('c2', JEUDI)], {
      ...BUNDLE,
      rattrapages: [demande, { ...demande, original_course_id: 'c0', new_course_id: null, mode: null }],
      origCourses: [{ id: 'c1', course_date: LUNDI }],
    });
    expect(premier).toMatchObject({
      rescheduledToDate: JEUDI,
      rescheduledMode: 'end_of_session',
      rescheduleKind: null,
    });
    expect(second).toMatchObject({
      rescheduledFromDate: LUNDI,
      rescheduledToDate: null,
      rescheduleKind: 'end_of_session',
    });
  });
});
