/*
 * Checks notices from the stored metadata to the finished words, and the category each one belongs
 * to. `lire` composes a notice and flattens it into a title, body lines and "label: value"
 * strings, so that a case can be compared as plain text. One large table goes through the kinds of
 * change for a reader in Paris. Smaller ones vary one thing at a time: the zone and the clock
 * changes, the student's name, the author, Arabic and the date of application.
 */
import { expect, it } from 'vitest';
import type { PlanningNoticeMetadata } from './metadata';
import { categorieNotificationPlanning, composerNotificationPlanning } from './planning-notice';

/**
 * A Tuesday, twelve days before Paris goes to summer time. It is passed in because weekly times
 * without a first lesson are worked out from the moment of reading; with the real clock their
 * expected text would change during the year.
 */
const MAINTENANT = new Date('2026-03-17T10:00:00Z');

/** Title, lines of the body, and "label: value" for each detail. */
function lire(m: PlanningNoticeMetadata, lang = 'fr', tz = 'Europe/Paris', maintenant = MAINTENANT) {
  // The defaults are French, Paris and the fixed moment, so a case names only what it varies.
  const { title, body, details } = composerNotificationPlanning(m, { lang, tz, maintenant });
  const lu = (texte: string) => texte.replaceAll('\u00a0', ' '); // wherever its lines break
  return {
    titre: title,
    corps: lu(body).split('\n'),
    details: details.map(({ label, value }) => `${label}: ${lu(value)}`),
  };
}

/**
 * Spread before the metadata of each case in the main table, so a case can replace any of it. The
 * role is one of the office, hence "l'administration (Salma)" instead of a name alone.
 */
const ADAM = { students: [{ name: 'Adam B.' }], subject: 'Coran', actor: { role: 'agent_female', name: 'Salma' } };
/**
 * Closes the body in the main table, as a line of its own or at the end of a paragraph; the
 * absence names its author in its own words instead.
 */
const PAR = "Modification effectuée par l'administration (Salma).";
/**
 * The day needs two digits. Only 10, 17 and 24 are Tuesdays, and 17:30 holds until the clocks
 * change on 29 March: the same UTC time on the 31st is 18:30 in Paris.
 */
const mardi = (jour: number) => `2026-03-${jour}T16:30:00Z`; // 17:30 in Paris
/**
 * A date left out stays undefined, which the formatters treat like a missing one.
 */
const item = (op: 'moved' | 'added' | 'removed' | 'replacement', old_date?: string, new_date?: string) => ({
  op,
  old_date,
  new_date,
});
/**
 * The hour is on the Paris clock and 7 is Sunday, like 0. Without a duration here, the one of the
 * notice counts.
 */
const creneau = (dow: number, hour: number, duration_min?: number) => ({ dow, hour, minute: 0, duration_min });

