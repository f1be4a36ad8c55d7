/*
 * Draws each page on a canvas of its own, first the turned picture and then the marks, and embeds
 * the result as a JPEG that fills one PDF page. The marks thus become part of the picture. Pages
 * are handled one after the other, in the order given.
 */
import { PDFDocument } from 'pdf-lib';
import { draw } from '../marks/draw';
import { fontsReady } from '../marks/fonts';
import type { AnnotationMap, RotationMap } from '../marks/mark';
import { normalizedPageSize } from '../marks/page-turns';
import { jpegOf, loadPicture } from './assemble-pages';
import type { CorrectionPage } from './document-correction';

interface Options {
  rotations?: RotationMap;
  /** Of the pages' pictures, from 0 to 1. */
  quality?: number;
}

/** The work as one PDF, its pages the right way up with the teacher's marks on them. */
export async function buildAnnotatedPdf(
  pages: readonly CorrectionPage[],
  annotations: AnnotationMap,
  { rotations = {}, quality = 0.85 }: Options = {},
): Promise<Blob> {
  // A canvas doesn't wait for fonts: text drawn too early would stay in a fallback font.
  await fontsReady(Object.values(annotations).flat());
  const pdf = await PDFDocument.create();
  for (const page of pages) {
    const rotation = rotations[page.index] ?? 0;
    const { w, h } = normalizedPageSize(page, rotation);
    const canvas = document.createElement('canvas');
    canvas.width = w;
    canvas.height = h;
    const context = canvas.getContext('2d')!;
    // JPEG has no transparency, so clear parts of a picture need a white ground.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, w, h);
    await drawPicture(context, page.src, rotation);
    draw(context, annotations[page.index] ?? []);
    const picture = await pdf.embedJpg(await (await jpegOf(canvas, quality)).arrayBuffer());
    // Two pixels to a point: a canvas of 1200 × 1600 gives a page of 600 × 800.
    pdf.addPage([w / 2, h / 2]).drawImage(picture, { x: 0, y: 0, width: w / 2, height: h / 2 });
  }
  return new Blob([(await pdf.save()) as Uint8Array<ArrayBuffer>], { type: 'application/pdf' });
}

/** Fills the canvas with the turned picture. */
async function drawPicture(context: CanvasRenderingContext2D, src: string, rotation: number): Promise<void> {
  const { width, height } = context.canvas;
  const picture = await loadPicture(src);
  // The sides are those before the turn: at 90°, a canvas of 800 × 600 takes a picture drawn 600
  // wide and 800 high.
  const [w, h] = rotation % 180 === 0 ? [width, height] : [height, width];
  context.save();
  context.imageSmoothingQuality = 'high';
  context.translate(width / 2, height / 2);
  context.rotate((rotation * Math.PI) / 180);
  context.drawImage(picture, -w / 2, -h / 2, w, h);
  // Undoes the turn and the shift, since the marks are drawn next on the same context.
  context.restore();
}
