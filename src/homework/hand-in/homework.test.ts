/*
 * Checks when a reception still stands: 'incomplete' gives way to anything sent after it,
 * 'complete' outlasts a later hand-in.
 */
import { expect, it } from 'vitest';
import { receptionDe } from './homework';

const RECU = '2026-12-13T20:00:00+00:00';

// RECU is 20:00:00, so a hand-in at 20:00:01 already clears 'incomplete'.
it.each([
  ['nothing said yet', null, null, '2026-12-13T10:00:00Z', null],
  ['files missing', 'incomplete', RECU, '2026-12-13T10:00:00Z', 'incomplete'],
  ['the missing ones sent since', 'incomplete', RECU, '2026-12-13T20:00:01Z', null],
  ['all there, and sent again', 'complete', RECU, '2026-12-14T10:00:00Z', 'complete'],
] as const)('%s', (_cas, reception_status, reception_at, submitted_at, attendue) => {
  expect(receptionDe({ reception_status, reception_at, submitted_at })).toBe(attendue);
});
