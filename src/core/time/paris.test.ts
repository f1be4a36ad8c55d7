/*
 * Checks the conversions between instants and wall clocks, and the moves of weekly times between
 * Paris and other zones. Instants are written in UTC, so the expected values don't depend on the
 * machine. The cases gather where a fixed offset would fail: clock changes, midnight, and the
 * edges of week, month and year. Weekly times are also converted back, and a whole grid is moved
 * by a single difference.
 */
import { describe, expect, it } from 'vitest';
import {
  addDaysParis,
  creneauLocalVersParis,
  creneauParisVersLocal,
  dateDuJourSemaine,
  decalerGrilleHebdo,
  decalerHoraireHebdo,
  ecartAvecParis,
  heureMuraleVersInstant,
  makeParisDate,
  parisDateParts,
  parisDayOfWeek,
} from './paris';

describe('the Paris wall clock around both clock changes', () => {
  it.each([
    ['the last half hour of the day before', [2025, 3, 30, 0, 30], '2025-03-29T23:30Z', '00:30'],
    ['the last hour of winter time', [2025, 3, 30, 1, 30], '2025-03-30T00:30Z', '01:30'],
    ['an hour that does not exist comes an hour later', [2025, 3, 30, 2, 30], '2025-03-30T01:30Z', '03:30'],
    ['the first hour of summer time', [2025, 3, 30, 3, 0], '2025-03-30T01:00Z', '03:00'],
    ['the hour before the one that comes twice', [2025, 10, 26, 1, 30], '2025-10-25T23:30Z', '01:30'],
    ['an hour that comes twice is the second one', [2025, 10, 26, 2, 30], '2025-10-26T01:30Z', '02:30'],
    ['the hour after it', [2025, 10, 26, 3, 0], '2025-10-26T02:00Z', '03:00'],
    ['midnight is hour 0', [2025, 7, 1, 0, 0], '2025-06-30T22:00Z', '00:00'],
    ['days beyond the month roll over', [2025, 1, 32, 10, 0], '2025-02-01T09:00Z', '10:00'],
    ['days before it too', [2025, 3, 0, 10, 0], '2025-02-28T09:00Z', '10:00'],
  ] as const)('%s', (_cas, [annee, mois, jour, heure, minute], attendu, lu) => {
    // For 02:30 on 30 March, the offsets of the day before and the day after give 01:30Z and
    // 00:30Z. Neither reads 02:30 in Paris, so the later one is taken, which reads 03:30.
    const instant = makeParisDate(annee, mois, jour, heure, minute);
    expect(instant).toEqual(new Date(attendu));
    const parties = parisDateParts(instant);
    expect([parties.hour, parties.minute]).toEqual(lu.split(':').map(Number));
  });

  it.each([
    ['Europe/Paris', 2],
    ['Australia/Lord_Howe', 1], // its clock changes by half an hour
  ])('finds every half hour of the weeks around the changes again: %s', (zone, deuxFois) => {
    let manques = 0;
    for (const mois of ['2025-03-25', '2025-10-01']) {
      // Thirty days of half hours from each start, enough to hold a clock change of both zones in
      // spring and in autumn.
      for (let i = 0; i < 30 * 48; i += 1) {
        const instant = new Date(Date.parse(mois) + i * 30 * 60_000);
        const lu = instant.toLocaleString('sv-SE', { timeZone: zone }); // "2025-03-25 01:00:00", by the platform itself
        const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = lu.split(/\D/).map(Number);
        // The way back from the reading must give the same instant. It can't for the first run of
        // a repeated time, since the second is chosen.
        const trouve = heureMuraleVersInstant(zone, { year, month, day }, hour, minute);
        if (trouve.getTime() !== instant.getTime()) manques += 1;
      }
    }
    expect(manques).toBe(deuxFois); // only the first run of the time that comes twice
  });

  // A calendar day isn't always 24 hours: into summer time it is 23 here, and "just after
  // midnight" it is 25.
  it.each([
    ['into summer time', '2025-03-29T09:00Z', 1, '2025-03-30T08:00Z'],
    ['back into winter time', '2025-03-30T08:00Z', -1, '2025-03-29T09:00Z'],
    ['just after midnight', '2025-10-25T22:30Z', 1, '2025-10-26T23:30Z'],
    ['over the end of the year', '2025-12-31T22:30Z', 1, '2026-01-01T22:30Z'],
  ])('adds calendar days: %s', (_cas, de, jours, attendu) => {
    expect(addDaysParis(new Date(de), jours)).toEqual(new Date(attendu));
  });

  it('reads the Paris weekday, and 0 from no date', () => {
    // Half past midnight in Paris, so already Sunday, while it is still Saturday in UTC.
    expect(parisDayOfWeek(new Date('2025-12-13T23:30Z'))).toBe(0);
    expect(parisDayOfWeek(new Date('2025-12-13T22:30Z'))).toBe(6);
    expect(parisDayOfWeek(new Date(Number.NaN))).toBe(0);
  });
});

