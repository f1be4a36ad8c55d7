import { useEffect, useEffectEvent, useRef, useState, type PointerEvent, type RefObject } from 'react';
import type { Change, Gesture } from './gestures';
import type { Point } from './shape';

interface Held {
  pointer: number;
  points: Point[];
  at: (event: ClientPlace) => Point;
  gesture: Gesture;
  lift: (change: Change | null) => void;
}

interface ClientPlace {
  clientX: number;
  clientY: number;
}

/** Where on a page, in its units. */
export function placeOn(page: Element, scale: number): (event: ClientPlace) => Point {
  const { left, top } = page.getBoundingClientRect();
  return ({ clientX, clientY }) => [(clientX - left) / scale, (clientY - top) / scale];
}

/** One finger, pen or mouse on a page, from `press` until it lifts. `dropped` is called after it, also when it did nothing. */
export function useFinger(page: RefObject<HTMLElement | null>, scale: number, dropped: () => void) {
  const [change, setChange] = useState<Change | null>(null);
  const held = useRef<Held>(null);
  /** The last press was a drag: the click that follows it is no tap. */
  const dragged = useRef(false);

  function drop() {
    held.current = null;
    setChange(null);
    dropped();
  }

  // A second finger means that the page is to be moved: what the first one has begun is taken back.
  const other = useEffectEvent(({ pointerId }: globalThis.PointerEvent) => {
    if (held.current && held.current.pointer !== pointerId) drop();
  });
  useEffect(() => {
    const listen = (event: globalThis.PointerEvent) => other(event);
    addEventListener('pointerdown', listen, true);
    return () => removeEventListener('pointerdown', listen, true);
  }, []);

  function press(event: PointerEvent, gesture: Gesture, lift: Held['lift']) {
    event.stopPropagation();
    if (!event.isPrimary || event.button !== 0) return;
    const at = placeOn(page.current!, scale);
    page.current!.setPointerCapture(event.pointerId);
    held.current = { pointer: event.pointerId, points: [at(event)], at, gesture, lift };
    dragged.current = false;
    setChange(gesture(held.current.points));
  }

  const handlers = {
    onPointerMove(event: PointerEvent) {
      const { current } = held;
      if (current?.pointer !== event.pointerId) return;
      const all = event.nativeEvent.getCoalescedEvents?.() ?? [];
      current.points.push(...(all.length > 0 ? all : [event]).map(current.at));
      setChange(current.gesture(current.points));
    },
    onPointerUp(event: PointerEvent) {
      const { current } = held;
      if (current?.pointer !== event.pointerId) return;
      const done = current.gesture(current.points);
      dragged.current = done !== null;
      current.lift(done);
      drop();
    },
    onPointerCancel: drop,
  };
  return { change, dragged, press, handlers };
}
