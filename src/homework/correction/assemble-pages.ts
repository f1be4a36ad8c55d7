import { timedFetch } from '../../core/client/timed-request';
import { urlSignee } from '../../core/files/signed-files';
import { chargerMoteurPdf } from '../../core/pdf/pdf-engine';
import type { CorrectionPage } from './document-correction';
import { fileLabel, isPdf } from './file-label';

/** A file that can't be shown here; it keeps its place among the pages. */
export interface UnreadableFile {
  sourceUrl: string;
  unreadable: true;
}

export type Sheet = CorrectionPage | UnreadableFile;

/** So many dots across, handwriting can still be read when it is enlarged. */
const LEGIBLE = 1400;

interface Options {
  /** Ends the work, and the life of the pages' pictures. */
  signal: AbortSignal;
  /** How many dots of a PDF page come on one of its points, at least. */
  scale?: number;
  onProgress?: (done: number, total: number) => void;
  /** Called in order, as soon as each is there. */
  onSheet?: (sheet: Sheet) => void;
}

type NewPage = Omit<CorrectionPage, 'index' | 'sourceUrl'>;

/**
 * Makes one document of a work's files, photos and PDFs, one after the other. A file that can't be read takes no other
 * with it.
 */
export async function assemblePages(fileUrls: readonly string[], options: Options): Promise<CorrectionPage[]> {
  const { signal, scale = 1.6, onProgress, onSheet } = options;
  const pages: CorrectionPage[] = [];
  const files = fileUrls.filter(Boolean);
  const addresses = files.map((url) => urlSignee(url));
  const start = (place: number) => {
    const source = fetchFile(files[place] ?? '', addresses[place], signal);
    source.catch(() => {}); // told when its turn comes
    return source;
  };
  let coming = start(0);

  for (const [done, sourceUrl] of files.entries()) {
    const take = (page: NewPage) => {
      const taken = { ...page, index: pages.length, sourceUrl };
      pages.push(taken);
      onSheet?.(taken);
    };
    try {
      // The next file is on its way while this one is looked at; earlier it would only slow this one down.
      const source = await coming.finally(() => (coming = start(done + 1)));
      const sourceLabel = fileLabel(sourceUrl);
      if (source.isPdf) await readPdf(source.address, sourceLabel, { scale, signal, take });
      else take({ ...(await readPicture(source, signal)), sourcePage: 1, sourceLabel });
    } catch (error) {
      signal.throwIfAborted();
      // The PDF renderer names the signed address in its words: whoever read it could open the file.
      const why = String(error).replace(/https?:[^\s"]+/g, '…');
      console.error('[corrections] fichier illisible :', sourceUrl, why);
      onSheet?.({ sourceUrl, unreadable: true });
    }
    onProgress?.(done + 1, files.length);
  }
  return pages;
}

interface Source {
  /** Valid for an hour, where the file is private. */
  address: string;
  isPdf: boolean;
  /** Of a picture, as far as the app may fetch it. */
  content?: Blob;
}

async function fetchFile(storedUrl: string, signed = Promise.resolve(''), signal: AbortSignal): Promise<Source> {
  const address = await signed;
  if (!address || isPdf(storedUrl)) return { address, isPdf: true };
  const response = await timedFetch(address, { signal }).catch((error: unknown) => {
    if (address !== storedUrl) throw error;
    return null; // the page may show pictures from elsewhere on the web, but not fetch them
  });
  if (response && !response.ok) throw new Error(`Erreur ${response.status}`);
  return { address, isPdf: false, content: await response?.blob() };
}

/** An address within the app, for as long as the work is open: that of a private file would run out. */
function objectAddress(content: Blob, signal: AbortSignal): string {
  signal.throwIfAborted();
  const src = URL.createObjectURL(content);
  signal.addEventListener('abort', () => URL.revokeObjectURL(src));
  return src;
}

async function readPicture({ address, content }: Source, signal: AbortSignal) {
  const src = content ? objectAddress(content, signal) : address;
  const { naturalWidth: width, naturalHeight: height } = await loadPicture(src);
  return { src, width, height };
}

/** A picture that may be painted and read again. */
export function loadPicture(src: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const picture = new Image();
    picture.crossOrigin = 'anonymous';
    picture.onload = () => resolve(picture);
    picture.onerror = () => reject(new Error('Image illisible'));
    picture.src = src;
  });
}

async function readPdf(
  url: string,
  label: string,
  { scale, signal, take }: { scale: number; signal: AbortSignal; take: (page: NewPage) => void },
): Promise<void> {
  const { getDocument } = await chargerMoteurPdf();
  const task = getDocument({ url });
  try {
    const pdf = await task.promise;
    for (let number = 1; number <= pdf.numPages; number++) {
      const page = await pdf.getPage(number);
      signal.throwIfAborted();
      const viewport = page.getViewport({ scale: Math.max(scale, LEGIBLE / page.getViewport({ scale: 1 }).width) });
      const canvas = document.createElement('canvas');
      canvas.width = Math.round(viewport.width);
      canvas.height = Math.round(viewport.height);
      await page.render({ canvas, viewport }).promise;
      const { width, height } = canvas;
      const src = objectAddress(await jpegOf(canvas, 0.88), signal);
      page.cleanup();
      take({ src, width, height, sourcePage: number, sourceLabel: `${label} · p.${number}` });
    }
  } finally {
    void task.destroy();
  }
}

/** Gives the canvas's memory back at once. */
export function jpegOf(canvas: HTMLCanvasElement, quality: number): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob(
      (blob) => {
        canvas.width = 0;
        if (blob) resolve(blob);
        else reject(new Error('Page impossible à dessiner'));
      },
      'image/jpeg',
      quality,
    );
  });
}
