/*
 * Checks the cut-off to the millisecond: Paris is then two hours ahead of UTC.
 */
import { expect, it } from 'vitest';
import { contactZoomVisible } from './zoom-contact';

it('shows Zoom addresses until the first of October 2026 in Paris', () => {
  expect(contactZoomVisible(new Date('2026-09-30T21:59:59.999Z'))).toBe(true);
  expect(contactZoomVisible(new Date('2026-09-30T22:00:00Z'))).toBe(false);
});
