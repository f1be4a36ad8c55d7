/*
 * Pins down the exact translation of notice bodies, first without a title, then under titles that
 * change which rules apply. Further tables cover the absence warning, which may have been stored
 * cut off, and the notices for teachers, which are translated into Arabic alone. Many rows expect
 * the input back unchanged: a body that no rule recognises must reach the reader exactly as
 * stored, spaces included.
 */
import { describe, expect, it } from 'vitest';
import { AVERTISSEMENT_ABSENCES } from './absence-warning';
import { traduireCorpsNotification } from './bodies';

/**
 * Used once after "Votre session Coran" and once after "Votre session", as the subject is optional
 * in this sentence.
 */
const ANNULEE = "a été annulée par le bureau. Aucun paiement n'est dû pour cette session.";
/**
 * The same ending serves a row that is translated and one that is not: a line break inside "(lundi
 * 3 mars)" is enough to keep the sentence from being recognised.
 */
const FIN = 'vient de se terminer. Votre évaluation nous aide à maintenir un enseignement de qualité.';
/**
 * Holds a plural, a singular and a zero count. English and Spanish choose a word form for each,
 * while Russian puts the number after a colon and so needs no agreement.
 */
const SEMAINE = '3 cours effectués · 1 absence(s) · 0 reporté(s) · moyenne 15.5 · 2 cours prévus la semaine prochaine';
/**
 * Goes through the sentence-by-sentence translation of schedule changes. Replacing "Coran" with
 * "Cours" tests the general word for a lesson in the place of a subject.
 */
const HORAIRE = 'Coran — Ancien horaire : lundi 14h00. Nouvel horaire : mardi 15h30. À partir du 1er mars 2026.';

