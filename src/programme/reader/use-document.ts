import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist';
import { useEffect, useState } from 'react';
import { wait, withTimeout } from '../../core/client/query';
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
      const { getDocument, PDFWorker } = await chargerMoteurPdf();
      if (closed) return;
      const shared = PDFWorker.create({ port: worker });
      const from = (source: { url: string } | { data: ArrayBuffer }) => {
        task = getDocument({ ...source, worker: shared });
        return task;
      };
      const fresh = isBrowserOffline() ? null : await inTime(from({ url }));
      if (closed) return;
      // Where the line leads nowhere, the copy that the web view has kept of it, however old.
      const copy = fresh ? null : await keptCopy(url);
      const pdf = fresh ?? (await from(copy ? { data: copy } : { url }).promise);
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

/** Null when it fails, or when not a byte comes for a while. Its request is over then: no other could use the copy. */
async function inTime(task: PDFDocumentLoadingTask): Promise<PDFDocumentProxy | null> {
  let heard = false;
  task.onProgress = () => {
    heard = true;
  };
  const silence = wait(SILENCE_MS).then(() => (heard ? task.promise : null));
  const pdf = await Promise.race([task.promise, silence]).catch(() => null);
  if (!pdf) await task.destroy();
  return pdf;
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
