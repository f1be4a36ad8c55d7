import { useEffect, useRef, useState, type MouseEvent, type PointerEvent } from 'react';
import { flushSync } from 'react-dom';
import { fontsReady, loadArabicHand } from './fonts';
import { frameOf } from './frames';
import {
  erasing,
  marksWithin,
  moving,
  shaping,
  sizing,
  turning,
  withChange,
  type Change,
  type Gesture,
} from './gestures';
import { markAt } from './hits';
import type { AnnotationObject, MarkTool } from './mark';
import { MarkLayer } from './mark-layer';
import { inkOn, MovingMarks } from './moving-marks';
import { useNearView } from './near-view';
import { freehand, placedText, type Hand } from './new-marks';
import { normalizedPageSize, type PageSize } from './page-turns';
import { chosenText, onPage, withoutChosen, withTyping, type Selection } from './selection';
import { SelectionFrame } from './selection-frame';
import type { Point } from './shape';
import { TextEditor } from './text-editor';
import { forgetLayouts } from './text-layout';

/**
 * The marks of one page, and the hand that makes them. It fills a box with `position: relative` that holds the page's
 * picture, and keeps nothing itself but what a finger is doing: marks, choice and tool belong to the correction tool.
 *
 * Buttons outside act on the same data: `onChange(withoutChosen(marks, selection))` is the bin, `withFormat` makes
 * larger or bold, `withStamp` fills a comment, `onSelect(null)` ends the writing ("تم"). Such a button keeps the
 * keyboard open with `onMouseDown={(event) => event.preventDefault()}`; a field among them stands in an element with
 * `data-writing`, so that the writing goes on while it has the focus. A new tool, an undo and a turn clear the choice.
 */
export interface CorrectionPageCanvasProps extends Hand {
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
  /** Null also while something is chosen on another page. */
  selection: Selection | null;
  onSelect: (selection: Selection | null) => void;
  /** One call is one step to undo, unless it `continues` the last: pass both on to `withMarks`. */
  onChange: (marks: readonly AnnotationObject[], continues?: boolean) => void;
  /** What the bin and the text field are called to those who can't see them. */
  labels: { deleteSelected: string; text: string };
}

interface Finger {
  pointer: number;
  points: Point[];
  at: (event: { clientX: number; clientY: number }) => Point;
  gesture: Gesture;
  lift: (change: Change | null, points: readonly Point[]) => void;
}

