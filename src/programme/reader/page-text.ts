import type { PDFDocumentProxy } from 'pdfjs-dist';
import { loadPdfRenderer } from '../../core/files/pdf-engine';

const ARABIC = /\p{Script=Arabic}/u;

/**
 * The words of a page, unseen over its picture, where they are printed: a screen reader reads them, and a finger finds
 * them. Null for a scan, which has none.
 */
export async function pageText(
  pdf: PDFDocumentProxy,
  number: number,
  view: { scale: number; rotation: number },
): Promise<HTMLElement | null> {
  const [{ TextLayer }, page] = await Promise.all([loadPdfRenderer(), pdf.getPage(number)]);
  const words = await page.getTextContent();
  if (!words.items.some((item) => 'str' in item && item.str.trim())) return null;
  const container = document.createElement('div');
  container.className = 'pdf-text';
  container.style.setProperty('--total-scale-factor', String(view.scale));
  const viewport = page.getViewport({ scale: view.scale, rotation: (page.rotate + view.rotation) % 360 });
  const layer = new TextLayer({ textContentSource: words, container, viewport });
  await layer.render();
  // Else a French voice would pass over them.
  for (const line of layer.textDivs) if (ARABIC.test(line.textContent)) line.lang = 'ar';
  return container;
}
