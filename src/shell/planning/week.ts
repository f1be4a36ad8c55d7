import type { Course } from '../../core/lessons/course';

export function memeJour(a: Date, b: Date): boolean {
  return a.toDateString() === b.toDateString();
}

export type EtatCarte = 'scheduled' | 'waiting' | 'done' | 'reported';

const REPORTES: ReadonlySet<Course['status']> = new Set([
  'reported',
  'rescheduled',
  'absent_justified',
  'platform_issue',
  'rattrapage',
]);

type Deplace = Pick<
  Course,
  'status' | 'absenceKind' | 'isCompensatoryFor' | 'rescheduledFromDate' | 'rescheduleKind' | 'awaitsAnswer'
>;

/** What a lesson's card says of it. One added at the end of the session reads as an ordinary one. */
export function etatCarteCours(cours: Deplace): EtatCarte {
  if (cours.awaitsAnswer) return 'waiting';
  if (cours.status === 'done' || cours.status === 'absent_unjustified' || cours.absenceKind === 'alone') return 'done';
  const deplace = Boolean(cours.isCompensatoryFor || cours.rescheduledFromDate);
  if (deplace && cours.rescheduleKind !== 'end_of_session') return 'reported';
  return REPORTES.has(cours.status) ? 'reported' : 'scheduled';
}