// Each row holds a name, the metadata, the title, the body lines and the details that stand
// between the subject and the author. Some inputs are chosen for one rule. The longer lesson has
// one instant in two spellings, so only its duration differs. In the case of several changes the
// added lesson on the 17th comes before the moved one on the 26th, so the change starts on the
// 17th; and as the two fall on different weekdays, no new weekly time is given.
it.each<[string, PlanningNoticeMetadata, string, string[], string[]]>([
  [
    'one lesson moved, another replaced',
    {
      kind: 'planning_changed',
      items: [item('moved', mardi(10), mardi(17)), item('replacement')],
      duration: 90,
      reason: 'pause',
    },
    'Modification de votre planning — Adam B.',
    [
      'Horaire avant le changement: mardi 10 mars à 17:30',
      'Horaire après le changement: mardi 17 mars à 17:30',
      "Motif : pause de l'élève.",
      PAR,
    ],
    [
      'Horaire avant le changement: mardi 10 mars à 17:30',
      'Horaire après le changement: mardi 17 mars à 17:30',
      'Durée: 1 h 30',
      "Motif: pause de l'élève",
    ],
  ],
  [
    'one lesson made longer',
    {
      kind: 'course_modified',
      items: [{ ...item('moved', mardi(17), '2026-03-17T16:30:00+00:00'), old_duration: 45, new_duration: 60 }],
    },
    'Modification de votre planning — Adam B.',
    ['Séance du mardi 17 mars à 17:30', 'Durée avant le changement: 45 min', 'Durée après le changement: 60 min', PAR],
    ['Durée avant le changement: 45 min', 'Durée après le changement: 60 min'],
  ],
  [
    'several changes on different days',
    {
      kind: 'planning_changed',
      items: [item('moved', mardi(24), '2026-03-26T10:00:00Z'), item('added', undefined, mardi(17)), item('removed')],
    },
    'Planning modifié — Adam B.',
    [
      'Le planning de Adam B. (Coran) a été modifié : 1 séance déplacée, 1 séance ajoutée, 1 séance retirée.',
      'À partir du mardi 17 mars',
      PAR,
    ],
    ['Horaire avant le changement: mardi 24 mars à 17:30', "Date d'application: mardi 17 mars", 'Nombre de séances: 3'],
  ],
  [
    'a change that names no lesson',
    { kind: 'planning_changed' },
    'Planning modifié — Adam B.',
    ['Le planning de Adam B. (Coran) a été modifié : 1 séance déplacée.', PAR],
    ['Nombre de séances: 1'],
  ],
  [
    'a postponed lesson without a new date',
    { kind: 'course_reported', items: [item('moved', mardi(17))], duration: 45, reason: 'Voyage' },
    'Report de cours — Adam B.',
    [
      'Horaire avant le changement: mardi 17 mars à 17:30',
      'Horaire après le changement: À fixer ultérieurement',
      'Motif : Voyage.',
      PAR,
    ],
    [
      'Horaire avant le changement: mardi 17 mars à 17:30',
      'Horaire après le changement: À fixer ultérieurement',
      'Durée: 45 min',
      'Motif: Voyage',
    ],
  ],
  [
    'another weekly time, with another duration',
    { kind: 'slots_changed', old_slots: [creneau(2, 17, 45)], slots: [creneau(7, 9, 60)], first_date: mardi(22) },
    'Créneau de la semaine modifié — Adam B.',
    [
      'À partir du dimanche 22 mars',
      'Horaire avant le changement: mardi 17:00',
      'Horaire après le changement: dimanche 09:00',
      'Durée avant le changement: 45 min',
      'Durée après le changement: 60 min',
      PAR,
    ],
    [
      'Horaire avant le changement: mardi 17:00',
      'Horaire après le changement: dimanche 09:00',
      "Date d'application: dimanche 22 mars",
    ],
  ],
  [
    'the same weekly time, longer',
    { kind: 'slots_changed', old_slots: [creneau(2, 17)], slots: [creneau(2, 17)], old_duration: 45, duration: 60 },
    'Planning modifié — Adam B.',
    ['Durée avant le changement: 45 min', 'Durée après le changement: 60 min', PAR],
    ['Durée avant le changement: 45 min', 'Durée après le changement: 60 min'],
  ],
  [
    'another number of lessons a week',
    { kind: 'slots_changed', old_slots: [creneau(2, 17)], slots: [creneau(2, 17), creneau(5, 18)] },
    'Rythme de la session modifié — Adam B.',
    [
      'Horaire avant le changement: 1 séance par semaine, 60 min',
      'Horaire après le changement: 2 séances par semaine, 60 min — mardi 17:00, vendredi 18:00',
      PAR,
    ],
    [
      'Horaire avant le changement: 1 séance par semaine, 60 min',
      'Horaire après le changement: 2 séances par semaine, 60 min — mardi 17:00, vendredi 18:00',
    ],
  ],
  [
    'an absence that counts',
    { kind: 'student_absent', date: mardi(17), status_after: 'absent_unjustified', comment: 'Fièvre' },
    'Absence de Adam B.',
    [
      "Adam B. sera absent(e) au cours (Coran) du mardi 17 mars à 17:30 (durée : —). Le cours est comptabilisé : aucune connexion nécessaire. Absence déclarée par l'administration (Salma).",
    ],
    ['Horaire avant le changement: mardi 17 mars à 17:30', 'Commentaire: Fièvre'],
  ],
  [
    'a new student with a Quran profile',
    {
      kind: 'session_new',
      level: 2,
      first_date: mardi(17),
      duration: 60,
      slots: [creneau(2, 17)],
      count: 8,
      mode: 'binome',
      student_age: 12,
      student_gender: 'female',
      quran_reading_level: 'Lit lentement',
      quran_profile: {
        memorized_surahs: ['An-Nas'],
        memorized_juz: ["Juz' 30"],
        revision_level: 'weak',
        talqin: false,
        qiraa: 'other',
        study_frequency: 'chaque soir',
        tajwid_studied: true,
        tajwid_books: 'Tuhfa',
        tajwid_ijaza: false,
        goals: ['tajwid', 'autre'],
        goals_other: 'Lire à la mosquée',
        memo_started: true,
        memo_how: 'self',
        currently_with_teacher: false,
        tajwid_apply: 'partially',
        completed_hifz: false,
        arabic_how: 'both',
      },
    },
    'Nouvel élève : Adam B.',
    [
      `Adam B. (12 ans, fille/femme) — Coran, niveau 2. Premier cours : mardi 17 mars à 17:30 (durée : 1 h). Type : binôme. 8 séances programmées. Consultez sa fiche pour préparer le premier cours. ${PAR}`,
    ],
    [
      'Niveau: 2',
      'Âge: 12 ans',
      'Type: binôme',
      'Premier cours: mardi 17 mars à 17:30',
      'Durée: 1 h',
      'Créneau hebdomadaire: mardi 17:00',
      'Nombre de séances: 8',
      "Mémorisation (sourates/joz'): An-Nas، Juz' 30",
      'Révision: faible',
      "Mode d'apprentissage (talqîn): non",
      'Lecture: Lit lentement',
      'Riwaya: non précisée',
      "Fréquence d'étude: chaque soir",
      'Tajwid déjà étudié: oui · Tuhfa',
      "Objectifs de l'élève: Étudier les règles du tajwid، autre، Lire à la mosquée",
      "Autres informations d'inscription: mémorisation commencée، en autodidacte، n'étudie pas actuellement avec un professeur، applique le tajwid partiellement، Lecture arabe : les deux",
    ],
  ],
  [
    'a renewed session, its dates taken from the lessons',
    { kind: 'session_renewed', items: [item('added', undefined, mardi(17)), item('added', undefined, mardi(24))] },
    'Session renouvelée — Adam B.',
    [`La session de Adam B. (Coran) a été renouvelée : 2 séances ajoutées du mardi 17 mars au mardi 24 mars. ${PAR}`],
    ['Premier cours: mardi 17 mars à 17:30', 'Nombre de séances: 2'],
  ],
  [
    'five added lessons, out of order',
    { kind: 'courses_added', items: [21, 20, 19, 18, 17].map((jour) => item('added', undefined, mardi(jour))) },
    'Nouveaux cours — Adam B.',
    [
      `5 cours ajoutés à votre planning pour Adam B. (Coran) : mardi 17 mars à 17:30, mercredi 18 mars à 17:30, jeudi 19 mars à 17:30 et 2 autres. ${PAR}`,
    ],
    [
      'Cours concernés: mardi 17 mars à 17:30, mercredi 18 mars à 17:30, jeudi 19 mars à 17:30, vendredi 20 mars à 17:30, samedi 21 mars à 17:30',
    ],
  ],
  [
    'a cancelled lesson without a reason',
    { kind: 'courses_cancelled', items: [item('removed', mardi(17))] },
    'Cours retirés — Adam B.',
    [
      `1 cours de Adam B. (Coran) retiré de votre planning (annulation par l'administration) : mardi 17 mars à 17:30. ${PAR}`,
    ],
    ["Motif: annulation par l'administration", 'Cours concernés: mardi 17 mars à 17:30'],
  ],
  [
    'restored lessons without dates',
    { kind: 'courses_restored', count: 2 },
    'Cours rétablis — Adam B.',
    [`2 cours de Adam B. (Coran) rétablis dans votre planning : —. ${PAR}`],
    [],
  ],
  [
    'a session taken over, with the reason as it is stored',
    { kind: 'teacher_change_in', old_teacher_name: 'Ahmad', student_age: 12, reason: 'pause' },
    'Nouvelle session attribuée — Adam B.',
    [
      `Adam B. (12 ans) — Coran vous est confié(e) (précédemment avec Ahmad). 0 cours à venir dans votre planning. Motif : pause. ${PAR}`,
    ],
    ['Ancien professeur: Ahmad', 'Nombre de séances: 0', 'Motif: pause'],
  ],
  [
    'a session handed over',
    { kind: 'teacher_change_out', courses_count: 1 },
    'Session transférée — Adam B.',
    [
      `La session de Adam B. (Coran) est transférée à un autre professeur. 1 cours à venir est retiré de votre planning. ${PAR}`,
    ],
    ['Nombre de séances: 1'],
  ],
  [
    'a lesson taken over',
    { kind: 'course_teacher_in', items: [item('replacement', undefined, mardi(17))], old_teacher_name: 'Ahmad' },
    'Cours attribué — Adam B.',
    [`Le cours de Adam B. (Coran) du mardi 17 mars à 17:30 vous est attribué (précédemment Ahmad). ${PAR}`],
    ['Horaire après le changement: mardi 17 mars à 17:30', 'Ancien professeur: Ahmad'],
  ],
  [
    'a lesson handed over',
    { kind: 'course_teacher_out', items: [item('replacement', undefined, mardi(17))], new_teacher_name: 'Ahmad' },
    'Cours retiré — Adam B.',
    [`Le cours de Adam B. (Coran) du mardi 17 mars à 17:30 est attribué à Ahmad et retiré de votre planning. ${PAR}`],
    ['Horaire avant le changement: mardi 17 mars à 17:30', 'Nouveau professeur: Ahmad'],
  ],
  ['a kind of a newer site', { kind: 'constructor' }, "Information de l'administration", [PAR], []],
])('%s', (_cas, m, titre, corps, details) => {
  // The absence has no duration, so its sentence shows a dash and its row is missing; restored
  // lessons without dates lose their row in the same way. The code "pause" is put into words for a
  // moved lesson but stays as stored when a session is taken over. The kind "constructor" exists
  // on every object by inheritance, so it checks that a kind is not looked up among inherited
  // names: such a notice keeps a general title and its author.
  expect(lire({ ...ADAM, ...m })).toEqual({
    titre,
    corps,
    details: ['Élève: Adam B.', 'Matière: Coran', ...details, "Auteur: l'administration (Salma)"],
  });
});

