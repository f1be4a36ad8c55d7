import { grouper } from '../../core/grouped';
import {
  isCurrentParisMonthOrUnlocked,
  parisMonthKey,
  validationWindowExpired,
} from '../../core/lessons/confirmation-deadline';
import type { Course } from '../../core/lessons/course';
import { dureeCours, finCours } from '../../core/lessons/lesson-window';

export interface MoisDeCours {
  /** "2026-03" */
  mois: string;
  cours: Course[];
  confirmes: number;
  nonConfirmes: number;
}

export interface CoursClasses {
  /** The oldest first; some may be locked. */
  aConfirmer: Course[];
  /** Those of which the teacher or the office has said what became of them. */
  recents: number;
  total: number;
  /** The newest month first, and in it the newest lesson. */
  historique: MoisDeCours[];
}

/** Each month starts from zero, but a lesson whose time isn't over when the month turns can still be confirmed. */
function estDuMois({ date, durationMin, validationUnlockedUntil }: Course, maintenant: number): boolean {
  return (
    isCurrentParisMonthOrUnlocked(date, validationUnlockedUntil, maintenant) ||
    !validationWindowExpired(date, validationUnlockedUntil, durationMin, maintenant)
  );
}

/** How many of a teacher's lessons are over and can still be confirmed: who doesn't, isn't paid. */
export function nombreAConfirmer(cours: readonly Course[], maintenant: number): number {
  return classerCours(cours, maintenant).aConfirmer.filter(
    (un) =>
      finCours(un.date, dureeCours(un)) <= maintenant &&
      !validationWindowExpired(un.date, un.validationUnlockedUntil, un.durationMin, maintenant),
  ).length;
}

/** Sorts a teacher's past lessons. */
export function classerCours(cours: readonly Course[], maintenant: number): CoursClasses {
  const passes = cours
    .filter(({ date, status }) => Date.parse(date) <= maintenant && status !== 'paused')
    .sort((a, b) => Date.parse(a.date) - Date.parse(b.date));
  const aConfirmer: Course[] = [];
  const archives: Course[] = [];
  for (const passe of passes) {
    if (passe.rescheduledToDate || passe.status === 'reported') continue;
    (passe.status === 'scheduled' && estDuMois(passe, maintenant) ? aConfirmer : archives).push(passe);
  }

  const confirmesDe = (liste: Course[]) => liste.filter(({ status }) => status !== 'scheduled').length;
  return {
    aConfirmer,
    recents: confirmesDe(archives),
    total: passes.length,
    historique: grouper(archives.toReversed(), ({ date }) => parisMonthKey(date)).map(([mois, liste]) => {
      const confirmes = confirmesDe(liste);
      return { mois, cours: liste, confirmes, nonConfirmes: liste.length - confirmes };
    }),
  };
}
