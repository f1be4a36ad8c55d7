/*
 * Brings the number of lessons that count in a session to the number paid for, by cancelling
 * planned lessons or inserting new ones. `preserveSessionQuota` reads the session, then its
 * lessons, and lets the quota plan choose what to change. It writes the lessons first, then the
 * audit log, and the session row last. Failures that the queries report come back in `error`, next
 * to the figures known by then.
 */
import type { Role } from '../auth/auth-user';
import { backendClient } from '../backend-client';
import type { NewRow } from '../client/database';
import { type QueryResult, safeQuery } from '../client/query';
import { ecritureImmediate } from '../client/write-now';
import { JOURS_FRANCAIS, jourParis } from '../time/paris';
import { trueNow } from '../time/true-time';
import { coursQuiComptent, coursEnTrop, coursManquants, type CoursDeSession, type CoursPrevu } from './quota-plan';

export interface QuotaContext {
  actorId?: string | null;
  actorRole?: Role | null;
  reason?: string;
}

export interface QuotaResult {
  /** Lessons added; negative when some were cancelled. */
  added: number;
  /** A Paris day. */
  newEndDate: string | null;
  /**
   * The number aimed at: the quota passed in, else the stored one, else the count of lessons as
   * they are. It is 0 when the session could not be read.
   */
  quotaUsed: number;
  error?: string;
}

interface Session {
  end_date: string | null;
  /**
   * Undefined when the database has no such column, null when it has one without a value;
   * `preserveSessionQuota` relies on the difference.
   */
  quota_courses?: number | null;
}

const MOTIFS = {
  quota_auto_cancel: 'Cours annulé automatiquement pour conserver le quota payé',
  quota_auto_add: 'Cours ajouté automatiquement pour conserver le quota payé',
};

/**
 * Writes one audit row per lesson. Without an actor in the context the row has a null id and the
 * role 'system', and without a reason it takes the text of the action from `MOTIFS`.
 */
async function noter(
  action: keyof typeof MOTIFS,
  sessionId: string,
  cours: Pick<CoursDeSession, 'id' | 'course_date' | 'duration_min'>[],
  { actorId, actorRole, reason }: QuotaContext,
): Promise<void> {
  const entrees = cours.map((c): NewRow<'audit_log'> => ({
    actor_id: actorId ?? null,
    actor_role: actorRole ?? 'system',
    action_type: action,
    entity_type: 'course',
    entity_id: c.id,
    entity_label: null,
    details: {
      session_id: sessionId,
      course_date: c.course_date,
      day_name: JOURS_FRANCAIS[new Date(c.course_date).getDay()],
      duration_min: c.duration_min,
      reason: reason || MOTIFS[action],
    },
  }));
  await backendClient.from('audit_log').insert(entrees);
}

/** The session, also from a database that doesn't know the paid number yet. */
async function lireSession(sessionId: string): Promise<QueryResult<Session | null>> {
  const sessions = backendClient.from('sessions');
  const complete = await safeQuery(sessions.select('end_date,quota_courses').eq('id', sessionId).single());
  // Only a missing column leads to the shorter read. Another failure is returned as it is, so that
  // a lost connection doesn't pass for an older database.
  if (complete.success || complete.code !== 'missing_column') return complete;
  return safeQuery(sessions.select('end_date').eq('id', sessionId).single());
}

function ecrireSession(sessionId: string, valeurs: Partial<Session>) {
  return ecritureImmediate(backendClient.from('sessions').update(valeurs).eq('id', sessionId));
}

