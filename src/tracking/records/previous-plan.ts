import { backendClient } from '../../core/backend-client';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { studentSessionIds } from '../../core/lessons/courses-service';
import { chaineDe, chainesDe } from '../../core/sessions/session-chains';
import { estMatiereCoran } from '../../l10n/quran';
import { fetchStudentProgramLevel } from '../../programme/grades/evaluations-service';
import { isSaffLevel } from '../../programme/levels/program-levels';
import { lireSuivi } from '../../programme/panel/fiche-preparation';
import {
  hasTrackingContent,
  isTrackingV2,
  trackingKindForSubject,
  trackingPlanCopy,
  type TrackingV2,
} from './tracking-record';

/** The plan of the latest lesson before an instant whose tracking says something, of the student or the group. */
async function dernierPlan(sessions: readonly string[], avant: string, studentId: string): Promise<TrackingV2 | null> {
  if (sessions.length === 0) return null;
  const lecons = await lignesOuEchec(
    backendClient
      .from('courses')
      .select('id, daily_tracking!inner(*)')
      .in('session_id', sessions)
      .lt('course_date', avant)
      .order('course_date', { ascending: false })
      .limit(5),
  );
  // The trackings of a group share their plan.
  const suivisDe = lecons.map(
    ({ daily_tracking: rows }) => (rows.find(({ student_id }) => student_id === studentId) ?? rows[0])?.data,
  );
  return trackingPlanCopy(suivisDe.find((data) => !isTrackingV2(data) || hasTrackingContent(data)));
}

/** A level that the student has passed since then is chosen anew, like one of which nobody knows. */
async function sansNiveauAcquis(plan: TrackingV2, studentId: string): Promise<TrackingV2> {
  if (plan.kind === 'coran' || !plan.level || isSaffLevel(plan.level)) return plan;
  const { programme, cursus } = lireSuivi(plan);
  if (programme && cursus !== 'nuvrel') return plan; // the student's own level is one of the centre's programme
  const actuel = await fetchStudentProgramLevel(studentId);
  const acquis = !actuel.success || (actuel.data !== null && Number(plan.level) < actuel.data);
  return acquis ? { ...plan, level: null } : plan;
}

interface LessonToWrite {
  sessionId: string;
  courseDate: string;
  studentId: string;
  subject: string;
}

/**
 * What was planned in the session's last lesson, else before it was renewed, else in the last lesson that the student had
 * elsewhere in this subject. Null when there is none or it could not be read: the teacher then begins with an empty form.
 */
export async function previousTrackingPlan(lesson: LessonToWrite): Promise<TrackingV2 | null> {
  const { sessionId, courseDate, studentId, subject } = lesson;
  const duGenre = async (sessions: readonly string[]) => {
    const plan = await dernierPlan(sessions, courseDate, studentId);
    return plan?.kind === trackingKindForSubject(subject) ? sansNiveauAcquis(plan, studentId) : null;
  };
  const rien = () => null;
  const ici = sessionId ? await duGenre([sessionId]).catch(rien) : null;
  if (ici || !sessionId || !studentId) return ici;
  return autresSessions(lesson)
    .then(async ({ chaine, ailleurs }) => (await duGenre(chaine)) ?? duGenre(ailleurs))
    .catch(rien);
}

/** The student's other sessions in a subject: those that this one renews, and the rest. */
async function autresSessions({ sessionId, studentId, subject }: LessonToWrite) {
  const sessions = await parTranches(await studentSessionIds(studentId), (ids) =>
    lignesOuEchec(backendClient.from('sessions').select('id, subject, status, parent_session_id').in('id', ids)),
  );
  const chaine = chaineDe(chainesDe(sessions), sessionId);
  const coran = estMatiereCoran(subject);
  const autres = sessions.filter((une) => une.id !== sessionId && estMatiereCoran(une.subject) === coran);
  const ids = (liees: boolean) => autres.filter((une) => chaine.includes(une) === liees).map(({ id }) => id);
  return { chaine: ids(true), ailleurs: ids(false) };
}
