import type { PDFDocumentLoadingTask, PDFDocumentProxy } from 'pdfjs-dist';
import { useEffect, useState } from 'react';
import { chargerMoteurPdf } from '../../core/pdf/pdf-engine';
import type { Size } from './page-layout';

interface OpenDocument {
  pdf: PDFDocumentProxy;
  /** Of every page, the way its file turns it. */
  sizes: Size[];
}

/** Opens a PDF for as long as its reader stands: null while it loads. */
export function useDocument(url: string): { open: OpenDocument | null; failure: string | null } {
  const [open, setOpen] = useState<OpenDocument | null>(null);
  const [failure, setFailure] = useState<string | null>(null);

  useEffect(() => {
    let closed = false;
    let task: PDFDocumentLoadingTask | undefined;
    async function load() {
      const { getDocument } = await chargerMoteurPdf();
      if (closed) return;
      task = getDocument({ url });
      const pdf = await task.promise;
      const sizes = await Promise.all(Array.from({ length: pdf.numPages }, (_, i) => sizeOf(pdf, i + 1)));
      if (!closed) setOpen({ pdf, sizes });
    }
    load().catch((error: unknown) => {
      if (!closed) setFailure((error instanceof Error && error.message) || 'Lecture impossible');
    });
    return () => {
      closed = true;
      task?.destroy().catch(() => {});
    };
  }, [url]);

  return { open, failure };
}

async function sizeOf(pdf: PDFDocumentProxy, number: number): Promise<Size> {
  const { width, height } = (await pdf.getPage(number)).getViewport({ scale: 1 });
  return { width, height };
}
