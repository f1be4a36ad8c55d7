/*
 * Holds the wording of the request dialogs in five languages and the formats for the lesson dates
 * shown with it. The French object sets the keys, and its type binds the other four, so a text
 * missing in one of them is a compile error. A component takes the whole set for its language from
 * the exported record. The date helpers work apart from these texts: they take a language code
 * with each call and turn it into a locale of their own.
 */
import { dateFormat } from '../../l10n/dates';
import { textPicker, type Langue } from '../../l10n/langue';

/**
 * Its values are typed as plain strings, not literals, which is what lets the translations differ.
 * The periods of 24 hours, 15 minutes and 7 days are written out in the sentences and not
 * computed, so a change to one of these rules must be made by hand in each language. "Session" is
 * the whole subscription here; a single lesson is "cours" or "séance".
 */
const fr = {
  stepsPick: 'Pour quelle session ?',
  stepsCta: 'Faire une démarche',
  close: 'Fermer',
  actionsTitle: 'Que souhaitez-vous faire ?',
  modalSubtitle: "Sélectionnez l'action que vous souhaitez effectuer.",
  aResume: 'Reprendre la session',
  aResumeDesc: 'Choisis tes nouveaux créneaux dans le planning de ton professeur.',
  aAbsenceOnly: 'Déclarer une absence',
  aAbsenceDesc:
    'Rattrapage, ajout en fin de session ou absence non rattrapable, selon le préavis de 24 h et le quota de la session.',
  aReport: 'Signaler un problème sur un cours passé',
  aReportDesc: "Professeur absent ou en retard : dès 15 min après le début du cours, jusqu'à 24 h après la fin.",
  aSlot: 'Changer mon créneau',
  aSlotDesc: 'Vous choisissez dans le planning réel du professeur.',
  aFrequency: 'Modifier mon rythme (cours / semaine)',
  aFrequencyDesc: 'Plus ou moins de cours par semaine ; nouveau tarif au renouvellement.',
  aPauseOrStop: 'Demander un arrêt ou une pause',
  aPauseStop: 'Pause (temporaire) ou arrêt (définitif)',
  aPauseStopDesc: 'Préavis de 7 jours dans les deux cas.',
  unavailable: 'Indisponible',
  // The parameter needs its type here because this object is the source of the type; the
  // translations infer it. With the word under binome it reads "Réservé au responsable du binôme."
  whyNotResponsible: (mode: string) => `Réservé au responsable du ${mode}.`,
  binome: 'binôme',
  groupe: 'groupe',
  whyPaused: "Session en pause : demandez d'abord la reprise.",
  whyNoTeacher: "Aucun professeur attribué pour l'instant.",
  whyNoCourse: 'Aucun cours à venir à déclarer.',
  chooseCourseTitle: 'Quel cours ?',
  chooseCourseHint:
    "Choisissez la séance concernée. Rattrapage possible avec 24 h de préavis et dans la limite du quota ; sinon l'absence est enregistrée et comptée.",
  /** On a lesson that was added for one that the teacher missed. */
  moveSameWeek: 'Reporter (même semaine)',
  noUpcoming: 'Aucune séance à venir.',
};
/**
 * Derived from the object, so a key added in French is required at once in the other languages,
 * and a key that French lacks is refused there.
 */
export type TextesDesDemarches = typeof fr;

/**
 * "Session" and "lesson" are kept apart as in French: a request concerns a session, an absence or
 * a report concerns one lesson in it.
 */
const en: TextesDesDemarches = {
  stepsPick: 'For which session?',
  stepsCta: 'Make a request',
  close: 'Close',
  actionsTitle: 'What would you like to do?',
  modalSubtitle: 'Choose what you would like to do.',
  aResume: 'Resume the session',
  aResumeDesc: "Choose your new time slots in your teacher's schedule.",
  aAbsenceOnly: 'Declare an absence',
  aAbsenceDesc:
    'A make-up lesson, a lesson added at the end of the session or an absence that is not made up, depending on the 24 h notice and the quota of the session.',
  aReport: 'Report a problem on a past lesson',
  aReportDesc: 'Teacher absent or late: from 15 min after the lesson starts until 24 h after it ends.',
  aSlot: 'Change my time slot',
  aSlotDesc: "You choose in the teacher's actual schedule.",
  aFrequency: 'Change my rhythm (lessons / week)',
  aFrequencyDesc: 'More or fewer lessons a week; new price at the renewal.',
  aPauseOrStop: 'Ask for a stop or a pause',
  aPauseStop: 'Pause (temporary) or stop (final)',
  aPauseStopDesc: '7 days’ notice in both cases.',
  unavailable: 'Unavailable',
  // The word goes before "manager", so binome gives "Reserved for the pair manager."
  whyNotResponsible: (mode) => `Reserved for the ${mode} manager.`,
  binome: 'pair',
  groupe: 'group',
  whyPaused: 'Session paused: ask to resume it first.',
  whyNoTeacher: 'No teacher assigned yet.',
  whyNoCourse: 'No upcoming lesson to declare.',
  chooseCourseTitle: 'Which lesson?',
  chooseCourseHint:
    'Choose the lesson concerned. It can be made up with 24 h notice and within the quota; otherwise the absence is recorded and counted.',
  moveSameWeek: 'Move (same week)',
  noUpcoming: 'No upcoming lesson.',
};

