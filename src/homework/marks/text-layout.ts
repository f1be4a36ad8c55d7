import type { TextMark } from './mark';
import { isBreak, runsLeftwards, styledLetters, type LetterStyle } from './text-parts';

/** Neighbouring letters of one look, painted together. Places are measured from the text's top left corner. */
interface Run {
  text: string;
  x: number;
  /** Where the letters stand. */
  y: number;
  width: number;
  leftwards: boolean;
  style: LetterStyle;
}

export interface TextLayout {
  /** As the record has it, or the longest word's. */
  width: number;
  height: number;
  runs: Run[];
}

// The heights of lines and letters in them are those of the programs that share these records.
const LETTER_HEIGHT = 1.13;
const LINE_HEIGHT = 1.16;
const BELOW_LETTERS = 0.222;

/** Far apart, so that letters of two lines never look like those of one. */
const ROW = 200;

const layouts = new Map<string, TextLayout>();

/** To be called when letters have another shape: a font has arrived. */
export function forgetLayouts(): void {
  layouts.clear();
}

/** Where each letter of a text stands. The browser lays it out: it knows how to break lines and to mix two directions. */
export function textLayout(mark: TextMark): TextLayout {
  const { text, width, textAlign, lineHeight, styles, underline, fill } = mark;
  const key = JSON.stringify([text, width, textAlign, lineHeight, styles, cssFont(mark), underline, fill]);
  const known = layouts.get(key);
  if (known) return known;
  if (layouts.size > 500) layouts.clear();
  const layout = lay(mark);
  layouts.set(key, layout);
  return layout;
}

/** What a text takes up, from its middle. Where it has no ground, the empty rest of its lines belongs to the page. */
export function textBox(mark: TextMark): { left: number; top: number; right: number; bottom: number } {
  const { width, height, runs } = textLayout(mark);
  const whole = { left: -width / 2, top: -height / 2, right: width / 2, bottom: height / 2 };
  if (mark.backgroundColor || mark.editable === false || runs.length === 0) return whole;
  const [left, right] = [Math.min(...runs.map(({ x }) => x)), Math.max(...runs.map((run) => run.x + run.width))];
  return { ...whole, left: left - width / 2, right: right - width / 2 };
}

/** The font of a text for style sheets and canvases. Arabic letters never come from whatever the phone has. */
export function cssFont({ fontStyle, fontWeight, fontSize, fontFamily }: LetterStyle | TextMark): string {
  return `${fontStyle} ${fontWeight} ${fontSize}px ${fontFamily.replace(/^([^,]*,)? */, "$1 'Noto Naskh Arabic', ")}`;
}

interface Letter {
  text: string;
  style: LetterStyle;
  line: number;
  left: number;
  right: number;
}

function lay(mark: TextMark): TextLayout {
  const { placed, width, lines } = measure(mark);
  const sizes = Array.from({ length: lines }, () => mark.fontSize);
  for (const line of sizes.keys()) {
    const own = placed.filter((letter) => letter.line === line).map((letter) => letter.style.fontSize);
    if (own.length > 0) sizes[line] = Math.max(...own);
  }
  const heights = sizes.map((size) => size * LETTER_HEIGHT);
  const lineHeight = mark.lineHeight ?? LINE_HEIGHT;
  const tops = heights.map((_, line) => heights.slice(0, line).reduce((sum, height) => sum + height * lineHeight, 0));
  const runs: Run[] = [];
  let last: Letter | undefined;
  for (const [place, letter] of placed.entries()) {
    const { text, style, line, left, right } = letter;
    const leftwards = goesLeft(placed, place, mark.text);
    const run = runs.at(-1);
    const continues = run && last?.style === style && run.leftwards === leftwards && follows(last, letter, leftwards);
    if (continues) {
      run.text += text;
      run.x = Math.min(run.x, left);
      run.width += right - left;
    } else {
      const y = tops[line]! + heights[line]! * (1 - BELOW_LETTERS);
      const joined = run && last?.line === line && joinsOn(run.text) && joinsBack(text);
      if (joined) run.text += JOINER;
      runs.push({ text: joined ? JOINER + text : text, x: left, y, width: right - left, leftwards, style });
    }
    last = letter;
  }
  return { width, height: tops.at(-1)! + heights.at(-1)!, runs };
}

