/*
 * Shows a work as one scrolling column, in which each sheet is either a page with its picture or a
 * box that offers to open the file elsewhere. What lies over a page comes from the caller through
 * `layer` and `heard`, so the same column can serve for marking and for reading. Scrolling, wheel
 * and pointer are reported to `view`, which also holds the references to the area and the column
 * and gives the pages their width. Captions and pictures are memoized, because the column is drawn
 * anew with each change to the annotations.
 */
import { ExternalLink, FileQuestion, RotateCw } from 'lucide-react';
import { type KeyboardEvent, memo, type ReactNode } from 'react';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonSecondPetit, boutonTexte } from '../../ui/classes';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Ouvrir } from '../../ui/stored-files';
import { normalizedPageSize } from '../marks/page-turns';
import type { Progress } from './assemble-pages';
import type { CorrectionToolTexts } from './correction-tool-texts';
import type { CorrectionPage } from './document-correction';
import type { PagesView } from './use-pages-view';
import { isPage, type Work } from './use-work';

interface Props {
  t: CorrectionToolTexts;
  work: Work;
  view: PagesView;
  /** What lies over the picture of a page. */
  layer?: (page: CorrectionPage) => ReactNode;
  /** After it, for who hears the page. */
  heard?: (page: CorrectionPage) => ReactNode;
  /**
   * Called at each press of a pointer anywhere in the column, before the page itself hears of it.
   */
  onTouch?: () => void;
}

/** All pages one under the other. Those that are there can be read while the others are on their way. */
export function PageColumn({ t, work, view, layer, heard, onTouch }: Props) {
  const { sheets, pages, progress, annotations } = work;
  // Loading is over and not one page came of it. Then a single message in the middle lists all
  // files, in place of a box per file; if one file of three fails, its box stands in the column
  // among the pages.
  const unreadable = progress === null && pages.length === 0;
  // `byHand` hangs on wheel and pointer and not on `onScroll`, since a scroll event also comes
  // when code moves the view. Enter is announced and handled only where a layer can take the tap.
  return (
    <div
      ref={view.area}
      role="group"
      aria-label={t.thumbnails}
      tabIndex={0}
      aria-keyshortcuts={layer && 'Enter'}
      onKeyDown={layer && tapInTheMiddle}
      onScroll={view.look}
      onWheel={view.byHand}
      onPointerDownCapture={() => {
        // In the capture phase, so it runs even if a layer stops the event on its way up.
        view.byHand();
        onTouch?.();
      }}
      className="relative flex min-w-0 flex-1 overflow-auto overscroll-contain bg-neutral-line -outline-offset-3"
    >
      <div
        ref={view.column}
        className="mx-auto flex w-max min-w-full flex-col items-center gap-2 self-start py-2 empty:hidden"
      >
        {sheets.map((sheet, place) =>
          isPage(sheet) ? (
            <Page
              key={place}
              page={sheet}
              width={view.width}
              rotation={annotations.rotations[sheet.index] ?? 0}
              caption={`${t.page} ${sheet.index + 1} ${t.of} ${pages.length}`}
            >
              {layer?.(sheet)}
              {heard?.(sheet)}
            </Page>
          ) : (
            !unreadable && (
              <div key={place} style={{ width: view.width }} className="grid min-h-64 place-items-center bg-white p-4">
                <Unreadable t={t} urls={[sheet.sourceUrl]} reload={work.reload} />
              </div>
            )
          ),
        )}
        {progress && sheets.length > 0 && <ToCome t={t} {...progress} />}
      </div>
      {progress && sheets.length === 0 && (
        <div className="m-auto">
          <ToCome t={t} {...progress} />
        </div>
      )}
      {unreadable && (
        <div className="m-auto p-4">
          <Unreadable t={t} title={t.noPages} urls={sheets.map(({ sourceUrl }) => sourceUrl)} reload={work.reload} />
        </div>
      )}
    </div>
  );
}

/** For who marks the pages by keyboard: they scroll to the place, and Enter taps on it. */
function tapInTheMiddle(event: KeyboardEvent<HTMLElement>) {
  // On a link, a button or a text being written, Enter keeps its usual meaning.
  if (event.key !== 'Enter' || (event.target as Element).closest('a, button, [contenteditable]')) return;
  event.preventDefault(); // or a comment would begin with a new line
  // Both the rectangle and `elementFromPoint` count from the window's corner, so no scroll offset
  // is needed: an area at 0, 100 of 400 by 600 gives the point 200, 400.
  const { left, top, width, height } = event.currentTarget.getBoundingClientRect();
  const [clientX, clientY] = [left + width / 2, top + height / 2];
  // It has to bubble, or React, which listens at the root, would miss it.
  const tap = new MouseEvent('click', { bubbles: true, clientX, clientY });
  // Only an element inside a page gets the tap; between two pages `closest` finds none and nothing
  // happens.
  document.elementFromPoint(clientX, clientY)?.closest('[data-page] *')?.dispatchEvent(tap);
}

