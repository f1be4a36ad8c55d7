import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { type Failure, refusal } from '../../core/client/failure';
import type { QueryResult } from '../../core/client/query';
import { distincts, lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { storedUserId } from '../../core/client/stored-sign-in';
import { readNow, writeNow } from '../../core/client/write-now';
import { studentSessionIds } from '../../core/lessons/courses-service';
import { tellOfRow, writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { trueNow } from '../../core/time/true-time';
import { courseReportState, type CourseReportState } from './course-report-window';

/** What a student can report; the office adds absences that were announced in advance. */
export const REPORT_TYPES = ['teacher_absent', 'teacher_late'] as const;
export type ReportType = (typeof REPORT_TYPES)[number];

export interface CourseReport {
  id: string;
  courseId: string;
  studentId: string;
  type: ReportType | 'student_absence_advance';
  lateMinutes: number | null;
  comment: string | null;
  status: 'pending' | 'handled' | 'dismissed';
  handledBy: string | null;
  handledAt: string | null;
  handledNote: string | null;
  createdAt: string;
}

function mapReport(row: Row<'course_reports'>): CourseReport {
  return {
    id: row.id,
    courseId: row.course_id,
    studentId: row.student_id,
    type: row.type,
    lateMinutes: row.late_minutes,
    comment: row.comment,
    status: row.status,
    handledBy: row.handled_by,
    handledAt: row.handled_at,
    handledNote: row.handled_note,
    createdAt: row.created_at,
  };
}

/** All reports in these students' names, the newest first. Rejects when they could not be read. */
export async function fetchStudentCourseReports(...studentIds: string[]): Promise<CourseReport[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('course_reports')
      .select('*')
      .in('student_id', studentIds)
      .order('created_at', { ascending: false }),
  );
  return rows.map(mapReport);
}

/** By the student, with all that the parent who holds the phone has reported: who pays for a pair does so in the own name. */
export const fetchFamilyCourseReports = (studentId: string) =>
  fetchStudentCourseReports(...distincts([studentId, storedUserId()]));

export interface TeacherReport extends CourseReport {
  /** Of the lesson's session, as stored. */
  subject: string | null;
  courseDate: string | null;
}

/**
 * What was reported of the teachers of a student, with the lessons, the newest first: by the student, or by the parent who
 * pays for a pair or a group. Rejects when it could not be read.
 */
export async function fetchStudentTeacherReports(studentId: string): Promise<TeacherReport[]> {
  const [tous, sessions] = await Promise.all([fetchFamilyCourseReports(studentId), studentSessionIds(studentId)]);
  const reports = tous.filter(({ type }) => type !== 'student_absence_advance');
  const cours = await parTranches(
    reports.map(({ courseId }) => courseId),
    (ids) =>
      lignesAnnexes(
        backendClient.from('courses').select('id, session_id, course_date, sessions(subject)').in('id', ids),
      ),
  );
  return reports.flatMap((report) => {
    const signale = cours.find(({ id }) => id === report.courseId);
    const leSien = report.studentId === studentId || sessions.includes(signale?.session_id ?? '');
    if (!leSien) return [];
    return { ...report, subject: signale?.sessions?.subject || null, courseDate: signale?.course_date ?? null };
  });
}

const REFUS: Partial<Record<CourseReportState, string>> = {
  superseded: enFrancais(
    "Ce cours a été annulé ou reporté : le signalement se fait sur le cours qui l'a remplacé.",
    'gone',
  ),
  too_early: enFrancais("Trop tôt : le signalement s'ouvre 15 minutes après le début du cours.", 'too_early'),
  closed: enFrancais('Le délai de signalement de ce cours est dépassé. Écrivez au bureau si nécessaire.', 'too_late'),
};

export interface NewCourseReport {
  /** The same for all tries of one report: after a lost answer, it tells the own row from an earlier report. */
  id: string;
  courseId: string;
  studentId: string;
  type: ReportType;
  lateMinutes?: number;
  comment?: string;
}

const DEJA_SIGNALE = refusal(
  enFrancais('Vous avez déjà signalé ce cours pour ce motif.', 'done'),
  'duplicate',
) as Failure;

/**
 * Reports a lesson and tells the office, or corrects what an earlier try has reported. What another phone of the family
 * has said stands, also when the office has dismissed it: who wants to add something writes to the office.
 */
export async function createCourseReport(nouveau: NewCourseReport): Promise<QueryResult> {
  const { id, courseId, studentId, type, lateMinutes = null, comment = null } = nouveau;
  const reports = () => backendClient.from('course_reports');
  const [cours, ancien] = await Promise.all([
    readNow(backendClient.from('courses').select('course_date, duration_min, status').eq('id', courseId).maybeSingle()),
    readNow(
      reports().select('id').eq('course_id', courseId).eq('student_id', studentId).eq('type', type).maybeSingle(),
    ),
  ]);
  if (!cours.success) return cours;
  if (!ancien.success) return ancien;
  const { course_date, duration_min, status } = cours.data ?? {};
  const refus = REFUS[courseReportState(course_date, duration_min, new Date(trueNow()), status)];
  if (refus) return refusal(refus);

  if (ancien.data && ancien.data.id !== id) return DEJA_SIGNALE;

  const quoi = type === 'teacher_absent' ? 'Absence professeur' : 'Retard professeur';
  const minutes = lateMinutes ? ` (${lateMinutes} min)` : '';
  const suite = comment ? ` – ${[...comment].slice(0, 80).join('')}` : '';
  const avis = requestNotice({ kind: 'report', studentId, focusId: id, details: quoi + minutes + suite });

  const dit = { late_minutes: lateMinutes, comment };
  if (ancien.data) {
    const correction = reports().update(dit).eq('id', id).select('id').single();
    const res = await writeNow(correction);
    if (res.success) tellOfRow(id);
    return res;
  }
  const creation = reports().insert({ id, course_id: courseId, student_id: studentId, type, ...dit });
  const res = await writeAndTell({ table: 'course_reports', id }, avis, () => writeNow(creation.select('id').single()));
  return !res.success && res.code === 'duplicate' ? DEJA_SIGNALE : res;
}
