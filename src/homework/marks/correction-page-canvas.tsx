import { useEffect, useRef } from 'react';
import { loadArabicHand, useFonts } from './fonts';
import { frameOf } from './frames';
import { moving, sizing, turning, withChange } from './gestures';
import type { AnnotationObject, MarkTool } from './mark';
import { MarkLayer } from './mark-layer';
import { MovingMarks } from './moving-marks';
import { useNearView } from './near-view';
import type { Hand } from './new-marks';
import { normalizedPageSize, type PageSize } from './page-turns';
import { chosenText, withoutChosen, type Selection } from './selection';
import { Framing, SelectionFrame } from './selection-frame';
import { TextEditor } from './text-editor';
import { useMarking } from './use-marking';
import { useSelectionKeys } from './use-selection-keys';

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
  const { page, rotation, displayWidth, marks, tool, selection, onSelect, onChange, labels } = props;
  const root = useRef<HTMLDivElement>(null);
  const near = useNearView(root);
  const fonts = useFonts(marks, near);

  const scale = displayWidth / 1000;
  const pageHeight = normalizedPageSize(page, rotation).h;
  const height = pageHeight * scale;
  const { ink, change, least, drag, type, handlers } = useMarking(props, root, scale, pageHeight);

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

  function remove() {
    onChange(withoutChosen(marks, selection!));
    onSelect(null);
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

  useSelectionKeys(tool !== null && selection !== null, {
    leave: () => onSelect(null),
    remove,
    move: frame && ((step, again) => onChange(withChange(marks, moving(chosen, 0)([[0, 0], step])!), again)),
  });

  return (
    <div
      ref={root}
      tabIndex={-1}
      className="absolute inset-0 outline-none select-none"
      style={{ touchAction: scrolls ? 'pan-x pan-y' : 'none' }}
      {...handlers}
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
          onMove={(event) => drag(event, moving(chosen, least))}
          onSize={(event, fixed) => drag(event, sizing(chosen, frame, fixed))}
          onTurn={(event) => drag(event, turning(chosen, frame))}
          onRemove={remove}
        />
      )}
      {written && (
        <TextEditor
          key={selection!.marks[0]}
          mark={written}
          scale={scale}
          label={labels.text}
          onType={type}
          onRange={(range) => {
            if (String(range) !== String(selection!.range)) onSelect({ ...selection!, range });
          }}
          onEnd={() => onSelect(null)}
        />
      )}
    </div>
  );
}

const TAPPING = new Set<MarkTool>(['text', 'comment', 'note', 'check', 'cross', 'diacritic']);

function isEmpty(mark: AnnotationObject): boolean {
  return mark.type === 'Textbox' && mark.text.trim() === '';
}
