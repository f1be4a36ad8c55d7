/*
 * Turns the stored key of a penalty into a sentence in the reader's language. Known keys lead to a
 * triple of texts, which the function at the end spreads into named languages and passes to the
 * shared picker; other values come back unchanged. The keys are matched exactly, including case,
 * so renaming one here would make existing penalties show their raw key. The place in the triple
 * is the only thing that says which language a text is in, so a new reason needs all three, in the
 * same order.
 */
import { textPicker } from '../../l10n/langue';

/** Why the office deducts time: French, English, Arabic. */
const PENALTY_REASONS: Record<string, readonly [string, string, string]> = {
  absence_no_notice_course: [
    'Absence sans prévenir le bureau avant le cours (1 cours)',
    'Absence without notifying the office before the course (1 course)',
    'غياب دون إبلاغ المكتب قبل الحصة (حصة واحدة)',
  ],
  absence_no_notice_day: [
    'Absence sans prévenir le bureau (journée complète)',
    'Absence without notifying the office (full day)',
    'غياب دون إبلاغ المكتب (يوم كامل)',
  ],
  absence_no_valid_reason_course: [
    'Absence sans prévenir et sans raison valable (1 cours)',
    'Absence without notice and without a valid reason (1 course)',
    'غياب دون إبلاغ ودون عذر مقبول (حصة واحدة)',
  ],
  absence_no_valid_reason_day: [
    'Absence sans prévenir et sans raison valable (journée complète)',
    'Absence without notice and without a valid reason (full day)',
    'غياب دون إبلاغ ودون عذر مقبول (يوم كامل)',
  ],
  late_over_5min: ['Retard de plus de 5 minutes', 'More than 5 minutes late', 'تأخر أكثر من 5 دقائق'],
  course_not_confirmed: [
    'Cours non confirmé le jour même',
    'Course not confirmed on the day',
    'عدم تأكيد الحصة في يومها',
  ],
  late_not_declared: ['Retard non déclaré au bureau', 'Delay not reported to the office', 'تأخر لم يُبلَّغ به المكتب'],
  deal_with_student: [
    "Accord conclu avec l'élève sans informer le bureau",
    'Arrangement made with the student without informing the office',
    'اتفاق مع الطالب دون إبلاغ المكتب',
  ],
  course_cancelled_no_auth: [
    'Annulation du cours par le professeur sans autorisation du bureau',
    'Course cancelled by the teacher without office authorization',
    'إلغاء الأستاذ للحصة دون إذن المكتب',
  ],
  busy_other_activity: [
    'Le professeur était occupé à une autre activité pendant le cours',
    'The teacher was busy with another activity during the course',
    'انشغال الأستاذ بعمل آخر أثناء الحصة',
  ],
  external_people_present: [
    "Présence d'enfants ou de personnes extérieures pendant le cours",
    'Children or outside persons present during the course',
    'وجود أطفال أو أشخاص من الخارج أثناء الحصة',
  ],
  phone_use: [
    'Utilisation du téléphone pendant le cours sans nécessité professionnelle',
    'Phone use during the course without professional necessity',
    'استعمال الهاتف أثناء الحصة دون ضرورة مهنية',
  ],
  behavior_student_left: [
    "Le comportement du professeur est la cause du départ d'un étudiant",
    "The teacher's behavior caused a student to leave",
    'سلوك الأستاذ كان سبب مغادرة أحد الطلاب',
  ],
};

/** A reason that isn't in the list is shown as the office has written it. */
export function penaltyReasonLabel(reasonKey: string, lang: string): string {
  // Asks for the table's own keys only. A plain lookup would also find what each object inherits:
  // a reason written as 'constructor' would give a function instead of undefined, and its labels
  // would be empty.
  const labels = Object.hasOwn(PENALTY_REASONS, reasonKey) ? PENALTY_REASONS[reasonKey] : undefined;
  // The order of the triple is tied to language names here and nowhere else. For 'phone_use' and
  // 'en' the second text is chosen; a free text such as 'Left early' has no triple and is returned
  // in whatever language it was written.
  return labels ? textPicker({ fr: labels[0], en: labels[1], ar: labels[2] }, lang) : reasonKey;
}
