import { useCallback, useEffect, useLayoutEffect, useRef, type RefObject } from 'react';
import { flushSync } from 'react-dom';

const LEAST_ZOOM = 0.5;
const MOST_ZOOM = 3;

/** In px: below this size letters are hard to write, and some phones would zoom by themselves. */
const READABLE = 16;

/** In px: what stays free beside a text that would be wider than the screen. */
const EDGE = 12;

type Place = readonly [x: number, y: number];

/** A part of a page, and where on the screen it is to lie. */
interface Anchor {
  page: Element;
  part: Place;
  to: Place;
}

/**
 * Two fingers on the scrolling column of pages move and zoom it, whatever the tool. While they move, the column is only
 * scaled; when they lift, `onZoom` asks for pages laid out anew, and what lay between the fingers stays there. While a
 * text is written it comes nearer or goes further away, so that the text can be read whole, and back afterwards.
 *
 * `<div ref={area} className="overflow-auto"><div ref={column}>…pages with their pictures, laid out for `zoom`…`
 */
export function useColumnZoom({ zoom, onZoom }: { zoom: number; onZoom: (zoom: number) => void }): {
  area: RefObject<HTMLDivElement | null>;
  column: RefObject<HTMLDivElement | null>;
  /** For buttons: what lies in the middle stays there. */
  zoomTo: (zoom: number) => void;
} {
  const area = useRef<HTMLDivElement>(null);
  const column = useRef<HTMLDivElement>(null);
  const anchor = useRef<Anchor>(null);
  const now = useRef({ zoom, onZoom });
  useEffect(() => {
    now.current = { zoom, onZoom };
  });

  const settle = useCallback(() => {
    if (!anchor.current || !area.current) return;
    const { page, part, to } = anchor.current;
    anchor.current = null;
    const box = page.getBoundingClientRect();
    area.current.scrollLeft += box.left + part[0] * box.width - to[0];
    area.current.scrollTop += box.top + part[1] * box.height - to[1];
  }, []);
  useLayoutEffect(settle, [zoom, settle]);

  const zoomWith = useCallback(
    (wanted: number, kept: Anchor) => {
      anchor.current = kept;
      const next = Math.round(within(wanted) * 100) / 100;
      if (next === now.current.zoom) settle();
      else flushSync(() => now.current.onZoom(next));
    },
    [settle],
  );

  useEffect(() => {
    const [scrolled, pages] = [area.current!, column.current!];
    const stop = [
      followFingers(scrolled, pages, () => now.current.zoom, zoomWith),
      fitToWrite(scrolled, pages, () => now.current.zoom, zoomWith),
    ];
    return () => stop.forEach((end) => end());
  }, [zoomWith]);

  const zoomTo = useCallback(
    (wanted: number) => zoomWith(wanted, anchorAt(column.current!, middle(area.current!))),
    [zoomWith],
  );
  return { area, column, zoomTo };
}

type ZoomTo = (zoom: number, kept: Anchor) => void;

function within(zoom: number): number {
  return Math.min(Math.max(zoom, LEAST_ZOOM), MOST_ZOOM);
}

function middle(element: Element): Place {
  const { left, top, width, height } = element.getBoundingClientRect();
  return [left + width / 2, top + height / 2];
}

/** Only the pictures grow with the zoom, not what stands between them. */
function anchorAt(column: Element, [x, y]: Place, to: Place = [x, y]): Anchor {
  const pictures = [...column.querySelectorAll('img')];
  const page = pictures.find((picture) => picture.getBoundingClientRect().bottom >= y) ?? pictures.at(-1) ?? column;
  const box = page.getBoundingClientRect();
  return { page, part: [(x - box.left) / box.width, (y - box.top) / box.height], to };
}

