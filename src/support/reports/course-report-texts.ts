/*
 * Holds the wording used to report a problem with a lesson, in five languages, and exports it as
 * one record keyed by `Langue`. The French object comes first because its inferred type is the
 * shape the other four are checked against. Entries are plain strings, or functions where a number
 * falls inside the sentence. Callers pass those numbers in, so no limit is written into the texts
 * themselves.
 */
import { compterAr } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

const fr = {
  title: 'Signaler un problème sur un cours passé',
  // Both parameters are numbers, so swapping them would still compile: minutes after the start
  // come first, hours after the end second. With 15 and 24 the sentence says "à partir de 15
  // minutes" and "jusqu'à 24 heures".
  rule: (minutes: number, heures: number) =>
    `Vous pouvez signaler un problème à partir de ${minutes} minutes après le début du cours, et jusqu'à ${heures} heures après sa fin. Passé ce délai, il ne sera plus possible de le signaler.`,
  pick: 'Sélectionnez le cours concerné :',
  none: 'Aucun cours ne peut être signalé actuellement.',
  noneRule: (minutes: number, heures: number) =>
    `Un cours peut être signalé à partir de ${minutes} minutes après son début, et jusqu'à ${heures} heures après sa fin.`,
  typeTitle: 'Quel problème ?',
  absent: 'Professeur absent',
  late: 'Professeur en retard',
  lateMinutes: 'Retard (minutes)',
  comment: 'Commentaire (facultatif)',
  commentPh: "Ex : le professeur ne s'est pas connecté…",
  send: 'Envoyer le signalement',
  cancel: 'Annuler',
  back: 'Changer de cours',
  sent: 'Signalement envoyé au bureau.',
  error: 'Erreur',
  already: 'déjà signalé',
  courseOf: 'Cours du',
  inProgress: 'en cours',
  // The caller picks between hours and minutes and does any rounding; the number is printed as
  // given. The abbreviated unit needs no plural: 1 gives "il y a 1 h", 5 gives "il y a 5 h".
  agoH: (heures: number) => `il y a ${heures} h`,
  agoMin: (minutes: number) => `il y a ${minutes} min`,
};
/**
 * Since `fr` is not declared `as const`, its strings widen to `string` and translations can differ
 * freely, while a missing key or a function with an incompatible signature fails to compile. A new
 * text therefore has to be added to all the languages together.
 */
type Textes = typeof fr;

const en: Textes = {
  title: 'Report a problem on a past lesson',
  // The parameters need no annotations here or in the languages below: `Textes` gives them their
  // types.
  rule: (minutes, heures) =>
    `You can report a problem from ${minutes} minutes after the lesson starts, and up to ${heures} hours after it ends. After that, it can no longer be reported.`,
  pick: 'Select the lesson concerned:',
  none: 'No lesson can be reported at the moment.',
  noneRule: (minutes, heures) =>
    `A lesson can be reported from ${minutes} minutes after it starts, and up to ${heures} hours after it ends.`,
  typeTitle: 'What was the problem?',
  absent: 'Teacher absent',
  late: 'Teacher late',
  lateMinutes: 'Delay (minutes)',
  comment: 'Comment (optional)',
  commentPh: 'E.g. the teacher did not connect…',
  send: 'Send the report',
  cancel: 'Cancel',
  back: 'Choose another lesson',
  sent: 'Report sent to the office.',
  error: 'Error',
  already: 'already reported',
  courseOf: 'Lesson of',
  inProgress: 'in progress',
  agoH: (heures) => `${heures} h ago`,
  agoMin: (minutes) => `${minutes} min ago`,
};

