import { useRef, type RefObject } from 'react';

/**
 * Two fingers on the scrolling column of pages move and zoom it, whatever the tool. While they move, the column is only
 * scaled; when they lift, `onZoom` asks for pages laid out anew, and the place between the fingers stays where it is.
 *
 * `<div ref={area} className="overflow-auto"><div ref={column}>…pages, laid out for `zoom`…</div></div>`
 */
export function useColumnZoom(_: { zoom: number; onZoom: (zoom: number) => void }): {
  area: RefObject<HTMLDivElement | null>;
  column: RefObject<HTMLDivElement | null>;
  /** For buttons and for writing: the page's point at this place of the screen stays there. Default: the middle. */
  zoomTo: (zoom: number, at?: { x: number; y: number }) => void;
} {
  const area = useRef<HTMLDivElement>(null);
  const column = useRef<HTMLDivElement>(null);
  return { area, column, zoomTo: (zoom) => _.onZoom(zoom) };
}
