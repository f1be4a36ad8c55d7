import type { ShellSection } from '../sections';

/** What decides whose space a parent sees. */
export interface Famille {
  parentId: string;
  /** The parent studies too, and so has a student space. */
  etudie: boolean;
  /** The linked children; null until they are read. */
  enfants: readonly string[] | null;
  /** Whose space the shell has open: a child's, the parent's own, or nobody's yet. */
  choisi: string | null;
  section: ShellSection;
  /** The open hosted page. */
  page: string | null;
  /** The section in which the parent's page stands since there was no child: the form in it may be half filled in. */
  accueilli: ShellSection | null;
  /** On the profile page, the parent has chosen the own one. */
  profilChoisi: boolean;
}

/** Everybody has a profile, also a parent without a student space: that page alone offers it. */
const avecProfil = ({ page, etudie }: Famille) => page === '/my-profile' && !etudie;
const sonProfil = (f: Famille) => avecProfil(f) && (f.profilChoisi || f.enfants?.length === 0);

/** Neither a child nor an own space: the parent's page stands in every section. */
export const sansEspace = ({ enfants, etudie }: Famille) => enfants?.length === 0 && !etudie;
const chezLeParent = (f: Famille) => sansEspace(f) || (f.choisi === null && f.accueilli === f.section);

/** Whom the parent can choose between. */
export function espacesAOuvrir(f: Famille): string[] {
  return [...(f.etudie || avecProfil(f) ? [f.parentId] : []), ...(f.enfants ?? [])];
}

/** The one space that there is: it opens by itself. */
export function seulEspace(f: Famille): string | null {
  const espaces = [...(f.etudie ? [f.parentId] : []), ...(f.enfants ?? [])];
  return f.enfants && f.choisi === null && !chezLeParent(f) && espaces.length === 1 ? espaces[0]! : null;
}

/** The parent's page, the choice between the spaces, or somebody's space; null until the children are read. */
export function espaceVu(f: Famille): 'parent' | 'choix' | { de: string } | null {
  if (f.section === 'page' && f.page === '/parent-dashboard') return 'parent';
  if (!f.enfants) return null;
  if (sonProfil(f)) return { de: f.parentId };
  if (chezLeParent(f)) return 'parent';
  const ouvert = f.choisi !== null && (f.enfants.includes(f.choisi) || (f.etudie && f.choisi === f.parentId));
  return ouvert ? { de: f.choisi! } : 'choix';
}
