import { backendClient } from '../../core/backend-client';
import { jetonAcces } from '../../core/client/access-token';
import { askSite } from '../../core/client/ask-site';
import type { Row } from '../../core/client/database';
import { type Failure, failureOf, mayBeDone, refusal, siteFailure } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { rowsNow } from '../../core/client/write-now';
import { notify } from '../../core/notifications/office-notices';
import { rowInSpite } from '../../core/offline/lost-answer';
import { announceMutation } from '../../core/offline/mutation-event';
import { type Overtaken, sinceFilledIn } from '../../core/offline/since-filled-in';
import { withdrawRequest } from '../../core/sessions/withdraw-request';
import { FUSEAU_REFERENCE, partiesHoraires } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { NON_BLOCKING_KINDS } from './free-slots';
import { estPropre } from './slot-change-draft';
import { fetchBusyTimes } from './teacher-week-service';
import { type WeeklySlot, memesCreneaux, normalizeWeeklySlots, refusDesCreneaux, toDbSlots } from './weekly-slots';

/** Written by the site, read here, and withdrawn while it is pending. */
export type SlotChangeRequest = Row<'session_slot_change_requests'>;

/** What a student asks for; all slots are on the Paris clock. */
export interface DemandeDeCreneaux {
  sessionId: string;
  studentId: string;
  kind: SlotChangeRequest['kind'];
  currentSlots: WeeklySlot[];
  /** Of the session's own lessons that are still to come. */
  lessonDates: readonly string[];
  requestedSlots: WeeklySlot[];
  currentDaysPerWeek?: number;
  requestedDaysPerWeek?: number;
  reason?: string;
}

type Creation = { success: true; id: string | null } | Failure | Overtaken<WeeklySlot[]>;

const JOUR = 24 * 3_600_000;

/** A refusal that the site would give too; null when there is none, or when it can't be told from here. */
export async function validateSlotChange(
  demande: DemandeDeCreneaux,
  maintenant = new Date(trueNow()),
): Promise<string | null> {
  const [session] = await lignesOuEchec(
    backendClient.from('sessions').select('teacher_id').eq('id', demande.sessionId),
  );
  if (!session?.teacher_id) return null;
  const fin = new Date(maintenant.getTime() + 28 * JOUR);
  const qui = { teacherId: session.teacher_id, sessionId: demande.sessionId };
  const pris = await fetchBusyTimes(qui, maintenant, fin);
  const siens = { creneaux: demande.currentSlots, cours: demande.lessonDates };
  const cours = pris
    .filter((temps) => !NON_BLOCKING_KINDS.includes(temps.kind) && !estPropre(temps, siens))
    .map(({ start, ...temps }) => ({ ...partiesHoraires(start, FUSEAU_REFERENCE), ...temps }));
  return refusDesCreneaux(demande.requestedSlots, cours, demande.currentSlots);
}

/** The session's latest request, when it is a new one for the same times. */
async function derniereDemande({ sessionId, studentId, requestedSlots }: DemandeDeCreneaux) {
  const { data } = await backendClient
    .from('session_slot_change_requests')
    .select('id, requested_slots')
    .eq('session_id', sessionId)
    .eq('student_id', studentId)
    .gte('created_at', new Date(trueNow() - JOUR).toISOString())
    .order('created_at', { ascending: false })
    .limit(1);
  return { data: data?.filter(({ requested_slots }) => memesCreneaux(requested_slots, requestedSlots)) ?? null };
}

/** Null while the session has the times for which the request was filled in. */
async function changement({ sessionId, currentSlots }: DemandeDeCreneaux): Promise<Overtaken<WeeklySlot[]> | null> {
  const [session] = await rowsNow(
    backendClient.from('sessions').select('weekly_slots, course_duration_min').eq('id', sessionId),
  );
  const duree = Number(session?.course_duration_min) || undefined;
  return sinceFilledIn(currentSlots, normalizeWeeklySlots(session?.weekly_slots, duree), memesCreneaux);
}

/** `sansReponse`: nobody knows what became of the last try, so this one looks first. */
async function envoyer(demande: DemandeDeCreneaux, sansReponse: boolean): Promise<Creation> {
  const { sessionId, studentId, kind, currentSlots, requestedSlots } = demande;
  if (requestedSlots.length === 0) return refusal(enFrancais('Choisis au moins un créneau.', 'incomplete_form'));
  const retrouver = () => derniereDemande(demande);
  const recue = sansReponse && (await rowInSpite({ code: 'refused' }, retrouver));
  if (recue) return { success: true, id: recue.id };

  const change = await changement(demande);
  if (change) return change;
  const refus = await validateSlotChange(demande).catch(() => null);
  if (refus) return refusal(enFrancais(refus, 'taken'));
  if (!(await jetonAcces())) return refusal(enFrancais('Authentification expirée', 'signed_out'));
  const reponse = await askSite('POST', '/api/sessions/slot-change/create', {
    sessionId,
    studentId,
    kind,
    currentSlots: toDbSlots(currentSlots),
    requestedSlots: toDbSlots(requestedSlots),
    currentDaysPerWeek: demande.currentDaysPerWeek ?? null,
    requestedDaysPerWeek: demande.requestedDaysPerWeek ?? requestedSlots.length,
    reason: demande.reason?.trim() || null,
  });
  if (reponse.ok) return { success: true, id: typeof reponse.answer.id === 'string' ? reponse.answer.id : null };
  const echec = siteFailure(reponse, `HTTP ${reponse.status}`);
  if (!mayBeDone(echec)) return (await changement(demande).catch(() => null)) ?? echec; // while it was on its way
  const faite = await rowInSpite(echec, retrouver);
  return faite ? { success: true, id: faite.id } : echec;
}

/**
 * Asks the site to move a session to other weekly times. It accepts or refuses at once. After a try without an answer,
 * say so with `sansReponse`: what the site has done already then counts as done.
 */
export async function createSlotChangeRequest(demande: DemandeDeCreneaux, sansReponse = false): Promise<Creation> {
  const resultat = await envoyer(demande, sansReponse).catch(failureOf);
  if (resultat.success) {
    announceMutation({ table: 'sessions' });
    const details =
      demande.kind === 'frequency_change'
        ? `Nouveau rythme appliqué automatiquement : ${demande.requestedSlots.length} cours/semaine`
        : 'Changement de créneau appliqué automatiquement';
    void notify('bureau-new-request', {
      kind: 'slot_change',
      studentId: demande.studentId,
      focusId: resultat.id,
      details,
    });
  }
  return resultat;
}

export function cancelSlotChangeRequest(requestId: string): Promise<Result> {
  return withdrawRequest('session_slot_change_requests', requestId);
}
