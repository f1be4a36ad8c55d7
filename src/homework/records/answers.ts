import type { HomeworkKind, HomeworkSubmission, StudentHomework } from './homework';

/** What became of a hand-in, for the student. */
export type HomeworkSubmissionState = 'corrected' | 'incomplete' | 'received' | 'sent';

type Revue = Pick<HomeworkSubmission, 'reviewerNote' | 'reviewerAttachmentUrl' | 'score'>;
type Corrigee = Revue & Pick<HomeworkSubmission, 'reviewedAt' | 'returnedAt' | 'submittedAt'>;

/** Whether one of these came at that time or later: an answer to a hand-in is none to the pages that have come since. */
export function depuis(instant: string, ...dits: (string | null | undefined)[]): boolean {
  return dits.some((quand) => quand && Date.parse(quand) >= Date.parse(instant));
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

/** The pages that have come, and when, for the form that hands in more of them. */
export function remisesDe(devoir: Pick<StudentHomework, 'mySubmission'> | null): string[] {
  const remise = devoir?.mySubmission;
  return remise ? [remise.submittedAt, ...remise.attachmentUrls] : [];
}
