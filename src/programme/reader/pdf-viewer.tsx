/*
 * Shows a PDF as one scrolling column of page boxes, with the page and view tools below it. The
 * opened document gives the page sizes; these, the scale and the rotation are laid out as boxes,
 * and the boxes give the column its full height before anything is drawn. Each scroll event then
 * works out which pages are near and hands them to the drawer, which paints into the boxes' own
 * elements. Jumps from the tools and keys go the other way: they set the scroll position first,
 * and the page number follows.
 */
import { memo, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { KeyboardEvent, ReactNode, Ref, RefObject } from 'react';
import { Chargement } from '../../ui/list-state';
import { useFullScreen } from '../../ui/use-full-screen';
import { createPageDrawer } from './page-drawer';
import { askedPage, effectiveScale, GAP, layOut, pagesInView, zoomed } from './page-layout';
import type { PageBox, Size, View } from './page-layout';
import { OutilsDePage, OutilsDeVue } from './reader-tools';
import { useDocument } from './use-document';

interface Props {
  url: string;
  title: string;
  /** What stands in place of the pages when they can't be shown. */
  fallback: (failure: string) => ReactNode;
}

/**
 * One shared array, because a new [] on each render would count as a change for the memo of the
 * boxes and lay out the pages again.
 */
const NO_PAGES: Size[] = [];

/** The pages of a PDF in one column. Only those in view and their neighbours are drawn. */
export function PdfViewer({ url, title, fallback }: Props) {
  const viewer = useRef<HTMLDivElement>(null);
  const area = useRef<HTMLDivElement>(null);
  const column = useRef<HTMLDivElement>(null);
  // Null until the document is open, hence the `?.` in look(). A ref is enough, as nothing
  // rendered depends on it.
  const drawer = useRef<ReturnType<typeof createPageDrawer> | null>(null);
  /** Where the last jump led: at the end of a book, its page may not reach the top. */
  const arrival = useRef({ top: 0, page: 1 });
  const { open, failure } = useDocument(url);
  const size = useInnerSize(area);
  const [view, setView] = useState<View>({ fit: 'width', scale: 1, rotation: 0 });
  const [page, setPage] = useState(1);
  const fullScreen = useFullScreen(viewer);

  const sizes = open?.sizes ?? NO_PAGES;
  // The first page alone sets the scale, even where later pages have another size. Before the
  // document is open there is no first page, and before the first measurement the room is 0 by 0.
  const scale = effectiveScale(view, sizes[0], size);
  const { rotation } = view;
  // Scrolling sets `page` and renders again. The memo keeps the same array then, so that the
  // memoised column of pages is left alone.
  const boxes = useMemo(() => layOut(sizes, scale, rotation), [sizes, scale, rotation]);
  // Merges into the view of this render: of two calls in one event, the second would undo the
  // first.
  const change = (part: Partial<View>) => setView({ ...view, ...part });
  // Steps from the scale in effect. While the pages are fitted, view.scale isn't what the reader
  // sees: at first it is 1, whatever the width gives.
  const zoom = (direction: 1 | -1) => change({ fit: 'custom', scale: zoomed(scale, direction) });

  function look(): void {
    const { scrollTop } = area.current!;
    const { current, near } = pagesInView(boxes, scrollTop, size.height);
    // Say the last page is short and the jump to it stops early: the layout may then name the page
    // before it. As long as the scroll position is exactly where the jump ended, the page asked
    // for stands; the first real scroll ends that.
    setPage(scrollTop === arrival.current.top ? arrival.current.page : current);
    drawer.current?.show({ pages: near, scale, rotation });
  }

  function goTo(asked: number | string): number {
    const number = askedPage(asked, boxes.length);
    area.current!.scrollTop = (boxes[number - 1]?.top ?? 0) - GAP;
    // Read back after the assignment, since the browser holds the position within its limits.
    // look() compares with this value when the scroll event comes, which is after this line.
    arrival.current = { top: area.current!.scrollTop, page: number };
    setPage(number);
    return number;
  }

  /** Who hears the book goes on from that page's title: its words come when it has been drawn. */
  function readFrom(asked: number | string): void {
    // The column's children are in page order and start at 0, and the title is the first child of
    // each. Focus without preventScroll could move the area away from where goTo() has just put
    // it.
    const title = column.current!.children[goTo(asked) - 1]?.firstElementChild as HTMLElement | undefined;
    title?.focus({ preventScroll: true });
  }

  // The effect below depends on the PDF alone: `open` is replaced when the measured sizes turn out
  // to differ, and the drawer must outlive that.
  const pdf = open?.pdf;
  // Has to stay above the effect that looks again. Effects run in the order they are written, so
  // the drawer is there when the first boxes are looked at.
  useEffect(() => {
    if (!pdf) return;
    const drawing = createPageDrawer(pdf, (number) => column.current!.children[number - 1]!.lastElementChild!);
    drawer.current = drawing;
    return drawing.stop;
  }, [pdf]);

  // After a change of scale or rotation the old scroll offset would lie on another page. This
  // centres the column sideways and returns to the top of the current page, not to the same spot
  // within it.
  const keepPlace = useEffectEvent(() => {
    const { scrollWidth, clientWidth } = area.current!;
    area.current!.scrollLeft = (scrollWidth - clientWidth) / 2;
    goTo(page);
  });
  const lookAgain = useEffectEvent(look);
  // A layout effect, so that the place is restored before the browser paints the resized pages.
  useLayoutEffect(() => keepPlace(), [scale, rotation]);
  // New boxes or a new height can bring other pages into view without a scroll event, so the look
  // has to be asked for here.
  useEffect(() => lookAgain(), [boxes, size.height]);
  // The keys are heard on this element, and work from the start without a click.
  useEffect(() => viewer.current!.focus(), []);

  function pressKey(e: KeyboardEvent): void {
    // Other keys find no action and keep their usual effect, such as the up and down arrows that
    // scroll.
    const action = {
      ArrowRight: () => readFrom(page + 1),
      PageDown: () => readFrom(page + 1),
      ArrowLeft: () => readFrom(page - 1),
      PageUp: () => readFrom(page - 1),
      '+': () => zoom(1),
      '=': () => zoom(1),
      '-': () => zoom(-1),
    }[e.key];
    // With these held down the keys belong to the browser: Ctrl and + zooms the whole page, Alt
    // and the left arrow goes back.
    const browsers = e.ctrlKey || e.metaKey || e.altKey;
    // In the page field the arrows move the caret and must not turn pages.
    if (!action || browsers || e.target instanceof HTMLInputElement) return;
    e.preventDefault();
    action();
  }

  return (
    <div
      ref={viewer}
      role="region"
      aria-label={title || 'Lecteur PDF'}
      tabIndex={0}
      onKeyDown={pressKey}
      className={`flex min-h-0 flex-1 flex-col bg-surface -outline-offset-3 pointer-coarse:outline-none ${fullScreen.laidOver ? 'fixed inset-0 z-1' : ''}`}
    >
      <div
        ref={area}
        role="group"
        aria-label="Pages"
        tabIndex={0}
        onScroll={look}
        className="flex min-h-[40dvh] flex-1 -outline-offset-3 overflow-x-auto overflow-y-scroll overscroll-contain bg-neutral-line"
      >
        {failure !== null && <div className="m-auto p-4">{fallback(failure)}</div>}
        {failure === null && !open && (
          <div lang="fr" className="m-auto">
            <Chargement texte="Chargement du document…" />
          </div>
        )}
        <Pages boxes={boxes} title={title || 'Document'} ref={column} />
      </div>
      {failure === null && (
        <div
          lang="fr"
          className="flex flex-wrap items-center justify-center gap-x-6 gap-y-1 border-t border-line px-1 pt-1.5 pb-[max(0.375rem,env(safe-area-inset-bottom))]"
        >
          <OutilsDePage page={page} total={open && sizes.length} aller={goTo} lire={readFrom} />
          <OutilsDeVue
            vue={view}
            echelle={scale}
            zoomer={zoom}
            changer={change}
            plein={fullScreen.full}
            basculerPlein={() => void fullScreen.toggle()}
          />
        </div>
      )}
    </div>
  );
}

/** The boxes have their size from the start, so that each page has its place before it is drawn. */
const Pages = memo(function Pages({
  boxes,
  title,
  ref,
}: {
  boxes: PageBox[];
  title: string;
  ref: Ref<HTMLDivElement>;
}) {
  // readFrom() and the drawer reach into this structure by position: one child for each box, in
  // order, its title first and the box to draw in last. A change here has to be made there too.
  return (
    <div ref={ref} className="mx-auto flex w-max flex-col items-center gap-3 self-start p-3 empty:hidden">
      {boxes.map(({ width, height }, i) => (
        <div key={i} className="relative">
          {/* Unseen without a clip path: two hundred of them slow the scrolling down. */}
          <h3 lang="fr" tabIndex={-1} className="absolute size-px overflow-clip whitespace-nowrap text-transparent">
            {`Page ${i + 1}`}
          </h3>
          <div
            role="img"
            aria-label={`${title} — page ${i + 1}`}
            style={{ width, height }}
            className="relative grid place-items-center overflow-hidden bg-white shadow-float"
          />
        </div>
      ))}
    </div>
  );
});

/** The room inside an element, without its scroll bars. */
function useInnerSize(element: RefObject<HTMLElement | null>): Size {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => {
      const { width, height } = entry!.contentRect;
      setSize({ width, height });
    });
    // The observer reports once as soon as it starts, which replaces the 0 by 0 without waiting
    // for a resize.
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