/** Whether a letter stands right beside the one before it, on that side. */
function follows(before: Letter, after: Letter, leftwards: boolean): boolean {
  return before.line === after.line && Math.abs(leftwards ? before.left - after.right : after.left - before.right) < 1;
}

/** A letter goes with its script; what belongs to none (a space, a bracket, a digit) with its neighbours. */
function goesLeft(placed: readonly Letter[], place: number, text: string): boolean {
  const own = runsLeftwards(placed[place]!.text);
  if (own !== null) return own;
  for (const second of [place + 1, place]) {
    const pair = [placed[second - 1], placed[second]] as const;
    const side = [true, false].find((leftwards) => pair[0] && pair[1] && follows(pair[0], pair[1], leftwards));
    if (side !== undefined) return side;
  }
  return runsLeftwards(text) ?? false;
}

/** Keeps the form that a letter has inside a word where its neighbour is painted apart. */
const JOINER = '\u200d';

/** Whether the last letter of a text is written on into the next. */
function joinsOn(text: string): boolean {
  return isJoined(text.replace(/\p{Mark}+$/u, '').at(-1)!, 'ءآأؤإاةدذرزژوٱ');
}

function joinsBack(text: string): boolean {
  return isJoined(text[0]!, 'ء');
}

function isJoined(letter: string, exceptions: string): boolean {
  return /(?=[\p{Script=Arabic}ـ])\p{Letter}/u.test(letter) && !exceptions.includes(letter);
}

/** The text in a hidden element as wide as its box: each letter's line and place, and how wide the box had to be. */
function measure(mark: TextMark): { placed: Letter[]; width: number; lines: number } {
  const box = document.createElement('div');
  box.dir = 'auto';
  box.style.cssText = `position: fixed; left: 0; top: 0; visibility: hidden; white-space: pre-wrap; overflow-wrap: normal;
    letter-spacing: 0; text-rendering: geometricPrecision; min-width: min-content; line-height: ${ROW}px`;
  box.style.width = `${mark.width}px`;
  box.style.textAlign = mark.textAlign;
  document.body.append(box);

  const spans = textSpans(mark);
  box.append(...spans);

  const { left: edge, width } = box.getBoundingClientRect();
  const range = document.createRange();
  const placed: Letter[] = [];
  let [line, row] = [0, NaN];
  let node = spans[0]?.firstChild;
  let start = 0;
  for (const { text, style } of styledLetters(mark)) {
    if (start === node?.textContent?.length) {
      node = node.parentElement!.nextElementSibling!.firstChild;
      start = 0;
    }
    range.setStart(node!, start);
    range.setEnd(node!, (start += text.length));
    if (isBreak(text)) {
      line++;
      row = NaN;
      continue;
    }
    const rect = range.getBoundingClientRect();
    const middle = rect.top + rect.height / 2;
    if (Math.abs(middle - row) > ROW / 2) line++;
    row = middle;
    placed.push({ text, style, line, left: rect.left - edge, right: rect.right - edge });
  }
  box.remove();
  return { placed, width, lines: line + 1 };
}

/** The text as elements, one for each look. */
export function textSpans(mark: TextMark): HTMLSpanElement[] {
  const spans: HTMLSpanElement[] = [];
  let last: LetterStyle | undefined;
  for (const { text, style } of styledLetters(mark)) {
    if (style !== last) {
      const span = document.createElement('span');
      span.style.cssText = `font: ${cssFont(style)}; line-height: inherit; color: ${style.fill}`;
      if (style.underline) span.style.textDecoration = 'underline';
      spans.push(span);
    }
    spans.at(-1)!.append(text);
    last = style;
  }
  for (const span of spans) span.normalize();
  return spans;
}

let context: OffscreenCanvasRenderingContext2D | null = null;

/** How far the painted letters stand below those that the browser lays out at the same line height. */
export function baselineGap(mark: TextMark): number {
  context ??= new OffscreenCanvas(1, 1).getContext('2d')!;
  context.font = cssFont(mark);
  const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = context.measureText('');
  const laidOut = (mark.fontSize * LETTER_HEIGHT * LINE_HEIGHT + ascent - descent) / 2;
  return mark.fontSize * LETTER_HEIGHT * (1 - BELOW_LETTERS) - laidOut;
}
