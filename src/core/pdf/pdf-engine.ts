// The build for older web views: cheap phones have them.
import workerAddress from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';

export type MoteurPdf = typeof import('pdfjs-dist');

/** Where the renderer decodes pages: a script among the app's own files. */
export const PDF_WORKER_SRC = workerAddress;

/** The renderer of PDF pages, fetched with the first document. */
export async function chargerMoteurPdf(): Promise<MoteurPdf> {
  const moteur: MoteurPdf = await import('pdfjs-dist/legacy/build/pdf.mjs');
  moteur.GlobalWorkerOptions.workerSrc = PDF_WORKER_SRC;
  return moteur;
}
