import {
  decalerGrilleHebdo,
  decalerHeure,
  decalerHoraireHebdo,
  ecartAvecParis,
  type GrilleHebdo,
  type HoraireHebdo,
  makeParisDate,
  parisDateParts,
} from './paris';

/**
 * Weekly times have no date, so a whole week moves by one difference: that of the day seven days from now. In the week
 * of a clock change it is already the one that will last.
 */
function dansSeptJours(maintenant: Date): Date {
  const { year, month, day } = parisDateParts(maintenant);
  return makeParisDate(year, month, day + 7, 12, 0);
}

function decaler<S extends HoraireHebdo>(creneau: S, minutes: number): S {
  const { dow, minuteOfDay } = decalerHoraireHebdo(creneau.dow, creneau.hour * 60 + creneau.minute, minutes);
  return { ...creneau, dow, hour: Math.floor(minuteOfDay / 60), minute: minuteOfDay % 60 };
}

export function creneauVersFuseau<S extends HoraireHebdo>(creneau: S, zone: string, maintenant: Date): S {
  return decaler(creneau, ecartAvecParis(zone, dansSeptJours(maintenant)));
}

export function creneauVersParis<S extends HoraireHebdo>(creneau: S, zone: string, maintenant: Date): S {
  return decaler(creneau, -ecartAvecParis(zone, dansSeptJours(maintenant)));
}

/** The same for a time that is kept every day, such as a prayer's. */
export function heureVersFuseau(heure: string, zone: string, maintenant: Date): string {
  return decalerHeure(heure, ecartAvecParis(zone, dansSeptJours(maintenant)));
}

/** The same for a teacher's whole week. */
export function semaineVersFuseau<G extends GrilleHebdo>(semaine: G, zone: string, maintenant: Date) {
  return decalerGrilleHebdo(zone, semaine, dansSeptJours(maintenant));
}
