import type { Course } from '../../core/lessons/course';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { normalizeWeeklySlots, type WeeklySlot } from '../slots/weekly-slots';
import { abonnementEnCours, etatAbonnement, type SessionState } from '../states/session-states';

/** A session for which the student can still ask something. */
export interface StudentSessionRow {
  id: string;
  ref: string | null;
  /** As stored. */
  subject: string;
  status: string;
  state: SessionState;
  autoRenew: boolean;
  startDate: string | null;
  teacherId: string | null;
  teacherName: string | null;
  weeklySlots: WeeklySlot[];
  durationMin: number;
  /** Whether requests are this student's to make: the payer's, in a pair or a group. */
  isResponsible: boolean;
  /** In lower case; "groupe" or a pair, where it matters. */
  mode: string;
  remainingScheduled: number;
}

export const SESSION_STEP_STATES: readonly SessionState[] = ['active', 'stop_pending', 'stopping', 'paused'];

/** The earliest session first. */
export function buildStudentSessionRows(
  sessions: readonly StudentSessionWithRenewal[],
  courses: readonly Course[],
  stopPendingSessionIds: ReadonlySet<string>,
  studentId: string,
): StudentSessionRow[] {
  return sessions
    .flatMap((session) => {
      const prevus = courses.filter((c) => c.sessionId === session.id && c.status === 'scheduled');
      const state = etatAbonnement(session, { stopPending: stopPendingSessionIds.has(session.id) });
      if (!abonnementEnCours(session, prevus.length > 0) || !SESSION_STEP_STATES.includes(state)) return [];
      const payeur = session.payer_student_id || session.student_id;
      return {
        id: session.id,
        ref: session.ref,
        subject: session.subject ?? '',
        status: session.status,
        state,
        autoRenew: session.auto_renew !== false,
        startDate: session.start_date,
        teacherId: session.teacher_id,
        teacherName: session.teacherName || null,
        weeklySlots: normalizeWeeklySlots(session.weekly_slots),
        durationMin: prevus[0]?.durationMin || Number(session.course_duration_min) || 60,
        isResponsible: !payeur || payeur === studentId,
        mode: (session.mode ?? '').toLowerCase(),
        remainingScheduled: prevus.length,
      };
    })
    .sort((a, b) => (a.startDate ?? '').localeCompare(b.startDate ?? ''));
}