const ar: Textes = {
  title: 'الإبلاغ عن مشكلة في حصة سابقة',
  // The nouns are fixed in the singular, which suits counts from 11 to 99 such as 15 and 24. A
  // limit between 3 and 10 would need the plural form.
  rule: (minutes, heures) =>
    `يمكنك الإبلاغ عن مشكلة ابتداءً من ${minutes} دقيقة بعد بداية الحصة، وحتى ${heures} ساعة بعد نهايتها. بعد هذه المهلة لا يمكن الإبلاغ.`,
  pick: 'اختر الحصة المعنية:',
  none: 'لا توجد حصة يمكن الإبلاغ عنها حاليًا.',
  noneRule: (minutes, heures) =>
    `يمكن الإبلاغ عن حصة ابتداءً من ${minutes} دقيقة بعد بدايتها، وحتى ${heures} ساعة بعد نهايتها.`,
  typeTitle: 'ما المشكلة؟',
  absent: 'الأستاذ غائب',
  late: 'الأستاذ متأخر',
  lateMinutes: 'مدة التأخر (بالدقائق)',
  comment: 'تعليق (اختياري)',
  commentPh: 'مثال: لم يتصل الأستاذ بالقاعة…',
  send: 'إرسال البلاغ',
  cancel: 'إلغاء',
  back: 'تغيير الحصة',
  sent: 'أُرسل البلاغ إلى المكتب.',
  error: 'خطأ',
  already: 'تم الإبلاغ',
  courseOf: 'حصة',
  inProgress: 'جارية الآن',
  // Arabic nouns change with the count: singular for one, dual for two, plural from 3 to 10, then
  // singular again from 11. That is why four forms are passed and the first and last are spelled
  // alike. The dual is in the form required after the preposition.
  agoH: (heures) => `منذ ${compterAr(heures, 'ساعة', 'ساعتين', 'ساعات', 'ساعة')}`,
  agoMin: (minutes) => `منذ ${compterAr(minutes, 'دقيقة', 'دقيقتين', 'دقائق', 'دقيقة')}`,
};

const ru: Textes = {
  title: 'Сообщить о проблеме на прошедшем уроке',
  // Both numbers follow prepositions that take the genitive, so the plural forms fit 15 and 24. A
  // number such as 21 would need the singular.
  rule: (minutes, heures) =>
    `Сообщить о проблеме можно начиная с ${minutes} минут после начала урока и до ${heures} часов после его окончания. По истечении этого срока это будет невозможно.`,
  pick: 'Выберите урок:',
  none: 'Сейчас нет уроков, о которых можно сообщить.',
  noneRule: (minutes, heures) =>
    `Об уроке можно сообщить начиная с ${minutes} минут после его начала и до ${heures} часов после окончания.`,
  typeTitle: 'Какая проблема?',
  absent: 'Преподаватель не пришёл',
  late: 'Преподаватель опоздал',
  lateMinutes: 'Опоздание (минуты)',
  comment: 'Комментарий (необязательно)',
  commentPh: 'Например: преподаватель не подключился…',
  send: 'Отправить сообщение',
  cancel: 'Отмена',
  back: 'Выбрать другой урок',
  sent: 'Сообщение отправлено в офис.',
  error: 'Ошибка',
  already: 'уже сообщено',
  courseOf: 'Урок:',
  inProgress: 'идёт сейчас',
  agoH: (heures) => `${heures} ч назад`,
  agoMin: (minutes) => `${minutes} мин назад`,
};

const es: Textes = {
  title: 'Informar de un problema en una clase pasada',
  rule: (minutes, heures) =>
    `Puedes informar de un problema a partir de ${minutes} minutos después del inicio de la clase y hasta ${heures} horas después de su final. Pasado ese plazo, ya no será posible informar de él.`,
  pick: 'Selecciona la clase en cuestión:',
  none: 'Ahora mismo no se puede informar de ninguna clase.',
  noneRule: (minutes, heures) =>
    `Una clase se puede comunicar a partir de ${minutes} minutos después de su inicio y hasta ${heures} horas después de su final.`,
  typeTitle: '¿Qué problema?',
  absent: 'Profesor ausente',
  late: 'Profesor con retraso',
  lateMinutes: 'Retraso (minutos)',
  comment: 'Comentario (opcional)',
  commentPh: 'Ej.: el profesor no se conectó…',
  send: 'Enviar el aviso',
  cancel: 'Cancelar',
  back: 'Cambiar de clase',
  sent: 'Aviso enviado a la secretaría.',
  error: 'Error',
  already: 'ya comunicado',
  courseOf: 'Clase del',
  inProgress: 'en curso',
  agoH: (heures) => `hace ${heures} h`,
  agoMin: (minutes) => `hace ${minutes} min`,
};

/**
 * `Record<Langue, Textes>` makes the compiler ask for an entry here as soon as a language is added
 * to `Langue`.
 */
export const textesSignalementCours: Record<Langue, Textes> = { fr, en, ar, ru, es };
