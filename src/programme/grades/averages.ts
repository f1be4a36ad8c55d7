import { grouper } from '../../core/grouped';
import { moyenne } from '../levels/grade-scale';
import type { Evaluation } from './evaluations-service';

type Notes = Pick<Evaluation, 'writtenScore' | 'oralScore'>;

export interface Moyennes {
  ecrit: number | null;
  oral: number | null;
  /** Of all marks, written and oral: an exam with both counts twice. */
  generale: number | null;
}

export function moyennes(evaluations: readonly Notes[]): Moyennes {
  const ecrits = evaluations.map(({ writtenScore }) => writtenScore);
  const oraux = evaluations.map(({ oralScore }) => oralScore);
  return { ecrit: moyenne(ecrits), oral: moyenne(oraux), generale: moyenne([...ecrits, ...oraux]) };
}

/** The exams of each month ("2026-12"), in the order given. */
export function parMois<T extends Pick<Evaluation, 'examDate'>>(evaluations: readonly T[]): [mois: string, T[]][] {
  return grouper(evaluations, ({ examDate }) => examDate.slice(0, 7));
}
