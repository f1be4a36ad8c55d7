/*
 * Tests how angles snap to quarter turns, how a page is measured in page units, and where marks go
 * when their page is turned. Shapes are expected to turn and scale with the page, while texts keep
 * their angle and size and are only moved. Turning back must restore the places, also for a text
 * that had to be pushed in from the edge.
 */
import { describe, expect, it } from 'vitest';
import type { AnnotationObject } from './mark';
import { normalizeRotation, normalizedPageSize, rotateAnnotationObjects } from './page-turns';

const A4 = { width: 1000, height: 1414 };
const CENTERED = { originX: 'center', originY: 'center' } as const;
/**
 * At 300° a turn to the right passes the full circle: 390 must come out as 30.
 */
const frame: AnnotationObject = { type: 'Rect', ...CENTERED, left: 100, top: 200, width: 80, height: 40, angle: 300 };
const word = { type: 'Textbox', ...CENTERED, left: 100, top: 200, angle: 5, text: 'خبز' } as AnnotationObject;

// Halves round upwards, so 45 becomes 90 but -45 becomes 0. `toBe` tells -0 from 0, so the result
// must be a plain 0.
it.each([
  [45, 90],
  [-45, 0],
  [135, 180],
  [-90, 270],
  [450, 90],
  [360, 0],
])('an angle of %i° counts as %i°', (angle, expected) => expect(normalizeRotation(angle)).toBe(expected));

// The strip's height would round to 0 (1000 × 2 / 9000 is about 0.2); a page is at least 1 unit
// high.
it.each([
  ['a photo', { width: 800, height: 600 }, 0, { w: 1000, h: 750 }],
  ['a tall one on its side', { width: 600, height: 1200 }, 90, { w: 1000, h: 500 }],
  ['a strip', { width: 9000, height: 2 }, 180, { w: 1000, h: 1 }],
])('%s has its size in page units', (_case, page, rotation, expected) =>
  expect(normalizedPageSize(page, rotation)).toEqual(expected),
);

describe('marks of a turned page', () => {
  // On its side the page is 707 high. To the right, the new left is (1 - 200 / 1414) × 1000 =
  // 858.6 and the new top 100 / 1000 × 707 = 70.7.
  it.each([
    ['to the right', 90, { left: 858.6, top: 70.7, angle: 30, scaleX: 0.707 }],
    ['upside down', 180, { left: 900, top: 1214, angle: 120, scaleX: 1 }],
    ['to the left', 270, { left: 141.4, top: 636.3, angle: 210, scaleX: 0.707 }],
  ])('go with it %s, scaled like its picture', (_case, turn, { left, top, angle, scaleX }) => {
    const [turned] = rotateAnnotationObjects([frame], turn, A4, 0);
    // The width stays 80 because the change of size is carried by the scale alone.
    expect(turned).toMatchObject({ angle, width: 80 });
    expect(turned!.left).toBeCloseTo(left, 1);
    expect(turned!.top).toBeCloseTo(top, 1);
    expect([turned!.scaleX, turned!.scaleY].map((scale) => scale!.toFixed(3))).toEqual(
      Array(2).fill(scaleX.toFixed(3)),
    );
  });

  it('are texts that stay upright and as large as they were', () => {
    const [turned] = rotateAnnotationObjects([word], 90, A4, 0);
    expect(turned).toMatchObject({ angle: 5 });
    expect(turned).not.toHaveProperty('scaleX');
  });

  it('are texts that stay on the page when they stood at its edge, and are back after a turn back', () => {
    const comment = { ...word, left: 300, top: 20, width: 220, fontSize: 16 } as AnnotationObject;
    const turned = rotateAnnotationObjects([comment], 90, A4, 0);
    // The turn puts its middle at 985.9, but half its width of 220 must fit before 1000, which
    // leaves 890.
    expect(turned).toMatchObject([{ left: 890, top: 212.1 }]);
    const [back] = rotateAnnotationObjects(turned, 270, A4, 90);
    expect(back!.left).toBeCloseTo(300, 6);
    expect(back!.top).toBeCloseTo(20, 6);
    // Once moved by hand, the text no longer stands where it was pushed to, so the remembered
    // place is dropped: (1 - 500 / 1000) × 1414 = 707.
    const moved = turned.map((mark) => ({ ...mark, left: 500 }));
    expect(rotateAnnotationObjects(moved, 270, A4, 90)[0]!.top).toBeCloseTo(707, 6);
  });

  // The second page has heights that need rounding, 704 and 1420. Scales multiplied from those
  // would miss 1 by more than the nine digits checked here allow.
  it.each([A4, { width: 1237, height: 871 }])('are back after four turns, on a page of $width × $height', (page) => {
    const back = [0, 90, 180, 270].reduce<readonly AnnotationObject[]>(
      (marks, rotation) => rotateAnnotationObjects(marks, 90, page, rotation),
      [frame],
    );
    expect(back[0]!.angle).toBe(300);
    for (const key of ['left', 'top'] as const) expect(back[0]![key]).toBeCloseTo(frame[key], 6);
    for (const key of ['scaleX', 'scaleY'] as const) expect(back[0]![key]).toBeCloseTo(1, 9);
  });
});
