import { semaineVersFuseau } from '../../core/time/weekly-times';
import { prayerBlocks, type PrayerBlock, type PrayerTimes } from '../../sessions/slots/prayer-times';

/** A weekly window in which a teacher may teach, on the Paris clock; an end before the start runs past midnight. */
export interface TeacherAvailabilitySlot {
  id: string;
  dayOfWeek: number;
  startHour: number;
  startMin: number;
  endHour: number;
  endMin: number;
  isUnavailable: boolean;
}

/** Minutes since midnight of its day; the end may lie beyond the next midnight. */
export interface Plage {
  start: number;
  end: number;
}

export interface Semaine {
  /** In the order of a teacher's week, which begins on Saturday. */
  jours: { dow: number; plages: Plage[] }[];
  prieres: PrayerBlock[];
}

const JOUR = 1440;
const ORDRE = [6, 0, 1, 2, 3, 4, 5];

/** A teacher's week on the clock of a zone: each window stands under the day on which it starts there. */
export function weekIn(
  zone: string,
  slots: readonly TeacherAvailabilitySlot[],
  prayers: PrayerTimes | null,
  maintenant: Date,
): Semaine {
  const libres = slots.filter((slot) => !slot.isUnavailable);
  const prieres = prayerBlocks(prayers);
  const semaine = { availability: libres, prayers: prieres, booked: [], highlight: [] };
  const vue = semaineVersFuseau(semaine, zone, maintenant);
  const plages = vue.availability.map(({ dayOfWeek, startHour, startMin, endHour, endMin }) => {
    const start = startHour * 60 + startMin;
    const end = endHour * 60 + endMin;
    return { dow: dayOfWeek, start, end: end <= start ? end + JOUR : end };
  });
  return {
    jours: ORDRE.map((dow) => ({
      dow,
      plages: plages.filter((plage) => plage.dow === dow).sort((a, b) => a.start - b.start),
    })),
    prieres: prayerBlocks(Object.fromEntries(prieres.map((p, i) => [p.name, { ...p, time: vue.prayers[i]!.time }]))),
  };
}

/** The hours that the time grid has to hold: from 4 to 24 at most. */
export function gridHours({ jours, prieres }: Semaine): { first: number; last: number } {
  const blocs = [
    ...jours.flatMap(({ plages }) => plages),
    ...prieres.map(({ startMin, endMin }) => ({ start: startMin, end: endMin })),
  ];
  if (blocs.length === 0) return { first: 4, last: 24 };
  const first = Math.max(4, Math.floor(Math.min(...blocs.map(({ start }) => start)) / 60));
  const fin = Math.ceil(Math.max(...blocs.map(({ end }) => end)) / 60);
  return { first, last: Math.max(first + 1, Math.min(24, fin)) };
}
