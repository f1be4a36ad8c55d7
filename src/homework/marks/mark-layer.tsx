import { useLayoutEffect, useRef } from 'react';
import { draw } from './draw';
import { frameCorners, paintedBox } from './frames';
import type { AnnotationObject } from './mark';
import { around } from './shape';

/** Marks painted over a page that is shown `width` × `height` px. `fonts` is another number when letters have arrived. */
export function MarkLayer({
  marks,
  fonts,
  width,
  height,
}: {
  marks: readonly AnnotationObject[];
  fonts: number;
  width: number;
  height: number;
}) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const context = useRef<CanvasRenderingContext2D>(null);
  const painted = useRef<readonly AnnotationObject[]>([]);

  useLayoutEffect(() => {
    const element = canvas.current!;
    context.current = openCanvas(element, width, height);
    painted.current = [];
    return () => {
      // Without a size its memory is free at once.
      element.width = 0;
    };
  }, [width, height]);

  useLayoutEffect(() => {
    context.current!.clearRect(0, 0, 1000, (1000 * height) / width);
    painted.current = [];
  }, [fonts, width, height]);

  useLayoutEffect(() => {
    repaint(context.current!, painted.current, marks);
    painted.current = marks;
  }, [marks, fonts, width, height]);

  return <canvas ref={canvas} className="pointer-events-none absolute inset-0 size-full" />;
}

/** Paints only where something has changed: a page can have hundreds of strokes. */
function repaint(
  context: CanvasRenderingContext2D,
  before: readonly AnnotationObject[],
  marks: readonly AnnotationObject[],
): void {
  if (before.every((mark, place) => mark === marks[place])) return draw(context, marks.slice(before.length));
  const [old, now] = [new Set(before), new Set(marks)];
  const changed = [...before.filter((mark) => !now.has(mark)), ...marks.filter((mark) => !old.has(mark))];
  const { middle, width, height } = around(
    changed.map(paintedBox).flatMap((box) => frameCorners({ ...box, angle: 0 })),
  );
  const [left, top] = [middle[0] - width / 2, middle[1] - height / 2];
  context.save();
  context.beginPath();
  context.rect(left, top, width, height);
  context.clip();
  context.clearRect(left, top, width, height);
  const reached = marks.filter((mark) => {
    const box = paintedBox(mark);
    const [x, y] = [Math.abs(box.middle[0] - middle[0]), Math.abs(box.middle[1] - middle[1])];
    return x < (box.width + width) / 2 && y < (box.height + height) / 2;
  });
  draw(context, reached);
  context.restore();
}

/** A phone would need 60 MB for the canvas of a page that is zoomed three times. */
const MOST_POINTS = 6_000_000;

/** Gives a canvas over a page shown `width` × `height` px its points; it is painted in page units. */
function openCanvas(canvas: HTMLCanvasElement, width: number, height: number): CanvasRenderingContext2D {
  const density = Math.min(devicePixelRatio, Math.sqrt(MOST_POINTS / (width * height)));
  canvas.width = width * density;
  canvas.height = height * density;
  const context = canvas.getContext('2d')!;
  context.scale(canvas.width / 1000, canvas.width / 1000);
  return context;
}
