import type { Course, CourseBundle, CourseLink, CourseRow, LessonStatus, RescheduleReason } from './course';

const NOTE_REASON_PREFIXES: readonly (readonly [string, RescheduleReason])[] = [
  ['[Professeur absent]', 'absence_teacher'],
  ['[Erreur du bureau]', 'bureau_error'],
  ['[Report exceptionnel]', 'exceptional'],
];

/** Why a lesson wasn't held at its time. Where nothing says who was missing, it was the student. */
export function rescheduleReasonOf(row: {
  note?: string | null;
  status?: LessonStatus | null;
  absence_kind?: string | null;
  absenceKind?: string | null;
}): RescheduleReason {
  const note = row.note?.trimStart() ?? '';
  const annoncee = NOTE_REASON_PREFIXES.find(([debut]) => note.startsWith(debut));
  if (annoncee) return annoncee[1];
  const absent = row.absence_kind ?? row.absenceKind ?? (/absence professeur/i.test(note) ? 'teacher' : null);
  if (absent === 'classmate') return 'absence_classmate';
  switch (row.status) {
    case 'platform_issue':
      return 'platform_issue';
    case 'absent_justified':
      return absent === 'teacher' ? 'absence_teacher' : 'absence_student';
    case 'absent_unjustified':
      return 'absence_student';
    case 'reported':
      return absent === 'teacher' ? 'absence_teacher' : 'exceptional';
    default:
      return 'moved';
  }
}

/** A lesson with one of these statuses may have been replaced by another. */
const COMPENSABLES: readonly LessonStatus[] = ['absent_justified', 'platform_issue', 'reported', 'cancelled'];

/** The links as the backend would tell them: a moved lesson carries the start of the one that it replaces. */
function liensParDate(courses: CourseBundle['sessionCourses']): CourseLink[] {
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

const NOTE_FIN_DE_SESSION = /^\s*Report en fin de session|ajout[ée]e?s? (automatiquement )?en fin de session/i;

type Deplacement = Pick<
  Course,
  | 'rescheduledToDate'
  | 'rescheduledFromDate'
  | 'rescheduledMode'
  | 'rescheduleKind'
  | 'isCompensatoryFor'
  | 'rescheduleReason'
>;

/** Where each lesson went, where it came from and why: by the links between lessons and the accepted make-up requests. */
export function deplacements(
  bundle: Pick<CourseBundle, 'links' | 'sessionCourses' | 'origCourses' | 'rattrapages'>,
): (row: Pick<CourseRow, 'id' | 'note'>) => Deplacement {
  const liens = bundle.links ?? liensParDate(bundle.sessionCourses);
  const lienVers = new Map(liens.map((lien) => [lien.parent_id, lien]));
  const lienDepuis = new Map(liens.map((lien) => [lien.child_id, lien]));

  const dateDe = new Map(bundle.origCourses.map((cours) => [cours.id, cours.course_date]));
  const demandes = bundle.rattrapages.map((demande) => {
    // One that was added for another moved itself: the links tell where it comes from.
    const lui = demande.original_course_id === demande.new_course_id;
    const depuis = lui ? null : dateDe.get(demande.original_course_id ?? '');
    return { ...demande, mode: demande.mode || 'reschedule', lui, depuis };
  });
  const demandePour = new Map(demandes.filter(({ lui }) => !lui).map((d) => [d.original_course_id, d]));
  const demandeDe = new Map(demandes.filter(({ lui, depuis }) => lui || depuis).map((d) => [d.new_course_id, d]));

  return (row) => {
    const lien = lienDepuis.get(row.id);
    const produitPar = demandeDe.get(row.id);
    const demande = demandePour.get(row.id);
    const rescheduledFromDate = produitPar?.depuis ?? lien?.parent_date ?? null;
    const enFinDeSession = produitPar?.mode === 'end_of_session' || NOTE_FIN_DE_SESSION.test(row.note ?? '');
    return {
      rescheduledToDate: lienVers.get(row.id)?.child_date ?? demande?.requested_date ?? null,
      rescheduledFromDate,
      rescheduledMode: demande?.mode ?? produitPar?.mode ?? null,
      rescheduleKind: rescheduledFromDate ? (enFinDeSession ? 'end_of_session' : 'week') : null,
      isCompensatoryFor: lien?.parent_id ?? null,
      rescheduleReason: lien
        ? rescheduleReasonOf({
            status: lien.parent_status,
            note: lien.parent_note,
            absence_kind: lien.parent_absence_kind,
          })
        : null,
    };
  };
}

/** The lessons that count towards a session: a moved one counts where it went. */
export function coursEffectifs<C extends Pick<Course, 'status' | 'rescheduledToDate' | 'cancelledCounted'>>(
  cours: readonly C[],
): C[] {
  return cours.filter((c) => (c.status !== 'cancelled' || c.cancelledCounted) && !c.rescheduledToDate);
}
