import type { SalaryDetailCourse } from './salary-engine';
import type { LessonState } from './salary-texts';

const BY_STATUS: Partial<Record<SalaryDetailCourse['status'], LessonState>> = {
  reported: 'reported',
  cancelled: 'cancelled',
  platform_issue: 'platform',
  paused: 'paused',
};

/** Why a lesson is paid or not; null for a status that the app doesn't know. */
export function stateOfLesson(lesson: SalaryDetailCourse): LessonState | null {
  const { status } = lesson;
  if (lesson.counted) return 'counted';
  if (lesson.payrollExcluded) return 'excluded';
  if (status === 'done') return 'noRecord';
  if (status === 'scheduled') return lesson.confirmationLocked ? 'locked' : 'scheduled';
  if (status === 'absent_justified') return lesson.absenceKind === 'teacher' ? 'teacherAbsent' : 'studentAbsent';
  return BY_STATUS[status] ?? null;
}

export interface LessonLists {
  counted: SalaryDetailCourse[];
  /** Past lessons that the teacher can still bring into the pay, the oldest first. */
  toConfirm: SalaryDetailCourse[];
  notCounted: SalaryDetailCourse[];
  toCome: SalaryDetailCourse[];
}

/**
 * The lessons of a month, newest first. A postponed one is in no list: it will be given under another date. Once the
 * month is settled, nothing is left to confirm.
 */
export function lessonLists(lessons: readonly SalaryDetailCourse[], live: boolean, now: number): LessonLists {
  const lists: LessonLists = { counted: [], toConfirm: [], notCounted: [], toCome: [] };
  for (const lesson of lessons) {
    const state = stateOfLesson(lesson);
    const open = state === 'noRecord' || state === 'locked' || state === 'scheduled';
    if (state === 'counted') lists.counted.unshift(lesson);
    else if (live && open) (Date.parse(lesson.date) < now ? lists.toConfirm : lists.toCome).push(lesson);
    else if (state !== 'reported') lists.notCounted.unshift(lesson);
  }
  return lists;
}
