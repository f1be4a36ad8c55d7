import type { AnnotationObject, TextMark } from './mark';
import { around, pathPoints, scales, type ShapeMark } from './shape';
import { cssFont, textLayout } from './text-layout';

/**
 * Paints marks in page units: scale the context so that the page is 1000 wide. The screen and the PDF look the same
 * since both are painted here. Wait for `fontsReady` first.
 */
export function draw(context: CanvasRenderingContext2D, marks: readonly AnnotationObject[]): void {
  for (const mark of marks) {
    context.save();
    context.translate(mark.left, mark.top);
    context.rotate(((mark.angle ?? 0) * Math.PI) / 180);
    context.scale(...scales(mark));
    context.globalAlpha *= mark.opacity ?? 1;
    if (mark.type === 'Group') draw(context, mark.objects);
    else if (mark.type === 'Textbox') drawText(context, mark);
    else drawShape(context, mark);
    context.restore();
  }
}

function drawShape(context: CanvasRenderingContext2D, mark: Exclude<ShapeMark, { type: 'Group' }>): void {
  const line = outline(mark);
  if (mark.fill && mark.type !== 'Line') {
    context.fillStyle = mark.fill;
    context.fill(line);
  }
  if (!mark.stroke || !mark.strokeWidth) return;
  context.strokeStyle = mark.stroke;
  context.lineWidth = mark.strokeWidth;
  context.lineCap = mark.strokeLineCap ?? 'butt';
  context.lineJoin = mark.strokeLineJoin ?? 'miter';
  context.miterLimit = 4;
  context.stroke(line);
}

function drawText(context: CanvasRenderingContext2D, mark: TextMark): void {
  if (!mark.text) return;
  const { width, height, runs } = textLayout(mark);
  context.translate(-width / 2, -height / 2);
  if (mark.backgroundColor) {
    context.fillStyle = mark.backgroundColor;
    context.fillRect(0, 0, width, height);
  }
  context.textAlign = 'left';
  context.textBaseline = 'alphabetic';
  context.textRendering = 'geometricPrecision';
  for (const run of runs) {
    const { style, x, y } = run;
    context.font = cssFont(style);
    context.fillStyle = style.fill;
    context.direction = run.leftwards ? 'rtl' : 'ltr';
    // Without the override the canvas would order the run anew, and turn its brackets round.
    context.fillText((run.leftwards ? '\u202e' : '\u202d') + run.text + '\u202c', x, y);
    if (style.underline) context.fillRect(x, y + style.fontSize * 0.1, run.width, style.fontSize / 15);
  }
}

type Lines = Exclude<ShapeMark, { type: 'Group' }>;

/** By what of a mark says how it runs: that stays the same object when the mark is moved, turned or scaled. */
const outlines = new WeakMap<object, Path2D>();

/** A shape's line around its own middle. */
export function outline(mark: Lines): Path2D {
  const key = mark.type === 'Path' ? mark.path : mark;
  const known = outlines.get(key);
  if (known) return known;
  const line = new Path2D();
  outlines.set(key, line);
  switch (mark.type) {
    case 'Path': {
      const [x, y] = around(pathPoints(mark.path)).middle;
      line.addPath(
        new Path2D(mark.path.map((command) => command.join(' ')).join('')),
        new DOMMatrix([1, 0, 0, 1, -x, -y]),
      );
      break;
    }
    case 'Line': {
      const [x, y] = [(mark.x2 - mark.x1) / 2, (mark.y2 - mark.y1) / 2];
      line.moveTo(-x, -y);
      line.lineTo(x, y);
      break;
    }
    case 'Ellipse':
      line.ellipse(0, 0, mark.rx, mark.ry, 0, 0, 2 * Math.PI);
      break;
    case 'Rect':
      line.rect(-mark.width / 2, -mark.height / 2, mark.width, mark.height);
      break;
    case 'Triangle':
      line.moveTo(0, -mark.height / 2);
      line.lineTo(mark.width / 2, mark.height / 2);
      line.lineTo(-mark.width / 2, mark.height / 2);
      line.closePath();
  }
  return line;
}
