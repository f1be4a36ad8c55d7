/*
 * Gathers what is needed to date the end of weekly slots and hands it to liberationOf. Pauses and
 * approved stops are read in parallel; stops are then resolved along the chain of parent sessions,
 * and lessons are read only for sessions that show some sign of ending. Sessions without a result
 * are absent from the map.
 */
import { backendClient } from '../backend-client';
import { lignesAnnexes, parTranches } from '../client/read-rows';
import { type FaitsLiberation, type Liberation, liberationOf, resolveStoppedSessions } from './slot-release';

/** What the row of a session says of its end. */
export interface SessionEnding {
  id: string;
  status: FaitsLiberation['status'];
  end_date: string | null;
  suspended_at: string | null;
  auto_suspended_at: string | null;
  parent_session_id: string | null;
}

/** When the weekly slots of these sessions become free. */
export async function fetchSlotReleases(sessions: readonly SessionEnding[]): Promise<Map<string, Liberation>> {
  const ids = sessions.map((session) => session.id);
  // Stops are looked up for the parents too, since one may have been approved on another session
  // of the chain.
  const [pauses, arrets] = await Promise.all([
    parTranches(ids, (tranche) =>
      lignesAnnexes(
        backendClient
          .from('session_pause_requests')
          .select('session_id, effective_at, status')
          .in('session_id', tranche)
          .in('status', ['approved', 'active']),
      ),
    ),
    parTranches([...ids, ...sessions.map((session) => session.parent_session_id)], (tranche) =>
      lignesAnnexes(
        backendClient
          .from('session_stop_requests')
          .select('session_id')
          .eq('kind', 'stop')
          .eq('status', 'approved')
          .in('session_id', tranche),
      ),
    ),
  ]);

  const pauseDe = new Map<string, string>();
  for (const { session_id, effective_at } of pauses) {
    const connue = pauseDe.get(session_id);
    // The earliest date wins when a session has several pauses; a pause without a date is passed
    // over. The comparison is of strings, so it needs dates in one format.
    if (effective_at && (!connue || effective_at < connue)) pauseDe.set(session_id, effective_at);
  }
  // Gives, for each stopped session, the id of the session whose lessons decide its end; the
  // lookup of the last lesson otherwise falls back to the session itself.
  const finDeChaine = resolveStoppedSessions(
    sessions.map(({ id, parent_session_id, status }) => ({ id, parentId: parent_session_id, status })),
    new Set(arrets.map((arret) => arret.session_id)),
  );
  const concernees = sessions.filter(
    ({ id, status, suspended_at, auto_suspended_at }) =>
      finDeChaine.has(id) || pauseDe.has(id) || status === 'suspended' || suspended_at || auto_suspended_at,
  );
  // Spares the read of lessons when nothing is ending.
  if (concernees.length === 0) return new Map();

  const dernierCours = new Map<string, string>();
  const cours = await parTranches(
    concernees.flatMap(({ id }) => [id, finDeChaine.get(id)]),
    (tranche) =>
      lignesAnnexes(
        backendClient
          .from('courses')
          .select('course_date, session_id')
          .in('session_id', tranche)
          .notIn('status', ['cancelled', 'reported', 'platform_issue'])
          .order('course_date'),
      ),
  );
  // Rows come by ascending date, so the last write for a session leaves its latest lesson.
  for (const { session_id, course_date } of cours) dernierCours.set(session_id ?? '', course_date);

  return new Map(
    concernees.flatMap((session) => {
      const liberation = liberationOf({
        status: session.status,
        suspendedAt: session.suspended_at,
        autoSuspendedAt: session.auto_suspended_at,
        pauseEffectiveAt: pauseDe.get(session.id) ?? null,
        arretApprouve: finDeChaine.has(session.id),
        dernierCoursAt: dernierCours.get(finDeChaine.get(session.id) ?? session.id) ?? null,
        endDate: session.end_date,
      });
      return liberation ? [[session.id, liberation]] : [];
    }),
  );
}