export function CorrectionPageCanvas(props: CorrectionPageCanvasProps) {
  const { index, page, rotation, displayWidth, marks, tool, selection, onSelect, onChange, labels } = props;
  const root = useRef<HTMLDivElement>(null);
  const ink = useRef<SVGPathElement>(null);
  const near = useNearView(root);
  const fonts = useFonts(marks, near);
  const [change, setChange] = useState<Change | null>(null);
  const [framing, setFraming] = useState<readonly [Point, Point] | null>(null);
  const finger = useRef<Finger>(null);
  /** The last press was a drag: the click that follows it is no tap. */
  const dragged = useRef(false);
  const wasWriting = useRef(false);
  /** Whether the text being written has its step in the history. */
  const stepMade = useRef(false);

  const scale = displayWidth / 1000;
  const pageHeight = normalizedPageSize(page, rotation).h;
  const height = pageHeight * scale;
  const reach = 12 / scale;
  const written = selection?.writing ? chosenText(marks, selection) : null;
  const choose = (chosen: readonly number[], writing = false) =>
    onSelect(chosen.length > 0 ? { page: index, pageHeight, marks: chosen, writing } : null);

  const still = marks.filter((mark, place) => mark !== written && !change?.changed.has(place));
  const moved = change ? [...change.changed.values(), ...change.added].filter((mark) => mark !== null) : [];

  function press(event: PointerEvent, gesture: Gesture, lift: Finger['lift'] = report) {
    event.stopPropagation();
    if (!event.isPrimary || event.button !== 0) return;
    const { left, top } = root.current!.getBoundingClientRect();
    const at: Finger['at'] = ({ clientX, clientY }) => [(clientX - left) / scale, (clientY - top) / scale];
    root.current!.setPointerCapture(event.pointerId);
    const points = [at(event)];
    finger.current = { pointer: event.pointerId, points, at, gesture, lift };
    dragged.current = false;
    setChange(gesture(points));
  }

  function drop() {
    finger.current = null;
    ink.current?.removeAttribute('d');
    setChange(null);
    setFraming(null);
  }

  function report(done: Change | null) {
    if (done && done.changed.size + done.added.length > 0) onChange(withChange(marks, done));
  }

  function pressPage(event: PointerEvent) {
    wasWriting.current = document.activeElement?.closest('[data-writing]') != null;
    const least = 5 / scale;
    switch (tool) {
      case 'pen':
      case 'highlighter':
        return pressToDraw(event, tool);
      case 'rect':
      case 'ellipse':
      case 'line':
      case 'arrow':
        return press(event, shaping(tool, props, least));
      case 'eraser':
        return press(event, erasing(marks, reach));
      case 'select':
        return pressToChoose(event, least);
    }
  }

  function pressToDraw(event: PointerEvent, instrument: 'pen' | 'highlighter') {
    if (!event.isPrimary || event.button !== 0) return;
    const paint = inkOn(ink.current!, instrument, props);
    press(
      event,
      (points) => {
        paint(points);
        return null;
      },
      (_, points) => onChange([...marks, freehand(instrument, points, props)]),
    );
  }

  function pressToChoose(event: PointerEvent, least: number) {
    const found = markAt(marks, placeOf(event), reach);
    if (found >= 0) {
      return press(event, moving(new Map([[found, marks[found]!]]), least), (done) => {
        report(done);
        if (done) choose([found]);
      });
    }
    press(
      event,
      (points) => {
        if (points.length > 1) setFraming([points[0]!, points.at(-1)!]);
        return null;
      },
      (_, points) => {
        const [from, to] = [points[0]!, points.at(-1)!];
        dragged.current = Math.hypot(to[0] - from[0], to[1] - from[1]) > least;
        if (dragged.current) choose(marksWithin(marks, from, to));
      },
    );
  }

  function placeOf({ clientX, clientY }: MouseEvent): Point {
    const { left, top } = root.current!.getBoundingClientRect();
    return [(clientX - left) / scale, (clientY - top) / scale];
  }

  /** The keyboard opens only for a field that has the focus before the tap is over: hence at once. */
  function write(place: number, list = marks) {
    stepMade.current = list !== marks;
    flushSync(() => {
      if (list !== marks) onChange(list);
      choose([place], true);
    });
  }

  function tap(event: MouseEvent) {
    const point = placeOf(event);
    switch (tool) {
      case 'select': {
        if (dragged.current) return;
        const found = markAt(marks, point, reach);
        const again = selection?.marks.length === 1 && selection.marks[0] === found;
        if (again && isWritable(marks[found])) return write(found);
        return choose(found < 0 ? [] : [found]);
      }
      case 'check':
      case 'cross':
      case 'diacritic':
        return onChange([...marks, placedText(tool, point, props)]);
      case 'text':
      case 'comment':
      case 'note': {
        const found = markAt(marks, point, reach, isWritable);
        if (found >= 0) return write(found);
        // A tap beside the text that was being written only ends it.
        if (!wasWriting.current) write(marks.length, [...marks, onPage(placedText(tool, point, props), pageHeight)]);
      }
    }
  }

  useEffect(() => {
    // Before the first letter is typed: its line would break elsewhere in another font.
    if (tool) loadArabicHand();
  }, [tool]);

  const scrolls = !tool || TAPPING.has(tool);
  useEffect(() => {
    if (scrolls) return;
    // Chromium lets a quick stroke swing on, though nothing scrolls, and takes the next tap for the end of that.
    const stop = (event: TouchEvent) => event.cancelable && event.preventDefault();
    const element = root.current!;
    element.addEventListener('touchmove', stop, { passive: false });
    return () => element.removeEventListener('touchmove', stop);
  }, [scrolls]);

  useEffect(() => {
    // A second finger means that the page is to be moved: what the first one has begun is taken back.
    const other = ({ pointerId }: globalThis.PointerEvent) => {
      if (finger.current && finger.current.pointer !== pointerId) drop();
    };
    addEventListener('pointerdown', other, true);
    return () => removeEventListener('pointerdown', other, true);
  }, []);

  useEffect(() => {
    if (tool && !written && marks.some(isEmpty)) {
      onChange(
        marks.filter((mark) => !isEmpty(mark)),
        true,
      );
    }
  }, [tool, written, marks, onChange]);

  useEffect(() => {
    if (!tool || !selection) return;
    const type = (event: KeyboardEvent) => {
      const inField = (event.target as Element).closest('input, textarea, select, [contenteditable]');
      if (event.key === 'Escape') onSelect(null);
      else if (!inField && /^(Delete|Backspace)$/.test(event.key)) {
        onChange(withoutChosen(marks, selection));
        onSelect(null);
      } else return;
      event.preventDefault();
      event.stopPropagation();
    };
    addEventListener('keydown', type, true);
    return () => removeEventListener('keydown', type, true);
  }, [tool, selection, marks, onSelect, onChange]);
  const chosen = new Map(
    (tool === 'select' && !written && selection ? selection.marks : []).flatMap((place) => {
      const mark = change?.changed.get(place) ?? marks[place];
      return mark ? [[place, mark]] : [];
    }),
  );
  const frame = chosen.size > 0 ? frameOf([...chosen.values()]) : null;

  return (
    <div
      ref={root}
      tabIndex={-1}
      className="absolute inset-0 outline-none select-none"
      style={{ touchAction: scrolls ? 'pan-x pan-y' : 'none' }}
      onPointerDown={pressPage}
      onPointerMove={(event) => {
        const held = finger.current;
        if (held?.pointer !== event.pointerId) return;
        const all = event.nativeEvent.getCoalescedEvents?.() ?? [];
        held.points.push(...(all.length > 0 ? all : [event]).map(held.at));
        setChange(held.gesture(held.points));
      }}
      onPointerUp={(event) => {
        const held = finger.current;
        if (held?.pointer !== event.pointerId) return;
        const done = held.gesture(held.points);
        dragged.current = done !== null;
        held.lift(done, held.points);
        drop();
      }}
      onPointerCancel={drop}
      onClick={tap}
    >
      {near && fonts !== null && marks.length > 0 && (
        <MarkLayer marks={still} fonts={fonts} width={displayWidth} height={height} />
      )}
      {near && tool && <MovingMarks marks={moved} height={pageHeight} ink={ink} />}
      {framing && <Framing from={framing[0]} to={framing[1]} scale={scale} />}
      {frame && (
        <SelectionFrame
          frame={frame}
          scale={scale}
          page={[displayWidth, height]}
          removeLabel={labels.deleteSelected}
          onMove={(event) => press(event, moving(chosen, 5 / scale))}
          onSize={(event, fixed) => press(event, sizing(chosen, frame, fixed))}
          onTurn={(event) => press(event, turning(chosen, frame))}
          onRemove={() => {
            onChange(withoutChosen(marks, selection!));
            onSelect(null);
          }}
        />
      )}
      {written && (
        <TextEditor
          key={`text ${selection!.marks[0]}`}
          mark={written}
          scale={scale}
          label={labels.text}
          onType={(text) => {
            onChange(withTyping(marks, selection!, text), stepMade.current);
            stepMade.current = true;
          }}
          onRange={(range) => {
            const [start, end] = selection!.range ?? [0, 0];
            if (range[0] !== start || range[1] !== end) onSelect({ ...selection!, range });
          }}
          onEnd={() => onSelect(null)}
        />
      )}
    </div>
  );
}

