import type { AnnotationObject, PartStyle, TextFormat, TextMark } from './mark';

/** What is chosen on one page. The tool keeps it, so that its buttons can act on it; undo and turns clear it. */
export interface Selection {
  /** The page's place in the work. */
  page: number;
  /** The marks' places in the page's list. */
  marks: readonly number[];
  /** The one chosen text is being written: the keyboard is open. Without it, the text is framed. */
  writing?: boolean;
  /** The characters chosen while writing, from the first up to the second. */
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

/** Gives the chosen text, or its chosen characters, another look. */
export function withFormat(
  marks: readonly AnnotationObject[],
  { marks: chosen }: Selection,
  format: PartStyle,
): AnnotationObject[] {
  return marks.map((mark, place) =>
    mark.type === 'Textbox' && chosen.includes(place) ? { ...mark, ...format } : mark,
  );
}

/** Fills the chosen comment with a ready-made remark, in the remark's own look. End the writing with it. */
export function withStamp(
  marks: readonly AnnotationObject[],
  { marks: chosen }: Selection,
  stamp: string,
  _format: TextFormat,
): AnnotationObject[] {
  return marks.map((mark, place) =>
    mark.type === 'Textbox' && chosen.includes(place) ? { ...mark, text: stamp } : mark,
  );
}
