/** How students rate a teacher, and the place in the month's ranking: men and women have one each. */
export interface RangProfesseur {
  /** The mean of so many `avis`, out of 5; null without any. */
  note: number | null;
  avis: number;
  /** 1 is the first; null for who isn't ranked. */
  rang: number | null;
  total: number;
  femme: boolean;
  /** Out of 100. */
  score: number | null;
  heures: number;
  /** Out of `ASSIDUITE_MAX`. */
  assiduite: number;
}

export const ASSIDUITE_MAX = 30;

export function mapRank(answer: Record<string, unknown>): RangProfesseur {
  const number = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : null);
  const note = number(answer.avis) ? number(answer.note) : null;
  return {
    note,
    avis: note === null ? 0 : number(answer.avis)!,
    rang: (answer.classe === true && number(answer.rang)) || null,
    total: number(answer.total) ?? 0,
    femme: answer.genre === 'female',
    score: number(answer.score),
    heures: number(answer.heures) ?? 0,
    assiduite: number(answer.assiduite) ?? 0,
  };
}
