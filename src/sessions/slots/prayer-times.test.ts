/*
 * Pins how prayerBlocks turns a stored schedule into minutes since midnight, in the order of the
 * day and without what it can't parse, and how prayerLabel falls back to French.
 */
import { expect, it } from 'vitest';
import { prayerBlocks, prayerLabel } from './prayer-times';

// 5:30 is 5 * 60 + 30 = 330 and ends at 350 with its own 20 minutes. A length of 0 counts as none,
// so 780 ends at 810.
it.each<[string, unknown, [string, number, number][]]>([
  ['no schedule', null, []],
  [
    'no length, and lengths of their own',
    { icha: { time: '20:45' }, fajr: { time: '5:30', duration: 20 } },
    [
      ['fajr', 330, 350],
      ['icha', 1245, 1275],
    ],
  ],
  ['a length of 0', { dhor: { time: '13:00', duration: 0 } }, [['dhor', 780, 810]]],
  ['past midnight', { icha: { time: '23:50', duration: 30 } }, [['icha', 1430, 1460]]],
  [
    'times that can’t be read',
    { fajr: { time: '13h00' }, dhor: { time: '13:0' }, asr: { time: ' 13:00' }, icha: null },
    [],
  ],
])('prayers of a day: %s', (_cas, horaires, attendus) => {
  expect(prayerBlocks(horaires).map(({ name, startMin, endMin }) => [name, startMin, endMin])).toEqual(attendus);
});

it('names prayers in French where a language has no names of its own', () => {
  expect(['es', 'en', 'ar'].map((lang) => prayerLabel('dhor', lang))).toEqual(['Dhor', 'Dhuhr', 'الظهر']);
});
