import { backendClient } from '../../core/backend-client';
import { invalidateDedupe } from '../../core/cache/query-cache';
import { jetonAcces } from '../../core/client/access-token';
import { askSite } from '../../core/client/ask-site';
import type { Row } from '../../core/client/database';
import { type Failure, refusal, siteFailure } from '../../core/client/failure';
import { lignesOuEchec } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { rowInSpite } from '../../core/offline/lost-answer';
import { type DbSlot, memesCreneaux } from '../slots/weekly-slots';

/** Days between the request and the first day of the pause; their lessons take place. */
export const PAUSE_DELAY_DAYS = 7;
/** The longest pause: lessons that are not taken up by then are lost. */
export const PAUSE_MAX_DURATION_DAYS = 90;

/** A request in one of these is open; the newest open one is the session's. */
const PAUSE_OPEN_STATUSES: readonly string[] = ['pending', 'approved', 'active', 'resume_pending'];

export interface PauseRequest {
  id: string;
  sessionId: string;
  studentId: string;
  status: string;
  reason: string | null;
  bureauNote: string | null;
  requestedAt: string;
  validatedAt: string | null;
  /** First day of the pause. */
  effectiveAt: string | null;
  /** Last instant at which the resumption can be asked for. */
  expiresAt: string | null;
  resumeRequestedAt: string | null;
  resumedAt: string | null;
  validatedBy: string | null;
  resumedBy: string | null;
  /** Lessons that the pause took out of the planning. */
  cancelledCoursesCount: number;
  resumeSlotDay: number | null;
  resumeSlotTime: string | null;
  resumeSlotDurationMin: number | null;
  /** The weekly times asked for, on the Paris clock. */
  resumeSlots: DbSlot[];
}

function mapPauseRequest(row: Row<'session_pause_requests'>): PauseRequest {
  return {
    id: row.id,
    sessionId: row.session_id,
    studentId: row.student_id,
    status: row.status,
    reason: row.reason,
    bureauNote: row.bureau_note,
    requestedAt: row.requested_at ?? row.created_at,
    validatedAt: row.validated_at,
    effectiveAt: row.effective_at,
    expiresAt: row.expires_at,
    resumeRequestedAt: row.resume_requested_at,
    resumedAt: row.resumed_at,
    validatedBy: row.validated_by,
    resumedBy: row.resumed_by,
    cancelledCoursesCount: row.cancelled_courses_count ?? 0,
    resumeSlotDay: row.resume_slot_day,
    resumeSlotTime: row.resume_slot_time,
    resumeSlotDurationMin: row.resume_slot_duration_min,
    resumeSlots: Array.isArray(row.resume_slots) ? row.resume_slots : [],
  };
}

/** The newest open one. */
export const openPauseOf = (requests: readonly PauseRequest[]): PauseRequest | null =>
  requests.find(({ status }) => PAUSE_OPEN_STATUSES.includes(status)) ?? null;

const pauses = () => backendClient.from('session_pause_requests');

/** Those of a session and of those that it renews, whoever asked, the newest first. Rejects when they could not be read. */
export async function fetchStudentPauseRequests(chain: readonly string[]): Promise<PauseRequest[]> {
  const rows = await lignesOuEchec(
    pauses()
      .select('*')
      .in('session_id', [...chain])
      .order('created_at', { ascending: false }),
  );
  return rows.map(mapPauseRequest);
}

type Result = { success: true; id?: string } | Failure;

/** `retrouver` reads the row that stands there once the site has done it. */
async function demander(
  chemin: 'create' | 'student-action',
  demande: object,
  retrouver: () => PromiseLike<{ data: { id: string }[] | null }>,
): Promise<Result> {
  if (!(await jetonAcces())) return refusal(enFrancais('Session expirée, reconnecte-toi.', 'signed_out'));
  const reponse = await askSite('POST', `/api/session-pause/${chemin}`, demande);
  let { id } = reponse.answer;
  if (!reponse.ok || reponse.answer.ok !== true) {
    const echec = siteFailure(reponse, 'Erreur');
    const faite = await rowInSpite(echec, retrouver);
    if (!faite) return echec;
    id = faite.id;
  }
  invalidateDedupe('pauses:*');
  window.dispatchEvent(new Event('requests-changed'));
  return { success: true, id: typeof id === 'string' ? id : undefined };
}

/** Asks the office to pause a session. The site knows for whom: the session's payer, else its student. */
export function requestPause({ sessionId, reason }: { sessionId: string; reason?: string }): Promise<Result> {
  return demander('create', { sessionId, reason }, async () => {
    const { data } = await pauses().select('id, reason').eq('session_id', sessionId).eq('status', 'pending');
    return { data: data?.filter((demande) => (demande.reason ?? '') === (reason?.trim() ?? '')) ?? null };
  });
}

/** Takes back a request that the office has not decided. */
export function cancelPauseRequest(pauseRequestId: string): Promise<Result> {
  return demander('student-action', { action: 'cancel', pauseRequestId }, () =>
    pauses().select('id').eq('id', pauseRequestId).eq('status', 'cancelled'),
  );
}

/** Asks the office to take a paused session up again, on these weekly times of the Paris clock. */
export function requestResume(pauseRequestId: string, slots: DbSlot[] = []): Promise<Result> {
  const voulus = slots.length > 0 ? { slots } : {};
  return demander('student-action', { action: 'request_resume', pauseRequestId, ...voulus }, async () => {
    const { data } = await pauses().select('id, resume_slots').eq('id', pauseRequestId).eq('status', 'resume_pending');
    return { data: data?.filter(({ resume_slots }) => memesCreneaux(resume_slots, slots)) ?? null };
  });
}
