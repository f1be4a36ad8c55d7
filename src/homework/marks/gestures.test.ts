/*
 * Runs the gestures against two fixed marks and checks the marks that come out. Each gesture is
 * fed lists of finger points, as while a finger moves, and the change it returns is laid over the
 * two marks by `withChange`. Frames and corners come from `frameOf` and `frameCorners`, so most
 * cases also depend on how a mark's box is measured.
 */
import { expect, it } from 'vitest';
import { frameCorners, frameOf } from './frames';
import { marksWithin, moving, shaping, sizing, turning, withChange, type Gesture } from './gestures';
import type { AnnotationObject } from './mark';
import type { Point } from './shape';
import { STROKE_SCALES, startFormat } from './tools';

const CENTERED = { originX: 'center', originY: 'center' } as const;
/**
 * Placed by its middle and without a stroke, so it covers exactly x 60 to 140 and y 80 to 120.
 */
const rect: AnnotationObject = {
  type: 'Rect',
  ...CENTERED,
  left: 100,
  top: 100,
  width: 80,
  height: 40,
  strokeWidth: 0,
};
const line: AnnotationObject = { type: 'Line', ...CENTERED, left: 300, top: 100, x1: -50, y1: 0, x2: 50, y2: 0 };
const both = [rect, line];

/**
 * Keys must be places in `both`, since `withChange` looks marks up by them.
 */
const only = (place: number) => new Map([[place, both[place]!]]);
const all = new Map(both.entries());
const frame = (marks: typeof all) => frameOf([...marks.values()]);
const corner = (marks: typeof all, place: number) => frameCorners(frame(marks))[place]!;

/** What is left of the two marks, once a finger has gone from one point to another. */
function after(gesture: Gesture, from: Point, to: Point): AnnotationObject[] {
  // The press comes first, alone: a gesture may keep state between calls, as `moving` does once it
  // has started. So each case needs a gesture of its own.
  gesture([from]);
  const change = gesture([from, to]);
  return change ? withChange(both, change) : both;
}

// For the scaling case: from the fixed corner at 60, the finger goes from 290 to 580 away, so the
// factor is 2 and the line's left becomes 60 + 240 * 2 = 540. The turning case replaces the
// frame's own middle, x 205, by 200, so that both marks lie 100 from it.
it.each<[string, Gesture, Point, Point, [object, object]]>([
  ['moves what is chosen', moving(only(0), 5), [0, 0], [10, 20], [{ left: 110, top: 120 }, line]],
  ['stays while a finger only trembles', moving(only(0), 5), [0, 0], [3, 3], [rect, line]],
  [
    'pulls a frame to its new size, the other corner fixed',
    sizing(only(0), frame(only(0)), corner(only(0), 0)),
    [140, 120],
    [180, 140],
    [{ left: 120, top: 110, width: 120, height: 60 }, line],
  ],
  [
    'scales all other marks as they are',
    sizing(all, frame(all), [60, 80]),
    [350, 80],
    [640, 80],
    [
      { left: 140, top: 120, scaleX: 2, scaleY: 2 },
      { left: 540, top: 120, scaleX: 2 },
    ],
  ],
  [
    'turns marks round their common middle',
    turning(all, { ...frame(all), middle: [200, 100] }),
    [300, 100],
    [200, 200],
    [
      { left: 200, top: 0, angle: 90 },
      { left: 200, top: 200, angle: 90 },
    ],
  ],
])('%s', (_case, gesture, from, to, expected) => {
  const result = after(gesture, from, to);
  // Turning goes through sines and cosines, which can leave tiny fractions.
  const rounded = result.map((mark) => ({ ...mark, left: Math.round(mark.left), top: Math.round(mark.top) }));
  expect(rounded).toMatchObject(expected);
});

it('keeps a turned frame where it is pulled from', () => {
  const slanted = new Map([[0, { ...rect, angle: 30 }]]);
  const fixed = corner(slanted, 0);
  const [x, y] = corner(slanted, 2);
  const change = sizing(
    slanted,
    frame(slanted),
    fixed,
  )([
    [x, y],
    [x + 30, y + 50],
  ])!;
  // Measured anew from the changed mark, so mark and frame must agree.
  const corners = frameCorners(frameOf([change.changed.get(0)!]));
  expect(corners[0]!.map(Math.round)).toEqual(fixed.map(Math.round));
  expect(corners[2]!.map(Math.round)).toEqual([x + 30, y + 50].map(Math.round));
});

it('draws a shape only where a finger has moved', () => {
  const hand = {
    color: '#dc2626',
    strokeScale: STROKE_SCALES[2],
    format: startFormat(false),
    diacriticGlyph: '',
    narrow: false,
  };
  const arrow = shaping('arrow', hand, 5);
  expect(after(arrow, [10, 10], [12, 12])).toEqual(both);
  // New marks come after the kept ones, hence place 2.
  expect(after(arrow, [10, 10], [110, 10])[2]).toMatchObject({
    type: 'Group',
    customTool: 'arrow',
    left: 60,
    objects: [
      { x1: -50, x2: 50, strokeWidth: 3.5 },
      { left: 50, angle: 90, fill: '#dc2626' },
    ],
  });
});

it('chooses the marks whose middle is framed', () => {
  // Corners may come in any order, and a mark may stick out: the line reaches x 350, but its
  // middle is at 300.
  expect(
    marksWithin(both, [
      [320, 120],
      [90, 90],
    ]),
  ).toEqual([0, 1]);
  expect(
    marksWithin(both, [
      [0, 0],
      [110, 110],
    ]),
  ).toEqual([0]);
});
