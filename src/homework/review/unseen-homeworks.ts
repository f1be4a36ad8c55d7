import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';

/**
 * How many hand-ins a teacher has neither opened nor corrected, or not since the missing pages came. Rejects when it could
 * not be read.
 */
export async function countUnseenHomeworks(teacherId: string): Promise<number> {
  const remises = await lignesOuEchec(
    backendClient
      .from('book_homework_submissions')
      .select('id, read_at, submitted_at, book_homeworks!inner(teacher_id)')
      .eq('book_homeworks.teacher_id', teacherId)
      .or('and(read_at.is.null,reviewed_at.is.null),reception_status.eq.incomplete'),
  );
  return remises.filter(({ read_at, submitted_at }) => !read_at || Date.parse(read_at) < Date.parse(submitted_at))
    .length;
}
