import { BACKEND_URL } from '../settings';
import { surTelephone } from './phone';

/**
 * On a phone, a tapped link to a stored file opens it in the phone's viewer: it would leave for the browser, which loads
 * the file anew. Gives a remover.
 */
export function ouvrirLesLiens(): () => void {
  const entendre = (appui: MouseEvent) => {
    const lien = appui.target instanceof Element && appui.target.closest('a');
    if (!lien || appui.defaultPrevented || !lien.href.startsWith(`${BACKEND_URL}/storage/`)) return;
    appui.preventDefault();
    if (!lien.ariaBusy) void ouvrir(lien);
  };
  if (surTelephone()) document.addEventListener('click', entendre);
  return () => document.removeEventListener('click', entendre);
}

async function ouvrir(lien: HTMLAnchorElement): Promise<void> {
  lien.ariaBusy = 'true';
  const attente = lien.animate({ opacity: [1, 0.3] }, { duration: 600, direction: 'alternate', iterations: Infinity });
  const { direSansFichier, fichierStocke, ouvrirFichier } = await import('./files');
  await ouvrirFichier(() => fichierStocke(lien.href, lien.dataset.nom)).catch(direSansFichier);
  attente.cancel();
  lien.ariaBusy = null;
}
