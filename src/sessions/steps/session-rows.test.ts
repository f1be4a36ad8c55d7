import { expect, it } from 'vitest';
import type { Course } from '../../core/lessons/course';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { buildStudentSessionRows } from './session-rows';

const ELEVE = 'adam';
const session = (colonnes: Record<string, unknown>) =>
  ({ id: 's', student_id: ELEVE, status: 'active', subject: 'Coran', ...colonnes }) as StudentSessionWithRenewal;
const cours = (colonnes: Partial<Course>) => ({ sessionId: 's', status: 'scheduled', ...colonnes }) as Course;
const PREVU = cours({ durationMin: 45 });

it.each([
  ['its own lessons tell the length', {}, [cours({ status: 'done', durationMin: 30 }), PREVU], { durationMin: 45 }],
  ['then the session', { course_duration_min: 90 }, [], { durationMin: 90, remainingScheduled: 0 }],
  ['else it is an hour', {}, [cours({ sessionId: 'autre', durationMin: 30 })], { durationMin: 60 }],
  [
    'the payer asks for a pair',
    { payer_student_id: 'lina', mode: 'Binome' },
    [],
    { isResponsible: false, mode: 'binome' },
  ],
  ['a member asks for nothing', { student_id: 'lina' }, [], { isResponsible: false }],
  ['nobody pays', { student_id: null }, [], { isResponsible: true }],
  ['paused', { is_paused: true }, [], { state: 'paused' }],
  ['a stop waits', { id: 'arret', auto_renew: false }, [], { state: 'stop_pending', autoRenew: false }],
  ['renewed, with a lesson to come', { renewed_child_id: 'n' }, [PREVU], { state: 'active' }],
  ['renewed, without one', { renewed_child_id: 'n' }, [], null],
  ['not yet paid', { status: 'pending_payment' }, [PREVU], null],
  ['ended', { status: 'ended' }, [PREVU], null],
])('%s', (_cas, colonnes, prevus, attendu) => {
  const lignes = buildStudentSessionRows([session(colonnes)], prevus, new Set(['arret']), ELEVE);
  expect(lignes).toEqual(attendu ? [expect.objectContaining(attendu)] : []);
});

it('begins with the earliest session', () => {
  const sessions = ['2026-12-01', null, '2026-11-01'].map((start_date) => session({ start_date }));
  const lignes = buildStudentSessionRows(sessions, [], new Set(), ELEVE);
  expect(lignes.map(({ startDate }) => startDate)).toEqual([null, '2026-11-01', '2026-12-01']);
});
