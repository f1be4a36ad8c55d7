import type { RescheduleReason } from '../core/lessons/course';
import { textPicker, type LangueDonnees } from './langue';

const RESCHEDULE_REASON_LABELS: Record<RescheduleReason, Record<LangueDonnees, string> & { es?: string }> = {
  absence_teacher: {
    fr: 'Professeur absent',
    en: 'Teacher absent',
    ar: 'غياب المعلّم',
    ru: 'Отсутствие преподавателя',
  },
  absence_student: {
    fr: "Absence de l'élève (rattrapage)",
    en: 'Student absence (make-up)',
    ar: 'غياب الطالب (تعويض)',
    ru: 'Отсутствие ученика (отработка)',
  },
  absence_classmate: {
    fr: "Pas de cours : absence d'un autre élève",
    en: 'No lesson: absence of another student',
    ar: 'لا حصة: غياب طالب آخر',
    ru: 'Урока нет: отсутствие другого ученика',
    es: 'Sin clase: ausencia de otro alumno',
  },
  platform_issue: {
    fr: 'Problème technique',
    en: 'Technical issue',
    ar: 'مشكلة تقنية',
    ru: 'Техническая проблема',
  },
  bureau_error: {
    fr: 'Erreur du bureau',
    en: 'Office correction',
    ar: 'تصحيح من المكتب',
    ru: 'Исправление офиса',
  },
  exceptional: {
    fr: 'Modification exceptionnelle du bureau',
    en: 'Exceptional change by the office',
    ar: 'تعديل استثنائي من طرف الإدارة',
    ru: 'Исключительное изменение администрацией',
  },
  moved: {
    fr: 'Cours déplacé',
    en: 'Course moved',
    ar: 'تم نقل الحصة',
    ru: 'Занятие перенесено',
  },
};

/** Why a lesson was moved; "" without a reason. */
export function rescheduleReasonLabel(reason: RescheduleReason | null | undefined, lang: string): string {
  return reason ? textPicker(RESCHEDULE_REASON_LABELS[reason], lang) : '';
}
