import { afficherAlerte } from '../core/alerts';
import { Failed, failureOf, siteFailure } from '../core/client/failure';
import { timedFetch } from '../core/client/timed-request';
import { keptBook } from '../core/files/kept-books';
import { urlSignee } from '../core/files/signed-files';
import { decodedPart, webAddress } from '../core/text/web-address';
import { leTelephone, surTelephone } from './phone';

const ADRESSE_MS = 60_000;

/**
 * Gives the user a file that the app makes or fetches: on a phone in its viewer, which can keep and print it, in a
 * browser as a download. `montrer` has a browser show it in a tab, which opens only in the tap itself: never for what can
 * carry a script. Rejects when there is no file, or the phone can't open it; the failure may have words.
 */
export async function ouvrirFichier(charger: () => Promise<File> | File, montrer = false): Promise<void> {
  const onglet = montrer && !surTelephone() ? window.open('', '_blank') : null;
  try {
    const fichier = await charger();
    const { visionneuse } = await leTelephone();
    if (visionneuse) return await visionneuse.ouvrir(fichier);
    // A browser that shows a file in place of saving it would run what stands in it.
    const adresse = URL.createObjectURL(onglet ? fichier : new Blob([fichier], { type: 'application/octet-stream' }));
    setTimeout(() => URL.revokeObjectURL(adresse), ADRESSE_MS);
    if (onglet) onglet.location.href = adresse;
    else Object.assign(document.createElement('a'), { href: adresse, download: fichier.name }).click();
  } catch (panne) {
    onglet?.close();
    throw panne;
  }
}

/** For who has no place for it: an alert says why there was nothing to open. */
export function direSansFichier(panne: unknown): void {
  if (!(panne instanceof Failed)) console.error('[fichier] impossible :', panne);
  afficherAlerte(failureOf(panne).error);
}

/**
 * The same for files that are stored. Of several tabs a browser would open only the first: several are saved. A single one
 * has its signed address already (`useAdresseSignee`): after a request, Safari opens no tab.
 */
export async function ouvrirStockes(adresses: string[]): Promise<void> {
  if (!surTelephone() && adresses.length === 1) {
    const adresse = webAddress(adresses[0]);
    if (adresse) window.open(adresse, '_blank', 'noopener,noreferrer');
    return;
  }
  for (const adresse of adresses) await ouvrirFichier(() => fichierStocke(adresse));
}

export async function fichierStocke(adresse: string, nom?: string): Promise<File> {
  const response = (await keptBook(adresse)) ?? (await timedFetch(await urlSignee(adresse)));
  if (!response.ok) throw new Failed(siteFailure({ status: response.status, answer: {} }, ''));
  const contenu = await response.blob();
  return new File([contenu], nom || decodedPart(new URL(adresse).pathname.split('/').pop()!), contenu);
}
