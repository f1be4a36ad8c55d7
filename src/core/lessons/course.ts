import type { Given } from '../client/database';
import type { Liberation } from '../sessions/slot-release';
import { jourParis } from '../time/paris';
import { trueNow } from '../time/true-time';

export type RescheduleReason =
  | 'absence_teacher'
  | 'absence_student'
  | 'absence_classmate'
  | 'platform_issue'
  | 'bureau_error'
  | 'exceptional'
  | 'moved';

/** One lesson with its session, people and moves. */
export interface Course {
  id: string;
  sessionId: string;
  /** Start of the lesson, an ISO instant. */
  date: string;
  durationMin: number | null;
  status: string;
  note: string | null;
  subject: string;
  sessionStatus: string;
  sessionPaymentStatus: string;
  sessionStartDate: string | null;
  /** The main student of the session, or, in a teacher's lists, of that time. */
  studentId: string;
  studentName: string;
  studentGender: string;
  /** All members, the main student first. */
  allStudentNames: string[];
  teacherId: string;
  teacherName: string;
  teacherGender: string;
  /** The lesson names its teacher: a colleague who stood in, or who had the session then. */
  byColleague: boolean;
  /** Where this lesson went, and where it came from. */
  rescheduledToDate: string | null;
  rescheduledFromDate: string | null;
  /** Mode of an accepted make-up request that touches this lesson. */
  rescheduledMode: string | null;
  rescheduleKind: 'week' | 'end_of_session' | null;
  originalDate: string | null;
  originalDuration: number | null;
  isCompensatoryFor: string | null;
  /** Why the lesson that this one replaces did not take place. */
  rescheduleReason: RescheduleReason | null;
  validationUnlockedUntil: string | null;
  unlockRequestedAt: string | null;
  validatedAt: string | null;
  cancelledCounted: boolean;
  /**
   * Who was away, `teacher` or `student`. As one student had a lesson with others also `alone`, when the others had it, and
   * `classmate`, when it wasn't this student.
   */
  absenceKind: string | null;
  /** Whether the student was there, if it was held. Only a student's own lessons say so. */
  attended?: boolean;
  /** Somebody asked to have it at another time, and the office has yet to answer. Only a student's own lessons say so. */
  awaitsAnswer?: boolean;
  suspendedAt: string | null;
  cancelledForPauseId: string | null;
  slotFreesOn: string | null;
  slotFreesReason: Liberation['raison'] | null;
}

export interface CourseRow {
  id: string;
  session_id: string | null;
  /** Who gives it in place of the session's teacher. */
  teacher_id?: string | null;
  course_date: string;
  duration_min: number | null;
  status: string;
  note: string | null;
  original_date?: string | null;
  original_duration?: number | null;
  validation_unlocked_until?: string | null;
  unlock_requested_at?: string | null;
  validated_at?: string | null;
  cancelled_counted?: boolean | null;
  absence_kind?: string | null;
  suspended_at?: string | null;
  cancelled_for_pause_id?: string | null;
}

/** Which lesson (child) replaces which (parent). */
export type CourseLink = Given<'rpc_course_links'>;

/** Lessons with all that belongs to them. */
export interface CourseBundle {
  courses: CourseRow[];
  sessions: {
    id: string;
    subject: string | null;
    student_id: string | null;
    teacher_id: string | null;
    status: string | null;
    payment_status: string | null;
    start_date: string | null;
  }[];
  profiles: { id: string; first_name: string | null; last_name: string | null; gender: string | null }[];
  /** Null when the backend could not say; then all lessons of the sessions tell. */
  links: CourseLink[] | null;
  sessionCourses: Pick<
    CourseRow,
    'id' | 'session_id' | 'course_date' | 'original_date' | 'status' | 'note' | 'absence_kind'
  >[];
  /** Accepted make-up requests. */
  rattrapages: {
    original_course_id: string | null;
    new_course_id: string | null;
    requested_date: string | null;
    mode: string | null;
  }[];
  /** The lessons that the make-ups replace. */
  origCourses: { id: string; course_date: string }[];
  sessionStudents: { session_id: string; student_id: string }[];
  /** Who was at a lesson of which the session's main student of today has no part. */
  earlierStudents?: { course_id: string; student_ids: string[] }[];
  liberations?: ReadonlyMap<string, Liberation>;
}

// --- Validation by the teacher

export const VALIDATION_GRACE_HOURS = 6;

const estPlusTard = (date: string | null | undefined, maintenant: number) =>
  Boolean(date) && Date.parse(date!) > maintenant;

/** A lesson can be confirmed until six hours after its end, or for as long as the office has reopened it. */
export function validationWindowExpired(
  courseDate: string,
  unlockedUntil: string | null | undefined,
  durationMin: number | null | undefined,
  maintenant = trueNow(),
): boolean {
  const limite = Date.parse(courseDate) + (durationMin || 60) * 60_000 + VALIDATION_GRACE_HOURS * 3_600_000;
  return maintenant > limite && !estPlusTard(unlockedUntil, maintenant); // an unreadable date never expires
}

