import { creneauVersParis } from '../../core/time/weekly-times';
import { type WeeklySlot, timeToMinutes } from './weekly-slots';

/** A lesson time chosen in the free week of a teacher, on the clock that the week is shown in. */
export interface GridSlotSelection {
  dayOfWeek: number;
  /** "HH:MM"; the end may lie after midnight: "24:30". */
  startTime: string;
  endTime: string;
  durationMinutes: number;
}

export const memeChoix = (a: GridSlotSelection, b: GridSlotSelection) =>
  a.dayOfWeek === b.dayOfWeek && a.startTime === b.startTime;

/** A second tap gives a time back. Where one is wanted, the next tap moves the choice; else no more can be chosen. */
export function basculer(choisis: readonly GridSlotSelection[], choix: GridSlotSelection, maximum: number) {
  const autres = choisis.filter((autre) => !memeChoix(autre, choix));
  if (autres.length < choisis.length) return autres;
  if (maximum === 1) return [choix];
  return choisis.length < maximum ? [...choisis, choix] : [...choisis];
}

export function choixEnCreneau({ dayOfWeek, startTime, durationMinutes }: GridSlotSelection): WeeklySlot {
  const debut = timeToMinutes(startTime);
  return { dow: dayOfWeek, hour: Math.floor(debut / 60), minute: debut % 60, durationMin: durationMinutes };
}

/** The same on the Paris clock, on which lesson times are kept. */
export function choixVersParis(choix: GridSlotSelection, zone: string, maintenant: Date): WeeklySlot {
  return creneauVersParis(choixEnCreneau(choix), zone, maintenant);
}
