import { backendClient } from '../../core/backend-client';
import { dedupeFetch, keepValue, storedValue } from '../../core/cache/query-cache';
import { distincts, lignesAnnexes, lignesOuEchec } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import { fetchStudentLessons } from '../../core/lessons/student-lessons';
import { fetchStudentSessions, type StudentSessionWithRenewal } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';
import { ajouterJours } from '../../core/time/week';
import { fetchStudentCourseReports, type CourseReport } from '../../support/reports/course-report-service';
import { buildStudentSessionRows, type StudentSessionRow } from './session-rows';

const JOURS_PASSES = 90;
const JOURS_A_VENIR = 180;
/** Another payer is rare, and the change feed tells of one. */
const DUREE_PAYEES = 3_600_000;

export interface SessionStepsData {
  sessions: StudentSessionWithRenewal[];
  /** The lessons of the last 90 and the next 180 days. */
  courses: Course[];
}

/** Rejects when a part could not be read. */
export async function loadSessionStepsData(studentId: string): Promise<SessionStepsData> {
  const [sessions, courses] = await Promise.all([
    fetchStudentSessions(studentId),
    fetchStudentLessons(
      studentId,
      ajouterJours(new Date(trueNow()), -JOURS_PASSES),
      ajouterJours(new Date(trueNow()), JOURS_A_VENIR),
    ),
  ]);
  return { sessions, courses };
}

export interface SessionSteps {
  /** Each session with its loaded lessons and those of the sessions that it renews, whatever their status. */
  lignes: { s: StudentSessionRow; own: Course[] }[];
  /** What was reported of each lesson. */
  signales: Record<string, CourseReport['type'][]>;
}

const cle = (studentId: string) => `session-steps:${studentId}`;

/** Of the sessions that a student takes part in. */
async function stepsOf(studentId: string, personnes: readonly string[]): Promise<SessionSteps> {
  const [{ sessions, courses }, arrets, signalements] = await Promise.all([
    loadSessionStepsData(studentId),
    lignesAnnexes(backendClient.from('session_stop_requests').select('session_id').eq('status', 'pending')),
    fetchStudentCourseReports(studentId, ...personnes), // a parent who pays reports in the own name
  ]);
  const enArret = new Set(arrets.map(({ session_id }) => session_id));
  const steps: SessionSteps = {
    lignes: buildStudentSessionRows(sessions, courses, enArret, personnes).map((s) => ({
      s,
      own: courses.filter(({ sessionId }) => s.chain.includes(sessionId)),
    })),
    signales: {},
  };
  for (const { courseId, type } of signalements) (steps.signales[courseId] ??= []).push(type);
  return steps;
}

/** Of those that somebody pays without taking part. */
async function stepsPaidBy(payeur: string, personnes: readonly string[]): Promise<SessionSteps[]> {
  const lire = () =>
    lignesOuEchec(backendClient.from('sessions').select('id, student_id').eq('payer_student_id', payeur));
  const [toutes, siennes] = await Promise.all([
    dedupeFetch(`sessions:paid:${payeur}`, lire, DUREE_PAYEES),
    fetchStudentSessions(payeur),
  ]);
  const payees = toutes.filter(({ id }) => !siennes.some((sienne) => sienne.id === id));
  return Promise.all(
    distincts(payees.map(({ student_id }) => student_id)).map(async (eleve) => {
      const { lignes, signales } = await stepsOf(eleve, personnes);
      const nommees = lignes
        .filter(({ s }) => payees.some(({ id }) => id === s.id))
        .map(({ s, own }) => ({ s: { ...s, learners: own[0]?.allStudentNames }, own }));
      return { lignes: nommees, signales };
    }),
  );
}

/**
 * What can be asked for a student's sessions; in the own space, also for those that the user pays for others.
 * `personnes`: for whom the user acts, the user first. Rejects when the steps could not be read.
 */
export async function loadSessionSteps(studentId: string, personnes: readonly string[]): Promise<SessionSteps> {
  const [siens, payes] = await Promise.all([
    stepsOf(studentId, personnes),
    studentId === personnes[0] ? stepsPaidBy(studentId, personnes) : [],
  ]);
  const steps: SessionSteps = {
    lignes: [...siens.lignes, ...payes.flatMap(({ lignes }) => lignes)],
    signales: Object.assign({}, ...payes.map(({ signales }) => signales), siens.signales),
  };
  keepValue(cle(studentId), steps);
  return steps;
}

/** What was read last, also before the app was closed: it holds the place until the steps are read again. */
export function lastSessionSteps(studentId: string): SessionSteps | undefined {
  return storedValue((connue) => connue === cle(studentId));
}
