import type { Course } from '../../core/lessons/course';
import type { TextesAppli } from '../../l10n/shell/textes-fr';

/** Who else is in a lesson: its students for the teacher, the teacher for everybody else. Empty when nobody is known. */
export function autresPersonnes(cours: Course, professeur: boolean, t: Pick<TextesAppli, 'avec'>): string {
  if (professeur) return cours.allStudentNames.join(', ') || cours.studentName;
  return cours.teacherName && t.avec(cours.teacherName);
}