/**
 * The session is "جلسة" and the single lesson "حصة"; swapping them would change what a request is
 * about.
 */
const ar: TextesDesDemarches = {
  stepsPick: 'لأي جلسة؟',
  stepsCta: 'تقديم طلب',
  close: 'إغلاق',
  actionsTitle: 'ماذا تريد أن تفعل؟',
  modalSubtitle: 'اختر الإجراء الذي تريد القيام به.',
  aResume: 'استئناف الجلسة',
  aResumeDesc: 'اختر مواعيدك الجديدة من جدول أستاذك.',
  aAbsenceOnly: 'التصريح بغياب',
  aAbsenceDesc:
    'تعويض الحصة، أو إضافتها في نهاية الجلسة، أو غياب دون تعويض، حسب مهلة الإشعار (24 ساعة) والحد المسموح به في الجلسة.',
  aReport: 'الإبلاغ عن مشكلة في حصة سابقة',
  aReportDesc: 'غياب الأستاذ أو تأخره: ابتداءً من 15 دقيقة بعد بداية الحصة وحتى 24 ساعة بعد نهايتها.',
  aSlot: 'تغيير موعدي',
  aSlotDesc: 'تختار من الجدول الفعلي للأستاذ.',
  aFrequency: 'تعديل عدد الحصص في الأسبوع',
  aFrequencyDesc: 'حصص أكثر أو أقل في الأسبوع، مع سعر جديد عند التجديد.',
  aPauseOrStop: 'طلب إيقاف مؤقت أو إنهاء',
  aPauseStop: 'إيقاف مؤقت أو إنهاء نهائي',
  aPauseStopDesc: 'مهلة الإشعار 7 أيام في الحالتين.',
  unavailable: 'غير متاح',
  // The words below carry their own article, as the sentence adds none before the inserted mode.
  whyNotResponsible: (mode) => `محجوز لمسؤول ${mode}.`,
  binome: 'الثنائي',
  groupe: 'المجموعة',
  whyPaused: 'الجلسة متوقفة مؤقتًا: اطلب استئنافها أولًا.',
  whyNoTeacher: 'لم يُعيَّن أستاذ بعد.',
  whyNoCourse: 'لا توجد حصة قادمة للتصريح بالغياب عنها.',
  chooseCourseTitle: 'أي حصة؟',
  chooseCourseHint: 'اختر الحصة المعنية. يمكن تعويضها بإشعار قبل 24 ساعة وفي حدود المسموح به، وإلا سُجِّل الغياب واحتُسب.',
  moveSameWeek: 'تأجيل (الأسبوع نفسه)',
  noUpcoming: 'لا توجد حصص قادمة.',
};

/**
 * Addresses the reader formally throughout; the session is "сессия" and the single lesson "урок".
 */
const ru: TextesDesDemarches = {
  stepsPick: 'Для какой сессии?',
  stepsCta: 'Подать заявку',
  close: 'Закрыть',
  actionsTitle: 'Что вы хотите сделать?',
  modalSubtitle: 'Выберите нужное действие.',
  aResume: 'Возобновить сессию',
  aResumeDesc: 'Выберите новое время в расписании преподавателя.',
  aAbsenceOnly: 'Сообщить о пропуске',
  aAbsenceDesc:
    'Перенос урока, добавление в конце сессии или пропуск без отработки: зависит от срока предупреждения (24 ч) и квоты сессии.',
  aReport: 'Сообщить о проблеме на прошедшем уроке',
  aReportDesc: 'Преподаватель не пришёл или опоздал: с 15-й минуты урока и до 24 ч после его окончания.',
  aSlot: 'Изменить время занятий',
  aSlotDesc: 'Вы выбираете из реального расписания преподавателя.',
  aFrequency: 'Изменить число уроков в неделю',
  aFrequencyDesc: 'Больше или меньше уроков в неделю; новая цена при продлении.',
  aPauseOrStop: 'Запросить остановку или паузу',
  aPauseStop: 'Пауза (временная) или остановка (окончательная)',
  aPauseStopDesc: 'В обоих случаях нужно предупредить за 7 дней.',
  unavailable: 'Недоступно',
  // The two words below stand in the accusative that "за" asks for, as in "ответственного за
  // группу". They would be wrong as a label on their own.
  whyNotResponsible: (mode) => `Только для ответственного за ${mode}.`,
  binome: 'пару',
  groupe: 'группу',
  whyPaused: 'Сессия на паузе: сначала запросите возобновление.',
  whyNoTeacher: 'Преподаватель пока не назначен.',
  whyNoCourse: 'Нет предстоящих уроков, о пропуске которых можно сообщить.',
  chooseCourseTitle: 'Какой урок?',
  chooseCourseHint:
    'Выберите урок. Его можно отработать, если предупредить за 24 ч и не превысить квоту; иначе пропуск записывается и учитывается.',
  moveSameWeek: 'Перенести (та же неделя)',
  noUpcoming: 'Нет предстоящих уроков.',
};

