import { estPanneReseau } from '../../core/client/network-failure';
import {
  createEvaluation,
  type Evaluation,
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
  /** An earlier try of a new mark had no answer. */
  reessai: boolean;
}

/** `sansPassage`: it closes a level, but not the one at which the student is. */
type Enregistree = { success: true; sansPassage: boolean } | { success: false; error: string };

export async function enregistrerNote(note: BrouillonNote, formulaire: Formulaire): Promise<Enregistree> {
  const { id, studentId, teacherId, modifiee, reessai } = formulaire;
  let isLevelExam: boolean | undefined = false;
  let sansPassage = false;
  if (modifiee?.levelValidated) {
    isLevelExam = undefined; // the student has moved on with it: what is stored stays
  } else if (clotUnNiveau(note)) {
    const niveau = await fetchStudentProgramLevel(studentId);
    if (!niveau.success) return { success: false, error: estPanneReseau(niveau.error) ? niveau.error : '' };
    isLevelExam = estNiveauActuel(note, niveau.data);
    sansPassage = !isLevelExam;
  }
  const champs = { ...champsDe(note), isLevelExam };
  if (!modifiee) {
    const creee = await createEvaluation({ id, studentId, teacherId, ...champs });
    if (!creee.success) return creee;
    if (!reessai) return { success: true, sansPassage };
  }
  // The earlier try may have arrived after all, with what the form said then.
  const changee = await updateEvaluation(modifiee?.id ?? id, champs);
  return changee.success ? { success: true, sansPassage } : changee;
}
