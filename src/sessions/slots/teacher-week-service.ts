import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { FUSEAU_REFERENCE, hhmm, partiesHoraires } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import type { AvailabilityWindow, BusySlot, PrayerSlot } from './free-slots';
import { prayerBlocks } from './prayer-times';

/** One taken time. */
export interface TempsPris {
  start: Date;
  durationMin: number;
  /** course, weekly_slot, pre_booked, pending_request, or one of NON_BLOCKING_KINDS, which weekly lessons may overlap */
  kind: string;
  /** Of those who learn in the session, not of its teacher. */
  learners?: boolean;
}

/** What decides when a teacher can give a lesson; weekly times are on the Paris clock. */
export interface TeacherWeek {
  availability: AvailabilityWindow[];
  /** The same every day. */
  prayers: PrayerSlot[];
  busy: TempsPris[];
}

/** For how long ahead a weekly time has to be free. */
const JOURS_A_VENIR = 56;
const JOUR = 24 * 3_600_000;

/** When a teacher is taken, or those who learn in a session are, by whatever lesson: neither can be in two. */
export async function fetchBusyTimes(
  { teacherId, sessionId }: { teacherId: string; sessionId: string },
  from: Date,
  to: Date,
): Promise<TempsPris[]> {
  const periode = { p_from: from.toISOString(), p_to: to.toISOString() };
  const [duProf, desEleves] = await Promise.all([
    lignesOuEchec(backendClient.rpc('rpc_teacher_busy_slots', { p_teacher_id: teacherId, ...periode })),
    lignesOuEchec(backendClient.rpc('rpc_learners_busy', { p_session_id: sessionId, ...periode })),
  ]);
  const lire = (lignes: typeof duProf | typeof desEleves, learners: boolean) =>
    lignes.map(({ busy_start, duration_min, kind }) => ({
      start: new Date(busy_start ?? NaN),
      durationMin: duration_min || 60,
      kind: kind ?? '',
      learners,
    }));
  return [...lire(duProf, false), ...lire(desEleves, true)];
}

/**
 * When this teacher can teach those who learn in this session. Rejects when any part could not be read: without it, times
 * would be offered that aren't free.
 */
export async function fetchTeacherWeek(
  teacherId: string,
  sessionId: string,
  from: Date,
  to: Date,
): Promise<TeacherWeek> {
  const [disponibilites, profs, busy] = await Promise.all([
    lignesOuEchec(
      backendClient
        .from('teacher_availability')
        .select('day_of_week, start_hour, start_min, end_hour, end_min')
        .eq('teacher_id', teacherId)
        .eq('is_unavailable', false),
    ),
    lignesOuEchec(backendClient.from('teachers').select('prayer_times').eq('id', teacherId)),
    fetchBusyTimes({ teacherId, sessionId }, from, to),
  ]);
  return {
    availability: disponibilites.map((plage) => ({
      dayOfWeek: plage.day_of_week,
      startHour: plage.start_hour,
      startMin: plage.start_min,
      endHour: plage.end_hour,
      endMin: plage.end_min,
    })),
    prayers: prayerBlocks(profs[0]?.prayer_times).map(({ time, duration }) => ({ time, durationMin: duration })),
    busy,
  };
}

/** A taken time as it falls in every week. */
function enHoraireHebdo(pris: TempsPris): TempsPris & BusySlot {
  const { dow, hour, minute } = partiesHoraires(pris.start, FUSEAU_REFERENCE);
  return { ...pris, dayOfWeek: dow, startTime: hhmm(hour, minute) };
}

/** What new weekly lessons of a teacher are chosen from, on the Paris clock. */
export interface PlanningHebdo extends Pick<TeacherWeek, 'availability' | 'prayers'> {
  booked: BusySlot[];
}

export interface PlanningDuProf extends PlanningHebdo {
  booked: (TempsPris & BusySlot)[];
}

export async function fetchWeeklyPlanning(
  teacherId: string,
  sessionId: string,
  maintenant = new Date(trueNow()),
): Promise<PlanningDuProf> {
  const fin = new Date(maintenant.getTime() + JOURS_A_VENIR * JOUR);
  const { busy, ...reste } = await fetchTeacherWeek(teacherId, sessionId, maintenant, fin);
  return { ...reste, booked: busy.map(enHoraireHebdo) };
}
