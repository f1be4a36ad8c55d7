import { MARGIN } from './draw';
import type { AnnotationObject, PartStyle, TextMark } from './mark';
import { stampLook } from './new-marks';
import { insidePage, outOfMark } from './shape';
import { textLayout } from './text-layout';
import { runsLeftwards, withLook, withText } from './text-parts';

/** What is chosen on one page. The tool keeps it, so that its buttons can act on it; undo and turns clear it. */
export interface Selection {
  /** The page's place in the work. */
  page: number;
  /** How high the page is, in its units: texts don't grow out of it. */
  pageHeight: number;
  /** The marks' places in the page's list. */
  marks: readonly number[];
  /** The one chosen text is being written: the keyboard is open. Without it, the marks are framed. */
  writing?: boolean;
  /** The characters of the text chosen while writing, from the first up to the second. */
  range?: readonly [start: number, end: number];
}

/** The chosen text, when it is the only mark chosen: what the format buttons show. */
export function chosenText(marks: readonly AnnotationObject[], { marks: chosen }: Selection): TextMark | null {
  const mark = chosen.length === 1 ? marks[chosen[0]!] : undefined;
  return mark?.type === 'Textbox' ? mark : null;
}

export function withoutChosen(marks: readonly AnnotationObject[], { marks: chosen }: Selection): AnnotationObject[] {
  return marks.filter((_, place) => !chosen.includes(place));
}

/** Gives the chosen texts, or the chosen characters, another look. */
export function withFormat(marks: readonly AnnotationObject[], selection: Selection, look: PartStyle) {
  return withTexts(marks, selection, (mark) => withLook(mark, look, selection.range));
}

/** Fills the chosen comment with a ready-made remark, in the remark's own look; what was typed stays before it. */
export function withStamp(marks: readonly AnnotationObject[], selection: Selection, stamp: string) {
  return withTexts(marks, selection, (mark) =>
    mark.text.trim() ? withText(mark, `${mark.text.trimEnd()} ${stamp}`) : { ...mark, text: stamp, ...stampLook(mark) },
  );
}

/** The chosen text as typed now. */
export function withTyping(marks: readonly AnnotationObject[], selection: Selection, text: string) {
  return withTexts(marks, selection, (mark) => aligned(withText(mark, text)));
}

function withTexts(
  marks: readonly AnnotationObject[],
  { marks: chosen, pageHeight }: Selection,
  change: (mark: TextMark) => TextMark,
): AnnotationObject[] {
  return marks.map((mark, place) =>
    mark.type === 'Textbox' && chosen.includes(place)
      ? onPage(grown(change(mark), textLayout(mark).height), pageHeight)
      : mark,
  );
}

/** A text grows downwards, as one writes. */
function grown(mark: TextMark, heightBefore: number): TextMark {
  const { height } = textLayout(mark);
  const [left, top] = outOfMark(mark, [0, (height - heightBefore) / 2]);
  return { ...mark, height, left, top };
}

/** A text that reached below the page would be missing in what the student gets. */
export function onPage(mark: TextMark, pageHeight: number): TextMark {
  const half = (textLayout(mark).height * (mark.scaleY ?? 1)) / 2 + MARGIN;
  return { ...mark, top: Math.max(half, Math.min(mark.top, pageHeight - half)) };
}

const SIDES: Record<string, number> = { left: -0.5, center: 0, right: 0.5 };

/** A text begins at the side from which its language runs. One without a ground begins where it began before. */
function aligned(mark: TextMark): TextMark {
  const leftwards = runsLeftwards(mark.text);
  if (leftwards === null) return mark;
  const directed: TextMark = { ...mark, direction: leftwards ? 'rtl' : 'ltr' };
  const textAlign = leftwards ? 'right' : 'left';
  if (mark.customTool === 'note' || textAlign === mark.textAlign) return directed;
  if (mark.backgroundColor) return { ...directed, textAlign };
  const [left, top] = outOfMark(mark, [((SIDES[mark.textAlign] ?? 0) - SIDES[textAlign]!) * mark.width, 0]);
  return { ...directed, textAlign, left: insidePage(left, mark.width), top };
}
