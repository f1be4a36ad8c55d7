import type { GroupMark, PathCommand, PathMark, PlacingTool, ShapeTool, TextFormat, TextMark } from './mark';
import { around, between, insidePage, pathBox, type Point } from './shape';
import { ARABIC_FONT_STACK, CHECK_COLOR, CROSS_COLOR, NASKH_FONT_STACK } from './tools';

/** What the toolbar says of new marks. */
export interface Hand {
  color: string;
  /** The stroke's width as a fraction of the page's. */
  strokeScale: number;
  format: TextFormat;
  /** What the tool "diacritic" places. */
  diacriticGlyph: string;
  /** The page area has less than 600 px: what is placed is made twice as large. */
  narrow: boolean;
}

const CENTERED = { originX: 'center', originY: 'center' } as const;
const ROUND = { strokeLineCap: 'round', strokeLineJoin: 'round' } as const;

export function strokeWidth({ strokeScale, narrow }: Hand, tool?: 'pen' | 'highlighter'): number {
  const times = tool === 'highlighter' ? (narrow ? 8 : 4) : 1;
  return Math.max(1, strokeScale * 1000 * times);
}

/** "#dc2626" and 0.35 as "rgba(220,38,38,0.35)". */
function hexToRgba(hex: string, alpha: number): string {
  const part = (place: number) => parseInt(hex.slice(place, place + 2), 16);
  return `rgba(${part(1)},${part(3)},${part(5)},${alpha})`;
}

export function inkColor({ color }: Hand, tool: 'pen' | 'highlighter'): string {
  return tool === 'highlighter' ? hexToRgba(color, 0.35) : color;
}

/** A stroke through all points on which a finger or pen has been; a dot when there is only one. */
export function freehand(tool: 'pen' | 'highlighter', points: readonly Point[], hand: Hand): PathMark {
  const path = smooth(points);
  const [left, top] = pathBox(path).middle;
  return {
    type: 'Path',
    ...CENTERED,
    left,
    top,
    path,
    stroke: inkColor(hand, tool),
    strokeWidth: strokeWidth(hand, tool),
    ...ROUND,
    fill: null,
    customTool: tool,
  };
}

const rounded = (length: number) => Math.round(length * 10) / 10;

/** Curves from middle to middle of the points: a hand's line has no corners. */
function smooth(points: readonly Point[]): PathCommand[] {
  const [first, last] = [points[0]!, points.at(-1)!];
  const curves = points.slice(1, -1).map((point, place): PathCommand => {
    const end = between(point, points[place + 2]!);
    return ['Q', ...point.map(rounded), ...end.map(rounded)];
  });
  // A line without any length would not be painted.
  const end = points.length === 1 ? [first[0] + 0.01, first[1]] : last.map(rounded);
  return [['M', ...first.map(rounded)], ...curves, ['L', ...end]];
}

/** A shape from where the finger was put down to where it is now. */
export function shape(tool: ShapeTool, from: Point, to: Point, hand: Hand) {
  const { middle, width, height } = around([from, to]);
  const placed = { ...CENTERED, left: middle[0], top: middle[1] };
  const line = { stroke: hand.color, strokeWidth: strokeWidth(hand) };
  switch (tool) {
    case 'rect':
      return { type: 'Rect', ...placed, width, height, ...line, fill: 'transparent' } as const;
    case 'ellipse':
      return { type: 'Ellipse', ...placed, rx: width / 2, ry: height / 2, ...line, fill: 'transparent' } as const;
    case 'line':
      return straight(from, to, middle, line);
    case 'arrow':
      return createArrowGroup(from, to, line.stroke, line.strokeWidth, hand.narrow ? 2 : 1);
  }
}

/** A line around its own middle, which lies at `left` and `top`. */
function straight(from: Point, to: Point, [left, top]: Point, line: { stroke: string; strokeWidth: number }) {
  const [x, y] = [(to[0] - from[0]) / 2, (to[1] - from[1]) / 2];
  return { type: 'Line', ...CENTERED, left, top, x1: -x, y1: -y, x2: x, y2: y, ...line, ...ROUND, fill: null } as const;
}

/** A line with a head that points along it, larger by `times` where it would be too small to see. */
export function createArrowGroup(from: Point, to: Point, color: string, width: number, times = 1): GroupMark {
  const { middle, ...size } = around([from, to]);
  const head = { width: 3.2 * width * times, height: 3.6 * width * times };
  const reach = Math.hypot(head.width, head.height);
  return {
    type: 'Group',
    ...CENTERED,
    left: middle[0],
    top: middle[1],
    width: size.width + reach,
    height: size.height + reach,
    objects: [
      straight(from, to, [0, 0], { stroke: color, strokeWidth: width }),
      {
        type: 'Triangle',
        ...CENTERED,
        left: to[0] - middle[0],
        top: to[1] - middle[1],
        ...head,
        angle: (Math.atan2(to[1] - from[1], to[0] - from[0]) * 180) / Math.PI + 90,
        fill: color,
        stroke: null,
        strokeWidth: 0,
      },
    ],
    customTool: 'arrow',
  };
}

/** What a tap places. All but checks, crosses and signs are then written. */
export function placedText(tool: PlacingTool, [left, top]: Point, hand: Hand): TextMark {
  const times = hand.narrow ? 2 : 1;
  const { fontSize, ...look } = lookOf(tool, hand);
  const width = look.width * times;
  return {
    type: 'Textbox',
    ...CENTERED,
    // A text without a ground begins at the place of the tap, wherever its box reaches.
    left: tool === 'comment' || tool === 'note' ? insidePage(left, width) : left,
    top,
    ...hand.format,
    ...look,
    width,
    fontSize: fontSize ? fontSize * times : hand.format.fontSize,
    customTool: tool,
  };
}

type Look = Pick<TextMark, 'text' | 'width' | 'textAlign' | 'fill' | 'editable'> & Partial<TextMark>;

function lookOf(tool: PlacingTool, { color, diacriticGlyph }: Hand): Look {
  switch (tool) {
    case 'text':
      // Until its first letter says where it runs, it lies around the place of the tap.
      return { text: '', width: 220, textAlign: 'center', fill: color, editable: true };
    case 'comment':
      return { text: '', width: 220, textAlign: 'left', fill: '#5b4a1e', backgroundColor: COMMENT, editable: true };
    case 'note':
      return { ...GRADE, backgroundColor: color };
    case 'check':
      return { ...TICK, text: '✓', fill: CHECK_COLOR };
    case 'cross':
      return { ...TICK, text: '✗', fill: CROSS_COLOR };
    case 'diacritic':
      return { ...VOWEL_SIGN, text: diacriticGlyph, fill: color };
  }
}

const COMMENT = 'rgba(255,244,196,.95)';
const GRADE = {
  text: '/20',
  width: 90,
  fontSize: 22,
  fontWeight: '800',
  textAlign: 'center',
  fill: '#ffffff',
  editable: true,
};
const SIGN = { textAlign: 'center', fontStyle: 'normal', underline: false, editable: false };
const TICK = { ...SIGN, width: 36, fontSize: 28, fontWeight: '900', fontFamily: 'sans-serif' };
const VOWEL_SIGN = { ...SIGN, width: 34, fontSize: 24, fontWeight: '700', fontFamily: ARABIC_FONT_STACK };

/** The look of a ready-made remark in a comment of the usual look. */
export function stampLook({ fontSize }: TextMark): Partial<TextMark> {
  return {
    fontFamily: NASKH_FONT_STACK,
    fontSize: fontSize + 1,
    fontWeight: 'bold',
    textAlign: 'right',
    direction: 'rtl',
  };
}