// Two lessons make one weekly time when their Paris weekday and hour agree, whatever UTC says.
// 16:30 UTC on 24 March and 15:30 UTC on the 31st are both 17:30 in Paris. With 16:30 UTC on both
// days, Paris has 17:30 and then 18:30, so no weekly time may be given.
it.each([
  ['the clocks change in between', ['2026-03-24T16:30Z', '2026-03-31T15:30Z'], 'Europe/Paris', 'mardi 17:30'],
  [
    'the reader is elsewhere',
    ['2026-03-31T15:30Z', '2026-03-24T16:30Z'],
    'America/New_York',
    'mardi 12:30 (11:30 dès le 31 mars, heure locale)',
  ],
  ['only the UTC time is the same', ['2026-03-24T16:30Z', '2026-03-31T16:30Z'], 'Europe/Paris', undefined],
  ['another weekday', ['2026-03-24T16:30Z', '2026-03-25T16:30Z'], 'Europe/Paris', undefined],
])('lessons moved to one weekly time: %s', (_cas, dates, tz, attendu) => {
  // Two moved items are needed, as a single one would be worded as one moved lesson. They share
  // their old date, so only the new dates decide.
  const items = dates.map((date) => item('moved', mardi(17), date));
  const { corps } = lire({ kind: 'planning_changed', items }, 'fr', tz);
  // The starting day is given even without a common weekly time, and it is the earliest date: the
  // New York case lists its dates in reverse.
  expect(corps[1]).toBe('À partir du mardi 24 mars');
  // Takes what follows the label. Without such a line the result is undefined, which is what the
  // last two cases expect.
  expect(corps.find((ligne) => ligne.startsWith('Horaire après'))?.split(': ')[1]).toBe(attendu);
});