/**
 * A total of 0 means that there is no count to show yet. The isolating characters around the
 * numbers keep "3 / 12" in this order within an Arabic line. When `silent` is set, a line above
 * tells how many are missing, here 9.
 */
function ToCome({ t, done, total, silent }: Progress & { t: CorrectionToolTexts }) {
  return (
    <div>
      {silent && <LigneErreur texte={t.toLoad(total - done)} />}
      <Chargement texte={total > 0 ? `${t.loading} \u2066${done} / ${total}\u2069` : t.loading} />
    </div>
  );
}

interface PageProps {
  page: CorrectionPage;
  width: number;
  /**
   * In degrees, as CSS takes it.
   */
  rotation: number;
  caption: string;
  children?: ReactNode;
}

/** Its place has the right size before the picture is decoded. */
function Page({ page, width, rotation, caption, children }: PageProps) {
  // The height follows from the proportions of the page as it is turned: 1000 by 1400 at a width
  // of 500 gives 700. So nothing below jumps when a picture arrives.
  const { w, h } = normalizedPageSize(page, rotation);
  const height = (width * h) / w;
  return (
    <section data-page={page.index} aria-label={caption} style={{ width }}>
      <Caption caption={caption} file={page.sourceLabel} />
      <div
        style={{ height }}
        className="relative grid grid-cols-1 grid-rows-1 place-items-center overflow-clip bg-white"
      >
        <Picture src={page.src} alt={caption} width={width} height={height} rotation={rotation} />
        {children}
      </div>
    </section>
  );
}

// While a finger draws, thirty pages have to stay as they are.
const Caption = memo(function Caption({ caption, file }: { caption: string; file: string }) {
  // The file's name runs left to right in any language and is hidden from screen readers, which
  // get the caption.
  return (
    <p className="flex justify-between gap-3 pb-1 text-2xs text-neutral-ink">
      <span className="whitespace-nowrap">{caption}</span>
      <bdi dir="ltr" title={file} aria-hidden className="truncate">
        {file}
      </bdi>
    </p>
  );
});

/**
 * Width and height are those of the place on the page, after turning, and not those of the image.
 */
interface PictureProps extends Pick<PageProps, 'width' | 'rotation'> {
  src: string;
  alt: string;
  height: number;
}

/**
 * All its props are strings and numbers, so the memo holds although the parent is drawn anew.
 */
const Picture = memo(function Picture({ src, alt, width, height, rotation }: PictureProps) {
  // A CSS rotation doesn't change the box that the layout reserves, so on a quarter turn the sides
  // are swapped beforehand. For a place of 700 by 500 the image is laid out as 500 by 700 and
  // covers the place once turned. `max-w-none` lets it be wider than its place until then.
  const lies = rotation % 180 !== 0;
  return (
    <img
      src={src}
      alt={alt}
      decoding="async"
      draggable={false}
      className="max-w-none select-none"
      style={{ width: lies ? height : width, height: lies ? width : height, rotate: `${rotation}deg` }}
    />
  );
});

interface UnreadableProps {
  t: CorrectionToolTexts;
  /**
   * Given only when no page at all could be read.
   */
  title?: string;
  urls: readonly string[];
  /**
   * Takes no address: even from the box of a single file it calls the reload of the work.
   */
  reload: () => void;
}

/** The device can't show it here: another app may. */
function Unreadable({ t, title, urls, reload }: UnreadableProps) {
  const commun = useTextesAppli();
  // The buttons are numbered from 1 only if there are several files, to tell them apart.
  return (
    <div className="flex max-w-sm flex-col items-center gap-3 text-center">
      <FileQuestion className="text-muted" />
      {title && <p className="font-semibold">{title}</p>}
      <p className="text-sm text-muted">{t.openFileHint}</p>
      <div className="flex flex-wrap justify-center gap-2">
        {urls.map((url, place) => (
          <Ouvrir key={url} adresse={url} className={boutonSecondPetit}>
            <ExternalLink className="rtl:-scale-x-100" />
            {t.openFile}
            {urls.length > 1 && ` ${place + 1}`}
          </Ouvrir>
        ))}
      </div>
      <button type="button" onClick={reload} className={boutonTexte}>
        <RotateCw />
        {commun.reessayer}
      </button>
    </div>
  );
}
