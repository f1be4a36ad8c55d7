import { backendClient } from '../../core/backend-client';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { loadSubjectsOnce } from '../../l10n/subject-catalogue';
import { localizeSubject } from '../../l10n/subjects';
import { fetchStudentCorrectedExams } from '../records/corrected-exams';
import { withLessonDays } from '../records/exam-days';
import { fetchStudentHomeworks } from '../records/homework-service';
import { studentExams, waitingExams } from '../records/student-exams';
import { deCeFormulaire, type NewCorrectedExam } from './new-corrected-exam';

/**
 * The exam of this subject that was planned for the day on which this paper was written in class, or the only one that
 * waits: most papers go back on a later day. Null without one. It is the teacher's own, or that of a lesson that the
 * teacher gave: the session may be a colleague's, or have become one.
 */
export async function plannedExam(
  { id, studentId, teacher, subject }: NewCorrectedExam,
  day: string,
): Promise<string | null> {
  const [homeworks, copies] = await Promise.all([
    // The exam may have been planned, or answered, on another device.
    fetchStudentHomeworks(studentId, true),
    fetchStudentCorrectedExams(studentId, true),
  ]);
  const others = copies.filter((copy) => !deCeFormulaire(copy, id)); // an earlier try may have arrived
  const catalogue = await loadSubjectsOnce();
  const enFrancais = (matiere: string | null | undefined) => localizeSubject(matiere, 'fr', catalogue); // a teacher may type it in Arabic
  const planned = waitingExams(
    studentExams(await withLessonDays(studentId, homeworks), others),
    (matiere) => enFrancais(matiere) === enFrancais(subject),
  );
  const lessons = await parTranches(
    planned.map(({ homework }) => homework?.courseId),
    (ids) => lignesOuEchec(backendClient.from('courses').select('id, teacher_id, sessions(teacher_id)').in('id', ids)),
  );
  const given = lessons.filter(({ teacher_id, sessions }) => (teacher_id ?? sessions?.teacher_id) === teacher.id);
  const own = planned.filter(
    ({ homework }) => homework?.teacherId === teacher.id || given.some((lesson) => lesson.id === homework?.courseId),
  );
  const meant = own.find((exam) => exam.day === day) ?? (own.length === 1 ? own[0] : null);
  return meant?.id ?? null;
}
