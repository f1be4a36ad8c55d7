/*
 * Checks what a reader finally sees of a notification, through presenterNotification alone. The
 * cases cover its two paths: a text composed from structured data, and the stored French texts,
 * translated when the data is absent or can't be used. The remaining cases concern the second
 * path: writing direction, an empty body, and the mention of Paris time for readers whose clock
 * differs. Time zones are passed explicitly wherever they matter, so the device's own zone doesn't
 * decide the outcome.
 */
import { expect, it } from 'vitest';
import type { Metadata } from '../../core/notifications/focus-links';
import { presenterNotification } from './presentation';

/**
 * Both texts differ from anything composed from the data, so the fallback is recognisable in the
 * result.
 */
const STOCKEE = { title: 'Nouveau devoir', body: 'Votre planning a changé.' };
const presenter = (metadata: Metadata | null, langue = 'fr') =>
  presenterNotification({ ...STOCKEE, metadata }, langue, 'Europe/Paris');

// The format number is accepted as the string '1' here. With no lessons listed, the sentence still
// counts one course and puts a dash where the dates would stand.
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

// Each row must end in the stored texts, whether the data is turned down beforehand or composing
// it throws: one malformed field gives up the whole composed notice, not just its own line.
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
  // The fallback still goes through translation; returning the stored title as it is would fail
  // here.
  expect(presenter(metadata, 'en').titre).toBe('New homework');
});

// A text's direction is usually taken from its first strong letter, so a Latin lesson title would
// turn an Arabic notice left-to-right. The expected texts open with a direction mark, U+200F for
// Arabic and U+200E for English, and wrap the title in the isolates U+2068 and U+2069.
it.each([
  ['ar', 'Leçon 4', '\u200F\u2068Leçon 4\u2069 — 1 ملف من أستاذك'],
  ['en', 'كتاب القواعد', '\u200E\u2068كتاب القواعد\u2069 — 1 file from your teacher'],
])('takes the direction of %s where a notice begins with a title in the other one', (langue, titre, corps) => {
  const notice = { title: 'Nouveau devoir', body: `${titre} — 1 fichier de votre professeur`, metadata: null };
  expect(presenterNotification(notice, langue).corps).toBe(corps);
});

// An empty body must stay truly empty, without an invisible direction mark.
it('shows a notice without a text', () => {
  expect(presenterNotification({ title: 'Nouveau devoir', body: '', metadata: null }, 'ar').corps).toBe('');
});

const DEPLACE = { title: 'Cours déplacé', body: 'Ton cours a été reprogrammé : jeudi 15 avril à 20h00.' };
const TERMINE =
  'Votre cours de Coran (lundi 3 mars à 17h30) vient de se terminer. Votre évaluation nous aide à maintenir un enseignement de qualité.';
/**
 * Here the hour stands in the title, so the mention of Paris is expected there unless the body
 * already has it.
 */
const RAPPEL = { title: '🔔 Rappel : cours demain à 17:00 avec Ahmad', body: 'Bon cours !' };

// Algiers keeps UTC+1 all year, so a lesson in April needs the mention, while Madrid shares the
// Paris clock and gets none. With several hours in a text, one mention at the end covers them. A
// date without an hour gets it too, and Russian puts it in the same parentheses as the weekday.
// Hours typed by a teacher, or said by the office to be the family's own, stay without it.
it.each<[string, string, { title: string; body: string; metadata?: Metadata }, 'titre' | 'corps', RegExp]>([
  ['Asia/Dubai', 'fr', DEPLACE, 'corps', /jeudi 15 avril à 20h00 \(heure de Paris\)\.$/],
  ['Asia/Dubai', 'ru', DEPLACE, 'corps', / в 20:00 \(по парижскому времени\)\.$/],
  ['Africa/Algiers', 'fr', DEPLACE, 'corps', /à 20h00 \(heure de Paris\)\.$/],
  ['Europe/Madrid', 'es', DEPLACE, 'corps', / a las 20:00\.$/],
  [
    'Asia/Dubai',
    'en',
    { title: 'Cours terminé', body: TERMINE },
    'corps',
    /\(Monday 3 March at 17:30, Paris time\) just/,
  ],
  ['Asia/Dubai', 'ar', { title: 'Cours terminé', body: TERMINE }, 'corps', /17:30، بتوقيت باريس\)/],
  ['Asia/Dubai', 'en', RAPPEL, 'titre', /tomorrow at 17:00 \(Paris time\) with Ahmad$/],
  [
    'a body that says it already',
    'en',
    { ...RAPPEL, body: '17:00 — Coran avec Ahmad (heure de Paris)' },
    'titre',
    /at 17:00 with Ahmad$/,
  ],
  [
    'America/New_York',
    'es',
    { title: 'Créneau', body: 'Ancien horaire : lundi 14h00. Nouvel horaire : mardi 15h30.' },
    'corps',
    /lunes 14:00\. Nuevo horario: martes 15:30 \(hora de París\)\.$/,
  ],
  [
    'Asia/Dubai',
    'fr',
    { title: 'Pause', body: 'Ta session sera mise en pause à partir du 3 mars.' },
    'corps',
    /3 mars \(heure de Paris\)\.$/,
  ],
  [
    'America/Montreal',
    'en',
    { title: 'Suivi', body: 'Ahmad Mansour a renseigné le suivi du cours du mardi 2 février.' },
    'corps',
    /Tuesday 2 February \(Paris time\)\.$/,
  ],
  [
    'Asia/Dubai',
    'ru',
    { title: 'Suivi', body: 'Ahmad Mansour a renseigné le suivi du cours du mercredi 3 mars.' },
    'corps',
    /3 марта \(среда, по парижскому времени\)\.$/,
  ],
  [
    'a morning hour',
    'en',
    { title: 'Créneau', body: 'Coran — Ancien horaire : lundi 19h00. Nouvel horaire : mardi 8h00, dimanche 9h00.' },
    'corps',
    /: Monday 19:00\. New schedule: Tuesday 8:00, Sunday 9:00 \(Paris time\)\.$/,
  ],
  ...[
    "Motif du bureau : Ahmad n'est libre qu'à 18h30, heure de Dubaï.",
    'Motif du bureau : Ahmad est libre à 18:30 à votre heure.',
    'Motif du bureau : il sera 18h30 chez vous.',
  ].map((body): [string, string, { title: string; body: string }, 'corps', RegExp] => [
    'the family’s own, says the office',
    'fr',
    { title: '❌ Demande de rattrapage refusée', body },
    'corps',
    /^(?!.*Paris)/,
  ]),
  [
    'what a teacher typed',
    'fr',
    { title: 'Nouveau devoir', body: 'À rendre lundi à 18h00', metadata: { focus_kind: 'homework' } },
    'corps',
    /à 18h00$/,
  ],
])('says whose hour it is: %s, in %s', (zone, langue, notice, ou, attendu) => {
  // A first column without a slash describes the case instead of naming a zone; such rows run in
  // Dubai.
  const tz = zone.includes('/') ? zone : 'Asia/Dubai';
  // The null comes first, so a row that has metadata of its own overrides it.
  const present = presenterNotification({ metadata: null, ...notice }, langue, tz);
  expect(present[ou]).toMatch(attendu);
});
