import type { RatingCriterion } from './course-rating-service';

/** The mean to one decimal, halves upward; null of none. Takes whole numbers and marks with one decimal. */
export function moyenneAvis(notes: readonly number[]): number | null {
  if (notes.length === 0) return null;
  // In tenths: 4.3 and 4.8 make 4.6, which a sum of fractions could miss.
  const dixiemes = notes.reduce((somme, note) => somme + Math.round(note * 10), 0);
  return Math.round(dixiemes / notes.length) / 10;
}

/** The mark of one rating: the mean of its four criteria. */
export function noteAvis({ punctuality, pedagogy, patience, connection }: Record<RatingCriterion, number>): number {
  return moyenneAvis([punctuality, pedagogy, patience, connection])!;
}
