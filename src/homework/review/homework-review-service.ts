import { backendClient } from '../../core/backend-client';
import { Failed, type Failure, failureOf, refusal } from '../../core/client/failure';
import { type QueryResult, type Result, safeQuery } from '../../core/client/query';
import { lignesAnnexes, lignesOuEchec, parTranches, type RowsRequest } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { type Call, rowsNow } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import type { Metadata } from '../../core/notifications/focus-links';
import { type SiteNotice, writeAndTell } from '../../core/notifications/kept-notices';
import { overtaken, type Overtaken } from '../../core/offline/since-filled-in';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import type { BookRow } from '../../programme/books/books-service';
import {
  createEvaluation,
  fetchEvaluation,
  fetchStudentProgramLevel,
  writeEvaluation,
} from '../../programme/grades/evaluations-service';
import { feraitPasser } from '../../programme/grades/level-exams';
import { niveauNuvrelDe, partieDExamen, STUDY_PROGRAMS } from '../../programme/levels/study-programs';
import { apresRemise, memeInstant, pagesEnPlus, receptionDe } from '../records/answers';
import { homeworkKind, type Reception, type SubmissionRow, submittedFiles, WITH_RETURNS } from '../records/homework';
import { changeHandIn, HAND_IN_CHANGED, homeworkNotice, mapSubmission } from '../records/homework-service';
import { niveauExamen } from '../records/titles';
import type { ReceivedHomework } from './received-homework';

const submissions = () => backendClient.from('book_homework_submissions');

/** All that was handed in to a teacher, the latest first. Rejects when it could not be read. */
export async function fetchTeacherReceivedHomeworks(teacherId: string): Promise<ReceivedHomework[]> {
  const devoirs = await lignesOuEchec(
    backendClient
      .from('book_homeworks')
      .select('id, title, subject, page_from, page_to, course_at, kind')
      .eq('teacher_id', teacherId),
  );
  const devoirDe = new Map(devoirs.map((devoir) => [devoir.id, devoir]));
  const remises = await parTranches([...devoirDe.keys()], (ids) =>
    lignesOuEchec(submissions().select(WITH_RETURNS).in('homework_id', ids)),
  );
  const eleves = await parTranches(
    remises.map(({ student_id }) => student_id),
    (ids) => lignesAnnexes(backendClient.from('profiles').select('id, first_name, last_name').in('id', ids)),
  );
  const nomDe = new Map(eleves.map((eleve) => [eleve.id, eleve]));
  return remises
    .sort((a, b) => Date.parse(b.submitted_at) - Date.parse(a.submitted_at))
    .map((remise) => {
      const devoir = devoirDe.get(remise.homework_id)!;
      const eleve = nomDe.get(remise.student_id);
      const { id: submissionId, ...rendu } = mapSubmission(remise);
      return {
        ...rendu,
        submissionId,
        homeworkId: devoir.id,
        homeworkTitle: devoir.title || 'Devoir',
        kind: homeworkKind(devoir.kind),
        subject: devoir.subject,
        pageFrom: devoir.page_from,
        pageTo: devoir.page_to,
        courseAt: devoir.course_at,
        studentId: remise.student_id,
        studentName: `${eleve?.first_name || '?'} ${eleve?.last_name ?? ''}`.trim(),
        readAt: remise.read_at,
        evaluationId: remise.evaluation_id,
      };
    });
}

/** The first time that the teacher opens a hand-in, or pages that have come since; without network it waits. */
export async function markHomeworkSubmissionRead(
  { submissionId, submittedAt }: Pick<ReceivedHomework, 'submissionId' | 'submittedAt'>,
  teacherId: string,
): Promise<Result> {
  const lecture = { read_at: apresRemise(submittedAt), read_by: teacherId };
  const ouverte = { id: submissionId, submitted_at: submittedAt };
  return safeQuery(submissions().update(lecture).match(ouverte).is('read_at', null));
}

// --- Reception and correction

const INTROUVABLE = refusal(enFrancais('Devoir introuvable.', 'gone'));

/** One row as the backend has it now. Rejects when it could not be read. */
async function ligne<T>(requete: RowsRequest<T> & Call) {
  return (await rowsNow(requete))[0];
}

const lireRemise = (submissionId: string) => ligne(submissions().select('*').eq('id', submissionId));

/** Tells the student what became of the hand-in. */
function avisALEleve(
  studentId: string,
  homeworkId: string,
  { title, body, severity, ...metadata }: { title: string; body: string; severity: string } & Metadata,
): SiteNotice {
  const avis = homeworkNotice(homeworkId, '/my-homework', title, body, metadata);
  return userNotice(studentId, { ...avis, severity });
}

