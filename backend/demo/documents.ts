/*
 * Makes the demo's PDF files, covers and photographed pages by program and gives them back as
 * pairs of name and bytes. A table ties each name to a function that draws the document once it
 * gets its tools: the libraries, a font and a scan. demoDocuments reads the sources, derives a key
 * from them and leaves it to keptCopy to call for the drawing. Everything crosses that store as
 * JSON, so the bytes are written in base64 and decoded at the end.
 */
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { fileURLToPath } from 'node:url';
import type { PDFDocument, PDFFont, PDFPage } from 'pdf-lib';
import { keptCopy } from '../server/kept-copy';
import { photoOfPage } from './papers';

/**
 * Types alone are imported at the top for these libraries. The code itself is loaded when
 * documents are made, then handed to every maker.
 */
interface Tools {
  lib: typeof import('pdf-lib');
  fontkit: typeof import('@pdf-lib/fontkit');
  arabicFont: Buffer;
  /** A page of 800 × 1130 dots in JPEG 2000. */
  scan: Buffer;
}
type Make = (tools: Tools) => Promise<Uint8Array>;

/**
 * In PDF points, close to A5. Heights in a PDF count from the bottom edge, so what stands lower on
 * the page has a smaller y.
 */
const [WIDTH, HEIGHT, MARGIN] = [420, 595, 48];

/**
 * Runs "prepare" once per file and the function it returns once per page, with pages counted from
 * 1. Fonts and pictures belong in "prepare", so that all pages share one copy.
 */
async function pdfOf(
  { lib }: Tools,
  count: number,
  prepare: (pdf: PDFDocument, font: PDFFont) => Promise<(page: PDFPage, number: number) => void>,
): Promise<Uint8Array> {
  const pdf = await lib.PDFDocument.create();
  const font = await pdf.embedFont(lib.StandardFonts.Helvetica);
  const draw = await prepare(pdf, font);
  for (let number = 1; number <= count; number++) {
    const page = pdf.addPage([WIDTH, HEIGHT]);
    draw(page, number);
    // A single page gets no number. Helvetica is used here even when the pages have a font of
    // their own.
    if (count > 1) page.drawText(String(number), { x: WIDTH / 2 - 6, y: 24, size: 10, font });
  }
  return pdf.save();
}

/**
 * Helvetica as a standard font has no Arabic letters, and drawText would throw on one. Five
 * exercises are what the page holds: the fifth starts at 595 - 130 - 4 × 82 = 137 with its lower
 * line at 91, while a sixth would run into the page number.
 */
const EXERCISES = [
  'Lis le texte à voix haute, puis recopie les mots nouveaux.',
  'Relie chaque mot à son contraire.',
  'Complète les phrases avec un mot de la leçon.',
  'Mets les noms au pluriel et souligne ce qui change.',
  'Écris trois phrases sur ta maison.',
];

/** Exercises with room for the answers. */
const exercises =
  (title: string, count = 1): Make =>
  (tools) =>
    pdfOf(tools, count, async (_pdf, font) => (page, number) => {
      // Longer files change lesson every eight pages: page 8 is still lesson 1, page 9 begins
      // lesson 2, and page 200 belongs to lesson 25. One or two pages get a line for the name
      // instead.
      const head = count > 2 ? `Leçon ${Math.ceil(number / 8)}` : 'Nom : ________________________';
      page.drawText(title, { x: MARGIN, y: HEIGHT - 60, size: 15, font });
      page.drawText(head, { x: MARGIN, y: HEIGHT - 84, size: 11, font });
      EXERCISES.forEach((exercise, i) => {
        const y = HEIGHT - 130 - i * 82;
        page.drawText(`${i + 1}. ${exercise}`, { x: MARGIN, y, size: 11, font });
        // Two lines for the answer, which stay above the next exercise 82 points further down.
        for (const line of [y - 24, y - 46]) {
          page.drawLine({ start: { x: MARGIN, y: line }, end: { x: WIDTH - MARGIN, y: line }, thickness: 0.4 });
        }
      });
    });

