/*
 * Holds the words of the salary pages in French, English and Arabic. The French object is written
 * first and its type becomes the model which the other two must match, so a new text begins there.
 * Texts with a number or a date in them are functions, because word order and plural endings
 * differ between languages. Each lesson state has a label and, where there is something to
 * explain, a reason. Nothing is computed here: callers pass finished dates and minutes.
 */
import { compterAr, s } from '../../l10n/counts';

/**
 * Carries no SalaryTexts annotation, since that type is derived from it. `satisfies` under `state`
 * makes each entry a label with an optional reason rather than a plain list of strings, and the
 * cast then lets it be looked up by LessonState.
 */
const fr = {
  /** The language in which the dates beside these texts are written. */
  langue: 'fr',
  previous: 'Mois précédent',
  next: 'Mois suivant',
  backToCurrent: 'Retour au mois courant',
  netSoFar: 'Salaire net à ce jour',
  paid: 'Payé',
  // `day` is inserted as it comes, so it must already be written in the language that `langue`
  // names.
  paidOn: (day: string) => `Salaire payé le ${day}`,
  unpaid: 'Non payé',
  unpaidSettled: 'Non payé (figé)',
  unpaidLive: 'Non payé — calcul en cours',
  closed: 'mois clôturé',
  // The wording includes `to`, whereas `periodEnd` in SalaryDays is the day after the last.
  // November 2026 has the `periodEnd` 2026-11-26, but its last day is the 25th.
  lessonsFrom: (from: string, to: string) => `Cours du ${from} au ${to}`,
  paidOnceValidated: 'payés après validation de l’administration',
  wallet: 'N° de portefeuille de virement enregistré : ',
  noPayslipYet: {
    current:
      "Le mois en cours n'est pas encore terminé. Le bulletin sera disponible une fois le mois clôturé et validé par l'administration.",
    live: "Le salaire de ce mois n'a pas encore été validé par l'administration. Le bulletin sera disponible une fois le paiement marqué.",
    settled: 'Le bulletin sera disponible une fois le paiement marqué.',
  },

  // The ending follows the counted lessons and not the total: "1 cours comptabilisé sur 13", but
  // "12 cours comptabilisés sur 13".
  lessonsCounted: (counted: number, all: number) => `${counted} cours comptabilisé${s(counted)} sur ${all}`,
  extraTime: 'Temps supplémentaire',
  // `each` is the minutes for one lesson and `minutes` those of the whole month. They aren't
  // checked against each other: 5 and 60 belong together for 12 lessons.
  extraTimeOf: (each: number, minutes: number) => `${each} min par cours : ${minutes} min`,
  teacherOfMonth: 'Prime professeur du mois',
  penalty: 'Pénalité',
  cancelledByOffice: 'Annulée par le bureau',
  taught: 'Heures enseignées',
  deducted: 'Heures déduites',
  payable: 'Heures payées',

  // "Cours" is the same in singular and plural, so only the participle takes an ending.
  toConfirm: (n: number) => `${n} cours pas encore comptabilisé${s(n)}`,
  toConfirmNote: 'Valide-les ou complète le suivi pour les inclure dans ton salaire.',
  confirm: 'Valider mes cours',
  counted: 'Cours comptabilisés',
  notCounted: 'Cours non comptabilisés',
  noneExcluded: 'Aucun cours exclu',
  toCome: 'Cours à venir',
  otherLessons: "Ces cours ont changé depuis le calcul du salaire : voici ceux d'aujourd'hui.",
  myMonths: 'Mes mois',

  state: {
    counted: ['Comptabilisé'],
    excluded: ['Exclu du salaire', 'Le bureau ne compte pas ce cours dans le salaire'],
    noRecord: [
      'Suivi manquant',
      'Complète le suivi quotidien pour comptabiliser le cours. Contacte le bureau (Support) pour le faire.',
    ],
    locked: [
      'Non confirmé — verrouillé',
      'Cours non confirmé le jour même. Contactez le bureau (Support) pour demander un déverrouillage.',
    ],
    scheduled: ['Programmé', 'En attente de validation après le cours'],
    reported: ['Reporté', 'Cours reporté, sera comptabilisé une fois réalisé'],
    teacherAbsent: ['Absence du professeur', 'Absence du professeur — cours non assuré, non comptabilisé'],
    studentAbsent: ["Absence justifiée de l'élève", "Absence justifiée de l'élève — non comptabilisée"],
    cancelled: ['Annulé', 'Cours annulé'],
    platform: ['Problème plateforme', "Problème technique de la plateforme — à vérifier avec l'admin"],
    paused: ['En pause', 'Session en pause'],
  } satisfies Record<string, [label: string, reason?: string]> as Record<LessonState, [label: string, reason?: string]>,
};

