import type { Given, Row } from '../client/database';
import type { SessionStatus } from '../sessions/session-states';
import type { Liberation } from '../sessions/slot-release';
import { deplacements } from './moved-lessons';

export type LessonStatus = Row<'courses'>['status'];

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
  status: LessonStatus;
  note: string | null;
  subject: string;
  sessionStatus: SessionStatus | '';
  sessionPaymentStatus: NonNullable<Row<'sessions'>['payment_status']> | '';
  sessionStartDate: string | null;
  /** The main student of the session, or, in a teacher's lists, of that time. */
  studentId: string;
  studentName: string;
  studentGender: string;
  /** All members, the main student first. */
  allStudentIds: string[];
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
  status: LessonStatus;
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
export interface CourseLink extends Omit<Given<'rpc_course_links'>, 'parent_status'> {
  parent_status: LessonStatus | null;
}

/** Lessons with all that belongs to them. */
export interface CourseBundle {
  courses: CourseRow[];
  sessions: {
    id: string;
    subject: string | null;
    student_id: string | null;
    teacher_id: string | null;
    status: SessionStatus | null;
    payment_status: Row<'sessions'>['payment_status'];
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

// --- From rows to lessons

export function mapCourses(rows: readonly CourseRow[], bundle: Omit<CourseBundle, 'courses'>): Course[] {
  const sessions = new Map(bundle.sessions.map((session) => [session.id, session]));
  const profils = new Map(bundle.profiles.map((profil) => [profil.id, profil]));
  const nomDe = (id: string | null | undefined) => {
    const profil = profils.get(id ?? '');
    return `${profil?.first_name || '?'} ${profil?.last_name || ''}`.trim();
  };

  const deplacementDe = deplacements(bundle);

  const membres = new Map<string, string[]>();
  for (const { session_id, student_id } of bundle.sessionStudents) {
    membres.set(session_id, [...(membres.get(session_id) ?? []), student_id]);
  }

  const presents = new Map(bundle.earlierStudents?.map((lecon) => [lecon.course_id, lecon.student_ids]));

  return rows.map((row) => {
    const session = sessions.get(row.session_id ?? '');
    const liberation = bundle.liberations?.get(row.session_id ?? '');
    const teacherId = row.teacher_id ?? session?.teacher_id ?? '';
    const anciens = presents.get(row.id);
    const eleve = anciens?.[0] ?? session?.student_id;
    const eleves = [...new Set(anciens ?? [eleve, ...(membres.get(row.session_id ?? '') ?? [])])].filter(
      (id) => typeof id === 'string',
    );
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
      allStudentIds: eleves,
      allStudentNames: eleves.map(nomDe),
      teacherId,
      teacherName: nomDe(teacherId),
      teacherGender: profils.get(teacherId)?.gender ?? '',
      byColleague: Boolean(row.teacher_id),
      ...deplacementDe(row),
      originalDate: row.original_date || null,
      originalDuration: row.original_duration || null,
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
