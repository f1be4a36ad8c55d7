import { backendClient } from '../../core/backend-client';
import { rowsNow } from '../../core/client/write-now';
import { trueNow } from '../../core/time/true-time';

export interface NextLesson {
  id: string;
  date: string;
  /** Who teaches its session: a renewal may be a colleague's. */
  teacherId: string | null;
}

/**
 * The lesson for which an exam is planned while another is confirmed: the next one of its session that is still to come,
 * or after its last one that of its renewal. Null when none is planned: the exam then belongs to the lesson itself.
 * Rejects when it could not be read.
 */
export async function fetchNextSessionLesson(courseId: string, maintenant = trueNow()): Promise<NextLesson | null> {
  const [cours] = await rowsNow(backendClient.from('courses').select('session_id, course_date').eq('id', courseId));
  if (!cours?.session_id) return null;
  const suites = await rowsNow(
    backendClient.from('sessions').select('id').eq('parent_session_id', cours.session_id).neq('status', 'cancelled'),
  );
  const [prochain] = await rowsNow(
    backendClient
      .from('courses')
      .select('id, course_date, sessions(teacher_id)')
      .in('session_id', [cours.session_id, ...suites.map(({ id }) => id)])
      .eq('status', 'scheduled')
      .gt('course_date', new Date(Math.max(Date.parse(cours.course_date), maintenant)).toISOString())
      .order('course_date')
      .limit(1),
  );
  if (!prochain) return null;
  return { id: prochain.id, date: prochain.course_date, teacherId: prochain.sessions?.teacher_id ?? null };
}
