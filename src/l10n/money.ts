/** A half goes up, also one that a computed number misses by a hair: 82.515 is 8251.499… hundredths. */
export function auCentime(montant: number): number {
  return Math.round(Number((montant * 100).toFixed(6))) / 100 || 0;
}

/** "45.50 EUR" */
export function ecrireMontant(montant: number, devise?: string | null): string {
  return `${auCentime(montant).toFixed(2)} ${devise || 'EUR'}`;
}

/** As inside a sentence, on one line and without needless zeros: "45.5 EUR", "120 EUR". */
export function ecrireMontantCourt(montant: number, devise?: string | null): string {
  return `${auCentime(montant)}\u00a0${devise || 'EUR'}`;
}
