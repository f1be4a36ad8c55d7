import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { refusal } from '../../core/client/failure';
import { type QueryResult, type Result, safeQuery } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { ecritureEntiere, lectureImmediate, readNow, writeNow } from '../../core/client/write-now';
import { fullName } from '../../core/people/full-name';
import { type ExamPart, type LevelScale, partieDExamen } from '../levels/study-programs';

interface Personne {
  first_name: string | null;
  last_name: string | null;
}

/** One exam of a student, with its marks out of 20. */
export interface Evaluation {
  id: string;
  studentId: string;
  teacherId: string;
  teacherName?: string;
  sessionId: string | null;
  programId: string;
  /** The free name of the programme "other". */
  programLabel: string | null;
  level: string | null;
  examDate: string;
  writtenScore: number | null;
  oralScore: number | null;
  comment: string | null;
  isLevelExam: boolean;
  examPart: ExamPart | null;
  levelValidated: boolean;
  createdAt: string;
  updatedAt: string | null;
}

const nombreOuNull = (valeur: number | string | null) => (valeur === null ? null : Number(valeur));

function mapEvaluation(row: Row<'student_evaluations'> & { teacher?: Personne | null }): Evaluation {
  return {
    id: row.id,
    studentId: row.student_id,
    teacherId: row.teacher_id,
    ...(row.teacher && { teacherName: fullName(row.teacher.first_name, row.teacher.last_name) }),
    sessionId: row.session_id,
    programId: row.program_id,
    programLabel: row.program_label,
    level: row.level,
    examDate: row.exam_date,
    writtenScore: nombreOuNull(row.written_score),
    oralScore: nombreOuNull(row.oral_score),
    comment: row.comment,
    isLevelExam: row.is_level_exam === true,
    examPart: partieDExamen(row.exam_part),
    levelValidated: row.level_validated === true,
    createdAt: row.created_at,
    updatedAt: row.updated_at,
  };
}

/** All exams of a student with their teachers' names, the newest first. */
export async function fetchStudentEvaluations(studentId: string): Promise<Evaluation[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('student_evaluations')
      .select('*, teacher:profiles!student_evaluations_teacher_id_fkey(first_name,last_name)')
      .eq('student_id', studentId)
      .order('exam_date', { ascending: false }),
  );
  return rows.map(mapEvaluation);
}

export async function fetchEvaluationsForStudentByTeacher(studentId: string, teacherId: string): Promise<Evaluation[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('student_evaluations')
      .select('*')
      .eq('student_id', studentId)
      .eq('teacher_id', teacherId)
      .order('exam_date', { ascending: false }),
  );
  return rows.map(mapEvaluation);
}

/** One exam as the backend has it now; null when it has none of this id. */
export async function fetchEvaluation(id: string): Promise<QueryResult<Evaluation | null>> {
  const res = await readNow(backendClient.from('student_evaluations').select('*').eq('id', id).maybeSingle());
  return res.success ? { success: true, data: res.data && mapEvaluation(res.data) } : res;
}

/**
 * The student's level in the centre's programme, as the backend has it now: whether an exam counts rests on it. To show
 * it, the device's copy will do. "None yet" is data null; it must not be taken for a failed read.
 */
export async function fetchStudentProgramLevel(
  studentId: string,
  { copyWillDo = false } = {},
): Promise<QueryResult<LevelScale | null>> {
  const profil = backendClient.from('profiles').select('id, program_level').eq('id', studentId).maybeSingle();
  const res = await safeQuery(copyWillDo ? profil : lectureImmediate(profil));
  return res.success ? { success: true, data: res.data?.program_level ?? null } : res;
}

/** What a teacher writes of an exam. */
export interface EvaluationFields {
  programId: string;
  programLabel?: string | null;
  level?: string | null;
  /** A day, "2026-12-13" */
  examDate: string;
  writtenScore?: number | null;
  oralScore?: number | null;
  comment?: string | null;
  isLevelExam?: boolean;
  examPart?: ExamPart | null;
}

export interface NewEvaluation extends EvaluationFields {
  /** One for all tries of one form, so that a lost answer can't make a second exam. */
  id: string;
  studentId: string;
  teacherId: string;
  sessionId?: string | null;
}

/** Fields that aren't given stay as they are; one given as null is emptied. */
const colonnes = <Champs extends Partial<EvaluationFields>>(champs: Champs) => ({
  program_id: champs.programId as Champs['programId'],
  program_label: champs.programLabel,
  level: champs.level,
  exam_date: champs.examDate as Champs['examDate'],
  written_score: champs.writtenScore,
  oral_score: champs.oralScore,
  comment: champs.comment,
  is_level_exam: champs.isLevelExam,
  exam_part: champs.examPart,
});

// A mark moves a student to the next level: it is saved now or not at all.

export async function createEvaluation(evaluation: NewEvaluation): Promise<QueryResult<string>> {
  const { id, studentId, teacherId, sessionId = null } = evaluation;
  const ligne = { id, student_id: studentId, teacher_id: teacherId, session_id: sessionId };
  const res = await writeNow(
    backendClient.from('student_evaluations').insert({ ...ligne, ...colonnes({ isLevelExam: false, ...evaluation }) }),
  );
  return res.success ? { success: true, data: id } : res;
}

/** The hand-in that was marked with this exam shows its mark, too; without network that waits. */
export async function updateEvaluation(
  id: string,
  changes: Partial<EvaluationFields>,
  lue: string | null = null,
): Promise<Result> {
  const ecrite = await writeEvaluation(id, changes, lue);
  if (!ecrite.success || changes.writtenScore === undefined) return ecrite;
  const copies = backendClient.from('book_homework_submissions');
  return safeQuery(copies.update({ score: changes.writtenScore }).eq('evaluation_id', id));
}

/**
 * Only the exam itself. `lue`: when it was last changed as it was read; one that was changed or deleted since stays as
 * it is.
 */
export async function writeEvaluation(
  id: string,
  changes: Partial<EvaluationFields>,
  lue: string | null = null,
): Promise<Result> {
  if (Object.values(changes).every((valeur) => valeur === undefined)) return { success: true };
  const mise = backendClient.from('student_evaluations').update(colonnes(changes)).eq('id', id);
  const res = await writeNow((lue ? mise.eq('updated_at', lue) : mise).select('id'));
  return res.success && res.data?.length === 0 ? refusal('') : res;
}

/** The hand-in that was marked with this exam loses its mark, too; without network that waits. */
export async function deleteEvaluation(id: string): Promise<Result> {
  const copies = () => backendClient.from('book_homework_submissions');
  const notees = await readNow(copies().select('id').eq('evaluation_id', id));
  if (!notees.success) return notees;
  const retrait = await writeNow(backendClient.from('student_evaluations').delete().eq('id', id));
  if (!retrait.success) return retrait;
  // The link went with the exam. Where the answer to a first try got lost: the app gives both one id.
  const copie = notees.data?.[0]?.id ?? id;
  // Whole: many exams have no hand-in, and where it waits, that is no row that somebody has deleted.
  return safeQuery(ecritureEntiere(copies().update({ score: null }).eq('id', copie)));
}
