import { useEffect, useRef, type PointerEvent } from 'react';
import { draw } from './draw';
import type { AnnotationObject, MarkTool, TextFormat } from './mark';
import { normalizedPageSize, type PageSize } from './page-turns';
import type { Selection } from './selection';

/**
 * The marks of one page, and the hand that makes them. It fills a box with `position: relative` that holds the page's
 * picture, and keeps nothing itself but what a finger is doing: marks, choice and tool belong to the correction tool.
 *
 * Buttons outside act on the same data: `onChange(withoutChosen(marks, selection))` is the bin, `withFormat` makes
 * larger or bold, `withStamp` fills a comment, `onSelect(null)` ends the writing ("تم"). Let such a button keep the
 * keyboard open: `onPointerDown={(event) => event.preventDefault()}`.
 */
export interface CorrectionPageCanvasProps {
  /** The page's place in the work. */
  index: number;
  /** Its picture's true size. */
  page: PageSize;
  rotation: number;
  /** How wide the page is shown, in px. */
  displayWidth: number;
  marks: readonly AnnotationObject[];
  /** Null: the marks are only to be read. */
  tool: MarkTool | null;
  color: string;
  /** The stroke's width as a fraction of the page's. */
  strokeScale: number;
  /** For new texts. */
  format: TextFormat;
  /** What the tool "diacritic" places. */
  diacriticGlyph?: string | null;
  /** The page area has less than 600 px: what is placed is made larger. */
  narrow: boolean;
  /** Null also while something is chosen on another page. */
  selection: Selection | null;
  onSelect: (selection: Selection | null) => void;
  /** One call is one step to undo, unless it `continues` the last: pass both on to `withMarks`. */
  onChange: (marks: readonly AnnotationObject[], continues?: boolean) => void;
}

export function CorrectionPageCanvas(props: CorrectionPageCanvasProps) {
  const { page, rotation, displayWidth, marks, tool, color, strokeScale, onChange } = props;
  const canvas = useRef<HTMLCanvasElement>(null);
  const points = useRef<[number, number][]>([]);
  const { w, h } = normalizedPageSize(page, rotation);
  const scale = displayWidth / w;

  useEffect(() => {
    const context = canvas.current?.getContext('2d');
    if (!context) return;
    context.canvas.width = displayWidth;
    context.canvas.height = h * scale;
    context.scale(scale, scale);
    draw(context, marks);
  }, [marks, displayWidth, h, scale]);

  const at = (event: PointerEvent): [number, number] => {
    const box = event.currentTarget.getBoundingClientRect();
    return [(event.clientX - box.left) / scale, (event.clientY - box.top) / scale];
  };
  const release = () => {
    const drawn = points.current;
    points.current = [];
    if (drawn.length < 2) return;
    onChange([
      ...marks,
      {
        type: 'Path',
        left: 0,
        top: 0,
        originX: 'center',
        originY: 'center',
        path: drawn.map(([x, y], place) => [place ? 'L' : 'M', x, y]),
        stroke: color,
        strokeWidth: strokeScale * 1000,
        fill: null,
        customTool: 'pen',
      },
    ]);
  };

  return (
    <canvas
      ref={canvas}
      className="absolute inset-0 size-full"
      style={{ touchAction: tool === 'pen' ? 'none' : 'pan-x pan-y' }}
      onPointerDown={(event) => {
        if (tool === 'pen') points.current = [at(event)];
      }}
      onPointerMove={(event) => {
        if (points.current.length) points.current.push(at(event));
      }}
      onPointerUp={release}
    />
  );
}
