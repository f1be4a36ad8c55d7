/*
 * Paints the same mark records twice, once with this app's drawing code and once with Fabric, and
 * reports where the painted edges lie and which letters carry a look of their own. The records
 * come from two tables, one built with the app's functions and one with Fabric objects, and each
 * goes through JSON before both sides receive it. compareAll takes them one after another: it
 * reads the record into a mark, paints it on one canvas, revives it on a second and measures both
 * the same way. It judges nothing; in each pair the app's side comes first.
 */
import { Ellipse, FabricObject, Group, Line, Path, Rect, StaticCanvas, Textbox, Triangle, util } from 'fabric';
import { draw } from '../../src/homework/marks/draw';
import { fontsReady } from '../../src/homework/marks/fonts';
import type { AnnotationObject } from '../../src/homework/marks/mark';
import { freehand, placedText, shape, type Hand } from '../../src/homework/marks/new-marks';
import { readAnnotations } from '../../src/homework/marks/stored-marks';
import { styledLetters, withLook, withText } from '../../src/homework/marks/text-parts';
import { startFormat } from '../../src/homework/marks/tools';

// toObject writes only the properties it knows, so customTool has to be named before an object is
// saved.
FabricObject.customProperties = ['customTool'];

const HAND: Hand = {
  color: '#dc2626',
  strokeScale: 0.009,
  format: startFormat(true),
  diacriticGlyph: '\u064e',
  narrow: true,
};
const PEN: [number, number][] = [
  [200, 300],
  [260, 420],
  [420, 380],
  [500, 300],
];
const BLUE = { fill: '#2563eb' };

/**
 * A part given here must occur in the text, because its place comes from indexOf: 'page' in the
 * French sentence starts at 21, so the range passed on is [21, 25]. Without a part the mark keeps
 * one look throughout.
 */
const write = (tool: 'text' | 'comment', text: string, part = '') => {
  const mark = withText({ ...placedText(tool, [500, 500], HAND), textAlign: 'left' }, text);
  const start = text.indexOf(part);
  return part ? withLook(mark, BLUE, [start, start + part.length]) : mark;
};

/** What each tool of this app makes. */
export const OURS: Record<string, AnnotationObject> = {
  pen: freehand('pen', PEN, HAND),
  highlighter: freehand('highlighter', PEN, HAND),
  rect: shape('rect', [200, 300], [600, 380], HAND),
  ellipse: shape('ellipse', [200, 300], [600, 380], HAND),
  line: shape('line', [600, 300], [200, 380], HAND),
  arrow: shape('arrow', [600, 300], [200, 380], HAND),
  'arrow, turned': { ...shape('arrow', [600, 300], [200, 380], HAND), angle: 90, scaleX: 0.7, scaleY: 0.7 },
  check: placedText('check', [500, 500], HAND),
  cross: placedText('cross', [500, 500], HAND),
  diacritic: placedText('diacritic', [500, 500], HAND),
  note: { ...placedText('note', [500, 500], HAND), text: '15/20' },
  text: write('text', 'Relis la règle de la page 2 avant demain', 'page'),
  'comment with signs between words': {
    ...write('comment', 'أحسنت يا آدم! (page 12)'),
    textAlign: 'right',
    direction: 'rtl',
  },
  comment: { ...write('comment', 'قَلَمٌ\nوَكِتَابٌ', 'كِتَ'), textAlign: 'right' },
};

const line = { stroke: 'red', strokeWidth: 9, fill: 'transparent' };
/**
 * With this origin, left and top place the upper left corner.
 */
const corner = { originX: 'left', originY: 'top' } as const;
const brush = new Path('M 200 300 Q 260 420 340 400 Q 420 380 460 340 L 500 300', {
  ...line,
  fill: null,
  strokeLineCap: 'round',
});
/**
 * The end is not included: 9 to 14 colours the five letters of 'règle', and the default 0 to 0
 * colours nothing.
 */
const words = (text: string, options: object, from = 0, to = 0) => {
  const usual = { left: 500, top: 500, width: 300, fontSize: 32, fontFamily: "'Manrope', system-ui" };
  const box = new Textbox(text, { ...usual, ...options });
  box.setSelectionStyles(BLUE, from, to);
  return box;
};

