/*
 * Checks the helpers for weekly lesson times, from reading stored slots to refusing those that
 * clash. Most are tables of cases around the edges: midnight, the turn of the week, missing or odd
 * values, and the five-minute pause. Slots are written as short texts that `creneau` turns into
 * objects.
 */
import { expect, it } from 'vitest';
import {
  type WeeklySlot,
  creneauxSeChevauchent,
  decouperAMinuit,
  formatSlotLabel,
  humanDuration,
  memesCreneaux,
  normalizeWeeklySlots,
  refusDesCreneaux,
  timeToMinutes,
  tooClose,
} from './weekly-slots';

/** "1 18:30" is Monday at half past six. */
function creneau(texte: string, durationMin = 60): WeeklySlot {
  // Minutes need no leading zero: "3 9:0" gives 3, 9 and 0.
  const [dow, hour, minute] = texte.split(/[ :]/).map(Number) as [number, number, number];
  return { dow, hour, minute, durationMin };
}

// Days outside 0 to 6 are dropped, a null key gives way to the next spelling, and a length of 0
// becomes 60.
it.each([
  [null, []],
  [[null, { dow: 7 }, { dow: -1 }, {}], []],
  [[{ day_of_week: '3', start_hour: '9' }], [creneau('3 9:0')]],
  [[{ dow: null, dayOfWeek: 2, startHour: 8, startMin: 15, durationMin: 45 }], [creneau('2 8:15', 45)]],
  [[{ dow: 0, hour: 10, minute: 0, duration_min: 0 }], [creneau('0 10:0')]],
])('reads the slots %j', (raw, attendu) => {
  expect(normalizeWeeklySlots(raw)).toEqual(attendu);
});

// The extra `duration_min` repeats the length that `a` has already, so only the order differs.
it('compares lists whatever their order, each slot as often as it comes', () => {
  const [a, b] = [creneau('1 18:0'), creneau('4 9:30')];
  expect(memesCreneaux([a, b], [b, { ...a, duration_min: 60 }])).toBe(true);
  expect(memesCreneaux([a], [{ ...a, durationMin: 45 }])).toBe(false);
  expect(memesCreneaux([a], [a, a])).toBe(false);
});

// Rounding comes before the split into hours: 59.6 becomes 60 and reads "1 h", not "60 min".
it.each([
  [45, '45 min'],
  [60, '1 h'],
  [125, '2 h 05'],
  [59.6, '1 h'],
  [-5, '0 min'],
  [Number.NaN, '0 min'],
])('writes %f minutes', (minutes, attendu) => {
  expect(humanDuration(minutes)).toBe(attendu);
});

// Monday 22:30 in Paris is 00:30 on Tuesday in Moscow, but 23:30 on Monday once Paris is on summer
// time. The fixed date in March keeps that change within the coming weeks.
it.each([
  [creneau('1 18:30'), undefined, undefined, 'Lundi 18:30 → 19:30 · 1 h'],
  [creneau('1 23:30'), 90, 'Europe/Paris', 'Lundi 23:30 → 01:00 · 1 h 30'],
  [creneau('1 22:30', 0), undefined, 'Europe/Moscow', 'Mardi 00:30 → 01:30 · 1 h (lundi 23:30 dès le 30 mars)'],
])('names %o', (slot, duree, zone, attendu) => {
  // The label holds non-breaking spaces, the expected texts plain ones.
  expect(formatSlotLabel(slot, 'fr', duree, zone, new Date('2026-03-20T12:00Z')).replaceAll('\u00a0', ' ')).toBe(
    attendu,
  );
});

// An end before the start belongs to the next day: 20:00 to 0:00 ends at 1440 and stays whole,
// while 23:00 to 1:00 ends at 1500 and is cut into 1380–1440 and 0–60.
it.each([
  ['an empty window', [1, 9, 0, 9, 0], []],
  ['a day', [1, 9, 0, 12, 30], [{ jour: 1, debut: 540, fin: 750 }]],
  ['up to midnight', [1, 20, 0, 0, 0], [{ jour: 1, debut: 1200, fin: 1440 }]],
  [
    'over midnight, into Sunday',
    [6, 23, 0, 1, 0],
    [
      { jour: 6, debut: 1380, fin: 1440 },
      { jour: 0, debut: 0, fin: 60 },
    ],
  ],
] as const)('splits %s', (_cas, [jour, h1, m1, h2, m2], attendu) => {
  expect(decouperAMinuit(jour, h1, m1, h2, m2)).toEqual(attendu);
});

// Touching is allowed, and so is a gap of exactly five minutes; three minutes is not.
it.each([
  ['11:00', false],
  ['11:03', true],
  ['11:05', false],
  ['10:30', true],
])('a lesson from ten to eleven and one at %s are too close: %s', (debut, attendu) => {
  const start = timeToMinutes(debut);
  const [a, b] = [
    { start: 600, end: 660 },
    { start, end: start + 60 },
  ];
  expect([tooClose(a, b), tooClose(b, a)]).toEqual([attendu, attendu]);
});

// Saturday 23:30 and Sunday 0:15 meet only when one is moved by a week, forward or back depending
// on the order, so both orders are tried.
it.each([
  ['1 23:30', '2 0:15', true],
  ['6 23:30', '0 0:15', true],
  ['6 23:0', '0 0:0', false],
  ['1 10:0', '2 10:0', false],
])('lessons at %s and %s overlap: %s', (a, b, attendu) => {
  expect(creneauxSeChevauchent(creneau(a), creneau(b))).toBe(attendu);
  expect(creneauxSeChevauchent(creneau(b), creneau(a))).toBe(attendu);
});

// With 8:00 and 9:30 asked for, the first fits and the message names the second. An end after
// midnight is written 24:15.
it.each([
  ['beside a lesson', ['1 9:0'], null],
  [
    'over one',
    ['1 8:0', '1 9:30'],
    'Le créneau 09:30–10:30 chevauche un autre cours (10:00–11:00, heure de Paris). Choisis',
  ],
  ['three minutes after one', ['1 11:03'], 'Le créneau 11:03–12:03 laisse moins de 5 minutes avec le cours de 10:00–'],
  ['into the next day', ['2 23:15'], 'Le créneau 23:15–24:15 chevauche un autre cours (00:00–01:00, heure de Paris)'],
])('refuses no lesson but one that clashes: %s', (_cas, demandes, attendu) => {
  const refus = refusDesCreneaux(
    demandes.map((texte) => creneau(texte)),
    [creneau('1 10:0'), creneau('3 0:0')],
  );
  // Only the beginning of the message is compared. Where null is expected nothing is cut off, so
  // any refusal fails the test.
  expect(refus?.slice(0, attendu?.length) ?? null).toBe(attendu);
});
