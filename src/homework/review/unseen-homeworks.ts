import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { depuis } from '../records/answers';
import { fetchReturns } from '../records/corrected-exams';

/**
 * How many hand-ins a teacher has neither opened nor answered since their latest pages came. Rejects when it could not be
 * read.
 */
export async function countUnseenHomeworks(teacherId: string): Promise<number> {
  const remises = await lignesOuEchec(
    backendClient
      .from('book_homework_submissions')
      .select('id, homework_id, student_id, submitted_at, reviewed_at, read_at, book_homeworks!inner(teacher_id, kind)')
      .eq('book_homeworks.teacher_id', teacherId)
      .is('read_at', null),
  );
  const examens = remises.filter(({ book_homeworks: devoir }) => devoir.kind === 'examen');
  const renduLe = await fetchReturns(
    teacherId,
    examens.map(({ homework_id }) => homework_id),
  );
  return remises.filter(
    ({ homework_id, student_id, submitted_at, reviewed_at }) =>
      !depuis(submitted_at, reviewed_at, renduLe(homework_id, student_id)),
  ).length;
}
