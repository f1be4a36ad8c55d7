/*
 * Lays a work out over the whole screen: a header, the column of pages, the tools round it and at
 * most one panel on top. The pages, their marks and the zoom belong to the caller and arrive as
 * `work` and `view`; which panel is open is the caller's state too, and the buttons, a touch on
 * the pages and the Escape key change it through `setPanel`. Buttons such as the page steps are
 * built once and then placed in the header on wide screens, or in a row at the foot on phones. The
 * frame has to stand inside a `dialog` element, because it takes that element's cancel event
 * before the tool closes.
 */
import { ArrowLeft, Ellipsis, RotateCwSquare, WifiOff, X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, type ReactNode } from 'react';
import { boutonIcone } from '../../ui/classes';
import { useTelephone } from '../../ui/screen-width';
import { BoutonIcone } from '../../ui/tools';
import { useFullScreen } from '../../ui/use-full-screen';
import { withTurn } from '../marks/annotations';
import { CorrectionHistoryCard } from './correction-history-card';
import type { CorrectionToolTexts } from './correction-tool-texts';
import type { CorrectionPage } from './document-correction';
import type { DossierProps } from './dossier-correction';
import { PageColumn } from './page-column';
import { MoreMenu, PageField, PageSteps, Thumbnails, ZoomTools } from './page-tools';
import { useDownloads } from './use-downloads';
import type { PagesView } from './use-pages-view';
import type { Work } from './use-work';

/** What lies open over the pages: one at a time. */
export type Panel = 'pages' | 'more' | 'history' | 'tools' | 'signs' | null;

interface Props {
  props: DossierProps;
  t: CorrectionToolTexts;
  work: Work;
  view: PagesView;
  panel: Panel;
  setPanel: (panel: Panel) => void;
  /** After the subtitle: whether the work is safe. */
  state?: ReactNode;
  /** At the end of the header. */
  action?: ReactNode;
  /** Below the header. */
  remark?: ReactNode;
  layer?: (page: CorrectionPage) => ReactNode;
  /** After each page, for who hears it. */
  heard?: (page: CorrectionPage) => ReactNode;
  /** In the common row, before the pages. */
  steps?: ReactNode;
  /** On phones below the common row, on tablets at the side. */
  tools?: ReactNode;
  /** The contents of the panels "tools" and "signs". */
  toolPanel?: ReactNode;
  /** For the chosen marks, over the pages. */
  floating?: ReactNode;
  /** Takes the place of all tools at the foot while something is written. */
  writing?: ReactNode;
  /** What Escape and the phone's back key end, before they close the tool. */
  stepBack?: () => void;
  /**
   * Only handed on to the menu "more".
   */
  clearPage?: () => void;
  /**
   * Called just before a turn changes the annotations, and not at all while there is no current
   * page.
   */
  onTurn?: () => void;
}

