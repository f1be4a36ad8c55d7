import { trueNow } from '../../core/time/true-time';
import {
  type HomeworkKind,
  type HomeworkSubmission,
  type Reception,
  type StudentHomework,
  type SubmissionRow,
  submittedFiles,
} from './homework';

/** What became of a hand-in, for the student. */
export type HomeworkSubmissionState = 'corrected' | 'incomplete' | 'received' | 'sent';

type Revue = Pick<HomeworkSubmission, 'reviewerNote' | 'reviewerAttachmentUrl' | 'score'>;
type Corrigee = Revue & Pick<HomeworkSubmission, 'reviewedAt' | 'returnedAt' | 'submittedAt'>;

/** Whether two stored times are the same, or both missing: the backend writes them in its own way. */
export function memeInstant(a: string | null, b: string | null): boolean {
  return a === b || (a !== null && b !== null && Date.parse(a) === Date.parse(b));
}

/** Whether one of these came at that time or later: an answer to a hand-in is none to the pages that have come since. */
export function depuis(instant: string, ...dits: (string | null | undefined)[]): boolean {
  return dits.some((quand) => quand && Date.parse(quand) >= Date.parse(instant));
}

/** The teacher's word on the files as it stands now: pages sent after "some are missing" wait for a new one. */
export function receptionDe(
  row: Pick<SubmissionRow, 'reception_status' | 'reception_at' | 'submitted_at'>,
): Reception | null {
  const { reception_status: reception, reception_at: a, submitted_at: remis } = row;
  return reception === 'incomplete' && a && !depuis(remis, a) ? null : reception;
}

/**
 * The time of a hand-in that was first tried then: after all that the teacher has said, for none of it speaks of these pages,
 * whatever the clocks of the phones. Two forms that were both tried before it still have different times.
 */
export function heureDeRemise(tentee: string, dits: readonly (string | null | undefined)[]): string {
  const essai = Date.parse(tentee);
  const apres = dits.map((dit) => (dit ? Date.parse(dit) + 1 + (essai % 1000) : 0));
  return new Date(Math.max(essai, ...apres)).toISOString();
}

/** The time of what the teacher says: never before that of the pages, whatever the clock of the phone that sent them. */
export function apresRemise(submittedAt: string, dit = trueNow()): string {
  return new Date(Math.max(dit, Date.parse(submittedAt))).toISOString();
}

/** Whether pages have come since the teacher looked at a hand-in. */
export function pagesEnPlus(remise: SubmissionRow, vues: readonly string[]): boolean {
  return submittedFiles(remise).some((page) => !vues.includes(page));
}

/** The time of an answer to the pages that the teacher has seen. Any that have come since are newer, and wait for their own. */
export function reponseA(remise: SubmissionRow, vues: readonly string[], dit?: number): string {
  return pagesEnPlus(remise, vues)
    ? new Date(Date.parse(remise.submitted_at) - 1).toISOString()
    : apresRemise(remise.submitted_at, dit);
}

/** Whether the review answers the work: by a remark, by corrected pages, or, for an exam alone, by its mark. */
export function estRevue({ reviewerNote, reviewerAttachmentUrl, score }: Revue, kind: HomeworkKind): boolean {
  return Boolean(reviewerNote || reviewerAttachmentUrl) || (kind === 'examen' && score !== null);
}

/** By the review, or by its paper that went back. */
export function isCorrected(remise: Corrigee, kind: HomeworkKind): boolean {
  const { reviewedAt, returnedAt, submittedAt } = remise;
  return depuis(submittedAt, returnedAt, estRevue(remise, kind) ? (reviewedAt ?? submittedAt) : null);
}

/** When a hand-in was answered last, by a review or by a paper that went back; null when it wasn't. */
export function repondueLe({ reviewedAt, returnedAt }: Pick<HomeworkSubmission, 'reviewedAt' | 'returnedAt'>) {
  return returnedAt && !depuis(returnedAt, reviewedAt) ? returnedAt : reviewedAt;
}

export function etatRemise(remise: HomeworkSubmission, kind: HomeworkKind): HomeworkSubmissionState {
  if (isCorrected(remise, kind)) return 'corrected';
  if (remise.receptionStatus === 'incomplete') return 'incomplete';
  return remise.receptionStatus === 'complete' ? 'received' : 'sent';
}

/** The teacher waits for missing files. A remark or a paper that went back since says that it was corrected without them. */
export function fichiersAttendus(remise: HomeworkSubmission): boolean {
  const { receptionStatus, receptionAt, returnedAt, reviewerNote, reviewedAt } = remise;
  const reponses = [returnedAt, reviewerNote && reviewedAt];
  // Where a phone's clock is ahead, several answers have the time of its pages: better asked than forgotten.
  return receptionStatus === 'incomplete' && reponses.every((dite) => !dite || depuis(dite, receptionAt));
}

export type DevoirRendu = StudentHomework & { mySubmission: HomeworkSubmission };

/** A student's work: what is still to hand in, the newest first, and what was handed in, the last one first. */
export function trierDevoirs(devoirs: readonly StudentHomework[]): {
  aRendre: StudentHomework[];
  rendus: DevoirRendu[];
} {
  const estRendu = (devoir: StudentHomework): devoir is DevoirRendu => devoir.mySubmission !== null;
  const recent = (date: string, autre: string) => Date.parse(autre) - Date.parse(date);
  return {
    aRendre: devoirs.filter((devoir) => !estRendu(devoir)).sort((a, b) => recent(a.createdAt, b.createdAt)),
    rendus: devoirs.filter(estRendu).sort((a, b) => recent(a.mySubmission.submittedAt, b.mySubmission.submittedAt)),
  };
}

/** The stored addresses of all pages that a student has handed in. */
export const pagesRendues = (devoirs: readonly StudentHomework[]) =>
  devoirs.flatMap(({ mySubmission }) => mySubmission?.attachmentUrls ?? []);
