import { backendClient } from '../../core/backend-client';
import { invalidateDedupe } from '../../core/cache/query-cache';
import { jetonAcces } from '../../core/client/access-token';
import { askSite } from '../../core/client/ask-site';
import { failureOf, refusal, siteFailure } from '../../core/client/failure';
import { isDecision } from '../../core/client/network-failure';
import { type Result, safeQuery, wait } from '../../core/client/query';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { lectureImmediate, rowsNow, writeNow } from '../../core/client/write-now';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { rowInSpite } from '../../core/offline/lost-answer';
import { announceMutation } from '../../core/offline/mutation-event';
import { type Overtaken, sinceFilledIn } from '../../core/offline/since-filled-in';
import { momentCourtDuBureau } from '../../core/time/office-dates';
import { trueNow } from '../../core/time/true-time';
import {
  type ModeDeReport,
  type RattrapageRow,
  type SessionQuotaInfo,
  type SessionRow,
  getAbsenceQuotaUsage,
  limiteDeReport,
  sessionQuota,
} from './absence-quota';
import { PLUS_PREVU, type SessionAbsences, examinerDemande, refusDeLaLimite, refusDuCreneau } from './make-up-refusals';

// --- Reading

/** Rejects when more than the quota could not be read. What a request depends on must be true now (`immediate`). */
export async function fetchSessionAbsences(sessionId: string, immediate = false): Promise<SessionAbsences> {
  const actuel: typeof lectureImmediate = immediate ? lectureImmediate : (lecture) => lecture;
  const [[session], renouvellements, lessons] = await Promise.all([
    lignesOuEchec<SessionRow>(
      actuel(
        backendClient.from('sessions').select('weekly_slots, days_per_week, end_date, teacher_id').eq('id', sessionId),
      ),
    ),
    lignesOuEchec(
      actuel(backendClient.from('sessions').select('id').eq('parent_session_id', sessionId).neq('status', 'cancelled')),
    ),
    lignesOuEchec(
      actuel(
        backendClient
          .from('courses')
          .select('id, teacher_id, course_date, original_date, status, absence_kind, note')
          .eq('session_id', sessionId),
      ),
    ),
  ]);
  if (!session) throw new Error('fetchSessionAbsences: no such session');
  const ids = lessons.map(({ id }) => id);
  const [annoncees, demandes] = await Promise.all([
    parTranches(ids, (tranche) =>
      lignesOuEchec<{ course_id: string }>(
        actuel(
          backendClient
            .from('course_reports')
            .select('course_id')
            .eq('type', 'student_absence_advance')
            .in('course_id', tranche),
        ),
      ),
    ).catch(() => null),
    parTranches(ids, (tranche) =>
      lignesOuEchec<RattrapageRow>(
        actuel(
          backendClient
            .from('rattrapage_requests')
            .select('original_course_id, student_id, status, mode')
            .in('original_course_id', tranche)
            .order('created_at', { ascending: false }),
        ),
      ),
    ),
  ]);
  const used =
    annoncees &&
    getAbsenceQuotaUsage(
      lessons,
      annoncees.map(({ course_id }) => course_id),
      demandes,
    );
  const quota = used === null ? null : sessionQuota(session, used);
  return { session, renouvelee: renouvellements.length > 0, lessons, demandes, quota };
}

/** How many absences a session allows, and how many it has. Rejects when that could not be read. */
export async function getSessionQuotaInfo(sessionId: string): Promise<SessionQuotaInfo> {
  const { quota } = await fetchSessionAbsences(sessionId);
  if (!quota) throw new Error('getSessionQuotaInfo: unreadable');
  return quota;
}

// --- Asking

/** What is kept of requests and lessons goes first, then the lists that show them read again. */
function requestsChanged(): void {
  invalidateDedupe('rattrapages:*');
  announceMutation({ table: 'courses' });
  window.dispatchEvent(new Event('requests-changed'));
}

/** A lesson may have been moved, or be planned no more, since the form was opened. */
type ForLesson = Result | Overtaken<string>;

interface CountedAbsence {
  courseId: string;
  /** The start that the student was shown. */
  courseDate: string;
  /** Who will be away: the others in the lesson aren't absent from it. Without it, all for whom the user acts. */
  studentId?: string;
  reason?: string;
}

async function declarer({ courseDate, ...absence }: CountedAbsence): Promise<ForLesson> {
  const cours = () =>
    backendClient.from('courses').select('status, absence_kind, course_date').eq('id', absence.courseId);
  const [stocke] = await rowsNow(cours());
  if (stocke?.status === 'absent_unjustified' && stocke.absence_kind === 'student') return { success: true };
  if (stocke?.status !== 'scheduled') return refusal(PLUS_PREVU);
  const deplace = sinceFilledIn(courseDate, stocke.course_date);
  if (deplace) return deplace;

  if (!(await jetonAcces())) return refusal(enFrancais('Session expirée, reconnecte-toi.', 'signed_out'));
  const reponse = await askSite('POST', '/api/student/declare-absence', absence);
  if (reponse.ok && reponse.answer.ok === true) return { success: true };
  const echec = siteFailure(reponse);
  const declaree = await rowInSpite(echec, () =>
    cours().eq('status', 'absent_unjustified').eq('absence_kind', 'student'),
  );
  return declaree ? { success: true } : echec;
}

