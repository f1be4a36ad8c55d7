/*
 * Checks how remaining lessons are laid onto new weekly slots, always counted from noon UTC on 20
 * March 2026. Slots are in Paris time and results in UTC, so 18:00 reads as 17:00Z before the
 * change of 29 March and as 16:00Z after it.
 */
import { expect, it } from 'vitest';
import type { WeeklySlot } from '../../src/sessions/slots/weekly-slots';
import { replan } from './session-slots';

const slot = (dow: number, hour: number, durationMin: number): WeeklySlot => ({ dow, hour, minute: 0, durationMin });
const lessons = (minutes: number, ...dates: string[]) => dates.map((at) => ({ id: at, at: new Date(at), minutes }));

// Minutes are kept in total: 60 on slots of 45 give 45 and then 15. In the last case the lesson
// that stays overlaps Saturday at 10:00, so the new one moves a week on.
it.each([
  [
    'in the same weeks, through the change to summer time',
    lessons(60, '2026-03-23T17:00Z', '2026-03-30T16:00Z'),
    [slot(4, 18, 60)],
    ['2026-03-26T17:00Z 60', '2026-04-02T16:00Z 60'],
  ],
  ['not within a day', lessons(60, '2026-03-21T17:00Z'), [slot(4, 18, 60), slot(0, 9, 60)], ['2026-03-22T08:00Z 60']],
  [
    'a shorter last one',
    lessons(60, '2026-03-23T17:00Z'),
    [slot(2, 9, 45)],
    ['2026-03-24T08:00Z 45', '2026-03-31T07:00Z 15'],
  ],
  ['nothing left', [], [slot(2, 9, 45)], []],
  [
    'round one that stays',
    lessons(60, '2026-03-23T17:00Z'),
    [slot(6, 10, 60)],
    ['2026-04-04T08:00Z 60'],
    lessons(45, '2026-03-28T09:30Z'),
  ],
])('plans the lessons anew: %s', (_case, old, slots, expected, stay = []) => {
  const planned = replan(old, slots, new Date('2026-03-20T12:00Z'), stay);
  expect(planned.map(({ at, minutes }) => `${at.toISOString().replace(':00.000', '')} ${minutes}`)).toEqual(expected);
});
