/*
 * Passes stored records to readAnnotations and checks the marks that come out. An object keyed by
 * page has its marks read as they stand; an array is taken for an old draft, whose fractions first
 * become lengths by way of the page sizes. Both routes end in the same placing, so the expected
 * places are middles even where a record gives a corner.
 */
import { describe, expect, it } from 'vitest';
import { readAnnotations, type LegacyAnnotation } from './stored-marks';

const read = (...marks: object[]) => readAnnotations({ 0: marks })[0]!;

describe('a mark is placed by its middle, however it was stored', () => {
  // The stroke makes the box 84 by 44, so a top left corner at 50, 60 puts the middle at 50 + 42,
  // 60 + 22. Doubled in width and held by the far corner, it lies at 50 - 84, 60 - 22. A turn by
  // 90 degrees makes the offset 42, 22 into -22, 42.
  const rect = { type: 'Rect', width: 80, height: 40, strokeWidth: 4 };
  it.each([
    ['by the middle', { ...rect, originX: 'center', originY: 'center', left: 50, top: 60 }, 50, 60],
    ['by a corner, stroke included', { ...rect, originX: 'left', originY: 'top', left: 50, top: 60 }, 92, 82],
    ['by nothing named', { ...rect, left: 50, top: 60 }, 92, 82],
    [
      'by the far corner, scaled',
      { ...rect, originX: 'right', originY: 'bottom', left: 50, top: 60, scaleX: 2 },
      -34,
      38,
    ],
    ['by a corner, turned', { ...rect, left: 50, top: 60, angle: 90 }, 28, 102],
    ['by a corner, turned over', { ...rect, left: 50, top: 60, flipX: true }, 92, 82],
    ['a line with its ends in the page', { type: 'Line', x1: 10, y1: 20, x2: 30, y2: 60 }, 20, 40],
    [
      'a path with its points in the page',
      {
        type: 'Path',
        path: [
          ['M', 0, 0],
          ['L', 100, 50],
        ],
      },
      50,
      25,
    ],
  ])('%s', (_case, stored, left, top) => {
    const [mark] = read(stored);
    expect(mark).toMatchObject({ originX: 'center', originY: 'center' });
    // Sine and cosine leave tiny fractions after a turn.
    expect([mark!.left, mark!.top].map(Math.round)).toEqual([left, top]);
  });
});

it('reads an arrow with its members, and keeps what it does not know', () => {
  const line = { type: 'Line', left: 0, top: 0, originX: 'center', originY: 'center', x1: -5, y1: 0, x2: 5, y2: 0 };
  const group = { type: 'Group', left: 9, top: 9, width: 10, height: 0, customTool: 'arrow', version: '7.4.0' };
  expect(read({ ...group, objects: [line, { type: 'Unknown' }] })).toMatchObject([
    { customTool: 'arrow', version: '7.4.0', objects: [line] },
  ]);
});

it.each([
  ['nothing', null],
  ['a word', 'marks'],
  ['a page without a list', { 0: 'marks' }],
])('%s holds no marks', (_case, stored) => expect(readAnnotations(stored)).toEqual({}));

it('leaves out what can not be drawn', () => {
  // The page itself stays, with an empty list; numbers in words are not converted.
  expect(
    read({ type: 'Rect', width: 'wide', height: 2 }, { type: 'Textbox', width: 9, fontSize: 9 }, { type: 'Path' }),
  ).toEqual([]);
});

describe('an old draft', () => {
  // Lengths come out for a page 1000 wide and 2000 high: the frame's left is 100 + (200 + 2) / 2 =
  // 201.
  const pages = [{ width: 500, height: 1000 }];
  const old = { page: 0, color: '#111827', width: 0.002 };
  const box = { x: 0.1, y: 0.1, w: 0.2, h: 0.1 };
  const points = [
    { x: 0, y: 0 },
    { x: 0.1, y: 0.1 },
  ];
  it.each<[string, LegacyAnnotation, object]>([
    [
      'frame',
      { ...old, tool: 'rect', box },
      { type: 'Rect', left: 201, top: 301, width: 200, height: 200, strokeWidth: 2 },
    ],
    ['circle', { ...old, tool: 'ellipse', box }, { type: 'Ellipse', left: 201, top: 301, rx: 100, ry: 100 }],
    ['arrow', { ...old, tool: 'arrow', points }, { type: 'Line', left: 50, top: 100 }],
    [
      'highlighter',
      { ...old, tool: 'highlighter', points },
      { type: 'Path', left: 50, top: 100, strokeWidth: 8, opacity: 0.35 },
    ],
    [
      'check',
      { ...old, tool: 'check', box },
      { type: 'Textbox', left: 200, text: '✓', fill: '#16a34a', customTool: 'check' },
    ],
  ])('gives its %s', (_case, stored, expected) => {
    expect(readAnnotations([stored], pages)[0]).toMatchObject([{ originX: 'center', ...expected }]);
  });

  it('loses marks of pages that are gone, and those that say too little', () => {
    const lost = [
      { ...old, page: 5, tool: 'rect', box },
      { ...old, tool: 'rect' },
      { ...old, tool: 'text', text: '' },
    ];
    // Unlike in an object of pages, a page gets its key here only once a mark of it could be read.
    expect(readAnnotations(lost, pages)).toEqual({});
  });
});
