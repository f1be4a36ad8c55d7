import { makeParisDate, parisDateParts, parisDayOfWeek } from '../time/paris';
import type { LessonStatus } from './course';

/** What the quota upkeep reads of a lesson. */
export interface CoursDeSession {
  id: string;
  course_date: string;
  duration_min: number | null;
  status: LessonStatus;
  original_date: string | null;
}

export interface CoursPrevu {
  course_date: string;
  duration_min: number;
}

const JOURS_MAX = 365 * 2;

const instant = (texte: string) => Date.parse(texte);

/** The lessons that count: not cancelled, and not moved to another date, where the replacement counts. */
export function coursQuiComptent(cours: readonly CoursDeSession[]): CoursDeSession[] {
  const maintenus = cours.filter((c) => c.status !== 'cancelled');
  return maintenus.filter(
    (c) =>
      !maintenus.some(
        (autre) => autre !== c && autre.original_date && instant(autre.original_date) === instant(c.course_date),
      ),
  );
}

/** Planned lessons to cancel so that no more than the paid number remain: the latest first. */
export function coursEnTrop(cours: readonly CoursDeSession[], nombre: number, maintenant: number): CoursDeSession[] {
  return coursQuiComptent(cours)
    .filter((c) => c.status === 'scheduled' && instant(c.course_date) > maintenant)
    .sort((a, b) => instant(b.course_date) - instant(a.course_date))
    .slice(0, nombre);
}

interface Creneau {
  dow: number;
  hour: number;
  minute: number;
  duree: number;
  fois: number;
}

/** The weekly Paris times of the lessons still planned, the most frequent first. */
function rythmeHebdo(cours: readonly CoursDeSession[], maintenant: number): Creneau[] {
  const rythme = new Map<string, Creneau>();
  for (const c of cours) {
    if (c.status !== 'scheduled' || instant(c.course_date) <= maintenant) continue;
    const debut = new Date(c.course_date);
    const { hour, minute } = parisDateParts(debut);
    const creneau = { dow: parisDayOfWeek(debut), hour, minute, duree: c.duration_min || 60 };
    const cle = Object.values(creneau).join(':');
    rythme.set(cle, { ...creneau, fois: (rythme.get(cle)?.fois ?? 0) + 1 });
  }
  return [...rythme.values()].sort((a, b) => b.fois - a.fois);
}

/**
 * The lessons that continue the session's weekly rhythm after its last lesson, until the missing number is reached;
 * null when no lesson is left to take the rhythm from.
 */
export function coursManquants(
  cours: readonly CoursDeSession[],
  nombre: number,
  finDeSession: string | null,
  maintenant: number,
): CoursPrevu[] | null {
  const rythme = rythmeHebdo(cours, maintenant);
  if (rythme.length === 0) return null;

  const tenusOuPrevus = coursQuiComptent(cours)
    .filter((c) => c.status === 'scheduled' || c.status === 'done')
    .map((c) => instant(c.course_date));
  const dernier = tenusOuPrevus.length > 0 ? Math.max(...tenusOuPrevus) : instant(finDeSession ?? '') || maintenant;
  const { year, month, day } = parisDateParts(new Date(dernier));

  const prevus: CoursPrevu[] = [];
  for (let ecart = 1; ecart <= JOURS_MAX && prevus.length < nombre; ecart++) {
    const dow = new Date(Date.UTC(year, month - 1, day + ecart)).getUTCDay();
    for (const creneau of rythme.filter((c) => c.dow === dow).slice(0, nombre - prevus.length)) {
      const debut = makeParisDate(year, month, day + ecart, creneau.hour, creneau.minute);
      prevus.push({ course_date: debut.toISOString(), duration_min: creneau.duree });
    }
  }
  return prevus;
}
