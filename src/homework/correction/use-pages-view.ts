import { useEffect, useRef, useState, type RefObject } from 'react';
import { glissement } from '../../ui/glide';
import { useColumnZoom } from '../marks/column-zoom';

export const ZOOM_STEPS = [0.5, 0.75, 1, 1.25, 1.5, 2, 3] as const;
const WIDEST = 1100;
/** The current page is the last one that has begun above this part of the window. */
const PROBE = 1 / 3;
/** Above the page that was asked for. */
const GAP = 12;

export interface PagesView {
  area: RefObject<HTMLDivElement | null>;
  column: RefObject<HTMLDivElement | null>;
  /** Of a page, in px. */
  width: number;
  /** The area has less than 600 px. */
  narrow: boolean;
  zoom: number;
  zoomTo: ReturnType<typeof useColumnZoom>['zoomTo'];
  /** From 1. */
  current: number;
  goTo: (page: number) => void;
  /** For the area: it was scrolled, by hand or by us. */
  look: () => void;
  byHand: () => void;
}

/** Which page is read, and how large: what the column of pages and the buttons round it share. */
export function usePagesView(count: number): PagesView {
  const [zoom, setZoom] = useState(1);
  const [room, setRoom] = useState(800);
  const [current, setCurrent] = useState(1);
  /** A page that was asked for stays the current one until somebody scrolls, also when it can't reach the top. */
  const asked = useRef(false);
  const { area, column, zoomTo } = useColumnZoom({ zoom, onZoom: setZoom });

  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => setRoom(entry!.contentRect.width));
    observer.observe(area.current!);
    return () => observer.disconnect();
  }, [area]);

  const pages = () => [...column.current!.querySelectorAll<HTMLElement>('[data-page]')];

  return {
    area,
    column,
    width: Math.round(Math.min(Math.max(280, room - 32), WIDEST) * zoom),
    narrow: room < 600,
    zoom,
    zoomTo,
    current,
    goTo(page) {
      const number = Math.min(Math.max(page, 1), Math.max(count, 1));
      const element = pages()[number - 1];
      if (!element) return;
      asked.current = true;
      area.current!.scrollTo({ top: element.offsetTop - GAP, behavior: glissement() });
      setCurrent(number);
    },
    look() {
      if (asked.current) return;
      const { scrollTop, clientHeight } = area.current!;
      const begun = pages().filter((element) => element.offsetTop <= scrollTop + clientHeight * PROBE);
      setCurrent(Math.max(begun.length, 1));
    },
    byHand: () => {
      asked.current = false;
    },
  };
}

/** The next step up or down from any zoom that two fingers have left. */
export function zoomStep(zoom: number, direction: 1 | -1): number {
  const steps = direction > 0 ? ZOOM_STEPS : ZOOM_STEPS.toReversed();
  return steps.find((step) => (step - zoom) * direction > 0.001) ?? steps.at(-1)!;
}
