import { useState } from 'react';
import { type Failure, mayBeDone } from '../../core/client/failure';
import { uploadHomeworkFiles } from '../../core/files/upload';
import { type Fichier, useFichiers } from '../../ui/chosen-files';

/** What became of the pages: the addresses to store, in their order, or why one of them could not be sent. */
export type EnvoiDePages = { success: true; urls: string[] } | Failure;

/**
 * The pages of a form, for `PagesAEnvoyer`. It may begin with pages that were sent before.
 *
 *   const pages = usePages(copie.urls);
 *   const envoi = await pages.envoyer();
 *   if (!envoi.success) return dire('rose', envoi.error); // the page is marked, all of them stay
 */
export function usePages(debut: readonly Fichier[] = []) {
  const { fichiers: pages, ajouter, retirer, vider } = useFichiers<Fichier>(Infinity, debut);
  const [echouee, setEchouee] = useState<Fichier | null>(null);

  async function envoyer(): Promise<EnvoiDePages> {
    setEchouee(null);
    const envoi = await uploadHomeworkFiles(pages.filter((page) => typeof page !== 'string'));
    if (!envoi.success) {
      if (!mayBeDone(envoi)) setEchouee(envoi.file); // without network, nothing is wrong with the page
      return envoi;
    }
    const adresses = envoi.files.map(({ url }) => url).values();
    return { success: true, urls: pages.map((page) => (typeof page === 'string' ? page : adresses.next().value!)) };
  }

  return { pages, echouee, ajouter, retirer, vider, envoyer };
}

export type Pages = ReturnType<typeof usePages>;
