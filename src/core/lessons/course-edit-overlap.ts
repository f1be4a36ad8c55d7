import type { Given } from '../client/database';

/** One occurrence in which a teacher is taken. */
export interface CreneauOccupe {
  busy_start: string;
  duration_min: number | null;
  /** "weekly_slot", "pre_booked", "pending_request", "course" or "makeup" */
  kind: string;
  /** The session, the registration, the make-up request or the lesson. */
  source_id: string;
}

export const estOccupe = (lu: Given<'rpc_teacher_busy_slots'>): lu is CreneauOccupe =>
  lu.busy_start !== null && lu.kind !== null && lu.source_id !== null;

export interface DemandeCreneau {
  sessionId?: string | null;
  teacherId?: string | null;
  dateISO: string;
  durationMin?: number | null;
  excludeCourseId?: string | null;
  excludeSessionId?: string | null;
  excludeRequestId?: string | null;
}

/** The busy times that overlap the wanted one, without those of the lesson, session or request itself. */
export function creneauxGenants(occupes: readonly CreneauOccupe[], demande: DemandeCreneau): CreneauOccupe[] {
  const exclus: Record<string, string | null | undefined> = {
    weekly_slot: demande.excludeSessionId,
    pending_request: demande.excludeRequestId,
  };
  const fin = (debut: number, duree: number | null | undefined) => debut + (duree || 60) * 60_000;
  const debut = Date.parse(demande.dateISO);
  return occupes.filter(({ busy_start, duration_min, kind, source_id }) => {
    if (source_id === demande.excludeCourseId || source_id === exclus[kind]) return false;
    const occupeDes = Date.parse(busy_start);
    return occupeDes < fin(debut, demande.durationMin) && debut < fin(occupeDes, duration_min);
  });
}
