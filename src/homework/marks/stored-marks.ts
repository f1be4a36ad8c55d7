import type { AnnotationMap, AnnotationObject, RotationMap } from './mark';
import { normalizedPageSize, type PageSize } from './page-turns';
import { around, outOfMark, pathBox, shapeSize, textSize } from './shape';
import { CHECK_COLOR, CROSS_COLOR } from './tools';

/**
 * Marks as somebody stored them: this app, another of the centre's programs, or an old draft, a list whose marks
 * name their page. What can't be read as a mark is left out. They are stored as they are (`JSON.stringify`).
 */
export function readAnnotations(
  stored: unknown,
  pages: readonly PageSize[] = [],
  rotations: RotationMap = {},
): AnnotationMap {
  if (Array.isArray(stored)) return convertLegacyAnnotations(stored, pages, rotations);
  if (typeof stored !== 'object' || stored === null) return {};
  return Object.fromEntries(
    Object.entries(stored).flatMap(([page, marks]) => (Array.isArray(marks) ? [[page, marks.flatMap(readMark)]] : [])),
  );
}

/** The numbers without which a mark can't be drawn. */
const NEEDS: Record<AnnotationObject['type'], string[]> = {
  Path: [],
  Line: ['x1', 'y1', 'x2', 'y2'],
  Rect: ['width', 'height'],
  Ellipse: ['rx', 'ry'],
  Triangle: ['width', 'height'],
  Group: ['width', 'height'],
  Textbox: ['width', 'fontSize'],
};

/** What the sharing programs leave out of a text when it is the usual. */
const USUAL_TEXT = {
  fontFamily: 'serif',
  fontWeight: 'normal',
  fontStyle: 'normal',
  underline: false,
  textAlign: 'left',
};

function readMark(stored: unknown): AnnotationObject[] {
  if (typeof stored !== 'object' || stored === null) return [];
  const record = stored as Record<string, unknown>;
  const type = Object.keys(NEEDS).find((name) => name === record.type) as AnnotationObject['type'] | undefined;
  if (!type || !NEEDS[type].every((name) => Number.isFinite(record[name]))) return [];
  if (type === 'Path') return Array.isArray(record.path) ? [centred(record)] : [];
  if (type === 'Group') {
    const objects = Array.isArray(record.objects) ? record.objects.flatMap(readMark) : [];
    return [centred({ ...record, objects })];
  }
  if (type !== 'Textbox') return [centred(record)];
  const styles = Array.isArray(record.styles) ? record.styles : [];
  return record.text && typeof record.text === 'string' ? [centred({ ...USUAL_TEXT, ...record, styles })] : [];
}

const SIDES: Record<string, number> = { left: -0.5, top: -0.5, center: 0, right: 0.5, bottom: 0.5 };

/** The mark placed by its middle. A record without an origin is placed by its top left corner, stroke included. */
function centred(record: Record<string, unknown>): AnnotationObject {
  const { originX = 'left', originY = 'top', ...rest } = record;
  const mark = { ...rest, originX: 'center', originY: 'center' } as AnnotationObject;
  const [left, top] = [mark.left, mark.top].map(Number);
  if (!Number.isFinite(left) || !Number.isFinite(top)) return { ...mark, ...inPage(mark) };
  const { width, height } = mark.type === 'Textbox' ? textSize(mark) : shapeSize(mark);
  const stroke = Number(record.strokeWidth ?? 0);
  const [x, y] = [SIDES[String(originX)] ?? 0, SIDES[String(originY)] ?? 0];
  const corner = { ...mark, left: left!, top: top!, flipX: false, flipY: false };
  const [middleX, middleY] = outOfMark(corner, [-x * (width + stroke), -y * (height + stroke)]);
  return { ...mark, left: middleX, top: middleY };
}

/** A line or path that nobody has placed has its points in the page. */
function inPage(mark: AnnotationObject): { left: number; top: number } {
  const { middle } =
    mark.type === 'Line'
      ? around([
          [mark.x1, mark.y1],
          [mark.x2, mark.y2],
        ])
      : pathBox(mark.type === 'Path' ? mark.path : []);
  const [left, top] = middle;
  return { left, top };
}

/** A mark of the first drafts. All lengths are fractions of the page. */
export interface LegacyAnnotation {
  page: number;
  tool: string;
  color: string;
  width: number;
  box?: { x: number; y: number; w: number; h: number };
  points?: { x: number; y: number }[];
  text?: string;
  fontSize?: number;
}

function convertLegacyAnnotations(
  marks: readonly LegacyAnnotation[],
  pages: readonly PageSize[],
  rotations: RotationMap,
): AnnotationMap {
  const map: Record<string, AnnotationObject[]> = {};
  for (const mark of marks) {
    const page = pages[mark.page];
    if (!page) continue;
    const { w, h } = normalizedPageSize(page, rotations[mark.page] ?? 0);
    const read = readMark(legacyAnnotationToObject(mark, w, h));
    if (read.length > 0) map[mark.page] = [...(map[mark.page] ?? []), ...read];
  }
  return map;
}

/** The mark as a record, or null when it says too little. */
export function legacyAnnotationToObject(mark: LegacyAnnotation, width: number, height: number): object | null {
  const { tool, color, box, points = [], text } = mark;
  const strokeWidth = Math.max(1, mark.width * width);
  const line = { fill: 'transparent', stroke: color, strokeWidth };
  const [first, second] = points;
  const corner = { left: (box?.x ?? 0) * width, top: (box?.y ?? 0) * height };
  switch (tool) {
    case 'rect':
      return box ? { type: 'Rect', ...corner, width: box.w * width, height: box.h * height, ...line } : null;
    case 'ellipse':
      return box ? { type: 'Ellipse', ...corner, rx: (box.w * width) / 2, ry: (box.h * height) / 2, ...line } : null;
    case 'line':
    case 'arrow':
      if (!first || !second) return null;
      return {
        type: 'Line',
        x1: first.x * width,
        y1: first.y * height,
        x2: second.x * width,
        y2: second.y * height,
        stroke: color,
        strokeWidth,
      };
    case 'pen':
    case 'highlighter':
      if (!first) return null;
      return {
        type: 'Path',
        path: points.map(({ x, y }, place) => [place === 0 ? 'M' : 'L', x * width, y * height]),
        ...line,
        fill: null,
        strokeWidth: tool === 'highlighter' ? strokeWidth * 4 : strokeWidth,
        opacity: tool === 'highlighter' ? 0.35 : 1,
        strokeLineCap: 'round',
        strokeLineJoin: 'round',
      };
    case 'text':
    case 'check':
    case 'cross': {
      const written = { text, check: '✓', cross: '✗' }[tool];
      if (!written) return null;
      return {
        type: 'Textbox',
        ...corner,
        width: Math.max(40, (box?.w ?? 0.4) * width),
        text: written,
        fontSize: Math.max(10, (mark.fontSize ?? 0.028) * width),
        fontWeight: 'bold',
        fontFamily: "'Manrope', sans-serif",
        fill: { text: color, check: CHECK_COLOR, cross: CROSS_COLOR }[tool],
        editable: tool === 'text',
        customTool: tool,
      };
    }
    default:
      return null;
  }
}
