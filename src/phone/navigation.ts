let enAttente: string | null = null;

/** Asks the shell to open a path. Without a shell (start, sign-in) the last one asked for waits for it. */
export function allerA(chemin: string | null | undefined): void {
  const evenement = new CustomEvent('appli:aller', { detail: String(chemin ?? ''), cancelable: true });
  if (window.dispatchEvent(evenement)) enAttente = evenement.detail;
}

/** The shell follows every link from now on, and first the one that was waiting. Gives a remover. */
export function suivreLesLiens(aller: (chemin: string) => void): () => void {
  const entendre = (evenement: Event) => {
    evenement.preventDefault();
    aller(String((evenement as CustomEvent).detail ?? ''));
  };
  window.addEventListener('appli:aller', entendre);
  const chemin = enAttente;
  enAttente = null;
  if (chemin !== null) aller(chemin);
  return () => window.removeEventListener('appli:aller', entendre);
}
