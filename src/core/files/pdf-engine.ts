// Which letters the fonts of East Asia have: old office programs, and Macs, give out others for such. It asks for them alike.
import lettersAddress from 'pdfjs-dist/cmaps/Adobe-Japan1-UCS2.bcmap?url';
import 'pdfjs-dist/cmaps/Adobe-CNS1-UCS2.bcmap?url';
import 'pdfjs-dist/cmaps/Adobe-GB1-UCS2.bcmap?url';
import 'pdfjs-dist/cmaps/Adobe-Korea1-UCS2.bcmap?url';
// The build for older web views: cheap phones have them.
import workerAddress from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';
import type { DocumentInitParameters, PDFDocumentLoadingTask } from 'pdfjs-dist/types/src/display/api';
// The decoders of scanned pages and their colours. The renderer takes each by its name from the folder of the first.
import decoderAddress from 'pdfjs-dist/wasm/openjpeg.wasm?url';
import 'pdfjs-dist/wasm/jbig2.wasm?url';
import 'pdfjs-dist/wasm/qcms_bg.wasm?url';
import { sansRelache } from '../client/essential-code';
import { Failed, refusal } from '../client/failure';

type Moteur = typeof import('pdfjs-dist');

export interface MoteurPdf extends Omit<Moteur, 'getDocument'> {
  getDocument: (source: DocumentInitParameters) => PDFDocumentLoadingTask;
}

/** Where the renderer decodes pages: a script among the app's own files. */
export const PDF_WORKER_SRC = workerAddress;

/**
 * Fails with "incomplete" where the server has no such script any more, as after a new release. Some servers give a page in
 * its place: the type tells it.
 */
export async function fetchPdfWorker(): Promise<void> {
  const script = await fetch(PDF_WORKER_SRC);
  await script.blob();
  const isScript = script.headers.get('content-type')?.includes('javascript');
  if (!isScript) throw new Failed(refusal('incomplete', 'incomplete'));
}

/** The renderer of PDF pages, fetched with the first document. */
export const loadPdfRenderer = sansRelache(async (): Promise<MoteurPdf> => {
  const moteur: Moteur = await import('pdfjs-dist/legacy/build/pdf.mjs');
  moteur.GlobalWorkerOptions.workerSrc = PDF_WORKER_SRC;
  const [wasmUrl, cMapUrl] = [decoderAddress, lettersAddress].map(
    (one) => new URL('.', new URL(one, location.href)).href,
  );
  return { ...moteur, getDocument: (source) => moteur.getDocument({ wasmUrl, cMapUrl, ...source }) };
});
