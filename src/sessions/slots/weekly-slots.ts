import { FUSEAU_REFERENCE, heureDuJour, hhmm, type HoraireHebdo } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { heuresHebdo } from '../../core/time/weekly-times';
import type { Langue } from '../../l10n/langue';
import { ecrireHebdo } from '../../l10n/weekly-times';

/** One weekly lesson time, on the Paris clock unless a screen says otherwise. */
export interface WeeklySlot extends HoraireHebdo {
  durationMin: number;
}

/** The form in which sessions and requests keep it. */
export interface DbSlot extends HoraireHebdo {
  duration_min: number;
}

const JOUR = 1440;
const SEMAINE = 7 * JOUR;

// --- Reading, storing, comparing

/** Sessions, the site and the screens each write slots with keys of their own; `duree` is that of one that has none. */
export function normalizeWeeklySlots(raw: unknown, duree = 60): WeeklySlot[] {
  if (!Array.isArray(raw)) return [];
  return raw.flatMap((element: unknown) => {
    const lu = (element ?? {}) as Record<string, unknown>;
    const dow = Number(lu.dow ?? lu.day_of_week ?? lu.dayOfWeek ?? Number.NaN);
    if (!(dow >= 0 && dow <= 6)) return [];
    return {
      dow,
      hour: Number(lu.hour ?? lu.start_hour ?? lu.startHour ?? 0),
      minute: Number(lu.minute ?? lu.start_min ?? lu.startMin ?? 0),
      durationMin: Number(lu.duration_min ?? lu.durationMin ?? duree) || duree,
    };
  });
}

export function toDbSlots(slots: readonly WeeklySlot[]): DbSlot[] {
  return slots.map(({ dow, hour, minute, durationMin }) => ({ dow, hour, minute, duration_min: durationMin || 60 }));
}

export const memeHeure = (a: HoraireHebdo, b: HoraireHebdo) =>
  a.dow === b.dow && a.hour === b.hour && a.minute === b.minute;

/** A weekly time that the session has already, and that gets no longer: whoever learns in it comes to it as before. */
export const resteCreneau = (demande: WeeklySlot, actuels: readonly WeeklySlot[]) =>
  actuels.some((actuel) => memeHeure(actuel, demande) && demande.durationMin <= actuel.durationMin);

/** Another lesson of the teacher or, with `learners`, of those who learn in the session. */
export interface CoursAilleurs extends WeeklySlot {
  learners?: boolean;
}

export function memesCreneaux(slotsA: unknown, slotsB: unknown): boolean {
  const cles = (slots: unknown) =>
    normalizeWeeklySlots(slots)
      .map(({ dow, hour, minute, durationMin }) => `${dow}-${hour}-${minute}-${durationMin}`)
      .sort()
      .join();
  return cles(slotsA) === cles(slotsB);
}

/** As a timetable reads: from Monday to Sunday, then by the hour. */
export function trierCreneaux<S extends HoraireHebdo>(slots: readonly S[]): S[] {
  const rang = ({ dow, hour, minute }: S) => ((dow + 6) % 7) * JOUR + minutesOfDay(hour, minute);
  return [...slots].sort((a, b) => rang(a) - rang(b));
}

// --- Words

/** "45 min", "1 h", "1 h 30" */
export function humanDuration(minutes: number): string {
  const total = Math.max(0, Math.round(minutes) || 0);
  const heures = Math.floor(total / 60);
  if (heures === 0) return `${total} min`;
  return total % 60 === 0 ? `${heures} h` : `${heures} h ${String(total % 60).padStart(2, '0')}`;
}

/** "Lundi 18:30 → 19:30 · 1 h", on the clock of the zone, and what changes in the coming weeks. */
export function formatSlotLabel(
  slot: HoraireHebdo & { durationMin?: number },
  langue: Langue,
  durationOverride?: number,
  tz = FUSEAU_REFERENCE,
  maintenant = new Date(trueNow()),
): string {
  const duree = Number(durationOverride ?? slot.durationMin) || 60;
  const heures = heuresHebdo(slot, tz, maintenant);
  const { hour, minute } = heures[0]!;
  const fin = heureDuJour(minutesOfDay(hour, minute) + duree);
  return ecrireHebdo(heures, langue, ` → ${fin} · ${humanDuration(duree)}`);
}

