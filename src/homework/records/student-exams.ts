import type { Course } from '../../core/lessons/course';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { etatExamen, type EtapeExamen, type EtatExamen } from '../../l10n/exams';
import { depuis, isCorrected } from './answers';
import type { CorrectedExam } from './corrected-exams';
import type { HomeworkSubmission, StudentHomework } from './homework';

/** All that was given to a student, and what came of it; the newest first. */
export interface StudentWork {
  homeworks: StudentHomework[];
  papers: CorrectedExam[];
}

// --- Which lesson, and what waits

/** An exam that a teacher has set, and for which no pages were handed in. */
export const isPlanned = ({ kind, createdBy, studentId, mySubmission }: StudentHomework) =>
  kind === 'examen' && createdBy !== studentId && !mySubmission;

type Lesson = Pick<Course, 'id' | 'sessionId' | 'teacherId' | 'date' | 'status' | 'subject' | 'rescheduledToDate'>;

/** A lesson that was moved may begin some seconds beside its new time. */
const SAME_TIME_MS = 60_000;

/**
 * When an exam is sat, and who gives that lesson: the one that it names, wherever that has moved. Where it isn't held, or had
 * begun when the exam was set, the next one of its session, or else of the subject; until there is one, the exam keeps its
 * day. The lessons come in their order.
 */
export function examLesson(
  { courseId, courseAt, createdAt }: Pick<StudentHomework, 'courseId' | 'courseAt' | 'createdAt'>,
  lessons: readonly Lesson[],
): Pick<StudentHomework, 'courseAt' | 'givenBy'> {
  const named = lessons.find(({ id }) => id === courseId);
  if (!named) return { courseAt };
  const itsTime = named.rescheduledToDate ?? named.date;
  const after = Math.max(Date.parse(itsTime) - SAME_TIME_MS, Date.parse(createdAt));
  const held = lessons.filter(
    ({ status, subject, date }) =>
      (status === 'scheduled' || status === 'done') && subject === named.subject && Date.parse(date) > after,
  );
  // Another teacher may give the subject, too.
  const next = held.find(({ sessionId }) => sessionId === named.sessionId) ?? held[0];
  return { courseAt: next?.date ?? itsTime, givenBy: (next ?? named).teacherId };
}

const isAnsweredInClass = ({ id }: StudentHomework, papers: readonly CorrectedExam[]) =>
  papers.some(({ homeworkId, submissionId }) => homeworkId === id && !submissionId);

/** When a level's exam was set again, for who was away: by the id of the one before. The newest work comes first. */
function setAgain(homeworks: readonly StudentHomework[]): ReadonlyMap<string, string> {
  const latest = new Map<string, string>();
  const again = new Map<string, string>();
  for (const { id, createdAt, examProgram, examLevel, examPart, bookId } of homeworks) {
    if (!examLevel) continue;
    const exam = [examProgram, examLevel, examPart, bookId].join();
    const newer = latest.get(exam);
    if (newer) again.set(id, newer);
    latest.set(exam, createdAt);
  }
  return again;
}

/**
 * What a student is asked for, or has handed in. An exam whose paper came back from class is over, and of one that was set
 * again the last is asked for; unless photos for it wait on this device (`isBegun`).
 */
export function askedFor(
  { homeworks, papers }: StudentWork,
  isBegun: (homework: StudentHomework) => boolean,
): StudentHomework[] {
  const again = setAgain(homeworks);
  return homeworks.filter(
    (homework) =>
      homework.mySubmission !== null ||
      isBegun(homework) ||
      !(again.has(homework.id) || isAnsweredInClass(homework, papers)),
  );
}

/**
 * The exams that pages or a paper may be for: their day has come, and nothing has answered them. One that was set again
 * before it was sat has the same day, and is one with it.
 */
export function waitingExams({ homeworks, papers }: StudentWork, maintenant = new Date(trueNow())): StudentHomework[] {
  const again = setAgain(homeworks);
  return homeworks.filter((homework) => {
    const { id, courseAt } = homework;
    const isReplaced = Date.parse(courseAt ?? '') >= Date.parse(again.get(id) ?? '');
    const hasCome = etatExamen({ etape: 'a_faire', courseAt, maintenant }) === 'a_passer';
    return isPlanned(homework) && hasCome && !isReplaced && !isAnsweredInClass(homework, papers);
  });
}

// --- As the student follows them

/** An exam, from the teacher's plan to the corrected copy; or a paper from class, which stands for itself. */
export interface StudentExam {
  /** Of the homework, or of the paper. */
  id: string;
  etat: EtatExamen;
  /** Null for a paper from class that names none. */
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
const recent = (a: string, b: string) => Date.parse(b) - Date.parse(a);

export function buildStudentExam(
  homework: StudentHomework,
  papers: readonly CorrectedExam[],
  maintenant = new Date(trueNow()),
): StudentExam {
  const { id, courseAt, mySubmission: handIn } = homework;
  const own = papers.filter(({ submissionId }) => submissionId && submissionId === handIn?.id);
  const copy = own.sort((a, b) => recent(a.sentAt, b.sentAt))[0] ?? null;
  const etape: EtapeExamen = !handIn ? 'a_faire' : isCorrected(handIn, 'examen') ? 'corrige' : 'rendu';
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
  if (!handIn || !copy) return handIn?.reviewerNote ?? null;
  // That of a copy marked in the app stands with the hand-in, where it may have been changed or taken back since.
  if (handIn.reviewerAttachmentUrl === copy.photoUrls[0]) return handIn.reviewerNote;
  const remarks = [copy.teacherNote, handIn.reviewerNote];
  if (depuis(copy.sentAt, handIn.reviewedAt)) remarks.reverse();
  return remarks.find(Boolean) ?? null;
}

/** A student's exams, the newest first. */
export function studentExams(
  work: StudentWork,
  isBegun: (homework: StudentHomework) => boolean,
  maintenant = new Date(trueNow()),
): StudentExam[] {
  const { homeworks, papers } = work;
  const exams = askedFor(work, isBegun)
    .filter(({ kind }) => kind === 'examen')
    .map((homework) => ({ at: homework.createdAt, exam: buildStudentExam(homework, papers, maintenant) }));
  const fromClass = papers.flatMap((copy) => {
    if (copy.submissionId) return [];
    const homework = homeworks.find(({ id }) => id === copy.homeworkId);
    const exam: StudentExam = {
      id: copy.id,
      etat: 'corrige',
      homework: homework ? { ...homework, mySubmission: null } : null,
      copy,
      day: copy.examDate,
      begun: true,
      score: null,
      remark: copy.teacherNote,
      corrected: copy.photoUrls,
    };
    return [{ at: copy.sentAt, exam }];
  });
  return [...exams, ...fromClass].sort((a, b) => recent(a.at, b.at)).map(({ exam }) => exam);
}
