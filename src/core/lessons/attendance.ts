import type { Course, LessonStatus } from './course';
import { rescheduleReasonOf } from './moved-lessons';

type Raison = Parameters<typeof rescheduleReasonOf>[0];

/** Such a lesson is nobody's absence. */
export const manqueParLeProf = (cours: Raison) => rescheduleReasonOf(cours) === 'absence_teacher';

/** Such a lesson fell out, or was moved, because another student was away. */
export const manqueParUnAutre = (cours: Raison) => rescheduleReasonOf(cours) === 'absence_classmate';

const ABSENCES: readonly LessonStatus[] = ['absent_justified', 'absent_unjustified'];

/** Whether it was held, or the student missed it. */
export const compteEnAssiduite = (cours: Raison & Pick<Course, 'status'>) =>
  cours.status === 'done' || (ABSENCES.includes(cours.status) && !manqueParLeProf(cours) && !manqueParUnAutre(cours));

/** An announced absence for which there is no make-up: nobody comes. A teacher who has waited for nobody names no one. */
export const annonceeManquee = ({ status, absenceKind }: Pick<Course, 'status' | 'absenceKind'>) =>
  status === 'absent_unjustified' && (absenceKind === 'student' || absenceKind === 'classmate');

type Vecue = Pick<Course, 'id' | 'status' | 'absenceKind' | 'studentId' | 'isCompensatoryFor' | 'rescheduleReason'>;

/**
 * The lessons as one student had them. The own attendance says more than the status of a lesson with others: where an absence
 * was announced, who isn't noted as absent didn't miss it. Nothing is noted of a main student who learned there alone then.
 */
export function selonPresences<C extends Vecue>(
  cours: readonly C[],
  presences: ReadonlyMap<string, string>,
  eleve: string,
): C[] {
  return cours.map((c) => {
    const presence = presences.get(c.id);
    const attended = presence ? presence === 'present' : c.studentId === eleve;
    const parUnAutre = (id: string) => (presences.get(id) ?? (c.studentId !== eleve && 'present')) === 'present';

    const vecu = { ...c, attended };
    if (c.rescheduleReason === 'absence_student' && parUnAutre(c.isCompensatoryFor ?? '')) {
      vecu.rescheduleReason = 'absence_classmate';
    }
    if (c.status === 'done' && presence && !attended) return { ...vecu, status: presence, absenceKind: 'alone' };
    const annoncee = presence !== undefined || c.absenceKind === 'student';
    if (!ABSENCES.includes(c.status) || manqueParLeProf(c) || !annoncee || !parUnAutre(c.id)) return vecu;
    return {
      ...vecu,
      status: c.status === 'absent_justified' ? ('reported' satisfies LessonStatus) : c.status,
      absenceKind: 'classmate',
    };
  });
}

/** How many lessons were held by now, how many were missed, and the part of those held: null without any. */
export function assiduiteDe(
  cours: readonly Pick<Course, 'status' | 'date' | 'absenceKind' | 'note' | 'awaitsAnswer'>[],
  maintenant: number,
): { faits: number; absences: number; pourcent: number | null } {
  // One to come may be moved already, and one that was announced is no absence while the office hasn't decided.
  const tenus = cours.filter((c) => compteEnAssiduite(c) && !c.awaitsAnswer && Date.parse(c.date) <= maintenant);
  const faits = tenus.filter(({ status }) => status === 'done').length;
  const pourcent = tenus.length > 0 ? Math.round((100 * faits) / tenus.length) : null;
  return { faits, absences: tenus.length - faits, pourcent };
}
