/*
 * Reads a student's certificates, requests and acquired levels, and sends a new request to the
 * office. The reads turn database rows into the shapes that the page shows, and throw when they
 * fail. Sending returns a result instead: it first checks the reason, the waiting requests and,
 * for a level certificate, the levels, then writes the row together with a notice to the
 * administrators. The id made by the caller runs through the check, the row and the notice, which
 * lets a send be repeated without asking twice.
 */
import { backendClient } from '../../core/backend-client';
import { failureOf, refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { readNow, writeNow } from '../../core/client/write-now';
import type { NotificationPayload } from '../../core/notifications/create-notifications';
import { withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { type SiteNotice, writeAndTell } from '../../core/notifications/kept-notices';
import { fetchStudentEvaluations } from '../grades/evaluations-service';
import { dateParis, type NiveauAcquis, niveauxAcquisDepuisEvaluations } from '../levels/attestation-parcours';
import { type AttestationLanguage, attestationTypeLabel, type TypeDemandable } from './attestation-types';

/** A document that the office has issued. */
export interface Attestation {
  id: string;
  serial: string;
  /** One of the six types, also one that can't be asked for any more. */
  type: string;
  language: string;
  /** A day */
  issuedOn: string | null;
  /** Opens the document's page on the site. */
  shareToken: string | null;
}

export interface AttestationRequest {
  id: string;
  type: string;
  language: string;
  status: 'pending' | 'done' | 'rejected' | 'cancelled';
  rejectReason: string | null;
  /** A day */
  requestedOn: string | null;
}

/**
 * The picked columns have the same name on both sides and pass through unchanged; those listed
 * here are renamed or merged on the way.
 */
interface AttestationRow extends Pick<Attestation, 'id' | 'serial' | 'type' | 'language'> {
  share_token: string | null;
  doc_date: string | null;
  created_at: string;
}

interface RequestRow extends Pick<AttestationRequest, 'id' | 'type' | 'language' | 'status'> {
  reject_reason: string | null;
  created_at: string;
}

/** The documents that are in force, the newest first. */
export async function fetchStudentAttestations(studentId: string): Promise<Attestation[]> {
  const rows = await lignesOuEchec<AttestationRow>(
    backendClient
      .from('attestations')
      .select('id, serial, type, language, share_token, doc_date, created_at')
      .eq('student_id', studentId)
      .eq('status', 'active')
      .order('created_at', { ascending: false }),
  );
  // A document without a date of its own counts as issued on the day when its row was created. An
  // empty token becomes null, so that the page has a single case in which it shows no link.
  return rows.map(({ share_token, doc_date, created_at, ...reste }) => ({
    ...reste,
    issuedOn: dateParis(doc_date || created_at),
    shareToken: share_token || null,
  }));
}

/**
 * A function and not a constant, so that each query starts from a fresh builder.
 */
const requests = () => backendClient.from('attestation_requests');

/**
 * All requests whatever their status, the newest first, unlike the documents, of which only the
 * active ones are read.
 */
export async function fetchStudentAttestationRequests(studentId: string): Promise<AttestationRequest[]> {
  const rows = await lignesOuEchec<RequestRow>(
    requests()
      .select('id, type, language, status, reject_reason, created_at')
      .eq('student_id', studentId)
      .order('created_at', { ascending: false }),
  );
  return rows.map(({ reject_reason, created_at, ...reste }) => ({
    ...reste,
    rejectReason: reject_reason,
    requestedOn: dateParis(created_at),
  }));
}

/** The levels for which a certificate can be made. */
export async function fetchAcquiredLevels(studentId: string): Promise<NiveauAcquis[]> {
  // A failed read throws here and doesn't pass for "no level"; createAttestationRequest depends on
  // that difference.
  const evaluations = await fetchStudentEvaluations(studentId);
  return niveauxAcquisDepuisEvaluations(
    evaluations.map((evaluation) => ({
      program_id: evaluation.programId,
      program_label: evaluation.programLabel,
      level: evaluation.level,
      exam_date: evaluation.examDate,
      written: evaluation.writtenScore,
      oral: evaluation.oralScore,
      is_level_exam: evaluation.isLevelExam,
      level_validated: evaluation.levelValidated,
      exam_part: evaluation.examPart,
      created_at: evaluation.createdAt,
    })),
  );
}

export interface NewAttestationRequest {
  /** The same for all tries to send the same words. */
  id: string;
  studentId: string;
  studentName: string;
  type: TypeDemandable;
  language: AttestationLanguage;
  /**
   * As typed: createAttestationRequest trims both texts, and turns a blank message into null.
   */
  motif: string;
  message: string;
}

/** Why the app itself refuses a request; the page has the words. */
export type RefusDAttestation = 'motif_required' | 'niveau_non_acquis' | 'already_pending';

/** Asks the office for a certificate. */
export async function createAttestationRequest(demande: NewAttestationRequest): Promise<Result<RefusDAttestation>> {
  const { id, studentId, type, language } = demande;
  const motif = demande.motif.trim();
  const message = demande.message.trim() || null;
  const refus = (code: RefusDAttestation) => refusal('', code);
  // Checked before anything is read, so a missing reason costs no request to the backend.
  if (!motif) return refus('motif_required');

  // A try whose answer was lost may have left this very request.
  const enAttente = await readNow(
    requests().select('id').eq('student_id', studentId).eq('type', type).eq('status', 'pending').neq('id', id).limit(1),
  );
  // If the waiting requests can't be read, nothing is written: a second request of the type might
  // otherwise slip in.
  if (!enAttente.success) return enAttente;
  if (type === 'niveau') {
    // The read throws on failure, and catch turns this into a failure value. The list of levels
    // has no "success" key, so the next line tells the two apart and hands the failure on, rather
    // than saying that no level is acquired.
    const niveaux = await fetchAcquiredLevels(studentId).catch(failureOf);
    if ('success' in niveaux) return niveaux;
    if (niveaux.length === 0) return refus('niveau_non_acquis');
  }
  // Comes after the level check, so a student without a level hears of that first, even with a
  // request waiting.
  if (enAttente.data?.length) return refus('already_pending');

  // The notice is handed over along with the write and names the row by table and id. The row gets
  // the full trimmed texts, while the notice quotes only their beginnings.
  return writeAndTell({ table: 'attestation_requests', id }, officeNotice(demande, motif, message), () =>
    writeNow(requests().insert({ id, student_id: studentId, type, language, motif, message })),
  );
}

/**
 * The notice is written in French whatever language the certificate or the app is in, hence names
 * of its own.
 */
const LANGUES_FR: Record<AttestationLanguage, string> = { fr: 'français', ar: 'arabe', en: 'anglais' };

/** Certificates are made by the administrators, not by the agents. */
function officeNotice(demande: NewAttestationRequest, motif: string, message: string | null): SiteNotice {
  // The request's id goes into the link, the metadata and the task key, so a repeated send speaks
  // of the same task. The reason is cut at 200 characters and the message at 140; without a
  // message its part is left out.
  const { id, studentId, studentName, type, language } = demande;
  const precisions = message ? ` · Précisions : « ${message.slice(0, 140)} »` : '';
  const payload: NotificationPayload = {
    category: 'general',
    severity: 'info',
    title: `📜 Demande d'attestation — ${studentName}`,
    body: `${attestationTypeLabel(type, 'fr')} (document en ${LANGUES_FR[language]}) · Motif : « ${motif.slice(0, 200)} »${precisions}. À générer depuis la fiche de l'élève, onglet Attestations.`,
    link: withFocus(`/fr/students/${studentId}`, id, { section: 'attestations' }),
    metadata: withFocusMeta({ attestation_request: id, student_id: studentId }, id, 'attestation_request'),
    taskKey: `attestation_request:${id}`,
  };
  return { path: '/api/notify/create', body: { roles: ['admin'], payload } };
}