function followFingers(area: HTMLElement, column: HTMLElement, zoomNow: () => number, zoomTo: ZoomTo) {
  let pinch: { from: Place; apart: number; scroll: Place; to: Place; factor: number } | null = null;

  const begin = (event: TouchEvent) => {
    if (event.touches.length !== 2) return;
    // Or the browser would scroll as well.
    if (event.cancelable) event.preventDefault();
    const { between, apart } = twoFingers(event);
    pinch = { from: between, apart, scroll: [area.scrollLeft, area.scrollTop], to: between, factor: 1 };
    const box = column.getBoundingClientRect();
    column.style.transformOrigin = `${between[0] - box.left}px ${between[1] - box.top}px`;
  };
  const move = (event: TouchEvent) => {
    if (!pinch || event.touches.length !== 2) return;
    const { between, apart } = twoFingers(event);
    const { from, scroll } = pinch;
    pinch.to = between;
    pinch.factor = within((zoomNow() * apart) / pinch.apart) / zoomNow();
    const x = between[0] - from[0] + area.scrollLeft - scroll[0];
    const y = between[1] - from[1] + area.scrollTop - scroll[1];
    column.style.transform = `translate(${x}px, ${y}px) scale(${pinch.factor})`;
  };
  const end = () => {
    if (!pinch) return;
    const { from, to, factor, scroll } = pinch;
    pinch = null;
    column.style.transform = '';
    const scrolled = [area.scrollLeft - scroll[0], area.scrollTop - scroll[1]] as const;
    zoomTo(zoomNow() * factor, anchorAt(column, [from[0] - scrolled[0], from[1] - scrolled[1]], to));
  };

  area.style.touchAction = 'pan-x pan-y';
  const stopping = new AbortController();
  const { signal } = stopping;
  area.addEventListener('touchstart', begin, { passive: false, signal });
  area.addEventListener('touchmove', move, { passive: true, signal });
  area.addEventListener('touchend', end, { signal });
  area.addEventListener('touchcancel', end, { signal });
  return () => stopping.abort();
}

function twoFingers({ touches }: TouchEvent): { between: Place; apart: number } {
  const [{ clientX: x, clientY: y }, { clientX: otherX, clientY: otherY }] = [touches[0]!, touches[1]!];
  return { between: [(x + otherX) / 2, (y + otherY) / 2], apart: Math.hypot(otherX - x, otherY - y) };
}

/** A text that is being written says its size in `data-writing`. */
function fitToWrite(area: HTMLElement, column: HTMLElement, zoomNow: () => number, zoomTo: ZoomTo) {
  let before: { zoom: number; view: Anchor; near: number } | null = null;
  const focus = ({ target }: FocusEvent) => {
    const text = (target as Element).closest<HTMLElement>('[data-writing]');
    const size = Number(text?.dataset.writing);
    if (!text || !size) return;
    // The focus comes while the page is still being drawn.
    requestAnimationFrame(() => {
      if (!text.isConnected) return;
      const { left, top, width, height } = area.getBoundingClientRect();
      const fitting = (width - 2 * EDGE) / text.getBoundingClientRect().width;
      const factor = size < READABLE - 1 ? READABLE / size : Math.min(1, Math.max(fitting, READABLE / size));
      if (factor === 1) return;
      const [zoom, view] = [zoomNow(), anchorAt(column, middle(area))];
      // The keyboard will cover the lower half.
      zoomTo(zoom * factor, anchorAt(column, middle(text), [left + width / 2, top + height / 4]));
      before ??= { zoom, view, near: zoomNow() };
    });
  };
  const blur = ({ target, relatedTarget }: FocusEvent) => {
    const text = (target as Element).closest('[data-writing]');
    if (!text || !before || (relatedTarget as Element | null)?.closest('[data-writing]')) return;
    const { zoom, view, near } = before;
    before = null;
    // Who has zoomed meanwhile wants it so.
    requestAnimationFrame(() => zoomNow() === near && zoomTo(zoom, view));
  };
  // The keyboard takes its room from the pages.
  const observer = new ResizeObserver(() => {
    document.activeElement?.closest('[data-writing]')?.scrollIntoView({ block: 'center', inline: 'nearest' });
  });
  observer.observe(area);
  area.addEventListener('focusin', focus);
  area.addEventListener('focusout', blur);
  return () => {
    observer.disconnect();
    area.removeEventListener('focusin', focus);
    area.removeEventListener('focusout', blur);
  };
}
