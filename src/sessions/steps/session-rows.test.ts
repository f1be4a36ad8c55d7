/*
 * Feeds buildStudentSessionRows hand-made sessions and lessons and checks which of them get a row
 * and what it holds. The table takes one session per case, at a fixed instant. The two tests after
 * it pass several sessions, to check the order of the rows and how a session and its renewal
 * become one.
 */
import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { buildStudentSessionRows } from './session-rows';

const ELEVE = 'adam';
/**
 * The id matches the default sessionId of cours, so a lesson belongs to this session unless a case
 * says otherwise. Columns left out are undefined, not null.
 */
const session = (colonnes: Record<string, unknown>) =>
  ({ id: 's', student_id: ELEVE, status: 'active', subject: 'Coran', ...colonnes }) as StudentSessionWithRenewal;
/**
 * The cases depend on this instant: a lesson done on 9 December at 17:00 is 19 hours old and keeps
 * a renewed session, one of 1 December does not. A 30-minute lesson from 11:30 ends exactly now
 * and no longer counts as to come.
 */
const MAINTENANT = new Date('2026-12-10T12:00:00Z');
/**
 * Without a teacherId it equals the missing teacher_id of session; the comparison is strict, so
 * null on one side alone would take the lesson out of remainingScheduled.
 */
const cours = (colonnes: Partial<Course>) =>
  ({ sessionId: 's', status: 'scheduled', date: '2026-12-11T17:00:00Z', ...colonnes }) as Course;
const PREVU = cours({ durationMin: 45 });

// Each case has a name, session columns, lessons and the expected fields, or null for no row.
it.each([
  [
    'its weekly times tell the length, whatever a lesson of today lasts',
    { weekly_slots: [{ dow: 1, hour: 18, minute: 0, duration_min: 60 }], course_duration_min: 30 },
    [cours({ date: '2026-12-10T11:30:00Z', durationMin: 30 }), PREVU],
    { durationMin: 60, remainingScheduled: 1, remainingMinutes: 45 },
  ],
  [
    'then the session',
    { weekly_slots: [{ dow: 1, hour: 18, minute: 0 }], course_duration_min: 90 },
    [],
    { durationMin: 90, remainingScheduled: 0 },
  ],
  ['else it is an hour', {}, [cours({ sessionId: 'autre', durationMin: 30 })], { durationMin: 60 }],
  ['the payer asks for a pair', { payer_student_id: 'lina', mode: 'Binome' }, [], { asker: null, mode: 'binome' }],
  ['paused', { is_paused: true }, [], { state: 'paused' }],
  ['a stop waits', { id: 'arret', auto_renew: false }, [], { state: 'stop_pending', autoRenew: false }],
  ['renewed, with a lesson to come', { renewed_child_id: 'n' }, [PREVU], { state: 'active' }],
  [
    'renewed, with a lesson that can still be reported',
    { renewed_child_id: 'n' },
    [cours({ status: 'done', date: '2026-12-09T17:00:00Z' })],
    { remainingScheduled: 0 },
  ],
  [
    'renewed, with one that was never confirmed',
    { renewed_child_id: 'n' },
    [cours({ date: '2026-12-01T17:00Z' })],
    null,
  ],
  [
    'a make-up lesson at an agreed time stays',
    {},
    [PREVU, cours({ rescheduledFromDate: '2026-12-03T17:00Z', rescheduledMode: 'reschedule' })],
    { remainingScheduled: 1 },
  ],
  [
    'what a colleague gives stays, too',
    { teacher_id: 'mariam' },
    [cours({ teacherId: 'mariam' }), cours({ teacherId: 'hamza' })],
    { remainingScheduled: 1 },
  ],
  ['renewed, without one', { renewed_child_id: 'n' }, [], null],
  ['not yet paid', { status: 'pending_payment' }, [PREVU], null],
  ['a renewal not yet paid', { status: 'pending_payment', parent_session_id: 'a' }, [PREVU], { unpaid: true }],
  ['ended', { status: 'ended' }, [PREVU], null],
])('%s', (_cas, colonnes, prevus, attendu) => {
  // Only the case with the id "arret" finds itself in the set of pending stops.
  const lignes = buildStudentSessionRows([session(colonnes)], prevus, new Set(['arret']), [ELEVE], MAINTENANT);
  // Only the named fields are compared, but the array must have exactly one row.
  expect(lignes).toEqual(attendu ? [expect.objectContaining(attendu)] : []);
});

it('begins with the earliest session', () => {
  // Given out of order; a missing start counts as an empty string and so sorts before any date.
  const sessions = ['2026-12-01', null, '2026-11-01'].map((start_date) => session({ start_date }));
  const lignes = buildStudentSessionRows(sessions, [], new Set(), [ELEVE]);
  expect(lignes.map(({ startDate }) => startDate)).toEqual([null, '2026-11-01', '2026-12-01']);
});

it('has one line for a session and its renewal, which takes the requests', () => {
  const sessions = [
    session({ id: 'b', parent_session_id: 'a', start_date: '2026-12-14' }),
    session({ id: 'a', renewed_child_id: 'b', start_date: '2026-11-16' }),
  ];
  const prevus = [cours({ sessionId: 'a' }), cours({ sessionId: 'b', date: '2026-12-14T17:00:00Z' })];
  // The stop was asked on "a", yet the row of "b" shows it, because the whole chain is searched.
  expect(buildStudentSessionRows(sessions, prevus, new Set(['a']), [ELEVE], MAINTENANT)).toMatchObject([
    {
      id: 'b',
      chain: ['a', 'b'],
      state: 'stop_pending',
      remainingScheduled: 2,
      lessonDates: prevus.map(({ date }) => date),
    },
  ]);
});
