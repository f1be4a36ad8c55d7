import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { etatExamen, type EtapeExamen, type EtatExamen } from '../../l10n/exams';
import { depuis, estRevue, isCorrected } from './answers';
import type { CorrectedExam } from './corrected-exams';
import type { HomeworkSubmission, StudentHomework } from './homework';

/** An exam as its student follows it, from the teacher's plan to the corrected copy. */
export interface StudentExam {
  id: string;
  etat: EtatExamen;
  /** Null for a paper from class that stands alone: there is only the copy that came back. */
  homework: StudentHomework | null;
  /** The newest corrected copy. */
  copy: CorrectedExam | null;
  /** A day: when it is or was taken, as far as that is known. */
  day: string | null;
  /** Its lesson has begun. */
  begun: boolean;
  /** Out of 20. */
  score: number | null;
  remark: string | null;
  /** The stored addresses of the corrected pages. */
  corrected: string[];
}

const dayOf = (instant: string | null | undefined) => (instant ? jourParis(new Date(instant)) : null);

/**
 * The copy of an exam that went back last. A paper that a colleague gave back in class stands alone beside the review of what
 * was handed in: each teacher has said something else.
 */
export function latestCopy(
  copies: readonly CorrectedExam[],
  { id, mySubmission: handIn }: Pick<StudentHomework, 'id' | 'mySubmission'>,
): CorrectedExam | null {
  const reviewer = handIn && estRevue(handIn, 'examen') ? handIn.reviewedBy : null;
  const own = copies.filter(
    (copy) => copy.homeworkId === id && (copy.submissionId || !reviewer || copy.teacherId === reviewer),
  );
  return own.sort((a, b) => Date.parse(b.sentAt) - Date.parse(a.sentAt))[0] ?? null;
}

/** The same work, whose hand-in knows of the corrected copy that went back. */
export function withReturn(homework: StudentHomework, copy: CorrectedExam | null): StudentHomework {
  const { mySubmission } = homework;
  if (!mySubmission || !copy) return homework;
  return { ...homework, mySubmission: { ...mySubmission, returnedAt: copy.sentAt, returnedUrl: copy.photoUrls[0] } };
}

export function buildStudentExam(
  given: StudentHomework,
  copy: CorrectedExam | null,
  maintenant = new Date(trueNow()),
): StudentExam {
  const homework = withReturn(given, copy);
  const { id, courseAt, mySubmission: handIn } = homework;
  const answered = handIn ? isCorrected(handIn, 'examen') : copy !== null;
  const etape: EtapeExamen = answered ? 'corrige' : handIn ? 'rendu' : 'a_faire';
  return {
    id,
    etat: etatExamen({ etape, courseAt, maintenant }),
    homework,
    copy,
    day: copy?.examDate ?? dayOf(handIn?.submittedAt ?? courseAt),
    begun: Date.parse(courseAt ?? '') <= maintenant.getTime(),
    score: handIn?.score ?? null,
    remark: lastRemark(handIn, copy),
    corrected: copy?.photoUrls ?? (handIn?.reviewerAttachmentUrl ? [handIn.reviewerAttachmentUrl] : []),
  };
}

/** What the teacher said last. */
function lastRemark(handIn: HomeworkSubmission | null, copy: CorrectedExam | null): string | null {
  if (!handIn || !copy) return handIn?.reviewerNote ?? copy?.teacherNote ?? null;
  // That of a copy marked in the app stands with the hand-in, where it may have been changed or taken back since.
  if (handIn.reviewerAttachmentUrl === copy.photoUrls[0]) return handIn.reviewerNote;
  const remarks = [copy.teacherNote, handIn.reviewerNote];
  if (depuis(copy.sentAt, handIn.reviewedAt)) remarks.reverse();
  return remarks.find(Boolean) ?? null;
}

/** A student's exams, the newest first. */
export function studentExams(
  homeworks: readonly StudentHomework[],
  copies: readonly CorrectedExam[],
  maintenant = new Date(trueNow()),
): StudentExam[] {
  const exams = homeworks
    .filter(({ kind }) => kind === 'examen')
    .map((homework) => ({
      at: homework.createdAt,
      exam: buildStudentExam(homework, latestCopy(copies, homework), maintenant),
    }));
  // Two teachers may send one back for the same exam: neither sees the other's.
  const shown = new Set(exams.map(({ exam }) => exam.copy));
  const onPaper = copies
    .filter((copy) => !copy.homeworkId || (!copy.submissionId && !shown.has(copy)))
    .map((copy) => ({
      at: copy.sentAt,
      exam: {
        id: copy.id,
        etat: 'corrige' as const,
        homework: null,
        copy,
        day: copy.examDate,
        begun: true,
        score: null,
        remark: copy.teacherNote,
        corrected: copy.photoUrls,
      },
    }));
  return [...exams, ...onPaper].sort((a, b) => Date.parse(b.at) - Date.parse(a.at)).map(({ exam }) => exam);
}

/** Those of a subject that wait for their paper: their lesson has begun. */
export function waitingExams(exams: readonly StudentExam[], ofSubject: (subject?: string | null) => boolean) {
  return exams.filter(({ etat, begun, homework }) => etat === 'a_passer' && begun && ofSubject(homework?.subject));
}
