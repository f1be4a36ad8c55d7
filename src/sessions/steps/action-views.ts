import { createElement, type ComponentType } from 'react';
import type { Course } from '../../core/lessons/course';
import { isShared } from '../../core/sessions/shared-sessions';
import { surDemande } from '../../ui/on-demand';
import { teacherAbsenceParentDateOf } from '../absences/absence-quota';
import type { StudentSessionRow } from './session-rows';
import type { SessionSteps } from './session-steps-data';

/** What a view may need to know of the hub that opens it. */
export interface Hub {
  session: StudentSessionRow;
  /** The session's subject in the user's language. */
  subjectLabel: string;
  /** Every loaded lesson of the session. */
  courses: Course[];
  reported: SessionSteps['signales'];
  studentId: string;
  /** Whose space is open: who is spoken of, where somebody else has to ask. */
  learnerId: string;
  /** Back to the choices. */
  onClose: () => void;
  /** The request is made: closes the hub and reads the steps again. */
  onSent: () => void;
  /** Reads the steps again; the hub stays open. */
  onChanged: () => void;
}

/** The view of an action, loaded when it is first opened, and what it is given. */
function vue<P extends object, H = Hub>(charger: () => Promise<ComponentType<P>>, donner: (hub: H) => P) {
  return surDemande(async () => {
    const Vue = await charger();
    return { default: (hub: H & object) => createElement(Vue, donner(hub)) };
  });
}
type Vue<H = Hub> = ReturnType<typeof vue<object, H>>;

interface ActionViews {
  resume?: Vue;
  /** Stands on the button of `resume`. */
  resumeInShort?: Vue;
  /** For the lesson that was chosen in the hub. */
  absence?: Vue<Hub & { course: Course }>;
  report?: Vue;
  slot?: Vue;
  frequency?: Vue;
  /** Stands in the hub itself, below its heading; all others are dialogs over it. */
  pauseOrStop?: Vue;
}
export type Action = keyof ActionViews;

/** A session as the dialogs know it in which its weekly times are chosen. */
const sessionDuHub = ({ session, subjectLabel, courses }: Hub) => ({
  id: session.id,
  chain: session.chain,
  ref: session.ref,
  subject: subjectLabel,
  teacherId: session.teacherId ?? '',
  teacherName: session.teacherName,
  weeklySlots: session.weeklySlots,
  remainingCourses: session.remainingScheduled,
  lessonDates: session.lessonDates,
  lessonLengths: courses.map(({ durationMin }) => durationMin ?? 0),
  remainingMinutes: session.remainingMinutes,
  courseDurationMin: session.durationMin,
  shared: isShared(session),
});

const changement = (kind: 'slot_change' | 'frequency_change') =>
  vue(
    async () => (await import('../slots/slot-change-dialog')).SlotChangeDialog,
    (hub) => {
      const { studentId, onClose, onSent } = hub;
      return { kind, session: sessionDuHub(hub), studentId, onClose, onSent };
    },
  );

/** The hub offers the actions that have a view here. */
export const ACTION_VIEWS: ActionViews = {
  resume: vue(
    async () => (await import('../pauses/resume-after-pause-dialog')).ResumeAfterPauseDialog,
    (hub) => {
      const { onClose, onChanged } = hub;
      return { session: sessionDuHub(hub), onClose, onSent: onChanged };
    },
  ),
  resumeInShort: vue(
    async () => (await import('../pauses/resume-after-pause-dialog')).ResumeInShort,
    (hub) => ({ session: sessionDuHub(hub) }),
  ),
  absence: vue(
    async () => (await import('../absences/absence-declaration-dialog')).AbsenceDeclarationDialog,
    ({ course, session, studentId, learnerId, onClose, onSent }: Hub & { course: Course }) => ({
      courseId: course.id,
      courseDate: course.date,
      courseDurationMin: course.durationMin || session.durationMin,
      sessionId: course.sessionId,
      teacherId: course.teacherId || (session.teacherId ?? ''),
      studentId,
      eleves: course.allStudentIds.map((id, rang) => ({ id, nom: course.allStudentNames[rang]! })),
      espace: learnerId,
      teacherAbsenceParentDate: teacherAbsenceParentDateOf(course),
      onClose,
      onDone: onSent,
    }),
  ),
  report: vue(
    async () => (await import('../../support/reports/course-report-dialog')).CourseReportDialog,
    ({ courses, studentId, reported, onClose, onSent }) => ({
      courses,
      studentId,
      alreadyReported: reported,
      onClose,
      onSent,
    }),
  ),
  slot: changement('slot_change'),
  frequency: changement('frequency_change'),
  pauseOrStop: vue(
    async () => (await import('../pauses/pause-or-stop-view')).PauseOrStopView,
    (hub) => ({ session: sessionDuHub(hub), studentId: hub.studentId }),
  ),
};