/** Keeps the number of lessons of a session equal to the paid one: adds the missing, cancels those too many. */
export async function preserveSessionQuota(
  sessionId: string,
  quota?: number | null,
  context: QuotaContext = {},
  maintenant = trueNow(),
): Promise<QuotaResult> {
  const lue = await lireSession(sessionId);
  const session = lue.success ? lue.data : null;
  if (!session) {
    return { added: 0, newEndDate: null, quotaUsed: 0, error: (!lue.success && lue.error) || 'Session introuvable' };
  }
  // Tells whether the column exists, not whether it is filled: null counts as true, so a quota can
  // be stored there for the first time. Without the column an update naming it would fail.
  const avecQuota = session.quota_courses !== undefined;

  const lecture = await backendClient
    .from('courses')
    .select('id,course_date,duration_min,status,original_date')
    .eq('session_id', sessionId)
    .order('course_date');
  if (lecture.error) {
    const quotaUsed = quota || session.quota_courses || 0;
    return { added: 0, newEndDate: null, quotaUsed, error: lecture.error.message };
  }
  const cours = lecture.data;
  const effectifs = coursQuiComptent(cours).length;
  // Null, zero and negative numbers are passed over. With no quota passed, 10 stored and 8 lessons
  // counting, `quotaUsed` is 10 and `manque` is 2. With no usable quota at all the count stands in
  // for it, `manque` is 0 and nothing is changed.
  const quotaUsed = [quota, session.quota_courses].find((n) => (n ?? 0) > 0) ?? effectifs;
  const manque = quotaUsed - effectifs;

  const inchange = (error?: string): QuotaResult => ({
    added: 0,
    newEndDate: session.end_date,
    quotaUsed,
    ...(error !== undefined && { error }),
  });
  const quotaEcrit = avecQuota ? { quota_courses: quotaUsed } : {};
  if (manque === 0) return inchange();

  if (manque < 0) {
    // With 12 lessons for a quota of 10, `manque` is -2 and up to two are cancelled. There may be
    // fewer, or none, as only planned lessons still to come can go.
    const enTrop = coursEnTrop(cours, -manque, maintenant);
    if (enTrop.length > 0) {
      const note = 'Auto-annulé pour conserver le quota de cours payés (surplus)';
      const ids = enTrop.map((c) => c.id);
      const annulation = backendClient.from('courses').update({ status: 'cancelled', note }).in('id', ids);
      const { error } = await ecritureImmediate(annulation);
      // Returns before the audit log is written, so it doesn't report cancellations that failed.
      if (error) return inchange(error.message);
      await noter('quota_auto_cancel', sessionId, enTrop, context);
    }
    const echec = avecQuota ? (await ecrireSession(sessionId, quotaEcrit)).error : null;
    // The lessons are already cancelled here, so `added` gives their number even when writing the
    // session failed.
    return { ...inchange(echec?.message), added: -enTrop.length };
  }

  const prevus = coursManquants(cours, manque, session.end_date, maintenant);
  if (!prevus) return inchange('Aucun pattern hebdo détectable (session vide)');
  if (prevus.length === 0) return inchange();
  const { data: ajoutes, error } = await ajouter(sessionId, prevus);
  if (error) return inchange(error.message);
  // The rows returned by the insert are logged, not the plan, because the planned lessons have no
  // id yet.
  await noter('quota_auto_add', sessionId, ajoutes ?? [], context);

  // The plan is built day by day, so its last entry falls on the latest day. The day is the Paris
  // one: 27 March 23:30Z is already 28 March.
  const derniere = jourParis(new Date(prevus.at(-1)!.course_date));
  // The end date only moves later; a session that already ends after the last new lesson keeps its
  // own.
  const plusTard = !session.end_date || derniere > session.end_date;
  const fin = plusTard ? { end_date: derniere } : {};
  const echec = plusTard || avecQuota ? (await ecrireSession(sessionId, { ...fin, ...quotaEcrit })).error : null;
  return { ...inchange(echec?.message), added: prevus.length, ...(plusTard && { newEndDate: derniere }) };
}

function ajouter(sessionId: string, prevus: CoursPrevu[]) {
  const note = 'Auto-ajouté pour conserver le quota de cours payés';
  const cours = prevus.map((c) => ({ ...c, session_id: sessionId, status: 'scheduled' as const, note }));
  return ecritureImmediate(backendClient.from('courses').insert(cours).select('id,course_date,duration_min'));
}
