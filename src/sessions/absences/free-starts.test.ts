/*
 * Pins down which lesson starts are offered to a student and under which days of their own time
 * zone they appear. Each case lays a few changes over one base week, runs the search and compares
 * the starts in order, as short texts of day and time. The base table reads them in UTC, the other
 * tests in the zone of the student, so an expected hour differs from the Paris hour of the
 * availability.
 */
import { expect, it } from 'vitest';
import { daysBetween, freeStarts, startsByDay } from './free-starts';

type Recherche = Parameters<typeof freeStarts>[0];

const plage = (dayOfWeek: number, startHour: number, endHour: number) => ({
  dayOfWeek,
  startHour,
  startMin: 0,
  endHour,
  endMin: 0,
});
const pris = (start: string, durationMin = 60) => ({ start: new Date(start), durationMin, kind: 'course' });

/** A Monday from 9 to 11, in the week of 16 March 2026. */
const SEMAINE: Recherche = {
  availability: [plage(1, 9, 11)],
  prayers: [],
  busy: [],
  start: new Date('2026-03-13T23:00Z'),
  end: new Date('2026-03-20T23:00Z'),
  durationMin: 60,
  maxDate: null,
  maintenant: new Date('2026-03-10T12:00Z'),
};

// Paris is an hour ahead of UTC in the base week, so a window from 9 to 11 gives 08:00, 08:30 and
// 09:00: a lesson from 10:00 ends just at 11:00. Touching a lesson is allowed: one from 07:00 for
// 60 minutes leaves 08:00 free, with 61 minutes it doesn't. On 29 March 2:00 and 3:00 in Paris are
// one instant, 01:00 UTC, and must come out once.
it.each<[string, Partial<Recherche>, string[]]>([
  ['every half hour, until the last that fits', {}, ['16 08:00', '16 08:30', '16 09:00']],
  [
    'around a prayer',
    { availability: [plage(1, 12, 15)], prayers: [{ time: '13:00', durationMin: 20 }] },
    ['16 11:00', '16 12:30', '16 13:00'],
  ],
  [
    'right before and after a lesson',
    { busy: [pris('2026-03-16T07:00Z'), pris('2026-03-16T09:30Z')] },
    ['16 08:00', '16 08:30'],
  ],
  ['not a minute into one', { busy: [pris('2026-03-16T07:00Z', 61), pris('2026-03-16T09:59Z')] }, ['16 08:30']],
  ['24 hours from now', { maintenant: new Date('2026-03-15T08:30Z') }, ['16 08:30', '16 09:00']],
  ['not a minute earlier', { maintenant: new Date('2026-03-15T08:31Z') }, ['16 09:00']],
  ['until the latest start', { maxDate: new Date('2026-03-16T08:30Z') }, ['16 08:00', '16 08:30']],
  ['none in a week that is over', { maintenant: new Date('2026-03-21T12:00Z') }, []],
  [
    'over midnight, past a prayer of the next day',
    { availability: [plage(1, 23, 2)], prayers: [{ time: '00:15', durationMin: 15 }] },
    ['16 22:00', '16 23:30', '17 00:00'],
  ],
  ['once, where two windows overlap', { availability: [plage(1, 9, 10), plage(1, 9, 10)] }, ['16 08:00']],
  [
    'on the Paris clock, also when it changes',
    { start: new Date('2026-03-27T23:00Z'), end: new Date('2026-04-03T22:00Z') },
    ['30 07:00', '30 07:30', '30 08:00'],
  ],
  [
    'once, where an hour is left out',
    { availability: [plage(0, 1, 5)], start: new Date('2026-03-27T23:00Z'), end: new Date('2026-04-03T22:00Z') },
    ['29 00:00', '29 00:30', '29 01:00', '29 01:30', '29 02:00'],
  ],
])('finds free starts: %s', (_cas, recherche, attendu) => {
  const starts = freeStarts({ ...SEMAINE, ...recherche });
  expect(starts.map((start) => start.toISOString().slice(8, 16).replace('T', ' '))).toEqual(attendu);
});

// The teacher is free on Friday and Saturday from 22 to 24 in Paris.
it.each([
  ['America/Montreal', '2026-03-14T04:00Z', ['14 17:00', '14 17:30', '14 18:00', '20 17:00', '20 17:30', '20 18:00']],
  ['Europe/Moscow', '2026-03-13T21:00Z', ['14 00:00', '14 00:30', '14 01:00', '15 00:00', '15 00:30', '15 01:00']],
  ['Africa/Cairo', '2026-03-13T22:00Z', ['14 00:00', '14 23:00', '14 23:30', '15 00:00', '20 23:00', '20 23:30']],
])('fills the Saturday-to-Friday week of %s', (zone, samedi, attendu) => {
  const start = new Date(samedi);
  const end = new Date(start.getTime() + 7 * 24 * 3_600_000);
  // An end hour of 0 is the midnight that closes the day, so each evening has starts at 22:00,
  // 22:30 and 23:00. The week of Cairo begins at 23:00 on a Paris Friday: it gets only the last
  // start of that evening, and only the first two of the Friday after.
  const starts = freeStarts({ ...SEMAINE, availability: [plage(5, 22, 0), plage(6, 22, 0)], start, end });
  const heure = new Intl.DateTimeFormat('fr-FR', {
    timeZone: zone,
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  });
  // The French format may put a comma or "à" between day and hour, depending on the locale data of
  // the runtime.
  expect(starts.map((debut) => heure.format(debut).replace(/ ?[,à] ?/, ' '))).toEqual(attendu);
  expect(daysBetween(start, end, zone)).toEqual([14, 15, 16, 17, 18, 19, 20].map((jour) => `2026-03-${jour}`));
});

it('shows a Paris week in as many days as the zone needs', () => {
  const semaine = { start: new Date('2026-03-15T23:00Z'), end: new Date('2026-03-22T23:00Z') };
  // Writes a day as its number with one star for each start on it: "16*" has one, "17" none.
  const jours = (zone: string, ...starts: string[]) =>
    startsByDay(starts, semaine, zone).map(
      ({ jour, starts: siens }) => Number(jour.slice(8)) + '*'.repeat(siens.length),
    );
  const [premiereNuit, derniereNuit] = ['2026-03-16T00:00:00.000Z', '2026-03-22T22:00:00.000Z'];
  const lundiADimanche = ['16', '17', '18', '19', '20', '21', '22'];
  expect(jours('Europe/Paris', derniereNuit, premiereNuit)).toEqual(['16*', '17', '18', '19', '20', '21', '22*']);
  // The week begins there at 19:00 on the 15th, after that day's noon, so only the start at 20:00
  // brings the 15th in.
  expect(jours('America/Montreal', premiereNuit)).toEqual(['15*', ...lundiADimanche]);
  expect(jours('Europe/Moscow', derniereNuit)).toEqual([...lundiADimanche, '23*']);
  // The week ends at 2:00 on the 23rd in Moscow; with no start in those two hours that day is left
  // out.
  expect(jours('Europe/Moscow')).toEqual(lundiADimanche);
});