const TAPPING = new Set<MarkTool>(['text', 'comment', 'note', 'check', 'cross', 'diacritic']);

function isWritable(mark: AnnotationObject | undefined): boolean {
  return mark?.type === 'Textbox' && mark.editable !== false;
}

function isEmpty(mark: AnnotationObject): boolean {
  return mark.type === 'Textbox' && mark.text.trim() === '';
}

/** Counts the times that letters have arrived since the first marks could be painted; null before. */
function useFonts(marks: readonly AnnotationObject[], wanted: boolean): number | null {
  const [fonts, setFonts] = useState<number | null>(null);
  useEffect(() => {
    if (!wanted || fonts !== null) return;
    let current = true;
    void fontsReady(marks).then(() => current && setFonts(0));
    return () => {
      current = false;
    };
  }, [marks, wanted, fonts]);
  useEffect(() => {
    const repaint = () => {
      forgetLayouts();
      setFonts((before) => (before === null ? null : before + 1));
    };
    document.fonts.addEventListener('loadingdone', repaint);
    return () => document.fonts.removeEventListener('loadingdone', repaint);
  }, []);
  return fonts;
}

function Framing({ from, to, scale }: { from: Point; to: Point; scale: number }) {
  const [left, top] = [Math.min(from[0], to[0]), Math.min(from[1], to[1])];
  return (
    <div
      className="absolute border border-dashed border-blue bg-blue/10"
      style={{
        left: left * scale,
        top: top * scale,
        width: Math.abs(to[0] - from[0]) * scale,
        height: Math.abs(to[1] - from[1]) * scale,
      }}
    />
  );
}
