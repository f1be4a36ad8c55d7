/** The pages of the web site that the shell hosts. */
const CHEMINS = [
  '/my-sessions',
  '/eval-test',
  '/my-grades',
  '/my-homework',
  '/my-files',
  '/my-exams',
  '/my-books',
  '/my-payments',
  '/my-rattrapages',
  '/my-reports',
  '/my-attestations',
  '/my-ratings',
  '/my-testimonial',
  '/support',
  '/parent-dashboard',
  '/my-info-messages',
  '/my-profile',
  '/my-students',
  '/my-validations',
  '/homework',
  '/exams-to-send',
  '/teacher-library',
  '/my-requests',
  '/my-absence-request',
  '/my-prayer-requests',
  '/my-support',
  '/my-salary',
] as const;

/**
 * The union of the exact strings above, which "as const" keeps from widening to string.
 */
export type CheminDePage = (typeof CHEMINS)[number];

/**
 * Narrows the type for the caller. The match is exact: '/my-files' passes, '/my-files/' and
 * '/my-planning' don't. The cast is needed because includes on the literal list would accept only
 * its own members.
 */
export function estPageDuSite(chemin: string): chemin is CheminDePage {
  return (CHEMINS as readonly string[]).includes(chemin);
}
