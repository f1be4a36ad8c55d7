import { trueNow } from '../time/true-time';
import { annonceeManquee } from './attendance';
import type { Course } from './course';

export const OUVERTURE_COURS_AVANT_MIN = 15;
export const FERMETURE_COURS_APRES_MIN = 5;
const MINUTE = 60_000;
const DUREE_HABITUELLE_MIN = 60;

/** A lesson that has begun stays the next one until its end, even when it is confirmed early. */
const STATUTS_PROCHAIN_COURS: ReadonlySet<Course['status']> = new Set([
  'scheduled',
  'done',
  'absent_justified',
  'absent_unjustified',
]);

type Lecon = Pick<Course, 'date' | 'durationMin' | 'status' | 'absenceKind' | 'rescheduledToDate'>;

export function dureeCours(cours: Pick<Course, 'durationMin'>): number {
  return cours.durationMin || DUREE_HABITUELLE_MIN;
}

/** The end of a lesson in milliseconds; not a number when the date can't be read. */
export function finCours(date: string, dureeMin: number): number {
  return Date.parse(date) + dureeMin * MINUTE;
}

/**
 * The room is open from 15 minutes before the start to 5 after the end. An unreadable date closes no room; a missing
 * duration opens none (`dureeCours` knows the usual one).
 */
export function dansFenetreCours(date: string, dureeMin: number | null | undefined, maintenant = trueNow()): boolean {
  if (dureeMin == null) return false;
  const tropTot = maintenant < Date.parse(date) - OUVERTURE_COURS_AVANT_MIN * MINUTE;
  return !tropTot && !coursTermine(date, dureeMin, maintenant);
}

export function coursTermine(date: string, dureeMin: number, maintenant = trueNow()): boolean {
  return maintenant > finCours(date, dureeMin) + FERMETURE_COURS_APRES_MIN * MINUTE;
}

/** The lesson to offer for joining now: the first of those not ended, else the one that ended last. */
export function coursEnDirect<T extends Lecon>(cours: readonly T[], maintenant = trueNow()): T | undefined {
  const fin = (c: T) => finCours(c.date, dureeCours(c));
  const ouverts = cours.filter(
    (c) =>
      c.status !== 'reported' &&
      !annonceeManquee(c) &&
      !c.rescheduledToDate &&
      dansFenetreCours(c.date, dureeCours(c), maintenant),
  );
  const enCours = ouverts.filter((c) => fin(c) > maintenant);
  return enCours.length > 0
    ? enCours.reduce((a, b) => (Date.parse(b.date) < Date.parse(a.date) ? b : a))
    : ouverts.reduce<T | undefined>((a, b) => (a && fin(a) >= fin(b) ? a : b), undefined);
}

/** The next lesson, or the one that runs. A moved one is told by the lesson that stands where it went. */
export function prochainCours<T extends Lecon>(cours: readonly T[], maintenant = trueNow()): T | null {
  const [prochain] = cours
    .filter((c) => {
      if (c.rescheduledToDate || finCours(c.date, Math.max(0, dureeCours(c))) <= maintenant) return false;
      const commence = Date.parse(c.date) <= maintenant;
      return c.status === 'scheduled' || (commence && STATUTS_PROCHAIN_COURS.has(c.status) && !annonceeManquee(c));
    })
    .sort((a, b) => Date.parse(a.date) - Date.parse(b.date));
  return prochain ?? null;
}

/** The lessons still to come, earliest first. */
export function coursAVenir<T extends Lecon>(cours: readonly T[], maintenant = trueNow()): T[] {
  return cours
    .filter((c) => c.status === 'scheduled' && !c.rescheduledToDate && Date.parse(c.date) >= maintenant)
    .sort((a, b) => Date.parse(a.date) - Date.parse(b.date));
}
