import { backendClient } from '../../core/backend-client';
import { estPanneReseau } from '../../core/client/network-failure';
import { type QueryResult, type Result, safeQuery } from '../../core/client/query';
import { lignes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { ecritureImmediate, lectureImmediate } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import type { Metadata } from '../../core/notifications/focus-links';
import { type SiteNotice, writeAndTell } from '../../core/notifications/kept-notices';
import { jourParis } from '../../core/time/paris';
import { type BookRow, invalidateBooksCache } from '../../programme/books/books-service';
import { createEvaluation, updateEvaluation } from '../../programme/evaluations/evaluations-service';
import { partieDExamen, STUDY_PROGRAMS } from '../../programme/levels/study-programs';
import {
  type HomeworkKind,
  homeworkKind,
  type Reception as EtatReception,
  receptionDe,
  type SubmissionRow,
  submittedFiles,
} from '../hand-in/homework';
import { homeworkNotice } from '../hand-in/homework-service';

/** A student's hand-in, as its teacher finds it. */
export interface ReceivedHomework {
  submissionId: string;
  homeworkId: string;
  homeworkTitle: string;
  kind: HomeworkKind;
  subject: string | null;
  pageFrom: number | null;
  pageTo: number | null;
  courseAt: string | null;
  studentId: string;
  studentName: string;
  content: string | null;
  attachmentUrl: string | null;
  attachmentUrls: string[];
  submittedAt: string;
  readAt: string | null;
  reviewerNote: string | null;
  reviewedAt: string | null;
  reviewerAttachmentUrl: string | null;
  /** See `receptionDe`. */
  receptionStatus: EtatReception | null;
  /** Out of 20. */
  score: number | null;
}

interface HomeworkRow {
  id: string;
  title: string | null;
  subject: string | null;
  page_from: number | null;
  page_to: number | null;
  course_at: string | null;
  kind: string | null;
}

const submissions = () => backendClient.from('book_homework_submissions');

/** All that was handed in to a teacher, the latest first. Rejects when it could not be read. */
export async function fetchTeacherReceivedHomeworks(teacherId: string): Promise<ReceivedHomework[]> {
  const lecture = 'fetchTeacherReceivedHomeworks';
  const devoirs = await lignesOuEchec<HomeworkRow>(
    backendClient
      .from('book_homeworks')
      .select('id, title, subject, page_from, page_to, course_at, kind')
      .eq('teacher_id', teacherId),
    lecture,
  );
  const devoirDe = new Map(devoirs.map((devoir) => [devoir.id, devoir]));
  const remises = await parTranches([...devoirDe.keys()], (ids) =>
    lignesOuEchec<SubmissionRow>(submissions().select('*').in('homework_id', ids), lecture),
  );
  const eleves = await parTranches(
    remises.map(({ student_id }) => student_id),
    (ids) =>
      lignes<{ id: string; first_name: string | null; last_name: string | null }>(
        backendClient.from('profiles').select('id, first_name, last_name').in('id', ids),
      ),
  );
  const nomDe = new Map(eleves.map((eleve) => [eleve.id, eleve]));
  return remises
    .sort((a, b) => Date.parse(b.submitted_at) - Date.parse(a.submitted_at))
    .map((remise) => {
      const devoir = devoirDe.get(remise.homework_id)!;
      const eleve = nomDe.get(remise.student_id);
      return {
        submissionId: remise.id,
        homeworkId: devoir.id,
        homeworkTitle: devoir.title || 'Devoir',
        kind: homeworkKind(devoir.kind),
        subject: devoir.subject,
        pageFrom: devoir.page_from,
        pageTo: devoir.page_to,
        courseAt: devoir.course_at,
        studentId: remise.student_id,
        studentName: `${eleve?.first_name || '?'} ${eleve?.last_name ?? ''}`.trim(),
        content: remise.content,
        attachmentUrl: remise.attachment_url,
        attachmentUrls: submittedFiles(remise),
        submittedAt: remise.submitted_at,
        readAt: remise.read_at,
        reviewerNote: remise.reviewer_note,
        reviewedAt: remise.reviewed_at,
        reviewerAttachmentUrl: remise.reviewer_attachment_url,
        receptionStatus: receptionDe(remise),
        score: remise.score,
      };
    });
}

/** The first time that the teacher opens a hand-in; without network it waits. */
export async function markHomeworkSubmissionRead(submissionId: string, teacherId: string): Promise<Result> {
  const lecture = { read_at: new Date().toISOString(), read_by: teacherId };
  return safeQuery(submissions().update(lecture).eq('id', submissionId).is('read_at', null), {
    label: 'markHomeworkSubmissionRead',
  });
}

// --- Reception and correction

const INTROUVABLE = { success: false, error: 'Devoir introuvable.' } as const;

/** One row as the backend has it now. Rejects when it could not be read. */
async function ligne<T>(requete: Parameters<typeof lignesOuEchec>[0] & Parameters<typeof lectureImmediate>[0]) {
  return (await lignesOuEchec<T>(lectureImmediate(requete), 'remise'))[0];
}

const lireRemise = (submissionId: string) =>
  ligne<{ homework_id: string; evaluation_id: string | null }>(
    submissions().select('homework_id, evaluation_id').eq('id', submissionId),
  );

/** The teacher has read the hand-in, too. */
async function noter(submissionId: string, teacherId: string, marques: object, label: string): Promise<Result> {
  const lecture = { read_at: new Date().toISOString(), read_by: teacherId };
  const note = submissions()
    .update({ ...marques, ...lecture })
    .eq('id', submissionId)
    .select('id');
  const res = await safeQuery<{ id: string }[] | null>(ecritureImmediate(note), { label });
  if (!res.success) return res;
  if (!res.data?.length) return INTROUVABLE;
  invalidateBooksCache();
  return { success: true };
}

/** Tells the student what became of the hand-in. */
function avisALEleve(
  studentId: string,
  homeworkId: string,
  { title, body, severity, ...metadata }: { title: string; body: string; severity: string } & Metadata,
): SiteNotice {
  const avis = homeworkNotice(homeworkId, '/my-homework', title, body, metadata);
  return userNotice(studentId, { ...avis, severity });
}

export interface Reception {
  submissionId: string;
  studentId: string;
  teacherId: string;
  status: EtatReception;
}

/** The teacher says whether all files have arrived, and the student is told. */
export async function confirmHomeworkReception({
  submissionId,
  studentId,
  teacherId,
  status,
}: Reception): Promise<Result> {
  let remise: Awaited<ReturnType<typeof lireRemise>>;
  try {
    remise = await lireRemise(submissionId);
  } catch (echec) {
    return { success: false, error: (echec as Error).message };
  }
  if (!remise) return INTROUVABLE;
  const avis =
    status === 'complete'
      ? { severity: 'success', title: 'Devoir bien reçu', body: 'Ton professeur a bien reçu tous tes fichiers.' }
      : {
          severity: 'warning',
          title: 'Fichiers incomplets',
          body: "Ton professeur n'a pas reçu tous tes fichiers — renvoie les fichiers manquants.",
        };
  const reception_at = new Date().toISOString();
  return writeAndTell(
    { table: 'book_homework_submissions', id: submissionId, reception_at },
    avisALEleve(studentId, remise.homework_id, { ...avis, kind: 'homework_reception', status }),
    () => {
      const reception = { reception_status: status, reception_at, reception_by: teacherId };
      return noter(submissionId, teacherId, reception, 'confirmHomeworkReception');
    },
  );
}

export interface Review {
  submissionId: string;
  teacherId: string;
  studentId: string;
  note: string;
  /** Left out, the stored file stays. */
  reviewerAttachmentUrl?: string | null;
  /** Out of 20; without one the stored mark stays. */
  score?: number | null;
}

interface Travail {
  homeworkId: string;
  devoir: Record<'title' | 'kind' | 'subject' | 'book_id' | 'exam_part', string | null>;
  livre?: BookRow;
  /** The exam that an earlier correction has put among the student's evaluations. */
  evaluationId?: string;
}

/** All that a correction depends on; null when there is no such hand-in. Rejects when it could not be read. */
async function lireTravail(submissionId: string): Promise<Travail | null> {
  const remise = await lireRemise(submissionId);
  if (!remise) return null;
  const homeworkId = remise.homework_id;
  const devoir = await ligne<Travail['devoir']>(
    backendClient.from('book_homeworks').select('title, kind, subject, book_id, exam_part').eq('id', homeworkId),
  );
  if (devoir?.kind !== 'examen') return devoir ? { homeworkId, devoir } : null;
  const evaluation = await ligne<{ id: string }>(
    backendClient
      .from('student_evaluations')
      .select('id')
      .eq('id', remise.evaluation_id ?? submissionId),
  );
  const livre = devoir.book_id
    ? await ligne<BookRow>(backendClient.from('books').select('*').eq('id', devoir.book_id))
    : undefined;
  return { homeworkId, devoir, livre, evaluationId: evaluation?.id };
}

/** Puts the mark of an exam among the student's evaluations, once however often it is marked; gives that one's id. */
async function reportTestScoreToEvaluation(
  { submissionId, teacherId, studentId }: Review,
  { devoir, livre, evaluationId }: Travail,
  writtenScore: number,
  note: string,
): Promise<QueryResult<string>> {
  const examPart = devoir.exam_part === 'level_exam' ? 'full' : (partieDExamen(devoir.exam_part) ?? undefined);
  const comment = `Test : ${devoir.title || 'évaluation'}${note && ` — ${note}`}`;
  const corrigee = { writtenScore, comment, examPart };
  if (evaluationId) {
    const mise = await updateEvaluation(evaluationId, corrigee);
    return mise.success ? { success: true, data: evaluationId } : mise;
  }
  const categorie = livre?.category;
  const programme = STUDY_PROGRAMS.find(({ id, fr, ar, en }) => categorie && [id, fr, ar, en].includes(categorie));
  return createEvaluation({
    ...corrigee,
    id: submissionId, // so that two tries can't make two of one hand-in
    studentId,
    teacherId,
    programId: programme?.id ?? 'other',
    programLabel: programme ? null : categorie || devoir.subject,
    level: livre?.level ?? null,
    examDate: jourParis(new Date()),
  });
}

/** The teacher's remark, corrected file and mark. The mark of an exam also counts among the student's evaluations. */
export async function teacherReviewSubmission(review: Review): Promise<Result> {
  const { submissionId, teacherId, studentId, reviewerAttachmentUrl, score = null } = review;
  const note = review.note.trim();
  let travail: Travail | null;
  try {
    travail = await lireTravail(submissionId);
  } catch (echec) {
    return { success: false, error: (echec as Error).message };
  }
  if (!travail) return INTROUVABLE;
  const examen = travail.devoir.kind === 'examen';
  // Before the hand-in says that it is marked: after a failure here the teacher tries again, and nothing is missing.
  const copie = examen && score !== null ? await reportTestScoreToEvaluation(review, travail, score, note) : null;
  if (copie && !copie.success) {
    if (estPanneReseau(copie.error)) return copie;
    console.error('[books] report test score → evaluation failed:', copie.error);
  }

  const reviewed_at = new Date().toISOString();
  const correction = {
    reviewed_by: teacherId,
    reviewed_at,
    reviewer_note: note || null,
    ...(reviewerAttachmentUrl !== undefined && { reviewer_attachment_url: reviewerAttachmentUrl || null }),
    ...(score !== null && { score }),
    ...(copie?.success && { evaluation_id: copie.data }),
  };
  const corriger = () => noter(submissionId, teacherId, correction, 'teacherReviewSubmission');
  if (!note && !reviewerAttachmentUrl && score === null) return corriger();
  const mark = score === null ? '' : `Note : ${score}/20. `;
  const avis = avisALEleve(studentId, travail.homeworkId, {
    severity: 'info',
    title: `${examen ? 'Examen' : 'Devoir'} corrigé par ton professeur`,
    body: mark + (note.slice(0, 120) || 'Ton travail a été corrigé.'),
    kind: 'homework_review',
  });
  return writeAndTell({ table: 'book_homework_submissions', id: submissionId, reviewed_at }, avis, corriger);
}
