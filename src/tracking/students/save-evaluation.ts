import { type Failure, mayBeDone } from '../../core/client/failure';
import {
  createEvaluation,
  type Evaluation,
  fetchEvaluation,
  fetchStudentProgramLevel,
  updateEvaluation,
} from '../../programme/evaluations/evaluations-service';
import { type BrouillonNote, champsDe, clotUnNiveau, estNiveauActuel } from './evaluation-draft';

interface Formulaire {
  /** One for all its tries. */
  id: string;
  studentId: string;
  teacherId: string;
  /** The mark that it changes; a new one without. */
  modifiee: Evaluation | null;
  /** An earlier try had no answer: it may have arrived after all. */
  reessai: boolean;
}

/** `sansPassage`: it closes a level, but not the one at which the student is. */
type Enregistree = { success: true; sansPassage: boolean } | Failure;

export async function enregistrerNote(note: BrouillonNote, formulaire: Formulaire): Promise<Enregistree> {
  const { studentId, teacherId, modifiee, reessai } = formulaire;
  const id = modifiee?.id ?? formulaire.id;
  const echec = (lue: Failure): Failure => ({ ...lue, error: mayBeDone(lue) ? lue.error : '' });
  let stockee = modifiee;
  if (reessai) {
    const lue = await fetchEvaluation(id);
    if (!lue.success) return echec(lue);
    stockee = lue.data;
  }
  let isLevelExam: boolean | undefined = false;
  let sansPassage = false;
  if (stockee?.levelValidated) {
    isLevelExam = undefined; // the student has moved on with it: what is stored stays
  } else if (clotUnNiveau(note)) {
    const niveau = await fetchStudentProgramLevel(studentId);
    if (!niveau.success) return echec(niveau);
    isLevelExam = estNiveauActuel(note, niveau.data);
    sansPassage = !isLevelExam;
  }
  const champs = { ...champsDe(note), isLevelExam };
  const enregistree =
    modifiee || stockee
      ? await updateEvaluation(id, champs)
      : await createEvaluation({ id, studentId, teacherId, ...champs });
  return enregistree.success ? { success: true, sansPassage } : enregistree;
}
