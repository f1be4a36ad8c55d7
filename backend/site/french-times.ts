import { parisDateParts } from '../../src/core/time/paris';

// The forms in which notices are stored: the app finds days and hours in them again, to show them in other languages.

const JOUR = new Intl.DateTimeFormat('fr-FR', {
  timeZone: 'Europe/Paris',
  weekday: 'long',
  day: 'numeric',
  month: 'long',
});

/** "lundi 3 mars" */
export const jourFr = (instant: Date) => JOUR.format(instant);

/** "18:00", or with another sign "18h00" */
export function heureFr(instant: Date, separateur = ':'): string {
  const { hour, minute } = parisDateParts(instant);
  return [hour, minute].map((n) => String(n).padStart(2, '0')).join(separateur);
}

/** "lundi 3 mars à 18h00" */
export const momentFr = (instant: Date) => `${jourFr(instant)} à ${heureFr(instant, 'h')}`;
