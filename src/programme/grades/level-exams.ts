import { NOTE_MIN_NIVEAU } from '../levels/attestation-parcours';
import { moyenne } from '../levels/grade-scale';
import { type LevelScale, niveauNuvrelNumerique, partieCloture } from '../levels/study-programs';
import type { Evaluation, EvaluationFields } from './evaluations-service';

/** Whether the exam closes a level of the centre's own programme: it then counts for the student's level. */
export function clotUnNiveau({ programId, examPart }: EvaluationFields): boolean {
  return programId === 'nuvrel' && partieCloture(examPart);
}

/** Whether it is the level at which the student is, or the first one that is known. */
export function estNiveauActuel({ level }: EvaluationFields, actuel: LevelScale | null): boolean {
  const niveau = niveauNuvrelNumerique(level);
  return niveau !== null && (actuel === null || niveau === actuel);
}

/** Whether the student moves on as soon as a teacher saves this mark as that of a level exam. */
export function feraitPasser(evaluation: Evaluation, actuel: LevelScale | null): boolean {
  const { levelValidated, writtenScore, oralScore } = evaluation;
  const note = moyenne([writtenScore, oralScore]);
  const reussie = note !== null && note >= NOTE_MIN_NIVEAU;
  return !levelValidated && reussie && clotUnNiveau(evaluation) && estNiveauActuel(evaluation, actuel);
}
