import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist';
import { useEffect, useState } from 'react';
import { withTimeout } from '../../core/client/query';
import { chargerMoteurPdf, PDF_WORKER_SRC } from '../../core/pdf/pdf-engine';
import { isBrowserOffline } from '../../core/offline/offline-status';
import type { Size } from './page-layout';

const SILENCE_MS = 4_000;
const COPY_MS = 1_000;

interface OpenDocument {
  pdf: PDFDocumentProxy;
  /** Of every page, the way up that its file gives it. */
  sizes: Size[];
}

/** Opens a PDF for as long as its reader stands; null while it loads. */
export function useDocument(url: string): { open: OpenDocument | null; failure: string | null } {
  const [open, setOpen] = useState<OpenDocument | null>(null);
  const [failure, setFailure] = useState<string | null>(null);

  useEffect(() => {
    let closed = false;
    let task: PDFDocumentLoadingTask | undefined;
    // Starts while the renderer's own code is on its way: a cheap phone takes long for both.
    const worker = new Worker(PDF_WORKER_SRC, { type: 'module' });
    const crash = new Promise<never>((_, fail) => {
      worker.onerror = (event) => fail(new Error(event.message));
    });

    async function load(): Promise<void> {
      const [{ getDocument, PDFWorker }, reached] = await Promise.all([
        chargerMoteurPdf(),
        !isBrowserOffline() && isReached(url),
      ]);
      // Where the line leads nowhere, the copy that the web view has kept of it, however old.
      const copy = reached ? null : await keptCopy(url);
      if (closed) return;
      task = getDocument({ ...(copy ? { data: copy } : { url }), worker: PDFWorker.create({ port: worker }) });
      const pdf = await task.promise;
      const first = await sizeOf(pdf, 1);
      if (!closed) setOpen({ pdf, sizes: Array.from({ length: pdf.numPages }, () => first) });
      void measure(pdf, first);
    }

    /** Most books have pages of one size. The others fall into place while the first page is read. */
    async function measure(pdf: PDFDocumentProxy, first: Size): Promise<void> {
      const sizes = [first];
      while (!closed && sizes.length < pdf.numPages) {
        sizes.push(await sizeOf(pdf, sizes.length + 1).catch(() => first));
      }
      const differs = sizes.some(({ width, height }) => width !== first.width || height !== first.height);
      if (!closed && differs) setOpen({ pdf, sizes });
    }

    Promise.race([load(), crash]).catch((error: unknown) => {
      if (!closed) setFailure((error instanceof Error && error.message) || 'Lecture impossible');
    });
    return () => {
      closed = true;
      void Promise.resolve(task?.destroy())
        .catch(() => {})
        .then(() => worker.terminate());
    };
  }, [url]);

  return { open, failure };
}

/**
 * Whether the storage answers at all. Asked past the web view's cache: a request without an answer would keep the copy
 * from every other.
 */
async function isReached(url: string): Promise<boolean> {
  const leave = new AbortController();
  const asked = fetch(url, { method: 'HEAD', cache: 'no-store', signal: leave.signal });
  return withTimeout(asked, SILENCE_MS).then(
    () => true,
    () => {
      leave.abort();
      return false;
    },
  );
}

/** A copy is there at once. When there is none, this asks for the file itself: then its reader does so, page by page. */
async function keptCopy(url: string): Promise<ArrayBuffer | null> {
  const leave = new AbortController();
  const asked = fetch(url, { cache: 'force-cache', signal: leave.signal });
  const answer = await withTimeout(asked, COPY_MS).catch(() => null);
  if (answer?.ok) return answer.arrayBuffer();
  leave.abort();
  return null;
}

async function sizeOf(pdf: PDFDocumentProxy, number: number): Promise<Size> {
  const { width, height } = (await pdf.getPage(number)).getViewport({ scale: 1 });
  return { width, height };
}
