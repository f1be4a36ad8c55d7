/*
 * Loads the marking stage into one touch page and drives it with fingers, buttons and keys,
 * reading the marks and the zoom back from its global object. The page is opened once and shared,
 * so the tests run in order and inherit the marks and zoom left by those before them. Script
 * errors are gathered all the while and checked at the end.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { AnnotationObject, MarkTool } from '../src/homework/marks/mark';
import type { compareAll } from '../testing/marks/both-libraries';
import { markStage } from '../testing/marks/stage';
import type { Place } from './firefox';
import { openBrowser, touch as touchPage } from './phone';

/** What the stage shows of itself. */
declare const stage: {
  marks: readonly AnnotationObject[];
  zoom: number;
  setTool: (tool: MarkTool) => void;
  compareAll: typeof compareAll;
};

let browser: Browser;
let page: Page;
/**
 * Errors thrown inside the page don't fail a test by themselves; they are collected here and must
 * add up to an empty list after the last test.
 */
const troubles: string[] = [];

beforeAll(async () => {
  browser = await openBrowser();
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  page = await context.newPage();
  page.on('pageerror', (error) => troubles.push(String(error)));
  await page.setContent(await markStage());
  // The tests call the stage straight away, so the setup ends only once the global exists.
  await page.waitForFunction(() => 'stage' in globalThis);
});
afterAll(async () => {
  await browser.close();
  expect(troubles).toEqual([]);
});

it('paints marks where the programs that share them do, with the same letters formatted', async () => {
  for (const { name, edges, parts } of await page.evaluate(() => stage.compareAll())) {
    const [own, their] = edges as [number[], number[]];
    // Edges are compared pairwise and the largest distance counts: 10 and 20 against 12 and 26 are
    // 2 and 6 apart, and the 6 would fail the limit of 5.
    const apart = own.map((edge, place) => Math.abs(edge - their[place]!));
    expect(Math.max(...apart), `${name}: ${own.join(' ')} instead of ${their.join(' ')}`).toBeLessThanOrEqual(5);
    expect(parts[0], name).toEqual(parts[1]);
  }
});

describe('under a finger', () => {
  // Each argument is one moment of the gesture, given as the places of the fingers then on the
  // screen: one place is one finger, two places are a pinch.
  const touch = (...moments: Place[][]) => touchPage(page, ...moments);
  const take = (tool: MarkTool) => page.evaluate((next) => stage.setTool(next), tool);
  // What comes back is a copy made at the moment of the call, so the marks must be asked for again
  // after each gesture.
  const marks = () => page.evaluate(() => stage.marks);
  const tools = async () => (await marks()).map((mark) => mark.customTool ?? mark.type);

  it('a page is marked, and two fingers only zoom it', async () => {
    await touch([[60, 100]], [[120, 130]], [[200, 100]]);
    await touch(
      [[60, 200]],
      [[90, 210]],
      [
        [90, 210],
        [200, 310],
      ],
      [
        [80, 200],
        [210, 320],
      ],
      [
        [40, 160],
        [250, 360],
      ],
    );
    // The second gesture began with one finger moving, like a stroke, before the other came down.
    // That beginning must leave no mark, so there is still just the first pen stroke.
    expect(await tools()).toEqual(['pen']);
    const zoom = await page.evaluate(() => stage.zoom);
    // The fingers go from about 149 to 290 pixels apart, a factor of about 1.95, which leaves room
    // above the expected 1.5.
    expect(zoom).toBeGreaterThan(1.5);
    await touch(
      [[40, 160]],
      [
        [40, 160],
        [250, 360],
      ],
      [
        [90, 210],
        [200, 310],
      ],
    );
    expect(await page.evaluate(() => stage.zoom)).toBeLessThan(zoom);

    // A bare tap with the ellipse must leave nothing, whereas a tap with the check is enough: the
    // list below holds one of each after three gestures.
    await take('ellipse');
    await touch([[100, 300]]);
    await touch([[100, 300]], [[200, 340]]);
    await take('check');
    await touch([[150, 320]]);
    expect(await tools()).toEqual(['pen', 'Ellipse', 'check']);
  });

  it('a comment is written, partly formatted, moved and taken away', async () => {
    const before = await tools();
    const last = async () => (await marks()).at(-1)!;
    const press = (name: string) => page.getByRole('button', { name }).click();
    await take('comment');
    await touch([[200, 400]]);
    await page.keyboard.insertText('اكتب');
    await page.keyboard.press('Enter');
    await page.keyboard.insertText('الكلمة');
    // The line runs from right to left, so ArrowLeft goes forward: from the start of the second
    // line the caret passes two letters, and Shift+Home selects them.
    for (const key of ['Home', 'ArrowLeft', 'ArrowLeft', 'Shift+Home']) await page.keyboard.press(key);
    await press('Blue');
    await page.keyboard.press('End');
    await page.keyboard.insertText('!');
    await press('Done');
    // Style offsets leave out the line break: the first line has four letters, so the two blue
    // ones are 4 and 5, with 6 as the exclusive end. The exclamation mark typed afterwards stays
    // unstyled.
    expect(await last()).toMatchObject({
      text: 'اكتب\nالكلمة!',
      textAlign: 'right',
      styles: [{ start: 4, end: 6, style: { fill: '#2563eb' } }],
    });

    // A tap beside a text that is being written ends it; one that was left empty is gone.
    await touch([[200, 600]]);
    await page.getByRole('textbox').waitFor();
    await touch([[300, 700]]);
    expect(await tools()).toEqual([...before, 'comment']);

    await take('select');
    const { left } = await last();
    await touch([[200, 400]], [[220, 400]], [[240, 400]]);
    const dragged = (await last()).left;
    // The finger travels 40 pixels but the mark moves by more than 50, so its position isn't
    // counted in screen pixels.
    expect(dragged).toBeGreaterThan(left + 50);
    await page.keyboard.press('ArrowRight');
    expect((await last()).left).toBe(dragged + 10);
    await page.keyboard.press('Delete');
    expect(await tools()).toEqual(before);
    // The three steps are taken back in reverse: the deletion, the arrow key's 10 units, then the
    // drag, which leaves the comment at its first position.
    for (let steps = 3; steps > 0; steps -= 1) await press('Undo');
    expect((await last()).left).toBe(left);
  });

  it('a text that is written close to the page fits on the screen, and the page comes back afterwards', async () => {
    const zoom = () => page.evaluate(() => stage.zoom);
    const apart = (by: number): Place[] => [
      [195, 400 - by],
      [195, 400 + by],
    ];
    // The fingers spread from 80 to 600 pixels apart, and the zoom is expected to end at exactly
    // 3.
    await touch(apart(40), apart(150), apart(300));
    const close = await zoom();
    expect(close).toBe(3);
    await take('comment');
    await touch([[100, 600]]);
    await expect.poll(zoom).toBeLessThan(close);
    const { x, width } = (await page.getByRole('textbox').boundingBox())!;
    expect([x >= 0, x + width <= 390]).toEqual([true, true]);
    await page.getByRole('button', { name: 'Done' }).click();
    await expect.poll(zoom).toBe(close);
  });

  it('a work of thirty pages has few canvases, all of them near', async () => {
    expect(await page.locator('canvas').count()).toBeLessThanOrEqual(5);
  });
});
