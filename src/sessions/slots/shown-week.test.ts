/*
 * Checks which lesson times semaineAffichee offers, in what order and which of them are closed,
 * and which hours heuresDeLaSemaine spans. A table row gives only the fields that matter to it;
 * lire fills in the others and writes one short string for each shown day.
 */
import { expect, it } from 'vitest';
import type { GridSlotSelection } from './chosen-times';
import type { AvailabilityWindow } from './free-slots';
import { type SemaineAChoisir, heuresDeLaSemaine, semaineAffichee } from './shown-week';

/**
 * An endHour below startHour runs over midnight: plage(6, 23, 2) lasts from Saturday 23:00 to
 * Sunday 02:00.
 */
const plage = (dayOfWeek: number, startHour: number, endHour: number): AvailabilityWindow => ({
  dayOfWeek,
  startHour,
  startMin: 0,
  endHour,
  endMin: 0,
});
const choisi = (dayOfWeek: number, startTime: string): GridSlotSelection => ({
  dayOfWeek,
  startTime,
  endTime: '',
  durationMinutes: 60,
});

/** Chosen times in brackets, those that are off in round ones. */
const lire = (semaine: Partial<SemaineAChoisir>) =>
  semaineAffichee({ availability: [], booked: [], selected: [], maxSelections: 2, ...semaine }).map(
    ({ dow, horaires }) =>
      `${dow}: ${horaires.map(({ choix, choisi: pris, ferme }) => (pris ? `[${choix.startTime}]` : ferme ? `(${choix.startTime})` : choix.startTime)).join(' ')}`,
  );

// With 10:00 chosen until 11:00, 09:30 and 10:30 overlap it and close, while 09:00 ends just as it
// begins and stays open. In the last row the booked 09:00 is no longer among the free times and
// comes back from selected.
it.each<[string, Partial<SemaineAChoisir>, string[]]>([
  [
    'no day without availability, Monday first',
    { availability: [plage(0, 9, 10), plage(3, 9, 10)] },
    ['3: 09:00', '0: 09:00'],
  ],
  [
    'times over a chosen one are off',
    { availability: [plage(1, 9, 12), plage(2, 9, 10)], selected: [choisi(1, '10:00')] },
    ['1: 09:00 (09:30) [10:00] (10:30) 11:00', '2: 09:00'],
  ],
  ['over midnight too', { availability: [plage(6, 23, 2)], selected: [choisi(6, '23:30')] }, ['6: (23:00) [23:30]']],
  [
    'all are chosen',
    { availability: [plage(1, 9, 11)], selected: [choisi(1, '09:00'), choisi(2, '09:00')] },
    ['1: [09:00] (09:30) (10:00)'],
  ],
  [
    'the only one wanted can be moved',
    { availability: [plage(1, 9, 11)], selected: [choisi(1, '09:00')], maxSelections: 1 },
    ['1: [09:00] 09:30 10:00'],
  ],
  [
    'a chosen time that was taken since can be given back',
    {
      availability: [plage(1, 9, 11)],
      booked: [{ dayOfWeek: 1, startTime: '09:00', durationMin: 60 }],
      selected: [choisi(1, '09:00')],
    },
    ['1: [09:00] 10:00'],
  ],
])('%s', (_cas, semaine, attendu) => {
  expect(lire(semaine)).toEqual(attendu);
});

it('begins with the first hour of anybody and ends with the last', () => {
  expect(heuresDeLaSemaine([plage(1, 9, 12), plage(2, 14, 21)])).toEqual({ premiere: 9, derniere: 21 });
  // Split at midnight, the window gives 22 to 24 and 0 to 2, so the span is the whole day.
  expect(heuresDeLaSemaine([plage(1, 22, 2)])).toEqual({ premiere: 0, derniere: 24 });
});