// Algiers keeps winter time: Paris is an hour ahead in summer only.
it.each([
  ['after the first lesson', '2026-07-07T15:00:00Z', '2026-01-10T10:00:00Z', 'mardi 16:00'],
  [
    'after the first lesson, the last before the clocks change',
    '2026-03-24T16:00Z',
    '2026-03-10T10:00Z',
    'mardi 17:00 (16:00 dès le 31 mars)',
  ],
  ['after the first lesson, also in July', '2026-01-06T16:00:00Z', '2026-07-07T10:00:00Z', 'mardi 17:00'],
  ['from now on', null, '2026-03-24T10:00:00Z', 'mardi 17:00 (16:00 dès le 31 mars, heure locale)'],
  ['from now on', null, '2026-03-25T10:00:00Z', 'mardi 16:00 (heure locale)'],
])('a weekly Paris time on another clock: %s (%s, read %s)', (_cas, first_date, maintenant, attendu) => {
  // The slot is Tuesday 17:00 in Paris, which is 17:00 in Algiers in winter and 16:00 in summer. A
  // first lesson decides which applies, whenever the notice is read: one in July gives 16:00 even
  // in January. Without one, the moment of reading decides: on 24 March that day's lesson is still
  // at 17:00, but on the 25th the next one is on the 31st, at 16:00.
  const m = { kind: 'session_new', slots: [creneau(2, 17)], first_date };
  // `toContain` on an array compares whole strings, so an extra or missing note after the time
  // fails the case.
  expect(lire(m, 'fr', 'Africa/Algiers', new Date(maintenant)).details).toContain(`Créneau hebdomadaire: ${attendu}`);
});

