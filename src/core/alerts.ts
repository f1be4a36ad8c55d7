export interface OptionsAlerte {
  title?: string;
  kind?: string;
  /** The shell that shows alerts may not stand yet: it finds this one when it does. */
  auDebut?: boolean;
}

let enAttente: object[] = [];

/** What was to be said as soon as somebody can show it; given once. */
export function alertesEnAttente<T>(): T[] {
  const dites = enAttente as T[];
  enAttente = [];
  return dites;
}

/**
 * Asks whoever shows alerts to show this one. What is said while somebody signs in comes in every language, by its code:
 * that of the account isn't known yet.
 */
export function afficherAlerte(
  message: string | Readonly<Record<string, string>> | null | undefined,
  { title, kind = 'info', auDebut }: OptionsAlerte = {},
): void {
  if (typeof window === 'undefined') return;
  const detail = { message: message || 'Une erreur est survenue.', title, kind };
  const entendue = !window.dispatchEvent(new CustomEvent('nuvrel:alert-modal', { detail, cancelable: true }));
  if (auDebut && !entendue) enAttente.push(detail);
}
