import type { AuthUser, Role } from '../core/auth/auth-user';
import { lienCibleDeNotification, stripNotifLocale } from '../core/notifications/focus-links';
import type { UserNotification } from '../core/notifications/notifications-service';
import { dansLEspaceDe, STUDENT_ROUTES } from '../core/parents/student-space';
import { estPageDuSite } from './pages/site-pages';
import type { ShellSection } from './sections';

/** What a path means in the app. */
export type AppLinkTarget =
  | { type: 'ecran'; section: ShellSection; enfantId?: string }
  | { type: 'page'; chemin: string; enfantId?: string; focus?: string }
  | { type: 'site'; chemin: string };

export const SECTIONS_BY_PATH: readonly (readonly [prefix: string, section: ShellSection])[] = [
  ['/my-planning', 'planning'],
  ['/planning', 'planning'],
  ['/dashboard', 'accueil'],
  ['/my-homework', 'devoirs'],
  ['/homework', 'devoirs'],
  ['/my-tracking', 'suivi'],
  ['/absences', 'absences'],
  ['/support', 'support'],
  ['/my-support', 'support'],
  ['/my-notifications', 'notifications'],
];

export const SECTIONS_BY_TAB: Readonly<Record<string, ShellSection | undefined>> = {
  tracking: 'suivi',
  homework: 'devoirs',
  planning: 'planning',
};

export function sectionForPath(path: string): ShellSection | null {
  const nu = sansParametres(path);
  return SECTIONS_BY_PATH.find(([prefixe]) => sous(nu, prefixe))?.[1] ?? null;
}

/** A return path is followed only inside the student space. */
export function safeReturnPath(path: string | null | undefined): string {
  const valeur = (path ?? '').trim();
  const sur = valeur.startsWith('/') && !valeur.startsWith('//');
  return sur && STUDENT_ROUTES.some((route) => sous(sansParametres(valeur), route)) ? valeur : '/dashboard';
}

/** The office's answers send families to the teachers' page of requests, too: theirs has another address. */
const desFamilles = (chemin: string) => chemin.replace(/^\/my-requests(?=[?#]|$)/, '/my-rattrapages');

/** For whom a notice is written. */
export type Lecteur = Pick<AuthUser, 'id' | 'role' | 'alsoStudent'>;

/**
 * Where a notice leads. One about a child names it: to a parent who studies, too, any other speaks of the own lessons and
 * bills, whichever child's space is open.
 */
export function lienDAvis(
  { link, metadata }: Pick<UserNotification, 'link' | 'metadata'>,
  { id, role, alsoStudent }: Lecteur,
): string | null {
  const lien = lienCibleDeNotification(link, metadata);
  const chemin = desFamilles(stripNotifLocale(lien ?? ''));
  const deLEspace = role === 'parent' && alsoStudent && safeReturnPath(chemin) === chemin;
  return deLEspace ? dansLEspaceDe(id, chemin) : lien;
}

export function resolveAppLink(link: string, role: Role): AppLinkTarget {
  const lu = stripNotifLocale(link);
  const chemin = role === 'teacher' ? lu : desFamilles(lu);
  if (chemin.startsWith('/parent-dashboard')) return cibleDuParent(chemin);
  const section = sectionForPath(chemin);
  if (section) return { type: 'ecran', section };
  const page = sansParametres(chemin);
  return estPageDuSite(page) ? { type: 'page', chemin: page, ...nommeDans(page, chemin) } : { type: 'site', chemin };
}

/** A bill to pay, a mark to save: another one in its place would do harm. All other pages show what they have. */
const PAGES_QUI_VISENT = ['/my-payments', '/my-students'];

/** What the page shows first. */
function nommeDans(page: string, ...liens: string[]): { focus?: string } {
  const focus = PAGES_QUI_VISENT.includes(page) && liens.map((lien) => parametresDe(lien).get('focus')).find(Boolean);
  return focus ? { focus } : {};
}

/** A link to the parent's page names a child and a place in the child's space, or a tab, or just the page. */
function cibleDuParent(chemin: string): AppLinkTarget {
  const parametres = parametresDe(chemin);
  const enfantId = parametres.get('enfant');
  if (enfantId) {
    const vers = safeReturnPath(desFamilles(parametres.get('vers') ?? ''));
    const section = sectionForPath(vers);
    if (section) return { type: 'ecran', section, enfantId };
    const page = sansParametres(vers);
    if (estPageDuSite(page)) return { type: 'page', chemin: page, enfantId, ...nommeDans(page, vers, chemin) };
  }
  const onglet = parametres.get('tab') ?? '';
  const section = Object.hasOwn(SECTIONS_BY_TAB, onglet) ? SECTIONS_BY_TAB[onglet] : undefined;
  return section ? { type: 'ecran', section } : { type: 'page', chemin: '/parent-dashboard' };
}

/** A parameter ends at the fragment, and at a second question mark. */
function parametresDe(chemin: string): URLSearchParams {
  return new URLSearchParams(chemin.split('#')[0]!.split('?')[1] ?? '');
}

function sansParametres(chemin: string): string {
  return chemin.split(/[?#]/, 1)[0]!;
}

function sous(chemin: string, prefixe: string): boolean {
  return chemin === prefixe || chemin.startsWith(`${prefixe}/`);
}