// Paris is already on summer time here, while Cairo changes its clocks on 30 April 2027, between
// the first lesson and the second. The new slot therefore has two times, 20:05 on 27 April and
// 21:05 from 4 May.
it('tells a teacher in Cairo when the next lessons are, and when the last ones were', () => {
  const at = (dow: number) => ({ dow, hour: 20, minute: 5 });
  // The old Monday slot has to be read from a week before the first new lesson. From 20 April on,
  // its next Monday is the 26th, at 20:05 in Cairo; read from 27 April, it would be 3 May, at
  // 21:05, an hour at which the old lessons never took place.
  const m = { kind: 'slots_changed', old_slots: [at(1)], slots: [at(2)], first_date: '2027-04-27T18:05Z' };
  expect(lire(m, 'en', 'Africa/Cairo', new Date('2027-04-25T18:00Z')).corps).toEqual([
    'From Tuesday 27 April',
    'Time before the change: Monday 20:05',
    'Time after the change: Tuesday 20:05 (21:05 from 4 May, local time)',
    'Change made by the administration.',
  ]);
});

// Goes through the order in which a name is chosen: two students are joined and trimmed, one
// student gives way to `student_name`, and an empty name counts as none. A language without its
// own texts falls back to French.
it.each<[string, PlanningNoticeMetadata, string, RegExp]>([
  ['pair', { students: [{ name: ' Adam ' }, { name: 'Lina' }], student_name: 'Adam' }, 'fr', /— Adam & Lina$/],
  ['the stored name wins over one student', { students: [{ name: 'A.' }], student_name: 'Adam' }, 'fr', /— Adam$/],
  ['nobody', { students: [{ name: '' }] }, 'en', /— your student$/],
  ['Russian reads French', {}, 'ru', /^Cours rétablis — votre élève$/],
])('the title names the student: %s', (_cas, m, lang, attendu) => {
  // `ADAM` is left out here, since its student would hide the case without any name.
  expect(lire({ kind: 'courses_restored', ...m }, lang).titre).toMatch(attendu);
});

