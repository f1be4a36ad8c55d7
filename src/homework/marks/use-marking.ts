import { type MouseEvent, type PointerEvent, type RefObject, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { CorrectionPageCanvasProps } from './correction-page-canvas';
import { erasing, framing, marksWithin, moving, shaping, withChange, type Change, type Gesture } from './gestures';
import { markAt } from './hits';
import type { AnnotationObject } from './mark';
import { inkOn } from './moving-marks';
import { freehand, placedText } from './new-marks';
import { onPage, withTyping } from './selection';
import { placeOn, useFinger } from './use-finger';

/**
 * What the tool in hand does where the page is pressed or tapped. `ink` is the line that a pen draws meanwhile, `change`
 * what a finger has done to the marks so far. `drag` is for what lies over the page; `type` takes a text being written.
 */
export function useMarking(
  props: CorrectionPageCanvasProps,
  root: RefObject<HTMLElement | null>,
  scale: number,
  pageHeight: number,
) {
  const { index, marks, tool, selection, onSelect, onChange } = props;
  const ink = useRef<SVGPathElement>(null);
  const wasWriting = useRef(false);
  /** Whether the text being written has its step in the history. */
  const stepMade = useRef(false);

  // In px: how far from a mark a finger still hits it, and how far it moves before it draws or drags.
  const [reach, least] = [12 / scale, 5 / scale];
  const { change, dragged, press, handlers } = useFinger(root, scale, () => ink.current?.removeAttribute('d'));

  const choose = (places: readonly number[], writing = false) =>
    onSelect(places.length > 0 ? { page: index, pageHeight, marks: places, writing } : null);

  function report(done: Change | null) {
    if (done && done.changed.size + done.added.length > 0) onChange(withChange(marks, done));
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

  /** The line grows in the page itself: to draw the page's component for each of its points would be slow. */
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

  function type(text: string) {
    onChange(withTyping(marks, selection!, text), stepMade.current);
    stepMade.current = true;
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

  return {
    ink,
    change,
    least,
    drag: (event: PointerEvent, gesture: Gesture) => press(event, gesture, report),
    type,
    handlers: { ...handlers, onPointerDown: pressPage, onClick: tap },
  };
}

function isWritable(mark: AnnotationObject | undefined): boolean {
  return mark?.type === 'Textbox' && mark.editable !== false;
}