export interface NewReception {
  submissionId: string;
  studentId: string;
  teacherId: string;
  status: Reception;
  /** The student's pages that the teacher has seen. */
  pages: readonly string[];
}

/** The teacher says whether all files have arrived, and the student is told. More pages since then: the teacher looks first. */
export async function confirmHomeworkReception({
  submissionId,
  studentId,
  teacherId,
  status,
  pages,
}: NewReception): Promise<Result | Overtaken<string[]>> {
  let remise: SubmissionRow | undefined;
  try {
    remise = await lireRemise(submissionId);
  } catch (echec) {
    return failureOf(echec);
  }
  if (!remise) return INTROUVABLE;
  const dite = receptionDe(remise);
  // An earlier try had arrived, or another device was faster: the student is told by it.
  if (dite) return dite === status ? { success: true } : HAND_IN_CHANGED;
  if (pagesEnPlus(remise, pages)) return overtaken(submittedFiles(remise));
  const avis =
    status === 'complete'
      ? { severity: 'success', title: 'Devoir bien reçu', body: 'Ton professeur a bien reçu tous tes fichiers.' }
      : {
          severity: 'warning',
          title: 'Fichiers incomplets',
          body: "Ton professeur n'a pas reçu tous tes fichiers — renvoie les fichiers manquants.",
        };
  const reception_at = apresRemise(remise.submitted_at);
  return writeAndTell<Result>(
    { table: 'book_homework_submissions', id: submissionId, reception_at },
    avisALEleve(studentId, remise.homework_id, { ...avis, kind: 'homework_reception', status }),
    () => {
      const reception = { reception_status: status, reception_at, reception_by: teacherId };
      return changeHandIn(remise, { ...reception, read_by: teacherId, read_at: reception_at });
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
  /** When the correction was written that the teacher has seen. */
  seenReviewedAt: string | null;
  /** The student's pages that the teacher has seen. */
  pages: readonly string[];
}

/** Tries of a correction that had no answer, with their times: one may have arrived. */
const essais = new Map<string, Map<string, string>>();

interface Travail {
  remise: SubmissionRow;
  devoir: Record<'title' | 'kind' | 'subject' | 'book_id' | 'exam_program' | 'exam_level' | 'exam_part', string | null>;
  livre?: BookRow;
  /** The exam that an earlier correction has put among the student's evaluations. */
  evaluationId?: string;
}

/** All that a correction depends on; null when there is no such hand-in. Rejects when it could not be read. */
async function lireTravail(submissionId: string): Promise<Travail | null> {
  const remise = await lireRemise(submissionId);
  if (!remise) return null;
  const devoir = await ligne<Travail['devoir']>(
    backendClient
      .from('book_homeworks')
      .select('title, kind, subject, book_id, exam_program, exam_level, exam_part')
      .eq('id', remise.homework_id),
  );
  if (devoir?.kind !== 'examen') return devoir ? { remise, devoir } : null;
  const evaluation = await ligne(
    backendClient
      .from('student_evaluations')
      .select('id')
      .eq('id', remise.evaluation_id ?? submissionId),
  );
  const livre = devoir.book_id
    ? await ligne(backendClient.from('books').select('*').eq('id', devoir.book_id))
    : undefined;
  return { remise, devoir, livre, evaluationId: evaluation?.id };
}

/** Puts the mark of an exam among the student's evaluations, once however often it is marked; gives that one's id. */
async function reportTestScoreToEvaluation(
  review: Review,
  { devoir, livre, evaluationId }: Travail,
  note: string,
): Promise<QueryResult<string>> {
  const { submissionId, teacherId, studentId } = review;
  const { exam_program, exam_level: examLevel, exam_part } = devoir;
  // A level exam says itself which level it closes: its paper may be filed under a subject, or there may be none.
  const niveau = exam_program === 'nuvrel' ? niveauNuvrelDe(niveauExamen({ kind: 'examen', examLevel })) : null;
  const entier = exam_part === 'level_exam' || (niveau !== null && !exam_part);
  const examPart = entier ? 'full' : (partieDExamen(exam_part) ?? undefined);
  const comment = `Test : ${devoir.title || 'évaluation'}${note && ` — ${note}`}`;
  const corrigee = { writtenScore: review.score ?? undefined, comment, examPart };
  if (evaluationId) {
    const mise = await writeEvaluation(evaluationId, corrigee); // the hand-in gets its mark with the rest of the review
    return mise.success ? { success: true, data: evaluationId } : mise;
  }
  const categorie = niveau ? 'nuvrel' : livre?.category;
  const programme = STUDY_PROGRAMS.find(({ id, fr, ar, en }) => categorie && [id, fr, ar, en].includes(categorie));
  return createEvaluation({
    ...corrigee,
    id: submissionId, // so that two tries can't make two of one hand-in
    studentId,
    teacherId,
    programId: programme?.id ?? 'other',
    programLabel: programme ? null : categorie || devoir.subject,
    level: niveau ?? livre?.level ?? null,
    examDate: jourParis(new Date(trueNow())),
  });
}

/**
 * The teacher's remark, corrected file and mark. The mark of an exam also counts among the student's evaluations.
 * `told` says whether there was something to tell the student. More pages since then: the teacher looks first.
 */
export async function teacherReviewSubmission(
  review: Review,
): Promise<{ success: true; reviewedAt: string; told: boolean } | Failure | Overtaken<string[]>> {
  const { submissionId, teacherId, studentId, reviewerAttachmentUrl, score = null, seenReviewedAt, pages } = review;
  const note = review.note.trim();
  let travail: Travail | null;
  try {
    travail = await lireTravail(submissionId);
  } catch (echec) {
    return failureOf(echec);
  }
  if (!travail) return INTROUVABLE;
  const { remise, devoir } = travail;
  const deja = essais.get(submissionId) ?? new Map<string, string>();
  const connue = [seenReviewedAt, ...deja.values()].some((quand) => memeInstant(quand, remise.reviewed_at));
  if (!connue) return HAND_IN_CHANGED;
  if (pagesEnPlus(remise, pages)) return overtaken(submittedFiles(remise));

  const examen = devoir.kind === 'examen';
  // Before the hand-in says that it is marked: after a failure here the teacher tries again, and nothing is missing.
  const compte = examen && (score !== null || travail.evaluationId);
  const copie = compte ? await reportTestScoreToEvaluation(review, travail, note) : null;
  if (copie && !copie.success) return copie;

  const dit = {
    reviewer_note: note || null,
    ...(reviewerAttachmentUrl !== undefined && { reviewer_attachment_url: reviewerAttachmentUrl || null }),
    ...(score !== null && { score }),
  };
  // The same words keep their time in all tries, so that the student hears of them once.
  const essai = deja.get(JSON.stringify(dit));
  const reviewed_at = apresRemise(remise.submitted_at, essai ? Date.parse(essai) : undefined);
  essais.set(submissionId, deja.set(JSON.stringify(dit), reviewed_at));

  const correction = {
    ...dit,
    reviewed_by: teacherId,
    reviewed_at,
    read_by: teacherId,
    read_at: apresRemise(remise.submitted_at),
    ...(copie && { evaluation_id: copie.data }),
  };
  const corriger = () => changeHandIn(remise, correction);
  const mark = score === null ? '' : `Note : ${score}/20. `;
  const avis = avisALEleve(studentId, remise.homework_id, {
    severity: 'info',
    title: `${examen ? 'Examen' : 'Devoir'} corrigé par ton professeur`,
    body: mark + (note.slice(0, 120) || 'Ton travail a été corrigé.'),
    kind: 'homework_review',
  });
  const told = Boolean(note || reviewerAttachmentUrl || (score !== null && score !== remise.score));
  const ecrit = await (told
    ? writeAndTell({ table: 'book_homework_submissions', id: submissionId, reviewed_at }, avis, corriger)
    : corriger());
  if (!ecrit.success) return ecrit;
  essais.delete(submissionId);
  return { success: true, reviewedAt: reviewed_at, told };
}

/**
 * The student's mark that a teacher has given with a hand-in, where it closes a level: saved once more among the student's
 * marks, it moves the student on. Null where there is nothing to do. Rejects when that could not be read.
 */
export async function fetchMarkToSave(
  { evaluationId, submissionId }: Pick<ReceivedHomework, 'evaluationId' | 'submissionId'>,
  teacherId: string,
): Promise<string | null> {
  const lue = await fetchEvaluation(evaluationId ?? submissionId);
  if (!lue.success) throw new Failed(lue);
  if (lue.data?.teacherId !== teacherId) return null;
  const niveau = await fetchStudentProgramLevel(lue.data.studentId);
  if (!niveau.success) throw new Failed(niveau);
  return feraitPasser(lue.data, niveau.data) ? lue.data.id : null;
}
