/*
 * Brings the pages, the teacher's hand, the selected text and the sending together on one screen.
 * `useWork` holds pages and annotations, and what the canvas, the text bars or the clearing do to
 * marks goes through `setMarks` into its `change`; undo and redo call `change` directly. The
 * selection only points to a mark, so it is dropped whenever that mark may go or lose its place on
 * view: on a new tool, an undo, a turn of page, a clearing or a sending. After a successful `send`
 * the pages stay on view without their tools. The hand outlives the screen in a module variable,
 * for the next work.
 */
import { CloudCheck, LoaderCircle, Send } from 'lucide-react';
import { memo, useCallback, useEffect, useState, type ComponentProps } from 'react';
import { formatHeure } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonPrincipal } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { Message } from '../../ui/message';
import { SansPlace } from '../../ui/no-room';
import { useTelephone } from '../../ui/screen-width';
import { useBrouillon } from '../../ui/use-brouillon';
import { withMarks } from '../marks/annotations';
import { CorrectionPageCanvas } from '../marks/correction-page-canvas';
import type { AnnotationObject, PartStyle } from '../marks/mark';
import type { Hand } from '../marks/new-marks';
import { chosenText, type Selection, withFormat, withoutChosen, withStamp } from '../marks/selection';
import { ARABIC_DIACRITICS, CORRECTION_COLORS, startFormat, STROKE_SCALES } from '../marks/tools';
import { correctionToolTexts, type CorrectionToolTexts } from './correction-tool-texts';
import { hasMarks } from './corrections-service';
import type { CorrectionPage, DocumentCorrection } from './document-correction';
import type { DossierProps } from './dossier-correction';
import { Signs, ToolColumn, type ToolHand, ToolPanel, ToolRow, UndoAndRedo } from './mark-tools';
import { wasTriedHere } from './send-correction';
import { SendDialog } from './send-dialog';
import { type DraftState, useDraft } from './use-draft';
import { usePagesView } from './use-pages-view';
import { useUndoKeys } from './use-undo-keys';
import { useWork, type Work } from './use-work';
import { type Panel, WorkFrame } from './work-frame';
import { TextTools, WritingBar } from './writing-bar';

/** Colour, width and format stay as they were chosen, from one work to the next. */
let lastHand: ToolHand | null = null;

/**
 * One shared empty list: a new `[]` at each render would look like a change to the memo of every
 * page without marks.
 */
const NO_MARKS: readonly AnnotationObject[] = [];

