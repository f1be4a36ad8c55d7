import { jourParis } from '../../core/time/paris';
import { etatExamen, type EtapeExamen, type EtatExamen } from '../../l10n/exams';
import type { StudentHomework } from '../hand-in/homework';
import type { CorrectedExam } from './corrected-exams';

/** An exam as its student follows it, from the teacher's plan to the corrected copy. */
export interface StudentExam {
  id: string;
  etat: EtatExamen;
  /** Null for an exam held on paper in class: there is only the copy that came back. */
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

export function buildStudentExam(
  homework: StudentHomework,
  copy: CorrectedExam | null,
  maintenant = new Date(),
): StudentExam {
  const { id, courseAt, mySubmission: handIn } = homework;
  const reviewed = handIn?.reviewedAt || handIn?.reviewerNote;
  const etape: EtapeExamen = copy || reviewed ? 'corrige' : handIn ? 'rendu' : 'a_faire';
  return {
    id,
    etat: etatExamen({ etape, courseAt, maintenant }),
    homework,
    copy,
    day: copy?.examDate ?? dayOf(handIn?.submittedAt ?? courseAt),
    begun: Date.parse(courseAt ?? '') <= maintenant.getTime(),
    score: handIn?.score ?? null,
    remark: handIn?.reviewerNote ?? copy?.teacherNote ?? null,
    corrected: copy?.photoUrls ?? (handIn?.reviewerAttachmentUrl ? [handIn.reviewerAttachmentUrl] : []),
  };
}

/** A student's exams, the newest first. */
export function studentExams(
  homeworks: readonly StudentHomework[],
  copies: readonly CorrectedExam[],
  maintenant = new Date(),
): StudentExam[] {
  const newestFirst = copies.toSorted((a, b) => Date.parse(b.sentAt) - Date.parse(a.sentAt));
  const exams = homeworks
    .filter(({ kind }) => kind === 'examen')
    .map((homework) => ({
      at: homework.createdAt,
      exam: buildStudentExam(homework, newestFirst.find((copy) => copy.homeworkId === homework.id) ?? null, maintenant),
    }));
  const onPaper = newestFirst
    .filter(({ homeworkId }) => !homeworkId)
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
