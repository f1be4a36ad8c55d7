/*
 * Checks how stored ijaza values are read and how Paris availability windows land in another
 * zone's week. The ijaza cases feed `parseIjaza` raw values and hand its result to `hasIjaza`. The
 * week cases build slots with `window`, pass them through `weekIn` at one fixed date, then compare
 * day, hours and grid bounds.
 */
import { expect, it } from 'vitest';
import { heureDuJour } from '../../core/time/paris';
import { hasIjaza, parseIjaza, riwayaLabel } from './ijaza';
import { gridHours, weekIn, type TeacherAvailabilitySlot } from './week';

it.each<[string, unknown, string[] | null, string | null]>([
  ['a list as text', '["hafs_asim", "warsh_nafi"]', ['hafs_asim', 'warsh_nafi'], null],
  ['an object', { riwayat: [' hafs_asim ', 5, ' '], note: ' Le Caire ' }, ['hafs_asim'], 'Le Caire'],
  ['a note alone', { note: 'En cours' }, [], 'En cours'],
  ['nothing that can be read', '{hafs', null, null],
  ['a list without a key', [3, ' '], null, null],
  ['an object that says nothing', { riwayat: [3, ' '] }, null, null],
  ['no value', null, null, null],
])('reads an ijaza: %s', (_cas, value, riwayat, note) => {
  const ijaza = parseIjaza(value);
  // An empty `riwayat` is still truthy, so a note alone expects an object, while null expects
  // null.
  expect(ijaza).toEqual(riwayat && { riwayat, note });
  expect(hasIjaza(ijaza)).toBe((riwayat ?? []).length > 0);
});

it('names a recitation in Arabic or Latin letters, an unknown one as it is written', () => {
  // `toString` exists on every plain object, so a bare key lookup would find a function instead of
  // falling back to the code.
  expect([riwayaLabel('hafs_asim', 'ar'), riwayaLabel('hafs_asim', 'ru'), riwayaLabel('toString', 'ar')]).toEqual([
    'حفص عن عاصم',
    'Ḥafṣ ʿan ʿĀṣim',
    'toString',
  ]);
});

const window = (dayOfWeek: number, from: number, to: number, isUnavailable = false): TeacherAvailabilitySlot => ({
  id: '',
  dayOfWeek,
  startHour: from,
  startMin: 0,
  endHour: to,
  endMin: 0,
  isUnavailable,
});
/**
 * A fixed winter date pins the offsets: Paris is at UTC+1, Cairo at UTC+2, Dubai at UTC+4 and New
 * York at UTC-5.
 */
const JANUARY = new Date('2027-01-01T12:00:00Z');

it.each<[string, string, TeacherAvailabilitySlot[], [number, string][]]>([
  ['as it is in Paris', 'Europe/Paris', [window(1, 9, 12), window(1, 14, 15, true)], [[1, '09:00 - 12:00']]],
  ['past midnight', 'Africa/Cairo', [window(6, 20, 0)], [[6, '21:00 - 01:00']]],
  ['on the next day', 'Asia/Dubai', [window(6, 22, 2), window(0, 9, 10)], [[0, '01:00 - 05:00'], [0, '12:00 - 13:00']]], // prettier-ignore
  ['on the day before', 'America/New_York', [window(0, 2, 5)], [[6, '20:00 - 23:00']]],
])('shows a window under the day on which it starts there: %s', (_cas, zone, slots, seen) => {
  const { jours } = weekIn(zone, slots, null, JANUARY);
  expect(jours.map(({ dow }) => dow)).toEqual([6, 0, 1, 2, 3, 4, 5]);
  const lines = jours.flatMap(({ dow, plages }) =>
    plages.map((p) => [dow, `${heureDuJour(p.start)} - ${heureDuJour(p.end)}`]),
  );
  expect(lines).toEqual(seen);
});

it('moves the prayers along, and holds them and the windows in the hours of the grid', () => {
  const week = weekIn('Africa/Cairo', [window(1, 9, 13)], { dhor: { time: '13:00', duration: 20 } }, JANUARY);
  expect(week.prieres).toMatchObject([{ name: 'dhor', time: '14:00', startMin: 840, endMin: 860 }]);
  expect(gridHours(week)).toEqual({ first: 10, last: 15 });
  // The window becomes 02:00 to 04:00 in Cairo; the floor of 4 would leave no height, so the end
  // is pushed to 5.
  expect(gridHours(weekIn('Africa/Cairo', [window(1, 1, 3)], null, JANUARY))).toEqual({ first: 4, last: 5 });
  expect(gridHours(weekIn('Africa/Cairo', [], null, JANUARY))).toEqual({ first: 4, last: 24 });
});
