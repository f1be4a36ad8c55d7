/*
 * Draws the controls with which a teacher picks a tool, a colour, a width or an Arabic sign, and
 * takes steps back and forth. Nothing here keeps state: the choice comes in as `hand`, each button
 * shows itself pressed by comparing its own value with it, and a press goes out through `choose`
 * as the part that changes. Two tables of tools feed both layouts, the row of a phone with its
 * panel and the column at the side. Undo and redo work on the annotations instead, by handing a
 * function to `change`.
 */
import {
  ArrowUpRight,
  Check,
  Circle,
  Eraser,
  Highlighter,
  MessageSquareText,
  Move,
  Pen,
  Redo2,
  Shapes,
  Slash,
  Square,
  Type,
  Undo2,
  X,
} from 'lucide-react';
import { memo, type ComponentType, type ReactNode } from 'react';
import { BoutonIcone, Outil } from '../../ui/tools';
import { type Annotations, redone, undone } from '../marks/annotations';
import type { MarkTool } from '../marks/mark';
import type { Hand } from '../marks/new-marks';
import { ARABIC_DIACRITICS, ARABIC_FONT_STACK, CORRECTION_COLORS, STROKE_SCALES } from '../marks/tools';
import type { CorrectionToolTexts } from './correction-tool-texts';

/** With what a tap or a stroke marks the page. */
export interface ToolHand extends Omit<Hand, 'narrow'> {
  /**
   * It shares one object with colour, width, format and sign, and `choose` passes on parts of it,
   * so a change of tool leaves the other settings as they were.
   */
  tool: MarkTool;
}

/**
 * Left to right even on an Arabic page, where the slash would otherwise move to the other side of
 * the number.
 */
const OutOfTwenty = () => (
  <span
    dir="ltr"
    className="grid size-5 place-items-center rounded-mark border border-current text-[9px] font-semibold"
  >
    /20
  </span>
);
/**
 * The same letter carries the signs in `Signs`, so the button looks like what it opens.
 */
const LetterWithSign = () => <span className="size-5 text-lg leading-5 font-semibold">دَ</span>;
/**
 * These two have fixed colours, as the pen's colour doesn't apply to checks and crosses; `Colors`
 * is disabled for the same two tools.
 */
const Right = () => <Check className="text-emerald-ink" />;
const Wrong = () => <X className="text-alert" />;

/**
 * The word is a function of the texts, since the tables are made once at load, before the language
 * is known.
 */
type Entry = [tool: MarkTool, icon: ComponentType<{ className?: string }>, word: (t: CorrectionToolTexts) => string];

/** Seven buttons hold what a correction mostly needs; the last of them opens the others. */
const NEAREST: Entry[] = [
  ['pen', Pen, (t) => t.pen],
  ['highlighter', Highlighter, (t) => t.highlighter],
  ['check', Right, (t) => t.check.replace(' ✓', '')],
  ['cross', Wrong, (t) => t.cross.replace(' ✗', '')],
  ['comment', MessageSquareText, (t) => t.comment],
  ['eraser', Eraser, (t) => t.eraser],
];
/**
 * On a phone these are reached through the panel, and `ToolRow` searches this table to fill its
 * last button. A tool belongs in one of the two tables only, or two buttons would show as pressed
 * at once.
 */
const OTHERS: Entry[] = [
  ['rect', Square, (t) => t.rect],
  ['ellipse', Circle, (t) => t.ellipse],
  ['line', Slash, (t) => t.line],
  ['arrow', ArrowUpRight, (t) => t.arrow],
  ['text', Type, (t) => t.text],
  ['note', OutOfTwenty, (t) => t.note],
  ['diacritic', LetterWithSign, (t) => t.diacritics],
  ['select', Move, (t) => t.move],
];

interface Props {
  t: CorrectionToolTexts;
  hand: ToolHand;
  /**
   * Takes only what changes: `{ color }` leaves the tool alone. A choice that includes `tool` also
   * drops the selection and sets the panel anew in the marking tool.
   */
  choose: (choice: Partial<ToolHand>) => void;
  /**
   * Set by the marking tool while there is no page to mark, and once the correction is sent.
   */
  disabled?: boolean;
}

