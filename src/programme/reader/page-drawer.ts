import type { PDFDocumentProxy, RenderTask } from 'pdfjs-dist';
import { pageText } from './page-text';

/** More dots than this nobody sees, and a cheap phone hasn't the memory for them. */
const SHARPEST = 2;
const MOST_DOTS = 6_000_000;

interface Wanted {
  /** The most urgent first. */
  pages: number[];
  scale: number;
  rotation: number;
}

interface Drawing {
  page: number;
  key: string;
  task?: RenderTask;
}

/**
 * Draws the wanted pages into their boxes, one after the other, and gives the memory of all others back. A page keeps
 * its old picture, stretched, until the new one is there.
 */
export function createPageDrawer(pdf: PDFDocumentProxy, boxOf: (page: number) => Element) {
  const drawn = new Map<number, string>();
  let wanted: Wanted = { pages: [], scale: 1, rotation: 0 };
  let key = '';
  let running: Drawing | null = null;

  function put(page: number, ...content: (Node | string)[]): void {
    const box = boxOf(page);
    for (const old of box.querySelectorAll('canvas')) old.width = 0; // its memory is free at once
    box.replaceChildren(...content);
    box.role = 'img';
  }

  async function addText(page: number): Promise<void> {
    const of = key;
    const text = await pageText(pdf, page, wanted);
    if (!text || drawn.get(page) !== of) return;
    const box = boxOf(page);
    box.append(text);
    box.role = 'group'; // of a picture, a screen reader says the name alone
  }

  function stop(): void {
    running?.task?.cancel();
    running = null;
  }

  async function drawNext(): Promise<void> {
    const page = wanted.pages.find((one) => drawn.get(one) !== key);
    if (running || !page) return;
    const drawing: Drawing = { page, key };
    running = drawing;
    const canvas = document.createElement('canvas');
    canvas.className = 'size-full';
    const done = await draw(drawing, canvas).then(
      () => true,
      () => false,
    );
    if (running !== drawing) {
      canvas.width = 0; // nobody waits for it any more
      return;
    }
    running = null;
    drawn.set(page, drawing.key);
    put(page, done ? canvas : 'Lecture impossible');
    if (done) addText(page).catch(() => {}); // the picture is there all the same
    void drawNext();
  }

  async function draw(drawing: Drawing, canvas: HTMLCanvasElement): Promise<void> {
    const { scale, rotation } = wanted;
    const page = await pdf.getPage(drawing.page);
    if (running !== drawing) return;
    const turned = { rotation: (page.rotate + rotation) % 360 };
    const { width, height } = page.getViewport({ scale, ...turned });
    const sharpness = Math.min(devicePixelRatio || 1, SHARPEST, Math.sqrt(MOST_DOTS / (width * height)));
    const viewport = page.getViewport({ scale: scale * sharpness, ...turned });
    canvas.width = Math.floor(viewport.width);
    canvas.height = Math.floor(viewport.height);
    drawing.task = page.render({ canvas, viewport });
    try {
      await drawing.task.promise;
    } finally {
      page.cleanup(); // the decoded pictures of a scanned page
    }
  }

  return {
    show(next: Wanted): void {
      const turnedRound = next.rotation !== wanted.rotation;
      wanted = next;
      key = `${next.scale.toFixed(4)}|${next.rotation}`;
      for (const page of drawn.keys()) {
        if (next.pages.includes(page) && !turnedRound) continue;
        drawn.delete(page);
        put(page);
      }
      if (running && !(running.key === key && next.pages.includes(running.page))) stop();
      void drawNext();
    },
    stop,
  };
}
