import { STAFF_SITE_URL, STUDENT_SITE_URL } from '../settings';

/** The staff site, which also answers the app's "/api/" calls. */
export const SITE_BUREAU = STAFF_SITE_URL;

const ESPACES: Record<string, 'staff' | 'student' | undefined> = {
  admin: 'staff',
  agent_male: 'staff',
  agent_female: 'staff',
  teacher: 'staff',
  student: 'student',
  parent: 'student',
};

export function espaceDuRole(role: string | null | undefined): 'staff' | 'student' | null {
  return ESPACES[role ?? ''] ?? null;
}

/** The web site that a person of this role uses. */
export function siteDuRole(role: string | null | undefined): string {
  return espaceDuRole(role) === 'student' ? STUDENT_SITE_URL : STAFF_SITE_URL;
}

/** From now on every request written as "/api/…" goes to the staff site. */
export function redirigerApiVersSite(): void {
  const envoyer = window.fetch.bind(window);
  window.fetch = (cible, options) =>
    envoyer(typeof cible === 'string' && cible.startsWith('/api/') ? SITE_BUREAU + cible : cible, options);
}
