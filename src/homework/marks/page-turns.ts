import type { AnnotationObject, TextMark } from './mark';
import { insidePage, textSize } from './shape';

/** A page's true size in pixels, as its picture is stored. */
export interface PageSize {
  width: number;
  height: number;
}

/** Any angle as 0, 90, 180 or 270. */
export function normalizeRotation(angle: number): number {
  return (((Math.round(angle / 90) * 90) % 360) + 360) % 360;
}

const lies = (rotation: number) => rotation % 180 !== 0;

/** The page in its own units: always 1000 wide, as high as it is when turned. */
export function normalizedPageSize({ width, height }: PageSize, rotation: number): { w: number; h: number } {
  const proportion = lies(rotation) ? width / height : height / width;
  return { w: 1000, h: Math.max(1, Math.round(1000 * proportion)) };
}

/** The marks of a page that is turned on by `turn` degrees from `rotation`. Texts stay upright and keep their size. */
export function rotateAnnotationObjects(
  marks: readonly AnnotationObject[],
  turn: number,
  page: PageSize,
  rotation: number,
): readonly AnnotationObject[] {
  if (turn === 0) return marks;
  const before = normalizedPageSize(page, rotation);
  const after = normalizedPageSize(page, rotation + turn);
  // From the true proportions: with the rounded heights four turns would not lead back.
  const factor = !lies(turn) ? 1 : lies(rotation) ? page.height / page.width : page.width / page.height;
  return marks.map((mark) => {
    const [left, top] = mark.type === 'Textbox' ? placeOf(mark) : [mark.left, mark.top];
    const [x, y] = turnPoint(left / before.w, top / before.h, turn);
    const moved = { ...mark, left: x * after.w, top: y * after.h };
    if (moved.type === 'Textbox') return withinPage(moved, after);
    return {
      ...moved,
      angle: ((mark.angle ?? 0) + turn) % 360,
      scaleX: (mark.scaleX ?? 1) * factor,
      scaleY: (mark.scaleY ?? 1) * factor,
    };
  });
}

/** Upright words that stood at the top of a page would reach over its side: they are moved as far as they need. */
function withinPage({ edge: _, ...mark }: TextMark, page: { w: number; h: number }): TextMark {
  const { width, height } = textSize(mark);
  const [left, top] = [insidePage(mark.left, width, page.w), insidePage(mark.top, height, page.h)];
  if (left === mark.left && top === mark.top) return mark;
  return { ...mark, left, top, edge: { belongs: [mark.left, mark.top], stands: [left, top] } };
}

/** From where the next turn begins: so the page can be turned back. */
function placeOf({ left, top, edge }: TextMark): [left: number, top: number] {
  const isThere = edge?.stands[0] === left && edge.stands[1] === top; // nobody has moved it since
  return isThere ? edge.belongs : [left, top];
}

function turnPoint(x: number, y: number, turn: number): [number, number] {
  if (turn === 90) return [1 - y, x];
  if (turn === 180) return [1 - x, 1 - y];
  return turn === 270 ? [y, 1 - x] : [x, y];
}
