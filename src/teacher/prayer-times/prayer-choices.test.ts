/*
 * Checks both choices of `prayerChoices` at once for a given zone, moment and Paris time. Three of
 * the dates lie shortly before a clock change, and there the gap expected is the coming one: on 27
 * March 2026 Moscow is two hours ahead of Paris, yet 17:45 is expected as 18:45.
 */
import { expect, it } from 'vitest';
import { prayerChoices } from './prayer-choices';

// Shown → sent, for a prayer at 18:00 in Paris unless told.
it.each([
  ['Paris itself', 'Europe/Paris', '2026-03-27T12:00Z', '18:00', '17:45 → 17:45', '18:15 → 18:15'],
  ['Moscow, Paris about to change', 'Europe/Moscow', '2026-03-27T12:00Z', '18:00', '18:45 → 17:45', '19:15 → 18:15'],
  ['Cairo about to change', 'Africa/Cairo', '2026-04-21T12:00Z', '18:00', '18:45 → 17:45', '19:15 → 18:15'],
  [
    'Montreal, before Paris follows',
    'America/Montreal',
    '2026-03-10T12:00Z',
    '18:00',
    '11:45 → 17:45',
    '12:15 → 18:15',
  ],
  ['Montreal, a night in Paris', 'America/Montreal', '2026-01-06T12:00Z', '0:10', '17:55 → 23:55', '18:25 → 00:25'],
  ['just before midnight', 'Europe/Paris', '2026-01-06T12:00Z', '23:50', '23:35 → 23:35', '00:05 → 00:05'],
])('%s', (_case, zone, now, time, earlier, later) => {
  // The `Z` in the dates fixes the moment in UTC, whatever zone the machine is in.
  const choices = prayerChoices(time, zone, new Date(now));
  expect([choices.earlier, choices.later].map((choice) => `${choice.shown} → ${choice.time}`)).toEqual([
    earlier,
    later,
  ]);
});
