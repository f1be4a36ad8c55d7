/**
 * A mark on a page, as the centre's other programs write and read it. Lengths are in units of a page 1000 units wide;
 * `left` and `top` are the middle of the mark's own box. Lists of marks and the marks in them are replaced, never
 * changed in place.
 */
export type AnnotationObject = PathMark | LineMark | RectMark | EllipseMark | TriangleMark | TextMark | GroupMark;

/** The marks of each page by its place in the work, bottom first. */
export type AnnotationMap = Record<string, readonly AnnotationObject[]>;

/** How far each page is turned, in degrees clockwise. Marks lie on the page as turned. */
export type RotationMap = Record<string, number>;

export type MarkTool =
  | 'select'
  | 'pen'
  | 'highlighter'
  | 'eraser'
  | 'rect'
  | 'ellipse'
  | 'line'
  | 'arrow'
  | 'text'
  | 'comment'
  | 'note'
  | 'check'
  | 'cross'
  | 'diacritic';

export type ShapeTool = 'rect' | 'ellipse' | 'line' | 'arrow';

/** The tools with which a tap places something; the others draw lines or choose. */
export type PlacingTool = 'text' | 'comment' | 'note' | 'check' | 'cross' | 'diacritic';

interface Placed {
  left: number;
  top: number;
  originX: 'center';
  originY: 'center';
  angle?: number;
  scaleX?: number;
  scaleY?: number;
  flipX?: boolean;
  flipY?: boolean;
  opacity?: number;
  /** The tool that made it. */
  customTool?: string;
}

interface Shape extends Placed {
  stroke?: string | null;
  strokeWidth?: number;
  strokeLineCap?: CanvasLineCap;
  strokeLineJoin?: CanvasLineJoin;
  fill?: string | null;
}

export type PathCommand = [command: string, ...numbers: number[]];

export interface PathMark extends Shape {
  type: 'Path';
  path: PathCommand[];
}

export interface LineMark extends Shape {
  type: 'Line';
  x1: number;
  y1: number;
  x2: number;
  y2: number;
}

export interface RectMark extends Shape {
  type: 'Rect';
  width: number;
  height: number;
}

export interface EllipseMark extends Shape {
  type: 'Ellipse';
  rx: number;
  ry: number;
}

export interface TriangleMark extends Shape {
  type: 'Triangle';
  width: number;
  height: number;
}

export interface GroupMark extends Placed {
  type: 'Group';
  width: number;
  height: number;
  /** Placed from the group's middle. */
  objects: AnnotationObject[];
}

/** What the toolbar gives to texts. */
export interface TextFormat {
  fontFamily: string;
  /** In page units. */
  fontSize: number;
  fontWeight: string;
  fontStyle: string;
  underline: boolean;
}

/** The look of some characters; what it lacks is as in the rest of the text. */
export type PartStyle = Partial<TextFormat> & { fill?: string };

export interface TextMark extends Placed, TextFormat {
  type: 'Textbox';
  text: string;
  width: number;
  height?: number;
  lineHeight?: number;
  textAlign: string;
  /** For the other programs: this one sees it by the text. */
  direction?: 'ltr' | 'rtl';
  fill: string;
  backgroundColor?: string;
  editable?: boolean;
  /** On a turned page: the place that goes with its picture, and the one near it where the words don't leave the page. */
  edge?: { belongs: [left: number, top: number]; stands: [left: number, top: number] };
  /** From `start` up to `end`; a letter with its vowel signs counts once, a line break not at all. */
  styles?: { start: number; end: number; style: PartStyle }[];
}
