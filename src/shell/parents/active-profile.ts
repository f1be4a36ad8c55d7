import { keep, readKeptRecord } from '../../core/client/device-storage';
import { PERSONNE_MOI } from '../place';

const CLE = 'nuvrel-active-profile';

/** The person chosen in this tab; null when nothing is stored for this user. */
export function lireProfilActif(userId: string): string | null {
  const choix = readKeptRecord(CLE, 'sessionStorage') as Record<string, unknown> | null;
  const id = choix?.userId === userId ? choix.activeProfileId : null;
  return typeof id === 'string' && id ? id : null;
}

export function ecrireProfilActif(userId: string, activeProfileId: string): void {
  keep(CLE, { userId, activeProfileId }, 'sessionStorage');
}

/** The stored choice as the shell names persons: the parent's own space, a child, or nothing. */
export function personneChoisie(userId: string): string | null {
  const id = lireProfilActif(userId);
  return id === userId ? PERSONNE_MOI : id;
}
