import type { Course } from '../../core/lessons/course';
import { fetchStudentLessons } from '../../core/lessons/student-lessons';
import { fetchStudentSessions } from '../../core/sessions/sessions-service';
import { trueNow } from '../../core/time/true-time';
import { ajouterMois } from '../../core/time/week';
import { fetchRatedCourseIds } from '../../support/ratings/course-rating-service';
import { fetchFamilyCourseReports } from '../../support/reports/course-report-service';
import { avecLeursCours, type SessionEtCours } from './session-overview';

const MOIS_PASSES = 6;
const MOIS_A_VENIR = 3;

export interface SessionsDeLEleve {
  sessions: SessionEtCours[];
  /** The lessons of the last six and the next three months. */
  cours: Course[];
}

/** Rejects when a part could not be read. */
export async function loadStudentSessions(studentId: string): Promise<SessionsDeLEleve> {
  const dans = (mois: number) => ajouterMois(new Date(trueNow()), mois);
  const [sessions, cours] = await Promise.all([
    fetchStudentSessions(studentId),
    fetchStudentLessons(studentId, dans(-MOIS_PASSES), dans(MOIS_A_VENIR)),
  ]);
  return { sessions: avecLeursCours(sessions, cours), cours };
}

/** What the student has said of lessons, by their ids. */
export interface AvisDeLEleve {
  signales: ReadonlySet<string>;
  /** Rated, or no longer to be rated. */
  notes: ReadonlySet<string>;
}

/** Rejects when a part could not be read. */
export async function loadLessonOpinions(studentId: string): Promise<AvisDeLEleve> {
  const [signalements, notes] = await Promise.all([
    fetchFamilyCourseReports(studentId),
    fetchRatedCourseIds(studentId),
  ]);
  return { signales: new Set(signalements.map(({ courseId }) => courseId)), notes: new Set(notes) };
}