/**
 * One page per story: its title, then its lines. The number of stories sets the number of pages.
 */
const STORIES = [
  ['في البيت', 'هذا بيت كبير، والباب مفتوح', 'في البيت أم وأب وولد وبنت', 'الولد في الغرفة، والبنت في المطبخ'],
  ['في المدرسة', 'ذهب الولد إلى المدرسة صباحا', 'جلس أمام المعلم وفتح الكتاب', 'قرأ الدرس ثم كتب الكلمات الجديدة'],
  ['في السوق', 'ذهبت البنت مع أمها إلى السوق', 'اشترت الأم خبزا وتفاحا وعنبا', 'ثم رجعت البنت إلى البيت مسرورة'],
];

/** Arabic with its font in the file. */
const stories: Make = (tools) =>
  pdfOf(tools, STORIES.length, async (pdf) => {
    // pdf-lib refuses to embed a font file until fontkit is registered.
    pdf.registerFontkit(tools.fontkit);
    const font = await pdf.embedFont(tools.arabicFont, { subset: true });
    return (page, number) =>
      STORIES[number - 1]!.forEach((line, i) => {
        const size = i === 0 ? 30 : 19;
        // Aligns to the right, as Arabic is read: the measured width of the line is taken off the
        // right margin.
        const x = WIDTH - MARGIN - font.widthOfTextAtSize(line, size);
        page.drawText(line, { x, y: HEIGHT - 100 - i * 52, size, font });
      });
  });

/** An old book, scanned. */
const scannedBook: Make = (tools) =>
  pdfOf(tools, 60, async ({ context }) => {
    // The scan is registered once and all 60 pages point to it, so the file holds its bytes a
    // single time.
    const { drawImage, degrees, PDFName } = tools.lib;
    // The filter says that the bytes are JPEG 2000 just as they are, so width and height have to
    // match the scan itself.
    const format = { Width: 800, Height: 1130, ColorSpace: 'DeviceGray', BitsPerComponent: 8, Filter: 'JPXDecode' };
    const picture = context.register(context.stream(tools.scan, { Type: 'XObject', Subtype: 'Image', ...format }));
    const straight = { rotate: degrees(0), xSkew: degrees(0), ySkew: degrees(0) };
    return (page) => {
      const name = PDFName.of('Scan');
      // pdf-lib embeds PNG and JPEG but not this format, so the picture is named among the page's
      // resources and drawn by raw operators under the same name.
      page.node.setXObject(name, picture);
      page.pushOperators(...drawImage(name, { x: 0, y: 0, width: WIDTH, height: HEIGHT, ...straight }));
    };
  });

/** "اختبار القراءة" and "اقرأ النص ثم أجب عن الأسئلة", letter by letter in the forms and the order in which they are drawn. */
const READING_TEST = ['ﺓﺀﺍﺮﻘﻟﺍ ﺭﺎﺒﺘﺧﺍ', 'ﺔﻠﺌﺳﻷﺍ ﻦﻋ ﺐﺟﺃ ﻢﺛ ﺺﻨﻟﺍ ﺃﺮﻗﺍ'];

