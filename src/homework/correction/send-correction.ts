import { backendClient } from '../../core/backend-client';
import { jetonAcces } from '../../core/client/access-token';
import { askSite } from '../../core/client/ask-site';
import { sansRelache } from '../../core/client/essential-code';
import { type Failure, refusal, siteFailure } from '../../core/client/failure';
import { newUuid, type Result } from '../../core/client/query';
import { enFrancais } from '../../core/client/refusals';
import { FILE_LIMIT } from '../../core/client/timed-request';
import { readNow, writeNow } from '../../core/client/write-now';
import { forget, keepAtAnyRate, readKeptRecord } from '../../core/device-storage';
import { type UploadResult, uploadToPlace } from '../../core/files/upload';
import { userNotice } from '../../core/notifications/create-notifications';
import { withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { type ToldRow, writeAndTell } from '../../core/notifications/kept-notices';
import { overtaken, type Overtaken } from '../../core/offline/since-filled-in';
import { hashOf } from '../../core/text/text-hash';
import { jourParis } from '../../core/time/paris';
import { s } from '../../l10n/counts';
import { readAnnotations } from '../marks/stored-marks';
import { memeInstant, repondueLe, reponseA } from '../records/answers';
import { type SubmissionRow, WITH_RETURNS } from '../records/homework';
import { changeHandIn, mapSubmission } from '../records/homework-service';
import {
  type CorrectionKind,
  type CorrectionSendPayload,
  type DocumentCorrection,
  mapDocumentCorrection,
} from './document-correction';

export interface CorrectionSendRequest extends Omit<CorrectionSendPayload, 'note'> {
  kind: CorrectionKind;
  /** The student's hand-in. */
  sourceId: string;
  studentId: string;
  teacher: { id: string; name: string };
  title: string;
  note?: string;
  /** See `repondueLe`: of the answer that the teacher has seen. */
  seenAnswerAt: string | null;
  /** The student's page that the notice opens. */
  studentLink: string;
  exam?: { homeworkId?: string | null; subject?: string | null; examDate?: string | null };
  /** Of the notice. */
  lang?: string;
}

/** What all tries of one correction share, so that a lost answer doubles nothing. */
interface Attempt {
  /** Stands for the marks, the turns and the remark: changed ones make another correction. */
  print: string;
  id: string;
  examId: string;
  /** The uploaded PDF. */
  url?: string;
  /** That of a try before the marks were changed: it may have arrived. */
  earlierUrl?: string;
}

const attemptKey = (sourceId: string) => `nuvrel:correction:${sourceId}`;

function attemptOf(request: CorrectionSendRequest): Attempt {
  const { sourceId, pages, annotations, rotations, note = '' } = request;
  // Marks that come back from the device are the same, though written in another order.
  const marks = readAnnotations(annotations);
  const done = pages.map(({ index, sourceUrl }) => [sourceUrl, marks[index] ?? [], rotations[index] ?? 0]);
  const text = JSON.stringify([done, note.trim()]);
  const print = `${text.length}:${hashOf(text)}`;
  const kept = readKeptRecord(attemptKey(sourceId)) as Partial<Attempt> | null;
  const attempt = { print, id: newUuid(), examId: newUuid() };
  return kept?.print === print ? { ...attempt, ...kept } : { ...attempt, earlierUrl: kept?.url ?? kept?.earlierUrl };
}

/** It came from this device, which hasn't heard yet that it has arrived. */
export function wasTriedHere({ sourceId, correctedUrl }: DocumentCorrection): boolean {
  const kept = readKeptRecord(attemptKey(sourceId ?? '')) as Partial<Attempt> | null;
  return kept !== null && [kept.url, kept.earlierUrl].includes(correctedUrl ?? '');
}

/**
 * When the work was handed in, and when it was corrected. Drawing and sending its pages takes minutes on a slow line: what
 * the student or another device has done meanwhile counts, a paper that went back by photo, too.
 */
async function timesOf(request: CorrectionSendRequest, { url, earlierUrl }: Attempt) {
  const { sourceId, originalUrls, seenAnswerAt } = request;
  const read = await readNow(backendClient.from('book_homework_submissions').select(WITH_RETURNS).eq('id', sourceId));
  if (!read.success) return read;
  const [handIn] = read.data ?? [];
  if (!handIn) return refusal(enFrancais('Devoir introuvable.', 'gone'));
  const { reviewedAt, returnedAt, reviewerAttachmentUrl: returned } = mapSubmission(handIn);
  const arrived = returned !== null && [url, earlierUrl].includes(returned); // an earlier try, without its answer
  const answerAt = repondueLe({ reviewedAt, returnedAt });
  if (!arrived && !memeInstant(seenAnswerAt, answerAt)) return overtaken(answerAt);
  return { success: true, handIn, at: reponseA(handIn, originalUrls) } as const;
}

export type Sent = { success: true; correction: DocumentCorrection } | Failure | Overtaken<string | null>;

/**
 * Sends the work back with the marks on it, and tells the student once all of it is written. Who wouldn't know that it
 * was corrected meanwhile on another device is told so first. Pages or an answer that come in that very moment have it
 * looked at once more: it is older than those pages.
 */
export async function sendCorrection(request: CorrectionSendRequest): Promise<Sent> {
  const { kind, sourceId, studentId } = request;
  const attempt = attemptOf(request);
  const key = attemptKey(sourceId);
  keepAtAnyRate(key, attempt);
  if (!attempt.url) {
    const sent = await buildAndUpload(request);
    if (!sent.success) return sent;
    attempt.url = sent.url;
    keepAtAnyRate(key, attempt);
  }
  const { url } = attempt;
  // The last thing to be written: where it stands, the rest does too.
  const last: ToldRow =
    kind === 'exam'
      ? { table: 'corrected_exams', id: attempt.examId }
      : { table: 'book_homework_submissions', id: sourceId, reviewer_attachment_url: url };
  async function tryOnce(): Promise<Sent> {
    const times = await timesOf(request, attempt);
    if (!times.success) return times;
    return writeAndTell(last, userNotice(studentId, noticeOf(request, attempt)), () =>
      write(request, attempt, { url, ...times }),
    );
  }
  let written = await tryOnce();
  const crossed = !written.success && written.code === 'changed' && !('now' in written);
  if (crossed) written = await tryOnce();
  if (written.success) forget(key);
  return written;
}

const annotatedPdf = sansRelache(() => import('./annotated-pdf'));

async function buildAndUpload(request: CorrectionSendRequest): Promise<UploadResult> {
  const { pages, annotations, rotations, studentId } = request;
  if (!(await jetonAcces())) return refusal(enFrancais('Session expirée', 'signed_out'));
  // Asked for first: without network, or without the right to, the pages needn't be drawn.
  const place = await askSite('POST', '/api/corrections/upload', { studentId });
  if (!place.ok) return siteFailure(place);
  const { buildAnnotatedPdf } = await annotatedPdf();
  let pdf: Blob;
  try {
    pdf = await buildAnnotatedPdf(pages, annotations, { rotations });
  } catch (error) {
    console.error('[corrections] PDF impossible :', error);
    return refusal(enFrancais('Impossible de construire le PDF', 'impossible'));
  }
  return uploadToPlace(place, pdf, 'corrections');
}

async function write(
  request: CorrectionSendRequest,
  { id, examId }: Attempt,
  { url, at, handIn }: { url: string; at: string; handIn: SubmissionRow },
) {
  const { kind, sourceId, studentId, teacher, title, exam } = request;
  const { submitted_at: submittedAt } = handIn;
  const note = request.note?.trim() || null;
  const author = { student_id: studentId, teacher_id: teacher.id, teacher_name: teacher.name };
  const row = {
    id,
    kind,
    source_id: sourceId,
    ...author,
    title,
    original_urls: request.originalUrls,
    page_count: request.pages.length,
    annotations: request.annotations,
    corrected_url: url,
    note,
    submitted_at: submittedAt,
    corrected_at: at,
    sent_at: at,
  };
  const noted = await writeNow(
    backendClient.from('document_corrections').insert(row).select('id, created_at').single(),
    FILE_LIMIT, // five minutes of handwriting weigh as much as a photo
  );
  // The id stands for these very marks and words: where it is taken, an earlier try has arrived.
  if (!noted.success && noted.code !== 'duplicate') return noted;

  const review = { reviewed_by: teacher.id, reviewed_at: at, reviewer_attachment_url: url };
  // Without a new remark the earlier one stays.
  const reviewed = await changeHandIn(handIn, { ...review, ...(note && { reviewer_note: note }) });
  if (!reviewed.success) return reviewed;

  const returned = kind === 'exam' ? await returnExam() : ({ success: true } as const);
  if (!returned.success && returned.code !== 'duplicate') return returned;
  const correction = mapDocumentCorrection({
    created_at: at,
    viewed_at: null,
    ...row,
    ...(noted.success && noted.data),
  });
  return { success: true, correction } as const;

  function returnExam(): Promise<Result> {
    const copy = {
      id: examId,
      ...author,
      homework_id: exam?.homeworkId ?? null,
      submission_id: sourceId,
      subject: exam?.subject ?? null,
      title,
      exam_date: exam?.examDate || jourParis(new Date(submittedAt)),
      photo_urls: [url],
      teacher_note: note,
      sent_at: at,
    };
    return writeNow(backendClient.from('corrected_exams').insert(copy));
  }
}

// --- The notice

const NOTICES: Record<string, (name: string, pages: number) => [title: string, body: string]> = {
  fr: (name, pages) => [
    '✅ Corrigé et renvoyé : ',
    `${name} a corrigé votre travail (${pages} page${s(pages)}). Ouvrez-le pour voir les annotations.`,
  ],
  en: (name, pages) => [
    '✅ Corrected: ',
    `${name} has corrected your work (${pages} page${s(pages)}). Open it to see the annotations.`,
  ],
  ar: (name, pages) => ['✅ تم التصحيح: ', `صحّح ${name} عملك (${pages} صفحة). افتحه لرؤية الملاحظات.`],
  ru: (name, pages) => [
    '✅ Проверено: ',
    `${name} проверил(а) вашу работу (${pages} стр.). Откройте, чтобы увидеть пометки.`,
  ],
};

function noticeOf(request: CorrectionSendRequest, { id, examId }: Attempt) {
  const { kind, sourceId, teacher, pages, title, lang = 'fr', studentLink } = request;
  const [start, body] = (NOTICES[lang] ?? NOTICES.fr!)(teacher.name, pages.length);
  return {
    category: 'course',
    severity: 'success',
    title: start + title,
    body,
    link: withFocus(studentLink, kind === 'exam' ? examId : id),
    metadata: withFocusMeta({ document_correction: id, kind, source_id: sourceId }, id, 'document_correction'),
  };
}
