import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { PAUSE_OPEN_STATUSES, type PauseRequest, fetchStudentPauseRequests } from './pause-service';

export interface PauseOuverte {
  pause: PauseRequest | null;
  /** How long the lessons were that the pause took out of the planning. */
  durationMin: number | null;
}

/** The value that comes most often; the first of those that come as often. */
export function laPlusFrequente(durees: readonly number[]): number | null {
  const nombre = new Map<number, number>();
  for (const duree of durees) nombre.set(duree, (nombre.get(duree) ?? 0) + 1);
  return [...nombre].reduce<[number | null, number]>(
    (gagne, suivant) => (suivant[1] > gagne[1] ? suivant : gagne),
    [null, 0],
  )[0];
}

/** The pause that a session is in, waits for or comes back from. Rejects when it could not be read. */
export async function fetchOpenPause(studentId: string, sessionId: string): Promise<PauseOuverte> {
  const demandes = await fetchStudentPauseRequests(studentId, sessionId);
  const pause = demandes.find(({ status }) => PAUSE_OPEN_STATUSES.includes(status)) ?? null;
  if (!pause) return { pause, durationMin: null };
  const cours = await lignesOuEchec<{ duration_min: number | null }>(
    backendClient
      .from('courses')
      .select('duration_min')
      .eq('session_id', sessionId)
      .eq('cancelled_for_pause_id', pause.id)
      .order('course_date'),
  );
  return { pause, durationMin: laPlusFrequente(cours.flatMap(({ duration_min }) => duration_min || [])) };
}