/** Arabic without its font, as some office programs write it: who shows it has to find one. */
const readingTest: Make = (tools) =>
  pdfOf(tools, 1, async ({ context }) => {
    // Builds the font dictionary by hand, with names and widths but no font file. Each distinct
    // letter gets a code of one byte, its place in the list plus one, so there is room for at most
    // 255 of them.
    const { PDFName, PDFHexString, PDFNumber, beginText, endText, moveText, setFontAndSize, showText } = tools.lib;
    const letters = [...new Set(READING_TEST.join(''))];
    // Such glyph names need four hex digits: U+FE8D becomes uniFE8D. The drawn forms of Arabic
    // letters all have four, so nothing is padded.
    const nameOf = (letter: string) =>
      letter === ' ' ? 'space' : `uni${letter.charCodeAt(0).toString(16).toUpperCase()}`;
    // The differences start at code 1, like FirstChar, and follow the order of the letters. A
    // width of 480 moves the pen 9.6 points per letter at size 20.
    const font = context.register(
      context.obj({
        Type: 'Font',
        Subtype: 'TrueType',
        BaseFont: 'Arial',
        FirstChar: 1,
        LastChar: letters.length,
        Widths: letters.map(() => 480),
        Encoding: { Type: 'Encoding', Differences: [PDFNumber.of(1), ...letters.map((l) => PDFName.of(nameOf(l)))] },
      }),
    );
    return (page) => {
      // The text operators find the font by this name, so it must be the same in both places.
      page.node.setFontDictionary(PDFName.of('Arial'), font);
      READING_TEST.forEach((line, i) => {
        // The first letter of the first line becomes 01, the next new one 02. The text is already
        // in drawing order, so the codes run from left to right as they stand.
        const codes = Buffer.from([...line].map((letter) => letters.indexOf(letter) + 1)).toString('hex');
        page.pushOperators(
          beginText(),
          setFontAndSize('Arial', 20),
          moveText(MARGIN, HEIGHT - 90 - i * 46),
          showText(PDFHexString.of(codes)),
          endText(),
        );
      });
    };
  });

/** An Arabic title on coloured cloth; its letters are drawn, so that no font is needed. */
const cover =
  (color: string, ...lines: string[]): Make =>
  async ({ fontkit, arabicFont }) => {
    const font = fontkit.create(arabicFont);
    const title = lines.map((line, i) => {
      const { glyphs, positions, advanceWidth } = font.layout(line);
      const scale = Math.min(44 / font.unitsPerEm, 170 / advanceWidth);
      // Advances in the font's own units, because the scale is applied to the whole line
      // afterwards.
      let x = 0;
      const letters = glyphs.map((glyph, n) => {
        const { xAdvance, xOffset, yOffset } = positions[n]!;
        const letter = `<path transform="translate(${x + xOffset} ${yOffset})" d="${glyph.path.toSVG()}"/>`;
        x += xAdvance;
        return letter;
      });
      // Centres each line on x = 126 by taking off half its scaled width; baselines lie at 150,
      // then 208.
      const place = `translate(${126 - (advanceWidth * scale) / 2} ${150 + i * 58})`;
      // The vertical scale is negative because glyph outlines grow upwards and SVG counts
      // downwards.
      return `<g transform="${place} scale(${scale} ${-scale})">${letters.join('')}</g>`;
    });
    const cloth = `<rect width="240" height="340" fill="${color}"/><rect width="14" height="340" fill-opacity=".25"/>`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 340">${cloth}<g fill="#fff">${title.join('')}</g></svg>`;
    return Buffer.from(svg);
  };

/** A child's page, photographed with a phone. */
const photo =
  (lines: string, look?: Parameters<typeof photoOfPage>[2]): Make =>
  async ({ fontkit, arabicFont }) =>
    photoOfPage(fontkit.create(arabicFont), lines.split('\n'), look);

/**
 * Split at its line breaks before drawing, so each line here is one line of the page and an empty
 * one arrives as an empty string.
 */
const MARKET = `في السوق
أجب عن الأسئلة
أين كانت سلمى يوم الجمعة؟
كانت سلمى في السوق مع أمها
ماذا اشترت سلمى؟
اشترت سلمى كيلوين من التفاح
وكيلو من البرتقال

اكتب الجمع
سوق أسواق          بائع بائعون
درهم درهمات          تفاحة تفاح

ضع الكلمات في جملة مفيدة
ذهبت إلى السوق واشتريت خبز
البائع يبيع الفواكه الطازجة
هذه التفاحة حلو جدا`;
/**
 * Five letters that differ in their first line alone, picked by position below, so their order
 * decides which photo shows which.
 */
const LETTERS = ['أسرتي', 'بيتي', 'مدرستي', 'مدينتي', 'عطلتي'].map(
  (title) => `${title}
أكتب إليكم هذه الرسالة
من بيتنا الجديد في المدينة
كل يوم أذهب إلى المدرسة
مع أخي الصغير وأختي
ثم نرجع إلى البيت ونأكل
وبعد ذلك نقرأ ونكتب`,
);

