let suivre: ((chemin: string) => void) | null = null;
let enAttente: string | null = null;

if (typeof window !== 'undefined') {
  window.addEventListener('appli:aller', (evenement) => {
    const chemin = String((evenement as CustomEvent<unknown>).detail ?? '');
    if (suivre) suivre(chemin);
    else enAttente = chemin;
  });
}

/** Asks the shell to open a path. Without a shell (start, sign-in) the last one asked for waits for it. */
export function allerA(chemin: string | null | undefined): void {
  window.dispatchEvent(new CustomEvent('appli:aller', { detail: chemin ?? '' }));
}

/** The shell follows every link from now on, and first the one that was waiting. Gives a remover. */
export function suivreLesLiens(aller: (chemin: string) => void): () => void {
  suivre = aller;
  if (enAttente !== null) aller(enAttente);
  enAttente = null;
  return () => {
    suivre = null;
  };
}
