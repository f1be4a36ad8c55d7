/** How many alerts a device remembers having shown. */
const MAX_ALERTES_VUES = 400;

/** The keys already signalled on this device; null when there is no list yet, or none that can be read. */
export function lireAlertesVues(cle: string): Set<string> | null {
  try {
    const vues: unknown = JSON.parse(localStorage.getItem(cle) ?? 'null');
    return Array.isArray(vues) ? new Set(vues.filter((vue) => typeof vue === 'string')) : null;
  } catch {
    return null;
  }
}

export function enregistrerAlertesVues(cle: string, vues: ReadonlySet<string>): void {
  try {
    localStorage.setItem(cle, JSON.stringify([...vues].slice(-MAX_ALERTES_VUES)));
  } catch {
    // Without storage every poll is a first one, and stays silent.
  }
}
