import type { Frame } from './frames';
import { markAt } from './hits';
import type { AnnotationObject, EllipseMark, RectMark, ShapeTool } from './mark';
import { shape, type Hand } from './new-marks';
import { around, scales, turned, type Point } from './shape';

/** What a finger has done to a page's marks since it was put down. */
export interface Change {
  /** Marks by their places in the list; null takes one away. */
  changed: ReadonlyMap<number, AnnotationObject | null>;
  added: readonly AnnotationObject[];
  /** The frame that is drawn to choose marks, from corner to corner. */
  framing?: readonly [Point, Point];
}

/** Is given all points of the finger so far, the first one too. Null: nothing yet. */
export type Gesture = (points: readonly Point[]) => Change | null;

export function withChange(marks: readonly AnnotationObject[], { changed, added }: Change): AnnotationObject[] {
  const kept = marks.flatMap((mark, place) => (changed.has(place) ? (changed.get(place) ?? []) : mark));
  return [...kept, ...added];
}

const adding = (...added: AnnotationObject[]): Change => ({ changed: new Map(), added });

/** A press without a move of at least `least` units draws nothing. */
export function shaping(tool: ShapeTool, hand: Hand, least: number): Gesture {
  return (points) => {
    const [from, to] = [points[0]!, points.at(-1)!];
    return distance(from, to) < least ? null : adding(shape(tool, from, to, hand));
  };
}

export function erasing(marks: readonly AnnotationObject[], reach: number): Gesture {
  const left = [...marks.entries()];
  const changed = new Map<number, null>();
  let seen = 0;
  return (points) => {
    for (; seen < points.length; seen++) {
      // Events of a quick finger lie further apart than its tip is wide.
      for (const point of along(points[Math.max(seen - 1, 0)]!, points[seen]!, reach)) {
        const found = markAt(
          left.map(([, mark]) => mark),
          point,
          reach,
        );
        if (found >= 0) changed.set(left.splice(found, 1)[0]![0], null);
      }
    }
    return { changed: new Map(changed), added: [] };
  };
}

function along(from: Point, to: Point, step: number): Point[] {
  const count = Math.max(1, Math.ceil(distance(from, to) / step));
  return Array.from({ length: count }, (_, place) => {
    const part = (place + 1) / count;
    return [from[0] + (to[0] - from[0]) * part, from[1] + (to[1] - from[1]) * part];
  });
}

function distance([x, y]: Point, [toX, toY]: Point): number {
  return Math.hypot(toX - x, toY - y);
}

type Chosen = ReadonlyMap<number, AnnotationObject>;

function changing(chosen: Chosen, change: (mark: AnnotationObject) => AnnotationObject): Change {
  return { changed: new Map([...chosen].map(([place, mark]) => [place, change(mark)])), added: [] };
}

export function moving(chosen: Chosen, least: number): Gesture {
  let started = false;
  return (points) => {
    const [[fromX, fromY], [x, y]] = [points[0]!, points.at(-1)!];
    started ||= distance([fromX, fromY], [x, y]) >= least;
    if (!started) return null;
    return changing(chosen, (mark) => ({ ...mark, left: mark.left + x - fromX, top: mark.top + y - fromY }));
  };
}

/** Pulls one corner of the frame; `fixed` is the one across. */
export function sizing(chosen: Chosen, frame: Frame, fixed: Point): Gesture {
  const [mark] = chosen.values();
  return (points) => {
    const [from, to] = [points[0]!, points.at(-1)!];
    if (chosen.size === 1 && (mark?.type === 'Rect' || mark?.type === 'Ellipse')) {
      return changing(chosen, () => stretched(mark, frame, fixed, [to[0] - from[0], to[1] - from[1]]));
    }
    const factor = Math.max(0.1, distance(fixed, to) / Math.max(1, distance(fixed, from)));
    return changing(chosen, (one) => ({
      ...one,
      left: fixed[0] + (one.left - fixed[0]) * factor,
      top: fixed[1] + (one.top - fixed[1]) * factor,
      scaleX: (one.scaleX ?? 1) * factor,
      scaleY: (one.scaleY ?? 1) * factor,
    }));
  };
}

/** A frame or circle that fits another word: its stroke stays as it is. */
function stretched(mark: RectMark | EllipseMark, frame: Frame, fixed: Point, pull: Point): AnnotationObject {
  const { angle, middle } = frame;
  const [x, y] = turned([middle[0] - fixed[0], middle[1] - fixed[1]], -angle);
  const [pullX, pullY] = turned(pull, -angle);
  const half = [pulled(x, pullX), pulled(y, pullY)] as const;
  const [scaleX, scaleY] = scales(mark).map(Math.abs) as [number, number];
  const wider = (Math.abs(half[0]) - Math.abs(x)) / scaleX;
  const higher = (Math.abs(half[1]) - Math.abs(y)) / scaleY;
  const [offX, offY] = turned(half, angle);
  const placed = { left: fixed[0] + offX, top: fixed[1] + offY };
  return mark.type === 'Ellipse'
    ? { ...mark, ...placed, rx: Math.max(1, mark.rx + wider), ry: Math.max(1, mark.ry + higher) }
    : { ...mark, ...placed, width: Math.max(1, mark.width + 2 * wider), height: Math.max(1, mark.height + 2 * higher) };
}

/** Half a side, whose far end is pulled; it never turns over. */
function pulled(half: number, pull: number): number {
  return half < 0 ? Math.min(-5, half + pull / 2) : Math.max(5, half + pull / 2);
}

export function turning(chosen: Chosen, { middle: [middleX, middleY] }: Frame): Gesture {
  const direction = ([x, y]: Point) => (Math.atan2(y - middleY, x - middleX) * 180) / Math.PI;
  return (points) => {
    const degrees = Math.round(direction(points.at(-1)!) - direction(points[0]!));
    return changing(chosen, (mark) => {
      const [x, y] = turned([mark.left - middleX, mark.top - middleY], degrees);
      return { ...mark, left: middleX + x, top: middleY + y, angle: ((mark.angle ?? 0) + degrees + 360) % 360 };
    });
  };
}

/** Draws a frame round marks, to choose them. */
export function framing(least: number): Gesture {
  return (points) => {
    const [from, to] = [points[0]!, points.at(-1)!];
    return distance(from, to) < least ? null : { ...adding(), framing: [from, to] };
  };
}

/** The places of the marks whose middle lies in a frame. */
export function marksWithin(marks: readonly AnnotationObject[], corners: readonly [Point, Point]): number[] {
  const { middle, width, height } = around(corners);
  return [...marks.entries()].flatMap(([place, { left, top }]) =>
    Math.abs(left - middle[0]) <= width / 2 && Math.abs(top - middle[1]) <= height / 2 ? place : [],
  );
}