/**
 * The names carry meaning beyond this table: storeFiles takes the kind of file from how they
 * begin, "couverture" for a cover in SVG, "photo" for a picture, anything else for a PDF.
 */
const DOCUMENTS = {
  'manuel-2': exercises('Programme Nuvrel — Niveau 2', 200),
  'regles-2': exercises('Niveau 2 — Les règles', 12),
  recits: stories,
  ajroumiya: scannedBook,
  'mots-2': exercises('Niveau 2 — Les mots de la leçon 2'),
  'mots-10': exercises('Niveau 2 — Les mots de la leçon 10'),
  'examen-2': exercises('Niveau 2 — Première moitié', 2),
  'examen-final-2': exercises('Niveau 2 — Examen de fin de niveau', 2),
  'rattrapage-2': exercises('Niveau 2 — Examen de rattrapage', 2),
  lecture: readingTest,
  evaluation: exercises('Test d’évaluation'),
  fiche: exercises('Leçon 4 — Fiche de vocabulaire'),
  copie: exercises('Copie d’Adam'),
  'copie-corrigee': exercises('Copie d’Adam, corrigée'),
  correction: exercises('Leçon 3, corrigé'),
  'photo-marche': photo(MARKET),
  'photo-1': photo(LETTERS[0]!),
  'photo-2': photo(LETTERS[1]!, { lying: true }),
  // As many dots as a phone's camera gives.
  'photo-3': photo(LETTERS[2]!, { size: 3 }),
  'photo-4': photo(LETTERS[3]!, { lying: true }),
  'photo-5': photo(LETTERS[4]!),
  redaction: exercises('Rédaction', 3),
  // What an iPhone stores and no other phone can show.
  'photo-heic': async () => Buffer.from('....ftypheic'),
  'couverture-2': cover('#2e558f', 'المستوى', 'الثاني'),
  'couverture-recits': cover('#147175', 'قصص', 'صغيرة'),
  'couverture-ajroumiya': cover('#9d7422', 'الآجرومية'),
} satisfies Record<string, Make>;

/**
 * Taken from the table's keys, so a new document must also get an address in Files, and a name
 * that is removed stops compiling where it is used.
 */
export type DocumentName = keyof typeof DOCUMENTS;

/**
 * The order counts: demoDocuments unpacks the files that it reads by position.
 */
const SOURCES = {
  program: fileURLToPath(import.meta.url),
  papers: fileURLToPath(new URL('papers.ts', import.meta.url)),
  scan: fileURLToPath(new URL('scan.jp2', import.meta.url)),
  arabicFont: createRequire(import.meta.url).resolve('@fontsource/vazirmatn/files/vazirmatn-arabic-400-normal.woff'),
};

/** What the demo's people read, hand in and correct: PDF files, and covers in SVG. */
export async function demoDocuments(): Promise<[DocumentName, Buffer][]> {
  const [program, papers, scan, arabicFont] = await Promise.all(Object.values(SOURCES).map((path) => readFile(path)));
  // A changed text here, a changed way of drawing in papers.ts or another scan gives a new key, so
  // a copy kept under the old one is not taken for the new documents.
  const hash = createHash('sha256').update(program!).update(papers!).update(scan!).digest('hex').slice(0, 16);
  const kept = await keptCopy('documents', hash, async () => {
    // Loaded inside the callback, so a run that finds its copy doesn't need these libraries.
    const [lib, fontkit] = await Promise.all([import('pdf-lib'), import('@pdf-lib/fontkit')]);
    const tools = { lib, fontkit: fontkit.default, arabicFont: arabicFont!, scan: scan! };
    const made: [string, string][] = [];
    // One document after another; their order here is the order of the pairs returned.
    for (const [name, make] of Object.entries(DOCUMENTS)) {
      made.push([name, Buffer.from(await make(tools)).toString('base64')]);
    }
    return new Uint8Array(Buffer.from(JSON.stringify(made)));
  });
  const documents = JSON.parse(Buffer.from(kept).toString()) as [DocumentName, string][];
  return documents.map(([name, bytes]) => [name, Buffer.from(bytes, 'base64')]);
}