/** The work over the whole screen: header, pages, and the tools round them, on phones at the thumb. */
export function WorkFrame(frame: Props) {
  const { props, t, work, view, panel, setPanel, state, action, remark, layer, steps, tools, writing, onTurn } = frame;
  const { title, subtitle, history = [], onClose } = props;
  const phone = useTelephone();
  const root = useRef<HTMLDivElement>(null);
  const fullScreen = useFullScreen(root);
  // The first part of the title is kept apart and the others are joined again: "A · B · C" gives
  // the kind "A" and the name "B · C". A title without the separator gets an empty kind, and the
  // header then leaves that part out.
  const [kind, ...name] = title.includes(' · ') ? title.split(' · ') : ['', title];
  const leaveFullScreen = fullScreen.full ? fullScreen.toggle : undefined;
  // One step back ends one thing: first the open panel, then what the caller names, then the full
  // screen. A caller's `stepBack` hides the step out of the full screen, so it has to be undefined
  // while there is nothing to end. If all three are missing, the cancel event goes on and may
  // close the tool.
  const stepBack = panel ? () => setPanel(null) : (frame.stepBack ?? leaveFullScreen);
  // An effect event, because the listener is bound once on mount but must see the `stepBack` of
  // the latest render.
  const goBack = useEffectEvent((e: Event) => {
    if (!stepBack || e.target !== e.currentTarget) return; // a question over the tool
    e.preventDefault();
    // `preventDefault` keeps the dialog open; this keeps its remaining cancel listeners from
    // hearing of a step that was already dealt with here.
    e.stopImmediatePropagation();
    stepBack();
  });
  useEffect(() => {
    // Outside a `dialog` this would fail on mount.
    const dialogue = root.current!.closest('dialog')!;
    const listen = (e: Event) => goBack(e);
    // In the capture phase, to come before the dialog's ordinary listeners. It therefore also
    // hears the cancel event of a dialog nested inside, which is why `goBack` compares the target.
    dialogue.addEventListener('cancel', listen, true);
    return () => dialogue.removeEventListener('cancel', listen, true);
  }, []);
  // Gives a click handler: the button of the open panel closes it, that of another panel puts its
  // own in the place of the open one.
  const toggle = (wanted: Panel) => () => setPanel(panel === wanted ? null : wanted);
  // `view.current` counts from 1, the array from 0. Undefined until the first page is there, so
  // whatever uses it has to allow for that.
  const current = work.pages[view.current - 1];
  const downloads = useDownloads(props, work, current);
  // While files are still to come and the progress is marked silent, the subtitle shows how many
  // are left instead of `state`: 3 done of 5 gives 2.
  const silent = work.progress?.silent ? work.progress : null;

  // The change is a function of the annotations before it, so a second quick turn starts from the
  // result of the first and not from what this render knew. The page is named by its own `index`,
  // not by its place in the column.
  function turn(degrees: number) {
    if (!current) return;
    onTurn?.();
    work.change((before) => withTurn(before, current.index, current, degrees));
  }

  const byTheTools = panel === 'tools' || panel === 'signs';
  // On phones a panel spans the foot of the pages. On wider screens the panels of the tools keep
  // 12rem free at the end edge, the side on which the tools stand in the row, and the others hang
  // from the top corner.
  const place = phone ? 'inset-x-2 bottom-2' : byTheTools ? 'end-48 bottom-2 w-104' : 'end-2 top-2 w-80';
  // The same view for use inside a panel: going to a page also closes the panel, which would
  // otherwise cover the page that was asked for. The thumbnails at the side get the plain `view`,
  // since they cover nothing.
  const closing = {
    ...view,
    goTo(page: number) {
      view.goTo(page);
      setPanel(null);
    },
  };
  const pageSteps = <PageSteps t={t} work={work} view={view} open={panel === 'pages'} toggle={toggle('pages')} />;
  const turnRight = (
    <BoutonIcone icone={RotateCwSquare} title={t.rotateRight} disabled={!current} onClick={() => turn(90)} />
  );
  const more = (
    <BoutonIcone icone={Ellipsis} title={t.more} aria-expanded={panel === 'more'} onClick={toggle('more')} />
  );
  // The strip at the side needs a wide screen and at least two pages. Phones show the thumbnails
  // in the panel "pages" instead.
  const thumbnails =
    phone || work.pages.length < 2 ? null : (
      <Thumbnails
        t={t}
        work={work}
        view={view}
        className="flex w-28 shrink-0 flex-col gap-3 overflow-y-auto bg-neutral-line p-3"
      />
    );

  // The history has an element of its own; the other panels share one box, whose key makes React
  // build it anew when the panel changes, so that `takeFocus` runs again. `toolPanel` is put into
  // that box whichever panel it shows, so the caller must give it only for "tools" and "signs". A
  // touch on the pages closes any panel but "signs". The foot belongs to `writing` on every
  // screen, and without it only phones have one.
  return (
    <div ref={root} className="flex size-full flex-col bg-surface">
      <header className="@container flex items-center gap-2 border-b border-line ps-1 pe-2 pt-[max(0.375rem,env(safe-area-inset-top))] pb-1.5">
        <button type="button" aria-label={t.close} onClick={onClose} className={boutonIcone}>
          <ArrowLeft className="rtl:-scale-x-100" />
        </button>
        <div className="min-w-0 flex-1">
          <h2 className="flex text-md font-semibold">
            {/* Each part on its own: a French title after an Arabic word would lose its beginning. */}
            {kind && <span className="shrink-0 whitespace-pre">{`${kind} · `}</span>}
            <bdi className="truncate">{name.join(' · ')}</bdi>
          </h2>
          <p className="flex items-center gap-2 overflow-x-clip text-sm text-muted">
            <bdi className="truncate">{phone ? subtitle?.split(' · ')[0] : subtitle}</bdi>
            {silent ? (
              <span className="flex shrink-0 items-center gap-1 text-amber-ink">
                <WifiOff className="size-4" />
                {t.toLoad(silent.total - silent.done)}
              </span>
            ) : (
              state
            )}
          </p>
        </div>
        {!phone && (
          <div className="flex shrink-0 items-center gap-2">
            {pageSteps}
            <ZoomTools t={t} view={view} />
            {turnRight}
            {more}
          </div>
        )}
        {action}
      </header>
      {remark}
      <div className="relative flex min-h-0 flex-1">
        {thumbnails}
        <PageColumn
          t={t}
          work={work}
          view={view}
          layer={layer}
          heard={frame.heard}
          onTouch={() => panel !== 'signs' && setPanel(null)}
        />
        {!phone && tools}
        {frame.floating && !panel && (
          <div className="absolute start-2 bottom-2 z-1 max-w-[calc(100%-1rem)] animate-fade rounded-card bg-surface shadow-float">
            {frame.floating}
          </div>
        )}
        {panel === 'history' ? (
          <aside
            ref={takeFocus}
            tabIndex={-1}
            aria-label={t.history}
            className="absolute inset-y-0 start-0 z-1 w-full overflow-y-auto bg-ground p-4 shadow-float sm:max-w-sm"
          >
            <div className="flex items-center justify-between pb-2">
              <h3 className="text-lg font-semibold">{t.history}</h3>
              <button type="button" aria-label={t.close} onClick={() => setPanel(null)} className={boutonIcone}>
                <X />
              </button>
            </div>
            {history.map((correction) => (
              <CorrectionHistoryCard key={correction.id} correction={correction} t={t} />
            ))}
          </aside>
        ) : (
          panel && (
            <div
              key={panel}
              ref={takeFocus}
              tabIndex={-1}
              className={`absolute z-1 max-h-[calc(100%-1rem)] animate-fade overflow-y-auto rounded-card bg-surface shadow-float ${place}`}
            >
              {panel === 'pages' && (
                <div className="flex flex-col gap-4 p-4">
                  <PageField t={t} view={closing} />
                  {phone && <Thumbnails t={t} work={work} view={closing} className="grid grid-cols-4 gap-3" />}
                </div>
              )}
              {panel === 'more' && (
                <div className="py-2">
                  <MoreMenu
                    t={t}
                    work={work}
                    view={view}
                    subtitle={phone && subtitle}
                    turn={turn}
                    fullScreen={fullScreen}
                    downloads={downloads}
                    clearPage={frame.clearPage}
                    openHistory={history.length > 0 ? () => setPanel('history') : undefined}
                    withZoom={phone}
                    close={() => setPanel(null)}
                  />
                </div>
              )}
              {frame.toolPanel}
            </div>
          )
        )}
      </div>
      {writing ||
        (phone && (
          <div className="@container border-t border-line pb-[env(safe-area-inset-bottom)]">
            <div className="flex items-center justify-between px-1 *:min-w-0">
              {steps ?? <ZoomTools t={t} view={view} />}
              {pageSteps}
              <div className="flex">
                {turnRight}
                {more}
              </div>
            </div>
            {tools}
          </div>
        ))}
    </div>
  );
}

/** For what lies open over the pages: who uses keys goes on in it, and afterwards where it was opened. */
function takeFocus(panel: HTMLElement | null) {
  // Read before the focus moves, or the panel itself would be taken for the opener. The function
  // stands outside the component so that it stays the same one: React would run an inline ref
  // again at each render and pull the focus back to the panel.
  const opener = document.activeElement as HTMLElement | null;
  panel?.focus();
  return () => {
    // Runs as a ref cleanup while the panel is still in the document. Who has moved the focus
    // elsewhere meanwhile keeps it there. When the menu leads to the history, the menu's cleanup
    // comes first, so its button becomes the opener of the history too.
    if (panel?.contains(document.activeElement)) opener?.focus();
  };
}
