import { sansRelache } from '../../core/client/essential-code';
import { useAdresseSignee } from '../../core/files/use-signataire';
import { direSansFichier, ouvrirFichier, ouvrirStockes } from '../../phone/files';
import { surTelephone } from '../../phone/phone';
import type { CorrectionPage } from './document-correction';
import type { DossierProps } from './dossier-correction';
import type { Work } from './use-work';

const annotatedPdf = sansRelache(() => import('./annotated-pdf'));

/** The work to keep or print: as it was handed in, or as a PDF with its marks. */
export function useDownloads(props: DossierProps, work: Work, current: CorrectionPage | undefined) {
  // A phone shows one file at a time: that of the page in view.
  const pages = surTelephone() && current ? [current] : work.pages;
  const files = [...new Set(pages.map((page) => page.sourceUrl))];
  const onlyFile = useAdresseSignee(files.length === 1 ? files[0] : null);
  const originals = () => ouvrirStockes(onlyFile ? [onlyFile] : files).catch(direSansFichier);

  const annotated = () =>
    ouvrirFichier(async () => {
      const { buildAnnotatedPdf } = await annotatedPdf();
      const { marks, rotations } = work.annotations;
      const pdf = await buildAnnotatedPdf(work.pages, marks, { rotations });
      return new File([pdf], fileName(props), pdf);
    }).catch(direSansFichier);

  return { originals, annotated };
}

/** A name that every phone can store. */
function fileName({ downloadName, title }: Pick<DossierProps, 'downloadName' | 'title'>): string {
  return `${(downloadName || title || 'document').replace(/[^\w\u0600-\u06ff .-]+/g, '_')}.pdf`;
}