/** Why a lesson is paid or not. */
export type LessonState =
  | 'counted'
  | 'excluded'
  | 'noRecord'
  | 'locked'
  | 'scheduled'
  | 'reported'
  | 'teacherAbsent'
  | 'studentAbsent'
  | 'cancelled'
  | 'platform'
  | 'paused';

/**
 * Any key added to or removed from `fr` changes this type, and `en` and `ar` stop compiling until
 * they follow. The same goes for a new LessonState, which needs its entry in all three languages.
 */
export type SalaryTexts = typeof fr;

/**
 * The annotation also gives the functions below their parameter types, which is why they are not
 * repeated.
 */
const en: SalaryTexts = {
  langue: 'en',
  previous: 'Previous month',
  next: 'Next month',
  backToCurrent: 'Back to current month',
  netSoFar: 'Net salary so far',
  paid: 'Paid',
  paidOn: (day) => `Salary paid on ${day}`,
  unpaid: 'Unpaid',
  unpaidSettled: 'Unpaid (frozen)',
  unpaidLive: 'Unpaid — being computed',
  closed: 'month closed',
  lessonsFrom: (from, to) => `Classes from ${from} to ${to}`,
  paidOnceValidated: 'paid once the administration has validated them',
  wallet: 'Registered wallet number for transfer: ',
  noPayslipYet: {
    current:
      'The current month is not over yet. The payslip will be available once the month is closed and validated by the administration.',
    live: 'The administration has not validated this month’s salary yet. The payslip will be available once the payment is recorded.',
    settled: 'The payslip will be available once the payment is recorded.',
  },

  // The noun goes with the total here, so the counted number needs no ending: 12 and 13 give "12
  // of 13 classes counted".
  lessonsCounted: (counted, all) => `${counted} of ${all} classes counted`,
  extraTime: 'Extra time',
  extraTimeOf: (each, minutes) => `${each} min per class: ${minutes} min`,
  teacherOfMonth: 'Teacher of the month bonus',
  penalty: 'Penalty',
  cancelledByOffice: 'Cancelled by the office',
  taught: 'Hours taught',
  deducted: 'Hours deducted',
  payable: 'Hours paid',

  // "Class" takes "es" in the plural, so the ending is passed explicitly: "3 classes not counted
  // yet".
  toConfirm: (n) => `${n} class${s(n, 'es')} not counted yet`,
  toConfirmNote: 'Confirm them or complete the tracking to include them in your salary.',
  confirm: 'Confirm my classes',
  counted: 'Counted courses',
  notCounted: 'Non-counted courses',
  noneExcluded: 'No excluded courses',
  toCome: 'Upcoming classes',
  otherLessons: 'These classes have changed since the salary was settled: this is today’s list.',
  myMonths: 'My months',

  state: {
    counted: ['Counted'],
    excluded: ['Excluded from salary', 'The office does not count this class in the salary'],
    noRecord: [
      'Tracking missing',
      'The class counts once its daily tracking is complete. Contact the office (Support) for it.',
    ],
    locked: [
      'Not confirmed — locked',
      'Class not confirmed on the day. Contact the office (Support) to have it unlocked.',
    ],
    scheduled: ['Scheduled', 'To be confirmed after the class'],
    reported: ['Postponed', 'Class postponed, counted once it has taken place'],
    teacherAbsent: ['Teacher absence', 'Teacher absence — class not given, not counted'],
    studentAbsent: ['Justified student absence', 'Justified student absence — not counted'],
    cancelled: ['Cancelled', 'Class cancelled'],
    platform: ['Platform issue', 'Technical problem of the platform — to be checked with the admin'],
    paused: ['Paused', 'Session paused'],
  },
};

/**
 * Arabic nouns change with their number. The forms go in as one, two, the plural used from 3 to
 * 10, and the singular used from 11 to 99. The first two already say their number in the word, so
 * their order must not be mixed up.
 */
const coursAr = (n: number) => compterAr(n, 'حصة واحدة', 'حصتان', 'حصص', 'حصة');
/**
 * Both forms after a numeral occur in practice: 5 minutes a lesson takes the third, a total of 60
 * the fourth.
 */
