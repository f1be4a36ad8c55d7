import { backendClient } from '../../core/backend-client';

/**
 * How many hand-ins a teacher has neither opened nor corrected, or not since further pages came. Rejects when it could not
 * be read.
 */
export async function countUnseenHomeworks(teacherId: string): Promise<number> {
  const { count, error } = await backendClient
    .from('book_homework_submissions')
    .select('id, book_homeworks!inner(teacher_id)', { count: 'exact', head: true })
    .eq('book_homeworks.teacher_id', teacherId)
    .is('read_at', null)
    .or('reviewed_at.is.null,reception_status.eq.incomplete');
  if (error) throw new Error(error.message);
  return count ?? 0;
}
