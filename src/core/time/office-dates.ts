import { FUSEAU_REFERENCE } from './paris';

const JOUR = { weekday: 'long', day: '2-digit', month: 'long' } as const;
const HEURE = { hour: '2-digit', minute: '2-digit' } as const;

/** In the words of the office and on its clock, whoever reads it. */
function auBureau(format: Intl.DateTimeFormatOptions) {
  return (instant: Date) => instant.toLocaleString('fr-FR', { timeZone: FUSEAU_REFERENCE, ...format });
}

/** "jeudi 12 mars" */
export const jourDuBureau = auBureau(JOUR);

/** "jeudi 12 mars à 18:00" */
export const momentDuBureau = auBureau({ ...JOUR, ...HEURE });

/** "12 mars, 18:00" */
export const momentCourtDuBureau = auBureau({ day: '2-digit', month: 'short', ...HEURE });
