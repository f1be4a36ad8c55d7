/*
 * Tests the rules of a change of weekly times without any interface: what is still missing, which
 * times are asked for, what survives a move by somebody else and what counts as taken. Cases start
 * from fixed Paris slots, shape a Choix with choixInitial and the functions that alter it, and
 * pass it to planningDemande, whose result feeds manque and semaineLibre. Picks are written on the
 * Moscow clock, so these cases go through the zone conversion too.
 */
import { expect, it } from 'vitest';
import { hhmm } from '../../core/time/paris';
import { type GridSlotSelection, basculer } from './chosen-times';
import {
  type Choix,
  type Depart,
  avecAction,
  avecLongueur,
  avecNombre,
  choixInitial,
  choixReporte,
  compter,
  manque,
  planningDemande,
  semaineLibre,
} from './slot-change-draft';
import type { WeeklySlot } from './weekly-slots';

const LUNDI: WeeklySlot = { dow: 1, hour: 18, minute: 0, durationMin: 60 };
const JEUDI: WeeklySlot = { dow: 4, hour: 18, minute: 0, durationMin: 60 };
/**
 * Ends at 00:30 on Sunday, which the case of an overlap over midnight needs.
 */
const SAMEDI: WeeklySlot = { dow: 6, hour: 23, minute: 30, durationMin: 60 };
const ZONE = 'Europe/Moscow';
/**
 * On this Friday Moscow is two hours ahead of Paris, from Sunday on only one. Monday 19:00 in
 * Moscow must therefore come out as 18:00 in Paris, by the offset of the coming Monday.
 */
const VENDREDI = new Date('2026-03-27T12:00Z'); // Paris changes its clocks on Sunday

const depart = (kind: Depart['kind'], ...current: WeeklySlot[]): Depart => ({ kind, current, lengthNow: 60 });
/** A time as Moscow reads it. */
const choisi = (dayOfWeek: number, heure: number, durationMinutes = 60): GridSlotSelection => ({
  dayOfWeek,
  startTime: hhmm(heure, 0),
  endTime: hhmm(heure + 1, 0),
  durationMinutes,
});
/**
 * Has to be the outermost call, since avecNombre, avecAction and avecLongueur empty the picks.
 */
const avecPicks = (choix: Choix, ...picks: GridSlotSelection[]): Choix => ({ ...choix, picks });

const un = depart('slot_change', LUNDI);
const deux = depart('slot_change', LUNDI, JEUDI);
const rythme = depart('frequency_change', LUNDI, JEUDI);
const trois = depart('frequency_change', LUNDI, JEUDI, SAMEDI);

// The number is the expected toPick, the last column the expected result of manque. Going from
// three to one needs two slots dropped, so a single 'drop' gives 'markRemovals'. Thursday 18:00 in
// Moscow is 17:00 in Paris and ends just as JEUDI begins, which is no overlap.
it.each<[string, Depart, Choix, number, string | null]>([
  ['the only slot is the one to change', un, choixInitial(un), 1, 'pickSlots'],
  ['the same time again', un, avecPicks(choixInitial(un), choisi(1, 19)), 1, 'sameSlot'],
  ['another one', un, avecPicks(choixInitial(un), choisi(1, 18)), 1, null],
  ['none of two slots marked', deux, choixInitial(deux), 0, 'tickSlot'],
  ['nothing changed', rythme, choixInitial(rythme), 0, 'nothingChanges'],
  ['another length for all', rythme, avecLongueur(choixInitial(rythme), 30), 0, null],
  ['one more', rythme, avecPicks(avecNombre(choixInitial(rythme), 3), choisi(6, 10)), 1, null],
  ['one more, one changed', rythme, avecAction(avecNombre(choixInitial(rythme), 3), 0, 'change'), 2, 'pickSlots'],
  [
    'one less, two not yet removed',
    trois,
    avecAction(avecNombre(choixInitial(trois), 1), 0, 'drop'),
    0,
    'markRemovals',
  ],
  ['one right before another', rythme, avecPicks(avecNombre(choixInitial(rythme), 3), choisi(4, 18)), 1, null],
  ['one over the night before', trois, avecPicks(avecNombre(choixInitial(trois), 4), choisi(0, 1)), 1, 'overlap'],
  ['no slot yet', depart('slot_change'), choixInitial(depart('slot_change')), 1, 'pickSlots'],
])('what is missing: %s', (_cas, de, choix, toPick, attendu) => {
  expect(compter(de, choix).toPick).toBe(toPick);
  expect(manque(de, choix, planningDemande(de, choix, ZONE, VENDREDI))).toBe(attendu);
});

