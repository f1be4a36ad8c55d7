/*
 * Controls for moving through the pages of a work, zooming, turning and downloading them. The
 * current page, the zoom and the turns live outside: the controls read them from `view` and `work`
 * and hand each change back through a callback, so that pieces sharing one view stay in step.
 * `view.current` counts pages from 1, while `page.index` and the keys of `rotations` count from 0,
 * hence the added or subtracted one wherever the two meet. The only state held here is the number
 * being typed and whether a download is running.
 */
import {
  ArrowDownUp,
  ChevronDown,
  ChevronUp,
  Download,
  Eraser,
  FileDown,
  History,
  LoaderCircle,
  Maximize,
  Minimize,
  RotateCcwSquare,
  RotateCwSquare,
  Undo,
  ZoomIn,
  ZoomOut,
} from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { Champ } from '../../ui/field';
import { BoutonIcone, EntreeMenu } from '../../ui/tools';
import type { CorrectionToolTexts } from './correction-tool-texts';
import { RotatedImage } from './rotated-image';
import { type PagesView, zoomStep } from './use-pages-view';
import type { Work } from './use-work';

interface Props {
  t: CorrectionToolTexts;
  work: Work;
  view: PagesView;
}

/** "1 / 3" between two arrows, which run from top to bottom in every language. */
export function PageSteps({ t, work, view, ...pages }: Props & { open: boolean; toggle: () => void }) {
  const { current, goTo } = view;
  const total = work.pages.length;
  // Builds one arrow for a step of -1 or 1. Its label names the page it leads to, not the
  // direction.
  const arrow = (icone: typeof ChevronUp, step: number) => {
    // Held between 1 and the last page, and at 1 while there are no pages. On page 3 of 3 the down
    // arrow computes 4, is brought back to 3, equals `current` and so is disabled; the up arrow
    // leads to 2.
    const page = Math.min(Math.max(current + step, 1), Math.max(total, 1));
    return (
      <BoutonIcone
        icone={icone}
        aria-label={`${t.page} ${page}`}
        disabled={page === current}
        onClick={() => goTo(page)}
      />
    );
  };
  return (
    <div className="flex items-center">
      {arrow(ChevronUp, -1)}
      <button
        type="button"
        title={t.thumbnails}
        aria-expanded={pages.open}
        disabled={total === 0}
        onClick={pages.toggle}
        className="min-h-11 min-w-11 rounded-control px-1 font-semibold whitespace-nowrap aria-expanded:text-blue"
      >
        <bdi dir="ltr">{total > 0 ? `${current} / ${total}` : '–'}</bdi>
      </button>
      {arrow(ChevronDown, 1)}
    </div>
  );
}

/**
 * The factor 1 is the fitted size, so the button in the middle shows 100 % there and returns to it
 * from any other zoom. Both magnifiers step from the present zoom through `zoomStep`, which alone
 * decides the next factor.
 */
export function ZoomTools({ t, view: { zoom, zoomTo } }: Pick<Props, 't' | 'view'>) {
  return (
    <div className="flex items-center">
      <BoutonIcone icone={ZoomOut} title={t.zoomOut} onClick={() => zoomTo(zoomStep(zoom, -1))} />
      <button
        type="button"
        title={t.fit}
        onClick={() => zoomTo(1)}
        className="min-h-11 min-w-14 rounded-control text-sm font-semibold active:bg-neutral-soft"
      >
        <bdi dir="ltr">{Math.round(zoom * 100)} %</bdi>
      </button>
      <BoutonIcone icone={ZoomIn} title={t.zoomIn} onClick={() => zoomTo(zoomStep(zoom, 1))} />
    </div>
  );
}

/** All pages small, and a field for those who know the number. */
export function Thumbnails({ t, work, view, className }: Props & { className: string }) {
  // `aria-current` both tells a screen reader which page is in view and turns its border blue,
  // through the `group/page` class. A page without an entry in `rotations` stands upright.
  return (
    <ol className={className}>
      {work.pages.map((page) => (
        <li key={page.index}>
          <button
            type="button"
            title={page.sourceLabel}
            aria-label={`${t.page} ${page.index + 1}`}
            aria-current={view.current === page.index + 1 ? 'page' : undefined}
            onClick={() => view.goTo(page.index + 1)}
            className="group/page block w-full text-center text-xs font-semibold"
          >
            <RotatedImage
              src={page.src}
              alt=""
              rotation={work.annotations.rotations[page.index] ?? 0}
              loading="lazy"
              className="rounded-mark border-2 border-line bg-white group-aria-[current]/page:border-blue"
            />
            {page.index + 1}
          </button>
        </li>
      ))}
    </ol>
  );
}

