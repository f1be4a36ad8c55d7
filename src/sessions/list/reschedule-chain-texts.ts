/*
 * Holds the words for a lesson's moves in five languages, along with the locale in which each
 * language writes the dates. RescheduleChainView picks one table and uses it to label each date
 * and to name the reason for a move. The French table sets the shape for the rest, and its reasons
 * are checked against RescheduleReason, so a new reason must be worded in every language before
 * the code compiles.
 */
import type { RescheduleReason } from '../../core/lessons/course';
import { ordinalFr } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

const fr = {
  initial: 'Date initiale',
  // Here n is the place in the chain, with the initial date at 0. The last date is labelled
  // current instead, so a chain of four dates uses only 1 and 2.
  change: (n: number) => `${ordinalFr(n)} changement`,
  current: 'Date actuelle',
  rescheduled: 'Cours reprogrammé',
  endOfSession: 'reporté en fin de session',
  reasons: {
    absence_teacher: 'Absence du professeur',
    absence_student: "Absence de l'élève (rattrapage)",
    absence_classmate: "Absence d'un autre élève",
    platform_issue: 'Problème technique',
    bureau_error: 'Correction du bureau',
    exceptional: 'Report exceptionnel',
    moved: 'Cours déplacé',
  } satisfies Record<RescheduleReason, string>,
};
/**
 * Since satisfies checks the reasons without changing their type, each remains a plain string that
 * a translation can replace.
 */
type Textes = typeof fr;

const en: Textes = {
  initial: 'Initial date',
  change: (n) => `Change ${n}`,
  current: 'Current date',
  rescheduled: 'Lesson rescheduled',
  endOfSession: 'moved to end of session',
  reasons: {
    absence_teacher: 'Teacher absence',
    absence_student: 'Student absence (make-up)',
    absence_classmate: 'Absence of another student',
    platform_issue: 'Technical issue',
    bureau_error: 'Office correction',
    exceptional: 'Exceptional move',
    moved: 'Lesson moved',
  },
};

const ar: Textes = {
  initial: 'التاريخ الأصلي',
  change: (n) => `التغيير ${n}`,
  current: 'التاريخ الحالي',
  rescheduled: 'أُعيدت برمجة الحصة',
  endOfSession: 'مؤجَّلة إلى نهاية الجلسة',
  reasons: {
    absence_teacher: 'غياب المعلّم',
    absence_student: 'غياب الطالب (تعويض)',
    absence_classmate: 'غياب طالب آخر',
    platform_issue: 'مشكلة تقنية',
    bureau_error: 'تصحيح من المكتب',
    exceptional: 'تأجيل استثنائي',
    moved: 'حصة منقولة',
  },
};

const ru: Textes = {
  initial: 'Первоначальная дата',
  change: (n) => `Изменение ${n}`,
  current: 'Текущая дата',
  rescheduled: 'Урок перенесён',
  endOfSession: 'перенесён в конец сессии',
  reasons: {
    absence_teacher: 'Отсутствие преподавателя',
    absence_student: 'Отсутствие ученика (отработка)',
    absence_classmate: 'Отсутствие другого ученика',
    platform_issue: 'Техническая проблема',
    bureau_error: 'Исправление офиса',
    exceptional: 'Исключительный перенос',
    moved: 'Урок перемещён',
  },
};

const es: Textes = {
  initial: 'Fecha inicial',
  // The ordinal is written with a sign, so one pattern serves every n: 1 gives "1.º cambio", 2
  // gives "2.º cambio".
  change: (n) => `${n}.º cambio`,
  current: 'Fecha actual',
  rescheduled: 'Clase reprogramada',
  endOfSession: 'aplazada al final de la sesión',
  reasons: {
    absence_teacher: 'Ausencia del profesor',
    absence_student: 'Ausencia del alumno (recuperación)',
    absence_classmate: 'Ausencia de otro alumno',
    platform_issue: 'Problema técnico',
    bureau_error: 'Corrección de la secretaría',
    exceptional: 'Aplazamiento excepcional',
    moved: 'Clase cambiada de fecha',
  },
};

export const RESCHEDULE_CHAIN_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };

/**
 * Full locales, because the region changes the result: en-GB puts the day before the month, and
 * ar-EG writes Arabic-Indic digits by default.
 */
export const CHAIN_DATE_LOCALES: Record<Langue, string> = {
  fr: 'fr-FR',
  en: 'en-GB',
  ar: 'ar-EG',
  ru: 'ru-RU',
  es: 'es-ES',
};
