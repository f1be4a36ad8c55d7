import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { depuis } from '../records/answers';

/**
 * How many hand-ins a teacher has neither opened nor answered since their latest pages came. Rejects when it could not be
 * read.
 */
export async function countUnseenHomeworks(teacherId: string): Promise<number> {
  const remises = await lignesOuEchec(
    backendClient
      .from('book_homework_submissions')
      .select('submitted_at, reviewed_at, corrected_exams(sent_at), book_homeworks!inner(teacher_id)')
      .eq('book_homeworks.teacher_id', teacherId)
      .is('read_at', null),
  );
  return remises.filter(
    ({ submitted_at, reviewed_at, corrected_exams: papers }) =>
      !depuis(submitted_at, reviewed_at, ...papers.map(({ sent_at }) => sent_at)),
  ).length;
}