/** The lesson is lost and stays counted; the site tells the teacher. */
export async function declareCountedAbsence(absence: CountedAbsence): Promise<ForLesson> {
  const resultat = await declarer(absence).catch(failureOf);
  if (resultat.success) requestsChanged();
  return resultat;
}

export interface DemandeDeRattrapage {
  /** The same for all tries to ask for the same. */
  id: string;
  sessionId: string;
  originalCourseId: string;
  /** The start of the lesson that the student was shown. */
  originalCourseDate?: string;
  /** In whose name it is asked. */
  studentId: string;
  /** Who will be away; without it, all for whom the user acts. */
  absentId?: string;
  /** An ISO instant. */
  requestedDate: string;
  requestedDurationMin: number;
  reason?: string;
  mode: ModeDeReport;
}

/** A refusal in the order of the centre's rules, or null. */
async function verifier(demande: DemandeDeRattrapage, absences: SessionAbsences): Promise<string | null> {
  const { mode, sessionId, requestedDate, requestedDurationMin } = demande;
  const cours = absences.lessons.find(({ id }) => id === demande.originalCourseId);
  const professeur = cours?.teacher_id ?? absences.session.teacher_id;
  const voulu = new Date(requestedDate);
  const { refus, fin } = examinerDemande({ ...demande, voulu }, absences, new Date(trueNow()));
  if (refus || mode === 'end_of_session') return refus;

  if (professeur) {
    const libre = await safeQuery(
      backendClient.rpc('rpc_teacher_slot_is_free', {
        p_teacher_id: professeur,
        p_date: requestedDate,
        p_duration_min: requestedDurationMin,
        p_exclude_session_id: sessionId,
        p_exclude_request_id: null,
      }),
    );
    if (libre.success && libre.data === false) {
      announceMutation({ table: 'courses' }); // no feed tells of other students' lessons: the free times are read again
      return refusDuCreneau(voulu);
    }
  }
  const limite = limiteDeReport(fin);
  return limite && voulu > limite ? refusDeLaLimite(limite) : null;
}

async function envoyer(demande: DemandeDeRattrapage): Promise<ForLesson> {
  const absences = await fetchSessionAbsences(demande.sessionId, true);
  const cours = absences.lessons.find(({ id, status }) => id === demande.originalCourseId && status === 'scheduled');
  const deplace = cours && sinceFilledIn(demande.originalCourseDate ?? cours.course_date, cours.course_date);
  if (deplace) return deplace;
  const refus = await verifier(demande, absences);
  if (refus) return refusal(refus);
  return writeNow(
    backendClient
      .from('rattrapage_requests')
      .insert({
        id: demande.id,
        original_course_id: demande.originalCourseId,
        student_id: demande.studentId,
        requested_date: demande.requestedDate,
        requested_duration_min: demande.requestedDurationMin,
        reason: demande.reason ?? null,
        mode: demande.mode,
      })
      .select('id')
      .single(),
  );
}

async function enregistrer(demande: DemandeDeRattrapage): Promise<ForLesson> {
  const resultat = await envoyer(demande).catch(failureOf);
  if (resultat.success) return resultat;
  const enregistree = await rowInSpite(resultat, () =>
    backendClient.from('rattrapage_requests').select('id').eq('id', demande.id),
  );
  return enregistree ? { success: true } : resultat;
}

/** The network or the site may be gone for a second; a request that nobody accepts holds up all others of its session. */
const SECONDE_CHANCE_MS = 2_500;

/** Whatever the site can't accept by itself waits for the office. False while the site can't say. */
async function faireAccepter({ id, absentId }: DemandeDeRattrapage): Promise<boolean> {
  const { status } = await askSite('POST', '/api/rattrapage/auto-accept', { requestId: id, studentId: absentId });
  requestsChanged();
  return status !== null && isDecision(status);
}

/** The site's answer doesn't tell, and may be lost. */
async function estAcceptee({ id }: DemandeDeRattrapage): Promise<boolean> {
  const lecture = backendClient.from('rattrapage_requests').select('status').eq('id', id).eq('status', 'accepted');
  const lues = await rowsNow(lecture).catch(() => []);
  return lues.length > 0;
}

/** Asks to have a lesson at another time. The office is told; the site accepts what it can by itself. */
export async function requestRattrapage(
  demande: DemandeDeRattrapage,
): Promise<{ success: true; accepted: boolean } | Exclude<ForLesson, { success: true }>> {
  const quoi = demande.mode === 'end_of_session' ? 'Report en fin de session' : 'Demande de rattrapage';
  const motif = demande.reason ? ` (motif : ${demande.reason})` : '';
  const request = requestNotice({
    kind: 'rattrapage',
    studentId: demande.studentId,
    focusId: demande.id,
    details: `${quoi} → ${momentCourtDuBureau(new Date(demande.requestedDate))}${motif}`,
  });
  const avis = { ...request, about: demande.requestedDate };
  const resultat = await writeAndTell<ForLesson>({ table: 'rattrapage_requests', id: demande.id }, avis, () =>
    enregistrer(demande),
  );
  if (!resultat.success) return resultat;

  requestsChanged();
  const repondu = await faireAccepter(demande);
  const accepted = await estAcceptee(demande);
  if (!repondu && !accepted) void wait(SECONDE_CHANCE_MS).then(() => faireAccepter(demande)); // the request stands: nobody waits
  return { success: true, accepted };
}
