export function auCentime(montant: number): number {
  return Math.round(montant * 100) / 100;
}

/** "45.50 EUR" */
export function ecrireMontant(montant: number, devise?: string | null): string {
  return `${auCentime(montant).toFixed(2)} ${devise || 'EUR'}`;
}

/** As inside a sentence, without needless zeros: "45.5 EUR", "120 EUR". */
export function ecrireMontantCourt(montant: number, devise?: string | null): string {
  return `${auCentime(montant)} ${devise || 'EUR'}`;
}
