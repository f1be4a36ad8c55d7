/*
 * Pins the arithmetic of the page layout with sizes whose results can be worked out by hand.
 */
import { expect, it } from 'vitest';
import { askedPage, effectiveScale, layOut, pagesInView, zoomed, type View } from './page-layout';

const A5 = { width: 400, height: 600 };
/**
 * Less a gap of 12 on both sides this leaves 400 by 300: exactly the width of A5 and half its
 * height.
 */
const PHONE = { width: 424, height: 324 };
const view = (fit: View['fit'], rotation = 0, scale = 1.5): View => ({ fit, scale, rotation });

it.each<[string, View, number]>([
  ['the width, with a gap on both sides', view('width'), 1],
  ['the width of a page on its side', view('width', 90), 400 / 600],
  ['the width of a page upside down', view('width', 180), 1],
  ['the whole page', view('page'), 0.5],
  ['the whole page on its side', view('page', 270), 400 / 600],
  ["the user's own", view('custom'), 1.5],
])('scales to %s', (_cas, asked, scale) => {
  expect(effectiveScale(asked, A5, PHONE)).toBeCloseTo(scale);
});

it.each([
  [1, 1, 1.2],
  [1.2, -1, 1],
  [5, 1, 5],
  [6, 1, 5], // a page fitted to a wide screen
  [0.3, -1, 0.3],
  [0.25, -1, 0.3],
] as const)('zooms from %d by %d to %d', (from, direction, to) => {
  expect(zoomed(from, direction)).toBeCloseTo(to);
});

// Sizes are rounded down before they add up: 600.5 at half scale is 300, and the second top is 12
// + 300 + 12 = 324.
it('gives each page its own place, also when they differ in size', () => {
  const pages = [A5, { width: 600.5, height: 400 }, A5];
  expect(layOut(pages, 0.5, 0)).toEqual([
    { top: 12, width: 200, height: 300 },
    { top: 324, width: 300, height: 200 },
    { top: 536, width: 200, height: 300 },
  ]);
  expect(layOut(pages, 0.5, 90).map(({ top }) => top)).toEqual([12, 224, 536]);
});

// Page 2 begins at 624 and the probe lies 210 below the window's top, so it becomes current at
// 414. Visible pages tie at distance 0 and keep their order; at 6150, page 10 follows at 30.
it.each([
  ['at the start', 0, 1, [1, 2, 3]],
  ['just before the next page has begun in the upper third', 413, 1, [1, 2, 3, 4]],
  ['when it has', 414, 2, [1, 2, 3, 4]],
  ['in the middle', 6150, 11, [11, 12, 10, 13, 9]],
  ['at the end', 11_652, 20, [20, 19, 18]],
])('knows the current page and whom to draw first %s', (_cas, scrolled, current, near) => {
  const boxes = layOut(
    Array.from({ length: 20 }, () => A5),
    1,
    0,
  );
  expect(pagesInView(boxes, scrolled, 600)).toEqual({ current, near });
});

// Pages of 60 lie 72 apart, so far more than twelve fall within the margin of 900 and the cap
// decides.
it('never draws more than a dozen small pages', () => {
  const boxes = layOut(
    Array.from({ length: 99 }, () => A5),
    0.1,
    0,
  );
  expect(pagesInView(boxes, 3000, 600).near).toHaveLength(12);
});

// Zero counts as no number and becomes page 1; too large a number becomes the last page.
it.each([
  ['12', 12],
  ['', 1],
  ['0', 1],
  ['999', 64],
  [65, 64],
])('"%s" asks for page %d', (text, page) => {
  expect(askedPage(text, 64)).toBe(page);
});
