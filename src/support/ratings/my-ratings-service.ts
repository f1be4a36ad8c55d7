import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import type { Course } from '../../core/lessons/course';
import { getCoursesInRange } from '../../core/lessons/courses-service';
import { trueNow } from '../../core/time/true-time';
import { ajouterJours } from '../../core/time/week';
import { type CourseRating, fetchRatedCourseIds } from './course-rating-service';

const JOURS_PASSES = 14;
const AVIS_GARDES = 50;

export interface CoursAvecRef extends Course {
  /** Of its session, where it has one. */
  ref: string | null;
}

export interface AvisDonne extends Omit<CourseRating, 'comment'> {
  comment: string | null;
  createdAt: string;
  /** Only of the last two weeks. */
  cours?: CoursAvecRef;
}

export interface MesAvis {
  cours: CoursAvecRef[];
  /** The lessons that are rated, or may no longer be. */
  notes: ReadonlySet<string>;
  /** The latest ratings, the newest first. */
  donnes: AvisDonne[];
}

function mapRating(row: Row<'course_ratings'>): Omit<AvisDonne, 'cours'> {
  const { id, punctuality, pedagogy, patience, connection, comment } = row;
  return {
    id,
    punctuality,
    pedagogy,
    patience,
    connection,
    comment,
    courseId: row.course_id,
    studentId: row.student_id,
    teacherId: row.teacher_id ?? '',
    createdAt: row.created_at,
  };
}

/** A student's lessons of the last two weeks, and what was said of them. Rejects when a part could not be read. */
export async function fetchMyRatings(studentId: string, maintenant = new Date(trueNow())): Promise<MesAvis> {
  const dans = (jours: number) => ajouterJours(maintenant, jours).toISOString();
  const [lus, notes, avis] = await Promise.all([
    getCoursesInRange(dans(-JOURS_PASSES), dans(1), studentId),
    fetchRatedCourseIds(studentId),
    lignesOuEchec(
      backendClient
        .from('course_ratings')
        .select('*')
        .eq('student_id', studentId)
        .order('created_at', { ascending: false })
        .limit(AVIS_GARDES),
    ),
  ]);
  const sessions = await parTranches(
    lus.map(({ sessionId }) => sessionId),
    (ids) => lignesAnnexes(backendClient.from('sessions').select('id, ref').in('id', ids)),
  );
  const refs = new Map(sessions.map(({ id, ref }) => [id, ref]));
  const cours = lus.map((un) => ({ ...un, ref: refs.get(un.sessionId) ?? null }));
  const parId = new Map(cours.map((un) => [un.id, un]));
  return {
    cours,
    notes: new Set(notes),
    donnes: avis.map(mapRating).map((un) => ({ ...un, cours: parId.get(un.courseId) })),
  };
}
