import { sansRelache } from '../../core/client/essential-code';
import { backendFailure, Failed, failureOf, mayBeDone } from '../../core/client/failure';
import { wait } from '../../core/client/query';
import { timedFetch } from '../../core/client/timed-request';
import { fetchPdfWorker, loadPdfRenderer } from '../../core/files/pdf-engine';
import { adresseDuCentre, cheminDepuisUrl, signer, urlSignee } from '../../core/files/signed-files';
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
/** Before a file is asked for again. */
const PAUSE = 2_000;

/** The renderer asks for this script only once, and without it reads no PDF until the next start. */
const pdfWorker = sansRelache(fetchPdfWorker);

/** Files read, of all. */
export interface Progress {
  done: number;
  total: number;
  /** No answer comes for the next one. It is asked for again until there is one. */
  silent: boolean;
}

interface Options {
  /** Ends the work, and the life of the pages' pictures. */
  signal: AbortSignal;
  /** How many dots of a PDF page come on one of its points, at least. */
  scale?: number;
  onProgress?: (progress: Progress) => void;
  /** Called in order, as soon as each is there. */
  onSheet?: (sheet: Sheet) => void;
}

type NewPage = Omit<CorrectionPage, 'index' | 'sourceUrl'>;

/**
 * Makes one document of a work's files, photos and PDFs, one after the other. A file that can't be read takes no other
 * with it; without network, this waits.
 */
export async function assemblePages(fileUrls: readonly string[], options: Options): Promise<CorrectionPage[]> {
  const { signal, scale = 1.6, onProgress, onSheet } = options;
  const pages: CorrectionPage[] = [];
  const files = fileUrls.filter(Boolean);
  const addresses = files.map((url) => urlSignee(url));
  let done = 0;
  const report = (silent: boolean) => onProgress?.({ done, total: files.length, silent });
  const start = (place: number) => {
    const [url, address] = [files[place], addresses[place]];
    const content = url && address ? fetchFile(url, address, { signal, report }) : Promise.resolve(null);
    content.catch(() => {}); // told when its turn comes
    return content;
  };
  let coming = start(0);

  for (const sourceUrl of files) {
    const take = (page: NewPage) => {
      const taken = { ...page, index: pages.length, sourceUrl };
      pages.push(taken);
      onSheet?.(taken);
    };
    try {
      // The next file is on its way while this one is looked at; earlier it would only slow this one down.
      const content = await coming.finally(() => (coming = start(done + 1)));
      const sourceLabel = fileLabel(sourceUrl);
      if (isPdf(sourceUrl)) await readPdf(content, sourceLabel, { scale, signal, take });
      else take({ ...(await readPicture(content, sourceUrl, signal)), sourcePage: 1, sourceLabel });
    } catch (error) {
      signal.throwIfAborted();
      if (failureOf(error).code === 'incomplete') throw error; // the app's own fault, not the file's
      console.error('[corrections] fichier illisible :', sourceUrl, error);
      onSheet?.({ sourceUrl, unreadable: true });
    }
    done += 1;
    report(false);
  }
  return pages;
}

/**
 * Asks for a file until there is an answer: only a refusal says that it can't be had. Null where the app may show a
 * picture from elsewhere on the web, but not fetch it.
 */
async function fetchFile(
  storedUrl: string,
  early: Promise<string>,
  { signal, report }: { signal: AbortSignal; report: (silent: boolean) => void },
): Promise<Blob | null> {
  const file = cheminDepuisUrl(storedUrl);
  for (let address: Promise<string | null> = early; ; address = signer(file!)) {
    try {
      const response = await timedFetch((await address) ?? adresseDuCentre(storedUrl), { signal });
      const { ok, status } = response;
      if (!ok) throw new Failed(backendFailure({ error: { message: `Erreur ${status}` }, status }));
      report(false);
      return await response.blob();
    } catch (failure) {
      signal.throwIfAborted();
      if (!file) return null;
      const refused = failure instanceof Failed && !mayBeDone(failure.failure);
      if (refused && address !== early) throw failure;
      if (refused) continue; // the first address may have run out while the phone slept
      report(true);
      await wait(PAUSE);
    }
  }
}

/** An address within the app, for as long as the work is open: that of a private file would run out. */
function objectAddress(content: Blob, signal: AbortSignal): string {
  signal.throwIfAborted();
  const src = URL.createObjectURL(content);
  signal.addEventListener('abort', () => URL.revokeObjectURL(src));
  return src;
}

async function readPicture(content: Blob | null, storedUrl: string, signal: AbortSignal) {
  const src = content ? objectAddress(content, signal) : storedUrl;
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
  content: Blob | null,
  label: string,
  { scale, signal, take }: { scale: number; signal: AbortSignal; take: (page: NewPage) => void },
): Promise<void> {
  if (!content) throw new Error('Document hors de portée');
  const [{ getDocument }] = await Promise.all([loadPdfRenderer(), pdfWorker()]);
  const task = getDocument({ data: await content.arrayBuffer() });
  signal.addEventListener('abort', () => void task.destroy()); // a drawing may take minutes
  try {
    const pdf = await task.promise;
    for (let number = 1; number <= pdf.numPages; number++) {
      const page = await pdf.getPage(number);
      signal.throwIfAborted();
      const { width: points } = page.getViewport({ scale: 1 });
      // A scan may be as many points wide as its photo has dots.
      const across = Math.min(Math.max(points * scale, LEGIBLE), 2 * LEGIBLE);
      const viewport = page.getViewport({ scale: across / points });
      const canvas = document.createElement('canvas');
      canvas.width = Math.round(viewport.width);
      canvas.height = Math.round(viewport.height);
      await page.render({ canvas, viewport }).promise;
      const { width, height } = canvas;
      const src = objectAddress(await jpegOf(canvas, 0.88), signal);
      page.cleanup();
      take({ src, width, height, sourcePage: number, sourceLabel: label && `${label} · p.${number}` });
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
