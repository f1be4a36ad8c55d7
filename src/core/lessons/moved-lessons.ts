import type { CourseBundle, CourseLink, RescheduleReason } from './course';

const NOTE_REASON_PREFIXES: readonly (readonly [string, RescheduleReason])[] = [
  ['[Professeur absent]', 'absence_teacher'],
  ['[Erreur du bureau]', 'bureau_error'],
  ['[Report exceptionnel]', 'exceptional'],
];

export function rescheduleReasonOf(row: {
  note?: string | null;
  status?: string | null;
  absence_kind?: string | null;
  absenceKind?: string | null;
}): RescheduleReason {
  const note = row.note?.trimStart() ?? '';
  const annoncee = NOTE_REASON_PREFIXES.find(([debut]) => note.startsWith(debut));
  if (annoncee) return annoncee[1];
  const absent = row.absence_kind ?? row.absenceKind;
  if (absent === 'classmate') return 'absence_classmate';
  switch (row.status) {
    case 'platform_issue':
      return 'platform_issue';
    case 'absent_justified':
      return absent === 'student' || absent === 'alone' ? 'absence_student' : 'absence_teacher';
    case 'absent_unjustified':
      return 'absence_student';
    case 'reported':
      return absent === 'teacher' || (!absent && /absence professeur/i.test(note)) ? 'absence_teacher' : 'exceptional';
    default:
      return 'moved';
  }
}

/** A lesson with one of these statuses may have been replaced by another. */
const COMPENSABLES = ['absent_justified', 'platform_issue', 'reported', 'cancelled'];

/** The links as the backend would tell them: a moved lesson carries the start of the one that it replaces. */
export function liensParDate(courses: CourseBundle['sessionCourses']): CourseLink[] {
  const cle = (session: string | null, date: string) => `${session}|${date}`;
  const parDate = new Map(courses.map((cours) => [cle(cours.session_id, cours.course_date), cours]));
  return courses.flatMap((cours) => {
    if (!cours.original_date || cours.original_date === cours.course_date) return [];
    const remplace = parDate.get(cle(cours.session_id, cours.original_date));
    if (!remplace || remplace.id === cours.id || !COMPENSABLES.includes(remplace.status)) return [];
    return {
      child_id: cours.id,
      child_date: cours.course_date,
      parent_id: remplace.id,
      parent_date: remplace.course_date,
      parent_status: remplace.status,
      parent_note: remplace.note,
      parent_absence_kind: remplace.absence_kind ?? null,
    };
  });
}

export const NOTE_FIN_DE_SESSION = /^\s*Report en fin de session|ajout[ée]e?s? (automatiquement )?en fin de session/i;
