/** Where the pages of a document lie, in pixels of the screen. A page of scale 1 has the size that its file gives it. */

export interface Size {
  width: number;
  height: number;
}

export interface View {
  /** To the window's width, to the whole window, or the user's own scale. */
  fit: 'width' | 'page' | 'custom';
  scale: number;
  /** 0, 90, 180 or 270 degrees. */
  rotation: number;
}

export interface PageBox extends Size {
  top: number;
}

/** Around the column of pages, and between them. */
export const GAP = 12;
const ZOOM_STEP = 1.2;
const [SMALLEST, LARGEST] = [0.3, 5];
/** The current page is the last one that has begun above this part of the window. */
const PROBE = 0.35;
/** Pages are drawn so far above and below the window, and never more of them: each takes its memory. */
const DRAWN_MARGIN = 900;
const MOST_DRAWN = 12;

function turned({ width, height }: Size, rotation: number): Size {
  return rotation % 180 === 0 ? { width, height } : { width: height, height: width };
}

/** Pages may differ in size: the first one decides. */
export function effectiveScale(view: View, first: Size | undefined, area: Size): number {
  if (view.fit === 'custom' || !first || area.width === 0) return view.scale;
  const page = turned(first, view.rotation);
  const room = (length: number) => Math.max(length - 2 * GAP, 1);
  const width = room(area.width) / page.width;
  return view.fit === 'width' ? width : Math.min(width, room(area.height) / page.height);
}

export function zoomed(scale: number, direction: 1 | -1): number {
  return Math.min(Math.max(scale * ZOOM_STEP ** direction, SMALLEST), LARGEST);
}

export function layOut(pages: readonly Size[], scale: number, rotation: number): PageBox[] {
  let top = GAP;
  return pages.map((page) => {
    const { width, height } = turned(page, rotation);
    const box = { top, width: Math.floor(width * scale), height: Math.floor(height * scale) };
    top += box.height + GAP;
    return box;
  });
}

/** What a window of this height shows, scrolled so far: the page that is read, and those to be drawn, the nearest first. */
export function pagesInView(boxes: readonly PageBox[], scrolled: number, height: number) {
  let current = 1;
  const near: { page: number; distance: number }[] = [];
  boxes.forEach((box, i) => {
    const bottom = box.top + box.height;
    if (box.top <= scrolled + height * PROBE) current = i + 1;
    const distance = Math.max(box.top - (scrolled + height), scrolled - bottom);
    if (distance <= DRAWN_MARGIN) near.push({ page: i + 1, distance: Math.max(distance, 0) });
  });
  near.sort((a, b) => a.distance - b.distance);
  return { current, near: near.slice(0, MOST_DRAWN).map(({ page }) => page) };
}

/** The page that somebody asks for in the field. */
export function askedPage(text: string | number, count: number): number {
  return Math.min(Math.max(Math.round(Number(text)) || 1, 1), Math.max(count, 1));
}