it.each([
  [
    '14h00 — Coran avec le groupe B · 16h30 — cours (heure de Paris)',
    'en',
    '14:00 — Quran with le groupe B · 16:30 — Lesson (Paris time)',
  ],
  [
    '9:30 — Tajwid · débutants · 10.15 — Coran (heure locale)',
    'en',
    '9:30 — Tajwid · débutants · 10.15 — Quran (local time)',
  ],
  ['Bonne rentrée à tous (heure de Paris)', 'en', 'Bonne rentrée à tous (heure de Paris)'],
  [
    "Absence : Lina M. Benali. Le cours du mercredi 6 janvier à 20h00 n'aura pas lieu et ne sera pas rattrapé.",
    'en',
    'Absence: Lina M. Benali. The lesson of Wednesday 6 January at 20:00 will not take place and will not be made up.',
  ],
  [SEMAINE, 'en', '3 lessons completed · 1 absence · 0 rescheduled · average 15.5 · 2 lessons planned next week'],
  [SEMAINE, 'es', '3 clases realizadas · 1 ausencia · 0 aplazadas · media 15.5 · 2 clases previstas la próxima semana'],
  [
    SEMAINE,
    'ru',
    'Проведено уроков: 3 · пропусков: 1 · перенесено: 0 · средний балл 15.5 · запланировано на следующую неделю: 2',
  ],
  ['1 cours effectué · 0 cours prévu la semaine prochaine', 'en', '1 lesson completed · 0 lesson planned next week'],
  [
    '1 cours effectué · 0 cours prévu la semaine prochaine',
    'es',
    '1 clase realizada · 0 clases previstas la próxima semana',
  ],
  ['Note : 7.5/20. Ton travail a été corrigé.', 'en', 'Score: 7.5/20. Your work has been marked.'],
  ['Note : 12/20.', 'en', 'Score: 12/20.'],
  ['Note : 12/20. Bien.\nContinue !', 'en', 'Score: 12/20. Bien.\nContinue !'],
  ['Motif du bureau : non précisé.', 'en', "Office's reason: not specified."],
  ['Motif du bureau : Non précisé', 'en', "Office's reason: Non précisé"],
  [
    `Votre session Coran ${ANNULEE}`,
    'es',
    'Tu sesión de Corán ha sido anulada por la secretaría. No debes ningún pago por esta sesión.',
  ],
  [`Votre session ${ANNULEE}`, 'ar', 'ألغى المكتب جلستك. لا دفع مستحق عن هذه الجلسة.'],
  [
    'Votre session Coran est en pause. 2 cours seront reprogrammés à la reprise ; 1 cours conservés ont lieu normalement. Contactez le bureau pour la reprise (3 mois maximum).',
    'en',
    'Your Quran session is paused. 2 lessons will be rescheduled on resumption; 1 kept lesson takes place normally. Contact the office to resume (3 months maximum).',
  ],
  [
    "Vous avez jusqu'au 15/03 pour régler 45 € (session Coran). Vos cours reprennent normalement.",
    'es',
    'Tienes hasta el 15 de marzo para pagar 45 € (sesión de Corán). Tus clases se reanudan con normalidad.',
  ],
  ["Vous avez jusqu'au 15/03 pour régler 45 €. À bientôt.", 'en', 'You have until 15 March to pay 45 €. À bientôt.'],
  ['Coran — 1 page à consulter.', 'ru', 'Коран — страниц для просмотра: 1.'],
  ['Langue arabe — 1 page à consulter.', 'es', 'Lengua árabe — 1 página para consultar.'],
  [
    `Votre cours de Coran (lundi 3 mars) ${FIN}`,
    'ru',
    'Ваш урок только что закончился: Коран, 3 марта (понедельник). Ваша оценка помогает нам поддерживать качество обучения.',
  ],
  [`Votre cours de Coran (lundi\n3 mars) ${FIN}`, 'ru', `Votre cours de Coran (lundi\n3 mars) ${FIN}`],
  [
    "3 cours ont été replacés sur tes nouveaux créneaux. Aucun cours n'a été perdu.",
    'en',
    '3 lessons were moved to your new slots. No lesson was lost.',
  ],
  [
    HORAIRE.replace('Coran', 'Cours'),
    'en',
    'Lesson — Old schedule: Monday 14:00. New schedule: Tuesday 15:30. From 1 March 2026.',
  ],
  [HORAIRE, 'en', 'Quran — Old schedule: Monday 14:00. New schedule: Tuesday 15:30. From 1 March 2026.'],
  [
    HORAIRE,
    'es',
    'Corán — Horario anterior: lunes 14:00. Nuevo horario: martes 15:30. A partir del 1 de marzo de 2026.',
  ],
  [
    `Bonjour. À partir du 15 février 2026. Rendez-vous lundi.`,
    'en',
    'Bonjour. From 15 February 2026. Rendez-vous Monday.',
  ],
  [
    'Note du bureau : le professeur a renseigné le suivi du cours du lundi 3 mars.',
    'en',
    "Office's note: le professeur a renseigné le suivi du cours du lundi 3 mars.",
  ],
  // Remarks and titles keep their own order inside an Arabic line, each line of them by itself.
  [
    'Note : 15/20. Attention à la forme du ه en fin de mot.\nContinue !',
    'ar',
    'العلامة: 15/20. \u2068Attention à la forme du ه en fin de mot.\u2069\n\u2068Continue !\u2069',
  ],
  ['Ta  demande a été acceptée. ', 'en', 'Your request has been accepted.'],
  [' Rendez-vous  lundi. ', 'en', ' Rendez-vous  lundi. '],
  [' Ta demande a été acceptée. ', 'fr', ' Ta demande a été acceptée. '],
  [' Ta demande a été acceptée. ', 'de', ' Ta demande a été acceptée. '],
  ['  ', 'en', '  '],
  ['', 'en', ''],
  [null, 'en', null],
])('"%s" in %s', (corps, lang, attendu) => {
  // With a null title, neither the homework rule nor the label translation for tests is tried. The
  // comparison is strict, so " Rendez-vous  lundi. " must keep its outer and double spaces
  // although matching works on a tidied copy.
  expect(traduireCorpsNotification(corps, lang, null)).toBe(attendu);
});

