import { type Failure, mayBeDone, refusal } from '../../core/client/failure';
import { sameValue } from '../../core/offline/merge';
import { mergedSince, type Overtaken, overtaken } from '../../core/offline/since-filled-in';
import {
  createEvaluation,
  type Evaluation,
  fetchEvaluation,
  fetchStudentProgramLevel,
  updateEvaluation,
} from '../../programme/grades/evaluations-service';
import { clotUnNiveau, estNiveauActuel } from '../../programme/grades/level-exams';
import { brouillonDe, type BrouillonNote, champsDe } from './evaluation-draft';

export interface NoteOuverte {
  /** One for all its tries. */
  id: string;
  note: BrouillonNote;
  /** The mark that it changes, as it stood when the form was filled in; a new one without. */
  modifiee: Evaluation | null;
  /** What earlier tries have sent: one may have arrived, though its answer is lost. */
  essais: readonly BrouillonNote[];
}

interface Personnes {
  studentId: string;
  teacherId: string;
}

/** `sansPassage`: it closes a level, but not the one at which the student is. */
type Enregistree = { success: true; sansPassage: boolean } | Failure | Overtaken<Evaluation>;

/** Of an earlier mark only what was changed is written; nothing, when another device has changed the same. */
export async function enregistrerNote(ouverte: NoteOuverte, { studentId, teacherId }: Personnes): Promise<Enregistree> {
  const { id, note, modifiee, essais } = ouverte;
  const echec = (lue: Failure): Failure => ({ ...lue, error: mayBeDone(lue) ? lue.error : '' });
  const vues = [...(modifiee ? [brouillonDe(modifiee)] : []), ...essais].map(champsDe);
  const lue = vues.length > 0 ? await fetchEvaluation(id) : ({ success: true, data: null } as const);
  if (!lue.success) return echec(lue);
  const stockee = lue.data;
  if (modifiee && !stockee) return refusal(''); // deleted meanwhile

  const ecrits = champsDe(note);
  const stockes = stockee ? champsDe(brouillonDe(stockee)) : ecrits;
  const vue = vues.find((une) => sameValue(une, stockes)) ?? vues[0] ?? ecrits;
  const { merged: champs, changes, clash } = mergedSince(vue, ecrits, stockes);
  if (stockee && clash) return overtaken(stockee);

  let isLevelExam: boolean | undefined = false;
  let sansPassage = false;
  if (stockee?.levelValidated) {
    isLevelExam = undefined; // the student has moved on with it: what is stored stays
  } else if (clotUnNiveau(champs)) {
    const niveau = await fetchStudentProgramLevel(studentId);
    if (!niveau.success) return echec(niveau);
    isLevelExam = estNiveauActuel(champs, niveau.data);
    sansPassage = !isLevelExam;
  }
  // The mark goes along each time: an earlier try may have changed it here, and not yet on the hand-in.
  const { writtenScore } = champs;
  const enregistree = stockee
    ? await updateEvaluation(id, { ...changes, writtenScore, isLevelExam }, stockee.updatedAt)
    : await createEvaluation({ id, studentId, teacherId, ...champs, isLevelExam });
  return enregistree.success ? { success: true, sansPassage } : enregistree;
}
