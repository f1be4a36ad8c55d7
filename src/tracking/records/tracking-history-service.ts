import { backendClient } from '../../core/backend-client';
import { keepValue, storedValue } from '../../core/cache/query-cache';
import { lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import { getCoursesInRange, studentSessionIds } from '../../core/lessons/courses-service';
import { trueNow } from '../../core/time/true-time';
import { ajouterMois } from '../../core/time/week';
import { type DailyTracking, fetchTemplates, mapTracking } from './tracking-service';
import type { TrackingTemplate } from './tracking-template';

export interface TrackedLesson {
  course_date: string;
  /** Who gave it in place of the session's teacher. */
  teacher_id: string | null;
  sessions: { subject: string | null; teacher_id: string | null; student_id: string | null } | null;
}

/**
 * All that was ever written of a student's lessons, each with its lesson. What was written for the whole class is also
 * that of a student who was there alone: it says nothing of who has joined the session since. Families may not be
 * allowed to read who was there (`voitPresences`: teachers are): then nothing of it is hidden.
 */
export async function trackingsWithLessons(
  studentId: string,
  { voitPresences = false } = {},
): Promise<{ suivi: DailyTracking; lecon: TrackedLesson }[]> {
  const [sessions, presentes] = await Promise.all([
    studentSessionIds(studentId),
    // A lesson that the user may not read comes as null.
    lignesAnnexes<{ course_id: string; courses: { session_id: string | null } | null }>(
      backendClient
        .from('course_student_absences')
        .select('course_id, courses(session_id)')
        .eq('student_id', studentId),
    ),
  ]);
  const quittees = presentes.map(({ courses }) => courses?.session_id);
  // First the lessons' ids: asked for records by way of their lessons, the database goes through those of everybody.
  const lecons = await parTranches([...sessions, ...quittees], (ids) =>
    lignesOuEchec(
      backendClient
        .from('courses')
        .select('id, course_date, teacher_id, sessions(subject, teacher_id, student_id)')
        .in('session_id', ids),
    ),
  );
  const leconDe = new Map(lecons.map(({ id, ...lecon }) => [id, lecon]));
  const rows = await lireSuivis(studentId, [...leconDe.keys()].sort());
  const notes = new Set(presentes.map(({ course_id }) => course_id));
  const inconnu = notes.size === 0 && !voitPresences;
  return rows.flatMap((row) => {
    const lecon = leconDe.get(row.course_id);
    if (!lecon) return []; // it was there when the records were last read
    const estSien =
      row.student_id !== null || lecon.sessions?.student_id === studentId || inconnu || notes.has(row.course_id);
    return estSien ? { suivi: mapTracking(row), lecon } : [];
  });
}

/**
 * The device knows an answer by its address, which names the lessons: with one more lesson it is another. When that one
 * can't be read, what is known of the lessons before is asked for.
 */
async function lireSuivis(studentId: string, lecons: string[]) {
  const cle = `tracked-lessons:${studentId}`;
  const lire = (ids: readonly string[]) =>
    parTranches(ids, (tranche) =>
      lignesOuEchec(
        backendClient
          .from('daily_tracking')
          .select('*')
          .in('course_id', tranche)
          .or(`student_id.is.null,student_id.eq.${studentId}`),
      ),
    );
  try {
    const rows = await lire(lecons);
    keepValue(cle, lecons);
    return rows;
  } catch (failure) {
    const avant = storedValue<string[]>((autre) => autre === cle);
    if (!avant) throw failure;
    return lire(avant);
  }
}

/** All that was ever written of a student's lessons, the newest first. Rejects when it could not be read. */
export async function fetchStudentTrackings(studentId: string): Promise<DailyTracking[]> {
  const lus = await trackingsWithLessons(studentId);
  return lus.map(({ suivi }) => suivi).sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt));
}

export interface TrackingListRow {
  suivi: DailyTracking;
  /** Null for lessons of more than half a year ago. */
  cours: Course | null;
}

export interface TrackingListData {
  lignes: TrackingListRow[];
  /** By id. */
  modeles: ReadonlyMap<string, TrackingTemplate>;
}

/** What the section "Suivi" shows of a student, the newest first. Rejects when it could not be read. */
export async function loadTrackingList(studentId: string, maintenant = new Date(trueNow())): Promise<TrackingListData> {
  const dans = (mois: number) => ajouterMois(maintenant, mois).toISOString();
  const [trackings, courses, templates] = await Promise.all([
    fetchStudentTrackings(studentId),
    getCoursesInRange(dans(-6), dans(1), studentId),
    fetchTemplates(),
  ]);
  const coursDe = new Map(courses.map((cours) => [cours.id, cours]));
  return {
    lignes: trackings.map((suivi) => ({ suivi, cours: coursDe.get(suivi.courseId) ?? null })),
    modeles: new Map(templates.map((modele) => [modele.id, modele])),
  };
}
