/** Nobody looks at the app: another one stands before it, or the phone sleeps. */
export function pageHidden(): boolean {
  return typeof document !== 'undefined' && document.visibilityState === 'hidden';
}

/** Runs the callback each time the app comes back to the foreground; gives a remover. */
export function onAppResume(callback: () => void): () => void {
  const auRetour = () => {
    if (!pageHidden()) callback();
  };
  document.addEventListener('visibilitychange', auRetour);
  return () => document.removeEventListener('visibilitychange', auRetour);
}
