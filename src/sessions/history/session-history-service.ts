import { backendClient } from '../../core/backend-client';
import { jetonAcces } from '../../core/client/access-token';
import { askSite } from '../../core/client/ask-site';
import type { Row } from '../../core/client/database';
import { type Failure, refusal, siteFailure } from '../../core/client/failure';
import { jsonObject } from '../../core/client/json-object';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { fetchNames } from '../../core/people/fetch-names';
import type { SessionHistoryEntry } from './history-entries';

/** The office sees everything, students the renewals; row access gives them no more. */
export type HistoryAudience = 'admin' | 'student';

/** What students see is "session_renewed", "session_renewed_pattern" and whatever begins with "session_auto_renewed". */
const RENEWALS = 'action_type.in.(session_renewed,session_renewed_pattern),action_type.like.session_auto_renewed*';

/** What was done to a session, the newest first. Rejects when it could not be read. */
export async function fetchSessionAuditLog(
  sessionId: string,
  { limit = 200, audience = 'admin' as HistoryAudience } = {},
): Promise<SessionHistoryEntry[]> {
  const log = () =>
    backendClient
      .from('audit_log')
      .select('id, actor_id, actor_role, action_type, entity_type, entity_label, details, created_at')
      .order('created_at', { ascending: false })
      .limit(limit);
  const lire = (requete: ReturnType<typeof log>) => lignesOuEchec(requete);
  const deLaSession = log().eq('entity_type', 'session').eq('entity_id', sessionId);

  const rows =
    audience === 'student'
      ? await lire(deLaSession.or(RENEWALS))
      : (
          await Promise.all([
            lire(deLaSession),
            ...(['course', 'payment'] as const).map(async (entity) => {
              const siens = await lignesOuEchec(
                backendClient.from(`${entity}s`).select('id').eq('session_id', sessionId),
              );
              return parTranches(
                siens.map(({ id }) => id),
                (ids) => lire(log().eq('entity_type', entity).in('entity_id', ids)),
              );
            }),
            // A deleted lesson is no longer among those of the session.
            lire(log().eq('action_type', 'course_delete').eq('details->snapshot->>session_id', sessionId)),
          ])
        ).flat();

  const auteurs = await fetchNames(rows.map(({ actor_id }) => actor_id));
  return sansDoublons(rows.sort((a, b) => Date.parse(b.created_at) - Date.parse(a.created_at)))
    .slice(0, limit)
    .map((row) => ({
      id: row.id,
      actorRole: row.actor_role ?? '',
      actorName: auteurs.get(row.actor_id ?? '') || (row.actor_role === 'system' ? 'Plateforme' : '?'),
      actionType: row.action_type,
      entityType: row.entity_type,
      entityLabel: row.entity_label,
      details: jsonObject(row.details),
      createdAt: row.created_at,
    }));
}

/** The deletion of a lesson may stand there twice, for the lesson and for its session, whose entry stays. */
function sansDoublons<Ligne extends Pick<Row<'audit_log'>, 'id' | 'action_type' | 'entity_type' | 'details'>>(
  rows: readonly Ligne[],
): Ligne[] {
  const gardees = new Map<unknown, Ligne>();
  for (const row of rows) {
    const cle = (row.action_type === 'course_delete' && jsonObject(row.details)?.deleted_course_id) || row.id;
    const connue = gardees.get(cle);
    if (!connue || (row.entity_type === 'session' && connue.entity_type !== 'session')) gardees.set(cle, row);
  }
  return [...gardees.values()];
}

/** Takes entries out of the log for good; the site lets administrators alone do so. */
export async function deleteAuditLogEntries(
  ids: readonly string[],
): Promise<{ success: true; deleted: number } | Failure> {
  if (ids.length === 0) return { success: true, deleted: 0 };
  if (!(await jetonAcces())) return refusal(enFrancais('Session expirée', 'signed_out'));
  const reponse = await askSite('POST', '/api/admin/audit-logs/delete', { ids });
  if (!reponse.ok || reponse.answer.ok !== true) {
    return siteFailure(reponse, `HTTP ${reponse.status}`);
  }
  return { success: true, deleted: Number(reponse.answer.deleted ?? 0) };
}