/** Not the rest: a stroke on the page must not draw all icons anew. */
const common = ({ t, hand, choose, disabled }: Props): Props => ({ t, hand, choose, disabled });

/**
 * The memo compares each prop by identity, so it holds only while `entries`, `t`, `hand` and
 * `choose` stay the same objects; hence the tables at module level and the stable `choose`. The
 * buttons come back as a bare list, without a wrapper, to become cells of the caller's grid.
 */
const Tools = memo(function Tools({ entries, t, hand, choose, disabled }: Props & { entries: Entry[] }) {
  return entries.map(([tool, icon, word]) => (
    <Outil
      key={tool}
      icone={icon}
      mot={word(t)}
      disabled={disabled}
      aria-pressed={hand.tool === tool}
      onClick={() => choose({ tool })}
    >
      {tool === 'pen' && <Dot color={hand.color} />}
    </Outil>
  ));
});

/** The chosen colour, on the pen. */
const Dot = ({ color }: { color: string }) => (
  <span
    style={{ background: color }}
    className="absolute -start-1.5 bottom-0 size-3 rounded-full border border-white forced-color-adjust-none"
  />
);

/** The row for the thumb. A tool from the panel takes the last place while it is chosen. */
export function ToolRow(props: Props & { open: boolean; toggle: () => void }) {
  const { t, hand, disabled, open, toggle } = props;
  // Undefined while a tool of the row itself is in hand. With `arrow` chosen, the last button
  // shows the arrow, its word and the pressed state; with `pen` it shows the general icon and
  // `t.tools`. Either way a press on it toggles the panel and chooses nothing.
  const other = OTHERS.find(([tool]) => tool === hand.tool);
  // Seven columns are the six entries of `NEAREST` and this button: a new entry there needs
  // another column here.
  return (
    <div className="grid grid-cols-7 px-1 pb-1">
      <Tools {...common(props)} entries={NEAREST} />
      <Outil
        icone={other?.[1] ?? Shapes}
        mot={other?.[2](t) ?? t.tools}
        disabled={disabled}
        aria-expanded={open}
        aria-pressed={other !== undefined}
        onClick={toggle}
      />
    </div>
  );
}

/**
 * With the column at the side, the tools are already on view, so the panel brings just colours and
 * widths.
 */
export function ToolPanel(props: Props & { /** Where they don't stand at the side. */ withTools: boolean }) {
  return (
    <div className="flex flex-col gap-3 p-4">
      {props.withTools && (
        <div className="grid grid-cols-4 gap-y-2 border-b border-line pb-3">
          <Tools {...common(props)} entries={OTHERS} />
        </div>
      )}
      <Colors {...props} className="flex justify-between" />
      <Widths {...props} className="flex justify-between" />
    </div>
  );
}

interface ColumnProps extends Props {
  /**
   * Undo and redo, handed in ready made because they need the annotations, which the column
   * doesn't get.
   */
  steps: ReactNode;
  open: boolean;
  toggle: () => void;
}

/** All tools at once, at the side of a tablet. On a low screen colours and widths fold behind the pen's dot. */
export function ToolColumn(props: ColumnProps) {
  const rule = 'grid grid-cols-2 gap-1 border-b border-line py-2';
  // The button with the dot and the block of colours and widths take turns through the `court`
  // variant: one is `hidden court:grid`, the other `court:hidden`. Change the two together, or a
  // screen shows both or neither.
  return (
    <div className="flex w-45 shrink-0 flex-col overflow-y-auto border-s border-line bg-surface px-2">
      <div className={`${rule} justify-items-center`}>{props.steps}</div>
      <div className={rule}>
        <Tools {...common(props)} entries={NEAREST} />
      </div>
      <div className={rule}>
        <Tools {...common(props)} entries={OTHERS} />
      </div>
      <button
        type="button"
        aria-label={props.t.color}
        aria-expanded={props.open}
        onClick={props.toggle}
        className="hidden min-h-12 shrink-0 place-items-center rounded-control aria-expanded:bg-blue-soft court:grid"
      >
        <span style={{ background: props.hand.color }} className="size-7 rounded-full forced-color-adjust-none" />
      </button>
      <div className="grid grid-cols-2 gap-1 py-2 court:hidden">
        <Colors {...props} className="flex flex-col items-center gap-1" />
        <Widths {...props} className="flex flex-col items-center gap-1" />
      </div>
    </div>
  );
}