/** Where a teacher marks a work and sends it back. Nothing is lost when it closes: the device keeps it. */
export default function MarkingTool(props: DossierProps) {
  const { fileUrls, history = [], onSend, onClose } = props;
  const t = correctionToolTexts(useLangueAppli());
  const phone = useTelephone();
  const work = useWork(fileUrls, true);
  const view = usePagesView(work.pages.length);
  // The order of the parts counts: defaults first, then what was chosen last, then the pen. After
  // a work that ended with a red eraser, the next begins with a red pen.
  const [hand, setHand] = useState<ToolHand>(() => ({
    color: CORRECTION_COLORS[0].id,
    strokeScale: STROKE_SCALES[2],
    format: startFormat(innerWidth < 600),
    diacriticGlyph: ARABIC_DIACRITICS[0].glyph,
    ...lastHand,
    tool: 'pen',
  }));
  const draft = useDraft(props.draft, work);
  const [panel, setPanel] = useState<Panel>(null);
  const [selection, setSelection] = useState<Selection | null>(null);
  // The note is kept under the work's first file, so works that begin with different files don't
  // share one.
  const [{ note }, write, forgetNote] = useBrouillon(`correction:${fileUrls[0]}`, () => ({ note: '' }));
  // Whether the dialog is open. It stays open after a success and learns of it through `sent`.
  const [sending, setSending] = useState(false);
  const [sent, setSent] = useState(false);

  const { annotations, pages, change } = work;
  const marksOf = (page: number) => annotations.marks[page] ?? NO_MARKS;
  // Its identity changes only with `change`, which the memo of `PageMarks` depends on. The new
  // marks are worked into the annotations of that moment, so two quick changes don't overwrite
  // each other.
  const setMarks = useCallback(
    (page: number, marks: readonly AnnotationObject[], continues?: boolean) =>
      change((before) => withMarks(before, page, marks, continues)),
    [change],
  );
  // Looked up anew at each render, so the bars show the text as it is now and not as it was when
  // it was selected.
  const chosen = selection && chosenText(marksOf(selection.page), selection);
  // Over all pages, for the dialog: two marks on page 0 and one on page 2 make 3.
  const count = Object.values(annotations.marks).reduce((sum, marks) => sum + marks.length, 0);
  // The history has the newest first, so this finds the latest correction that shares at least one
  // file with the work.
  const elsewhere = useSentElsewhere(
    history.find(({ originalUrls }) => originalUrls.some((url) => fileUrls.includes(url))),
    work,
  );
  const off = sent || pages.length === 0;

  // A change of colour, width, format or sign ends at the early return, so the selected text and
  // the open panel stay. A tool clears the selection and closes the panel, except the one for
  // signs, which opens its own.
  const choose = useCallback((choice: Partial<ToolHand>) => {
    setHand((before) => ({ ...before, ...choice }));
    if (!choice.tool) return;
    setSelection(null);
    setPanel(choice.tool === 'diacritic' ? 'signs' : null);
  }, []);

  useEffect(() => {
    lastHand = hand;
  }, [hand]);

  /** The signs are the first thing that a second tap on their tool asks for. */
  function toggleTools() {
    // With the signs' tool in hand, taps lead from nothing to the signs, then to all tools, then
    // to nothing. With another tool they open and close the tools.
    if (panel === 'tools') setPanel(null);
    else setPanel(hand.tool === 'diacritic' && panel !== 'signs' ? 'signs' : 'tools');
  }

  // The step may remove the very text that is selected, so the selection goes first. Buttons and
  // keys share this function.
  const takeBack: typeof change = (next) => {
    setSelection(null);
    change(next);
  };

  // Runs a function of marks and selection on the page of the selection, and does nothing without
  // one.
  function changeChosen(changed: typeof withoutChosen, continues?: boolean) {
    if (selection) setMarks(selection.page, changed(marksOf(selection.page), selection), continues);
  }

  // Restyles the selected text and remembers the look for the next one, unless it is a colour.
  // `choose` gets no `tool` here, so the text stays selected and can be restyled again.
  function format(look: PartStyle) {
    changeChosen((marks, which) => withFormat(marks, which, look));
    // The next text looks the same; its colour is the pen's.
    if (!look.fill) choose({ format: { ...hand.format, ...look } });
  }

  function remove() {
    changeChosen(withoutChosen);
    setSelection(null);
  }

  function stamp(text: string) {
    changeChosen((marks, which) => withStamp(marks, which, text), true);
    setSelection(null);
  }

  async function clearPage() {
    // The view counts pages from 1, the marks from 0: page 3 on view is key 2. It is fixed before
    // the question, so the answer applies to the page asked about even if the view moves
    // meanwhile.
    const page = view.current - 1;
    if (marksOf(page).length === 0) return;
    if (!(await confirmer({ titre: t.clearConfirm, bouton: t.clearPage }))) return;
    setMarks(page, []);
    setSelection(null);
  }

  async function send() {
    const { marks, rotations } = annotations;
    // The dialog opens only from a button that is drawn when `onSend` is there, hence the `!`.
    const result = await onSend!({ originalUrls: fileUrls, pages: [...pages], annotations: marks, rotations, note });
    // A failure goes back to the dialog with nothing cleared: marks, note and tools are all there
    // for another try.
    if (!result.success) return result;
    setSent(true);
    setSelection(null);
    forgetNote();
    work.finish(result.correction.correctedUrl);
    return result;
  }

  useUndoKeys(sent || sending, takeBack);

  // A page gets the selection only if it is its own, and null otherwise, so a new selection
  // redraws just the pages it leaves and enters. Once sent, the tool is null while the rest of the
  // hand stays.
  const layer = (page: CorrectionPage) => (
    <PageMarks
      hand={hand}
      tool={sent ? null : hand.tool}
      narrow={view.narrow}
      page={page}
      rotation={annotations.rotations[page.index] ?? 0}
      displayWidth={view.width}
      marks={marksOf(page.index)}
      t={t}
      selection={selection?.page === page.index ? selection : null}
      onSelect={setSelection}
      setMarks={setMarks}
    />
  );

  const tools = { t, hand, choose, disabled: off };
  const steps = <UndoAndRedo t={t} annotations={annotations} change={takeBack} />;
  // Everything that changes the work hangs on `sent` and disappears with it. For a selected text,
  // the floating tools and the writing bar exclude each other through `selection.writing`; a text
  // without an `editable` field counts as editable.
  return (
    <>
      <WorkFrame
        props={props}
        t={t}
        work={work}
        view={view}
        panel={panel}
        setPanel={setPanel}
        layer={layer}
        steps={sent ? undefined : steps}
        tools={
          !sent &&
          (phone ? (
            <ToolRow {...tools} open={panel === 'tools'} toggle={toggleTools} />
          ) : (
            <ToolColumn {...tools} steps={steps} open={panel === 'tools'} toggle={toggleTools} />
          ))
        }
        toolPanel={
          <>
            {panel === 'tools' && <ToolPanel {...tools} withTools={phone} />}
            {panel === 'signs' && <Signs {...tools} />}
          </>
        }
        floating={
          chosen &&
          chosen.editable !== false &&
          !selection?.writing && <TextTools t={t} text={chosen} format={format} />
        }
        writing={
          chosen &&
          selection?.writing && (
            <WritingBar
              t={t}
              text={chosen}
              format={format}
              remove={remove}
              stamp={stamp}
              done={() => setSelection(null)}
            />
          )
        }
        stepBack={selection ? () => setSelection(null) : undefined}
        clearPage={sent ? undefined : () => void clearPage()}
        onTurn={() => setSelection(null)}
        state={!sent && <Kept t={t} kept={work.kept} draft={draft} />}
        remark={
          !sent &&
          (work.kept === 'unsafe' || elsewhere) && (
            <div className="border-b border-line p-2">
              {work.kept === 'unsafe' ? <SansPlace /> : <Message ton="amber">{t.marksElsewhere}</Message>}
            </div>
          )
        }
        action={
          onSend &&
          !sent && (
            <button
              type="button"
              disabled={off || work.progress !== null}
              onClick={() => setSending(true)}
              className={boutonPrincipal}
            >
              <Send className="rtl:-scale-x-100" />
              <span className="@max-[18rem]:sr-only">{t.sendShort}</span>
            </button>
          )
        }
      />
      {sending && (
        <SendDialog
          t={t}
          label={props.sendLabel ?? t.send}
          marks={count}
          pages={pages.length}
          note={note}
          setNote={(text) => write({ note: text })}
          send={send}
          sent={sent}
          back={() => setSending(false)}
          close={onClose}
        />
      )}
    </>
  );
}