const minutesAr = (n: number) => compterAr(n, 'دقيقة واحدة', 'دقيقتان', 'دقائق', 'دقيقة');

/**
 * The strings are stored in reading order. An editor may draw a right-to-left line with its pieces
 * elsewhere, so go by the names of the placeholders and not by where they appear.
 */
const ar: SalaryTexts = {
  langue: 'ar',
  previous: 'الشهر السابق',
  next: 'الشهر التالي',
  backToCurrent: 'العودة إلى الشهر الجاري',
  netSoFar: 'الراتب الصافي حتى الآن',
  paid: 'مدفوع',
  paidOn: (day) => `دُفع الراتب في ${day}`,
  unpaid: 'غير مدفوع',
  unpaidSettled: 'غير مدفوع (مثبَّت)',
  unpaidLive: 'غير مدفوع — الحساب جارٍ',
  closed: 'شهر مغلق',
  // As in French, `to` reads as the last day included.
  lessonsFrom: (from, to) => `حصص من ${from} إلى ${to}`,
  paidOnceValidated: 'تُدفع بعد اعتماد الإدارة',
  wallet: 'رقم المحفظة المسجَّل للتحويل: ',
  noPayslipYet: {
    current: 'الشهر الجاري لم ينتهِ بعد. يتوفر كشف الراتب بعد إغلاق الشهر واعتماده من الإدارة.',
    live: 'لم تعتمد الإدارة راتب هذا الشهر بعد. يتوفر كشف الراتب بعد تسجيل الدفع.',
    settled: 'يتوفر كشف الراتب بعد تسجيل الدفع.',
  },

  // A fixed label and a colon come before the count, so only the noun from coursAr has to change
  // with the number. The total stays a bare figure.
  lessonsCounted: (counted, all) => `المحتسب: ${coursAr(counted)} من أصل ${all}`,
  extraTime: 'وقت إضافي',
  // Each of the two numbers picks its own noun form, so minutesAr is called for both.
  extraTimeOf: (each, minutes) => `${minutesAr(each)} لكل حصة: ${minutesAr(minutes)}`,
  teacherOfMonth: 'مكافأة أستاذ الشهر',
  penalty: 'جزاء',
  cancelledByOffice: 'ألغاه المكتب',
  taught: 'ساعات التدريس',
  deducted: 'الساعات المخصومة',
  payable: 'الساعات المدفوعة',

  // Again label first, so that the verb can stay the same for one lesson or many.
  toConfirm: (n) => `لم يُحتسب بعد: ${coursAr(n)}`,
  toConfirmNote: 'أكّدها أو أكمل المتابعة لتدخل في راتبك.',
  confirm: 'تأكيد حصصي',
  counted: 'الحصص المحتسبة',
  notCounted: 'الحصص غير المحتسبة',
  noneExcluded: 'لا توجد حصص مستبعدة',
  toCome: 'الحصص القادمة',
  otherLessons: 'تغيّرت هذه الحصص بعد احتساب الراتب، وهذه قائمتها الحالية.',
  myMonths: 'أشهري',

  state: {
    counted: ['محتسبة'],
    excluded: ['مستبعدة من الراتب', 'لا يحتسب المكتب هذه الحصة في الراتب'],
    noRecord: ['المتابعة ناقصة', 'تُحتسب الحصة بعد إكمال متابعتها. تواصل مع المكتب (الدعم) لإكمالها.'],
    locked: ['غير مؤكَّدة — مقفلة', 'لم تُؤكَّد الحصة في يومها. تواصل مع المكتب (الدعم) لطلب فتحها.'],
    scheduled: ['مبرمجة', 'تُؤكَّد بعد الحصة'],
    reported: ['مؤجَّلة', 'حصة مؤجَّلة، تُحتسب بعد إقامتها'],
    teacherAbsent: ['غياب الأستاذ', 'غياب الأستاذ — لم تُقم الحصة ولم تُحتسب'],
    studentAbsent: ['غياب الطالب بعذر', 'غياب الطالب بعذر — لا يُحتسب'],
    cancelled: ['ملغاة', 'حصة ملغاة'],
    platform: ['مشكلة في المنصة', 'مشكلة تقنية في المنصة — تُراجَع مع الإدارة'],
    paused: ['متوقفة مؤقتًا', 'الجلسة متوقفة مؤقتًا'],
  },
};

/**
 * The keys equal each object's `langue`, so a language code finds both the texts and the way to
 * write their dates.
 */
export const SALARY_TEXTS = { fr, en, ar };
