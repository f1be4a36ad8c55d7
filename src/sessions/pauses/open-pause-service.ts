import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import { etatAbonnement } from '../../core/sessions/session-states';
import { type PauseRequest, fetchStudentPauseRequests, openPauseOf } from './pause-service';

export interface PauseOuverte {
  pause: PauseRequest | null;
  /** The session is paused without a request: the office did it. */
  byOffice: boolean;
  /** How long the lessons were that the pause took out of the planning. */
  durationMin: number | null;
}

/** Why no times can be chosen now to go on; null when they can. */
export function whyNotResumed({ pause, byOffice }: PauseOuverte, teacherId: string, now: number) {
  if (!pause) return byOffice ? 'byOffice' : 'noPause';
  if (pause.status === 'resume_pending') return 'sent';
  if (pause.status === 'pending' || pause.status === 'approved') return pause.status;
  if (pause.expiresAt && Date.parse(pause.expiresAt) <= now) return 'expired';
  return teacherId ? null : 'noTeacher';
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

/**
 * The pause that a session is in, waits for or comes back from. `chain`: the session and those that it renews, the
 * latest last. Rejects when it could not be read.
 */
export async function fetchOpenPause(chain: readonly string[]): Promise<PauseOuverte> {
  const pause = openPauseOf(await fetchStudentPauseRequests(chain));
  if (!pause) {
    const [session] = await lignesOuEchec(
      backendClient.from('sessions').select('status, is_paused').eq('id', chain.at(-1)!),
    );
    return { pause, byOffice: !!session && etatAbonnement(session) === 'paused', durationMin: null };
  }
  const cours = await lignesOuEchec(
    backendClient
      .from('courses')
      .select('duration_min')
      .eq('session_id', pause.sessionId)
      .eq('cancelled_for_pause_id', pause.id)
      .order('course_date'),
  );
  return {
    pause,
    byOffice: false,
    durationMin: laPlusFrequente(cours.flatMap(({ duration_min }) => duration_min || [])),
  };
}
