/*
 * Checks how mapCourses turns rows into lessons: who is named as student and teacher, and how a
 * lesson is tied to the one it replaces. The tests share one session and its profiles, and each
 * overrides only the part of the bundle it is about. Moves are covered from two sources, matching
 * dates when links is null and accepted make-up requests.
 */
import { describe, expect, it } from 'vitest';
import { type CourseBundle, type CourseRow, mapCourses } from './course';

describe('lessons from rows', () => {
  // Three days apart in one week, which is what the case expecting the kind week relies on.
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
  // The profiles are incomplete on purpose: without a last name Adam is shown as "Adam", and
  // without a first name the teacher becomes "? Haddad". An empty links list means that there are
  // no links, unlike null, which makes the lessons themselves tell.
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

  // The main student is put before the table's members and duplicates are dropped: adam and lina
  // give lina, adam, lina, then lina, adam. An id without a profile keeps its place and is shown
  // as "?".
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
    // Only c1 has an entry, which replaces the session's members entirely; c2 has none and still
    // gets Lina from the session.
    const cours = mapCourses([row('c1', LUNDI), row('c2', JEUDI)], { ...BUNDLE, earlierStudents });
    expect(cours.map(({ studentId, allStudentNames }) => [studentId, allStudentNames])).toEqual([
      ['adam', ['Adam']],
      ['lina', ['Lina Benali']],
    ]);
  });

  const manque = { status: 'absent_justified', absence_kind: 'student' } as const;
  // Goes on the Thursday lesson and equals the Monday lesson's date, which is the only tie between
  // the two rows.
  const deplace = { original_date: LUNDI };
  const lie = { rescheduledFromDate: LUNDI, isCompensatoryFor: 'c1', rescheduleReason: 'absence_student' };
  // Expected on both lessons when no move is found, so that a link set on just one side would fail
  // too.
  const sans = { rescheduledFromDate: null, rescheduledToDate: null, isCompensatoryFor: null, rescheduleKind: null };

  // A move needs both an original date and an earlier lesson that didn't take place; the last two
  // cases each remove one of these. The note only settles the kind, and is recognised despite a
  // leading space and a small first letter.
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
    ['the earlier lesson took place', { status: 'done' as const }, deplace, sans, sans],
    ['not moved, whatever its note says', manque, { note: 'Report en fin de session' }, sans, sans],
  ])('finds moves by date when the backend has no links: %s', (_cas, avant, apres, attenduAvant, attenduApres) => {
    const rows = [row('c1', LUNDI, avant), row('c2', JEUDI, apres)];
    // The lesson c3 starts at the same instant as c1 but belongs to another session, so a match by
    // date alone could pick the wrong one.
    const sessionCourses = [...rows, row('c3', LUNDI, { session_id: 's2' })];
    const [premier, second] = mapCourses(rows, { ...BUNDLE, links: null, sessionCourses });
    expect(premier).toMatchObject(attenduAvant);
    expect(second).toMatchObject(attenduApres);
  });

  it('takes moves from accepted make-ups', () => {
    const demande = { original_course_id: 'c1', new_course_id: 'c2', requested_date: JEUDI, mode: 'end_of_session' };
    // The second request has no new lesson and concerns c0, which isn't among the rows; it must
    // leave both results unchanged.
    const [premier, second] = mapCourses([row('c1', LUNDI), row('c2', JEUDI)], {
      ...BUNDLE,
      rattrapages: [demande, { ...demande, original_course_id: 'c0', new_course_id: null, mode: null }],
      origCourses: [{ id: 'c1', course_date: LUNDI }],
    });
    // The replaced lesson carries the target date and the mode, while the kind stays null because
    // it describes the lesson that replaces another, checked next.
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
