import { keep, readKeptRecord } from '../../core/device-storage';

/** How many alerts a device remembers having shown. */
const MAX_ALERTES_VUES = 400;

/** The keys already signalled on this device; null when there is no list yet, or none that can be read. */
export function lireAlertesVues(cle: string): Set<string> | null {
  const vues = readKeptRecord(cle);
  return Array.isArray(vues) ? new Set(vues.filter((vue) => typeof vue === 'string')) : null;
}

export function enregistrerAlertesVues(cle: string, vues: ReadonlySet<string>): void {
  keep(cle, [...vues].slice(-MAX_ALERTES_VUES)); // without storage every poll is a first one, and stays silent
}