// The last three authors read the same for different reasons: a parent without a name, an office
// role without a name, which must not leave empty brackets behind, and no author at all.
it.each([
  [{ role: 'student', name: 'Adam' }, "l'élève Adam"],
  [{ role: 'parent', name: '' }, "l'administration"],
  [{ role: 'admin' }, "l'administration"],
  [undefined, "l'administration"],
])('the author %o', (actor, attendu) => {
  // No notice is written for this kind, so the sentence about the author is the whole body.
  expect(lire({ kind: 'autre', actor }).corps).toEqual([`Modification effectuée par ${attendu}.`]);
});

// Names are expected between U+2068 and U+2069, which isolate them so that Latin letters don't
// disturb the order of the Arabic around them.
it('speaks Arabic with Latin digits, from right to left even when a name comes first', () => {
  // "Tajwîd" has a capital and an accent, and must still be found as the Arabic name of the
  // subject. Three slots against none make this a change of rhythm, from 0 lessons a week to 3.
  const m = {
    ...ADAM,
    subject: 'Tajwîd',
    slots: [1, 2, 3].map((dow) => creneau(dow, 17)),
    old_slots: [],
    duration: 90,
  };
  expect(lire({ ...m, kind: 'slots_changed', first_date: mardi(17) }, 'ar')).toEqual({
    titre: 'تغيير في وتيرة الجلسة — \u2068Adam B.\u2069',
    corps: [
      'ابتداءً من الثلاثاء، 17 مارس',
      'الموعد قبل التغيير: 0 حصة في الأسبوع، 90 دقيقة',
      'الموعد بعد التغيير: 3 حصص في الأسبوع، 90 دقيقة — الاثنين 17:00، الثلاثاء 17:00، الأربعاء 17:00',
      'تم التعديل من طرف الإدارة (\u2068Salma\u2069).',
    ],
    details: [
      'الطالب: \u2068Adam B.\u2069',
      'المادة: التجويد',
      'الموعد قبل التغيير: 0 حصة في الأسبوع، 90 دقيقة',
      'الموعد بعد التغيير: 3 حصص في الأسبوع، 90 دقيقة — الاثنين 17:00، الثلاثاء 17:00، الأربعاء 17:00',
      'تاريخ التطبيق: الثلاثاء، 17 مارس',
      'من طرف: الإدارة (\u2068Salma\u2069)',
    ],
  });
  // This sentence begins with a Latin name, which would make the line run from left to right; the
  // mark U+200F in front of it prevents that. The 90 minutes read as hours and minutes here, but
  // as minutes alone in the rhythm above.
  expect(lire({ ...m, kind: 'student_absent' }, 'ar').corps[0]).toMatch(
    /^\u200F\u2068Adam B\.\u2069 سيغيب .*المدة: 1 س 30 د/,
  );
});

// Both dates use the same label, so the rows starting with "Date" show which one was taken and
// that there is only one.
it('gives the day of the change only where no other date of application stands', () => {
  const m = { slots: [creneau(2, 17)], old_slots: [creneau(3, 17)], updated_at: mardi(10) };
  const dates = (first_date?: string) =>
    lire({ ...m, kind: 'slots_changed', first_date }).details.filter((ligne) => ligne.startsWith('Date'));
  // The first lesson wins over `updated_at` and is given as a day without an hour.
  expect(dates(mardi(17))).toEqual(["Date d'application: mardi 17 mars"]);
  // Without a first lesson, `updated_at` takes the place, this time with its hour.
  expect(dates()).toEqual(["Date d'application: mardi 10 mars à 17:30"]);
});

// A replacement beside a moved lesson changes the category from `course_modified` to `planning`,
// although the text for such a notice still describes one moved lesson. The category and the
// wording count the items differently.
it.each<[PlanningNoticeMetadata, string]>([
  [{ kind: 'planning_changed', items: [item('moved')] }, 'course_modified'],
  [{ kind: 'planning_changed', items: [item('moved'), item('replacement')] }, 'planning'],
  [{ kind: 'courses_cancelled' }, 'admin_info'],
  [{ kind: 'courses_added' }, 'new_course'],
])('%o belongs to %s', (m, attendu) => {
  // The category depends on the metadata alone, without a language, a zone or a moment of reading.
  expect(categorieNotificationPlanning(m)).toBe(attendu);
});