// The title decides here. "Ta demande a été acceptée." is translated without a title, but under
// "Nouveau devoir" it is taken as the name of a homework and stays as it is. In "Lire (page 3)
// (page 4)" only the last bracket is the page part of the rule; the first belongs to the label,
// which is translated separately and gets its capital. "Niveau 2" becomes "Nivel 2" only under the
// title of a new test.
it.each([
  [
    'Nouvel examen',
    'Examen (pages 10 à 12) — 2 fichiers de votre professeur',
    'en',
    'Exam (pages 10 to 12) — 2 files from your teacher',
  ],
  [
    'Nouvel examen',
    'Examen (pages 10 à 12) — 2 fichiers de votre professeur',
    'ru',
    'Экзамен (стр. 10–12) — файлов от преподавателя: 2',
  ],
  [' Nouveau devoir ', 'Lire (page 3) (page 4)', 'es', 'Lire (Página 3) (página 4)'],
  ['Nouveau devoir', 'Ta demande a été acceptée.', 'en', 'Ta demande a été acceptée.'],
  ['📝 Nouveau test à faire', 'Niveau 2', 'es', 'Nivel 2'],
  ['Autre titre', 'Niveau 2', 'es', 'Niveau 2'],
])('under the title "%s", "%s" in %s', (titre, corps, lang, attendu) => {
  expect(traduireCorpsNotification(corps, lang, titre)).toBe(attendu);
});

describe('the warning about absences', () => {
  // Builds the first n paragraphs in one language, joined by blank lines as in a stored warning.
  // The column follows the order of LANGUES_APPLI: 0 is French, 1 is English.
  const debut = (n: number, rang: number) =>
    AVERTISSEMENT_ABSENCES.slice(0, n)
      .map((paragraphe) => paragraphe[rang])
      .join('\n\n');

  // Losing the last 20 characters of the third paragraph still gives three whole English ones.
  // Text added after the warning makes it a different message, which stays French.
  it.each([
    ['whole', debut(5, 0), debut(5, 1)],
    ['cut after two paragraphs', debut(2, 0), debut(2, 1)],
    ['cut inside the third', debut(3, 0).slice(0, -20), debut(3, 1)],
    ['followed by something else', `${debut(1, 0)}\n\nMerci.`, `${debut(1, 0)}\n\nMerci.`],
  ])('%s', (_cas, corps, attendu) => {
    expect(traduireCorpsNotification(corps, 'en', null)).toBe(attendu);
  });
});

it.each([
  [
    'Un nouvel élève rejoint vos cours : Rayan Cherif.\nAcceptez son invitation Zoom avant le 1er cours.',
    'طالب جديد ينضم إلى دروسك: \u2068Rayan Cherif\u2069. اقبل دعوته على Zoom قبل الدرس الأول.',
  ],
  [
    'Le bureau a modifié le statut de ton cours (Coran, lundi 3 mars à 17h00) vers "annulé". Il n\'est plus compté.',
    'قام المكتب بتغيير حالة درسك (القرآن، الاثنين 3 مارس الساعة 17:00) إلى "ملغاة". لن يُحتسب المبلغ في راتبك بعد الآن. إذا كان لديك سؤال، تواصل مع الدعم.',
  ],
  [
    'يمكنك الآن تأكيد حصة Rayan خلال 48 ساعة. — Vous pouvez confirmer le cours de Rayan dans les 48 heures.',
    'يمكنك الآن تأكيد حصة \u2068Rayan\u2069 خلال 48 ساعة.',
  ],
])('teachers read "%s" in Arabic only', (corps, arabe) => {
  expect(traduireCorpsNotification(corps, 'ar', null)).toBe(arabe);
  // These rules have no English text, so another language must give back the stored body and not
  // an empty one.
  expect(traduireCorpsNotification(corps, 'en', null)).toBe(corps);
});
