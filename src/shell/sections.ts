import type { Role } from '../core/auth/auth-user';

/** Where the user is in the shell; "page" while a hosted page is open. */
export type ShellSection =
  | 'accueil'
  | 'planning'
  | 'devoirs'
  | 'suivi'
  | 'absences'
  | 'notifications'
  | 'support'
  | 'page';

export const SECTIONS_PROFESSEUR: readonly ShellSection[] = [
  'accueil',
  'planning',
  'devoirs',
  'notifications',
  'support',
];
export const SECTIONS_ELEVE: readonly ShellSection[] = [
  'accueil',
  'planning',
  'devoirs',
  'suivi',
  'absences',
  'notifications',
  'support',
];

/** Reached from the home on a phone, whose bar has room for five. */
export const SECTIONS_HORS_TELEPHONE: ReadonlySet<ShellSection> = new Set(['suivi', 'absences']);

/** Lists that are read from top to bottom: a line no longer than the eye follows. */
export const SECTIONS_A_LIRE: ReadonlySet<ShellSection> = new Set([
  'planning',
  'devoirs',
  'suivi',
  'absences',
  'notifications',
]);

export function sectionsDuRole(role: Role): readonly ShellSection[] {
  return role === 'teacher' ? SECTIONS_PROFESSEUR : SECTIONS_ELEVE;
}
