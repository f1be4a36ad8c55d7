import { expect, it } from 'vitest';
import type { Metadata } from '../../core/notifications/focus-links';
import { presenterNotification } from './presentation';

const STOCKEE = { title: 'Nouveau devoir', body: 'Votre planning a changé.' };
const presenter = (metadata: Metadata | null, langue = 'fr') =>
  presenterNotification({ ...STOCKEE, metadata }, langue, 'Europe/Paris');

it('composes a change of the planning from its data', () => {
  const metadata = {
    tn: '1',
    kind: 'courses_restored',
    student_name: 'Adam',
    actor: { role: 'teacher', name: 'Ahmad' },
  };
  expect(presenter(metadata, 'en')).toEqual({
    titre: 'Courses restored — Adam',
    corps: '1 course of Adam restored in your schedule: —. Change made by teacher Ahmad.',
    details: [
      { label: 'Student', value: 'Adam' },
      { label: 'Author', value: 'teacher Ahmad' },
    ],
  });
});

it.each<[string, Metadata | null]>([
  ['no data', null],
  ['another format', { tn: 2, kind: 'session_new' }],
  ['no kind', { tn: 1 }],
  ['students that are no list', { tn: 1, kind: 'session_new', students: 'Adam' }],
  ['a name that is an object', { tn: 1, kind: 'course_teacher_in', old_teacher_name: { first: 'Ahmad' } }],
  ['a lesson that is null', { tn: 1, kind: 'planning_changed', items: [null] }],
  ['a weekly time without an hour', { tn: 1, kind: 'session_renewed', slots: [{ dow: 2 }] }],
])('shows the stored texts, translated: %s', (_cas, metadata) => {
  expect(presenter(metadata)).toEqual({ titre: STOCKEE.title, corps: STOCKEE.body, details: [] });
  expect(presenter(metadata, 'en').titre).toBe('New homework');
});

it.each([
  ['ar', 'Leçon 4', '\u200F\u2068Leçon 4\u2069 — 1 ملف من أستاذك'],
  ['en', 'كتاب القواعد', '\u200E\u2068كتاب القواعد\u2069 — 1 file from your teacher'],
])('takes the direction of %s where a notice begins with a title in the other one', (langue, titre, corps) => {
  const notice = { title: 'Nouveau devoir', body: `${titre} — 1 fichier de votre professeur`, metadata: null };
  expect(presenterNotification(notice, langue).corps).toBe(corps);
});

it('shows a notice without a text', () => {
  expect(presenterNotification({ title: 'Nouveau devoir', body: '', metadata: null }, 'ar').corps).toBe('');
});
