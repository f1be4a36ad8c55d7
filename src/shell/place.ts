import type { AppLinkTarget } from './app-links';
import { SECTIONS_HORS_TELEPHONE, type ShellSection } from './sections';

/** Where the user is: the state of one shell. */
export interface Lieu {
  section: ShellSection;
  /** The open hosted page, in the section "page". */
  page: string | null;
  /** What a link names there. */
  focus: string | null;
  /** Where the way back leads: from a page, and on a phone from a section that its bar lacks. */
  retour: ShellSection;
  /** Whose student space a parent sees: a child's id, the parent's own, or nobody's yet. */
  personne: string | null;
}

export const LIEU_INITIAL: Lieu = { section: 'accueil', page: null, focus: null, retour: 'accueil', personne: null };

export function ouvrirSection(lieu: Lieu, section: ShellSection): Lieu {
  const depuis = lieu.section === 'page' ? lieu.retour : lieu.section;
  return {
    ...lieu,
    section,
    page: null,
    focus: null,
    retour: SECTIONS_HORS_TELEPHONE.has(depuis) ? 'accueil' : depuis,
  };
}

/** Follows a link inside the app. A section that the role lacks leads to the home. */
export function suivreLien(
  lieu: Lieu,
  cible: Exclude<AppLinkTarget, { type: 'site' }>,
  role: { parent: boolean; sections: readonly ShellSection[] },
): Lieu {
  const personne = (role.parent && cible.enfantId) || lieu.personne;
  if (cible.type === 'ecran') {
    const section = role.sections.includes(cible.section) ? cible.section : 'accueil';
    return ouvrirSection({ ...lieu, personne }, section);
  }
  // From one page to the next, the way back stays.
  const retour = lieu.section === 'page' ? lieu.retour : lieu.section;
  return { section: 'page', page: cible.chemin, focus: cible.focus ?? null, retour, personne };
}
