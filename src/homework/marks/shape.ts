import type { AnnotationObject, PathCommand, TextMark } from './mark';

export type Point = readonly [x: number, y: number];

export interface Size {
  width: number;
  height: number;
}

/** Any mark but a text: a text's height is known only once its lines are laid out. */
export type ShapeMark = Exclude<AnnotationObject, TextMark>;

/** The smallest upright box around some points. */
export function around(points: readonly Point[]): { middle: Point } & Size {
  const ends = (axis: 0 | 1) => {
    const places = points.map((point) => point[axis]);
    return [places.reduce((a, b) => Math.min(a, b)), places.reduce((a, b) => Math.max(a, b))] as const;
  };
  if (points.length === 0) return { middle: [0, 0], width: 0, height: 0 };
  const [[left, right], [top, bottom]] = [ends(0), ends(1)];
  return { middle: [(left + right) / 2, (top + bottom) / 2], width: right - left, height: bottom - top };
}

const boxes = new WeakMap<readonly PathCommand[], ReturnType<typeof around>>();

/** What a path encloses. Asked for often, of paths that never change. */
export function pathBox(path: readonly PathCommand[]): { middle: Point } & Size {
  const known = boxes.get(path) ?? around(pathPoints(path));
  boxes.set(path, known);
  return known;
}

/** Points along a path, close enough to know where its middle is. */
function pathPoints(path: readonly PathCommand[]): Point[] {
  const points: Point[] = [];
  for (const [, ...numbers] of path) {
    const corners = numbers.flatMap((x, place) => (place % 2 === 0 ? [[x, numbers[place + 1] ?? 0] as const] : []));
    const end = corners.at(-1);
    if (!end) continue;
    const start = points.at(-1);
    if (start && corners.length > 1) {
      // The programs that share these records take a curve with one bend for one with two, and its middle for theirs.
      const bends = corners.length === 2 ? [corners[0]!, ...corners] : corners;
      for (let t = 1; t < 8; t++) points.push(onCurve([start, ...bends], t / 8));
    }
    points.push(end);
  }
  return points;
}

function onCurve(corners: readonly Point[], t: number): Point {
  if (corners.length === 1) return corners[0]!;
  const between = corners.slice(1).map(([x, y], place): Point => {
    const [fromX, fromY] = corners[place]!;
    return [fromX + (x - fromX) * t, fromY + (y - fromY) * t];
  });
  return onCurve(between, t);
}

/** How large a shape is, without its stroke and before it is scaled. */
export function shapeSize(mark: ShapeMark): Size {
  switch (mark.type) {
    case 'Path':
      return pathBox(mark.path);
    case 'Line':
      return { width: Math.abs(mark.x2 - mark.x1), height: Math.abs(mark.y2 - mark.y1) };
    case 'Ellipse':
      return { width: 2 * mark.rx, height: 2 * mark.ry };
    default:
      return { width: mark.width, height: mark.height };
  }
}

/** How large a text is, about, before it is laid out: a letter is half as wide as high. */
export function textSize({ text, width, height, fontSize }: TextMark): Size {
  const lines = text.split('\n').map((line) => Math.max(1, Math.ceil((line.length * fontSize) / 2 / width)));
  return { width, height: height ?? lines.reduce((sum, count) => sum + count) * fontSize * 1.3 };
}

/** The middle of a box that doesn't leave the page at its sides. */
export function insidePage(middle: number, size: number, page = 1000): number {
  return Math.min(Math.max(middle, size / 2), page - size / 2);
}

/** A place in the mark's own coordinates, in which it is neither moved, turned nor scaled. */
export function intoMark(mark: AnnotationObject, [x, y]: Point): Point {
  const [ownX, ownY] = turned([x - mark.left, y - mark.top], -(mark.angle ?? 0));
  const [scaleX, scaleY] = scales(mark);
  return [ownX / scaleX, ownY / scaleY];
}

export function outOfMark(mark: AnnotationObject, [x, y]: Point): Point {
  const [scaleX, scaleY] = scales(mark);
  const [offX, offY] = turned([x * scaleX, y * scaleY], mark.angle ?? 0);
  return [mark.left + offX, mark.top + offY];
}

export function scales({ scaleX = 1, scaleY = 1, flipX, flipY }: AnnotationObject): Point {
  return [flipX ? -scaleX : scaleX, flipY ? -scaleY : scaleY];
}

export function turned([x, y]: Point, degrees: number): Point {
  const [sin, cos] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)];
  return [x * cos - y * sin, x * sin + y * cos];
}

export function between([x, y]: Point, [toX, toY]: Point): Point {
  return [(x + toX) / 2, (y + toY) / 2];
}
