import { outline } from './draw';
import type { AnnotationObject } from './mark';
import { intoMark, scales, shapeSize, type Point } from './shape';
import { textBox } from './text-layout';

let context: OffscreenCanvasRenderingContext2D | null = null;

/** The place in the list of the topmost mark that is painted within `reach` units of a point; -1 without one. */
export function markAt(
  marks: readonly AnnotationObject[],
  point: Point,
  reach: number,
  counts: (mark: AnnotationObject) => boolean = () => true,
): number {
  return marks.findLastIndex((mark) => counts(mark) && isAt(mark, point, reach));
}

function isAt(mark: AnnotationObject, point: Point, reach: number): boolean {
  const own = intoMark(mark, point);
  const ownReach = reach / Math.min(...scales(mark).map(Math.abs));
  if (mark.type === 'Group') return mark.objects.some((member) => isAt(member, own, ownReach));
  if (mark.type === 'Textbox') {
    const { left, top, right, bottom } = textBox(mark);
    return own[0] > left && own[0] < right && own[1] > top && own[1] < bottom;
  }
  const size = shapeSize(mark);
  const near = (mark.strokeWidth ?? 0) / 2 + ownReach;
  if (Math.abs(own[0]) > size.width / 2 + near || Math.abs(own[1]) > size.height / 2 + near) return false;
  context ??= new OffscreenCanvas(1, 1).getContext('2d')!;
  context.lineWidth = 2 * near;
  context.lineCap = context.lineJoin = 'round';
  const line = outline(mark);
  // The inside of a frame stays free: what it frames can be marked too.
  const filled = mark.fill && mark.fill !== 'transparent' && mark.type !== 'Line';
  return context.isPointInStroke(line, ...own) || Boolean(filled && context.isPointInPath(line, ...own));
}
