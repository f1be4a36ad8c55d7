/*
 * Turns the code of a reschedule reason into a short label for the reader. The reason picks a row
 * of the table, and langueConnue narrows the free string lang to one of the five languages that
 * pick the text in it.
 */
import type { RescheduleReason } from '../core/lessons/course';
import { langueConnue, type FiveLangLabel } from './langue';

/**
 * The Record type ties the table to RescheduleReason: a new reason doesn't compile until it has a
 * row, nor a row until it has all five languages.
 */
const RESCHEDULE_REASON_LABELS: Record<RescheduleReason, FiveLangLabel> = {
  absence_teacher: {
    fr: 'Professeur absent',
    en: 'Teacher absent',
    ar: 'غياب المعلّم',
    ru: 'Отсутствие преподавателя',
    es: 'Profesor ausente',
  },
  absence_student: {
    fr: "Absence de l'élève (rattrapage)",
    en: 'Student absence (make-up)',
    ar: 'غياب الطالب (تعويض)',
    ru: 'Отсутствие ученика (отработка)',
    es: 'Ausencia del alumno (recuperación)',
  },
  absence_classmate: {
    fr: "Pas de cours\u00a0: absence d'un autre élève",
    en: 'No lesson: absence of another student',
    ar: 'لا حصة: غياب طالب آخر',
    ru: 'Нет урока: другой ученик отсутствует',
    es: 'Sin clase: ausencia de otro alumno',
  },
  platform_issue: {
    fr: 'Problème technique',
    en: 'Technical issue',
    ar: 'مشكلة تقنية',
    ru: 'Техническая проблема',
    es: 'Problema técnico',
  },
  bureau_error: {
    fr: 'Erreur du bureau',
    en: 'Office correction',
    ar: 'تصحيح من المكتب',
    ru: 'Исправление офиса',
    es: 'Corrección de la secretaría',
  },
  exceptional: {
    fr: 'Modification exceptionnelle du bureau',
    en: 'Exceptional change by the office',
    ar: 'تعديل استثنائي من طرف الإدارة',
    ru: 'Исключительное изменение администрацией',
    es: 'Cambio excepcional de la secretaría',
  },
  moved: {
    fr: 'Cours déplacé',
    en: 'Course moved',
    ar: 'تم نقل الحصة',
    ru: 'Занятие перенесено',
    es: 'Clase cambiada de fecha',
  },
};

/** Why a lesson was moved; "" without a reason. */
export function rescheduleReasonLabel(reason: RescheduleReason | null | undefined, lang: string): string {
  // Both null and undefined stop here, before the lookup. With 'moved' and a language resolved to
  // 'es' the result is 'Clase cambiada de fecha'.
  return reason ? RESCHEDULE_REASON_LABELS[reason][langueConnue(lang)] : '';
}
