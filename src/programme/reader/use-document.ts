import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist';
import { useEffect, useState } from 'react';
import { failureOf } from '../../core/client/failure';
import { bookVersion, keepBook, keptBook } from '../../core/files/kept-books';
import { fetchPdfWorker, loadPdfRenderer, PDF_WORKER_SRC } from '../../core/files/pdf-engine';
import type { Size } from './page-layout';

/** A cheap phone hasn't the memory to copy a larger book while it is read. */
const LARGEST = 50_000_000;

/** A line that brings nothing for so long is dead, though the phone believes in it. */
const SILENCE = 20_000;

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
      worker.onerror = async ({ message }) => {
        const { code } = await fetchPdfWorker().then(() => ({ code: '' }), failureOf);
        fail(new Error(code === 'incomplete' ? code : message));
      };
    });

    async function load(): Promise<void> {
      const [{ getDocument, PDFWorker }, version] = await Promise.all([loadPdfRenderer(), bookVersion(url)]);
      const kept = await keptBook(url, version);
      const source = kept ? { data: await kept.arrayBuffer() } : { url: addressOf(url, version) };
      if (closed) return;
      task = getDocument({ ...source, worker: PDFWorker.create({ port: worker }) });
      const pdf = await (kept ? task.promise : unlessSilent(task));
      const first = await sizeOf(pdf, 1);
      if (!closed) setOpen({ pdf, sizes: Array.from({ length: pdf.numPages }, () => first) });
      void measure(pdf, first);
      keep(pdf, version, !kept).catch(() => {}); // closed before it was all there, or no room
    }

    async function keep(pdf: PDFDocumentProxy, version: string | null, isNew: boolean): Promise<void> {
      const { length } = await pdf.getDownloadInfo();
      if (length <= LARGEST) await keepBook(url, version, isNew ? ((await pdf.getData()) as BlobPart) : undefined);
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

/** Of a book in this version: Firefox would go on giving what it has of an older one. A signed address stays as it is. */
function addressOf(url: string, version: string | null): string {
  return version === null || url.includes('?') ? url : `${url}?v=${encodeURIComponent(version)}`;
}

function unlessSilent(task: PDFDocumentLoadingTask): Promise<PDFDocumentProxy> {
  return new Promise((resolve, reject) => {
    let silence: ReturnType<typeof setTimeout>;
    const listen = (heard?: { loaded: number; total: number }) => {
      clearTimeout(silence);
      if (heard && !(heard.loaded < heard.total)) return; // it is all there
      silence = setTimeout(() => reject(new Error('Lecture impossible')), SILENCE);
    };
    task.onProgress = listen;
    listen();
    task.promise.then(resolve, reject).finally(() => clearTimeout(silence));
  });
}

async function sizeOf(pdf: PDFDocumentProxy, number: number): Promise<Size> {
  const { width, height } = (await pdf.getPage(number)).getViewport({ scale: 1 });
  return { width, height };
}
