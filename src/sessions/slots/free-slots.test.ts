/*
 * Checks the free times, lanes and bands of computeWeekGrid, and overlapsPrayer on its own. Small
 * helpers turn texts such as "10:00-11:00" into windows and taken times, on Monday unless told
 * otherwise. The results are turned back into text, so that a whole day can be compared at a
 * glance.
 */
import { expect, it } from 'vitest';
import { type AvailabilityWindow, type BusySlot, type PrayerSlot, computeWeekGrid, overlapsPrayer } from './free-slots';
import { heureDe, timeToMinutes } from './weekly-slots';

/** "09:00-13:30" on Monday, or on another day. */
function plage(texte: string, dayOfWeek = 1): AvailabilityWindow {
  // Splitting at both signs turns "09:00-13:30" into 9, 0, 13 and 30.
  const [startHour, startMin, endHour, endMin] = texte.split(/[-:]/).map(Number) as [number, number, number, number];
  return { dayOfWeek, startHour, startMin, endHour, endMin };
}
/**
 * An end after midnight must be written above 24: "23:30-24:30" gives 60 minutes, while "00:30"
 * would give a negative length.
 */
function pris(texte: string, dayOfWeek = 1, kind?: string): BusySlot {
  const [startTime, fin] = texte.split('-') as [string, string];
  return { dayOfWeek, startTime, durationMin: timeToMinutes(fin) - timeToMinutes(startTime), kind };
}

interface Cas {
  libre: AvailabilityWindow[];
  pris?: BusySlot[];
  prieres?: PrayerSlot[];
  duree?: number;
  /**
   * The weekday whose grid is compared; Monday if left out.
   */
  jour?: number;
}
function semaine({ libre, pris: busy = [], prieres: prayers = [], duree = 60 }: Cas) {
  // The brick is as long as the lesson, so the five minutes are kept only where no lesson of that
  // length is lost.
  const smartBuffer = { bufferMin: 5, brickMin: duree };
  return computeWeekGrid({ availability: libre, busy, prayers, slotDuration: duree, smartBuffer });
}
/**
 * After this lesson, a window until 13:30 leaves 150 minutes: two lessons fit with or without the
 * five minutes, so the first begins at 11:05. Until 13:00 there are 120; 115 would hold only one,
 * so it begins at 11:00.
 */
const cours10h = pris('10:00-11:00');

// Brackets mark a piece too short for a lesson. Hours above 24 belong to the next day: "(25:30)"
// is the half hour left from 01:30 to 02:00.
it.each<[string, Cas, string]>([
  ['nobody available', { libre: [] }, ''],
  ['an empty window', { libre: [plage('09:00-09:00')] }, ''],
  [
    'five minutes beside a lesson, where they cost no lesson',
    { libre: [plage('09:00-13:30')], pris: [cours10h], prieres: [{ time: '13:30', durationMin: 30 }] },
    '09:00 11:05 11:35 12:05 12:30',
  ],
  ['right beside a lesson else', { libre: [plage('09:00-13:00')], pris: [cours10h] }, '09:00 11:00 11:30 12:00'],
  [
    'a shorter lesson keeps its distance',
    { libre: [plage('14:00-15:30')], pris: [pris('14:50-15:30')], duree: 45 },
    '14:00',
  ],
  ['too short for a lesson', { libre: [plage('09:00-09:50')] }, '(09:00)'],
  [
    'a make-up lesson takes no time',
    { libre: [plage('09:00-10:00')], pris: [pris('09:00-10:00', 1, 'makeup')] },
    '09:00',
  ],
  ['windows that touch share no lesson', { libre: [plage('09:00-10:00'), plage('10:00-11:00')] }, '09:00 10:00'],
  ['before midnight', { libre: [plage('22:00-02:00')] }, '22:00 22:30 23:00 23:30'],
  ['after midnight', { libre: [plage('22:00-02:00')], jour: 2 }, '00:00 00:30 01:00'],
  [
    'a lesson of the next day',
    { libre: [plage('22:00-02:00')], pris: [pris('00:30-01:30', 2)] },
    '22:00 22:30 23:00 23:30 (25:30)',
  ],
  [
    'a lesson that began the evening before',
    { libre: [plage('00:00-02:00', 0)], pris: [pris('23:30-24:30', 6)], jour: 0 },
    '00:35 01:00',
  ],
  [
    'a prayer after midnight',
    { libre: [plage('22:00-01:00')], prieres: [{ time: '00:10', durationMin: 20 }] },
    '22:00 22:30 23:00 (24:30)',
  ],
])('free times: %s', (_cas, cas, attendu) => {
  const { chunks } = semaine(cas)[cas.jour ?? 1]!;
  expect(chunks.map(({ start, ok }) => (ok ? heureDe(start) : `(${heureDe(start)})`)).join(' ')).toBe(attendu);
});

// At 10:30 the second lane has just become free and is used again; at 10:45 three lessons are
// still running, hence a fourth lane. The one at 14:00 overlaps nothing and starts a new group.
it('lays lessons that overlap side by side', () => {
  const { chunks } = semaine({ libre: [plage('09:00-12:00'), plage('10:15-12:00'), plage('14:00-15:00')] })[1]!;
  expect(chunks.map(({ start, lane, lanes }) => `${heureDe(start)} ${lane + 1}/${lanes}`)).toEqual([
    '09:00 1/4',
    '09:30 2/4',
    '10:00 1/4',
    '10:15 3/4',
    '10:30 2/4',
    '10:45 4/4',
    '11:00 1/4',
    '14:00 1/1',
  ]);
});

it('draws what is taken only where the teacher is available, and lessons that touch as two', () => {
  const libre = [plage('09:00-10:30'), plage('12:00-13:00')];
  // The second and third overlap and merge into 09:30-12:30, which the gap between the windows
  // then cuts in two. The first only touches them and stays apart. The make-up lesson appears only
  // in `infoBands`.
  const busy = [pris('08:30-09:30'), pris('09:30-10:00'), pris('09:45-12:30'), pris('09:00-09:30', 1, 'makeup')];
  const { busyBands, infoBands } = semaine({ libre, pris: busy })[1]!;
  expect(busyBands.map(({ start, end }) => `${heureDe(start)}-${heureDe(end)}`)).toEqual([
    '09:00-09:30',
    '09:30-10:30',
    '12:00-12:30',
  ]);
  expect(infoBands).toHaveLength(1);
});

it.each([
  ['12:30', true],
  ['13:20', false],
  ['23:30', true],
])('a lesson at %s falls on a prayer: %s', (debut, attendu) => {
  const start = timeToMinutes(debut);
  // A length of 0 counts as 30 minutes, and the prayer at 00:05 also counts as 24:05, which the
  // lesson from 23:30 to 24:30 meets. The unreadable time is ignored.
  const prieres = [
    { time: '13:00', durationMin: 20 },
    { time: '00:05', durationMin: 0 },
    { time: 'plus tard', durationMin: 20 },
  ];
  expect(overlapsPrayer(start, start + 60, prieres)).toBe(attendu);
});
