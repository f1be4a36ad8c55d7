import type { AnnotationObject } from './mark';

/** Paints marks in page units: the context is scaled so that the page is 1000 wide. For the screen and for the PDF. */
export function draw(context: CanvasRenderingContext2D, marks: readonly AnnotationObject[]): void {
  for (const mark of marks) {
    context.save();
    context.translate(mark.left, mark.top);
    if (mark.type === 'Path') {
      context.strokeStyle = mark.stroke ?? 'black';
      context.lineWidth = mark.strokeWidth ?? 1;
      context.lineCap = context.lineJoin = 'round';
      context.stroke(new Path2D(mark.path.map((command) => command.join(' ')).join(' ')));
    }
    context.restore();
  }
}