export function PageField({ t, view }: Pick<Props, 't' | 'view'>) {
  const [text, setText] = useState('');
  return (
    <form
      onSubmit={(e) => {
        e.preventDefault();
        // An empty field gives NaN and moves nothing. Any other number goes to `goTo` as typed,
        // without a check against the page count here. The field is emptied either way, so that
        // the placeholder shows the current page again.
        const page = parseInt(text, 10);
        if (!Number.isNaN(page)) view.goTo(page);
        setText('');
      }}
    >
      <Champ
        type="number"
        libelle={t.goTo}
        enterKeyHint="go"
        placeholder={String(view.current)}
        value={text}
        onChange={(e) => setText(e.target.value)}
      />
    </form>
  );
}

interface MenuProps extends Props {
  /** The work's full subtitle, where the header has no room for it. */
  subtitle?: ReactNode;
  /**
   * Clockwise degrees to add to the page in view; a quarter to the left is therefore 270, not -90.
   */
  turn: (degrees: number) => void;
  fullScreen: { full: boolean; toggle: () => unknown };
  downloads: { originals: () => Promise<void>; annotated: () => Promise<void> };
  /**
   * Without it the entry isn't shown.
   */
  clearPage?: () => void;
  /**
   * Runs without `close()` after it, unlike `clearPage`, so whether the menu stays is up to the
   * caller.
   */
  openHistory?: () => void;
  /** Below the width at which the header has them. */
  withZoom: boolean;
  close: () => void;
}

/** Everything that is wanted now and then. */
export function MoreMenu(props: MenuProps) {
  const { t, work, view, subtitle, turn, fullScreen, downloads, clearPage, openHistory, withZoom, close } = props;
  const [busy, setBusy] = useState(false);
  const none = work.pages.length === 0;
  // Straightening adds what is missing to a full circle: a page at 90 is turned by 270, one at 270
  // by 90. At 0 that entry is left out.
  const rotation = work.annotations.rotations[view.current - 1] ?? 0;
  // Closes right after the act has started; a promise that it returns, as the full screen toggle
  // may, isn't waited for.
  const then = (act: () => unknown) => () => {
    act();
    close();
  };
  // The menu stays open until the file is made, with both downloads disabled so that a second tap
  // can't start another. `make` has to settle without rejecting, because a rejection would skip
  // `close()` and leave `busy` set; `useDownloads` catches its failures for that matter.
  async function download(make: () => Promise<void>) {
    setBusy(true);
    await make();
    close();
  }
  return (
    <>
      {subtitle && (
        <p className="px-4 py-2 text-sm text-muted">
          <bdi>{subtitle}</bdi>
        </p>
      )}
      {withZoom && (
        <div className="flex justify-center">
          <ZoomTools t={t} view={view} />
        </div>
      )}
      <EntreeMenu icone={RotateCcwSquare} disabled={none} onClick={then(() => turn(270))}>
        {t.rotateLeft}
      </EntreeMenu>
      <EntreeMenu icone={RotateCwSquare} disabled={none} onClick={then(() => turn(90))}>
        {t.rotateRight}
      </EntreeMenu>
      <EntreeMenu icone={ArrowDownUp} disabled={none} onClick={then(() => turn(180))}>
        {t.rotate180}
      </EntreeMenu>
      {rotation !== 0 && (
        <EntreeMenu icone={Undo} onClick={then(() => turn(360 - rotation))}>
          {t.straighten} <bdi className="text-muted">({rotation}°)</bdi>
        </EntreeMenu>
      )}
      <EntreeMenu icone={fullScreen.full ? Minimize : Maximize} onClick={then(fullScreen.toggle)}>
        {fullScreen.full ? t.exitFullscreen : t.fullscreen}
      </EntreeMenu>
      <EntreeMenu icone={Download} disabled={none || busy} onClick={() => void download(downloads.originals)}>
        {t.downloadOriginal}
      </EntreeMenu>
      <EntreeMenu
        icone={busy ? Turning : FileDown}
        disabled={none || busy}
        onClick={() => void download(downloads.annotated)}
      >
        {t.downloadAnnotated}
      </EntreeMenu>
      {clearPage && (
        <EntreeMenu icone={Eraser} onClick={then(clearPage)}>
          {t.clearPage}
        </EntreeMenu>
      )}
      {openHistory && (
        <EntreeMenu icone={History} onClick={openHistory}>
          {t.history}
        </EntreeMenu>
      )}
    </>
  );
}

/**
 * Stands outside `MoreMenu` so that it remains the same component from one render to the next;
 * defined inside, it would be mounted anew each time and its spin would start over.
 */
const Turning = () => <LoaderCircle className="animate-spin text-muted" />;
