import { backendClient } from '../../core/backend-client';
import { keepValue, storedValue } from '../../core/cache/query-cache';
import { lignesAnnexes } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import { fetchStudentSessions, type StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { ajouterJours } from '../../core/time/week';
import { fetchStudentCourseReports, type CourseReport } from '../../support/reports/course-report-service';
import { fetchStudentLessons } from '../states/student-lessons';
import { buildStudentSessionRows, type StudentSessionRow } from './session-rows';

const JOURS_PASSES = 90;
const JOURS_A_VENIR = 180;

export interface SessionStepsData {
  sessions: StudentSessionWithRenewal[];
  /** The lessons of the last 90 and the next 180 days. */
  courses: Course[];
}

/** Rejects when a part could not be read. */
export async function loadSessionStepsData(studentId: string): Promise<SessionStepsData> {
  const [sessions, courses] = await Promise.all([
    fetchStudentSessions(studentId),
    fetchStudentLessons(studentId, ajouterJours(new Date(), -JOURS_PASSES), ajouterJours(new Date(), JOURS_A_VENIR)),
  ]);
  return { sessions, courses };
}

export interface SessionSteps {
  /** Each session with its loaded lessons and those of the sessions that it renews, whatever their status. */
  lignes: { s: StudentSessionRow; own: Course[] }[];
  /** What the student has reported of each lesson; the office's dismissals don't count. */
  signales: Record<string, CourseReport['type'][]>;
}

const cle = (studentId: string) => `session-steps:${studentId}`;

/** Rejects when the steps could not be read. */
export async function loadSessionSteps(studentId: string): Promise<SessionSteps> {
  const [{ sessions, courses }, arrets, signalements] = await Promise.all([
    loadSessionStepsData(studentId),
    lignesAnnexes(
      backendClient
        .from('session_stop_requests')
        .select('session_id')
        .eq('student_id', studentId)
        .eq('status', 'pending'),
    ),
    fetchStudentCourseReports(studentId),
  ]);
  const enArret = new Set(arrets.map(({ session_id }) => session_id));
  const steps: SessionSteps = {
    lignes: buildStudentSessionRows(sessions, courses, enArret, studentId).map((s) => ({
      s,
      own: courses.filter(({ sessionId }) => s.chain.includes(sessionId)),
    })),
    signales: {},
  };
  for (const { courseId, type, status } of signalements) {
    if (status !== 'dismissed') (steps.signales[courseId] ??= []).push(type);
  }
  keepValue(cle(studentId), steps);
  return steps;
}

/** What was read last, also before the app was closed: it holds the place until the steps are read again. */
export function lastSessionSteps(studentId: string): SessionSteps | undefined {
  return storedValue((connue) => connue === cle(studentId));
}
