import {
  decalerGrilleHebdo,
  decalerHeure,
  decalerHoraireHebdo,
  ecartAvecParis,
  type GrilleHebdo,
  type HoraireHebdo,
  jourCivil,
  makeParisDate,
  parisDateParts,
  parisDayOfWeek,
  partiesHoraires,
} from './paris';

// --- When weekly lessons are: what is read

/** An hour of weekly lessons on the clock of a zone. */
export interface HeureDeCours extends HoraireHebdo {
  /** "2027-03-29": the first lesson at that hour. */
  jour: string;
}

/** For how many weeks ahead a weekly time tells its hours. */
export const SEMAINES_DITES = 4;

/** The hour of the first of these lessons, then each other one as it comes: round a change of clocks there are several. */
export function heuresDeCours(cours: readonly Date[], zone: string): HeureDeCours[] {
  const heures = cours.map((date) => ({ ...partiesHoraires(date, zone), jour: jourCivil(date, zone) }));
  return heures.filter(({ dow, hour, minute }, i) => {
    const avant = heures[i - 1];
    return !avant || dow !== avant.dow || hour !== avant.hour || minute !== avant.minute;
  });
}

/** The same for a weekly Paris time, from a day on. */
export function heuresHebdo({ dow, hour, minute }: HoraireHebdo, zone: string, depuis: Date): HeureDeCours[] {
  const { year, month, day } = parisDateParts(depuis);
  const premier = day + ((dow - parisDayOfWeek(depuis) + 7) % 7);
  const cours = Array.from({ length: SEMAINES_DITES }, (_, semaine) =>
    makeParisDate(year, month, premier + 7 * semaine, hour, minute),
  );
  return heuresDeCours(cours, zone);
}

// --- A week without dates: what is chosen from

/**
 * All of it moves by one difference, there and back: the middle one of the six weeks round the day seven days from now. So
 * one that lasts three weeks or less, between the changes of two clocks, never leads to an hour that isn't kept.
 */
function jourTemoin(zone: string, maintenant: Date): Date {
  const { year, month, day } = parisDateParts(maintenant);
  const jours = Array.from({ length: 15 }, (_, i) => makeParisDate(year, month, day - 14 + 3 * i, 12, 0));
  const ecarts = jours.map((jour) => ecartAvecParis(zone, jour));
  const median = [...ecarts].sort((a, b) => a - b)[7]!;
  return jours[ecarts.indexOf(median)]!;
}

export function creneauVersParis<S extends HoraireHebdo>(creneau: S, zone: string, maintenant: Date): S {
  const ecart = ecartAvecParis(zone, jourTemoin(zone, maintenant));
  const { dow, minuteOfDay } = decalerHoraireHebdo(creneau.dow, creneau.hour * 60 + creneau.minute, -ecart);
  return { ...creneau, dow, hour: Math.floor(minuteOfDay / 60), minute: minuteOfDay % 60 };
}

/** A time that is kept every day, such as a prayer's. */
export function heureVersFuseau(heure: string, zone: string, maintenant: Date): string {
  return decalerHeure(heure, ecartAvecParis(zone, jourTemoin(zone, maintenant)));
}

/** A teacher's whole week. */
export function semaineVersFuseau<G extends GrilleHebdo>(semaine: G, zone: string, maintenant: Date) {
  return decalerGrilleHebdo(zone, semaine, jourTemoin(zone, maintenant));
}
