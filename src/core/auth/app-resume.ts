/** Runs the callback each time the app comes back to the foreground; gives a remover. */
export function onAppResume(callback: () => void): () => void {
  const auRetour = () => {
    if (document.visibilityState === 'visible') callback();
  };
  document.addEventListener('visibilitychange', auRetour);
  return () => document.removeEventListener('visibilitychange', auRetour);
}