/** Checks and crosses have colours of their own. */
function Colors({ t, hand, choose, className }: Props & { className: string }) {
  // The buttons are only disabled: `hand.color` stays as it was and is there again with the next
  // pen.
  const fixed = hand.tool === 'check' || hand.tool === 'cross';
  return (
    <div role="group" aria-label={t.color} className={className}>
      {CORRECTION_COLORS.map(({ id, label }) => (
        <button
          key={id}
          type="button"
          title={label}
          disabled={fixed}
          aria-pressed={hand.color === id}
          onClick={() => choose({ color: id })}
          className="group/color grid size-11 place-items-center rounded-full border-3 border-transparent disabled:opacity-40 aria-pressed:border-blue"
        >
          <span
            style={{ background: id }}
            className="grid size-8 place-items-center rounded-full text-white forced-color-adjust-none"
          >
            <Check className="size-4 not-group-aria-pressed/color:hidden" />
          </span>
        </button>
      ))}
    </div>
  );
}

/**
 * Diameters in pixels, matched by place to `STROKE_SCALES`, so both lists need the same length.
 * The dot is an empty box made of its border alone: 8 gives a border of 4 on each side, which
 * together make 8 across.
 */
const DOTS = [3, 6, 8, 11, 13];

function Widths({ t, hand, choose, className }: Props & { className: string }) {
  // The scales have no names, so each button is called by its place, counted from 1.
  return (
    <div role="group" aria-label={t.width} className={className}>
      {STROKE_SCALES.map((scale, place) => (
        <button
          key={scale}
          type="button"
          title={String(place + 1)}
          aria-pressed={hand.strokeScale === scale}
          onClick={() => choose({ strokeScale: scale })}
          className="grid size-11 place-items-center rounded-control aria-pressed:bg-blue-soft"
        >
          {/* A border keeps its colour where the user has chosen few. */}
          <span style={{ borderWidth: DOTS[place]! / 2 }} className="rounded-full border-current" />
        </button>
      ))}
    </div>
  );
}

/** Nine signs, each on a letter; the chosen one stays for the next taps. */
export function Signs({ hand, choose }: Props) {
  // A sign combines with the character before it, hence the letter first and the glyph after it.
  // The choice carries no `tool`, so `choose` leaves this panel open for the next sign.
  return (
    <div dir="rtl" className="grid grid-cols-9 p-1">
      {ARABIC_DIACRITICS.map(({ glyph, label }) => (
        <button
          key={glyph}
          type="button"
          title={label}
          aria-pressed={hand.diacriticGlyph === glyph}
          onClick={() => choose({ diacriticGlyph: glyph })}
          style={{ fontFamily: ARABIC_FONT_STACK }}
          className="grid h-13 place-items-center rounded-control text-2xl aria-pressed:bg-blue-soft aria-pressed:text-blue"
        >
          {`د${glyph}`}
        </button>
      ))}
    </div>
  );
}

interface StepsProps {
  t: CorrectionToolTexts;
  annotations: Annotations;
  /**
   * Takes a function from the annotations before to those after, so a step starts from the latest
   * state and not from the one last drawn.
   */
  change: (next: (before: Annotations) => Annotations) => void;
}

/**
 * An empty stack disables its button, so `undone` and `redone` are asked for here only when there
 * is a step to take.
 */
export function UndoAndRedo({ t, annotations, change }: StepsProps) {
  return (
    <div className="flex">
      <BoutonIcone
        icone={Undo2}
        title={t.undo}
        disabled={annotations.undo.length === 0}
        onClick={() => change(undone)}
      />
      <BoutonIcone
        icone={Redo2}
        title={t.redo}
        disabled={annotations.redo.length === 0}
        onClick={() => change(redone)}
      />
    </div>
  );
}
