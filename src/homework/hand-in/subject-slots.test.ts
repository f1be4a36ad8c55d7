import { expect, it } from 'vitest';
import { subjectSlots } from './subject-slots';

const MAINTENANT = Date.parse('2026-12-16T12:00:00Z');
const cours = (id: string, date: string, status: string, plus = {}) => ({
  id,
  date: `2026-12-${date}:00:00Z`,
  status,
  sessionId: 's',
  subject: 'Coran',
  teacherId: 'ahmad',
  teacherName: 'Ahmad',
  ...plus,
});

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

it.each([
  ['who has taken the session over since', ['ahmad', 'ahmad'], 'mariam'],
  ['who stood in for the session’s teacher', ['mariam', 'ahmad'], 'ahmad'],
  ['nobody but the session’s teacher', ['mariam', 'mariam'], 'mariam'],
])('work is for %s', (_cas, [avant, dernier], attendu) => {
  const lecons = [
    cours('a', '02T10', 'done', { teacherId: avant }),
    cours('b', '09T10', 'done', { teacherId: dernier }),
    cours('c', '12T10', 'absent_unjustified', { teacherId: 'mariam' }),
  ];
  const [slot] = subjectSlots(lecons, [{ id: 's', teacher_id: 'mariam', teacherName: 'Mariam' }], MAINTENANT);
  expect(slot).toMatchObject({ courseId: 'b', teacherId: attendu });
});