it('asks for the times in Paris, each with the new length', () => {
  // Monday 00:00 in Moscow is Sunday 23:00 in Paris, so the day changes along with the hour. JEUDI
  // stays but takes the new 30 minutes too.
  const choix = avecPicks(avecAction(avecLongueur(choixInitial(deux), 30), 0, 'change'), choisi(1, 0, 30));
  expect(planningDemande(deux, choix, ZONE, VENDREDI)).toEqual([
    { ...JEUDI, durationMin: 30, nouveau: false },
    { dow: 0, hour: 23, minute: 0, durationMin: 30, nouveau: true },
  ]);
});

it('leaves each lesson its length, unless another is chosen', () => {
  const court = depart('slot_change', { ...LUNDI, durationMin: 30 }, JEUDI);
  const choix = avecPicks(avecAction(choixInitial(court), 0, 'change'), choisi(2, 10));
  const durees = (de: Choix) =>
    planningDemande(court, de, ZONE, VENDREDI).map(({ dow, durationMin }) => [dow, durationMin]);
  // The pick inherits the 30 minutes of the Monday slot that it replaces, although both the pick
  // itself and lengthNow say 60.
  expect(durees(choix)).toEqual([[2, 30], [4, 60]]); // prettier-ignore
  expect(durees({ ...choix, length: 45 })).toEqual([[2, 45], [4, 45]]); // prettier-ignore
});

it('keeps what was chosen when another phone has moved one of the times', () => {
  const choix = avecPicks(avecAction(choixInitial(deux), 0, 'change'), choisi(6, 10));
  const apres = depart('slot_change', LUNDI, { ...JEUDI, dow: 6, hour: 14 });
  // Monday is found again and keeps its 'change'; the moved slot matches no former one and starts
  // as 'keep'.
  expect(choixReporte(choix, deux, apres)).toEqual(choix);
  // Here the slot marked 'change' is the one that moved, so its mark is lost while the pick stays.
  expect(choixReporte(choix, deux, depart('slot_change', { ...LUNDI, hour: 9 }, JEUDI))).toEqual({
    ...choix,
    actions: ['keep', 'keep'],
  });
});

it('gives a chosen time back at the second tap, takes no more than are wanted, and moves the only one', () => {
  const [a, b] = [choisi(1, 10), choisi(2, 10)];
  expect(basculer([a], b, 2)).toEqual([a, b]);
  expect(basculer([a], b, 1)).toEqual([b]);
  expect(basculer([a, b], choisi(3, 10), 2)).toEqual([a, b]);
  // The copy shows that a chosen time is recognised by its values, not by being the same object.
  expect(basculer([a, b], { ...a }, 2)).toEqual([b]);
});

// The last column tells whether the time stays taken. 16:00Z on 30 March is Monday 18:00 in Paris,
// one of the session's own lessons. On 6 April it has none, so at that hour only a 'weekly_slot'
// is its own.
it.each<[string, string, string, boolean]>([
  ['an own lesson', 'course', '2026-03-30T16:00Z', false],
  ['an own lesson that stands elsewhere once', 'makeup', '2026-04-08T08:00Z', false],
  ['the own time of a week without a lesson', 'weekly_slot', '2026-04-06T16:00Z', false],
  ['somebody else’s lesson at the own hour, in such a week', 'course', '2026-04-06T16:00Z', true],
  ['… or one that is only asked for', 'pending_request', '2026-04-06T16:00Z', true],
  ['somebody else’s weekly time', 'weekly_slot', '2026-03-31T16:00Z', true],
])('%s: taken from who gives Monday up', (_cas, kind, date, pris) => {
  const start = new Date(date);
  // dayOfWeek and startTime can stay the same in all rows, as estPropre reads only start and kind.
  const temps = { start, kind, durationMin: 60, dayOfWeek: 1, startTime: '18:00' };
  const planning = { availability: [], prayers: [], booked: [temps] };
  // Written with +00:00 where the rows use Z: lessons must match as instants, not as text.
  const siens = { creneaux: [LUNDI, JEUDI], cours: ['2026-03-30T16:00:00+00:00', '2026-04-08T08:00:00+00:00'] };
  const demande = planningDemande(deux, avecAction(choixInitial(deux), 0, 'change'), ZONE, VENDREDI);
  const jeudi = { dayOfWeek: 4, startTime: '18:00', durationMin: 60 }; // it is kept
  // Thursday comes last because the kept times are added from demande after the session's own
  // times have been filtered out.
  expect(semaineLibre(planning, siens, demande).booked).toEqual([...(pris ? [temps] : []), jeudi]);
});
