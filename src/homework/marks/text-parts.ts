import type { PartStyle, TextMark } from './mark';

const segmenter = new Intl.Segmenter(undefined, { granularity: 'grapheme' });

/** The letters, each with its vowel signs. */
export function letters(text: string): string[] {
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}

export const isBreak = (letter: string) => /^[\r\n]+$/.test(letter);

/** Whether the text runs from right to left, by its first letter; null while it has none. */
export function runsLeftwards(text: string): boolean | null {
  const letter = /\p{Letter}/u.exec(text)?.[0];
  return letter === undefined ? null : /[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(letter);
}

/** The look that each letter has of its own, line breaks left out, as records count them. */
export function partStyles({ text, styles = [] }: Pick<TextMark, 'text' | 'styles'>): (PartStyle | undefined)[] {
  return letters(text)
    .filter((letter) => !isBreak(letter))
    .map((_, place) => styles.find(({ start, end }) => start <= place && place < end)?.style);
}

/** How a letter looks, whatever says so. */
export type LetterStyle = Required<PartStyle>;

/** The text's letters with their looks. Letters of one part share the same object. */
export function styledLetters(mark: TextMark): { text: string; style: LetterStyle }[] {
  const { fontFamily, fontSize, fontWeight, fontStyle, underline, fill } = mark;
  const own: LetterStyle = { fontFamily, fontSize, fontWeight, fontStyle, underline, fill };
  const looks = new Map<PartStyle | undefined, LetterStyle>([[undefined, own]]);
  const parts = partStyles(mark).values();
  const styled: { text: string; style: LetterStyle }[] = [];
  for (const text of letters(mark.text)) {
    const part = isBreak(text) ? undefined : parts.next().value;
    const style = looks.get(part) ?? { ...own, ...part };
    looks.set(part, style);
    const before = styled.at(-1);
    // Lam and alif are written as one sign, which can't have two looks.
    if (before && /^ل\p{Mark}*$/u.test(before.text) && /^[اأإآٱ]/.test(text)) before.text += text;
    else styled.push({ text, style });
  }
  return styled;
}

function asParts(styles: readonly (PartStyle | undefined)[]): TextMark['styles'] {
  const parts: NonNullable<TextMark['styles']> = [];
  for (const [place, style] of styles.entries()) {
    if (!style || Object.keys(style).length === 0) continue;
    const last = parts.at(-1);
    if (last?.end === place && JSON.stringify(last.style) === JSON.stringify(style)) last.end++;
    else parts.push({ start: place, end: place + 1, style });
  }
  return parts;
}

/** The text as typed now. Parts keep their look; new letters take that of the letter before. */
export function withText<Mark extends TextMark>(mark: Mark, text: string): Mark {
  const before = letters(mark.text).filter((letter) => !isBreak(letter));
  const after = letters(text).filter((letter) => !isBreak(letter));
  const most = Math.min(before.length, after.length);
  let start = 0;
  while (start < most && before[start] === after[start]) start++;
  let end = 0;
  while (end < most - start && before.at(-1 - end) === after.at(-1 - end)) end++;
  const styles = partStyles(mark);
  const typed = Array.from({ length: after.length - start - end }, () => styles[Math.max(start - 1, 0)]);
  const kept = [...styles.slice(0, start), ...typed, ...styles.slice(styles.length - end)];
  return { ...mark, text, styles: asParts(kept) };
}

/** Another look for the characters from `from` up to `to`, or for the whole text. */
export function withLook<Mark extends TextMark>(mark: Mark, look: PartStyle, range?: readonly [number, number]): Mark {
  const styles = partStyles(mark);
  if (range && range[0] < range[1]) {
    const [start, end] = range.map((place) => letters(mark.text.slice(0, place)).filter((one) => !isBreak(one)).length);
    const changed = styles.map((style, place) => (start! <= place && place < end! ? { ...style, ...look } : style));
    return { ...mark, styles: asParts(changed) };
  }
  const others = (style: PartStyle = {}) =>
    Object.fromEntries(Object.entries(style).filter(([property]) => !(property in look)));
  return { ...mark, ...look, styles: asParts(styles.map(others)) };
}

// --- No screen calls these yet

export function containsArabic(text: string): boolean {
  return /[\u0600-\u06ff]/.test(text);
}