/** "2025-03": the Paris month of an instant. */
export function parisMonthKey(date: string | number | Date): string {
  return jourParis(new Date(date)).slice(0, 7);
}

export function isCurrentParisMonthOrUnlocked(
  date: string,
  unlockedUntil: string | null | undefined,
  maintenant = trueNow(),
): boolean {
  return parisMonthKey(date) === parisMonthKey(maintenant) || estPlusTard(unlockedUntil, maintenant);
}

// --- Attendance

type Raison = Parameters<typeof rescheduleReasonOf>[0];

/** Such a lesson is nobody's absence. Where nothing says who was missing, it was the student. */
export function manqueParLeProf(cours: Raison): boolean {
  const selonLaNote = /absence professeur/i.test(cours.note ?? '') ? 'teacher' : 'student';
  const absence_kind = cours.absence_kind ?? cours.absenceKind ?? selonLaNote;
  return rescheduleReasonOf({ ...cours, absence_kind }) === 'absence_teacher';
}

/** Such a lesson fell out, or was moved, because another student was away. */
export const manqueParUnAutre = (cours: Raison) => rescheduleReasonOf(cours) === 'absence_classmate';

const ABSENCES = ['absent_justified', 'absent_unjustified'];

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
    return { ...vecu, status: c.status === 'absent_justified' ? 'reported' : c.status, absenceKind: 'classmate' };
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

// --- Moved lessons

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

// --- From rows to lessons

export function mapCourses(rows: readonly CourseRow[], bundle: Omit<CourseBundle, 'courses'>): Course[] {
  const sessions = new Map(bundle.sessions.map((session) => [session.id, session]));
  const profils = new Map(bundle.profiles.map((profil) => [profil.id, profil]));
  const nomDe = (id: string | null | undefined) => {
    const profil = profils.get(id ?? '');
    return `${profil?.first_name || '?'} ${profil?.last_name || ''}`.trim();
  };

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

  const membres = new Map<string, string[]>();
  for (const { session_id, student_id } of bundle.sessionStudents) {
    membres.set(session_id, [...(membres.get(session_id) ?? []), student_id]);
  }

  const presents = new Map(bundle.earlierStudents?.map((lecon) => [lecon.course_id, lecon.student_ids]));

  return rows.map((row) => {
    const session = sessions.get(row.session_id ?? '');
    const lien = lienDepuis.get(row.id);
    const produitPar = demandeDe.get(row.id);
    const demande = demandePour.get(row.id);
    const rescheduledFromDate = produitPar?.depuis ?? lien?.parent_date ?? null;
    const enFinDeSession = produitPar?.mode === 'end_of_session' || NOTE_FIN_DE_SESSION.test(row.note ?? '');
    const liberation = bundle.liberations?.get(row.session_id ?? '');
    const teacherId = row.teacher_id ?? session?.teacher_id ?? '';
    const anciens = presents.get(row.id);
    const eleve = anciens?.[0] ?? session?.student_id;
    const eleves = new Set(anciens ?? [eleve, ...(membres.get(row.session_id ?? '') ?? [])]);
    eleves.delete(null);
    eleves.delete(undefined);
    return {
      id: row.id,
      sessionId: row.session_id ?? '',
      date: row.course_date,
      durationMin: row.duration_min,
      status: row.status,
      note: row.note,
      subject: session?.subject ?? '',
      sessionStatus: session?.status ?? '',
      sessionPaymentStatus: session?.payment_status ?? '',
      sessionStartDate: session?.start_date ?? null,
      studentId: eleve ?? '',
      studentName: nomDe(eleve),
      studentGender: profils.get(eleve ?? '')?.gender ?? '',
      allStudentNames: [...eleves].map(nomDe),
      teacherId,
      teacherName: nomDe(teacherId),
      teacherGender: profils.get(teacherId)?.gender ?? '',
      byColleague: Boolean(row.teacher_id),
      rescheduledToDate: lienVers.get(row.id)?.child_date ?? demande?.requested_date ?? null,
      rescheduledFromDate,
      rescheduledMode: demande?.mode ?? produitPar?.mode ?? null,
      rescheduleKind: rescheduledFromDate ? (enFinDeSession ? 'end_of_session' : 'week') : null,
      originalDate: row.original_date || null,
      originalDuration: row.original_duration || null,
      isCompensatoryFor: lien?.parent_id ?? null,
      rescheduleReason: lien
        ? rescheduleReasonOf({
            status: lien.parent_status,
            note: lien.parent_note,
            absence_kind: lien.parent_absence_kind,
          })
        : null,
      validationUnlockedUntil: row.validation_unlocked_until ?? null,
      unlockRequestedAt: row.unlock_requested_at ?? null,
      validatedAt: row.validated_at ?? null,
      cancelledCounted: row.cancelled_counted === true,
      absenceKind: row.absence_kind ?? null,
      suspendedAt: row.suspended_at ?? null,
      cancelledForPauseId: row.cancelled_for_pause_id ?? null,
      slotFreesOn: liberation?.date ?? null,
      slotFreesReason: liberation?.raison ?? null,
    };
  });
}
