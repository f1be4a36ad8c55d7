export type RescheduleReason =
  | 'absence_teacher'
  | 'absence_student'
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
  studentId: string;
  studentName: string;
  studentGender: string;
  allStudentNames: string[];
  teacherId: string;
  teacherName: string;
  teacherGender: string;
  /** Where this lesson went, and where it came from. */
  rescheduledToDate: string | null;
  rescheduledFromDate: string | null;
  /** Mode of an accepted make-up request that touches this lesson. */
  rescheduledMode: string | null;
  rescheduleKind: 'week' | 'end_of_session' | null;
  originalDate: string | null;
  originalDuration: number | null;
  isCompensatoryFor: string | null;
  rescheduleReason: RescheduleReason | null;
  validationUnlockedUntil: string | null;
  unlockRequestedAt: string | null;
  validatedAt: string | null;
  cancelledCounted: boolean;
  absenceKind: string | null;
  suspendedAt: string | null;
  cancelledForPauseId: string | null;
  /** When the session's weekly slot becomes free, and why. */
  slotFreesOn: string | null;
  slotFreesReason: Liberation['raison'] | null;
}

export interface Liberation {
  raison: 'suspension' | 'pause' | 'arret';
  date: string;
}

export const VALIDATION_GRACE_HOURS = 6;

export function validationWindowExpired(
  courseDate: string,
  unlockedUntil: string | null | undefined,
  durationMin: number | null | undefined,
  maintenant = Date.now(),
): boolean {
  throw new Error('…');
}

/** "2025-03": the Paris month of an instant. */
export function parisMonthKey(date: string | Date): string {
  throw new Error('…');
}

export function isCurrentParisMonthOrUnlocked(
  date: string,
  unlockedUntil: string | null | undefined,
  maintenant = Date.now(),
): boolean {
  throw new Error('…');
}

export function rescheduleReasonOf(row: {
  note?: string | null;
  status?: string | null;
  absence_kind?: string | null;
  absenceKind?: string | null;
}): RescheduleReason {
  throw new Error('…');
}

export function rescheduleReasonLabel(reason: RescheduleReason | null | undefined, lang: string): string {
  throw new Error('…');
}