describe('weekly times in another zone', () => {
  // On 17 March New York has changed its clock and Paris hasn't, so they are five hours apart; on
  // 31 March it is six again. An empty or unknown zone counts as Paris.
  it.each([
    ['New York already on summer time', 1, 18, 0, 'America/New_York', '2025-03-17', { dow: 1, hour: 13, minute: 0 }],
    ['both on summer time', 1, 18, 0, 'America/New_York', '2025-03-31', { dow: 1, hour: 12, minute: 0 }],
    ['the evening before', 1, 2, 30, 'America/New_York', '2025-01-06', { dow: 0, hour: 20, minute: 30 }],
    ['Paris', 1, 18, 0, 'Europe/Paris', '2025-01-06', { dow: 1, hour: 18, minute: 0 }],
    ['no zone', 1, 18, 0, '', '2025-01-06', { dow: 1, hour: 18, minute: 0 }],
    ['a zone that no clock knows', 1, 18, 0, 'Maroc', '2025-01-06', { dow: 1, hour: 18, minute: 0 }],
  ])('%s', (_cas, dow, hour, minute, zone, ref, attendu) => {
    // Noon on the device, because the week is worked out with the device's calendar; near midnight
    // a UTC time could fall on another day.
    const reference = new Date(`${ref}T12:00`);
    expect(creneauParisVersLocal(dow, hour, minute, zone, reference)).toEqual(attendu);
    // The way back needs a date of the same week. Without one, the next such weekday from now
    // would be used, perhaps with other offsets.
    const retour = dateDuJourSemaine(dow, reference);
    expect(creneauLocalVersParis(attendu.dow, attendu.hour, attendu.minute, zone, retour)).toEqual({
      dow,
      hour,
      minute,
    });
  });

  it('stays in the Sunday-to-Saturday week of the reference date', () => {
    // 13 December is a Saturday, so its Sunday is the 7th, six days before, and not the 14th.
    expect(dateDuJourSemaine(0, new Date('2025-12-13T08:00'))).toEqual(new Date('2025-12-07T12:00'));
    expect(dateDuJourSemaine(6, new Date('2025-12-07T23:59'))).toEqual(new Date('2025-12-13T12:00'));
  });

  // In the first row 30 - 60 is -30, which lies one day back: Sunday becomes Saturday, and the
  // minute is 1440 - 30 = 1410.
  it.each([
    [0, 30, -60, { dow: 6, minuteOfDay: 1410, dayDelta: -1 }],
    [6, 1400, 60, { dow: 0, minuteOfDay: 20, dayDelta: 1 }],
    [3, 600, 0, { dow: 3, minuteOfDay: 600, dayDelta: 0 }],
  ])('moves day %i, minute %i by %i', (dow, minute, delta, attendu) => {
    expect(decalerHoraireHebdo(dow, minute, delta)).toEqual(attendu);
  });

  // In January New York is six hours behind Paris and Dubai three ahead; the hours expected below
  // rest on that.
  const JANVIER = new Date('2025-01-15T12:00Z');
  const plage = (dayOfWeek: number, debut: number, fin: number) => ({
    id: 'gardé',
    dayOfWeek,
    startHour: debut,
    startMin: 0,
    endHour: fin,
    endMin: 0,
  });

  // An end before the start counts as the next day: 22 to 1 is read as 22 to 25 and moved to 16 to
  // 19. An end past 24 wraps, so 25 becomes 1, except for the whole day: 27 would become 3, the
  // same as its start, and the window would look empty.
  it.each([
    ['to the day before', 'America/New_York', plage(1, 2, 4), plage(0, 20, 22)],
    ['out of the night', 'America/New_York', plage(5, 22, 1), plage(5, 16, 19)],
    ['up to midnight', 'Asia/Dubai', plage(1, 19, 21), plage(1, 22, 24)],
    ['past midnight', 'Asia/Dubai', plage(1, 20, 22), plage(1, 23, 1)],
    ['that lasts the whole day', 'Asia/Dubai', plage(1, 0, 24), plage(1, 3, 27)],
  ])('moves a window %s', (_cas, zone, avant, apres) => {
    const grille = { availability: [avant], booked: [], prayers: [], highlight: [] };
    expect(decalerGrilleHebdo(zone, grille, JANVIER).availability).toEqual([apres]);
  });

  it('moves the other lists of the week, and leaves a Paris week alone', () => {
    // Six hours earlier, Sunday 05:15 falls on Saturday. A prayer has no weekday, so only its time
    // wraps; the id shows that other fields are kept.
    const grille = {
      availability: [],
      booked: [{ dayOfWeek: 0, startTime: '05:15', id: 'c1' }],
      prayers: [{ time: '05:30' }],
      highlight: [{ dow: 3, hour: 6, minute: 0 }],
    };
    expect(decalerGrilleHebdo('America/New_York', grille, JANVIER)).toEqual({
      availability: [],
      booked: [{ dayOfWeek: 6, startTime: '23:15', id: 'c1' }],
      prayers: [{ time: '23:30' }],
      highlight: [{ dow: 3, hour: 0, minute: 0 }],
    });
    // Berlin has another name but no difference to Paris, so the very same object comes back, not
    // a copy.
    expect(decalerGrilleHebdo('Europe/Berlin', grille, JANVIER)).toBe(grille);
    expect(ecartAvecParis('', JANVIER)).toBe(0);
  });
});
