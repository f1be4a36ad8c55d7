import type { ReactNode } from 'react';
import type { Course } from '../../core/lessons/course';
import type { TextesAppli } from '../../l10n/shell/textes-fr';
import { Noms } from '../../ui/isolated';

/** Who else is in a lesson: its students for the teacher, the teacher for everybody else; null when nobody is known. */
export function autresPersonnes(cours: Course, professeur: boolean, t: Pick<TextesAppli, 'avec'>): ReactNode {
  const eleves = cours.allStudentNames.length > 0 ? cours.allStudentNames : [cours.studentName];
  const noms = (professeur ? eleves : [cours.teacherName && t.avec(cours.teacherName)]).filter(Boolean);
  return noms.length > 0 ? <Noms noms={noms} /> : null;
}