/** What the library makes of marks that were placed, moved, turned, scaled and turned over with it. */
const THEIRS: Record<string, FabricObject> = {
  path: brush,
  'path, moved': Object.assign(new Path(brush.path, { ...line, fill: null }), { left: 700, top: 800, angle: 30 }),
  rect: new Rect({ left: 400, top: 300, width: 200, height: 80, ...line, angle: 20, scaleX: 1.5 }),
  'rect by its corner': new Rect({
    ...corner,
    left: 400,
    top: 300,
    width: 200,
    height: 80,
    ...line,
    angle: 20,
    scaleY: 2,
  }),
  'ellipse by its corner': new Ellipse({ ...corner, left: 400, top: 300, rx: 100, ry: 40, ...line }),
  line: new Line([200, 500, 600, 300], line),
  'line, turned over': new Line([200, 500, 600, 300], { ...line, flipX: true }),
  arrow: new Group(
    [
      new Line([200, 500, 600, 300], line),
      new Triangle({ left: 600, top: 300, width: 29, height: 32, fill: 'red', angle: 63 }),
    ],
    { angle: 15 },
  ),
  text: words('Relis la règle de la page 2 avant demain', {}, 9, 14),
  'text by its corner': words('Très bien', { ...corner, angle: 10, scaleX: 2, scaleY: 2 }),
  'Arabic text': words('قَلَمٌ\nوَكِتَابٌ', { textAlign: 'right', direction: 'rtl', fontFamily: "'Noto Naskh Arabic'" }, 5, 7),
};

/** The edges of what is painted: left, top, right, bottom. */
function edges(canvas: HTMLCanvasElement): number[] {
  // getImageData gives four bytes for each pixel, the last one its opacity, so the loop starts at
  // 3 and steps by 4. At width 1000, place 4007 is pixel 1001, which is x 1 and y 1.
  const { data, width, height } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
  // It starts inside out, so the first painted pixel sets all four edges; an empty canvas leaves
  // it at 1000, 1414, 0, 0.
  const box = [width, height, 0, 0];
  for (let place = 3; place < data.length; place += 4) {
    // Pixels with an opacity below 40 of 255 do not count, so the faint rim of a smoothed stroke
    // does not move an edge.
    if (data[place]! < 40) continue;
    const [x, y] = [((place - 3) / 4) % width, Math.floor((place - 3) / 4 / width)];
    box.splice(0, 4, Math.min(box[0]!, x), Math.min(box[1]!, y), Math.max(box[2]!, x), Math.max(box[3]!, y));
  }
  return box;
}

async function ours(marks: readonly AnnotationObject[]): Promise<HTMLCanvasElement> {
  // Text painted before its font has loaded would come out in a fallback font, with other edges.
  await fontsReady(marks);
  const canvas = Object.assign(document.createElement('canvas'), { width: 1000, height: 1414 });
  draw(canvas.getContext('2d')!, marks);
  return canvas;
}

/** The letters with a look of their own, by line and place as the library has them. */
function theirParts(text: Textbox): string[] {
  // A Textbox keeps its styles by the lines of the text as written, so wrapped lines would give
  // wrong rows once a sentence breaks.
  return text._unwrappedTextLines.flatMap((letters, row) =>
    letters.filter((_, place) => Object.keys(text.styles[row]?.[place] ?? {}).length > 0),
  );
}

function ourParts(mark: AnnotationObject): string[] {
  if (mark.type !== 'Textbox') return [];
  // Only the fill is compared, which is enough here because BLUE sets nothing else.
  return styledLetters(mark).flatMap(({ text, style }) => (style.fill === mark.fill ? [] : text));
}

/** Each mark's record, painted by this app and by the library: where its edges are, and which letters are formatted. */
export async function compareAll() {
  const results: { name: string; edges: number[][]; parts: string[][] }[] = [];
  const add = async (name: string, record: object) => {
    // Marks are read by page, so the record goes in as the only mark of page 0.
    const [mark] = readAnnotations({ 0: [record] })[0]!;
    // With the app's side first, the fonts have been awaited before Fabric measures any text.
    const own = await ours([mark!]);
    const [revived] = await util.enlivenObjects<FabricObject>([record]);
    // With retina scaling a dense screen would give this canvas more pixels than 1000 by 1414, and
    // its edges could not be set beside the app's.
    const canvas = new StaticCanvas(undefined, { width: 1000, height: 1414, enableRetinaScaling: false });
    canvas.add(revived!);
    canvas.renderAll();
    const parts = revived instanceof Textbox ? theirParts(revived) : [];
    results.push({ name, edges: [edges(own), edges(canvas.getElement())], parts: [ourParts(mark!), parts] });
  };
  // The trip through JSON leaves plain data without undefined fields, as a stored record would be.
  for (const [name, mark] of Object.entries(OURS)) await add(`our ${name}`, JSON.parse(JSON.stringify(mark)));
  for (const [name, object] of Object.entries(THEIRS)) {
    await add(`their ${name}`, JSON.parse(JSON.stringify(object.toObject(['customTool']))));
  }
  return results;
}
