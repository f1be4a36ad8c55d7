import type { AppLinkTarget } from './app-links';
import type { ShellSection } from './sections';

/** A parent's own student space, among the persons that the parent can view. */
export const PERSONNE_MOI = 'moi';

/** Where the user is: the state of one shell. */
export interface Lieu {
  section: ShellSection;
  /** The open hosted page, in the section "page". */
  page: string | null;
  /** Where the back button of a page leads. */
  retour: ShellSection;
  /** Whose space is shown: `PERSONNE_MOI`, a child's id, or nobody yet. */
  personne: string | null;
}

export function lieuInitial(parent: boolean): Lieu {
  return { section: 'accueil', page: null, retour: 'accueil', personne: parent ? null : PERSONNE_MOI };
}

export function ouvrirSection(lieu: Lieu, section: ShellSection): Lieu {
  return { ...lieu, section, page: null };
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
  return { section: 'page', page: cible.chemin, retour, personne };
}