// --- Minutes of a day: past 1440 they stand for the night after it

export interface Intervalle {
  start: number;
  end: number;
}

export function minutesOfDay(hour: number, minute: number): number {
  return hour * 60 + minute;
}

/** "9:05" → 545; no number for anything else. */
export function timeToMinutes(time: string): number {
  const [heures, minutes] = time.split(':');
  return minutesOfDay(Number(heures || Number.NaN), Number(minutes || Number.NaN));
}

export function heureDe(minutes: number): string {
  return hhmm(Math.floor(minutes / 60), minutes % 60);
}

export function plageDe({ start, end }: Intervalle): string {
  return `${heureDe(start)} → ${heureDe(end)}`;
}

export function intervalleHoraire(
  startHour: number,
  startMin: number,
  endHour: number,
  endMin: number,
): { debut: number; fin: number; traverseMinuit: boolean } | null {
  const debut = minutesOfDay(startHour, startMin);
  const lue = minutesOfDay(endHour, endMin);
  if (lue === debut) return null;
  const fin = lue < debut ? lue + JOUR : lue;
  return { debut, fin, traverseMinuit: fin > JOUR };
}

/** What a window takes of its own weekday and of the next one. */
export function decouperAMinuit(
  jour: number,
  startHour: number,
  startMin: number,
  endHour: number,
  endMin: number,
): { jour: number; debut: number; fin: number }[] {
  const plage = intervalleHoraire(startHour, startMin, endHour, endMin);
  if (!plage) return [];
  const { debut, fin } = plage;
  if (fin <= JOUR) return [{ jour, debut, fin }];
  return [
    { jour, debut, fin: JOUR },
    { jour: (jour + 1) % 7, debut: 0, fin: fin - JOUR },
  ];
}

// --- Lessons side by side

export function seChevauchent(a: Intervalle, b: Intervalle): boolean {
  return a.start < b.end && a.end > b.start;
}

/** Two lessons of a teacher touch, or leave time to breathe between them. */
const PAUSE_ENTRE_COURS_MIN = 5;

export function tooClose(a: Intervalle, b: Intervalle, gap = PAUSE_ENTRE_COURS_MIN): boolean {
  const distance = Math.max(a.start - b.end, b.start - a.end);
  return seChevauchent(a, b) || (distance > 0 && distance < gap);
}

/** The same slot in this week, the last and the next: Saturday night touches Sunday morning. */
function dansLaSemaine({ dow, hour, minute, durationMin }: WeeklySlot, semaine = 0): Intervalle {
  const start = semaine * SEMAINE + dow * JOUR + minutesOfDay(hour, minute);
  return { start, end: start + (durationMin || 60) };
}

const voisins = (a: WeeklySlot, b: WeeklySlot, test: (a: Intervalle, b: Intervalle) => boolean) =>
  [-1, 0, 1].some((semaine) => test(dansLaSemaine(a), dansLaSemaine(b, semaine)));

export function creneauxSeChevauchent(a: WeeklySlot, b: WeeklySlot): boolean {
  return voisins(a, b, seChevauchent);
}

/**
 * Why weekly lessons can't be held at these times: the first clash with another lesson. `actuels`: the weekly times that the
 * session has so far.
 */
export function refusDesCreneaux(
  demandes: readonly WeeklySlot[],
  cours: readonly CoursAilleurs[],
  actuels: readonly WeeklySlot[] = [],
): string | null {
  const heures = ({ hour, minute, durationMin }: WeeklySlot) => {
    const debut = minutesOfDay(hour, minute);
    return `${heureDe(debut)}–${heureDe(debut + (durationMin || 60))}`;
  };
  for (const demande of demandes) {
    const reste = resteCreneau(demande, actuels);
    const gene = cours.find((pris) => !(reste && pris.learners) && voisins(demande, pris, tooClose));
    if (!gene) continue;
    return creneauxSeChevauchent(demande, gene)
      ? `Le créneau ${heures(demande)} chevauche un autre cours (${heures(gene)}, heure de Paris). Choisis un créneau vert.`
      : `Le créneau ${heures(demande)} laisse moins de 5 minutes avec le cours de ${heures(gene)} (heure de Paris) : il faut soit être collé, soit laisser au moins 5 minutes.`;
  }
  return null;
}
