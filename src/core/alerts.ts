export interface OptionsAlerte {
  title?: string;
  kind?: string;
}

/** Asks whoever shows alerts to show this one. */
export function afficherAlerte(message: string | null | undefined, { title, kind = 'info' }: OptionsAlerte = {}): void {
  if (typeof window === 'undefined') return;
  const detail = { message: message || 'Une erreur est survenue.', title, kind };
  window.dispatchEvent(new CustomEvent('nuvrel:alert-modal', { detail }));
}
