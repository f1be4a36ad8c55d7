import type { AuthUser } from '../auth/auth-user';

/** The paths of the student space. */
export const STUDENT_ROUTES = [
  '/dashboard',
  '/my-sessions',
  '/eval-test',
  '/my-planning',
  '/my-payments',
  '/my-tracking',
  '/my-books',
  '/my-exams',
  '/my-homework',
  '/my-rattrapages',
  '/my-ratings',
  '/my-files',
  '/my-grades',
  '/my-boards',
  '/my-attestations',
  '/my-reports',
  '/support',
  '/my-profile',
] as const;

/** The link to a page in this person's space: a child's, or the parent's own. */
export const dansLEspaceDe = (personne: string, chemin: string) =>
  `/parent-dashboard?enfant=${personne}&vers=${encodeURIComponent(chemin)}`;

/** Whether a person has a student space of their own. */
export function estEspaceEleve(user: Pick<AuthUser, 'role' | 'alsoStudent'> | null | undefined): boolean {
  return user?.role === 'student' || (user?.role === 'parent' && user.alsoStudent === true);
}
