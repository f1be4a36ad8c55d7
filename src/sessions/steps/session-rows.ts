import type { Course } from '../../core/lessons/course';
import { coursAVenir } from '../../core/lessons/lesson-window';
import { askerOf, payerOf } from '../../core/sessions/asker';
import { chainesDe } from '../../core/sessions/session-chains';
import {
  abonnementEnCours,
  aDesDemarches,
  attendPaiement,
  etatAbonnement,
  type SessionState,
  type SessionStatus,
} from '../../core/sessions/session-states';
import type { StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';
import { reportableCourses } from '../../support/reports/course-report-window';
import { normalizeWeeklySlots, type WeeklySlot } from '../slots/weekly-slots';

/** A session for which the student can still ask something, with those that it renews. */
export interface StudentSessionRow {
  id: string;
  /** The ids of all of them; its own is the last. */
  chain: readonly string[];
  ref: string | null;
  /** As stored. */
  subject: string;
  status: SessionStatus;
  state: SessionState;
  unpaid: boolean;
  payer: string | null;
  autoRenew: boolean;
  startDate: string | null;
  teacherId: string | null;
  teacherName: string | null;
  weeklySlots: WeeklySlot[];
  durationMin: number;
  /** In whose name something is asked for it; null when that isn't for the user to do. */
  asker: string | null;
  /** The names of those who learn, where the user only pays. */
  learners?: readonly string[];
  /** In lower case; "groupe" or a pair, where it matters. */
  mode: string;
  /** Lessons that other weekly times would move. */
  remainingScheduled: number;
  /** How long they are together. */
  remainingMinutes: number;
  /** When all lessons are that are still to come. */
  lessonDates: readonly string[];
}

/** A make-up lesson stays at the time that was agreed for it, and one that a colleague of the teacher gives where it is. */
const bouge = ({ rescheduledFromDate, rescheduledMode, teacherId }: Course, professeur: string | null) =>
  !(rescheduledFromDate && rescheduledMode === 'reschedule') && teacherId === professeur;

/** One for each session with its renewals, the earliest first. `personnes`: for whom the user acts. */
export function buildStudentSessionRows(
  sessions: readonly StudentSessionWithRenewal[],
  courses: readonly Course[],
  stopPendingSessionIds: ReadonlySet<string>,
  personnes: readonly string[],
  maintenant = new Date(trueNow()),
): StudentSessionRow[] {
  return chainesDe(sessions)
    .flatMap((chaine) => {
      const courante = chaine.findLastIndex(({ id, ...session }) => {
        const siens = courses.filter(({ sessionId }) => sessionId === id);
        const reste =
          coursAVenir(siens, maintenant.getTime()).length > 0 || reportableCourses(siens, maintenant).length > 0;
        return abonnementEnCours(session, reste);
      });
      const session = chaine[courante];
      if (!session || !aDesDemarches(session)) return [];
      const chain = chaine.slice(0, courante + 1).map(({ id }) => id);
      const state = etatAbonnement(session, { stopPending: chain.some((id) => stopPendingSessionIds.has(id)) });
      const aVenir = coursAVenir(
        courses.filter(({ sessionId }) => chain.includes(sessionId)),
        maintenant.getTime(),
      );
      const deplaces = aVenir.filter((cours) => bouge(cours, session.teacher_id));
      const habituelle = Number(session.course_duration_min) || 60;
      const weeklySlots = normalizeWeeklySlots(session.weekly_slots, habituelle);
      return {
        id: session.id,
        chain,
        ref: session.ref,
        subject: session.subject ?? '',
        status: session.status,
        state,
        unpaid: attendPaiement(session),
        payer: payerOf(session),
        autoRenew: session.auto_renew !== false,
        startDate: session.start_date,
        teacherId: session.teacher_id,
        teacherName: session.teacherName || null,
        weeklySlots,
        durationMin: weeklySlots[0]?.durationMin ?? habituelle,
        asker: askerOf(session, personnes),
        mode: (session.mode ?? '').toLowerCase(),
        remainingScheduled: deplaces.length,
        lessonDates: aVenir.map(({ date }) => date),
        remainingMinutes: deplaces.reduce((somme, { durationMin }) => somme + (durationMin || habituelle), 0),
      };
    })
    .sort((a, b) => (a.startDate ?? '').localeCompare(b.startDate ?? ''));
}
