import type { AnnotationObject } from './mark';
import { around, outOfMark, shapeSize, turned, type Point, type ShapeMark, type Size } from './shape';
import { textBox } from './text-layout';

/** The frame around chosen marks: upright around several, turned with a single one. */
export interface Frame {
  middle: Point;
  width: number;
  height: number;
  angle: number;
}

export function frameOf(marks: readonly AnnotationObject[]): Frame {
  const [mark] = marks;
  if (marks.length !== 1 || !mark) return { ...around(marks.flatMap(corners)), angle: 0 };
  const angle = mark.angle ?? 0;
  const upright = around(corners(mark).map((corner) => turned(corner, -angle)));
  return { ...upright, middle: turned(upright.middle, angle), angle };
}

/** The corners of a mark on the page, its stroke included. */
function corners(mark: AnnotationObject): Point[] {
  const { left, top, right, bottom } = mark.type === 'Textbox' ? textBox(mark) : shapeBox(mark);
  const own: Point[] = [
    [left, top],
    [right, top],
    [right, bottom],
    [left, bottom],
  ];
  return own.map((corner) => outOfMark(mark, corner));
}

function shapeBox(mark: ShapeMark) {
  const { width, height } = shapeSize(mark);
  const stroke = mark.type === 'Group' ? 0 : (mark.strokeWidth ?? 0);
  const [right, bottom] = [(width + stroke) / 2, (height + stroke) / 2];
  return { left: -right, top: -bottom, right, bottom };
}

export function frameCorners({ middle, width, height, angle }: Frame): Point[] {
  return [
    [-width, -height],
    [width, -height],
    [width, height],
    [-width, height],
  ].map(([x, y]) => {
    const [offX, offY] = turned([x! / 2, y! / 2], angle);
    return [middle[0] + offX, middle[1] + offY];
  });
}

/** Where a mark leaves any colour; letters and their signs may reach out of their box. */
export function paintedBox(mark: AnnotationObject): { middle: Point } & Size {
  const { middle, width, height } = around(corners(mark));
  const more = mark.type === 'Textbox' ? 2 * mark.fontSize * (mark.scaleY ?? 1) : 4;
  return { middle, width: width + more, height: height + more };
}
