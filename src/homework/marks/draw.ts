import type { AnnotationObject, TextMark } from './mark';
import { pathBox, scales, type ShapeMark } from './shape';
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

function drawShape(context: CanvasRenderingContext2D, mark: Lines): void {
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

/** The ground of a text is a little larger than its box, so that no letter touches its edge. */
export const MARGIN = 5;

function drawText(context: CanvasRenderingContext2D, mark: TextMark): void {
  if (!mark.text) return;
  const { width, height, runs } = textLayout(mark);
  context.translate(-width / 2, -height / 2);
  if (mark.backgroundColor) {
    context.fillStyle = mark.backgroundColor;
    context.beginPath();
    context.roundRect(-MARGIN, -MARGIN, width + 2 * MARGIN, height + 2 * MARGIN, MARGIN);
    context.fill();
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
    if (style.underline) context.fillRect(x, y + style.fontSize * 0.15, run.width, style.fontSize / 15);
  }
}

type Lines = Exclude<ShapeMark, { type: 'Group' }>;

const outlines = new WeakMap<object, Path2D>();

/** A shape's line around its own middle. */
export function outline(mark: Lines): Path2D {
  const key = mark.type === 'Path' ? mark.path : mark;
  const line = outlines.get(key) ?? new Path2D(outlineData(mark));
  outlines.set(key, line);
  return line;
}

/** The same as pictures in SVG have it. */
export function outlineData(mark: Lines): string {
  switch (mark.type) {
    case 'Path': {
      const { middle } = pathBox(mark.path);
      return mark.path
        .map(([command, ...numbers]) => command + numbers.map((length, place) => length - middle[place % 2]!).join(' '))
        .join('');
    }
    case 'Line': {
      const [x, y] = [(mark.x2 - mark.x1) / 2, (mark.y2 - mark.y1) / 2];
      return `M${-x} ${-y}L${x} ${y}`;
    }
    case 'Ellipse':
      return `M${-mark.rx} 0${[1, -1].map((side) => `A${mark.rx} ${mark.ry} 0 0 1 ${side * mark.rx} 0`).join('')}Z`;
    case 'Rect':
    case 'Triangle': {
      const [x, y] = [mark.width / 2, mark.height / 2];
      const top = mark.type === 'Rect' ? `M${-x} ${-y}H${x}` : `M0 ${-y}`;
      return `${top}L${x} ${y}H${-x}Z`;
    }
  }
}