/** The student has the marks of another device, which this one lacks. */
function useSentElsewhere(last: DocumentCorrection | undefined, { wasSentHere }: Work): boolean {
  const [elsewhere, setElsewhere] = useState(false);
  useEffect(() => {
    if (!last) return;
    let open = true;
    void wasSentHere(last.correctedUrl).then(async (here) => {
      // The order saves work: `hasMarks` is asked only if this device neither sent the correction
      // nor tried to.
      const lacking = !here && !wasTriedHere(last) && (await hasMarks(last));
      if (open) setElsewhere(lacking);
    });
    // An answer that arrives after the tool has closed, or for a correction that is no longer the
    // last, is dropped.
    return () => {
      open = false;
    };
  }, [last, wasSentHere]);
  return elsewhere;
}

/** Whether the marks are safe: on the device, and with the backend where a draft is kept there. */
function Kept({ t, kept, draft }: { t: CorrectionToolTexts; kept: Work['kept']; draft: DraftState }) {
  // Unsafe marks alone show nothing here, as the remark above the pages speaks of them. With a
  // draft that is being saved or was saved at some time, the line appears all the same.
  if ((kept === null || kept === 'unsafe') && !draft.saving && !draft.savedAt) return null;
  const saving = kept === 'saving' || draft.saving;
  return (
    <span
      title={[saving ? t.saving : t.saved, formatHeure(draft.savedAt, 'fr')].filter(Boolean).join(' — ')}
      className="flex shrink-0 items-center gap-1 text-emerald-ink"
    >
      {saving ? <LoaderCircle className="size-4 animate-spin" /> : <CloudCheck className="size-4" />}
      <span className="@max-[18rem]:sr-only">{saving ? t.saving : t.kept}</span>
    </span>
  );
}

/**
 * Leaves out what `PageMarks` fills in by itself: the settings from `hand`, the index from `page`,
 * the labels from `t`, and `onChange` from `setMarks`.
 */
interface PageMarksProps extends Omit<
  ComponentProps<typeof CorrectionPageCanvas>,
  keyof Hand | 'index' | 'labels' | 'onChange'
> {
  hand: ToolHand;
  narrow: boolean;
  page: CorrectionPage;
  t: CorrectionToolTexts;
  setMarks: (page: number, marks: readonly AnnotationObject[], continues?: boolean) => void;
}

/** A stroke on one page leaves the thirty others alone. */
const PageMarks = memo(function PageMarks({ hand, t, setMarks, ...reste }: PageMarksProps) {
  const { index } = reste.page;
  // The page number is bound here and not in `layer`, where a new function per page and render
  // would defeat the memo.
  const change = useCallback(
    (marks: readonly AnnotationObject[], continues?: boolean) => setMarks(index, marks, continues),
    [index, setMarks],
  );
  const labels = { deleteSelected: t.deleteSelected, text: t.text };
  // `reste` comes after `hand` on purpose: its `tool`, null once the work is sent, must win over
  // the one in the hand.
  return <CorrectionPageCanvas {...hand} {...reste} index={index} labels={labels} onChange={change} />;
});
