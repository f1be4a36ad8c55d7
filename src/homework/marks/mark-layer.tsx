import { useLayoutEffect, useRef } from 'react';
import { draw } from './draw';
import type { AnnotationObject } from './mark';

/** A phone would need 60 MB for the canvas of a page that is zoomed three times. */
const MOST_POINTS = 6_000_000;

/** Marks painted on a page shown `width` × `height` px. */
export function MarkLayer({
  marks,
  width,
  height,
}: {
  marks: readonly AnnotationObject[];
  width: number;
  height: number;
}) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const painted = useRef<readonly AnnotationObject[]>(null);

  // The memory of a canvas is freed at once only when it loses its size.
  useLayoutEffect(() => {
    const element = canvas.current!;
    const density = Math.min(devicePixelRatio, Math.sqrt(MOST_POINTS / (width * height)));
    element.width = width * density;
    element.height = height * density;
    element.getContext('2d')!.scale(element.width / 1000, element.width / 1000);
    return () => {
      element.width = 0;
      painted.current = null;
    };
  }, [width, height]);

  useLayoutEffect(() => {
    const context = canvas.current!.getContext('2d')!;
    const before = painted.current ?? [];
    // Most often a mark was added: the others stay as they are.
    const continued = before.every((mark, place) => mark === marks[place]);
    if (!continued) context.clearRect(0, 0, 1000, (1000 * height) / width);
    draw(context, continued ? marks.slice(before.length) : marks);
    painted.current = marks;
  }, [marks, width, height]);

  return <canvas ref={canvas} className="pointer-events-none absolute inset-0 size-full" />;
}