/**
 * Addresses the reader informally, with "tú" forms; the session is "sesión" and the single lesson
 * "clase".
 */
const es: TextesDesDemarches = {
  stepsPick: '¿Para qué sesión?',
  stepsCta: 'Hacer una gestión',
  close: 'Cerrar',
  actionsTitle: '¿Qué deseas hacer?',
  modalSubtitle: 'Selecciona la acción que deseas realizar.',
  aResume: 'Reanudar la sesión',
  aResumeDesc: 'Elige tus nuevos horarios en la agenda de tu profesor.',
  aAbsenceOnly: 'Comunicar una ausencia',
  aAbsenceDesc:
    'Recuperación, clase añadida al final de la sesión o ausencia no recuperable, según el preaviso de 24 h y el cupo de la sesión.',
  aReport: 'Informar de un problema en una clase pasada',
  aReportDesc:
    'Profesor ausente o con retraso: desde 15 min después del inicio de la clase hasta 24 h después de su final.',
  aSlot: 'Cambiar mi horario',
  aSlotDesc: 'Eliges en la agenda real del profesor.',
  aFrequency: 'Modificar mi ritmo (clases / semana)',
  aFrequencyDesc: 'Más o menos clases por semana; nueva tarifa en la renovación.',
  aPauseOrStop: 'Solicitar una baja o una pausa',
  aPauseStop: 'Pausa (temporal) o baja (definitiva)',
  aPauseStopDesc: 'Preaviso de 7 días en ambos casos.',
  unavailable: 'No disponible',
  whyNotResponsible: (mode) => `Reservado al responsable del ${mode}.`,
  binome: 'pareja',
  groupe: 'grupo',
  whyPaused: 'Sesión en pausa: solicita primero la reanudación.',
  whyNoTeacher: 'Todavía no hay profesor asignado.',
  whyNoCourse: 'No hay ninguna clase próxima que comunicar.',
  chooseCourseTitle: '¿Qué clase?',
  chooseCourseHint:
    'Elige la clase en cuestión. Se puede recuperar con 24 h de preaviso y dentro del cupo; si no, la ausencia queda registrada y cuenta.',
  moveSameWeek: 'Cambiar de día (misma semana)',
  noUpcoming: 'No hay clases próximas.',
};

/**
 * Keyed by Langue, so a language added to that type does not compile until it has its texts here.
 * The banner reads it directly with the app's language.
 */
export const textesAccueilEleve: Record<Langue, TextesDesDemarches> = { fr, en, ar, ru, es };

/** The dates of these dialogs: English ones have the British order and 24 hours. */
const STEPS_LOCALES: Record<Langue, string> = { fr: 'fr-FR', en: 'en-GB', ar: 'ar-EG', ru: 'ru-RU', es: 'es-ES' };
/**
 * Gives a function that takes an ISO date and a language. The locale is picked at each call and
 * not when the formatter is made, so one formatter serves all languages.
 */
const stepsFormat = (options: Intl.DateTimeFormatOptions) =>
  dateFormat(options, (lang) => textPicker(STEPS_LOCALES, lang));

/**
 * The constant assertion keeps "2-digit" a literal type; widened to string, it would not fit the
 * options of Intl.
 */
const HEURE = { hour: '2-digit', minute: '2-digit' } as const;
/**
 * Has no year, so dates a year apart can look alike but for the weekday.
 */
const JOUR = { weekday: 'long', day: 'numeric', month: 'long' } as const;
/**
 * The day and the time have separate formatters because a slot names the day once and the time
 * twice.
 */
const jour = stepsFormat(JOUR);
const heure = stepsFormat(HEURE);

/** "jeudi 18 décembre à 17:30", on the device's clock. */
export const formatCourseStart = stepsFormat({ ...JOUR, ...HEURE });

/** "jeudi 18 décembre · 17:30 – 18:30", on the device's clock. */
export function formatCourseSlot(start: string, durationMin: number, lang: string): string {
  // Minutes become milliseconds: a start at 16:30Z with 60 minutes adds 3,600,000 and gives
  // 17:30Z. The end goes back to an ISO string because the formatter takes the same form as for
  // the start. A start that cannot be parsed makes toISOString throw a RangeError.
  const fin = new Date(Date.parse(start) + durationMin * 60_000).toISOString();
  // The day is that of the start alone: a lesson from 23:30 that lasts an hour ends at 00:30
  // without the next day being named.
  return `${jour(start, lang)} · ${heure(start, lang)} – ${heure(fin, lang)}`;
}
