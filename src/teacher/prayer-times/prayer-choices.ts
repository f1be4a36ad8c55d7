import { decalerHeure } from '../../core/time/paris';
import { heureVersFuseau } from '../../core/time/weekly-times';

const STEP_MINUTES = 15;

export interface PrayerChoice {
  /** On the Paris clock, as it is sent. */
  time: string;
  /** On the teacher's. */
  shown: string;
}

/** What a teacher may ask for instead of a prayer's time: a quarter of an hour earlier or later. */
export function prayerChoices(time: string, zone: string, now: Date): { earlier: PrayerChoice; later: PrayerChoice } {
  const choice = (minutes: number) => {
    const moved = decalerHeure(time, minutes);
    return { time: moved, shown: heureVersFuseau(moved, zone, now) };
  };
  return { earlier: choice(-STEP_MINUTES), later: choice(STEP_MINUTES) };
}
