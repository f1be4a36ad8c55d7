import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { type Failure, refusal } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { readNow, writeNow } from '../../core/client/write-now';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { requestNotice } from '../../core/notifications/office-notices';
import { fullName } from '../../core/people/full-name';
import { withdrawRequest } from '../../core/sessions/withdraw-request';
import { jourDuBureau } from '../../core/time/office-dates';
import { jourParis } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { checkAbsenceDate, dayBounds } from './absence-day';

export interface AbsenceCourseInfo {
  id: string;
  /** When it starts. */
  time: string;
  subject: string;
  studentNames: string[];
}

/** A teacher's request for a day or a lesson off. */
export interface TeacherAbsenceRequest {
  id: string;
  kind: 'full_day' | 'course';
  /** A day of the centre. */
  absenceDate: string;
  reason: string;
  status: string;
  createdAt: string;
  officeNote: string | null;
  /** The lesson, unless it is gone; or all that the day had when leave was asked for. */
  lessons: AbsenceCourseInfo[];
}

// --- Asking

/** Below this the office can't tell why. */
export const SHORTEST_REASON = 3;

interface NewAbsence {
  /** The same for all tries to ask for the same. */
  id: string;
  teacherId: string;
  kind: TeacherAbsenceRequest['kind'];
  absenceDate: string;
  courseId: string | null;
  reason: string;
  /** Names the lesson to the office, on its clock. */
  courseLabel: string | null;
}

/** As the office reads it. */
function summaryOf({ kind, absenceDate, courseLabel, reason }: NewAbsence): string {
  const day = jourDuBureau(new Date(`${absenceDate}T12:00:00Z`));
  const what =
    kind === 'full_day'
      ? `Journée entière du ${day} (tous les cours du jour)`
      : ['Cours précis le ' + day, courseLabel].filter(Boolean).join(' — ');
  return `Demande d'absence — ${what} · Motif : « ${reason} »`;
}

/** Refused as a "duplicate" while the same absence waits already: another phone may have asked for it. */
export async function createTeacherAbsenceRequest(asked: NewAbsence): Promise<{ success: true; id: string } | Failure> {
  const { id, teacherId, kind, absenceDate, courseId } = asked;
  const reason = asked.reason.trim();
  if (reason.length < SHORTEST_REASON)
    return refusal(enFrancais("reason_required: le motif de l'absence est obligatoire.", 'incomplete_form'));
  if (!checkAbsenceDate(absenceDate, null, new Date(trueNow())).ok) {
    return refusal(
      enFrancais("past_date: la date de l'absence est déjà passée. Contactez le bureau via le support.", 'too_late'),
    );
  }
  const absence = { teacher_id: teacherId, kind, absence_date: absenceDate };
  const waiting = backendClient.from('teacher_absence_requests').select('id, course_id').match(absence);
  const others = await readNow(waiting.eq('status', 'pending').neq('id', id));
  if (!others.success) return others;
  if (others.data?.some(({ course_id }) => course_id === courseId)) return refusal('', 'duplicate') as Failure;

  const row = { id, ...absence, course_id: courseId, reason };
  const insert = () => writeNow(backendClient.from('teacher_absence_requests').insert(row));
  const request = requestNotice({
    requestType: 'teacher_absence',
    teacherId,
    requestId: id,
    focusId: id,
    summary: summaryOf({ ...asked, reason }),
  });
  const notice = { ...request, about: absenceDate };
  const written = await writeAndTell({ table: 'teacher_absence_requests', id }, notice, async () => {
    const first = await insert();
    if (first.success || first.code !== 'duplicate') return first;
    // An earlier try had arrived, and asks for something else: requests can't be changed, only taken back.
    const withdrawn = await cancelTeacherAbsenceRequest(id);
    return withdrawn.success ? insert() : withdrawn;
  });
  if (!written.success) return written;
  window.dispatchEvent(new Event('requests-changed'));
  return { success: true, id };
}

/** Takes back a request that the office has not decided. */
export function cancelTeacherAbsenceRequest(id: string): Promise<Result> {
  return withdrawRequest('teacher_absence_requests', id);
}

// --- Reading

type Person = { first_name: string | null; last_name: string | null } | null;

interface LessonRow extends Pick<Row<'courses'>, 'id' | 'course_date' | 'status' | 'absence_kind' | 'teacher_id'> {
  sessions: {
    subject: string | null;
    teacher_id: string | null;
    student: Person;
    session_students: { student: Person }[];
  };
}

const lessons = () =>
  backendClient
    .from('courses')
    .select(
      'id, course_date, status, absence_kind, teacher_id, sessions!inner(subject, teacher_id, student:profiles!student_id(first_name, last_name), session_students(student:profiles!student_id(first_name, last_name)))',
    );

function mapLesson({ id, course_date, sessions }: LessonRow): AbsenceCourseInfo {
  const names = [sessions.student, ...sessions.session_students.map(({ student }) => student)].map((person) =>
    fullName(person?.first_name, person?.last_name),
  );
  return {
    id,
    time: course_date,
    subject: sessions.subject ?? '',
    studentNames: [...new Set(names)].filter(Boolean),
  };
}

/** The newest first. Rejects when they, or their lessons, could not be read. */
export async function fetchMyAbsenceRequests(teacherId: string): Promise<TeacherAbsenceRequest[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('teacher_absence_requests')
      .select('*')
      .eq('teacher_id', teacherId)
      .order('created_at', { ascending: false }),
  );
  const days = rows.filter(({ kind }) => kind === 'full_day').map(({ absence_date }) => absence_date);
  const [single, ofDays] = await Promise.all([
    parTranches(
      rows.map(({ course_id }) => course_id),
      (ids) => lignesOuEchec(lessons().in('id', ids)),
    ),
    parTranches(days, (some) => lignesOuEchec(lessons().or(some.map(within).join())), 40),
  ]);
  return rows.map((row) => ({
    id: row.id,
    kind: row.kind === 'course' ? 'course' : 'full_day',
    absenceDate: row.absence_date,
    reason: row.reason,
    status: row.status,
    createdAt: row.created_at,
    officeNote: row.reviewer_note,
    lessons: (row.kind === 'course'
      ? single.filter(({ id }) => id === row.course_id)
      : ofDays.filter((lesson) => wasToMiss(lesson, row)).sort((a, b) => a.course_date.localeCompare(b.course_date))
    ).map(mapLesson),
  }));
}

function within(day: string): string {
  const { start, end } = dayBounds(day);
  return `and(course_date.gte.${start.toISOString()},course_date.lte.${end.toISOString()})`;
}

/** Whether a lesson was one of those for which the whole day was asked, whatever became of it since. */
function wasToMiss(lesson: LessonRow, request: Row<'teacher_absence_requests'>): boolean {
  const { course_date, status, absence_kind, teacher_id, sessions } = lesson;
  return (
    (teacher_id ?? sessions.teacher_id) === request.teacher_id &&
    (status === 'scheduled' || status === 'reported' || status === 'done' || absence_kind === 'teacher') &&
    jourParis(new Date(course_date)) === request.absence_date &&
    Date.parse(course_date) > Date.parse(request.created_at)
  );
}
