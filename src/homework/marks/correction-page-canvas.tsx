import { useEffect, useEffectEvent, useRef, type MouseEvent, type PointerEvent } from 'react';
import { flushSync } from 'react-dom';
import { loadArabicHand, useFonts } from './fonts';
import { frameOf } from './frames';
import {
  erasing,
  framing,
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
import { Framing, SelectionFrame } from './selection-frame';
import type { Point } from './shape';
import { TextEditor } from './text-editor';
import { placeOn, useFinger } from './use-finger';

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

export function CorrectionPageCanvas(props: CorrectionPageCanvasProps) {
  const { index, page, rotation, displayWidth, marks, tool, selection, onSelect, onChange, labels } = props;
  const root = useRef<HTMLDivElement>(null);
  const ink = useRef<SVGPathElement>(null);
  const near = useNearView(root);
  const fonts = useFonts(marks, near);
  const wasWriting = useRef(false);
  /** Whether the text being written has its step in the history. */
  const stepMade = useRef(false);

  const scale = displayWidth / 1000;
  const pageHeight = normalizedPageSize(page, rotation).h;
  const height = pageHeight * scale;
  // In px: how far from a mark a finger still hits it, and how far it moves before it draws or drags.
  const [reach, least] = [12 / scale, 5 / scale];
  const { change, dragged, press, handlers } = useFinger(root, scale, () => ink.current?.removeAttribute('d'));

  const written = selection?.writing ? chosenText(marks, selection) : null;
  const still = marks.filter((mark, place) => mark !== written && !change?.changed.has(place));
  const moved = change ? [...change.changed.values(), ...change.added].filter((mark) => mark !== null) : [];
  const chosen = new Map(
    (tool === 'select' && !written && selection ? selection.marks : []).flatMap((place) => {
      const mark = change?.changed.get(place) ?? marks[place];
      return mark ? [[place, mark]] : [];
    }),
  );
  const frame = chosen.size > 0 ? frameOf([...chosen.values()]) : null;

  const choose = (places: readonly number[], writing = false) =>
    onSelect(places.length > 0 ? { page: index, pageHeight, marks: places, writing } : null);

  function report(done: Change | null) {
    if (done && done.changed.size + done.added.length > 0) onChange(withChange(marks, done));
  }

  function remove() {
    onChange(withoutChosen(marks, selection!));
    onSelect(null);
  }

  function pressPage(event: PointerEvent) {
    wasWriting.current = document.activeElement?.closest('[data-writing]') != null;
    switch (tool) {
      case 'pen':
      case 'highlighter':
        return pressToDraw(event, tool);
      case 'rect':
      case 'ellipse':
      case 'line':
      case 'arrow':
        return press(event, shaping(tool, props, least), report);
      case 'eraser':
        return press(event, erasing(marks, reach), report);
      case 'select':
        return pressToChoose(event);
    }
  }

  /** The line grows in the page itself: to draw this component for each of its points would be slow. */
  function pressToDraw(event: PointerEvent, instrument: 'pen' | 'highlighter') {
    const paint = inkOn(ink.current!, instrument, props);
    let drawn: Parameters<Gesture>[0] = [];
    const draw: Gesture = (points) => {
      drawn = points;
      paint(points);
      return null;
    };
    press(event, draw, () => onChange([...marks, freehand(instrument, drawn, props)]));
  }

  function pressToChoose(event: PointerEvent) {
    const found = markAt(marks, placeOn(root.current!, scale)(event), reach);
    if (found < 0) {
      return press(event, framing(least), (done) => done?.framing && choose(marksWithin(marks, done.framing)));
    }
    press(event, moving(new Map([[found, marks[found]!]]), least), (done) => {
      report(done);
      if (done) choose([found]);
    });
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
    const point = placeOn(root.current!, scale)(event);
    const pressed = event.isTrusted; // a key taps without a press: what the last one did has no say
    switch (tool) {
      case 'select': {
        if (pressed && dragged.current) return;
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
        if (!pressed || !wasWriting.current)
          write(marks.length, [...marks, onPage(placedText(tool, point, props), pageHeight)]);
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
    const filled = marks.filter((mark) => !isEmpty(mark));
    if (tool && !written && filled.length < marks.length) onChange(filled, true);
  }, [tool, written, marks, onChange]);

  const type = useEffectEvent((event: KeyboardEvent) => {
    const inField = (event.target as Element).closest('input, textarea, select, [contenteditable]');
    const step = inField || chosen.size === 0 ? undefined : STEPS[event.key];
    if (event.key === 'Escape') onSelect(null);
    else if (!inField && /^(Delete|Backspace)$/.test(event.key)) remove();
    else if (step) onChange(withChange(marks, moving(chosen, 0)([[0, 0], step])!), event.repeat);
    else return;
    event.preventDefault();
    event.stopPropagation();
  });
  const listens = tool !== null && selection !== null;
  useEffect(() => {
    if (!listens) return;
    const listen = (event: KeyboardEvent) => type(event);
    addEventListener('keydown', listen, true);
    return () => removeEventListener('keydown', listen, true);
  }, [listens]);

  return (
    <div
      ref={root}
      tabIndex={-1}
      className="absolute inset-0 outline-none select-none"
      style={{ touchAction: scrolls ? 'pan-x pan-y' : 'none' }}
      onPointerDown={pressPage}
      {...handlers}
      onClick={tap}
    >
      {near && fonts !== null && marks.length > 0 && (
        <MarkLayer marks={still} fonts={fonts} width={displayWidth} height={height} />
      )}
      {near && tool && <MovingMarks marks={moved} height={pageHeight} ink={ink} />}
      {change?.framing && <Framing corners={change.framing} scale={scale} />}
      {frame && (
        <SelectionFrame
          frame={frame}
          scale={scale}
          page={[displayWidth, height]}
          removeLabel={labels.deleteSelected}
          onMove={(event) => press(event, moving(chosen, least), report)}
          onSize={(event, fixed) => press(event, sizing(chosen, frame, fixed), report)}
          onTurn={(event) => press(event, turning(chosen, frame), report)}
          onRemove={remove}
        />
      )}
      {written && (
        <TextEditor
          key={selection!.marks[0]}
          mark={written}
          scale={scale}
          label={labels.text}
          onType={(text) => {
            onChange(withTyping(marks, selection!, text), stepMade.current);
            stepMade.current = true;
          }}
          onRange={(range) => {
            if (String(range) !== String(selection!.range)) onSelect({ ...selection!, range });
          }}
          onEnd={() => onSelect(null)}
        />
      )}
    </div>
  );
}

/** How far each arrow key moves what is chosen, in page units. */
const STEPS: Partial<Record<string, Point>> = {
  ArrowLeft: [-10, 0],
  ArrowRight: [10, 0],
  ArrowUp: [0, -10],
  ArrowDown: [0, 10],
};

const TAPPING = new Set<MarkTool>(['text', 'comment', 'note', 'check', 'cross', 'diacritic']);

function isWritable(mark: AnnotationObject | undefined): boolean {
  return mark?.type === 'Textbox' && mark.editable !== false;
}

function isEmpty(mark: AnnotationObject): boolean {
  return mark.type === 'Textbox' && mark.text.trim() === '';
}
